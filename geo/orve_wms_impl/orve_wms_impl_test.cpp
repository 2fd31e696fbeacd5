#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>
#include <variant>

#include "area.h"
#include "host/test_drawing.h"
#include "run.h"
#include "support/clock.h"
#include "support/http.h"
#include "support/test_display.h"
#include "support/text.h"

extern "C" void orve_wms_impl_load();

namespace orve_wms_impl {
namespace {

using namespace std::string_literals;
using host::test::run;
using support::HttpFault;

// What drawings read of a picture, and as many bytes as a photograph of 1024 pixels has.
const auto kPhoto = "\xff\xd8\xff\xc0\0\x11\x08\x01\xe0\x02\x80\x03"s + std::string(200000, 'x') + "\xff\xd9";
const auto kOtherPhoto = kPhoto + "y", kHalf = kPhoto.substr(0, 100000), kWhite = kPhoto.substr(0, 5000) + "\xff\xd9";
const auto kParcels = "\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\x02\x80\0\0\x01\xe0....IEND"s;

struct Basemaps : host::test::Drawing {
    using Reply = std::variant<std::string, HttpFault>;
    std::vector<Reply> replies;  // each request takes the next one, and the last one stays
    const std::string usualFolder = support::temporaryFiles().string();

    Basemaps() {
        ::setenv("TMPDIR", home.path().c_str(), 1);
        support::holdClock(support::now());
        orve_wms_impl_load();
        support::answerHttp([this](const support::HttpRequest&) {
            const auto reply = replies.front();
            if (replies.size() > 1) replies.erase(replies.begin());
            if (const auto* fault = std::get_if<HttpFault>(&reply)) throw support::HttpError(*fault, "no luck");
            return std::get<std::string>(reply);
        });
    }
    ~Basemaps() override {
        support::answerHttp({});
        support::holdClock({});
        ::setenv("TMPDIR", usualFolder.c_str(), 1);
    }

    std::string fetch(const std::string& services, std::vector<Reply> answers, const std::string& corners = kHere) {
        replies = std::move(answers);
        return run("ORVE_WMS\n" + services + "\n" + corners);
    }
    static std::string all() { return run("LIST ALL"); }
    static std::size_t images() {
        const auto listed = all();
        return static_cast<std::size_t>(std::ranges::count(support::words(listed), "IMAGE"));
    }

