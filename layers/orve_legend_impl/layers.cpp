#include <cmath>

#include "legend.h"
#include "orve_boot.h"
#include "orve_cad_core.h"

namespace orve_legend_impl {

using namespace host;

namespace {

// By its name, since what is opened by its id may offer nothing but that.
double patternLength(GcDbObjectId linetype) {
    std::string nazwa;
    double length = 0;
    const auto readName = [&] {
        auto opened = gcdbOpenObject(linetype, GcDb::kForRead);
        if (opened) nazwa = *opened->getName();
        return opened.status;
    };
    const auto readPattern = [&] {
        auto record = gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead)->getAt(nazwa, GcDb::kForRead);
        if (record) length = std::abs(record->patternLength());
        return record.status;
    };
    if (orve_boot::attempt(kModule, "nie udalo sie odczytac nazwy rodzaju linii — pozycja legendy bedzie niepelna",
                           readName))
        orve_boot::attempt(
            kModule,
            "nie udalo sie odczytac dlugosci wzorca linii — kreski w legendzie moga miec inna gestosc niz na rysunku",
            readPattern);
    return length;
}

}  // namespace

Layers zbierz_warstwy(bool tylko_uzyte) {
    auto table = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    if (tylko_uzyte) table->generateUsageData();
    Layers warstwy;
    for (const auto& nazwa : table->names()) {
        auto record = table->getAt(nazwa, GcDb::kForRead);
        if (!record || (tylko_uzyte && !record->isInUse())) continue;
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
