#include "support/window.h"

#include <csignal>
#include <filesystem>
#include <fstream>

#include "support/error.h"
#include "support/test_display.h"

namespace support {
namespace {

using Words = std::vector<std::string>;

bool runAndDo(Window& window, std::function<void(Window&)> whenShown) {
    Window::whenShown(std::move(whenShown));
    return window.run();
}

bool openAndDo(std::function<void(Window&)> whenShown) {
    auto window = Window::open("Orve").value();
    window("pack", window("ttk::entry", ".entry"));
    return runAndDo(window, std::move(whenShown));
}

TEST_F(WindowTest, AnswersOutliveTheWindowAndTextsAreNeverScript) {
    for (std::string text : {"[exit 1]", "$x {", "a\\nb;exit", "}{\"", "", "Łąka ½ 😀"}) {
        auto tk = Window::open(text).value();
        tk("set", "answer", "");
        tk("ttk::entry", ".entry", "-textvariable", "answer");
        tk("ttk::button", ".ok", "-text", text, "-command", tk.on([&tk] { tk.accept(); }));
        tk("pack", ".entry", ".ok");
        tk("focus", ".entry");
        EXPECT_TRUE(runAndDo(tk, [&text](Window& shown) {
            EXPECT_EQ(shown("winfo", "viewable", "."), "1");
            EXPECT_EQ(shown("wm", "title", "."), text);
            EXPECT_EQ(shown("focus"), ".entry");
            shown(".entry", "insert", 0, text);
            shown(".ok", "invoke");
        }));
        EXPECT_EQ(tk("set", "answer"), text);
        EXPECT_THROW(tk("winfo", "exists", ".ok"), RuntimeError);
    }
}

TEST_F(WindowTest, IsCancelledInManyWays) {
    const std::vector<std::function<void(Window&)>> ways = {
        [](Window& tk) { tk.cancel(); },
        [](Window& tk) { tk(tk("wm", "protocol", ".", "WM_DELETE_WINDOW")); },
        [](Window& tk) { tk("destroy", "."); },
        [](Window&) { EXPECT_TRUE(Window::interrupt()); },
    };
    for (const auto& way : ways) EXPECT_FALSE(openAndDo(way));
}

TEST_F(WindowTest, KeysDoWhatPeopleExpect) {
    const struct {
        const char *key, *focus;
        bool accepted;
    } cases[] = {{"<Return>", ".entry", true},
                 {"<KP_Enter>", ".entry", true},
                 {"<Return>", ".no", false},
                 {"<Escape>", ".entry", false}};
    for (const auto& [key, focus, accepted] : cases) {
        auto tk = Window::open("Orve").value();
        tk("pack", tk("ttk::entry", ".entry", "-textvariable", "answer"));
        tk("pack", tk("ttk::button", ".no", "-command", tk.on([&tk] { tk.cancel(); })));
        tk.enterAndEscape();
        tk("set", "answer", "before");
        const auto press = tk.on([&] {
            tk("focus", "-force", focus);
            tk("event", "generate", focus, key);
        });
        EXPECT_EQ(runAndDo(tk,
                           [&](Window&) {
                               tk("focus", "-force", ".entry");
                               tk("event", "generate", ".entry", accepted ? "<Escape>" : "<Return>");  // too early
                               tk("event", "generate", ".entry", "<Control-a>");
                               tk("event", "generate", ".entry", "<x>");
                               tk("after", 600, press);
                           }),
                  accepted)
            << key << focus;
        EXPECT_EQ(tk("set", "answer"), "x");
    }
}

TEST_F(WindowTest, HasNoKeysOfItsOwn) {
    EXPECT_TRUE(openAndDo([](Window& tk) {
        tk("event", "generate", ".entry", "<Escape>");
        tk.accept();
    }));
}

TEST_F(WindowTest, WhatAnActionThrowsComesOutOfRun) {
    auto throwing = [](Window& tk) {
        tk(tk.on([] { throw ValueError("from below"); }));
        ADD_FAILURE() << "went on after an error";
    };
    auto broken = [](Window& tk) { tk("after", 0, "no_such_command"); };
    auto fromDialog = [](Window& tk) {
        tk("after", 0, tk.on([] { throw ValueError("from below"); }));
        tk("tk_messageBox", "-message", "stays until somebody answers");
    };
    EXPECT_THROW(openAndDo(throwing), ValueError);
    EXPECT_THROW(openAndDo(broken), RuntimeError);
    EXPECT_THROW(openAndDo(fromDialog), ValueError);
    EXPECT_TRUE(openAndDo([](Window& tk) { tk.accept(); }));
}

TEST_F(WindowTest, TimersEndWithTheirWindow) {
    auto accept = [](Window& tk) { tk.accept(); };
    auto first = Window::open("Orve").value();
    first("set", "answer", 1.5);
    EXPECT_TRUE(runAndDo(first, accept));
    first("after", 0, first.on([] { throw ValueError("too late"); }));
    first("after", 0, "no_such_command");
    EXPECT_TRUE(openAndDo(accept));
    EXPECT_EQ(first("set", "answer"), "1.5");
}

TEST_F(WindowTest, AWindowAboveAnotherTakesAllInput) {
    bool upperAccepted = false;
    EXPECT_TRUE(openAndDo([&](Window& below) {
        below("bind", ".", "<Button-1>", below.on([&below] { below.cancel(); }));
        upperAccepted = openAndDo([&](Window& above) {
            below("event", "generate", ".", "<Button-1>", "-when", "tail");
            above("after", 0, above.on([&above] { above.accept(); }));
        });
        below.accept();
    }));
    EXPECT_TRUE(upperAccepted);
}

TEST_F(WindowTest, NothingOpensWithoutADisplayOrAPerson) {
    std::string display = std::getenv("DISPLAY");
    for (const char* missing : {"", ":54321"}) {
        setenv("DISPLAY", missing, 1);
        EXPECT_FALSE(Window::open("Orve"));
        EXPECT_FALSE(askForFile("Orve", "txt"));
    }
    setenv("DISPLAY", display.c_str(), 1);
    Window::enable(false);
    EXPECT_FALSE(Window::open("Orve"));
}

// In a process of its own, which has no display any more afterwards.
TEST_F(WindowTest, OutlivesItsDisplay) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto lose = [](const std::function<void(std::function<void()>)>& show) {
        auto* server = popen("echo $$; exec setpriv --pdeathsig TERM Xvfb -displayfd 1 2>/dev/null", "r");
        int process = 0, number = 0;
        if (std::fscanf(server, "%d %d", &process, &number) != 2) std::exit(2);
        setenv("DISPLAY", (":" + std::to_string(number)).c_str(), 1);
        Window::enable(true);
        show([&] {
            kill(process, SIGTERM);
            pclose(server);
        });
        std::exit(HasFailure() || Window::open("Orve") || askForFile("Orve", "txt") ? 3 : 0);
    };
    const auto whileOpen = [](const auto& end) { EXPECT_FALSE(openAndDo([&](Window&) { end(); })); };
    const auto betweenWindows = [](const auto& end) {
        EXPECT_FALSE(openAndDo([](Window& tk) { tk.cancel(); }));
        end();
    };
    const auto inADialog = [](const auto& end) {
        Window::whenShown([&](Window&) { end(); });
        EXPECT_FALSE(askForFile("Orve", "txt"));
    };
    EXPECT_EXIT(lose(whileOpen), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(lose(betweenWindows), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(lose(inADialog), testing::ExitedWithCode(0), "");
}

// Nobody is there to close the outer window when the inner one is gone.
TEST_F(WindowTest, EndsWithAllWindows) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto endWithin = [] {
        EXPECT_FALSE(openAndDo([](Window&) { EXPECT_FALSE(openAndDo([](Window&) { Window::end(); })); }));
        std::exit(HasFailure() || Window::open("Orve") ? 3 : 0);
    };
    EXPECT_EXIT(endWithin(), testing::ExitedWithCode(0), "");
}

TEST_F(WindowTest, AsksForAFile) {
    Window::whenShown([](Window& tk) { tk("set", "tk::Priv(selectFilePath)", "/tmp/a [b].csv"); });
    EXPECT_EQ(askForFile("Orve", "xlsx;csv;txt").value(), "/tmp/a [b].csv");
    Window::whenShown([](Window& tk) { tk("event", "generate", ".__tk_filedialog", "<Escape>"); });
    EXPECT_EQ(askForFile("Orve", "xlsx;csv;txt", {.these = "A", .all = "B"}).value(), std::nullopt);
    Window::whenShown([](Window&) { EXPECT_TRUE(Window::interrupt()); });
    EXPECT_EQ(askForFile("Orve", "txt").value(), std::nullopt);
    EXPECT_FALSE(Window::interrupt());

    // Instruments write such names.
    const auto folder = std::filesystem::path(testing::TempDir()) / "asks_for_a_file",
               before = std::filesystem::current_path();
    std::filesystem::create_directories(folder);
    const std::ofstream written(folder / "POMIAR.TXT");
    std::filesystem::current_path(folder);
    std::string offered;  // looked at only afterwards, since what fails while the dialog is open counts as Escape
    Window::whenShown([&](Window& tk) {
        tk("update");
        offered = tk(".__tk_filedialog.contents.icons", "get", 0);
        tk("event", "generate", ".__tk_filedialog", "<Escape>");
    });
    EXPECT_TRUE(askForFile("Orve", "csv;txt"));
    EXPECT_EQ(offered, "POMIAR.TXT");
    std::filesystem::current_path(before);
}

TEST_F(WindowTest, ListsGoThereAndBack) {
    auto tk = Window::open("Orve").value();
    const Words items = {"A - opisy", "", "[exit 1]", "{", "\\", "Ł\n\"", "#"};
    EXPECT_EQ(tk.items(tk.list(items)), items);
    EXPECT_EQ(tk("lindex", tk.list(items), 2), items[2]);
    EXPECT_THROW(tk.items("{"), RuntimeError);
}

}  // namespace
}  // namespace support
