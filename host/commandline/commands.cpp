#include "host/commands.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/commandline.h"
#include "host/commandline/builtins.h"
#include "host/commandline/session.h"
#include "host/variables.h"
#include "support/text.h"
#include "support/window.h"

namespace host {

namespace {

std::vector<Command>& added() {
    static std::vector<Command> commands;
    return commands;
}

const Command* findCommand(std::string_view name) {
    auto isNamed = [&](const Command& command) {
        return support::sameIgnoringCase(command.local_name, name) ||
               support::sameIgnoringCase(command.global_name, name);
    };
    for (std::span<const Command> commands : {builtIns(), std::span<const Command>(added())})
        if (auto found = std::ranges::find_if(commands, isNamed); found != commands.end()) return &*found;
    return nullptr;
}

// One command is one step of undo, and whatever it throws ends here.
void run(const Command& command) {
    std::string name(command.local_name);
    auto drawing = store().number;
    auto opened = store().opened;
    store().beginStep(name);
    // Answers that were typed behind the name are for questions on the command line, not for windows.
    session().windowsWait = session().rest && support::Window::enable(false);
    try {
        command.run();
    } catch (const std::exception& error) {
        commandFailed();
        gcutPrintf("\n" + name + " stopped: " + support::kindOf(error) + ": " + error.what());
    } catch (...) {
        commandFailed();
        gcutPrintf("\n" + name + " stopped for an unknown reason.");
    }
    session().letWindowsOpen();
    store().endStep();
    if (store().number == drawing && store().opened > opened)
        gcutPrintf("\n" + name + " left objects open: " + std::to_string(store().opened - opened));
}

void execute(std::string_view typed) {
    auto name = typed.substr(std::min(typed.find_first_not_of("_."), typed.size()));
    auto* command = findCommand(name);
    auto& rest = session().rest;
    if (!command && gcedGetVar(name)) {
        command = findCommand("SETVAR");
        rest = std::string(name) + (rest ? " " + *rest : "");
    }
    if (command) return run(*command);
    commandFailed();
    gcutPrintf("\nUnknown command \"" + std::string(typed) + "\". HELP lists the commands.");
}

// Executes what was typed, and notes whether something failed.
void obey(const std::string& typed) {
    auto& current = session();
    const auto line = current.rest ? typed + " " + *current.rest : typed;
    current.failed = false;
    if (!typed.empty()) execute(typed);
    if (current.inputEnded && current.stopped.empty()) current.stopped = "The input ended within " + typed + ".";
    if (!current.failed) return;
    current.terminal->failed.push_back(line);
    current.rest.reset();  // it was meant for that command
}

}  // namespace

void command(const Command& offered) {
    for (auto name : {offered.local_name, offered.global_name})
        if (findCommand(name)) {
            gcutPrintf("\nThe command " + std::string(name) + " exists already and is not added again.");
            return;
        }
    added().push_back(offered);
}

std::vector<Command> addedCommands() {
    auto all = added();
    std::ranges::sort(all, {}, &Command::local_name);
    return all;
}

void commandFailed() { session().failed = true; }

bool sendStringToExecute(std::string_view text) {
    auto& queued = session().queued;
    if (fault("sendStringToExecute") != Gcad::eOk) return false;
    for (auto line : support::lines(text)) queued.emplace_back(line);
    return true;
}

std::string commandLoop(Terminal& terminal) {
    auto& current = session();
    current.terminal = &terminal;
    current.inputEnded = current.quit = false;
    current.stopped.clear();
    current.rest.reset();
    terminal.write(std::exchange(current.unread, {}));
    while (!current.quit) {
        std::ranges::move(current.queued, std::back_inserter(current.lines));
        current.queued.clear();
        if (auto typed = current.read(kCommandPrompt, false)) {
            obey(*typed);
        } else if (current.inputEnded) {
            break;
        } else {
            store().picked.clear();
        }
    }
    current.terminal = nullptr;
    if (current.quit) return {};
    return current.stopped.empty() && store().modified ? "The input ended." : current.stopped;
}

}  // namespace host
