#include "host/test_drawing.h"
#include "orve_geoportal_core.h"
#include "support/http.h"

extern "C" int orve_geoportal_core_selftest();

namespace orve_geoportal_core {
namespace {

TEST(Geoportal, PassesItsBuiltInTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_geoportal_core_selftest(), 0);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with("\n\n51/51 OK\n"));
}

constexpr GcGePoint2d kKrakow{7428000, 5546000}, kWarsaw{637000, 486000}, kSwapped{5702839, 6554830};
constexpr std::string_view kNone = "-1\n", kNothingDrawn = "\nNothing was selected.";

// The services: each address that holds `asked` gets `reply`, the others hear that there is nothing.
struct Services : host::test::Drawing {
    std::string asked, reply;
    std::vector<std::string> requests = {};

    Services() {
        support::answerHttp([this](const support::HttpRequest& request) {
            requests.push_back(request.address);
            return request.address.find(asked) == std::string::npos ? std::string(kNone) : reply;
        });
    }
    ~Services() override { support::answerHttp({}); }

    // What a tool printed, and what the drawing then holds.
    std::string run(void (*tool)(GcGePoint2d), GcGePoint2d point) {
        requests.clear();
        tool(point);
        return host::test::run("LIST ALL\n");
    }
};

// As the service writes it: with the grid in front, and an enclave.
constexpr std::string_view kParcel =
    "0\nSRID=2178;POLYGON((7427950 5545950,7428050 5545950,7428050 5546050,7427950 5546050,7427950 5545950),"
    "(7427960 5545960,7427970 5545960,7427970 5545970,7427960 5545970,7427960 5545960))|123/4\n";

