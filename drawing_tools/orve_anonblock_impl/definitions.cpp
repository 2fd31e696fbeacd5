#include "definitions.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <iterator>
#include <numbers>

namespace orve_anonblock_impl {

using namespace host;
using orve_anonblock_core::Definition;
using orve_anonblock_core::Group;

namespace {

// Other programs write one symbol thousands of times, each at its own place on the map, with its own number or round a
// block of its own. This tells such definitions apart without a comparison of each with all others.
struct Mark {
    std::size_t words = 0;  // a digest of its texts, layers, colours and so on: of all that is equal or not
    double place = 0;       // the mean one of its entities, from the base point, and their turn
};
void digest(std::size_t& words, const resbuf& group) {
    // The handles of the entity, of what it belongs to and of what belongs to it.
    if (group.restype == 5 || group.restype == 330 || group.restype == 340) return;
    const auto add = [&](std::size_t its) { words = words * 1'000'003 + its; };
    if (const auto* text = std::get_if<std::string>(&group.value)) add(std::hash<std::string>()(*text));
    if (const auto* whole = std::get_if<std::int64_t>(&group.value)) add(std::hash<std::int64_t>()(*whole));
}
// A place as one number, another one for each point of a grid.
double placeOf(GcGePoint3d point, GcGePoint3d base) {
    return point.x - base.x + std::numbers::sqrt2 * (point.y - base.y);
}

struct Description {
    Definition shape = {};
    Mark mark = {};
};
using Descriptions = std::map<std::string, Description>;  // by the names of the blocks

const Description& opis_definicji(const GcDbBlockTable& blocks, const std::string& nazwa, Descriptions& known) {
    const auto [place, isNew] = known.try_emplace(nazwa);
    auto& found = place->second;
    const auto definition = blocks.getAt(nazwa, GcDb::kForRead);
    if (!isNew || !definition) return found;
    // Nameless blocks within have other names in each copy. They count by what they hold.
    const auto withoutName = [&](const resbuf& group) {
        const auto* name = group.restype == 2 ? std::get_if<std::string>(&group.value) : nullptr;
        if (!name || !name->starts_with('*')) return group;
        return resbuf{2, static_cast<std::int64_t>(opis_definicji(blocks, *name, known).mark.words)};
    };
    GcDbExtents frame;
    const auto base = definition.value->origin();
    for (auto& entity : definition.value->entities()) {
        if (const auto name = gcdbHandEnt(entity->getGcDbHandle())) {
            const auto groups = gcdbEntGet(*name).value_or(std::vector<resbuf>());
            for (const auto& group : groups) digest(found.mark.words, withoutName(group));
            const auto turn = std::ranges::find(groups, 50, &resbuf::restype);
            if (turn != groups.end()) found.mark.place += turn->rreal();
        }
        auto& size = found.shape.encje.emplace_back();
        const auto box = entity->getGeomExtents();
        if (!box) continue;
        const auto low = box.value.minPoint(), high = box.value.maxPoint();
        size = std::hypot(high.x - low.x, high.y - low.y);
        found.mark.place += placeOf(low, base);
        frame.addPoint(low);
        frame.addPoint(high);
    }
    const auto low = frame.minPoint(), high = frame.maxPoint();
    if (low.x > high.x) return found;
    found.shape.bbox = {high.x - low.x, high.y - low.y};
    found.mark.place /= static_cast<double>(found.shape.encje.size());
    return found;
}

// Exports move coordinates a little. So much is seen neither in a symbol nor on a map.
double toleranceOf(const Group& group) {
    const double size = std::hypot(group.odcisk.dx.value_or(0), group.odcisk.dy.value_or(0));
    return std::clamp(size / 10'000, 1e-6, 0.005);
}

// Equal fingerprints do not make equal pictures: think of a shape and its mirror image, or of two labels.
std::vector<Group> splitByPicture(const GcDbBlockTable& blocks, const Group& group, const Descriptions& described) {
    const double tolerance = toleranceOf(group);
    const double near = 6 * tolerance;  // an edge moves with the centre and the radius, and both coordinates count
    std::vector<Group> pictures;
    std::map<std::size_t, std::multimap<double, std::size_t>> known;  // indexes of pictures, by their marks
    for (const auto& name : group.nazwy) {
        const auto definition = blocks.getAt(name, GcDb::kForRead);
        const auto draws = [&](const auto& candidate) {
            const auto other = blocks.getAt(pictures[candidate.second].nazwy.front(), GcDb::kForRead);
            return sameContent(*definition.value, *other.value, tolerance);
        };
        const auto& [words, place] = described.at(name).mark;
        auto& alike = known[words];
        const auto end = alike.upper_bound(place + near);
        const auto found = std::find_if(alike.lower_bound(place - near), end, draws);
        if (found != end) {
            pictures[found->second].nazwy.push_back(name);
        } else {
            alike.emplace(place, pictures.size());
            pictures.push_back({group.odcisk, {name}});
        }
    }
    return pictures;
}

}  // namespace

std::vector<Group> groupByPicture(const GcDbBlockTable& blocks, const References& anonimy) {
    Descriptions described;
    std::map<std::string, Definition> definicje;
    for (const auto& [name, references] : anonimy)
        if (blocks.has(name)) definicje.emplace(name, opis_definicji(blocks, name, described).shape);
    std::vector<Group> pictures;
    for (const auto& group : orve_anonblock_core::pogrupuj(definicje))
        std::ranges::move(splitByPicture(blocks, group, described), std::back_inserter(pictures));
    orve_anonblock_core::sortByCount(pictures);
    return pictures;
}

}  // namespace orve_anonblock_impl
