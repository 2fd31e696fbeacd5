#include "host/commandline.h"

#include <gtest/gtest.h>

#include <functional>

#include "host/classes/opening.h"
#include "host/commands.h"
#include "host/database.h"
#include "host/testing.h"
#include "host/variables.h"
#include "support/test_display.h"

namespace {

using namespace host;

// Types into a command of our own that does `what`, and behind its name.
std::string runCommand(std::function<void()> what, const std::string& typed, const std::string& behind = "") {
    static std::function<void()> body;
    static const bool added = (command({"TRY", "ATTEMPT", "TEST", [] { body(); }}), true);
    body = added ? std::move(what) : nullptr;
    return test::run("TRY" + behind + "\n" + typed);
}

struct CommandLine : testing::Test {
    CommandLine() { test::reset(); }
};

TEST_F(CommandLine, KeywordsAreFoundByWordThenCapitalsThenBeginning) {
    struct Case {
        std::string words, typed, meant;  // nothing: asked again, and Escape follows
    };
    for (auto& row : std::vector<Case>{{"PRomille Prozent", "pr", "PRomille"},
                                       {"PRomille Prozent", "P", "Prozent"},
                                       {"PRomille Prozent", "prozent", "Prozent"},
                                       {"PRomille Prozent", "_Proz", "Prozent"},
                                       {"Oba Ortofoto", "ob", "Oba"},
                                       {"Oba Ortofoto", "O", ""},
                                       {"Oba Ortofoto", "x", ""},
                                       {"Procent Promil", "promil", "Promil"},
                                       {"Tak Nie", "Takk", ""},
                                       {"Łata Ława", "łat", "Łata"},
                                       {"Pastreaza Schimba", "schimbă", "Schimba"},
                                       {"1 3", "3", "3"}}) {
        Answer<std::string> answer;
        auto printed = runCommand([&] { answer = gcedGetKword(row.words, "\nWhich? "); }, row.typed + "\n^C\n");
        EXPECT_EQ(answer.value, row.meant) << row.words << " " << row.typed;
        EXPECT_EQ(answer.status, row.meant.empty() ? RTCANCEL : RTNORM);
        EXPECT_EQ(printed == "\nWhich? ", !row.meant.empty()) << printed;
    }
}

TEST_F(CommandLine, PromptsTellEnterEscapeAndNonsenseApart) {
    auto text = [] { return gcedGetString(false, "?").status; };
    auto point = [] { return gcedGetPoint("?").status; };
    auto corner = [] { return gcedGetCorner({}, "?").status; };
    auto word = [] { return gcedGetKword("Yes No", "?").status; };
    auto one = [] { return gcedEntSel("?").status; };
    auto several = [] { return gcedSSGet().status; };
    struct Case {
        std::function<AdsStatus()> ask;
        AdsStatus enter, nonsense, value;  // `nonsense` with the end of the input behind it
        std::string typed;
    };
    for (auto& row : std::vector<Case>{{text, RTNORM, RTNORM, RTNORM, "a"},
                                       {point, RTNONE, RTCANCEL, RTNORM, "1,2"},
                                       {corner, RTNONE, RTCANCEL, RTNORM, "1,2,3"},
                                       {word, RTNONE, RTCANCEL, RTNORM, "y"},
                                       {one, RTNONE, RTCANCEL, RTFAIL, "500,500"},
                                       {several, RTNONE, RTCANCEL, RTNONE, "500,500\n\n"}}) {
        AdsStatus answer{};
        auto asked = [&](const std::string& input) {
            runCommand([&] { answer = row.ask(); }, input);
            return answer;
        };
        EXPECT_EQ(asked("\n"), row.enter);
        EXPECT_EQ(asked("^C\n"), RTCANCEL);
        EXPECT_EQ(asked(""), RTCANCEL);
        EXPECT_EQ(asked("1,2,3,4x\n"), row.nonsense);
        EXPECT_EQ(asked(row.typed), row.value);
    }
}

TEST_F(CommandLine, BlanksEndAnswersUnlessTheyAreAllowed) {
    std::vector<std::string> answers;
    auto ask = [&] { answers = {*gcedGetString(false, "1"), *gcedGetString(false, "2"), *gcedGetString(true, "3")}; };
    EXPECT_EQ(runCommand(ask, "  one   two  A - ściany  \n"), "1");
    EXPECT_EQ(answers, (std::vector<std::string>{"one", "two", "A - ściany"}));
    // What stands behind a command that fails is no other command.
    EXPECT_EQ(test::run("TRIM 1 2\n"), "\nUnknown command \"TRIM\". HELP lists the commands.");
    EXPECT_EQ(runCommand([] { EXPECT_EQ(gcedEntSel("?").status, RTFAIL); }, "", " 500,500 2"), "");
}

using CommandWindow = support::WindowTest;
TEST_F(CommandWindow, StaysClosedWhileAnswersThatWereTypedBehindTheCommandWait) {
    test::reset();
    bool opened = false;
    const auto look = [&] { opened = support::Window::open("Orve").has_value(); };
    runCommand(look, "");
    EXPECT_TRUE(opened);
    runCommand(look, "", " 5 ");
    EXPECT_FALSE(opened);
    const auto lookAfterwards = [&] {
        if (gcedGetString(false, "?")) look();
    };
    runCommand(lookAfterwards, "", " 5 ");
    EXPECT_TRUE(opened);
    runCommand(look, "");
    EXPECT_TRUE(opened);
}

TEST_F(CommandLine, QueuedTextFollowsTheCommandAndLeavesOpenPromptsToTheUser) {
    std::string answer;
    auto queue = [&] {
        sendStringToExecute("_.ZOOM\n_W\n0,0\n");
        sendStringToExecute("8,4\n_.zoom\n_W\n1,1\n");
        answer = *gcedGetString(false, "\nName? ");
    };
    EXPECT_EQ(runCommand(queue, "mine\n3,3\n"),
              "\nName? \nView from (0,0) to (8,4).\nOpposite corner: \nView from (1,1) to (3,3).");
    EXPECT_EQ(answer, "mine");
    EXPECT_EQ(test::view().maxPoint(), (GcGePoint3d{3, 3, 0}));
    test::run("NEW\nLINE 0,0 9,9\n\n");
    EXPECT_EQ(test::view().maxPoint(), (GcGePoint3d{9, 9, 0})) << "of another drawing";
}

TEST_F(CommandLine, FlatteningMovesNothingOnTheMap) {
    {
        auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
        for (const GcGeVector3d normal : {GcGeVector3d{0, 0, 1}, {0, 0, -1}, {0, 1, 0}})
            EXPECT_TRUE(space->appendGcDbEntity(*GcDbCircle::make({7500000, 5600000, 3}, normal, 1)));
    }
    const GcGePoint3d origin, up{0, 0, 1};
    for (auto& entity : {newEntity("LINE", {{39, 3.0}, {10, origin}, {11, GcGePoint3d{5, 0, 0}}}),  // 3 high
                         newEntity("VIEWPORT", {{10, origin}, {16, up}}),                           // looks from above
                         newEntity("INSERT", {{2, "Tree"}, {10, GcGePoint3d{1, 1, 3}}}),
                         newEntity("XLINE", {{10, GcGePoint3d{1, 1, 3}}, {11, up}}),
                         newEntity("MULTILEADER", {{10, GcGePoint3d{1, 1, 3}}, {11, up}})})  // whose text lies flat
        store().insert(entity, store().modelSpace());
    EXPECT_EQ(test::run("FLATTEN ALL\nLIST ALL\n"),
              "\nObjects put on height 0: 4."
              "\nObjects that still reach other heights, by the content of their block or their own plane: 3."
              "\n#100 CIRCLE \"0\" (7500000,5600000) r=1"
              "\n#101 CIRCLE \"0\" (7500000,5600000) r=1"
              "\n#102 CIRCLE \"0\" (7500000,5600000,3) r=1"
              "\n#103 LINE \"0\" (0,0) (5,0)"
              "\n#104 VIEWPORT \"0\" (0,0) (0,0)"
              "\n#105 INSERT \"0\" (1,1) \"Tree\""
              "\n#106 XLINE \"0\" (1,1,3) (1,1,4)"
              "\n#107 MULTILEADER \"0\" (1,1,3) (1,1,3)");
    EXPECT_EQ(pointOf(*store().find(0x106), 11), up);
}

TEST_F(CommandLine, OneCommandIsOneStepOfUndo) {
    test::run("LAYER Make Old\nLINE 0,0 10,5\n\n");
    auto before = test::run("LIST ALL\nLAYER List\n");
    auto changed = [] {
        auto& drawing = *gcdbWorkingDatabase();
        auto layer = drawing.getLayerTable(GcDb::kForRead)->getAt("Old", GcDb::kForWrite);
        EXPECT_EQ(layer->setName("New"), Gcad::eOk);
        auto space = drawing.getCurrentSpace(GcDb::kForWrite);
        for (auto& entity : space->entities(GcDb::kForWrite)) entity->erase();
        auto added = GcDbLine::make({1, 1, 0}, {2, 2, 0});
        EXPECT_TRUE(space->appendGcDbEntity(*added));
        gcedSetVar("LTSCALE", 5.0);
        throw support::ValueError("in the middle");
    };
    EXPECT_EQ(runCommand(changed, ""), "\nTRY stopped: ValueError: in the middle");
    EXPECT_EQ(test::run("LIST ALL\n"), "\n#102 LINE \"New\" (1,1) (2,2)");
    EXPECT_EQ(test::run("U\n"), "\nTRY is undone.");
    EXPECT_EQ(test::run("LIST ALL\nLAYER List\n"), before);
    EXPECT_EQ(gcedGetVar("LTSCALE"), SysValue(1.0));
}

}  // namespace
