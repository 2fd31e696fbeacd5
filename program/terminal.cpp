#include "terminal.h"

#include <histedit.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>
#include <clocale>
#include <csignal>
#include <cstdio>
#include <iostream>
#include <utility>

#include "screen.h"
#include "support/interrupted.h"
#include "support/text.h"
#include "support/window.h"

namespace {

using support::interrupted;

// The terminal went away, or the system shuts down: the running command gives up as after Ctrl-C, and the input is at
// its end, so that the program can keep the drawing.
volatile std::sig_atomic_t ended = 0;

void endInput(int) {
    ended = 1;
    interrupted = 1;
    support::Window::end();
}

void show(const std::string& text) {
    std::fputs(text.c_str(), stdout);
    std::fflush(stdout);
}

// One line of input that can be edited. Ctrl-C is an ordinary key here and means the same as Escape.
class LineEditor {
public:
    LineEditor() : editor_(el_init("orve", stdin, stdout, stderr)), history_(history_init()) {
        HistEvent event;
        history(history_, &event, H_SETSIZE, 500);
        history(history_, &event, H_SETUNIQUE, 1);
        el_set(editor_, EL_CLIENTDATA, this);
        el_set(editor_, EL_PROMPT, &promptOf);
        el_set(editor_, EL_HIST, history, history_);
        el_set(editor_, EL_EDITOR, "emacs");
        el_set(editor_, EL_SIGNAL, 1);  // follows the size of the window
        el_wset(editor_, EL_GETCFN, &readKey);
        el_set(editor_, EL_SETTY, "-d", "-isig", nullptr);
        el_wset(editor_, EL_ADDFN, L"orve-escape", L"Escape", &onEscape);  // its narrow twin leaks
        el_wset(editor_, EL_ADDFN, L"orve-end", L"End of input", &onEnd);
        el_set(editor_, EL_BIND, "^C", "orve-escape", nullptr);
        el_set(editor_, EL_BIND, "^D", "orve-end", nullptr);
        el_wset(editor_, EL_ADDFN, L"orve-complete", L"Completes the name of a file", &_el_fn_complete);
        el_set(editor_, EL_BIND, "^I", "orve-complete", nullptr);
        el_set(editor_, EL_BIND, "\\e[3~", "ed-delete-next-char", nullptr);
        el_set(editor_, EL_BIND, "\\e[1;5D", "ed-prev-word", nullptr);
        el_set(editor_, EL_BIND, "\\e[1;5C", "em-next-word", nullptr);
        // Insert, the page keys and F5 to F12, which hands used to drawing press: unknown, they would leave a "~"
        // behind.
        for (const int key : {2, 5, 6, 15, 17, 18, 19, 20, 21, 23, 24})
            el_set(editor_, EL_BIND, ("\\e[" + std::to_string(key) + "~").c_str(), "ed-unassigned", nullptr);
    }
    ~LineEditor() {
        history_end(history_);
        el_end(editor_);
    }
    LineEditor(const LineEditor&) = delete;
    LineEditor& operator=(const LineEditor&) = delete;

