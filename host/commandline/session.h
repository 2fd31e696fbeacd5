#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/commandloop.h"
#include "host/commands.h"
#include "host/values.h"

// The command line from the inside. Only files of host/ include this.
namespace host {

// What was typed and is not used up yet, and where more comes from.
struct Session {
    Terminal* terminal = nullptr;
    bool inputEnded = false, quit = false;
    std::optional<std::string> rest = {};  // of the line that is being used up
    std::deque<std::string> lines = {};    // typed by commands that have ended, before anything that the user types
    std::deque<std::string> queued = {};   // typed by the running command
    std::string unread = {};               // printed when nobody could read it

    // The next answer, which a blank ends, or the rest of the line. Nothing after Escape and at the end of the input.
    // The user sees the prompt only when nothing is typed ahead.
    std::optional<std::string> read(std::string_view prompt, bool wholeLine);
};
Session& session();

// What the user has at hand in the current drawing; another drawing starts afresh.
struct Desk {
    std::uint32_t drawing = 0;
    std::vector<gds_name> picked = {};
    std::set<gds_name> highlighted = {};
    std::optional<GcDbExtents> window = {};  // that ZOOM shows; nothing: everything
};
Desk& desk();
GcDbExtents view();
std::vector<gds_name> living(std::span<const gds_name>);

std::vector<std::string> groupNames();  // of groups that hold something
std::vector<gds_name> groupNamed(std::string_view name);
std::string noGroup(std::string_view name);  // the sentence that says so, and which there are

std::optional<GcGePoint3d> readPoint(std::string_view typed);  // "x,y" or "x,y,z"
// Says why an answer is not taken, and drops what was typed behind it on the same line.
void refuse(std::string_view typed, std::string_view why);
void refusePoint(std::string_view typed);

std::optional<GcDbExtents> askWindow();  // by two corners

// Asks for objects until Enter. `lineIsEnough`: what follows on the line of the command is the whole selection.
Answer<std::vector<gds_name>> selectObjects(bool lineIsEnough);

std::span<const Command> builtIns();
std::vector<Command> addedCommands();  // of the add-on, by local name
bool canBeSet(std::string_view variable);

}  // namespace host
