#include "layout.h"

#include <algorithm>
#include <set>

#include "support/error.h"
#include "support/file.h"
#include "support/json.h"
#include "support/text.h"

namespace orve_draworder_impl {

using support::Json;

namespace {

constexpr std::string_view kKey = "orve_draworder";

}  // namespace

void sortuj(Warstwy& kolej) { std::ranges::stable_sort(kolej, {}, support::lower); }

Odtworzona odtworz(const Warstwy& kolej, const Warstwy& zapisana) {
    const std::set<std::string_view> present(kolej.begin(), kolej.end()), saved(zapisana.begin(), zapisana.end());
    Odtworzona result;
    std::ranges::copy_if(zapisana, std::back_inserter(result.kolej),
                         [&](auto& name) { return present.contains(name); });
    result.pominiete = zapisana.size() - result.kolej.size();
    std::ranges::copy_if(kolej, std::back_inserter(result.kolej), [&](auto& name) { return !saved.contains(name); });
    return result;
}

void zapisz_uklad(const std::filesystem::path& file, const Warstwy& kolej) {
    const Json::Object layout{{std::string(kKey), Json::Array(kolej.begin(), kolej.end())}};
    support::replaceFile(file, support::writeJson(layout, {.indent = 2}));
}

Warstwy czytaj_uklad(const std::filesystem::path& file) {
    const auto layout = support::readJson(support::readFile(file));
    if (!layout.as<Json::Object>()) throw support::ValueError("the file holds no layout");
    const auto* saved = layout.find(kKey);
    if (!saved) return {};
    const auto* names = saved->as<Json::Array>();
    if (!names) throw support::ValueError("the file holds no list of layers");
    Warstwy kolej;
    for (const auto& name : *names) {
        const auto* text = name.as<std::string>();
        kolej.push_back(text ? *text : "");  // a name that no layer has
    }
    return kolej;
}

}  // namespace orve_draworder_impl
