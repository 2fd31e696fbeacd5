#include "host/commandline/builtins.h"

#include <algorithm>
#include <array>

#include "host/classes/opening.h"
#include "host/commandline.h"
#include "host/commandline/listing.h"
#include "host/commandline/selection.h"
#include "host/commandline/session.h"
#include "host/database.h"
#include "host/variables.h"
#include "readme.h"
#include "support/number.h"
#include "support/text.h"

namespace host {

namespace builtins {

void say(std::string_view sentence) { gcutPrintf("\n" + std::string(sentence)); }

void sayFailed(std::string_view sentence) {
    commandFailed();
    say(sentence);
}

std::optional<std::string> ask(std::string_view prompt, bool blanksAllowed) {
    auto typed = gcedGetString(blanksAllowed, prompt);
    if (!typed || typed->empty()) return {};
    return *typed;
}

bool agree(const std::string& question) {
    const auto answer = gcedGetKword("Yes No", "\n" + question + " [Yes/No] <No>: ");
    return answer && *answer == "Yes";
}

std::optional<std::string> askForLinetype() {
    auto name = ask("\nLinetype: ", false);
    if (!name) return {};
    auto linetypes = gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead);
    if (!linetypes->has(*name)) gcdbWorkingDatabase()->loadLineTypeFile(*name, "gcadiso.lin");
    if (linetypes->has(*name)) return name;
    refuse(*name, "is no linetype.");
    return {};
}

}  // namespace builtins

namespace {

using namespace builtins;

void undo() {
    store().endStep();  // its own, which is empty
    auto command = store().undo();
    say(command ? *command + " is undone." : "There is nothing to undo.");
}

void zoom() {
    auto choice = gcedGetKword("Window Extents All", "\nZoom to [Window/Extents/All] <Extents>: ");
    if (choice.status == RTCANCEL) return;
    if (*choice == "Window") {
        auto window = askWindow();
        if (!window) return;
        store().window = window;
    } else {
        store().window.reset();
    }
    say("View from " + shown(view().minPoint()) + " to " + shown(view().maxPoint()) + ".");
}

void regenerate() {}

std::string shownValue(const SysValue& value) {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* real = std::get_if<double>(&value)) return support::general(*real, 15);
    return std::to_string(std::get<std::int64_t>(value));
}

// What was typed, as a value of the variable's type.
std::optional<SysValue> readValue(const std::string& typed, const SysValue& present) {
    if (std::holds_alternative<std::string>(present)) return typed;
    if (std::holds_alternative<double>(present)) return support::readTyped(typed);
    return support::readWhole(typed);
}

void setVariable() {
    auto name = ask("\nName of the variable: ", false);
    if (!name) return;
    auto present = gcedGetVar(*name);
    if (!present) return refuse(*name, "is no variable.");
    *name = support::upper(*name);
    if (!canBeSet(*name)) return say(*name + " is \"" + shownValue(*present) + "\" and cannot be changed.");
    auto typed = ask("\nNew value of " + *name + " <" + shownValue(*present) + ">: ");
    if (!typed) return;
    auto value = readValue(*typed, *present);
    if (!value || gcedSetVar(*name, *value) != RTNORM) refuse(*typed, "is no value for " + *name + ".");
}

// What a command does, from the table of the README: | `NAME` | `OTHER NAME` | words |
std::string about(std::string_view name) {
    auto row = kReadme.substr(std::min(kReadme.find("\n| `" + std::string(name) + "` |"), kReadme.size() - 1) + 1);
    const auto cells = support::split(row.substr(0, row.find('\n')), '|');
    return cells.size() < 4 ? std::string() : support::replaceAll(support::trim(cells[3]), "`", "");
}

void help() {
    // All of them, or those that begin with what stands behind HELP.
    const auto wanted = session().rest ? support::upper(ask("", true).value_or("")) : std::string();
    std::vector<Command> all(builtIns().begin(), builtIns().end());
    std::ranges::copy(addedCommands(), std::back_inserter(all));
    std::erase_if(all, [&](auto& command) {
        return !command.local_name.starts_with(wanted) && !command.global_name.starts_with(wanted);
    });
    for (auto& [local, global, group, run] : all)
        say(support::padRight(local, 22) + " " + about(local) +
            (global == local ? "" : " (also " + std::string(global) + ")"));
    if (all.empty()) say("There is no command \"" + wanted + "\". HELP lists them all.");
}

const std::array kCommands{Command{"-LINETYPE", "-LINETYPE", "", &setLinetypeOfObjects},
                           Command{"ERASE", "ERASE", "", &eraseObjects},
                           Command{"FLATTEN", "FLATTEN", "", &flattenObjects},
                           Command{"GROUP", "GROUP", "", &group},
                           Command{"HELP", "HELP", "", &help},
                           Command{"LAYER", "LAYER", "", &layer},
                           Command{"LINE", "LINE", "", &line},
                           Command{"LIST", "LIST", "", &listObjects},
                           Command{"NEW", "NEW", "", &startAnew},
                           Command{"OPEN", "OPEN", "", &open},
                           Command{"PLINE", "PLINE", "", &polyline},
                           Command{"QUIT", "QUIT", "", &quit},
                           Command{"REGEN", "REGEN", "", &regenerate},
                           Command{"SAVE", "SAVE", "", &save},
                           Command{"SAVEAS", "SAVEAS", "", &saveAs},
                           Command{"SETVAR", "SETVAR", "", &setVariable},
                           Command{"U", "UNDO", "", &undo},
                           Command{"ZOOM", "ZOOM", "", &zoom}};

}  // namespace

std::span<const Command> builtIns() { return kCommands; }

}  // namespace host
