#include <algorithm>
#include <utility>

#include "browser.h"
#include "orve_ui_core.h"
#include "support/text.h"

// Shows which blocks a drawing has, and where.
namespace orve_blocks_impl {

using orve_cad_core::BlockUse;
using orve_ui_core::say;

namespace {

// The most frequent first, equal ones from A to Z.
void sortByUse(std::vector<BlockUse>& dane) {
    std::ranges::stable_sort(dane, {}, [](auto& use) { return support::lower(use.name); });
    std::ranges::stable_sort(dane, std::ranges::greater(), [](auto& use) { return use.references.size(); });
}

void bloki() {
    host::thisRun<BrowserState>() = {};
    auto dane = orve_cad_core::wstawienia_blokow();
    if (dane.empty()) return say("bloki.msg_brak");
    std::size_t references = 0;
    for (const auto& use : dane) references += use.references.size();
    say("bloki.msg_znaleziono", {dane.size(), references});
    sortByUse(dane);
    browse({.dane = std::move(dane)});
}

// Typed by the browser itself, after a zoom.
void bloki_dalej() {
    auto state = std::exchange(host::thisRun<BrowserState>(), {});
    if (state.dane.empty()) return say("bloki.msg_brak");
    browse(std::move(state));
}

}  // namespace
}  // namespace orve_blocks_impl

extern "C" void orve_blocks_impl_load() {
    orve_ui_core::add({"ORVE_BLOKI", "ORVE_BLOCKS", &orve_blocks_impl::bloki, "bloki.msg_blad"});
    orve_ui_core::addQuiet({"ORVE_BLOKI_DALEJ", "ORVE_BLOCKS_NEXT", &orve_blocks_impl::bloki_dalej, "bloki.msg_blad"});
}
