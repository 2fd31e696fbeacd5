#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

void newDrawing();
bool unsavedChanges();

// Both answer what was left out or repaired, one sentence each. They throw an error with a plain text, and the drawing,
// or the old file, is then as it was.
std::vector<std::string> openDrawing(const std::filesystem::path&);
std::vector<std::string> saveDrawing(const std::filesystem::path&);

// Where a person or a script types. `readLine` gives the next line, "^C" for Escape, nothing at the end of the input.
struct Terminal {
    std::function<std::optional<std::string>(std::string_view prompt)> readLine;
    std::function<void(std::string_view)> write;
};
inline constexpr std::string_view kCommandPrompt = "\nCommand: ";
bool commandLoop(Terminal&);  // until QUIT, which answers true, or the end of the input

}  // namespace host
