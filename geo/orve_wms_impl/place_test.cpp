#include <gtest/gtest.h>

#include <array>
#include <cstdio>

#include "host/file.h"
#include "host/test_drawing.h"
#include "orve_market.h"
#include "run.h"
#include "support/http.h"
#include "support/number.h"
#include "support/text.h"

namespace orve_wms_impl {
namespace {

std::string outputOf(const std::string& order) {
    auto* pipe = popen(order.c_str(), "r");
    std::string output;
    std::array<char, 4096> piece{};
    while (const auto size = std::fread(piece.data(), 1, piece.size(), pipe)) output.append(piece.data(), size);
    pclose(pipe);
    return output;
}

// A real map service whose ground is known: its colours say where they lie. Its program reads the question itself, so
// that no network is involved.
struct KnownGround : host::test::Drawing {
    const std::string python = "PYTHONDONTWRITEBYTECODE=1 /usr/bin/python3 '" ORVE_TEST_FILES "'/";
    const std::string folder = "'" + (home.path() / "ground").string() + "'";

    void SetUp() override {
        if (outputOf("command -v mapserv").empty()) GTEST_SKIP() << "mapserver-bin is not installed";
        outputOf(python + "ground.py " + folder);
        support::answerHttp([this](const support::HttpRequest& request) {
            const auto question = request.address.substr(request.address.find('?') + 1);
            return outputOf("cd " + folder +
                            " && MAPSERVER_CONFIG_FILE=mapserver.conf mapserv -nh 'QUERY_STRING=" + question + "'");
        });
    }
    void TearDown() override {
        support::answerHttp({});
        Drawing::TearDown();
    }
};

TEST_F(KnownGround, LiesUnderTheDrawingToAThirdOfAPixel) {
    const Selection polish{{usluga("ortofoto"), usluga("dzialki")}}, berlin{{usluga("de_be")}},
        own{{}, OwnAddress{"http://localhost/cgi-bin/mapserv?map=ground", "0"}};
    struct Case {
        std::string_view market;
        int grid;
        Selection wybor;
        Area area;
    };
    for (const auto& [market, grid, wybor, area] : {Case{"PL", 2178, polish, {7428000, 5546000, 7428400, 5546300}},
                                                    {"PL", 2180, polish, {571200, 242500, 571600, 242800}},
                                                    {"DE", 25833, berlin, {390800, 5819850, 391200, 5820150}},
                                                    {"RO", 3844, own, {587700, 325650, 588100, 325950}}}) {
        host::test::reset();
        orve_market::ustaw_rynek(market);
        const auto placed = static_cast<std::size_t>(wykonaj(wybor, area, 1024));
        EXPECT_EQ(placed, wybor.own ? 1 : wybor.services.size());

        const auto drawing = (home.path() / "a.dxf").string();
        host::saveDrawing(drawing);
        const auto judged = outputOf(python + "placed.py '" + drawing + "' " + std::to_string(grid) + " 2>&1");
        const auto numbers = support::words(judged);
        ASSERT_EQ(numbers.size(), 2 * placed) << judged;
        for (std::size_t i = 0; i < numbers.size(); i += 2) {
            EXPECT_LT(support::readReal(numbers[i]).value_or(1), 0.3) << grid << "\n" << judged;
            EXPECT_LT(support::readReal(numbers[i + 1]).value_or(1), 0.00005) << grid << "\n" << judged;
        }
    }
}

}  // namespace
}  // namespace orve_wms_impl
