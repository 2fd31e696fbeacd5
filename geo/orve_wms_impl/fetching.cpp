#include "fetching.h"

#include <algorithm>
#include <array>

#include "download.h"
#include "orve_boot.h"
#include "orve_geoportal_core.h"
#include "orve_ui_core.h"
#include "support/digest.h"
#include "support/file.h"
#include "support/format.h"
#include "support/http.h"
#include "support/text.h"

namespace orve_wms_impl {

using orve_geoportal_core::PL_1992;
using orve_geoportal_core::uklad_nazwa;
using orve_ui_core::say;
using support::fill;

namespace {

// The grid of the drawing, if the service knows it.
int gridFor(const Service& usluga, int srid) {
    const auto known = crs_uslugi(usluga.klucz);
    if (std::ranges::find(known, srid) != known.end()) return srid;
    say("wms.usluga_inny_uklad", {usluga.opis, uklad_nazwa(srid), uklad_nazwa(PL_1992)});
    return PL_1992;
}

// Saved drawings go on showing the pictures, wherever they are opened. So these lie where no system cleans up, unless
// Orve may not write there.
std::filesystem::path pictures() {
    const auto folder = absolute(support::temporaryFiles(orve_boot::install_dir() / "basemaps"));
    std::error_code refused;
    create_directories(folder, refused);
    return refused ? support::temporaryFiles() : folder;
}

// Every picture gets a file of its own: the digest tells apart what was asked, and what came.
std::filesystem::path store(std::string_view klucz, const Area& area, const Wms& wms, std::string_view url,
                            std::string_view picture) {
    const auto digest = support::sha256(support::sha256(picture).append(url)).substr(0, 8);
    auto path = pictures() / fill("orve_wms_%s_%d_%d_%s%s", klucz, area.minx, area.miny, digest, ext_for(wms.fmt));
    support::replaceFile(path, picture);
    return path;
}

// Puts the picture of the spare service in the place of a blank one. Fields of snow are small files as well, so only a
// much larger reply is a better one.
void replaceBlank(const Service& usluga, const SpareService& spare, const std::string& url, std::string& picture) {
    try {
        auto other = http_bytes(url);
        if (other.starts_with(usluga.magic) && other.size() > 2 * picture.size()) {
            say("wms.brak_zdjecia_hq_zapas", {spare.opis});
            picture = std::move(other);
        } else {
            say("wms.brak_zdjecia_wcale");
        }
    } catch (const support::HttpError&) {
        say("wms.brak_zdjecia_hq_bez_zapasu");
    }
}

// People paste the address of the page on which they see the map.
bool isPage(std::string_view address) {
    const auto lower = support::lower(address);
    return std::ranges::any_of(std::array{"mapa.php", "/map/www/", ".html", "?link=", "&link="},
                               [&](auto* mark) { return lower.find(mark) != lower.npos; });
}

bool isMarkup(std::string_view reply) { return support::trim(reply.substr(0, 5)).starts_with('<'); }

}  // namespace

// A white picture has 0.03 bytes for each pixel at any size. A photograph has fewer than usual where it is shown larger
// than it was taken, as a single plot is in high quality.
bool wyglada_na_pusty(std::size_t bytes, int px) {
    return px > 0 && static_cast<double>(bytes) / (static_cast<double>(px) * px) < (px > 1024 ? 0.04 : 0.10);
}

std::optional<Basemap> pobierz(const Service& usluga, const Area& area, int px, int srid) {
    const int asked = gridFor(usluga, srid);
    const auto box = boxInGrid(area, srid, asked);
    const auto url = getmap_url(usluga.wms, asked, box, px);
    auto picture = http_bytes(url);
    if (!picture.starts_with(usluga.magic)) {
        say("wms.nie_oddaje_obrazu", {usluga.opis, powod_z_odpowiedzi(picture)});
        return {};
    }
    const auto* spare = zapas(usluga.klucz);
    if (spare && wyglada_na_pusty(picture.size(), px)) {
        auto wms = usluga.wms;
        wms.base = spare->base;
        replaceBlank(usluga, *spare, getmap_url(wms, asked, box, px), picture);
    }
    return Basemap{store(usluga.klucz, area, usluga.wms, url, picture), geo_dla_rysunku(box, srid, asked)};
}

std::optional<Basemap> pobierz_url(const OwnAddress& address, const Area& area, int px, int srid) {
    if (isPage(address.base)) {
        say("wms.adres_strony_nie_uslugi");
        return {};
    }
    const Wms wms{address.base, address.layers, "1.3.0", "image/png", true};
    const auto url = getmap_url(wms, srid, area, px);
    const auto picture = http_bytes(url, {.plainToo = true});
    if (isMarkup(picture)) {
        say("wms.tekst_zamiast_obrazu", {powod_z_odpowiedzi(picture)});
        say("wms.wlasny_adres_uklad");
        return {};
    }
    return Basemap{store("own", area, wms, url, picture), geo_dla_rysunku(area, srid, srid)};
}

}  // namespace orve_wms_impl
