#include <cstdlib>
#include <iostream>
#include <span>
#include <string>
#include <vector>

#include "host/commandline.h"
#include "host/commands.h"
#include "host/file.h"
#include "host/testing.h"
#include "orve_boot.h"
#include "orve_market.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"
#include "terminal.h"
#include "unsaved.h"

namespace {

constexpr const char* kUsage =
    "orve [--market PL|DE|RO] [--build N] [DRAWING.dxf]\n"
    "orve [--market PL|DE|RO] --selftest [MODULE...]\n";

struct Wanted {
    std::optional<std::string> market = {}, drawing = {};
    std::optional<int> build = {};
    std::optional<std::vector<std::string>> selftests = {};
    bool help = false;
};

// Throws ValueError with a sentence when the arguments make no sense.
Wanted read(std::span<const std::string> arguments) {
    Wanted wanted;
    for (auto next = arguments.begin(); next != arguments.end(); ++next) {
        auto value = [&] {
            if (next + 1 == arguments.end()) throw support::ValueError(*next + " needs a value.");
            return *++next;
        };
        if (*next == "--help") {
            wanted.help = true;
        } else if (*next == "--selftest" && !wanted.build && !wanted.drawing) {
            wanted.selftests.emplace(next + 1, arguments.end());
            break;
        } else if (*next == "--market") {
            wanted.market = support::upper(value());
            if (wanted.market != "PL" && wanted.market != "DE" && wanted.market != "RO")
                throw support::ValueError("The market is PL, DE or RO.");
        } else if (*next == "--build") {
            auto number = support::readWhole(value());
            if (!number || *number < 0 || *number > 999999)
                throw support::ValueError("The build is a number of up to six digits.");
            wanted.build = static_cast<int>(*number);
        } else if (next->starts_with('-') || wanted.drawing) {
            throw support::ValueError("\"" + *next + "\" means nothing here.");
        } else {
            wanted.drawing = *next;
        }
    }
    return wanted;
}

// Those of all modules when none is named. They run as on a new installation, whatever this one has set.
int selftest(std::vector<std::string> modules) {
    const support::TemporaryFolder installation;
    setenv("ORVE_HOME", installation.path().c_str(), 1);
    host::test::setHostPresent(false);
    const bool all = modules.empty();
    if (all) modules = orve_boot::selftests();
    std::vector<std::string> failed;
    for (const auto& module : modules)
        if (orve_boot::runSelftest(module) != 0) failed.push_back(module);
    if (all && failed.empty()) std::cout << "The self-tests of all " << modules.size() << " modules have passed.\n";
    if (!failed.empty()) std::cerr << "Failed: " << support::join(failed, ", ") << "\n";
    return failed.empty() ? 0 : 1;
}

void keepMarket(const std::string& market) {
    try {
        orve_market::ustaw_rynek(market);
    } catch (const std::exception& error) {  // everything works without the settings
        host::gcutPrintf(std::string("\nThe market holds for this run only: ") + error.what());
    }
}

// Whoever runs a script over many drawings has to know which one was refused.
std::vector<std::string> open(const std::filesystem::path& file) {
    try {
        return host::openDrawing(file);
    } catch (const support::ValueError& error) {
        throw support::ValueError(file.string() + ": " + error.what());
    }
}

void prepare(const Wanted& wanted) {
    // A script for drawings of another market leaves the one of the person who runs it alone.
    if (wanted.market && personAtTerminal()) keepMarket(*wanted.market);
    if (wanted.build) host::test::setBuild(wanted.build);
    support::Window::enable(personAtTerminal());
    if (personAtTerminal())
        host::gcutPrintf("\nOrve " + orve_boot::zainstalowana_wersja() + ". HELP lists the commands, QUIT ends.");
    if (wanted.drawing) {
        const auto file = host::findDrawing(*wanted.drawing);
        const auto remarks = open(file);
        host::gcutPrintf("\nOpened " + file.string() + ".");
        for (const auto& remark : remarks) host::gcutPrintf("\n" + remark);
    }
    orve_boot::loadModules();
}

int work() {
    auto terminal = openTerminal();
    if (terminal.person) tellOfUnsaved();
    std::vector<std::string> undone;
    if (const auto why = host::commandLoop(terminal); !why.empty()) {
        undone.push_back(why);
        if (host::unsavedChanges())
            undone.push_back(terminal.person ? keepUnsaved() : "Changes that were not saved are lost.");
    }
    if (terminal.script && !terminal.failed.empty())
        undone.push_back("Something failed in:\n  " + support::join(terminal.failed, "\n  "));
    terminal.write("\n");  // ends the last line
    for (const auto& sentence : undone) std::cerr << sentence << "\n";
    return undone.empty() ? 0 : 1;
}

}  // namespace

int main(int count, char** values) {
    const std::vector<std::string> arguments(values + 1, values + count);
    Wanted wanted;
    try {
        wanted = read(arguments);
    } catch (const support::ValueError& error) {
        std::cerr << error.what() << "\n" << kUsage;
        return 2;
    }
    try {
        if (wanted.help) {
            std::cout << kUsage;
            return 0;
        }
        if (wanted.market) orve_market::hold(orve_market::znormalizuj(*wanted.market));
        if (wanted.selftests) return selftest(*wanted.selftests);
        prepare(wanted);
        return work();
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
