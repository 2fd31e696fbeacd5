#include "orve_texts.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <regex>
#include <set>

#include "catalogue.h"
#include "support/file.h"
#include "support/text.h"

extern "C" int orve_texts_selftest();

namespace orve_texts {
namespace {

using Keys = std::vector<std::string_view>;

class Texts : public testing::Test {
protected:
    Texts() { ::setenv("ORVE_HOME", (home_.path() / "new").c_str(), 1); }
    support::TemporaryFolder home_;
};

TEST_F(Texts, SelfTestGivesTheSameVerdictInEveryMarket) {
    for (const Market market : orve_market::RYNKI) {
        orve_market::ustaw_rynek(orve_market::code(market));
        EXPECT_EQ(orve_texts_selftest(), 0);
    }
}

TEST_F(Texts, FollowTheActiveMarket) {
    EXPECT_EQ(T("wspolne.anuluj"), "Anuluj");
    orve_market::ustaw_rynek("DE");
    EXPECT_EQ(T("wspolne.anuluj"), "Abbrechen");
    EXPECT_EQ(T("wspolne.anuluj", Market::RO), "Anulează");
    EXPECT_EQ(kw("kol.kw_nawierzch", "NaWierzch"), "Vordergrund");
    EXPECT_EQ(kw("kol.kw_nie_ma", "NaWierzch"), "NaWierzch");
    EXPECT_EQ(kw("kol.brak_warstw", "NaWierzch"), "NaWierzch") << "a text with blanks is no keyword";
    orve_market::ustaw_rynek("RO");
    EXPECT_EQ(T("wspolne.anuluj"), "Anulează");

    const auto unknown = T(std::string("warstwy.branza_") + std::string(100, 'X'));
    EXPECT_EQ(unknown.size(), 115u) << "outlives the key that was asked for";
}

TEST_F(Texts, Shortcuts) {
    const struct {
        Keys words;
        std::vector<std::string> shortcuts, collisions;
    } cases[] = {
        {{}, {}, {}},
        {{"Procent", "Promil", " STOPNIE ", "Ukos"}, {"proc", "prom", "s", "u"}, {"Procent", "Promil"}},
        {{"Blok", "Bloki"}, {"blok", "bloki"}, {"Blok", "Bloki"}},
        {{"a", "A", ""}, {"a", "a", ""}, {}},
        {{"Łuk", "Śnieg"}, {"ł", "ś"}, {}},
    };
    for (const auto& [words, shortcuts, collisions] : cases) {
        EXPECT_EQ(skroty_kw(words).skroty, shortcuts);
        EXPECT_EQ(skroty_kw(words).kolizje, collisions);
    }
}

TEST_F(Texts, AnswersChooseAWord) {
    const Keys modes = {"Boki", "Odleglosc"}, places = {"NaWierzch", "NaSpod"};
    const Aliases old = {{0, {"", "wierzch", "oko"}}, {1, {"=S", "spod", "nas"}}};
    const std::optional<std::size_t> none;
    const struct {
        std::string_view answer;
        Keys words;
        std::optional<std::size_t> polish, german;
    } cases[] = {
        {" ODL ", modes, 1, 1},
        {"bok", modes, 0, 0},
        {"oko", modes, 1, 1},  // shortcuts before aliases
        {"n", places, none, none},
        {"naw", places, 0, 0},
        {"NASPOD", places, 1, 1},
        {"s", places, 1, none},
        {"strzalka", places, none, none},
        {"spodem", places, 1, none},
        {"Wierzch", places, 0, none},
        {"", places, none, none},
        {"bloki", {"Blok", "Bloki"}, 0, 0},
        {"x", {"", "Tak"}, none, none},
    };
    for (const auto& [answer, words, polish, german] : cases) {
        EXPECT_EQ(wybierz_kw(answer, words, old, Market::PL), polish) << answer;
        EXPECT_EQ(wybierz_kw(answer, words, old, Market::DE), german) << answer;
    }
    EXPECT_EQ(wybierz_kw("s", places, old), 1u);
    orve_market::ustaw_rynek("DE");
    EXPECT_EQ(wybierz_kw("s", places, old), none);
}

TEST_F(Texts, TranslationsAreApprovedByTheirPolishText) {
    const auto file = home_.path() / "signatures.json";
    Entry entries[] = {
        {"b.whole", "Łuk %s", "Bogen %s", "Arc %s"}, {"a.same", "", "x", "x"}, {"c.gap", "%d: %s %%", "%s: %d", ""}};
    EXPECT_EQ(parytet(wczytaj_podpisy(file), entries).nieaktualne, (Keys{"b.whole", "a.same"})) << "no file";
    EXPECT_EQ(przepodpisz(file, entries), 2u);
    const auto written = support::readFile(file);
    EXPECT_EQ(written, "{\r\n\"a.same\": \"e3b0c44298fc\",\r\n\"b.whole\": \"cc6400a0baf5\"\r\n}");

    const auto report = parytet(wczytaj_podpisy(file), entries);
    EXPECT_EQ(report.nieaktualne, Keys());
    EXPECT_EQ(report.luki, (std::array<Keys, 3>{Keys{"a.same"}, Keys(), Keys{"c.gap"}}));
    EXPECT_EQ(differingPlaceholders(entries), Keys{"c.gap"});

    entries[0].DE = "Kreisbogen %s";
    EXPECT_EQ(parytet(wczytaj_podpisy(file), entries).nieaktualne, Keys());
    entries[0].PL = "Łuk %s ";
    EXPECT_EQ(parytet(wczytaj_podpisy(file), entries).nieaktualne, Keys{"b.whole"});
    for (const auto& unreadable : {"\uFEFF" + written, written.substr(0, 40), std::string("[1]")}) {
        support::replaceFile(file, unreadable);
        EXPECT_EQ(parytet(wczytaj_podpisy(file), entries).nieaktualne.size(), 2u);
    }
}

// What a correction by hand can break without anyone seeing it in the text.
TEST_F(Texts, KeepTheirForm) {
    const std::regex word("[A-Za-z0-9-]+"), cedilla("Ş|ş|Ţ|ţ");
    for (const Entry& entry : KATALOG) {
        const bool keyword = entry.key.find(".kw_") != entry.key.npos;
        for (const Market market : orve_market::RYNKI) {
            const std::string text(entry.text(market));
            EXPECT_EQ(text.starts_with('\n'), entry.PL.starts_with('\n')) << entry.key << ": line break in front";
            EXPECT_EQ(text.find_first_of("\xCC\xCD"), text.npos) << entry.key << ": loose accents";
            EXPECT_FALSE(regex_search(text, cedilla)) << entry.key << ": Romanian letters take a comma";
            EXPECT_TRUE(!keyword || regex_match(text, word)) << entry.key << ": cannot be typed everywhere";
        }
    }
}

// A key that was misspelt would be shown to users in place of its text.
TEST_F(Texts, AreThereForEveryKeyInTheCode) {
    std::set<std::string> families, keys;
    for (const Entry& entry : KATALOG) {
        families.emplace(entry.key.substr(0, entry.key.find('.')));
        keys.emplace(entry.key);
    }
    const std::regex use(R"re("([a-z]+)(\.[a-z]\w*)")re");
    const auto project = std::filesystem::path(ORVE_TEST_FILES).parent_path().parent_path().parent_path();
    std::filesystem::recursive_directory_iterator file(project), last;
    for (; file != last; ++file) {
        const auto name = file->path().filename().string();
        if (name.starts_with("build") || name.starts_with(".") || name == "orve_texts")
            file.disable_recursion_pending();
        if (file->path().extension() != ".cpp") continue;
        const auto source = support::readFile(file->path());
        for (std::sregex_iterator found(source.begin(), source.end(), use), end; found != end; ++found) {
            const std::string family = (*found)[1], key = family + (*found)[2].str();
            const auto next = keys.lower_bound(key);  // a key with a "_" at its end is put together
            const bool isThere = next != keys.end() && (key.ends_with('_') ? next->starts_with(key) : *next == key);
            EXPECT_TRUE(isThere || !families.contains(family)) << name << ": " << key;
        }
    }
}

}  // namespace
}  // namespace orve_texts
