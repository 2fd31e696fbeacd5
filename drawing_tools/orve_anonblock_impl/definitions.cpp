#include "definitions.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace orve_anonblock_impl {

using namespace host;
using orve_anonblock_core::Definicja;
using orve_anonblock_core::Grupa;

namespace {

// Other programs write one symbol thousands of times, each at its own place on the map or with its own number. This
// tells such definitions apart without a look at their whole content.
struct Mark {
    std::string texts = {};
    double left = 0;  // the edge, from the base point
};

struct Description {
    Definicja shape = {};
    Mark mark = {};
};
Description opis_definicji(const GcDbBlockTableRecord& definition) {
    Description found;
    GcDbExtents frame;
    for (auto& entity : definition.entities()) {
        if (const auto name = gcdbHandEnt(entity->getGcDbHandle()))
            found.mark.texts += textIn(gcdbEntGet(*name), 1) + '\n';
        auto& size = found.shape.encje.emplace_back();
        const auto box = entity->getGeomExtents();
        if (!box) continue;
        const auto low = box.value.minPoint(), high = box.value.maxPoint();
        size = std::hypot(high.x - low.x, high.y - low.y);
        frame.addPoint(low);
        frame.addPoint(high);
    }
    const auto low = frame.minPoint(), high = frame.maxPoint();
    if (low.x > high.x) return found;
    found.shape.bbox = {high.x - low.x, high.y - low.y};
    found.mark.left = low.x - definition.origin().x;
    return found;
}

// Exports move coordinates a little. So much is seen neither in a symbol nor on a map.
double toleranceOf(const Grupa& grupa) {
    const double size = std::hypot(grupa.odcisk.dx.value_or(0), grupa.odcisk.dy.value_or(0));
    return std::clamp(size / 10'000, 1e-6, 0.005);
}

// Equal fingerprints do not make equal pictures: think of a shape and its mirror image, or of two labels.
std::vector<Grupa> podziel(const GcDbBlockTable& blocks, const Grupa& grupa, const std::map<std::string, Mark>& marks) {
    const double tolerance = toleranceOf(grupa);
    std::vector<Grupa> pictures;
    std::map<std::string, std::multimap<double, std::size_t>> known;  // places among them, by both parts of a mark
    for (const auto& name : grupa.nazwy) {
        const auto definition = blocks.getAt(name, GcDb::kForRead);
        const auto draws = [&](const auto& place) {
            const auto other = blocks.getAt(pictures[place.second].nazwy.front(), GcDb::kForRead);
            return sameContent(*definition.value, *other.value, tolerance);
        };
        const auto& [texts, left] = marks.at(name);
        auto& alike = known[texts];
        const auto end = alike.upper_bound(left + tolerance);
        const auto found = std::find_if(alike.lower_bound(left - tolerance), end, draws);
        if (found != end) {
            pictures[found->second].nazwy.push_back(name);
        } else {
            alike.emplace(left, pictures.size());
            pictures.push_back({grupa.odcisk, {name}});
        }
    }
    return pictures;
}

}  // namespace

std::vector<Grupa> grupy_obrazow(const GcDbBlockTable& blocks, const References& anonimy) {
    std::map<std::string, Definicja> definicje;
    std::map<std::string, Mark> marks;
    for (const auto& [name, references] : anonimy) {
        const auto definition = blocks.getAt(name, GcDb::kForRead);
        if (!definition) continue;
        auto [shape, mark] = opis_definicji(*definition.value);
        definicje.emplace(name, std::move(shape));
        marks.emplace(name, std::move(mark));
    }
    std::vector<Grupa> pictures;
    for (const auto& grupa : orve_anonblock_core::pogrupuj(definicje))
        std::ranges::move(podziel(blocks, grupa, marks), std::back_inserter(pictures));
    orve_anonblock_core::uporzadkuj(pictures);
    return pictures;
}

}  // namespace orve_anonblock_impl
