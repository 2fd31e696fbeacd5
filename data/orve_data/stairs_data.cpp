/*
 * Finds stair categories by exact key or label, with a fallback instead of an error, and checks a
 * market's table for consistency.
 */
#include "stairs_data.h"

namespace orve_data {

const StairsData::Category& StairsData::wt(std::string_view kat_key) const {
    const auto found = std::ranges::find(WT_KAT, kat_key, &Category::key);
    // front() needs at least one row, so WT_KAT must not be empty. The reference points into the
    // market's own table.
    return found == WT_KAT.end() ? WT_KAT.front() : *found;
}

std::string_view StairsData::label_na_klucz(std::string_view label) const {
    const auto found = std::ranges::find(WT_KAT, label, &Category::label);
    return found == WT_KAT.end() ? WT_DOMYSLNA : found->key;
}

support::SelfTest selftest(const StairsData& data, std::size_t demanded) {
    support::SelfTest test{.mark = ""};
    test.settled(data.WT_KAT.size());  // complete rows
    test.check(std::ranges::count(data.kategorie(), data.WT_DOMYSLNA) > 0, "WT_DOMYSLNA spoza WT_KAT");
    // Strict on both sides: the target may not sit on a limit.
    test.check(data.BLONDEL.min < data.BLONDEL.cel && data.BLONDEL.cel < data.BLONDEL.max, "BLONDEL niespojny");
    test.settled(demanded + 8);  // no value of PROGI and no clause for stairs can be missing
    return test;
}

}  // namespace orve_data
