#include "citygml.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "host/geometry.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"
#include "support/xml.h"

// A building is a closed block of flat faces. Its outline is the footprint, where one is given, or else the largest of
// the horizontal faces at its foot; its height is the measured one, or else what the faces span. Elements go by their
// names without prefix, so that all versions of CityGML are read alike.
namespace orve_buildings3d_core {
namespace {

constexpr double Z_EPS = 0.05;  // metres: heights that are the same
constexpr double kSamePoint = 1e-6;
constexpr std::size_t kMostOfBuilding = std::size_t{256} << 20;  // bytes

struct Element {
    std::string name, dimension;
    std::string text = {};  // in front of the first child
    std::vector<Element> children = {};
};

void addNamed(const Element& from, std::string_view name, std::vector<const Element*>& found) {
    if (from.name == name) found.push_back(&from);
    for (const auto& child : from.children) addNamed(child, name, found);
}
// The element itself and all within it that have this name, in the order of the document.
std::vector<const Element*> named(const Element& from, std::string_view name) {
    std::vector<const Element*> found;
    addNamed(from, name, found);
    return found;
}

// Commas separate numbers, too; what is no number is passed over.
std::vector<double> nums(std::string_view text) {
    std::vector<double> numbers;
    const auto spaced = support::replaceAll(text, ",", " ");
    for (const auto word : support::words(spaced))
        if (const auto number = support::readReal(word); number && std::isfinite(*number)) numbers.push_back(*number);
    return numbers;
}

struct Ring {
    std::vector<GcGePoint2d> plan;
    std::vector<double> z;  // of each point, or none
};

double spread(const std::vector<double>& z) {
    const auto [low, high] = std::ranges::minmax(z);
    return high - low;
}

Ring cut(const std::vector<double>& numbers, std::size_t dimension) {
    Ring ring;
    for (std::size_t i = 0; i + dimension <= numbers.size(); i += dimension) {
        ring.plan.push_back({numbers[i], numbers[i + 1]});
        if (dimension == 3) ring.z.push_back(numbers[i + 2]);
    }
    return ring;
}

// Mostly the list does not say how many numbers make a point, and often their count fits two as well as three. Then a
// horizontal face gives itself away, and for others it is the usual number.
Ring ringOf(const Element& posList, std::size_t usual) {
    const auto numbers = nums(posList.text);
    const auto declared = support::readWhole(posList.dimension).value_or(0);
    if (declared > 1) return cut(numbers, static_cast<std::size_t>(declared));
    const bool two = numbers.size() % 2 == 0, three = numbers.size() % 3 == 0;
    if (two != three) return cut(numbers, two ? 2 : 3);
    auto ring = cut(numbers, 3);
    return three && !ring.z.empty() && spread(ring.z) < Z_EPS ? ring : cut(numbers, usual);
}

Ring exterior_ring(const Element& polygon, std::size_t usual) {
    const auto exterior = std::ranges::find(polygon.children, "exterior", &Element::name);
    const auto& from = exterior == polygon.children.end() ? polygon : *exterior;
    if (const auto lists = named(from, "posList"); !lists.empty()) return ringOf(*lists.front(), usual);
    Ring ring;
    for (const auto* pos : named(from, "pos")) {
        const auto point = nums(pos->text);
        if (point.size() < 2) continue;
        ring.plan.push_back({point[0], point[1]});
        if (point.size() > 2) ring.z.push_back(point[2]);
    }
    return ring;
}

bool isFootprint(const Element& element) { return element.name == "lod0FootPrint" || element.name == "lod0RoofEdge"; }

// The points of footprints mostly have two numbers, those of other faces three.
void addFaces(const Element& from, std::size_t usual, std::vector<Ring>& faces) {
    if (isFootprint(from)) usual = 2;
    if (from.name == "Polygon")
        if (auto ring = exterior_ring(from, usual); ring.plan.size() >= 3) faces.push_back(std::move(ring));
    for (const auto& child : from.children) addFaces(child, usual, faces);
}
std::vector<Ring> facesOf(const Element& from) {
    std::vector<Ring> faces;
    addFaces(from, 3, faces);
    return faces;
}

// The first of the largest; none when there are no faces.
std::vector<GcGePoint2d> largest(const std::vector<Ring>& faces) {
    const auto found = std::ranges::max_element(faces, {}, [](auto& ring) { return std::abs(host::area(ring.plan)); });
    return found == faces.end() ? std::vector<GcGePoint2d>{} : found->plan;
}

const Element* footprint(const Element& from) {
    if (isFootprint(from)) return &from;
    for (const auto& child : from.children)
        if (const auto* found = footprint(child)) return found;
    return nullptr;
}

std::vector<GcGePoint2d> outline(const Element& building, const std::vector<Ring>& faces, double foot) {
    if (const auto* given = footprint(building))
        if (auto plan = largest(facesOf(*given)); !plan.empty()) return plan;
    std::vector<Ring> base;
    std::ranges::copy_if(faces, std::back_inserter(base), [foot](auto& ring) {
        return !ring.z.empty() && spread(ring.z) < Z_EPS && std::ranges::min(ring.z) - foot < Z_EPS;
    });
    return largest(base.empty() ? faces : base);
}

void dedup_closing(std::vector<GcGePoint2d>& outline) {
    if (outline.size() < 2) return;
    const auto gap = outline.back() - outline.front();
    if (std::abs(gap.x) < kSamePoint && std::abs(gap.y) < kSamePoint) outline.pop_back();
}

double measuredHeight(const Element& building) {
    for (const auto* measured : named(building, "measuredHeight"))
        if (!measured->text.empty()) {
            const auto height = support::readReal(measured->text);
            return height && std::isfinite(*height) ? *height : 0;
        }
    return 0;
}

std::optional<Obstacle> footprint_and_height(const Element& building) {
    const auto faces = facesOf(building);
    std::vector<double> z;
    for (const auto& ring : faces) z.insert(z.end(), ring.z.begin(), ring.z.end());
    auto obrys = outline(building, faces, z.empty() ? 0 : std::ranges::min(z));
    dedup_closing(obrys);
    double wys = measuredHeight(building);
    if (wys <= 0 && !z.empty()) wys = spread(z);
    if (obrys.size() < 3 || wys <= 0) return std::nullopt;
    return Obstacle{std::move(obrys), support::rounded(wys, 2)};
}

}  // namespace

struct CityGml::Inside {
    std::vector<Obstacle> obstacles;
    std::vector<Element> open;  // the elements round the present place, from the building on
    std::size_t size = 0;       // of the building
    bool begun = false;
    support::XmlReader reader{{.begin = [this](auto, auto name, auto attributes) { begin(name, attributes); },
                               .end = [this](auto, auto) { end(); },
                               .text = [this](auto characters) { text(characters); }}};

