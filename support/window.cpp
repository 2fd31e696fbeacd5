#include "support/window.h"

#include <tk.h>

#include <csignal>
#include <cstdlib>
#include <deque>
#include <exception>
#include <span>
#include <utility>

#include "support/error.h"
#include "support/text.h"

namespace support {
namespace {

bool enabled = false;
Display* connection = nullptr;        // the toolkit keeps it from the first window on
volatile std::sig_atomic_t over = 0;  // the display is gone, or the person who sat there

bool displayThere() {
    if (connection && !over) XSync(connection, False);
    return !over;
}

std::function<void(Window&)>& shownHook() {
    static std::function<void(Window&)> hook;
    return hook;
}

void tellTest(Window& window) {
    if (auto hook = shownHook()) hook(window);  // a copy, since the hook may put another in its place
}

// The look of all windows, and the keys of their fields. Classic widgets get the colours of the theme, so that both
// kinds stand together well. Texts are as many pixels high on every screen: windows would outgrow small ones with fine
// pixels.
constexpr const char* kLook = R"(apply {{} {
    tk scaling 1.333
    wm withdraw .
    wm attributes . -topmost 1
    bind TkFDialog <Map> { wm attributes %W -topmost 1 }
    auto_load ::tk::dialog::file::
    set ::tk::dialog::file::showHiddenBtn 1
    set ::tk::dialog::file::showHiddenVar 0

    foreach font {TkDefaultFont TkTextFont TkHeadingFont TkMenuFont TkCaptionFont} { font configure $font -size 10 }
    ttk::style theme use clam
    ttk::style element create Tick.indicator from alt Checkbutton.indicator
    ttk::style layout TCheckbutton [string map {Checkbutton.indicator Tick.indicator} [ttk::style layout TCheckbutton]]
    ttk::style configure . -background #eeebe7 -lightcolor #f8f6f3 -darkcolor #dcdad5 -bordercolor #a8a49c
    ttk::style map . -background {disabled #eeebe7 active #f8f6f3}
    ttk::style configure TButton -padding {10 4}
    ttk::style configure TEntry -padding {5 3}
    ttk::style configure TCombobox -padding {5 3}
    ttk::style map TCombobox -fieldbackground {{readonly focus} #4a6984 readonly white} \
        -selectbackground {{readonly !focus} white} -selectforeground {{readonly !focus} black}
    ttk::style configure Treeview -rowheight [expr {[font metrics TkDefaultFont -linespace] + 6}]

    . configure -background #eeebe7
    foreach {option value} {
        background #eeebe7 highlightBackground #eeebe7 selectBackground #4a6984 selectForeground white
    } { option add *$option $value widgetDefault }
    foreach {option value} {
        background white relief flat borderWidth 4
        highlightThickness 1 highlightBackground #a8a49c highlightColor #4a6984
    } { foreach class {Entry Listbox Text} { option add *$class.$option $value widgetDefault } }

    bind all <KP_Enter> { event generate %W <Return> }
    event delete <<LineStart>> <Control-a>
    event add <<SelectAll>> <Control-a>
    bind Entry <<Paste>> {ttk::entry::Paste %W}
}})";

// A place that the window's builder has chosen stays. The widget that is to have the keys is known once it is on the
// screen, hence the update, during which the window can already be closed again.
constexpr const char* kShow = R"(
    update idletasks
    wm minsize . [winfo reqwidth .] [winfo reqheight .]
    if {[wm positionfrom .] eq {}} { tk::PlaceWindow . } else { wm deiconify . }
    update
    catch { focus -force [focus -lastfor .] }
)";

struct Release {
    void operator()(Tcl_Obj* object) const { Tcl_DecrRefCount(object); }
    void operator()(Tcl_Interp* interpreter) const { Tcl_DeleteInterp(interpreter); }
};
using Object = std::unique_ptr<Tcl_Obj, Release>;

Object held(Tcl_Obj* object) {
    Tcl_IncrRefCount(object);
    return Object(object);
}

Tcl_Obj* object(const std::string& text) { return Tcl_NewStringObj(text.data(), static_cast<int>(text.size())); }

Object listOf(const std::vector<std::string>& items) {
    auto list = held(Tcl_NewListObj(0, nullptr));
    for (const auto& item : items) Tcl_ListObjAppendElement(nullptr, list.get(), object(item));
    return list;
}

std::string textOf(Tcl_Obj* object) {
    int size = 0;
    const char* text = Tcl_GetStringFromObj(object, &size);
    return {text, static_cast<std::size_t>(size)};
}

