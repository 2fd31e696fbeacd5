#include "support/selftest.h"

#include <iostream>

#include "orve_market.h"
#include "support/file.h"
#include "support/format.h"
#include "support/json.h"

namespace orve_market {
namespace {

support::SelfTest selftest() {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    const support::TemporaryFolder folder("rynek_");
    const auto stored = [&](std::string_view settings) {
        support::replaceFile(folder.path() / CURRENT_FILE, settings);
        return rynek(folder.path());
    };
    test.check(znormalizuj("pl") == Market::PL, "'pl' -> PL");
    test.check(znormalizuj(" De ") == Market::DE, "' De ' -> DE");
    test.check(znormalizuj("ro") == Market::RO, "'ro' -> RO");
    test.check(stored(R"({"rynek": null})") == Market::PL, "None -> PL");
    test.check(znormalizuj("xx") == Market::PL, "'xx' -> PL (nieznany)");
    test.check(stored(R"({"rynek": 123})") == Market::PL, "123 -> PL (nie-str)");

    const auto inst = folder.path() / "inst";
    const auto file = inst / CURRENT_FILE;
    create_directory(inst);
    test.check(rynek(inst) == Market::PL, "brak current.json -> PL");
    support::replaceFile(file, R"({"schema": 3, "narzedzia": "n001", "release": "x"})");
    test.check(rynek(inst) == Market::PL, "current bez 'rynek' -> PL (legacy)");
    ustaw_rynek("de", inst);
    test.check(rynek(inst) == Market::DE, "po ustaw DE -> rynek()==DE");
    const auto settings = support::readJson(support::readFile(file));
    const auto keeps = [&](std::string_view key, std::string_view value) {
        const auto* found = settings.find(key);
        test.check(found && shown(found->value()) == value, support::fill("ustaw_rynek zachowal '%s'", key),
                   shown(settings.value()));
    };
    keeps("narzedzia", "n001");
    keeps("release", "x");
    test.check(ustaw_rynek("zzz", inst) == Market::PL && rynek(inst) == Market::PL, "ustaw_rynek('zzz') -> PL");
    support::replaceFile(file, "{ to nie json");
    test.check(rynek(inst) == Market::PL, "uszkodzony current -> PL");

    test.check(ENDONIM.size() == RYNKI.size(), "ENDONIM pokrywa 3 rynki");
    test.check(FLAGA.size() == RYNKI.size(), "FLAGA pokrywa 3 rynki");
    return test;
}

}  // namespace
}  // namespace orve_market

extern "C" int orve_market_selftest() {
    const auto test = orve_market::selftest();
    const int status = test.printLog();
    std::cout << support::fill("orve_market self-test: %d OK, %d FAIL\n", test.passed, test.failed);
    return status;
}
