#include <gtest/gtest.h>

#include <cstdlib>

#include "orve_buildings3d_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/format.h"
#include "support/http.h"
#include "support/zip.h"

namespace orve_buildings3d_core {
namespace {

// A house of ten metres on each side, in PL-1992.
std::string house(double E, double N) {
    return support::fill(
        "<m><Building><measuredHeight>8</measuredHeight><Polygon><posList>"
        "%.2f %.2f 5 %.2f %.2f 5 %.2f %.2f 5 %.2f %.2f 5"
        "</posList></Polygon></Building></m>",
        E, N, E + 10, N, E + 10, N + 10, E, N + 10);
}

std::string zip(std::initializer_list<std::pair<std::string_view, std::string>> members) {
    support::ZipWriter archive;
    for (const auto& [name, bytes] : members) archive.add(name, bytes);
    archive.begin("readme.txt");  // smaller files are never taken for a package
    for (int i = 0; i < 2000; ++i) archive.write(std::to_string(i));
    return archive.finish();
}

constexpr Area kSite{713300, 233900, 713500, 234100};
constexpr std::string_view kLink = "https://opendata.geoportal.gov.pl/InneDane/Budynki3D/LOD1/2024/14/1465.zip";

struct Packages : testing::Test {
    support::TemporaryFolder folder;
    std::string reply = support::fill("LOD1_2024_LINK = '%s'\nTERYT = '1465'", kLink);
    std::string package = zip({{"a/B.GML", house(713400, 234000)}});
    std::vector<std::string> requests = {};

    Packages() {
        ::setenv("TMPDIR", folder.path().c_str(), 1);
        support::answerHttp([this](const support::HttpRequest& request) {
            requests.push_back(request.address);
            return request.address.ends_with(".zip") ? package : reply;
        });
    }
    ~Packages() override {
        support::answerHttp({});
        ::unsetenv("TMPDIR");
    }

    std::filesystem::path kept() const { return folder.path() / "orve_bud3d_1465_2024.zip"; }

    // The first corners of the buildings, or why there are none.
    std::string ask(const Area& area = kSite, const Query& query = {}) {
        requests.clear();
        try {
            std::string found;
            for (const auto& [outline, height] : pobierz_budynki(area, query))
                found += support::fill("%.2f,%.2f ", outline[0].x, outline[0].y);
            return found;
        } catch (const support::Error& error) {
            return error.kind() + ": " + error.what();
        }
    }
};

TEST_F(Packages, AreFetchedOnceForEachCounty) {
    EXPECT_EQ(ask(), "713400.00,234000.00 ");
    EXPECT_EQ(requests, (std::vector<std::string>{
                            "https://mapy.geoportal.gov.pl/wss/service/PZGIK/FOTO/WMS/ModeleBudynkow3D?SERVICE=WMS&"
                            "VERSION=1.3.0&REQUEST=GetFeatureInfo&LAYERS=Modele_3D_budynkow_LoD1_2024&QUERY_LAYERS="
                            "Modele_3D_budynkow_LoD1_2024&CRS=EPSG:2180&BBOX=233950.00,713350.00,234050.00,713450.00&"
                            "WIDTH=101&HEIGHT=101&I=50&J=50&INFO_FORMAT=text/plain&FEATURE_COUNT=1",
                            std::string(kLink)}));
    EXPECT_EQ(ask(), "713400.00,234000.00 ");
    EXPECT_EQ(requests.size(), 1U) << "the package is kept";

    support::replaceFile(kept(), "PK" + std::string(2000, '.'));
    EXPECT_EQ(ask(), "713400.00,234000.00 ");
    EXPECT_EQ(requests.size(), 2U) << "what is kept is no archive";
}

// The grids of the drawing and of the model are turned against each other by up to four degrees.
TEST_F(Packages, GiveAllBuildingsRoundASiteInTheGridOfTheDrawing) {
    package = zip({{"1.gml", house(202017.4858, 627693.7793)}, {"2.gml", house(202017, 630000)}});
    EXPECT_EQ(ask({5467592, 5922104, 5472592, 5922124}, {.srid = 2176}), "5467597.00,5922114.00 ");
    EXPECT_EQ(ask({0, 0, 1, 1}, {.srid = 3844}), "KeyError: 3844");
    EXPECT_TRUE(requests.empty());
}

TEST_F(Packages, ThatCannotBeReadAreNeverASiteWithoutBuildings) {
    const std::string none =
        "RuntimeError: GUGiK ModeleBudynkow3D: brak modelu LOD1 2024 w tym punkcie (EPSG:2180 E=713400.0 N=234000.0). "
        "Sprawdz rok/pokrycie albo czy rysunek jest w ukladzie PL (2000/1992).";
    const struct {
        std::string_view what;
        std::string package, expected;
    } rows[] = {
        {"one good member", zip({{"1.xml", "<m>"}, {"2.gml", house(713400, 234000)}}), "713400.00,234000.00 "},
        {"no house near", zip({{"1.gml", house(0, 0)}}), ""},
        {"no good member", zip({{"1.gml", "<m>"}}), "ValueError: This XML cannot be read: no element found"},
        {"no member", zip({}), none},
        {"no archive", "<html>",
         support::fill("RuntimeError: Pobrany plik nie jest archiwum ZIP (usluga zwrocila blad?): %s", kLink)},
    };
    for (const auto& [what, bytes, expected] : rows) {
        std::filesystem::remove(kept());
        package = bytes;
        EXPECT_EQ(ask(), expected) << what;
    }
    package = rows[0].package.substr(0, 1000);
    EXPECT_TRUE(ask().starts_with("ValueError: ")) << "half an archive";
    EXPECT_FALSE(std::filesystem::exists(kept())) << "half an archive is not kept";
}

TEST_F(Packages, AreNamedByTheService) {
    const auto bare = "... " + std::string(kLink) + " ...";
    const struct {
        std::string reply, kept;  // the file; empty: there is no model
    } rows[] = {
        {"TERYT=1465 LOD1_2022_LINK = 'https://a/x.zip' LOD1_2024_LINK='https://a/y.zip'", "1465"},
        {"LOD1_2024_LINK = 'https://a/b_7.zip'", "b_7"},
        {bare, "1465"},
        {"", ""},
        {"LOD1_2022_LINK = 'https://a/x.zip'", ""},
        {"LOD1_2024_LINK = 'http://a/x.zip'", ""},
        {"LOD1_2024_LINK = 'file:///home/x.zip'", ""},
        {"LOD1_2024_LINK = 'https://a/..\\x.zip'", ""},
    };
    for (const auto& [answer, name] : rows) {
        std::filesystem::remove_all(folder.path());
        std::filesystem::create_directory(folder.path());
        reply = answer;
        EXPECT_EQ(ask().starts_with("RuntimeError: GUGiK"), name.empty()) << answer;
        EXPECT_EQ(std::filesystem::exists(folder.path() / ("orve_bud3d_" + name + "_2024.zip")), !name.empty())
            << answer;
    }
}

}  // namespace
}  // namespace orve_buildings3d_core
