#include <exception>
#include <filesystem>
#include <new>

#include "host/classes/opening.h"
#include "host/commandline/builtins.h"
#include "host/commandline/session.h"
#include "host/file.h"
#include "support/file.h"

namespace host::builtins {

namespace {

// Says why a drawing is not opened or saved. What follows in a script relies on it.
void refuseFile(const std::string& why) {
    say(why);
    session().stopScript(why);
}

bool mayDropChanges() { return !unsavedChanges() || agree("Discard the changes?"); }

// For another drawing.
bool leaveDrawing() {
    const bool leaves = mayDropChanges();
    if (!leaves) session().stopScript("The changes were not discarded.");
    return leaves;
}

std::optional<std::filesystem::path> askForPath(std::string_view prompt) {
    const auto typed = ask(prompt);
    if (!typed) return {};
    auto path = support::typedPath(*typed);
    if (path.empty()) return {};
    std::error_code ignored;
    const bool isFolder = is_directory(findDrawing(path), ignored);  // "plan" may mean plan.dxf beside it
    if (path.has_filename() && !isFolder) return path;
    refuseFile("\"" + path.string() + "\" is a folder.");
    return {};
}

bool isThere(const std::filesystem::path& file) {
    std::error_code ignored;
    return exists(file, ignored);
}

// Opens or saves, and says what came of it.
void transfer(std::vector<std::string> (*how)(const std::filesystem::path&), const std::filesystem::path& path,
              std::string_view done) {
    try {
        auto remarks = how(path);
        say(std::string(done) + " " + path.string() + ".");
        for (auto& remark : remarks) say(remark);
    } catch (const std::bad_alloc&) {
        refuseFile("There is not enough memory for " + path.string() + ".");
    } catch (const std::exception& error) {
        refuseFile(error.what());
    }
}

void saveTo(const std::filesystem::path& path) { transfer(&saveDrawing, path, "Saved"); }

}  // namespace

void startAnew() {
    if (!leaveDrawing()) return;
    newDrawing();
    session().rest.reset();  // the Y of "NEW Y", where nothing had to be asked
    say("New drawing.");
}

void open() {
    auto path = askForPath("\nDrawing to open: ");
    if (!path) return;
    const auto file = findDrawing(*path);
    if (!isThere(file) || leaveDrawing()) transfer(&openDrawing, file, "Opened");  // a missing one is only told
}

void saveAs() {
    auto path = askForPath("\nSave the drawing as: ");
    if (!path) return;
    *path = withEnding(*path);
    // Scripts go on without being asked.
    const bool asks = session().terminal->person && isThere(*path);
    if (!asks || agree(path->string() + " exists. Replace it?")) saveTo(*path);
}

void save() {
    const auto& file = store().file;
    if (file.empty()) return saveAs();
    std::optional<support::FileLock> lock(file);  // or two scripts save at once, and the changes of one are lost
    if (changedByOthers()) {
        const auto changed = "Another program has changed " + file + " since it was opened.";
        if (session().terminal->script) return refuseFile(changed);
        lock.reset();  // nobody waits for an answer
        if (!agree(changed + " Replace it?")) return;
    }
    saveTo(file);
}

void quit() { session().quit = mayDropChanges(); }

}  // namespace host::builtins