    void begin(std::string_view name, const support::XmlAttributes& attributes) {
        if (open.empty() && name != "Building") return;
        take(sizeof(Element));
        open.push_back({std::string(name), std::string(attributes["srsDimension"])});
    }
    void text(std::string_view characters) {
        if (open.empty() || !open.back().children.empty()) return;
        take(characters.size());
        open.back().text += characters;
    }
    void end() {
        if (open.empty()) return;
        auto element = std::move(open.back());
        open.pop_back();
        if (!open.empty()) return open.back().children.push_back(std::move(element));
        size = 0;
        for (const auto* building : named(element, "Building"))
            if (auto obstacle = footprint_and_height(*building)) obstacles.push_back(std::move(*obstacle));
    }
    void take(std::size_t bytes) {
        size += bytes;
        if (size > kMostOfBuilding) throw support::ValueError("This model cannot be read: a building is too large");
    }
};

CityGml::CityGml() : inside_(std::make_unique<Inside>()) {}
CityGml::~CityGml() = default;

// What is read of a model is plain ASCII. With a letter in place of all else, every encoding that extends it will do.
void CityGml::feed(std::string_view piece) {
    if (!inside_->begun && piece.starts_with("\xef\xbb\xbf")) piece.remove_prefix(3);
    inside_->begun = true;
    std::string plain(piece);
    std::ranges::replace_if(
        plain, [](char c) { return static_cast<unsigned char>(c) > 127; }, 'x');
    inside_->reader.feed(plain);
}

std::vector<Obstacle> CityGml::finish() {
    inside_->reader.finish();
    return std::move(inside_->obstacles);
}

std::vector<Obstacle> parsuj_citygml_lod1(std::string_view xml_text) {
    CityGml model;
    model.feed(xml_text);
    return model.finish();
}

std::vector<Obstacle> parsuj_citygml_lod1_plik(const std::filesystem::path& path) {
    CityGml model;
    support::readPieces(path, [&](std::string_view piece) { model.feed(piece); });
    return model.finish();
}

}  // namespace orve_buildings3d_core
