#include <algorithm>
#include <array>
#include <exception>

#include "host/database.h"
#include "long_text.h"
#include "orve_boot.h"
#include "record.h"

namespace orve_reactive_core {

using host::GcDbObject;
namespace Gcad = host::Gcad;
namespace GcDb = host::GcDb;

namespace {

std::string warstwa_obiektu(GcDbObjectId oid) {
    const auto entity = host::gcdbOpenGcDbEntity(oid, GcDb::kForRead);
    return entity ? entity.value->layer() : "";
}

bool blokada_warstwy(const std::string& nazwa, bool zablokuj) {
    return orve_boot::attempt(kModule, "nie zmienilem blokady warstwy " + nazwa, [&] {
        auto layers = host::gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
        if (!layers) return layers.status;
        auto layer = layers->getAt(nazwa, GcDb::kForWrite);
        return layer ? layer->setIsLocked(zablokuj) : layer.status;
    });
}

// Open to writing until the end of the scope.
class UnlockedLayer {
public:
    explicit UnlockedLayer(std::string nazwa) : nazwa_(std::move(nazwa)), unlocked_(blokada_warstwy(nazwa_, false)) {}
    ~UnlockedLayer() {
        if (unlocked_) blokada_warstwy(nazwa_, true);
    }
    UnlockedLayer(const UnlockedLayer&) = delete;
    UnlockedLayer& operator=(const UnlockedLayer&) = delete;

private:
    std::string nazwa_;
    bool unlocked_;
};

std::optional<ShortRecord> shortRecord(const std::optional<std::string>& text) {
    const auto end = text ? text->find(SEP) : std::string::npos;
    if (end == std::string::npos) return {};
    return ShortRecord{text->substr(0, end), text->substr(end + 1)};
}

}  // namespace

bool zapisz_obiekt(GcDbObjectId oid, const std::function<void(GcDbObject&)>& fn) {
    std::optional<UnlockedLayer> layer;  // closes after the object
    auto object = host::gcdbOpenObject(oid, GcDb::kForWrite);
    if (object.status == Gcad::eOnLockedLayer) {
        layer.emplace(warstwa_obiektu(oid));
        object = host::gcdbOpenObject(oid, GcDb::kForWrite);
    }
    if (!object) return false;
    fn(**object);
    return true;
}

bool zapisz_sygnature(GcDbObjectId oid, std::string_view typ, std::string_view sygnatura) {
    if (!host::hostPresent()) return false;
    const bool isLong = sygnatura.size() > kLongest;
    const std::array list{
        host::resbuf{kRegApp, std::string(APP)},
        host::resbuf{kStr, std::string(typ).append(1, SEP).append(isLong ? "" : sygnatura)},
    };
    bool written = false;
    orve_boot::attempt(
        kModule,
        "nie udalo sie zapisac powiazania obiektu z opisem — opis nie bedzie sie przeliczal po zmianie obiektu", [&] {
            auto status = Gcad::eOk;
            const bool opened = zapisz_obiekt(oid, [&](GcDbObject& object) {
                if (isLong) status = putLongText(object, sygnatura);
                if (status == Gcad::eOk) status = object.setXData(list);
            });
            written = opened && status == Gcad::eOk;
            return status;
        });
    return written;
}

std::optional<std::string> tresc_z_xdata(const GcDbObject& obj) {
    const auto list = obj.xData(APP);
    const auto text = std::ranges::find(list, kStr, &host::resbuf::restype);
    if (text == list.end()) return {};
    const bool typeAlone = text->rstring().find(SEP) + 1 == text->rstring().size();
    return typeAlone ? text->rstring() + longTextOf(obj) : text->rstring();
}

std::optional<std::string> contentOf(GcDbObjectId oid, std::string_view co) try {
    const auto object = host::gcdbOpenObject(oid, GcDb::kForRead);
    return object ? tresc_z_xdata(*object.value) : std::nullopt;
} catch (const std::exception& error) {
    orve_boot::slad(kModule, co, error);
    return {};
}

std::optional<ShortRecord> czytaj_sygnature(GcDbObjectId oid) {
    if (!host::hostPresent()) return {};
    return shortRecord(contentOf(oid, "nie udalo sie odczytac powiazania opisu z obiektem"));
}

std::optional<ShortRecord> ma_nasza_xdata(const GcDbObject& obj) { return shortRecord(tresc_z_xdata(obj)); }

}  // namespace orve_reactive_core