    enum class Key { kEnter, kEscape, kEnd };
    struct Typed {
        Key key;
        std::string line;
    };
    std::optional<Typed> read(std::string prompt) {  // nothing: the terminal is gone
        prompt_ = std::move(prompt);
        key_ = Key::kEnter;
        int length = 0;
        const char* line = nullptr;
        do {
            errno = 0;
            line = el_gets(editor_, &length);
            if (!line && std::exchange(interrupted, 0)) return Typed{Key::kEscape, {}};
        } while (!line && errno == EINTR);  // a signal is no end of the input
        if (!line) return {};
        return Typed{key_, std::string(support::trim({line, static_cast<std::size_t>(length)}))};
    }
    void remember(const std::string& line) {
        HistEvent event;
        if (!line.empty()) history(history_, &event, H_ENTER, line.c_str());
    }

private:
    static LineEditor& self(EditLine* editor) {
        LineEditor* found = nullptr;
        el_get(editor, EL_CLIENTDATA, &found);
        return *found;
    }
    // Arrows and the like arrive as Escape and more at once. After the key itself nothing follows; left to the editor,
    // it would swallow the next one: a "no" that becomes a plain Enter.
    static int readKey(EditLine* editor, wchar_t* key) {
        constexpr int kPatience = 100;  // milliseconds
        el_wset(editor, EL_GETCFN, EL_BUILTIN_GETCFN);
        const int count = el_wgetc(editor, key);
        el_wset(editor, EL_GETCFN, &readKey);
        pollfd more{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
        if (count == 1 && *key == L'\x1B' && ::poll(&more, 1, kPatience) == 0) *key = L'\x03';
        return count;
    }
    static char* promptOf(EditLine* editor) { return self(editor).prompt_.data(); }
    static unsigned char onEscape(EditLine* editor, int) {
        self(editor).key_ = Key::kEscape;
        el_push(editor, "\n");
        return CC_NORM;
    }
    static unsigned char onEnd(EditLine* editor, int) {
        auto* line = el_line(editor);
        if (line->lastchar != line->buffer) return CC_ERROR;
        self(editor).key_ = Key::kEnd;
        el_push(editor, "\n");
        return CC_NORM;
    }

    EditLine* editor_;
    History* history_;
    std::string prompt_;
    Key key_ = Key::kEnter;
};

std::optional<std::string> readTyped(LineEditor& editor, const std::string& shown, bool forCommand) {
    if (std::exchange(interrupted, 0)) {
        show(shown + "\n");
        return "^C";
    }
    auto lastLine = shown.rfind('\n') + 1;  // the editor knows prompts of one line
    show(shown.substr(0, lastLine));
    auto typed = editor.read(shown.substr(lastLine));
    if (!typed) return {};
    if (typed->key == LineEditor::Key::kEscape) return "^C";
    if (typed->key == LineEditor::Key::kEnd) return forCommand ? "QUIT" : "^C";
    if (forCommand) editor.remember(typed->line);
    return typed->line;
}

}  // namespace

bool personAtTerminal() { return isatty(STDIN_FILENO) != 0 && isatty(STDOUT_FILENO) != 0; }

host::Terminal openTerminal() {
    auto screen = std::make_shared<Screen>();
    host::Terminal terminal{.readLine = {}, .write = [screen](std::string_view text) { show(screen->text(text)); }};
    terminal.person = isatty(STDIN_FILENO) != 0;  // also one who keeps a record with "| tee"
    terminal.script = !terminal.person;
    if (terminal.person) {
        struct sigaction ending = {};  // without SA_RESTART, so that a read that waits ends, too
        ending.sa_handler = &endInput;
        for (const int signal : {SIGHUP, SIGINT, SIGTERM}) ::sigaction(signal, &ending, nullptr);
        std::signal(SIGPIPE, SIG_IGN);  // "tee" ends first
    }
    if (personAtTerminal()) {
        if (!std::setlocale(LC_CTYPE, "") || MB_CUR_MAX == 1) std::setlocale(LC_CTYPE, "C.UTF-8");
        struct sigaction escape = {};  // without SA_RESTART as well: a pipe may never have anything to read
        escape.sa_handler = [](int) {
            if (!support::Window::interrupt()) interrupted = 1;
        };
        ::sigaction(SIGINT, &escape, nullptr);
        terminal.readLine = [screen, editor = std::make_shared<LineEditor>()](std::string_view prompt) {
            if (ended) return std::optional<std::string>();
            auto shown = screen->question(prompt);
            screen->answered();
            return readTyped(*editor, shown, prompt == host::kCommandPrompt);
        };
    } else {
        terminal.readLine = [screen](std::string_view prompt) -> std::optional<std::string> {
            if (ended) return {};
            show(screen->question(prompt));
            std::string line;
            if (!std::getline(std::cin, line)) {
                show(screen->newLine());
                return {};
            }
            line = support::decoded(support::trim(line));  // scripts come from many editors
            show(line + "\n");
            screen->answered();
            return line;
        };
    }
    return terminal;
}