// While a window waits for its answer, keys and buttons reach no other: it may have been opened by one of them.
class Modal {
public:
    explicit Modal(Tcl_Interp* interpreter) {
        if (!cancelling) cancelling = Tcl_AsyncCreate(&cancel, nullptr);
        outer_ = std::exchange(waiting, interpreter);
        before_ = Tk_RestrictEvents(&choose, interpreter, &beforeData_);
    }
    ~Modal() {
        ClientData ignored = nullptr;
        Tk_RestrictEvents(before_, beforeData_, &ignored);
        waiting = outer_;
    }
    Modal(const Modal&) = delete;
    Modal& operator=(const Modal&) = delete;

    // The display can go away, as when someone comes back to a session over the network. Xlib would end the program
    // then, and the drawing with it; instead all windows are cancelled, as soon as Xlib is no longer in the middle of a
    // call.
    static void loseDisplay(Display*, void*) { Window::end(); }
    static bool interrupt() {
        if (waiting) Tcl_AsyncMark(cancelling);
        return waiting != nullptr;
    }

private:
    static Tk_RestrictAction choose(ClientData interpreter, XEvent* event) {
        const bool input = event->type >= KeyPress && event->type <= EnterNotify;
        auto* window = input ? Tk_IdToWindow(event->xany.display, event->xany.window) : nullptr;
        return window && Tk_Interp(window) != interpreter ? TK_DISCARD_EVENT : TK_PROCESS_EVENT;
    }

    static int cancel(ClientData, Tcl_Interp*, int code) {
        if (waiting) Tcl_Eval(waiting, "destroy .");
        return code;
    }

    static inline Tcl_Interp* waiting = nullptr;
    static inline Tcl_AsyncHandler cancelling = nullptr;

    Tcl_Interp* outer_ = nullptr;
    ClientData beforeData_ = nullptr;
    Tk_RestrictProc* before_ = nullptr;
};

}  // namespace

struct Window::Inside {
    struct Action {
        Inside& window;
        std::function<void()> run;
    };

    std::optional<bool> outcome = {};
    std::exception_ptr thrown = {};
    std::deque<Action> actions = {};  // the toolkit keeps their addresses
    std::unique_ptr<Tcl_Interp, Release> tcl{Tcl_CreateInterp()};

    bool open() const { return !outcome && Tk_MainWindow(tcl.get()); }
    void end(bool accepted) {
        if (!outcome) outcome = accepted;
    }
    // Takes the widgets away at once, since that also ends a dialog of the toolkit that waits above the window.
    void fail(std::exception_ptr error) {
        thrown = std::move(error);
        outcome = false;
        Tcl_Eval(tcl.get(), "destroy .");
    }
    void passOn() {
        if (thrown) std::rethrow_exception(std::exchange(thrown, nullptr));
    }

    // What comes after the window has ended, such as a timer, finds nothing to act on and is passed over.
    static int act(ClientData data, Tcl_Interp*, int, Tcl_Obj* const*) {
        auto& action = *static_cast<Action*>(data);
        if (action.window.outcome) return TCL_OK;
        try {
            action.run();
        } catch (...) {
            action.window.fail(std::current_exception());
        }
        return TCL_OK;
    }
    static int failInBackground(ClientData data, Tcl_Interp*, int, Tcl_Obj* const* words) {
        auto& inside = *static_cast<Inside*>(data);
        if (!inside.outcome) inside.fail(std::make_exception_ptr(RuntimeError(textOf(words[1]))));
        return TCL_OK;
    }
};

std::optional<Window> Window::open(std::string_view title) {
    const char* display = std::getenv("DISPLAY");
    if (!enabled || !display || !*display || !displayThere()) return {};

    [[maybe_unused]] static const bool prepared = (Tcl_FindExecutable(nullptr), true);
    auto inside = std::make_unique<Inside>();
    auto* tcl = inside->tcl.get();
    Tcl_SetVar(tcl, "argv0", "orve", TCL_GLOBAL_ONLY);  // names the program to the window manager
    if (Tcl_Init(tcl) != TCL_OK || Tk_Init(tcl) != TCL_OK) return {};
    if (!connection) {  // the usual handlers of all these errors end the program
        connection = Tk_Display(Tk_MainWindow(tcl));
        Tk_CreateErrorHandler(connection, -1, -1, -1, nullptr, nullptr);  // something else has closed a window
        XSetIOErrorHandler([](Display*) { return 0; });
        XSetIOErrorExitHandler(connection, &Modal::loseDisplay, nullptr);
    }

    Tcl_CreateObjCommand(tcl, "failInBackground", &Inside::failInBackground, inside.get(), nullptr);
    Window window(std::move(inside));
    window("interp", "bgerror", "", "failInBackground");
    window("eval", kLook);
    window("wm", "title", ".", title);
    window("wm", "protocol", ".", "WM_DELETE_WINDOW", window.on([&inside = *window.inside_] { inside.end(false); }));
    return window;
}

bool Window::interrupt() { return Modal::interrupt(); }

