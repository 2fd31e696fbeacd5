#include <cmath>
#include <limits>
#include <unordered_map>

#include "orve_geoportal_core.h"
#include "support/format.h"
#include "support/http.h"
#include "support/number.h"
#include "support/text.h"
#include "support/xml.h"

// The land register: outlines of all parcels in a box, as GML.
namespace orve_geoportal_core {
namespace {

using support::fill;

constexpr double kMargin = 5;  // metres round the lines
constexpr int kMost = 3000;    // parcels in a reply

std::string askRegister(const std::string& address) {
    return support::httpGet({.address = address,
                             .headers = {"User-Agent: ORVE-Geo/1.0"},
                             .longest = std::chrono::seconds(300),
                             .most = std::size_t{64} << 20,
                             .onlyThisHost = true});
}

// The Polish grids put the northing first.
std::string wfs_bbox_url(std::span<const Element> elementy, int srid) {
    constexpr double kFar = std::numeric_limits<double>::infinity();
    GcGePoint2d least{kFar, kFar}, most{-kFar, -kFar};
    for (const auto& element : elementy)
        for (const auto& [x, y] : element.pts) {
            least = {std::min(least.x, x), std::min(least.y, y)};
            most = {std::max(most.x, x), std::max(most.y, y)};
        }
    const auto crs = fill("urn:ogc:def:crs:EPSG::%d", srid);
    return fill(
        "%s?SERVICE=WFS&REQUEST=GetFeature&VERSION=2.0.0&TYPENAMES=ms:dzialki&SRSNAME=%s&COUNT=%d"
        "&BBOX=%.2f,%.2f,%.2f,%.2f,%s",
        serviceAddresses().WFS_EGIB, crs, kMost, least.y - kMargin, least.x - kMargin, most.y + kMargin,
        most.x + kMargin, crs);
}

// Of a list "N1 E1 N2 E2 ..."; empty when it is no outline.
Ring outline(std::string_view posList) {
    std::vector<double> numbers;
    for (const auto word : support::words(posList)) {
        const auto number = support::readReal(word);
        if (!number || !std::isfinite(*number)) return {};
        numbers.push_back(*number);
    }
    Ring ring;
    for (std::size_t i = 1; i < numbers.size(); i += 2) ring.push_back({numbers[i], numbers[i - 1]});
    return ring.size() < 3 ? Ring{} : ring;
}

// The first outline of a parcel counts: the others are holes and further parts.
std::vector<RegisterParcel> wfs_parse(std::string_view gml) {
    std::vector<RegisterParcel> all;
    std::unordered_map<std::string, std::size_t> places;
    const auto add = [&](const RegisterParcel& parcel) {
        if (parcel.numer.empty() || parcel.ring.empty()) return;
        const auto [place, isNew] = places.try_emplace(parcel.numer, all.size());
        if (isNew) all.push_back(parcel);
        all[place->second].ring = parcel.ring;
    };
    RegisterParcel parcel;
    std::string text;
    support::readXml(gml, {.begin =
                               [&](auto, std::string_view name, auto) {
                                   text.clear();
                                   if (name == "dzialki") parcel = {};
                               },
                           .end =
                               [&](auto, std::string_view name) {
                                   if (name == "ID_DZIALKI" && !text.empty()) parcel.numer = support::trim(text);
                                   if (name == "posList" && parcel.ring.empty()) parcel.ring = outline(text);
                                   if (name == "dzialki") add(parcel);
                               },
                           .text = [&](std::string_view characters) { text += characters; }});
    return all;
}

}  // namespace

std::vector<RegisterParcel> wfs_znajdz_dzialki(std::span<const Element> elementy,
                                               const std::function<std::string(const std::string& address)>& http) {
    if (elementy.empty() || elementy[0].pts.empty()) return {};
    try {
        const auto srid = ocen_punkt(elementy[0].pts[0]).srid;
        if (!srid) return {};
        const auto address = wfs_bbox_url(elementy, *srid);
        return wfs_parse(support::repaired(http ? http(address) : askRegister(address)));
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace orve_geoportal_core
