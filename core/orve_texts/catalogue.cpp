#include "catalogue.h"

#include <mutex>
#include <set>
#include <string>
#include <unordered_map>

#include "orve_texts.h"

namespace orve_texts {
namespace {

constexpr Entry entries[] = {
#include "catalogue.inc"
};

const Entry* find(std::string_view key) {
    static const auto index = [] {
        std::unordered_map<std::string_view, const Entry*> byKey;
        for (const Entry& entry : entries) byKey.emplace(entry.key, &entry);
        return byKey;
    }();
    const auto found = index.find(key);
    return found == index.end() ? nullptr : found->second;
}

// A caller may have put the key together on the spot, and keeps what it got.
std::string_view kept(std::string_view key) {
    static std::mutex guard;
    static std::set<std::string, std::less<>> unknown;
    const std::scoped_lock lock(guard);
    return *unknown.emplace(key).first;
}

}  // namespace

constexpr Catalogue KATALOG = entries;

std::string_view Entry::text(Market market) const {
    switch (market) {
        case Market::PL: return PL;
        case Market::DE: return DE;
        case Market::RO: return RO;
    }
    return {};
}

std::string_view T(std::string_view klucz, std::optional<Market> rynek) noexcept {
    const Entry* entry = find(klucz);
    if (!entry) return kept(klucz);
    const auto text = entry->text(rynek ? *rynek : orve_market::rynek());
    if (!text.empty()) return text;
    return entry->PL.empty() ? entry->key : entry->PL;
}

}  // namespace orve_texts