TEST_F(Services, AParcelIsDrawnWithItsNumberAndNetArea) {
    asked = "?request=GetParcelByXY&xy=7428000.000,5546000.000,2178&srid=2178&result=geom_wkt,parcel";
    reply = kParcel;
    EXPECT_EQ(run(do_dzialki, kKrakow), R"(
[Działki] 123/4  P=9900 m2  (układ rysunku: PL-2000 str.7 (21E))
#101 LWPOLYLINE "ORVE_DZIALKI" (7427950,5545950) (7428050,5545950) (7428050,5546050) (7427950,5546050) (7427950,5545950) closed
#102 LWPOLYLINE "ORVE_DZIALKI" (7427960,5545960) (7427970,5545960) (7427970,5545970) (7427960,5545970) (7427960,5545960) closed
#104 TEXT "ORVE_DZIALKI" (7427990,5545990) h=5 "dz. 123/4  P=9900 m2")");
    EXPECT_EQ(requests.size(), 1U);
}

TEST_F(Services, ABuildingIsFoundInAnyOfItsParts) {
    asked = "?request=GetBuildingByXY&xy=637000.000,486000.000,2180&srid=2180&result=geom_wkt";
    reply =
        "0\r\nMULTIPOLYGON(((636900 485900,636910 485900,636910 485910)),((636990 485990,637010 485990,637010 486010,"
        "636990 486010)))";
    EXPECT_EQ(run(do_budynki, kWarsaw), R"(
[Budynki] obrys budynku narysowany (układ rysunku: PL-1992).
#101 LWPOLYLINE "ORVE_BUDYNKI" (636900,485900) (636910,485900) (636910,485910) closed
#102 LWPOLYLINE "ORVE_BUDYNKI" (636990,485990) (637010,485990) (637010,486010) (636990,486010) closed)");
}

TEST_F(Services, AHeightIsAskedForInTheGridOfItsService) {
    asked = "?request=GetHByXY&x=242534.452&y=571198.515";
    reply = "211.7\n";
    EXPECT_EQ(run(do_wysokosc, kKrakow), R"(
[Wysokość] H=211.70 m  (układ rysunku: PL-2000 str.7 (21E))
#102 TEXT "ORVE_WYSOKOSC" (7428000,5546000) h=3 "H=211.70")");
    EXPECT_EQ(requests.size(), 1U);
}

// In PL-1992 a point with its numbers swapped is mostly a real place, too, hundreds of kilometres away.
TEST_F(Services, AParcelFromElsewhereInTheCountryIsNeverDrawn) {
    asked = "&xy=486000.000,637000.000,2180";
    reply = "0\nPOLYGON((485950 636950,486050 636950,486050 637050,485950 637050))|7\n";
    EXPECT_EQ(run(do_dzialki, kWarsaw),
              "\n[Działki] w tym punkcie ULDK nie zwrócił działki (droga, woda albo teren bez EGiB)." +
                  std::string(kNothingDrawn));
    EXPECT_EQ(requests.size(), 2U);
    asked = "&xy=637000.000,486000.000,2180";  // the point lies on the border of this one
    reply = "0\nPOLYGON((636900 485900,637000 485900,637000 486100,636900 486100))|8\n";
    EXPECT_NE(run(do_dzialki, kWarsaw).find("[Działki] 8  P=20000 m2"), std::string::npos);
}

TEST_F(Services, WhoFindsNothingLearnsWhy) {
    const struct {
        void (*tool)(GcGePoint2d);
        GcGePoint2d point;
        std::string_view reply, line;
        std::size_t requests;
    } rows[] = {
        {do_dzialki, kSwapped, kNone, "[Działki] Współrzędne wyglądają na zamienione miejscami.", 0},
        {do_budynki, kSwapped, kNone, "[Budynki] Współrzędne wyglądają na zamienione miejscami.", 0},
        {do_wysokosc, kSwapped, kNone, "[Wysokość] Współrzędne wyglądają na zamienione miejscami.", 0},
        {do_dzialki, {1000, 1000}, kNone, "[Działki] Punkt (1000, 1000) nie leży w żadnym", 2},
        {do_budynki, kKrakow, kNone, "[Budynki] w tym punkcie nie ma budynku (kliknij na budynek).", 4},
        {do_budynki, kKrakow, kParcel.substr(0, 40), "[Budynki] w tym punkcie nie ma budynku", 4},  // elsewhere
        {do_wysokosc, kKrakow, " 0 \n",
         "[Wysokość] brak wiarygodnej rzędnej: NMT bez danych w tym punkcie (odpowiedź: 0)", 2},
        {do_wysokosc, kWarsaw, "Usługa niedostępna: prosimy spróbować później",
         "[Wysokość] brak wiarygodnej rzędnej: NMT bez danych w tym punkcie (odpowiedź: Usługa niedostępna: prosimy "
         "spróbować pó)",
         1},
    };
    for (const auto& [tool, point, answer, line, count] : rows) {
        reply = answer;
        const auto printed = run(tool, point);
        EXPECT_TRUE(printed.starts_with("\n" + std::string(line))) << printed;
        EXPECT_TRUE(printed.ends_with(kNothingDrawn)) << printed;
        EXPECT_EQ(requests.size(), count) << line;
    }
}

TEST_F(Services, AFailureReachesTheCallerAndNothingStaysOpen) {
    using support::HttpFault;
    const struct {
        void (*tool)(GcGePoint2d);
        std::string_view answer;
        std::optional<HttpFault> fault;
        std::string_view refused;  // the call of the drawing, at this time
        int nth;
        std::string_view error;
        std::ptrdiff_t outlines = 0;  // drawn before it
    } rows[] = {
        {do_dzialki, "", HttpFault::kNoAnswer, "", 0, "HttpError: why"},
        {do_budynki, "", HttpFault::kTooLong, "", 0, "HttpError: why"},
        {do_wysokosc, "", HttpFault::kStatus, "", 0, "HttpError: why"},
        {do_dzialki, "0\n", {}, "", 0, "IndexError: the reply of the parcel service ends too early"},
        {do_dzialki, kParcel, {}, "getBlockTable", 0, "HostError: nothing can be drawn: model space does not open"},
        {do_budynki, kParcel, {}, "appendGcDbEntity", 2, "HostError: nothing can be drawn: eFailed", 1},
        {do_dzialki, kParcel, {}, "appendGcDbEntity", 3, "HostError: nothing can be drawn: eFailed", 2},
        {do_wysokosc, "211.7", {}, "appendGcDbEntity", 1, "HostError: nothing can be drawn: eFailed"},
    };
    for (const auto& [tool, answer, fault, refused, nth, error, outlines] : rows) {
        SCOPED_TRACE(error);
        host::test::reset();
        support::answerHttp([answer = answer, fault = fault](const support::HttpRequest&) {
            if (fault) throw support::HttpError(*fault, "why");
            return std::string(answer);
        });
        if (!refused.empty()) host::test::fail(refused, {.nth = nth});
        try {
            tool(kKrakow);
            ADD_FAILURE() << "no error";
        } catch (const support::Error& thrown) {
            EXPECT_EQ(thrown.kind() + ": " + thrown.what(), error);
        }
        EXPECT_EQ(host::test::openObjects(), 0);
        const auto listed = host::test::run("LIST ALL\n");
        EXPECT_EQ(std::ranges::count(listed, '#'), outlines) << listed;
    }
}

TEST_F(Services, TheLabelOfAParcelNeverFails) {
    reply = kParcel;
    EXPECT_DOUBLE_EQ(wysokosc_w_punkcie(kKrakow), 100. / 60);
    reply = "0\n";
    EXPECT_EQ(wysokosc_w_punkcie(kKrakow), 3);
}

// The first point decides the grid, here PL-2000 zone 7.
TEST_F(Services, TheLandRegisterGivesTheParcelsAlongALine) {
    const std::vector<Element> line{{"", {kKrakow, {7428100, 5546050}}}};
    asked =
        "?SERVICE=WFS&REQUEST=GetFeature&VERSION=2.0.0&TYPENAMES=ms:dzialki&SRSNAME=urn:ogc:def:crs:EPSG::2178&COUNT="
        "3000"
        "&BBOX=5545995.00,7427995.00,5546055.00,7428105.00,urn:ogc:def:crs:EPSG::2178";
    const auto parcel = [](std::string_view id, std::string_view lists) {
        return "<m:dzialki xmlns:m='m'><m:ID_DZIALKI>" + std::string(id) + "</m:ID_DZIALKI>" + std::string(lists) +
               "</m:dzialki>";
    };
    reply = "<?xml version='1.0' encoding='ISO-8859-2'?><a>" +
            parcel(" 12.1 ", "<posList>1 2 <!-- --> 3 4 5 6 1 2</posList><posList>7 7 8 8 9 9</posList>") +
            parcel("12.2",
                   "<posList>1 2 3 x 5 6</posList><posList>1 2 3 4</posList>"
                   "<posList>1 2 3 4 5 7 9</posList><posList>7 7 8 8 9 9</posList>") +
            parcel(" ", "<posList>1 2 3 4 5 6</posList>") + parcel("12.3", "") +
            parcel("12.1", "<posList>1 2 3 4 5 8</posList>") + "</a>";
    const auto found = wfs_znajdz_dzialki(line);
    ASSERT_EQ(found.size(), 2U);
    EXPECT_EQ(found[0].numer, "12.1");
    EXPECT_EQ(found[0].ring, (Ring{{2, 1}, {4, 3}, {8, 5}})) << "the later one replaces it in its place";
    EXPECT_EQ(found[1].numer, "12.2");
    EXPECT_EQ(found[1].ring, (Ring{{2, 1}, {4, 3}, {7, 5}}));

    reply = "<a><dzialki>";
    EXPECT_TRUE(wfs_znajdz_dzialki(line).empty());
    const auto down = [](const std::string&) -> std::string { throw support::OSError("down"); };
    EXPECT_TRUE(wfs_znajdz_dzialki(line, down).empty());
    requests.clear();
    for (const auto& useless : {std::vector<Element>{}, {{"", {}}, line[0]}, {{"", {kSwapped}}}})
        EXPECT_TRUE(wfs_znajdz_dzialki(useless).empty());
    EXPECT_TRUE(requests.empty());
}

}  // namespace
}  // namespace orve_geoportal_core
