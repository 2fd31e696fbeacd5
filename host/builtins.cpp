#include <algorithm>
#include <array>
#include <filesystem>
#include <functional>

#include "host/commandline.h"
#include "host/database.h"
#include "host/file.h"
#include "host/listing.h"
#include "host/session.h"
#include "host/store.h"
#include "readme.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"

// The drawing program's own commands.
namespace host {

namespace {

void say(std::string_view sentence) { gcutPrintf("\n" + std::string(sentence)); }

// One answer that is not empty; nothing otherwise.
std::optional<std::string> ask(std::string_view prompt, bool blanksAllowed = true) {
    auto typed = gcedGetString(blanksAllowed, prompt);
    if (!typed || typed->empty()) return {};
    return *typed;
}

// Files

bool agree(const std::string& question) {
    const auto answer = gcedGetKword("Yes No", "\n" + question + " [Yes/No] <No>: ");
    return answer && *answer == "Yes";
}

bool mayDropChanges() { return !unsavedChanges() || agree("Discard the changes?"); }

std::optional<std::filesystem::path> askForPath(std::string_view prompt) {
    const auto typed = ask(prompt);
    if (!typed) return {};
    auto path = support::typedPath(*typed);
    if (path.empty()) return {};
    if (path.has_filename() && !is_directory(path)) return path;
    say("\"" + path.string() + "\" is a folder.");
    return {};
}

void startAnew() {
    if (!mayDropChanges()) return;
    newDrawing();
    say("New drawing.");
}

// Opens or saves, and says what came of it.
void transfer(std::vector<std::string> (*how)(const std::filesystem::path&), const std::filesystem::path& path,
              std::string_view done) {
    try {
        auto remarks = how(path);
        say(std::string(done) + " " + path.string() + ".");
        for (auto& remark : remarks) say(remark);
    } catch (const support::Error& error) {
        say(error.what());
    }
}

void open() {
    auto path = askForPath("\nDrawing to open: ");
    if (path && mayDropChanges()) transfer(&openDrawing, findDrawing(*path), "Opened");
}

void saveTo(const std::filesystem::path& path) { transfer(&saveDrawing, path, "Saved"); }

void saveAs() {
    auto path = askForPath("\nSave the drawing as: ");
    if (!path) return;
    *path = withEnding(*path);
    // Scripts go on without being asked.
    const bool asks = session().terminal->person && exists(*path);
    if (!asks || agree(path->string() + " exists. Replace it?")) saveTo(*path);
}

void save() {
    const auto& file = store().file;
    if (file.empty()) return saveAs();
    if (!changedByOthers() || agree("Another program has changed " + file + " since it was opened. Replace it?"))
        saveTo(file);
}

void quit() { session().quit = mayDropChanges(); }

// Undo, view and variables

void undo() {
    store().endStep();  // its own, which is empty
    auto command = store().undo();
    say(command ? *command + " is undone." : "There is nothing to undo.");
}

void zoom() {
    auto choice = gcedGetKword("Window Extents All", "\nZoom to [Window/Extents/All] <Extents>: ");
    if (choice.status == RTCANCEL) return;
    if (*choice == "Window") {
        auto window = askWindow();
        if (!window) return;
        desk().window = window;
    } else {
        desk().window.reset();
    }
    say("View from " + shown(view().minPoint()) + " to " + shown(view().maxPoint()) + ".");
}

void regenerate() {}

std::string shownValue(const SysValue& value) {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* real = std::get_if<double>(&value)) return support::general(*real, 15);
    return std::to_string(std::get<std::int64_t>(value));
}

// What was typed, as a value of the variable's type.
std::optional<SysValue> readValue(const std::string& typed, const SysValue& present) {
    if (std::holds_alternative<std::string>(present)) return typed;
    if (std::holds_alternative<double>(present)) return support::readTyped(typed);
    return support::readWhole(typed);
}

void setVariable() {
    auto name = ask("\nName of the variable: ", false);
    if (!name) return;
    auto present = gcedGetVar(*name);
    if (!present) return refuse(*name, "is no variable.");
    *name = support::upper(*name);
    if (!canBeSet(*name)) return say(*name + " is \"" + shownValue(*present) + "\" and cannot be changed.");
    auto typed = ask("\nNew value of " + *name + " <" + shownValue(*present) + ">: ");
    if (!typed) return;
    auto value = readValue(*typed, *present);
    if (!value || gcedSetVar(*name, *value) != RTNORM) refuse(*typed, "is no value for " + *name + ".");
}

// Objects

// A point on one of its objects selects a whole group, such as all points of a survey.
void list(std::span<const gds_name> objects) {
    constexpr std::size_t kMany = 200;
    const bool asks = session().terminal->person && objects.size() > kMany;
    if (!asks || agree("List all " + std::to_string(objects.size()) + " objects?")) say(listing(objects));
}

void listObjects() {
    auto picked = living(desk().picked);
    if (!picked.empty() && !session().rest) return list(picked);
    auto chosen = selectObjects(true);
    if (chosen.status == RTCANCEL) return;
    if (!chosen) return say("Nothing was selected.");
    list(*chosen);
}

void sayChanged(std::string_view what, std::size_t changed, std::size_t locked) {
    say(std::string(what) + ": " + std::to_string(changed) + ".");
    if (locked > 0) say("Objects left alone, since their layer is locked: " + std::to_string(locked) + ".");
}

// Asks for objects and changes each of them.
void changeObjects(std::string_view what, const std::function<Gcad::ErrorStatus(GcDbEntity&)>& change) {
    auto chosen = selectObjects(true);
    if (chosen.status == RTCANCEL) return;
    std::size_t changed = 0;
    for (auto name : *chosen) {
        auto entity = gcdbOpenGcDbEntity({name.drawing, name.handle}, GcDb::kForWrite);
        if (entity && change(**entity) == Gcad::eOk) ++changed;
    }
    sayChanged(what, changed, chosen->size() - changed);
}

void eraseObjects() {
    changeObjects("Objects erased", [](auto& entity) { return entity.erase(); });
}

// The name of a linetype of the drawing, which takes the usual ones from their file.
std::optional<std::string> askForLinetype() {
    auto name = ask("\nLinetype: ", false);
    if (!name) return {};
    auto linetypes = gcdbWorkingDatabase()->getLinetypeTable(GcDb::kForRead);
    if (!linetypes->has(*name)) gcdbWorkingDatabase()->loadLineTypeFile(*name, "gcadiso.lin");
    if (linetypes->has(*name)) return name;
    refuse(*name, "is no linetype.");
    return {};
}

void setLinetypeOfObjects() {
    if (const auto name = askForLinetype())
        changeObjects("Objects changed", [&](auto& entity) { return entity.setLinetype(*name); });
}

// Puts all points of an entity on height 0, those of flat ones in their own plane. Answers whether one lay elsewhere.
bool flatten(Object& entity) {
    bool changed = false;
    for (auto& group : entity.groups) {
        auto* point = std::get_if<GcGePoint3d>(&group.value);
        auto* elevation = group.restype == 38 ? std::get_if<double>(&group.value) : nullptr;
        double* height = elevation ? elevation : point && group.restype < 20 ? &point->z : nullptr;
        if (!height || *height == 0) continue;
        *height = 0;
        changed = true;
    }
    for (auto& part : entity.parts) changed = flatten(part) || changed;
    return changed;
}

// What was picked before is flattened at once; else the command asks.
void flattenObjects() {
    auto picked = living(desk().picked);
    if (picked.empty() || session().rest) {
        auto chosen = selectObjects(true);
        if (chosen.status == RTCANCEL) return;
        picked = *chosen;
    }
    std::size_t flattened = 0, locked = 0;
    for (auto name : picked) {
        const auto& entity = *store().find(name.handle);
        if (auto copy = entity; !flatten(copy)) continue;
        if (const auto opened = gcdbOpenObject({name.drawing, name.handle}, GcDb::kForWrite); !opened) {
            ++locked;
            continue;
        }
        flatten(store().change(*store().find(name.handle)));
        ++flattened;
    }
    sayChanged("Objects put on height 0", flattened, locked);
}

void group() {
    const auto groups = groupNames();
    if (groups.empty()) return say("There are no groups.");
    for (auto& name : groups) say("\"" + name + "\", objects: " + std::to_string(groupNamed(name).size()));
    const auto name = ask("\nGroup to select: ");
    if (!name) return;
    const auto members = groupNamed(*name);
    if (members.empty()) return say(noGroup(*name));
    desk().picked = members;
    say("Selected: " + std::to_string(members.size()) + ". Where a command asks for objects, P takes them.");
}

bool draw(GcDbEntity& entity) {
    auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
    auto status = space ? space->appendGcDbEntity(entity).status : space.status;
    if (status != Gcad::eOk) say("Nothing was drawn: " + reason(status) + ".");
    return status == Gcad::eOk;
}

void line() {
    auto from = gcedGetPoint("\nFirst point: ");
    while (from) {
        auto to = gcedGetPoint("\nNext point, or Enter: ", *from);
        if (!to || !draw(*GcDbLine::make(*from, *to))) return;
        from = to;
    }
}

void polyline() {
    auto polyline = GcDbPolyline::make();
    bool toldOfHeights = false;
    for (;;) {
        int drawn = polyline->numVerts();
        auto typed = ask(drawn == 0  ? "\nFirst point: "
                         : drawn < 3 ? "\nNext point, or Enter: "
                                     : "\nNext point, C (close) or Enter: ",
                         false);
        if (!typed) break;
        if (drawn > 2 && support::sameIgnoringCase(*typed, "C")) {
            polyline->setClosed(true);
            break;
        }
        const auto point = readPoint(*typed);
        if (!point) {
            refusePoint(*typed);
            continue;
        }
        if (point->z != 0 && !toldOfHeights) say("A polyline is flat: heights are left out.");
        toldOfHeights = toldOfHeights || point->z != 0;
        polyline->addVertexAt(drawn, {point->x, point->y});
    }
    if (polyline->numVerts() > 1) draw(*polyline);
}

// Layers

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
    if (status != Gcad::eOk) return say("The layer was not made: " + reason(status) + ".");
    gcedSetVar("CLAYER", *name);
    say(layerListing(*name));
}

