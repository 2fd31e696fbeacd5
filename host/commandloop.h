#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace host {

// Where a person or a script types. `readLine` gives the next line, "^C" for Escape, nothing at the end of the input.
struct Terminal {
    std::function<std::optional<std::string>(std::string_view prompt)> readLine;
    std::function<void(std::string_view)> write;
    bool person = false;  // who is asked before files are replaced
};
inline constexpr std::string_view kCommandPrompt = "\nCommand: ";
bool commandLoop(Terminal&);  // until QUIT, which answers true, or the end of the input

}  // namespace host