void Window::end() {
    over = 1;
    interrupt();
}

bool Window::enable(bool on) { return std::exchange(enabled, on); }

void Window::whenShown(std::function<void(Window&)> hook) { shownHook() = std::move(hook); }

Window::Window(std::unique_ptr<Inside> inside) : inside_(std::move(inside)) {}
Window::Window(Window&&) noexcept = default;
Window& Window::operator=(Window&&) noexcept = default;
Window::~Window() = default;

std::string Window::call(const std::vector<std::string>& words) {
    auto* tcl = inside_->tcl.get();
    int status = Tcl_EvalObjEx(tcl, listOf(words).get(), TCL_EVAL_GLOBAL);  // a list is run word by word
    auto result = textOf(Tcl_GetObjResult(tcl));
    inside_->passOn();
    if (status != TCL_OK) throw RuntimeError(result);
    return result;
}

std::string Window::on(std::function<void()> action) {
    auto& actions = inside_->actions;
    auto name = "action" + std::to_string(actions.size());
    auto& kept = actions.emplace_back(Inside::Action{*inside_, std::move(action)});
    Tcl_CreateObjCommand(inside_->tcl.get(), name.c_str(), &Inside::act, &kept, nullptr);
    return name;
}

std::string Window::list(const std::vector<std::string>& items) { return textOf(listOf(items).get()); }

std::vector<std::string> Window::items(const std::string& list) {
    int count = 0;
    Tcl_Obj** objects = nullptr;
    auto* tcl = inside_->tcl.get();
    auto whole = held(object(list));
    if (Tcl_ListObjGetElements(tcl, whole.get(), &count, &objects) != TCL_OK)
        throw RuntimeError(textOf(Tcl_GetObjResult(tcl)));
    std::vector<std::string> result;
    for (auto* item : std::span(objects, static_cast<std::size_t>(count))) result.push_back(textOf(item));
    return result;
}

void Window::field(std::string_view name, std::string_view text, int width) {
    (*this)("set", name, text);
    (*this)("ttk::entry", name, "-textvariable", name, "-width", width);
}

void Window::choice(std::string_view name, const std::vector<std::string>& texts, std::size_t chosen, int width) {
    (*this)("set", name, texts.at(chosen));
    (*this)("ttk::combobox", name, "-textvariable", name, "-values", list(texts), "-state", "readonly", "-width",
            width);
}

void Window::key(std::string_view name, std::function<void()> action) {
    (*this)("after", 0, "after", 500, "bind", ".", name, on(std::move(action)));  // counted from when it opens
}

void Window::enterAndEscape() {
    key("<Return>", [this] { accept(); });
    key("<Escape>", [this] { cancel(); });
    (*this)("bind", "TButton", "<Return>", "%W invoke; break");
}

void Window::accept() { inside_->end(true); }
void Window::cancel() { inside_->end(false); }

bool Window::run() {
    auto& inside = *inside_;
    const Modal modal(inside.tcl.get());
    auto show = [this] {
        (*this)("eval", kShow);
        if (inside_->open()) tellTest(*this);
    };
    if (inside.open()) (*this)("after", 0, on(show));
    while (inside.open() && !over) Tcl_DoOneEvent(TCL_ALL_EVENTS);
    inside.end(false);

    Tcl_Eval(inside.tcl.get(), "destroy .");
    while (Tcl_DoOneEvent(TCL_WINDOW_EVENTS | TCL_DONT_WAIT)) continue;  // until it is off the screen
    inside.passOn();
    return *inside.outcome;
}

std::optional<std::optional<std::string>> askForFile(std::string_view title, std::string_view extensions,
                                                     const FileLabels& labels) {
    auto window = Window::open(title);
    if (!window) return {};
    auto& tk = *window;

    // Instruments write POMIAR.TXT, and the dialog minds the case. It shows only the first endings.
    std::vector<std::string> endings;
    for (const auto& list : {std::string(extensions), upper(extensions)})
        for (auto extension : split(list, ';')) endings.push_back("." + std::string(extension));
    auto all = labels.all.empty() ? tk("namespace", "eval", "tk", "mc {All Files}") : std::string(labels.all);
    auto kinds = tk.list({tk.list({std::string(labels.these), tk.list(endings)}), tk.list({all, "*"})});

    const Modal modal(tk.inside_->tcl.get());
    tk("after", 0, tk.on([&tk] { tellTest(tk); }));
    try {
        auto path = tk("tk_getOpenFile", "-title", title, "-filetypes", kinds);
        return path.empty() ? std::optional<std::string>() : path;
    } catch (const RuntimeError&) {
        if (over) return {};
        if (Tk_MainWindow(tk.inside_->tcl.get())) throw;
        return std::optional<std::string>();
    }
}

}  // namespace support
