#include "support/selftest.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "area.h"
#include "host/geometry.h"
#include "orve_geoportal_core.h"
#include "picture.h"
#include "support/file.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_wms_impl {
namespace {

bool isBetween(double least, double value, double most) { return least <= value && value < most; }

void checkServices(support::SelfTest& test) {
    test.check(crs_uslugi("ortofoto") == std::vector{2180}, "T0a ortofoto zna TYLKO 2180 (nie strefy PL-2000)");
    test.check(std::ranges::count(crs_uslugi("dzialki"), 2178) == 1, "T0b dzialki znaja strefe 7 (2178)");
    test.check(crs_uslugi("nie-ma-takiej") == std::vector{2180}, "T0c nieznana usluga -> zachowawczo 2180");
}

void checkTurning(support::SelfTest& test) {
    const auto plain = geo_dla_rysunku({100, 200, 300, 500}, 2178, 2178);
    test.check(plain.origin == host::GcGePoint2d{100, 200} && plain.u == host::GcGeVector2d{200, 0} &&
                   plain.v == host::GcGeVector2d{0, 300},
               "T0d ten sam uklad -> prostokat bez obrotu");
    const auto box = boxInGrid({7428000, 5546000, 7428400, 5546300}, 2178, 2180);
    const auto [o, u, v] = geo_dla_rysunku(box, 2178, 2180);
    test.check(isBetween(400, lengthOf(u), 424) && isBetween(300, lengthOf(v), 318),
               "T0e obrot: bok nie mniejszy niz zamowiony i nie wiekszy niz o 6%");
    test.check(std::abs(dot(u, v)) < 1 && std::abs(u.y) > 1e-9, "T0f obrot: boki prostopadle i obrot NIEZEROWY");
}

void checkBlank(support::SelfTest& test) {
    test.check(wyglada_na_pusty(7795, 512), "T0g biala plama (7 795 B na 512x512) rozpoznana jako pusta");
    test.check(!wyglada_na_pusty(76682, 512), "T0h wies (76 682 B) NIE jest pusta");
    test.check(!wyglada_na_pusty(118851, 512), "T0i srodek Warszawy (118 851 B) NIE jest pusta");
    test.check(zapas("ortofoto"), "T0j ortofoto ma zapas na wypadek braku zdjecia");
}

void checkQuestions(support::SelfTest& test) {
    const Area area{100, 200, 300, 400};
    const auto asks = [&](const std::string& url, std::string_view part, std::string_view what) {
        test.check(url.find(part) != url.npos, what, url);
    };
    const auto& parcels = usluga("dzialki")->wms;
    test.check(parcels.fmt.find("24bit") != parcels.fmt.npos && parcels.fmt.find("8bit") == parcels.fmt.npos,
               "T0k dzialki prosza o obraz z kanalem przezroczystosci (mode=24bit)");
    asks(getmap_url(parcels, 2177, area, 512), "FORMAT=image/png%3B%20mode%3D24bit",
         "T0l FORMAT w adresie zakodowany (bez golego srednika i spacji)");
    const auto photo = getmap_url(usluga("ortofoto")->wms, 2178, area, 1024);
    asks(photo, "SRS=EPSG:2178", "T1 1.1.1 SRS=EPSG:2178 (natywny, nie hardcode 2180)");
    asks(photo, "BBOX=100.00,200.00,300.00,400.00", "T1 1.1.1 BBOX E,N=100.00,200.00,300.00,400.00");
    const auto overlay = getmap_url(parcels, 2178, area, 1024);
    asks(overlay, "CRS=EPSG:2178", "T2 1.3.0 CRS=EPSG:2178 (natywny)");
    asks(overlay, "BBOX=200.00,100.00,400.00,300.00", "T2 1.3.0 BBOX N,E=200.00,100.00,400.00,300.00");
    asks(overlay, "TRANSPARENT=TRUE", "T2 1.3.0 TRANSPARENT");
}

void checkWorldFile(support::SelfTest& test) {
    const auto picture = support::temporaryFiles() / "orve_wms_selftest.png";
    support::replaceFile(picture, "\x89PNG\r\n\x1a\n");
    const auto world = zapisz_world_file(picture, geo_dla_rysunku({1000, 2000, 1200, 2200}, 2180, 2180), 1000);
    std::vector<double> d;
    const auto text = support::readFile(world);
    for (const auto word : support::words(text)) d.push_back(support::readReal(word).value_or(0));
    d.resize(6);
    test.check(std::abs(d[0] - 0.2) < 1e-9, "T3 piksel = 200/1000 = 0.2 m/px");
    test.check(d[1] == 0 && d[2] == 0, "T3 rotacja D=0 B=0");
    test.check(std::abs(d[3] + 0.2) < 1e-9, "T3 E-param = -piksel");
    test.check(std::abs(d[4] - 1000.1) < 1e-6, "T3 C = minE + piksel/2 = 1000.1");
    test.check(std::abs(d[5] - 2199.9) < 1e-6, "T3 F = maxN - piksel/2 = 2199.9");
    std::error_code ignored;
    std::filesystem::remove(picture, ignored);
    std::filesystem::remove(world, ignored);
}

void checkCatalogue(support::SelfTest& test) {
    test.check(obszar_od_srodka({500, 600}, 400) == Area{300, 400, 700, 800}, "T4 kwadrat 400 wokol (500,600)");
    test.check(max_px("topo") == 1024, "T5b topo ograniczone do 1024 px (limit czasu serwera)");
    using enum orve_market::Market;
    test.check(uslugi_rynku(PL).size() == 3, "T5 katalog PL = 3 potwierdzone uslugi");
    test.check(uslugi_rynku(DE).size() == 16, "T5 katalog DE = 16 uslug landowych");
}

void checkGrids(support::SelfTest& test) {
    const auto holds = [](const std::string& url, std::string_view part) { return url.find(part) != url.npos; };
    const auto german = getmap_url({"https://x/wms", "nw_dop_rgb", "1.3.0", "image/png"}, 25832,
                                   {356000, 5645000, 358000, 5647000}, 512);
    test.check(holds(german, "BBOX=356000.00,5645000.00") && holds(german, "CRS=EPSG:25832") &&
                   holds(german, "LAYERS=nw_dop_rgb"),
               "T6 DE 25832 os E,N (minE first)");
    test.check(holds(getmap_url({"https://x/wms", "L", "1.3.0", "image/png"}, 2180, {100, 500, 200, 600}, 512),
                     "BBOX=500.00,100.00"),
               "T6 golden PL 2180 os N,E (minN first)");
    test.check(usluga("ortofoto")->wms.base.find("PZGIK/ORTO/WMS") != std::string_view::npos,
               "T5 ortofoto endpoint = geoportal ORTO");
    const Area area{500000, 300000, 500400, 300400};
    test.check(boxInGrid(area, 2180, 2180) == area, "T6 srid 2180 = identity");
    const int srid = orve_geoportal_core::srid_candidates({7500000, 5540000}).front();
    test.check(srid == 2178, "T6 wykrycie strefy 2178 (E~7.5M)");
    const auto box = boxInGrid({7500000, 5540000, 7500400, 5540400}, srid, 2180);
    test.check(std::abs(box.minx - 7500000) > 1000, "T6 PL-2000 -> bbox 2180 rozny od wejscia");
    test.check(isBetween(100000, box.minx, 900000) && isBetween(100000, box.miny, 900000),
               "T6 bbox 2180 w zakresie PL");
}

}  // namespace
}  // namespace orve_wms_impl

extern "C" int orve_wms_impl_selftest() {
    support::SelfTest test{.mark = "  FAIL ", .passMark = "  OK "};
    using namespace orve_wms_impl;
    for (const auto check :
         {checkServices, checkTurning, checkBlank, checkQuestions, checkWorldFile, checkCatalogue, checkGrids})
        check(test);
    return test.printTotal();
}