// Asks for a layer of the drawing, changes it and shows what became of it.
void changeLayer(const std::function<Gcad::ErrorStatus(GcDbLayerTableRecord&)>& change) {
    auto name = askForName("\nName of the layer: ");
    if (!name) return;
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    auto layer = layers->getAt(*name, GcDb::kForWrite);
    if (!layer) return say("There is no layer \"" + *name + "\".");
    if (auto status = change(**layer); status != Gcad::eOk) say("The layer stays as it is: " + reason(status) + ".");
    say(layerListing(*layer->getName()));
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

void layer() {
    auto choice = gcedGetKword("List Make Color LType LOck Unlock Rename",
                               "\nLayer [List/Make/Color/LType/LOck/Unlock/Rename] <List>: ");
    if (choice.status == RTCANCEL) return;
    if (choice.status == RTNONE || *choice == "List") return listLayers();
    if (*choice == "Make") return makeLayer();
    if (*choice == "Color") return colourLayer();
    if (*choice == "LType") return setLinetypeOfLayer();
    if (*choice == "Rename") return renameLayer();
    changeLayer([&](auto& record) { return record.setIsLocked(*choice == "LOck"); });
}

void help();

const std::array kCommands{Command{"-LINETYPE", "-LINETYPE", "", &setLinetypeOfObjects},
                           Command{"ERASE", "ERASE", "", &eraseObjects},
                           Command{"FLATTEN", "FLATTEN", "", &flattenObjects},
                           Command{"GROUP", "GROUP", "", &group},
                           Command{"HELP", "HELP", "", &help},
                           Command{"LAYER", "LAYER", "", &layer},
                           Command{"LINE", "LINE", "", &line},
                           Command{"LIST", "LIST", "", &listObjects},
                           Command{"NEW", "NEW", "", &startAnew},
                           Command{"OPEN", "OPEN", "", &open},
                           Command{"PLINE", "PLINE", "", &polyline},
                           Command{"QUIT", "QUIT", "", &quit},
                           Command{"REGEN", "REGEN", "", &regenerate},
                           Command{"SAVE", "SAVE", "", &save},
                           Command{"SAVEAS", "SAVEAS", "", &saveAs},
                           Command{"SETVAR", "SETVAR", "", &setVariable},
                           Command{"U", "UNDO", "", &undo},
                           Command{"ZOOM", "ZOOM", "", &zoom}};

// What a command does, from the table of the README: | `NAME` | `OTHER NAME` | words |
std::string about(std::string_view name) {
    auto row = kReadme.substr(std::min(kReadme.find("\n| `" + std::string(name) + "` |"), kReadme.size() - 1) + 1);
    const auto cells = support::split(row.substr(0, row.find('\n')), '|');
    return cells.size() < 4 ? std::string() : support::replaceAll(support::trim(cells[3]), "`", "");
}

void help() {
    // All of them, or those that begin with what stands behind HELP.
    const auto wanted = session().rest ? support::upper(ask("", true).value_or("")) : std::string();
    std::vector<Command> all(kCommands.begin(), kCommands.end());
    std::ranges::copy(addedCommands(), std::back_inserter(all));
    std::erase_if(all, [&](auto& command) {
        return !command.local_name.starts_with(wanted) && !command.global_name.starts_with(wanted);
    });
    for (auto& command : all) say(support::padRight(command.local_name, 22) + " " + about(command.local_name));
    if (all.empty()) say("There is no command \"" + wanted + "\". HELP lists them all.");
}

}  // namespace

std::span<const Command> builtIns() { return kCommands; }

}  // namespace host