    static constexpr auto kHere = "7428000,5546000\n7428400,5546300\n", kBeside = "7428500,5546000\n7428900,5546300\n",
                          kAcross = "7428300,5546200\n7428420,5546400\n";
};

bool holds(const std::string& text, std::string_view part) { return text.find(part) != text.npos; }

TEST_F(Basemaps, stayWhenNothingBetterComes) {
    fetch("Ortofoto", {kPhoto});
    const auto old = all();
    ASSERT_EQ(images(), 1);
    using enum HttpFault;
    struct Case {
        std::string what;
        std::vector<Reply> answers;
        std::string sentence;
    };
    for (const auto& [what, answers, sentence] : std::vector<Case>{
             {"service down", {kNoAnswer, kNoAnswer, kNoAnswer, kStatus}, "To awaria po stronie geoportalu"},
             {"no network", {kNoAnswer}, "Brak polaczenia z siecią"},
             {"who knows", {kNoAnswer, kNoAnswer, kNoAnswer, kDropped}, "Nie udało się połączyć z usługą"},
             {"cut short", {kDropped}, "Serwer geoportalu zerwał połączenie"},
             {"half a picture", {kHalf}, "Serwer geoportalu zerwał połączenie"},
             {"refused", {kStatus}, "Pobieranie nieudane: HttpError: no luck"},
             {"a report", {"<ServiceException>Invalid CRS</ServiceException>"s}, "nie oddala obrazu: Invalid CRS"}}) {
        EXPECT_TRUE(holds(fetch("Ortofoto", answers), sentence)) << what;
        EXPECT_EQ(all(), old) << what;
    }
    EXPECT_TRUE(holds(fetch("Ortofoto", {kPhoto}, "7428000,5546000\n7428400,5546000\n"), "pusty obszar"));
    EXPECT_EQ(all(), old);
}

TEST_F(Basemaps, comeAtTheSecondTryOrFromTheSpareService) {
    EXPECT_TRUE(holds(fetch("Oba", {HttpFault::kDropped, kHalf, kPhoto, kParcels}), "gotowe: 2 podkład(y)"));
    EXPECT_TRUE(holds(fetch("Ortofoto", {kWhite, kWhite + kWhite}), "podkład będzie pusty"));
    EXPECT_TRUE(holds(fetch("Ortofoto", {kWhite, kWhite + kWhite + "x"}), "biorę rozdzielczosc standardowa"));
    EXPECT_EQ(images(), 1);
}

TEST_F(Basemaps, takeThePlaceOfOldOnesOnly) {
    fetch("Ortofoto", {kOtherPhoto});
    run("LAYER Rename ORVE_WMS\nPlan\n");  // a picture of the user's own
    fetch("Ortofoto", {kPhoto});
    fetch("Ortofoto", {kPhoto}, kBeside);
    run("LAYER Make ORVE_WMS\nLINE 7428000,5546000 7428400,5546300\n\n");
    host::test::treatAsOpened(true);
    EXPECT_TRUE(holds(fetch("Ortofoto", {kOtherPhoto}, kAcross), "usunięto 1 nakładający"));
    EXPECT_EQ(images(), 3);
    EXPECT_TRUE(holds(all(), "LINE"));

    lock("ORVE_WMS");
    EXPECT_TRUE(holds(fetch("Dzialki", {kParcels}, kAcross), "Nie udało się usunąć 1 starego podkładu"));
    EXPECT_EQ(images(), 4);
}

TEST_F(Basemaps, areOneAtATimeInOldProgramsThatHoldNoMore) {
    host::test::setBuild(260826);
    EXPECT_TRUE(holds(fetch("Oba", {kPhoto, kParcels}), "w rysunku jest już raster"));
    EXPECT_TRUE(holds(fetch("Ortofoto", {kOtherPhoto}), "gotowe: 1 podkład(y)"));
    EXPECT_EQ(images(), 1);
}

TEST_F(Basemaps, ofTwoGermanStatesComeInTheGridOfTheDrawing) {
    std::string asked;
    support::answerHttp([&](const support::HttpRequest& request) {
        asked = request.address.substr(request.address.find("CRS="), 14);
        return kParcels;
    });
    const auto grid = [&](std::string_view klucz, host::GcGePoint2d centre) {
        wykonaj({{usluga(klucz), usluga("de_sachsen")}}, obszar_od_srodka(centre, 400), 1024);
        return asked;
    };
    EXPECT_EQ(grid("de_by", {707000, 5578000}), "CRS=EPSG:25832");   // Hof, with what lies behind the border
    EXPECT_EQ(grid("de_nrw", {411000, 5656000}), "CRS=EPSG:25833");  // Dresden; the other one was still ticked
}

TEST_F(Basemaps, ofFourThousandPixelsAreInMemoryOneByOne) {
    const auto used = [] { return ::mallinfo2().hblkhd; };  // large pieces
    const auto before = used();
    int asked = 0;
    support::answerHttp([&](const support::HttpRequest&) {
        ++asked;
        EXPECT_LT(used(), before + (1 << 20));
        auto picture = kParcels;
        picture.resize(std::size_t{48} << 20, static_cast<char>(asked));
        return picture.replace(picture.size() - 4, 4, "IEND");
    });
    EXPECT_EQ(wykonaj({{usluga("de_be"), usluga("de_bb")}}, {390800, 5819850, 391200, 5820150}, MAX_PX), 2);
    EXPECT_EQ(asked, 2);
}

TEST_F(Basemaps, areChosenInAWindowAndOverlaysComeOnTop) {
    if (!support::displayForTests()) GTEST_SKIP() << "no display, and Xvfb is not installed";
    support::Window::enable(true);
    support::Window::whenShown([](auto& tk) {
        EXPECT_EQ(tk("set", "ortofoto") + tk("set", "dzialki") + tk("set", "px"), "102048");
        for (const auto& [field, value] : {std::pair("ortofoto", "0"),
                                           {"dzialki", "1"},
                                           {"topo", "1"},
                                           {"own", "1"},
                                           {"base", "https://x/mapa.php?link=1"},
                                           {"px", "4096"}})
            tk("set", field, value);
        tk(".fr.ok", "invoke");
    });
    replies = {"var minx=571200;var miny=242500;var maxx=571600;var maxy=242800;"s, kParcels};
    const auto printed = run("ORVE_WMS\n");
    const auto topo = printed.find("'Mapa topograficzna (GUGiK)' — osadzam (footprint 400 m, 1024px)"),
               parcels =
                   printed.find("'Działki EGiB (granice + numery, nakładka)' — osadzam (footprint 400 m, 4096px)");
    EXPECT_TRUE(holds(printed, "Rysunek jest pusty") && topo < parcels && parcels != printed.npos) << printed;

    support::Window::whenShown([](auto& tk) { tk(".fr.anuluj", "invoke"); });
    EXPECT_TRUE(holds(run("ORVE_WMS\n"), "Anulowano."));
    support::Window::whenShown([](auto&) { throw support::RuntimeError("a font is missing"); });
    EXPECT_TRUE(holds(run("ORVE_WMS\nOba\n"), "(RuntimeError)"));
    support::Window::whenShown({});
    support::Window::enable(false);
}

}  // namespace
}  // namespace orve_wms_impl
