#include "packages.h"

#include <algorithm>

#include "support/error.h"
#include "support/file.h"
#include "support/format.h"
#include "support/http.h"
#include "support/text.h"
#include "support/zip.h"

namespace orve_buildings3d_core {
namespace {

using support::fill;

constexpr std::string_view kDigits = "0123456789";

std::string http_bytes(const std::string& address, const Query& query) {
    return support::httpGet({.address = address,
                             .headers = {"User-Agent: ORVE-budynki3d/1.0"},
                             .patience = query.timeout,
                             .most = std::size_t{1} << 30});
}

// Takes the characters from the beginning of the text that are among these.
std::string_view takeAll(std::string_view& text, std::string_view characters) {
    const auto taken = text.substr(0, text.find_first_not_of(characters));
    text.remove_prefix(taken.size());
    return taken;
}

// What stands behind "NAME = ", each time; the first that fits is taken.
template <class Fits> std::string valueOf(std::string_view name, std::string_view reply, Fits fits) {
    for (auto at = reply.find(name); at != reply.npos; at = reply.find(name, at + 1)) {
        auto rest = reply.substr(at + name.size());
        takeAll(rest, " \t\r\n");
        if (!rest.starts_with('=')) continue;
        rest.remove_prefix(1);
        takeAll(rest, " \t\r\n");
        if (const std::string_view value = fits(rest); !value.empty()) return std::string(value);
    }
    return {};
}

// "'https://.../1465.zip'" without its quotes
std::string_view quotedZip(std::string_view text) {
    const auto end = text.find('\'', 1);
    if (!text.starts_with('\'') || end == text.npos) return {};
    const auto link = text.substr(1, end - 1);
    return link.ends_with(".zip") ? link : std::string_view{};
}

std::string_view fourDigits(std::string_view text) {
    if (text.starts_with('\'')) text.remove_prefix(1);
    const auto digits = takeAll(text, kDigits);
    return digits.size() < 4 ? std::string_view{} : digits.substr(0, 4);
}

// An address of a package without a name in front: the root, then "14/1465.zip".
std::string bareLink(std::string_view reply, int rok) {
    const std::string_view form = serviceAddresses().OPENDATA_TPL;
    const auto root = fill(form.substr(0, form.find("%s")), rok);
    for (auto at = reply.find(root); at != reply.npos; at = reply.find(root, at + 1)) {
        auto rest = reply.substr(at + root.size());
        const auto region = takeAll(rest, kDigits);
        if (region.empty() || !rest.starts_with('/')) continue;
        rest.remove_prefix(1);
        const auto county = takeAll(rest, kDigits);
        if (!county.empty() && rest.starts_with(".zip")) return fill("%s%s/%s.zip", root, region, county);
    }
    return {};
}

// It becomes part of the name of a file.
bool isCode(std::string_view teryt) {
    const auto allowed = [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_';
    };
    return !teryt.empty() && teryt.size() <= 32 && std::ranges::all_of(teryt, allowed);
}

// An earlier version, or another program, may have left half a file.
bool isArchive(const std::filesystem::path& path) {
    try {
        return std::filesystem::file_size(path) > 1024 && !support::ZipReader(path).names().empty();
    } catch (const std::exception&) {
        return false;
    }
}

}  // namespace

ServiceAddresses& serviceAddresses() {
    static ServiceAddresses services;
    return services;
}

std::optional<Package> link_powiatu(GcGePoint2d point, const Query& query) {
    constexpr double d = 50;
    const auto layer = fill("Modele_3D_budynkow_LoD1_%d", query.rok);
    const auto reply = support::repaired(http_bytes(
        fill("%s?SERVICE=WMS&VERSION=1.3.0&REQUEST=GetFeatureInfo&LAYERS=%s&QUERY_LAYERS=%s&CRS=EPSG:2180"
             "&BBOX=%.2f,%.2f,%.2f,%.2f&WIDTH=101&HEIGHT=101&I=50&J=50&INFO_FORMAT=text/plain&FEATURE_COUNT=1",
             serviceAddresses().WMS_BUD3D, layer, layer, point.y - d, point.x - d, point.y + d, point.x + d),
        query));
    Package package{valueOf("TERYT", reply, fourDigits), valueOf(fill("LOD1_%d_LINK", query.rok), reply, quotedZip)};
    if (package.link.empty()) package.link = bareLink(reply, query.rok);
    if (package.teryt.empty()) {
        const auto name = package.link.substr(package.link.rfind('/') + 1);
        package.teryt = name.substr(0, name.find('.'));
    }
    if (!package.link.starts_with("https://") || !isCode(package.teryt)) return std::nullopt;
    return package;
}

std::filesystem::path pobierz_zip_powiatu(const Package& package, const Query& query) {
    auto path = support::temporaryFiles() / fill("orve_bud3d_%s_%d.zip", package.teryt, query.rok);
    if (isArchive(path)) return path;
    const auto body = http_bytes(package.link, query);
    if (!body.starts_with("PK"))
        throw support::RuntimeError(
            fill("Pobrany plik nie jest archiwum ZIP (usluga zwrocila blad?): %s", package.link));
    static_cast<void>(support::ZipReader(body));  // throws when it is damaged
    support::replaceFile(path, body);
    return path;
}

}  // namespace orve_buildings3d_core
