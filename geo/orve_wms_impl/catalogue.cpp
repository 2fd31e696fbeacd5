#include "catalogue.h"

#include <algorithm>
#include <array>

namespace orve_wms_impl {

namespace {

using enum orve_market::Market;

constexpr std::string_view kPng = "\x89PNG\r\n\x1a\n", kJpeg = "\xff\xd8";
constexpr bool kEast = true;

// The photographs of the German states end at their borders. A white rest would cover those of a neighbour.
constexpr Service dop(std::string_view klucz, std::string_view opis, std::string_view base, std::string_view layers,
                      std::string_view atrybucja, bool isEast = false) {
    return {klucz, opis, {base, layers, "1.3.0", "image/png", true}, kPng, DE, atrybucja, isEast};
}

// clang-format off
constexpr std::array USLUGI = {
    Service{"ortofoto", "Ortofotomapa (zdjęcie lotnicze)",
           {"https://mapy.geoportal.gov.pl/wss/service/PZGIK/ORTO/WMS/HighResolution", "Raster", "1.1.1", "image/jpeg"},
           kJpeg, PL},
    // With 24 bits the picture has real transparency; with a palette the numbers get a white rim.
    Service{"dzialki", "Działki EGiB (granice + numery, nakładka)",
           {"https://integracja.gugik.gov.pl/cgi-bin/KrajowaIntegracjaEwidencjiGruntow", "dzialki,numery_dzialek",
            "1.3.0", "image/png; mode=24bit", true},
           kPng, PL},
    Service{"topo", "Mapa topograficzna (GUGiK)",
           {"https://mapy.geoportal.gov.pl/wss/service/img/guest/TOPO/MapServer/WMSServer", "Raster", "1.1.1",
            "image/png"},
           kPng, PL, "(c) GUGiK"},
    dop("de_bw", "Baden-Wuerttemberg (DOP RGB)",
        "https://owsproxy.lgl-bw.de/owsproxy/ows/WMS_LGL-BW_ATKIS_DOP_20_C", "IMAGES_DOP_20_RGB",
        "(c) LGL-BW (dl-de/by-2-0)"),
    dop("de_by", "Bayern (DOP RGB 40 cm)",
        "https://geoservices.bayern.de/od/wms/dop/v1/dop40", "by_dop40c",
        "(c) Bayerische Vermessungsverwaltung (CC BY 4.0)"),
    dop("de_be", "Berlin (DOP RGB)",
        "https://gdi.berlin.de/services/wms/dop_2025_fruehjahr", "dop_2025",
        "(c) Geoportal Berlin (dl-de/zero-2-0)", kEast),
    dop("de_bb", "Brandenburg (DOP RGB)",
        "https://isk.geobasis-bb.de/mapproxy/dop20c/service/wms", "bebb_dop20c",
        "(c) GeoBasis-DE/LGB + Geoportal Berlin (dl-de/by-2-0)", kEast),
    dop("de_hb", "Bremen (DOP RGB)",
        "https://geodienste.bremen.de/wms_dop_lb", "dop10_2025_HB,dop10_2025_BHV",
        "(c) Landesamt GeoInformation Bremen (CC BY 4.0)"),
    dop("de_hh", "Hamburg (DOP RGB)",
        "https://geodienste.hamburg.de/wms_dop_zeitreihe_belaubt", "dop_zeitreihe_belaubt",
        "(c) Freie und Hansestadt Hamburg, LGV (dl-de/by-2-0)"),
    dop("de_he", "Hessen (DOP RGB)",
        "https://www.gds-srv.hessen.de/cgi-bin/lika-services/ogc-free-images.ows", "he_dop20_rgb",
        "(c) HVBG Hessen (HVGG - offene Daten)"),
    dop("de_mv", "Mecklenburg-Vorpommern (DOP)",
        "https://www.geodaten-mv.de/dienste/adv_dop", "mv_dop",
        "(c) GeoBasis-DE/M-V (dl-de/by-2-0)", kEast),
    dop("de_ni", "Niedersachsen (DOP RGB)",
        "https://opendata.lgln.niedersachsen.de/doorman/noauth/dop_wms", "ni_dop20",
        "(c) LGLN (CC BY 4.0)"),
    dop("de_nrw", "Nordrhein-Westfalen (DOP RGB)",
        "https://www.wms.nrw.de/geobasis/wms_nw_dop", "nw_dop_rgb",
        "(c) Geobasis NRW (dl-de/zero-2-0)"),
    dop("de_rp", "Rheinland-Pfalz (DOP RGB)",
        "https://geo4.service24.rlp.de/wms/rp_dop20.fcgi", "rp_dop20",
        "(c) GeoBasis-DE/LVermGeoRP (dl-de/by-2-0)"),
    dop("de_sl", "Saarland (DOP RGB)",
        "https://geoportal.saarland.de/freewms/dop", "sl_dop",
        "(c) GeoBasis DE/LVGL-SL (dl-de/by-2-0)"),
    dop("de_sachsen", "Sachsen (DOP RGB)",
        "https://geodienste.sachsen.de/wms_geosn_dop-rgb/guest", "sn_dop_020",
        "(c) GeoSN (dl-de/by-2-0)", kEast),
    dop("de_st", "Sachsen-Anhalt (DOP RGB)",
        "https://www.geodatenportal.sachsen-anhalt.de/wss/service/ST_LVermGeo_DOP_WMS_OpenData/guest",
        "lsa_lvermgeo_dop20_2",
        "(c) GeoBasis-DE/LVermGeo LSA (dl-de/by-2-0)"),
    dop("de_sh", "Schleswig-Holstein (DOP RGB)",
        "https://dienste.gdi-sh.de/WMS_SH_DOP20col_OpenGBD", "sh_dop20_rgb",
        "(c) GeoBasis-DE/LVermGeo SH (CC BY 4.0)"),
    dop("de_th", "Thueringen (DOP RGB)",
        "https://www.geoproxy.geoportal-th.de/geoproxy/services/DOP", "th_dop",
        "(c) GDI-Th (dl-de/by-2-0)"),
};
// clang-format on

constexpr SpareService kStandardResolution{
    "https://mapy.geoportal.gov.pl/wss/service/PZGIK/ORTO/WMS/StandardResolution", "rozdzielczosc standardowa"};

}  // namespace

Services uslugi_rynku(orve_market::Market rynek) {
    Services found;
    for (const auto& usluga : USLUGI)
        if (usluga.rynek == rynek) found.push_back(&usluga);
    return found;
}

const Service* usluga(std::string_view klucz) {
    const auto* found = std::ranges::find(USLUGI, klucz, &Service::klucz);
    return found == USLUGI.end() ? nullptr : found;
}

const Service* domyslna(orve_market::Market rynek) {
    return rynek == PL ? usluga("ortofoto") : rynek == DE ? usluga("de_nrw") : nullptr;
}

std::vector<int> crs_uslugi(std::string_view klucz) {
    const auto* known = usluga(klucz);
    if (known && known->rynek == DE) return {25832, 25833};
    if (klucz == "dzialki" || klucz == "topo") return {2176, 2177, 2178, 2179, 2180};
    return {2180};
}

int max_px(std::string_view klucz) { return klucz == "topo" ? 1024 : MAX_PX; }

const SpareService* zapas(std::string_view klucz) { return klucz == "ortofoto" ? &kStandardResolution : nullptr; }

}  // namespace orve_wms_impl
