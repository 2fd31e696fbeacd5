#include <cmath>
#include <string>
#include <unordered_set>

#include "legend.h"
#include "orve_boot.h"
#include "orve_cad_core.h"
#include "orve_reactive_core.h"
#include "support/text.h"

namespace orve_legend_impl {

using namespace host;

namespace {

// By its name, since what is opened by its id may offer nothing but that.
double patternLength(GcDbObjectId linetype) {
    double length = 0;
    orve_boot::attempt(
        kModule,
        "nie udalo sie odczytac dlugosci wzorca linii — kreski w legendzie moga miec inna gestosc niz na rysunku", [&] {
            auto opened = gcdbOpenObject(linetype, GcDb::kForRead);
            if (!opened) return opened.status;
            auto record =
                gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead)->getAt(*opened->getName(), GcDb::kForRead);
            if (record) length = std::abs(record->patternLength());
            return record.status;
        });
    return length;
}

// The layers on which something lies, in a space or a block, in lower case. Samples of legends do not count: each layer
// that a legend ever showed would stay in use.
std::unordered_set<std::string> usedLayers() {
    std::unordered_set<std::string> used;
    auto blocks = gcdbWorkingDatabase()->getBlockTable(GcDb::kForRead);
    for (const auto& nazwa : blocks->names()) {
        const bool isPicture = nazwa.starts_with("*T");  // of a native table
        if (isPicture || nazwa.starts_with(BLOK_PRZEDROSTEK)) continue;
        for (const auto& entity : blocks->getAt(nazwa, GcDb::kForRead)->entities())
            if (!orve_reactive_core::isOfLegend(*entity))
                for (const auto& layer : entity->layers()) used.insert(support::lower(layer));
    }
    return used;
}

}  // namespace

Layers zbierz_warstwy(bool tylko_uzyte) {
    const auto used = tylko_uzyte ? usedLayers() : std::unordered_set<std::string>();
    auto table = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    Layers warstwy;
    for (const auto& nazwa : table->names()) {
        auto record = table->getAt(nazwa, GcDb::kForRead);
        if (!record || (tylko_uzyte && !used.contains(support::lower(nazwa)))) continue;
        warstwy.push_back({.nazwa = nazwa,
                           .kolor = record->color(),
                           .lw = static_cast<int>(record->lineWeight()),
                           .plot = record->isPlottable(),
                           .opis = record->description(),
                           .patternLength = patternLength(record->linetypeObjectId()),
                           .h = record->getGcDbHandle()});
    }
    return warstwy;
}

double patternScale(const Layer& w, double dlugosc, double withoutPattern) {
    if (w.patternLength <= 1e-9) return withoutPattern;
    return dlugosc / 6 / (w.patternLength * orve_cad_core::sysvar("LTSCALE", 1));
}

}  // namespace orve_legend_impl
