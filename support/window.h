#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "support/error.h"
#include "support/number.h"

namespace support {

// The outcomes of every window of options.
enum class Shown { kNoDisplay, kCancelled, kConfirmed };

// For a command that tells why it asks in another way, or cannot go on.
struct NoDisplay : Error {
    NoDisplay() : Error("NoDisplay", "no window can be shown here") {}
};

// What a file dialog calls the files that it looks for, and all files. Without a label the endings speak.
struct FileLabels {
    std::string_view these = {}, all = {};
};

// A window of the Tcl/Tk toolkit. Every argument of a call is one word, never a piece of script, so that a layer
// called "[exit 1]" stays a name:
//
//     auto window = Window::open(T("zlicz.tytul"));
//     if (!window) return Shown::kNoDisplay;
//     auto& tk = *window;
//     tk("ttk::button", ".ok", "-text", T("wspolne.wstaw"), "-command", tk.on([&] { tk.accept(); }));
//     tk("grid", ".ok");
//     return tk.run() ? Shown::kConfirmed : Shown::kCancelled;
class Window {
public:
    // Nothing when there is no display, or nobody sits at the program to answer (see `enable`).
    static std::optional<Window> open(std::string_view title);
    // Windows open only for a person: the program calls this when its input is a terminal, a test of windows always.
    static bool enable(bool);  // answers what held before
    static bool interrupt();   // cancels the window that waits; false when none does. A signal may call it.
    static void end();         // cancels all windows, and no other opens any more. A signal may call it.
    // Called each time a window is shown, with the window: lets a test press its buttons. An empty function ends it.
    static void whenShown(std::function<void(Window&)>);

    Window(Window&&) noexcept;
    Window& operator=(Window&&) noexcept;
    ~Window();

    template <class... Arguments> std::string operator()(const Arguments&... arguments) {
        return call({word(arguments)...});
    }
    std::string call(const std::vector<std::string>& words);  // throws RuntimeError with the toolkit's message

    // The name of a new Tcl command that runs the action; what it throws ends the window and comes out of `run`.
    std::string on(std::function<void()> action);
    std::string list(const std::vector<std::string>& items);  // items as one Tcl list
    std::vector<std::string> items(const std::string& list);  // and back

    // An entry field and a list of choices. Their values lie in variables of the same name: tk("set", ".width")
    void field(std::string_view name, std::string_view text, int width);
    void choice(std::string_view name, const std::vector<std::string>& texts, std::size_t chosen, int width);

    // What a key does anywhere in the window. It does so only after half a second, since the Enter that started the
    // command, or an Escape meant for the drawing, may still be on its way.
    void key(std::string_view name, std::function<void()> action);
    void enterAndEscape();  // accept and cancel; Enter on a button presses that one

    void accept();  // ends `run` with true
    void cancel();  // with false, as the close box does
    // Shows the window in the middle of the screen and waits; the widgets are gone afterwards, the variables stay.
    bool run();

private:
    friend std::optional<std::optional<std::string>> askForFile(std::string_view, std::string_view, const FileLabels&);

    struct Inside;
    explicit Window(std::unique_ptr<Inside>);
    static std::string word(std::string_view text) { return std::string(text); }
    static std::string word(std::same_as<bool> auto value) { return value ? "1" : "0"; }
    static std::string word(std::integral auto value) requires(!std::same_as<decltype(value), bool>) {
        return std::to_string(value);
    }
    static std::string word(double value) { return shortest(value); }

    std::unique_ptr<Inside> inside_;
};

// The toolkit's dialog for opening a file. `extensions` as in "xlsx;csv;txt". No value inside: closed without a choice;
// no value at all: no display.
std::optional<std::optional<std::string>> askForFile(std::string_view title, std::string_view extensions,
                                                     const FileLabels& labels = {});

}  // namespace support
