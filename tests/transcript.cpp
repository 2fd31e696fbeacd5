#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>
#include <utility>
#include <vector>

#include "host/commands.h"
#include "host/file.h"
#include "host/testing.h"
#include "orve_boot.h"
#include "orve_market.h"
#include "program/screen.h"
#include "support/clock.h"
#include "support/error.h"
#include "support/file.h"
#include "support/http.h"
#include "support/number.h"
#include "support/text.h"

// Plays a transcript: types its lines into the command line with all modules, and compares what is answered. See
// README.
namespace {

namespace fs = std::filesystem;

bool isTyped(std::string_view line) { return line == ">" || line.starts_with("> "); }
bool isRemark(std::string_view line) { return line == "#" || line.starts_with("# "); }
bool isOrder(std::string_view line) { return line.starts_with('@'); }

void holdClock(const std::string& time) {
    std::tm parts = {};
    if (!::strptime(time.c_str(), "%Y-%m-%d %H:%M", &parts)) throw support::ValueError("no time: " + time);
    support::holdClock(std::chrono::system_clock::from_time_t(std::mktime(&parts)));
}

void reopen() {
    host::saveDrawing("reopened.dxf");
    host::openDrawing("reopened.dxf");
}

// What servers reply: each request takes the next word, and the last one stays.
std::vector<std::string> replies;

std::string nextReply() {
    const auto word = replies.empty() ? "nothing" : replies.front();
    if (replies.size() > 1) replies.erase(replies.begin());
    using support::HttpError, support::HttpFault;
    if (word == "nothing") throw HttpError(HttpFault::kNoAnswer, "no answer");
    if (word == "dropped") throw HttpError(HttpFault::kDropped, "the server hung up");
    if (support::readWhole(word)) throw HttpError(HttpFault::kStatus, "the server answers " + word);
    return support::readFile(word);
}

std::vector<std::string> wordsOf(std::string_view text) {
    const auto words = support::words(text);
    return {words.begin(), words.end()};
}

void obey(std::string_view order) {
    auto word = order.substr(0, order.find(' '));
    std::string value(order.substr(std::min(word.size() + 1, order.size())));
    if (word == "@market") return void(orve_market::ustaw_rynek(value));
    if (word == "@now") return holdClock(value);
    if (word == "@locked") return host::test::lockDrawing(true);
    if (word == "@reply") return void(replies = wordsOf(value));
    if (word == "@reopen") return reopen();
    if (word == "@build") return host::test::setBuild(static_cast<int>(support::readWhole(value).value()));
    throw support::ValueError("unknown order " + std::string(order));
}

// Goes through the lines of a transcript and writes them down again, with the answers of today.
class Play {
public:
    explicit Play(std::string_view text) : lines_(support::lines(text)), next_(lines_.begin()) {}

    std::string run() {
        terminal_ = {.readLine = [this](std::string_view prompt) { return type(prompt); },
                     .write = [this](std::string_view text) { answer_ += screen_.text(text); }};
        support::answerHttp([this](const support::HttpRequest& request) {
            answer_ += screen_.text("\nGET " + request.address);
            return nextReply();
        });
        host::commandLoop(terminal_);
        while (next_ != lines_.end()) type({});  // after QUIT
        finishAnswer();
        return written_;
    }

private:
    std::optional<std::string> type(std::string_view prompt) {
        if (prompt != host::kCommandPrompt) answer_ += screen_.question(prompt);
        if (!std::exchange(terminal_.failed, {}).empty()) answer_ += screen_.text("\n(failed)");
        screen_.answered();
        finishAnswer();
        while (next_ != lines_.end()) {
            std::string line(*next_++);
            written_ += line + "\n";
            if (isTyped(line)) {
                start();
                return line.substr(std::min<std::size_t>(2, line.size()));
            }
            if (isOrder(line)) obey(line);
        }
        return {};
    }

    // Orders before the first typed line hold already while the modules are loaded.
    void start() {
        if (!std::exchange(started_, true)) orve_boot::loadModules();
    }

    // Puts the new answer in the place of the old one; the empty lines behind that stay.
    void finishAnswer() {
        std::size_t empty = 0;
        for (; next_ != lines_.end() && !isTyped(*next_) && !isRemark(*next_) && !isOrder(*next_); ++next_)
            empty = support::trim(*next_).empty() ? empty + 1 : 0;
        for (auto line : support::lines(answer_))
            written_.append(line.substr(0, line.find_last_not_of(' ') + 1)) += '\n';
        written_.append(empty, '\n');
        answer_.clear();
    }

    std::vector<std::string_view> lines_;
    std::vector<std::string_view>::iterator next_;
    host::Terminal terminal_;
    Screen screen_;
    std::string answer_, written_;
    bool started_ = false;
};

// A folder of its own, which is also the user's home.
void enterNewHome(const fs::path& folder, const fs::path& files) {
    if (exists(files)) copy(files, folder, fs::copy_options::recursive);
    fs::current_path(folder);
    auto home = fs::current_path();
    create_directories(home / ".orve");
    ::setenv("HOME", home.c_str(), 1);
    ::setenv("ORVE_HOME", (home / ".orve").c_str(), 1);
    create_directories(home / "tmp");
    ::setenv("TMPDIR", (home / "tmp").c_str(), 1);
    ::setenv("TZ", "UTC", 1);
    ::unsetenv("PYTHONHOME");
}

std::string play(const fs::path& folder, const fs::path& file, const std::string& text) {
    enterNewHome(folder, file.parent_path() / "files");
    auto written = Play(text).run();
    written = support::replaceAll(written, fs::current_path().string(), "HOME");
    written = support::replaceAll(written, fs::read_symlink("/proc/self/exe").string(), "PROGRAM");
    written = support::replaceAll(written, orve_boot::modulesFolder().string(), "MODULES");
    fs::current_path("/");
    return written;
}

int compare(const fs::path& folder, const fs::path& file, const std::string& written) {
    auto now = folder / "now";
    std::ofstream(now) << written;
    return std::system(("diff -u --ignore-trailing-space '" + file.string() + "' '" + now.string() + "'").c_str()) == 0
               ? 0
               : 1;
}

}  // namespace

int main(int count, char** values) try {
    const std::vector<std::string> arguments(values + 1, values + count);
    bool update = arguments.size() == 2 && arguments[0] == "--update";
    if (arguments.size() != (update ? 2 : 1)) throw support::ValueError("transcript [--update] FILE");
    auto file = fs::absolute(arguments.back());
    const support::TemporaryFolder folder;
    auto written = play(folder.path(), file, support::readFile(file));
    if (host::test::openObjects() != 0) throw support::RuntimeError("objects were left open");
    if (!update) return compare(folder.path(), file, written);
    support::replaceFile(file, written);
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
