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

void sortuj(Layers& kolej) { std::ranges::stable_sort(kolej, {}, support::lower); }

RestoredOrder odtworz(const Layers& kolej, const Layers& savedOrder) {
    const std::set<std::string_view> present(kolej.begin(), kolej.end()), saved(savedOrder.begin(), savedOrder.end());
    RestoredOrder result;
    std::ranges::copy_if(savedOrder, std::back_inserter(result.kolej),
                         [&](auto& name) { return present.contains(name); });
    result.pominiete = savedOrder.size() - result.kolej.size();
    std::ranges::copy_if(kolej, std::back_inserter(result.kolej), [&](auto& name) { return !saved.contains(name); });
    return result;
}

void writeLayout(const std::filesystem::path& file, const Layers& kolej) {
    const Json::Object layout{{std::string(kKey), Json::Array(kolej.begin(), kolej.end())}};
    support::replaceFile(file, support::writeJson(layout, {.indent = 2}));
}

Layers readLayout(const std::filesystem::path& file) {
    const auto layout = support::readJson(support::readFile(file));
    if (!layout.as<Json::Object>()) throw support::ValueError("the file holds no layout");
    const auto* saved = layout.find(kKey);
    if (!saved) return {};
    const auto* names = saved->as<Json::Array>();
    if (!names) throw support::ValueError("the file holds no list of layers");
    Layers kolej;
    for (const auto& name : *names) {
        const auto* text = name.as<std::string>();
        kolej.push_back(text ? *text : "");  // a name that no layer has
    }
    return kolej;
}

}  // namespace orve_draworder_impl
