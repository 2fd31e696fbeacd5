#include "host/commandline.h"

#include <algorithm>
#include <utility>

#include "host/commandline/session.h"
#include "host/drawing/store.h"
#include "support/number.h"
#include "support/text.h"
#include "support/window.h"

namespace host {

namespace {

constexpr std::string_view kBlanks = " \t";

Answer<GcGePoint3d> askPoint(std::string_view prompt) {
    for (;;) {
        auto typed = gcedGetString(false, prompt);
        if (!typed) return {typed.status};
        if (typed->empty()) return {RTNONE};
        if (auto point = readPoint(*typed)) return {RTNORM, *point};
        refusePoint(*typed);
    }
}

std::string capitals(std::string_view word) {
    std::string found;
    while (!word.empty())
        if (auto character = support::takeCharacter(word); support::isUpper(character))
            support::append(found, character);
    return support::lower(found);
}

// The word that was meant; see gcedGetKword.
std::optional<std::string_view> chooseWord(std::span<const std::string_view> words, std::string_view typed) {
    if (typed.starts_with('_')) typed.remove_prefix(1);
    auto answer = support::lower(typed);
    auto fits = [&](auto&& test) -> std::optional<std::string_view> {
        auto found = std::ranges::find_if(words, test);
        if (found == words.end() || std::any_of(found + 1, words.end(), test)) return {};
        return *found;
    };
    if (answer.empty()) return {};
    if (auto whole = fits([&](auto word) { return support::lower(word) == answer; })) return whole;
    if (auto shortcut = fits([&](auto word) { return capitals(word) == answer; })) return shortcut;
    return fits([&](auto word) { return support::lower(word).starts_with(answer); });
}

}  // namespace

Session& session() {
    static Session current;
    store();  // throws when there is no host
    return current;
}

std::optional<std::string> Session::read(std::string_view prompt, bool wholeLine) {
    if (!rest) {
        std::optional<std::string> line;
        if (!lines.empty()) {
            line = std::move(lines.front());
            lines.pop_front();
        } else if (terminal && !inputEnded) {
            line = terminal->readLine(prompt);
            inputEnded = !line;
        }
        if (line) rest = support::trim(*line);
    }
    if (rest == "^C") {
        rest.reset();
        lines.clear();
        queued.clear();
    }
    if (!rest) return {};

    auto end = wholeLine ? std::string::npos : rest->find_first_of(kBlanks);
    auto answer = rest->substr(0, end);
    if (end == std::string::npos)
        rest.reset();
    else
        rest->erase(0, rest->find_first_not_of(kBlanks, end));
    return answer;
}

void gcutPrintf(std::string_view text) {
    auto& current = session();
    if (current.terminal)
        current.terminal->write(text);
    else
        current.unread += text;
}

Answer<std::string> gcedGetString(bool blanksAllowed, std::string_view prompt) {
    auto typed = session().read(prompt, blanksAllowed);
    if (!typed) return {RTCANCEL};
    return {RTNORM, std::move(*typed)};
}

std::optional<GcGePoint3d> readPoint(std::string_view typed) {
    auto pieces = support::split(typed, ',');
    if (pieces.size() != 2 && pieces.size() != 3) return {};
    std::vector<double> numbers;
    for (auto piece : pieces) {
        auto number = support::readReal(piece);
        if (!number) return {};
        numbers.push_back(*number);
    }
    GcGePoint3d point{numbers[0], numbers[1], numbers.size() == 3 ? numbers[2] : 0};
    if (!finite(point)) return {};
    return point;
}

void refuse(std::string_view typed, std::string_view why) {
    session().rest.reset();
    gcutPrintf("\n\"" + std::string(typed).append("\" ").append(why));
}
void refusePoint(std::string_view typed) { refuse(typed, "is no point. Type x,y such as 10,5."); }

Answer<GcGePoint3d> gcedGetPoint(std::string_view prompt, std::optional<GcGePoint3d>) { return askPoint(prompt); }

Answer<GcGePoint3d> gcedGetCorner(GcGePoint3d, std::string_view prompt) {
    if (fault("gcedGetCorner") != Gcad::eOk) return {RTFAIL};
    return askPoint(prompt);
}

std::optional<GcDbExtents> askWindow() {
    auto first = gcedGetPoint("\nFirst corner: ");
    if (!first) return {};
    auto second = gcedGetCorner(*first, "\nOpposite corner: ");
    if (!second) return {};
    GcDbExtents window;
    window.addPoint(*first);
    window.addPoint(*second);
    return window;
}

Answer<std::string> gcedGetKword(std::string_view words, std::string_view prompt) {
    auto listed = support::words(words);
    for (;;) {
        auto typed = gcedGetString(false, prompt);
        if (!typed) return {typed.status};
        if (typed->empty()) return {RTNONE};
        if (auto word = chooseWord(listed, *typed)) return {RTNORM, std::string(*word)};
        refuse(*typed, "is not clear. Type one of: " + support::join(listed, ", ") + ".");
    }
}

Answer<std::string> gcedGetFileD(std::string_view title, std::string_view extensions, std::string_view these,
                                 std::string_view all) {
    store();
    if (fault("gcedGetFileD") != Gcad::eOk) return {RTFAIL};
    auto answered = support::askForFile(title, extensions, {these, all});
    if (!answered) throw HostError("there is no file dialog");
    if (!*answered) return {RTCANCEL};
    return {RTNORM, std::move(**answered)};
}

GcEdJig::DragStatus GcEdJig::drag() {
    store();
    if (fault("drag") != Gcad::eOk) return kNoChange;
    auto status = sampler();
    if (status == kCancel || status == kNull) return status;
    update();
    entity();
    return kNormal;
}

GcEdJig::DragStatus GcEdJig::acquirePoint(GcGePoint3d& point, const GcGePoint3d&) {
    auto picked = askPoint(prompt_);
    if (!picked) return picked.status == RTNONE ? kNull : kCancel;
    point = *picked;
    return kNormal;
}

void GcEdJig::setDispPrompt(std::string_view prompt) { prompt_ = prompt; }

}  // namespace host
