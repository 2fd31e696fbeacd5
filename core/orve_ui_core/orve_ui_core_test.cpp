#include "orve_ui_core.h"

#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <numbers>

#include "host/commandline.h"
#include "host/commands.h"
#include "host/testing.h"

extern "C" int orve_ui_core_selftest();

namespace orve_ui_core {
namespace {

// What a command prints that asks this, and then "=" and the answer.
std::string printed(std::function<std::string()> asked, const std::string& typed) {
    static std::function<std::string()> question;
    static const bool added =
        (host::command({"PYTAJ", "ASK", "TEST", [] { host::gcutPrintf("=" + question()); }}), true);
    question = added ? std::move(asked) : nullptr;
    return host::test::run("PYTAJ\n" + typed + "\n");
}

std::string shown(const auto& answer) {
    if (!answer) return "none";
    if constexpr (requires { answer->x; })
        return fmt(answer->x) + "," + fmt(answer->y);
    else if constexpr (std::is_same_v<std::remove_cvref_t<decltype(*answer)>, double>)
        return fmt(*answer);
    else
        return *answer;
}

TEST(Prompts, tellValueDefaultAndEscapeApart) {
    host::test::reset();
    static constexpr std::array<std::string_view, 2> yesNo{"tak", "nie"};
    auto real = [] { return shown(pytaj_float("Wys", 1.5)); };
    auto whole = [] { return shown(pytaj_int("Ile", {.domyslny = 3})); };
    auto zero = [] { return shown(pytaj_int("Ile", {.domyslny = 3, .allow_zero = true})); };
    auto choice = [] { return shown(pytaj_wybor("Rysuj", yesNo, "tak")); };
    static constexpr std::array<std::string_view, 2> axes{"xyz.kw_tak", "xyz.kw_zamien"};
    auto keyword = [] {
        auto i = askKeyword("xyz.prompt_zamien_osie_tpl", axes);
        return i ? std::string(axes[*i]) : "none";
    };
    auto point = [] { return shown(pytaj_punkt("Gdzie")); };
    auto corner = [] { return shown(pytaj_naroznik("Dokad", {1, 1, 0})); };
    auto angle = [] { return fmt(kat_interakcyjny("Kat", {}, 90) * 180 / std::numbers::pi); };
    struct Case {
        std::function<std::string()> asked;
        std::string typed, result;
    };
    for (auto& [asked, typed, result] : std::initializer_list<Case>{{real, "2,75", "2.75"},
                                                                    {real, "-3", "-3"},
                                                                    {real, "", "1.5"},
                                                                    {real, "abc", "1.5"},
                                                                    {real, "^C", "none"},
                                                                    {whole, "2.9", "2"},
                                                                    {whole, "0", "3"},
                                                                    {whole, "-2", "3"},
                                                                    {whole, "1e999", "3"},
                                                                    {whole, "^C", "none"},
                                                                    {zero, "0", "0"},
                                                                    {zero, "-0.5", "0"},
                                                                    {choice, "N", "nie"},
                                                                    {choice, "", "tak"},
                                                                    {choice, "x", "tak"},
                                                                    {choice, "^C", "none"},
                                                                    {keyword, "z", "xyz.kw_zamien"},
                                                                    {keyword, "", "xyz.kw_tak"},
                                                                    {keyword, "^C", "none"},
                                                                    {point, "3,4", "3,4"},
                                                                    {point, "", "none"},
                                                                    {corner, "5,5", "5,5"},
                                                                    {corner, "^C", "none"},
                                                                    {angle, "0,5", "90"},
                                                                    {angle, "-1,0", "180"},
                                                                    {angle, "0,-1", "-90"},
                                                                    {angle, "", "90"},
                                                                    {angle, "0,0", "90"}}) {
        const auto text = printed(asked, typed);
        EXPECT_TRUE(text.ends_with("=" + result)) << typed << " -> " << result << ", printed: " << text;
        EXPECT_EQ(host::test::openObjects(), 0);
    }
}

TEST(Prompts, sayWhatWasUsedInPlaceOfNonsense) {
    host::test::reset();
    const auto real = [] { return shown(pytaj_float("Wys", 1.5)); };
    EXPECT_NE(printed(real, "50%n").find("(niepoprawna liczba — uzyto 1.5)"), std::string::npos);
}

TEST(Prompts, selfTestPassesWithAndWithoutHost) {
    for (auto [present, expected] : {std::pair(true, "orve_ui_core selftest: 69 OK / 0 FAIL\n"),
                                     {false, "orve_ui_core selftest: 77 OK / 0 FAIL\n"}}) {
        host::test::reset();
        host::test::setHostPresent(present);
        testing::internal::CaptureStdout();
        orve_ui_core_selftest();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), expected);
    }
    host::test::reset();
}

}  // namespace
}  // namespace orve_ui_core
