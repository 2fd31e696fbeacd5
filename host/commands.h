#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// A command of the add-on, started by either name. One run is one step of undo, and whatever `run` throws is caught.
struct Command {
    std::string_view local_name, global_name, group_name;
    std::function<void()> run;
};
void command(const Command&);          // called from the module's NAME_load(); a taken name is refused with a message
std::vector<Command> addedCommands();  // by local name

// The running command did not do what it was asked, since something failed: not because the user gave up, nor because
// there was nothing to do. A script goes on, and names the command at its end.
void commandFailed();

// Types the text after the running command has ended, before anything that the user types; "\n" is Enter.
bool sendStringToExecute(std::string_view text);

// Where a person or a script types. `readLine` gives the next line, "^C" for Escape, nothing at the end of the input.
struct Terminal {
    std::function<std::optional<std::string>(std::string_view prompt)> readLine;
    std::function<void(std::string_view)> write;
    bool person = false;                   // who is asked before files are replaced
    bool script = false;                   // which ends where a drawing cannot be opened or saved
    std::vector<std::string> failed = {};  // lines with commands in which something failed; see commandFailed
};
inline constexpr std::string_view kCommandPrompt = "\nCommand: ";

// Until QUIT or the end of the input. Answers in a sentence why not all was done and saved; nothing when it was.
std::string commandLoop(Terminal&);

}  // namespace host
