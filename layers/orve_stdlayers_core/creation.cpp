#include <map>
#include <variant>

#include "orve_market.h"
#include "rules.h"
#include "support/text.h"

namespace orve_stdlayers_core {

namespace {

using namespace host;

GcCmColor kolor(int aci) {
    GcCmColor color;
    color.setColorIndex(aci);
    return color;
}

GcCmColor kolor(Rgb rgb) {
    GcCmColor color;
    color.setRGB(rgb.r, rgb.g, rgb.b);
    return color;
}

void require(Gcad::ErrorStatus status, std::string_view what) {
    if (status != Gcad::eOk) throw support::RuntimeError(std::string(what) + ": " + reason(status));
}

// The linetypes of one list: each is looked up once, and loaded from the host's files when the drawing lacks it.
class Linetypes {
public:
    GcDbObjectId operator()(std::string_view name) {
        auto key = support::upper(support::trim(name));
        if (key.empty() || key == "CONTINUOUS") return {};
        auto [known, isNew] = ids_.try_emplace(key);
        if (isNew) known->second = ltype_id(key);
        return known->second;
    }

private:
    static GcDbObjectId find(const std::string& name) {
        auto table = gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead);
        auto id = table ? table->getObjIdAt(name) : Result<GcDbObjectId>(table.status);
        return id ? *id : GcDbObjectId{};
    }
    static GcDbObjectId ltype_id(const std::string& name) {
        for (auto* file : {"gcadiso.lin", "gcad.lin"}) {
            if (auto id = find(name); !id.isNull()) return id;
            gcdbWorkingDatabase()->loadLineTypeFile(name, file);
        }
        return find(name);
    }
    std::map<std::string, GcDbObjectId> ids_;
};

// Creates a layer unless the drawing holds it; `describe` gives a new one its properties.
void create(GcDbLayerTable& layers, std::string_view name, Counts& counts, auto describe) {
    if (layers.has(name)) {
        ++counts.existing;
        return;
    }
    auto layer = GcDbLayerTableRecord::make();
    require(layer->setName(name), name);
    describe(*layer);
    require(layers.add(*layer), name);
    ++counts.created;
}

Result<Open<GcDbLayerTable>> layerTable() {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForWrite);
    require(layers.status, "layers");
    return layers;
}

}  // namespace

const orve_data::StdLayers& dane() {
    static const auto& chosen = orve_data::stdlayers(orve_market::rynek());
    return chosen;
}

Counts utworz_liste(std::span<const LayerSpec> lista) {
    Counts counts;
    if (!hostPresent()) return counts;
    Linetypes linetypes;
    auto layers = layerTable();
    for (auto& spec : lista)
        create(**layers, spec.name, counts, [&](GcDbLayerTableRecord& layer) {
            layer.setColor(std::visit([](auto colour) { return kolor(colour); }, spec.colour));
            if (auto id = linetypes(spec.linetype); !id.isNull()) layer.setLinetypeObjectId(id);
            if (auto width = lw_val(spec.lineweight)) layer.setLineWeight(*width);
        });
    return counts;
}

Counts utworz_short() { return utworz_liste(dane().SHORT); }

Counts utworz_warstwy(const std::set<std::string>& wybrane) {
    Counts counts;
    if (!hostPresent()) return counts;
    auto layers = layerTable();
    int aci_seq = 1;  // the user tunes these colours afterwards
    for (auto& trade : dane().BRANZE) {
        if (!wybrane.contains(std::string(trade.key))) continue;
        for (auto name : trade.layers)
            create(**layers, name, counts, [&](GcDbLayerTableRecord& layer) {
                if (auto rgb = semantyka_rgb(name)) {
                    layer.setColor(kolor(*rgb));
                } else if (auto aci = semantyka_aci(name)) {
                    layer.setColor(kolor(*aci));
                } else {
                    layer.setColor(kolor(aci_seq));
                    aci_seq = aci_seq % 255 + 1;
                }
                layer.setIsPlottable(trade.plottable);
                if (auto width = lw(name, trade.lineweight)) layer.setLineWeight(*width);
            });
    }
    return counts;
}

}  // namespace orve_stdlayers_core
