#include <gtest/gtest.h>

#include "area.h"
#include "download.h"
#include "host/test_drawing.h"
#include "orve_market.h"
#include "picture.h"
#include "support/http.h"
#include "support/number.h"

namespace orve_wms_impl {
namespace {

using namespace std::string_literals;

TEST(Requests, leaveTheUsersOwnAddressAndLayersWhole) {
    const auto ask = [](std::string_view base, std::string_view layers) {
        const auto url = getmap_url({base, layers, "1.3.0", "image/png"}, 3844, {1, 2, 3, 4}, 256);
        return url.substr(0, url.find("&STYLES"));
    };
    const auto question = "SERVICE=WMS&VERSION=1.3.0&REQUEST=GetMap&LAYERS="s;
    EXPECT_EQ(ask("https://a/wms", "0"), "https://a/wms?" + question + "0");
    EXPECT_EQ(ask("https://a/wms?", "0"), "https://a/wms?" + question + "0");
    EXPECT_EQ(ask("https://a/m?map=x", "Raster, Działki 2"),
              "https://a/m?map=x&" + question + "Raster,Dzia%C5%82ki%202");
}

TEST(Reasons, areTheServersOwnWords) {
    const auto none = " (bez wyjaśnienia). Sprawdź nazwę warstwy i czy obszar leży w zasięgu usługi."s;
    for (const auto& [reply, reason] : std::initializer_list<std::pair<std::string, std::string>>{
             {"<ServiceExceptionReport version='1.3.0' xmlns='" + std::string(300, 'x') +
                  "'>\n<ServiceException code='InvalidSRS'>\n Invalid\u00a0 CRS\n</ServiceException>",
              ": Invalid CRS"},
             {"<ServiceExceptionReport><ServiceException>cut sho", ": cut sho"},
             {"<ServiceException>" + std::string(250, 'x'), ": " + std::string(200, 'x')},
             {"<Fault><Message>No such\nlayer</Message>", ": No such layer"},
             {"<html><title>502 Bad Gateway</title>", ": 502 Bad Gateway"},
             {"<html><title></title>", none},
             {"", none},
             {"\xff\xfe%n%s", none}})
        EXPECT_EQ(powod_z_odpowiedzi(reply), reason) << reply;
}

struct Links : host::test::Drawing {
    void answer(const std::string& page) {
        support::answerHttp([page](const support::HttpRequest&) { return page; });
    }
    void TearDown() override {
        support::answerHttp({});
        Drawing::TearDown();
    }
};

TEST_F(Links, giveTheAreaOfTheirView) {
    const auto read = [&](const std::string& page, int srid) {
        answer(page);
        const auto [area, reason] = obszar_z_zakladki("https://x", srid);
        if (!area) return reason.substr(0, 30);
        return support::fixed(area->minx, 2) + "," + support::fixed(area->miny, 2) + "," +
               support::fixed(area->maxx, 2) + "," + support::fixed(area->maxy, 2);
    };
    const auto page = "<script>varminx=1;var minx = 571200.5 ; var\nminy=242500;\nvar maxx=571600;var maxy=242800;"s;
    EXPECT_EQ(read(page, 2180), "571200.50,242500.00,571600.00,242800.00");
    EXPECT_EQ(read(page, 2178), "7428001.06,5545954.79,7428408.70,5546265.57");
    const auto noArea = "ta strona nie podaje zakresu w"s;
    for (const auto* other : {"", "var miny=1;var minx=1;var maxx=2;var maxy=2;",
                              "var minx=1e3;var miny=1;var maxx=2;var maxy=2;", "var minx=1;var miny=1;var maxx=2;"})
        EXPECT_EQ(read(other, 2180), noArea) << other;
    EXPECT_EQ(read("var minx=5;var miny=1;var maxx=5;var maxy=2;", 2180), "zakładka podaje pusty obszar");

    // A page that could hold a declaration at every word is read in a moment.
    std::string endless;
    for (const auto* name : {"minx", "miny", "maxx"})
        for (int i = 0; i < 20000; ++i) endless.append("var ").append(name).append("=1;");
    EXPECT_EQ(read(endless, 2180), noArea);
}

TEST_F(Links, areConvertedToTheGridOfTheDrawing) {
    const Selection polish{{usluga("ortofoto")}}, german{{usluga("de_nrw"), usluga("de_sachsen")}};
    const auto grid = [](const Selection& wybor) {
        const auto [srid, isBlank] = uklad_rysunku(wybor);
        return std::to_string(srid) + (isBlank ? " assumed" : "");
    };
    EXPECT_EQ(grid(polish), "2180 assumed");
    EXPECT_EQ(grid(german), "25833 assumed");
    draw(host::GcDbLine::make({7428000, 5546000, 0}, {7428400, 5546300, 0}));
    EXPECT_EQ(grid(polish), "2178");
    draw(host::GcDbPoint::make({0, 0, 0}));  // a stray one
    EXPECT_EQ(grid(polish), "2178");
}

TEST_F(Links, andAddressesAreToldApartInTheWindow) {
    const auto read = [](const Fields& fields) {
        const auto choice = choiceOf(fields);
        if (!choice) return "nothing"s;
        std::string text = std::to_string(choice->px);
        for (const auto* usluga : choice->wybor.services) text.append(" ").append(usluga->klucz);
        if (const auto& own = choice->wybor.own) text += " " + own->base + " " + own->layers;
        return text + (choice->zakladka.empty() ? "" : " in " + choice->zakladka);
    };
    const Services parcels{usluga("dzialki")};
    const auto link = " https://x/MAPA.PHP?Link=1\u00a0"s;
    EXPECT_EQ(read({}), "nothing");
    EXPECT_EQ(read({.own = true, .base = "ftp://x"}), "nothing");
    EXPECT_EQ(read({.base = "https://x/wms"}), "nothing");
    EXPECT_EQ(read({.ticked = parcels, .own = true, .base = " http://x/wms ", .px = "9999"}),
              "4096 dzialki http://x/wms 0");
    EXPECT_EQ(read({.own = true, .base = "https://x/wms", .layers = " a,b ", .px = "x"}), "2048 https://x/wms a,b");
    EXPECT_EQ(read({.ticked = parcels, .own = true, .base = link}), "1024 dzialki in https://x/MAPA.PHP?Link=1");
    for (const auto& [market, chosen] : {std::pair("PL", "1024 ortofoto in https://x/MAPA.PHP?Link=1"),
                                         {"DE", "1024 de_nrw in https://x/MAPA.PHP?Link=1"},
                                         {"RO", "nothing"}}) {
        orve_market::ustaw_rynek(market);
        EXPECT_EQ(read({.own = true, .base = link}), chosen);
    }
}

using Pictures = host::test::Drawing;

TEST_F(Pictures, ofASinglePlotAreNotBlank) {
    EXPECT_FALSE(wyglada_na_pusty(1480520, 4096));  // 40 m of a photograph with pixels of 10 cm
    EXPECT_TRUE(wyglada_na_pusty(459379, 4096));    // nothing but white
}

TEST_F(Pictures, tellTheirResolution) {
    const auto dpi = [&](std::string_view name, const std::string& bytes) {
        support::replaceFile(home.path() / name, bytes);
        return dpi_obrazu(home.path() / name).value_or(0);
    };
    const auto png = "\x89PNG\r\n\x1a\n\0\0\0\1tEXtx\1\2\3\4"s, pixels = "\0\0\0\x09pHYs\0\0\x0e\xc4\0\0\x0e\xc4"s;
    EXPECT_DOUBLE_EQ(dpi("a.png", png + pixels + "\1...."), 96.012);
    EXPECT_EQ(dpi("b.png", png + pixels + "\0...."s), 0);
    EXPECT_EQ(dpi("c.png", png + "\0\0\0\0IDAT...."s + pixels + "\1...."), 0);
    EXPECT_EQ(dpi("damaged.png", png.substr(0, 8) + "\xff\xff\xff\xf4tEXt...."), 0);
    EXPECT_EQ(dpi("d.JPG", "\xff\xd8\xff\xe0\0\x10JFIF\0\1\1\1\1\x2c\1\x2c"s), 300);
    EXPECT_DOUBLE_EQ(dpi("e.jpeg", "\xff\xd8\xff\xe0\0\x10JFIF\0\1\1\2\0\x76\0\x76"s), 299.72);
    EXPECT_FALSE(dpi_obrazu(home.path() / "none.png"));
}

}  // namespace
}  // namespace orve_wms_impl
