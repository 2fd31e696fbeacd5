#include "host/commandline.h"

#include <algorithm>
#include <utility>

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/commandline/selection.h"
#include "host/commandline/session.h"
#include "support/text.h"
#include "support/window.h"

namespace host {

namespace {

Answer<GcGePoint3d> askPoint(std::string_view prompt) {
    for (;;) {
        auto typed = gcedGetString(false, prompt);
        if (!typed) return {typed.status};
        if (typed->empty()) return {RTNONE};
        if (auto point = readPoint(*typed)) return {RTNORM, *point};
        refusePoint(*typed);
    }
}

// People type "schimbă" where the word is "Schimba".
std::string simple(std::string_view word) { return support::lower(support::withoutMarks(word)); }

std::string capitals(std::string_view word) {
    std::string found;
    while (!word.empty())
        if (auto character = support::takeCharacter(word); support::isUpper(character))
            support::append(found, character);
    return simple(found);
}

// The word that was meant; see gcedGetKword.
std::optional<std::string_view> chooseWord(std::span<const std::string_view> words, std::string_view typed) {
    if (typed.starts_with('_')) typed.remove_prefix(1);
    auto answer = simple(typed);
    auto fits = [&](auto&& test) -> std::optional<std::string_view> {
        auto found = std::ranges::find_if(words, test);
        if (found == words.end() || std::any_of(found + 1, words.end(), test)) return {};
        return *found;
    };
    if (answer.empty()) return {};
    if (auto whole = fits([&](auto word) { return simple(word) == answer; })) return whole;
    if (auto shortcut = fits([&](auto word) { return capitals(word) == answer; })) return shortcut;
    return fits([&](auto word) { return simple(word).starts_with(answer); });
}

}  // namespace

void gcutPrintf(std::string_view text) { session().print(text); }

Answer<std::string> gcedGetString(bool blanksAllowed, std::string_view prompt) {
    auto typed = session().read(prompt, blanksAllowed);
    if (!typed) return {RTCANCEL};
    return {RTNORM, std::move(*typed)};
}

Answer<GcGePoint3d> gcedGetPoint(std::string_view prompt, std::optional<GcGePoint3d>) { return askPoint(prompt); }

Answer<GcGePoint3d> gcedGetCorner(GcGePoint3d, std::string_view prompt) {
    if (fault("gcedGetCorner") != Gcad::eOk) return {RTFAIL};
    return askPoint(prompt);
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

Answer<gds_name> gcedEntSel(std::string_view prompt) {
    for (;;) {
        auto typed = gcedGetString(false, prompt);
        if (!typed) return {typed.status};
        if (typed->empty()) return {RTNONE};
        std::optional<gds_name> found;
        if (auto point = readPoint(*typed)) {
            found = pick(*point, *typed);
        } else if (support::sameIgnoringCase(*typed, "L")) {
            found = lastDrawn();
        } else if (found = byHandle(*typed); !found) {
            refuse(*typed, "is no object. Type a point x,y, a handle such as #2A, or L (last).");
            continue;
        }
        return found ? Answer<gds_name>{RTNORM, *found} : Answer<gds_name>{RTFAIL};
    }
}

Answer<std::vector<gds_name>> gcedSSGet(std::string_view mode) {
    if (mode != "_X") return selectObjects(false);
    std::vector<gds_name> all;
    for (auto* block : store().living(store().table("BLOCK_RECORD").members))
        if (isSpace(*block)) std::ranges::copy(namesOf(store().living(block->members)), std::back_inserter(all));
    return {all.empty() ? RTFAIL : RTNORM, std::move(all)};
}

int gcedSSSetFirst(std::span<const gds_name> names) {
    auto found = living(names);
    if (!found.empty()) {
        store().picked = found;
        store().editsWhenPicked = store().edits;
    }
    return static_cast<int>(found.size());
}

AdsStatus gcedRedraw(gds_name name, int mode) {
    if (living({&name, 1}).empty()) return RTFAIL;
    if (mode == 3)
        store().highlighted.insert(name);
    else
        store().highlighted.erase(name);
    return RTNORM;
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
