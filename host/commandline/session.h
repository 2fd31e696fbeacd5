#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>

#include "host/commands.h"
#include "host/geometry.h"

namespace host {

// What was typed and is not used up yet, and where more comes from.
struct Session {
    Terminal* terminal = nullptr;
    bool inputEnded = false, quit = false;
    bool failed = false;                   // the running command; see commandFailed
    std::string stopped = {};              // why a script was not read to its end
    std::optional<std::string> rest = {};  // of the line that is being used up
    bool windowsWait = false;              // until the answers behind the name of the command are used up
    std::deque<std::string> lines = {};    // typed by commands that have ended, before anything that the user types
    std::deque<std::string> queued = {};   // typed by the running command
    std::string unread = {};               // printed when nobody could read it

    // The next answer, which a blank ends, or the rest of the line. Nothing after Escape and at the end of the input.
    // The user sees the prompt only when nothing is typed ahead.
    std::optional<std::string> read(std::string_view prompt, bool wholeLine);
    void letWindowsOpen();
    void print(std::string_view text);
    // What follows in a script would change the wrong drawing, or rely on a file that is not there.
    void stopScript(std::string_view why);
};
Session& session();

std::optional<GcGePoint3d> readPoint(std::string_view typed);  // "x,y", "x,y,z", "@10,5", "@10<45"
// Says why an answer is not taken, and drops what was typed behind it on the same line.
void refuse(std::string_view typed, std::string_view why);
void refusePoint(std::string_view typed);

}  // namespace host
