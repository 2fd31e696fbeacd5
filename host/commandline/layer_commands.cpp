#include <functional>

#include "host/commandline.h"
#include "host/commandline/builtins.h"
#include "host/commandline/listing.h"
#include "host/commandline/session.h"
#include "host/database.h"
#include "host/variables.h"
#include "support/number.h"
#include "support/text.h"

namespace host::builtins {

namespace {

// Lists show names in quotes, and so they may be typed.
std::optional<std::string> askForName(std::string_view prompt) {
    auto typed = ask(prompt);
    if (typed) typed = support::unquoted(*typed);
    return typed;
}

void listLayers() {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    for (auto& name : layers->names()) say(layerListing(name));
}

void makeLayer() {
    auto name = askForName("\nName of the new layer: ");
    if (!name) return;
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForWrite);
    auto status = layers.status;
    if (layers && !layers->has(*name)) {
        auto layer = GcDbLayerTableRecord::make();
        status = layer->setName(*name);
        if (status == Gcad::eOk) status = layers->add(*layer);
    }
    if (status != Gcad::eOk) return sayFailed("The layer was not made: " + reason(status) + ".");
    gcedSetVar("CLAYER", *name);
    say(layerListing(*name));
}

// Asks for a layer of the drawing, changes it and shows what became of it.
void changeLayer(const std::function<Gcad::ErrorStatus(GcDbLayerTableRecord&)>& change) {
    auto name = askForName("\nName of the layer: ");
    if (!name) return;
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    auto layer = layers->getAt(*name, GcDb::kForWrite);
    if (!layer) return sayFailed("There is no layer \"" + *name + "\".");
    if (auto status = change(**layer); status != Gcad::eOk)
        sayFailed("The layer stays as it is: " + reason(status) + ".");
    say(layerListing(*layer->getName()));
}

void setLayer() {
    changeLayer([](auto& layer) {
        gcedSetVar("CLAYER", *layer.getName());
        return Gcad::eOk;
    });
}

void colourLayer() {
    auto typed = ask("\nColour, 1 to 255: ", false);
    if (!typed) return;
    auto index = support::readWhole(*typed);
    if (!index || *index < 1 || *index > 255) return refuse(*typed, "is no colour from 1 to 255.");
    GcCmColor colour;
    colour.setColorIndex(static_cast<int>(*index));
    changeLayer([&](auto& layer) { return layer.setColor(colour); });
}

void setLinetypeOfLayer() {
    const auto name = askForLinetype();
    if (!name) return;
    const auto linetype = *gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead)->getObjIdAt(*name);
    changeLayer([&](auto& layer) { return layer.setLinetypeObjectId(linetype); });
}

void renameLayer() {
    changeLayer([](auto& layer) {
        auto name = askForName("\nNew name: ");
        return name ? layer.setName(*name) : Gcad::eOk;
    });
}

}  // namespace

void layer() {
    auto choice = gcedGetKword("List Make Set Color LType LOck Unlock Rename",
                               "\nLayer [List/Make/Set/Color/LType/LOck/Unlock/Rename] <List>: ");
    if (choice.status == RTCANCEL) return;
    if (choice.status == RTNONE || *choice == "List") return listLayers();
    if (*choice == "Make") return makeLayer();
    if (*choice == "Set") return setLayer();
    if (*choice == "Color") return colourLayer();
    if (*choice == "LType") return setLinetypeOfLayer();
    if (*choice == "Rename") return renameLayer();
    changeLayer([&](auto& record) { return record.setIsLocked(*choice == "LOck"); });
}

}  // namespace host::builtins
