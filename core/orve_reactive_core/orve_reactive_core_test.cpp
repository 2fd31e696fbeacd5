#include "orve_reactive_core.h"

#include <gtest/gtest.h>

#include "host/database.h"
#include "host/file.h"
#include "host/test_drawing.h"
#include "orve_boot.h"
#include "record.h"
#include "sources.h"
#include "support/error.h"
#include "support/file.h"
#include "support/selftest.h"
#include "support/test_python.h"
#include "support/text.h"

extern "C" int orve_reactive_core_selftest();

namespace orve_reactive_core {
namespace {

using namespace host;

struct Reactive : test::Drawing {
    std::filesystem::path file = home.path() / "drawing.dxf";

    static std::string selftest() {
        testing::internal::CaptureStdout();
        EXPECT_EQ(orve_reactive_core_selftest(), 0);
        return testing::internal::GetCapturedStdout();
    }
    bool logged(std::string_view text) const {
        return exists(orve_boot::bledy_path()) && support::readFile(orve_boot::bledy_path()).find(text) != text.npos;
    }
};

GcDbObjectId drawText() { return test::Drawing::draw(GcDbText::make({0, 0, 0}, "12.50 m2")); }

GcDbObjectId idOf(const std::string& handle) { return oid_z_handle(handle).value_or(GcDbObjectId()); }
bool locked(std::string_view layer) {
    auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    return layers->getAt(layer, GcDb::kForRead)->isLocked();
}

TEST_F(Reactive, SelfTest) {
    EXPECT_EQ(selftest(), "orve_reactive_core selftest: 70 OK / 0 FAIL\n");
    test::setHostPresent(false);
    EXPECT_EQ(selftest(), "orve_reactive_core selftest: 80 OK / 0 FAIL\n");
    test::setHostPresent(true);
}

// The texts were made with md5sum and Python: drawings that hold such records must stay current.
TEST_F(Reactive, RecordsHaveTheFormThatDrawingsHold) {
    const struct {
        Handles handles;
        std::string_view params, text;
    } records[] = {
        {{"2A", "2B", "3C"}, "null", "73ab821dcc1c88b3|2A;2B;3C"},
        {{"FF"}, R"({"jedn":"m2"})", "e81f7984cd4d633f|FF|eyJqZWRuIjoibTIifQ=="},
        {{"FF"}, "{}", "e81f7984cd4d633f|FF"},
        {{},
         R"({"ż":"Ł\u007f/","a":[1,1.0,1e+16,1e-05,true,null],"A":"|;"})",
         "d41d8cd98f00b204||"
         "eyJBIjoifDsiLCJhIjpbMSwxLjAsMWUrMTYsMWUtMDUsdHJ1ZSxudWxsXSwiXHUwMTdjIjoiXHUwMTQxXHUwMDdmLyJ9"},
    };
    test::setHostPresent(false);
    for (const auto& [handles, params, text] : records)
        EXPECT_EQ(payload_str(sygnatura_zrodel(handles), handles, support::readJson(params)), text);
    test::setHostPresent(true);

    const auto source = handle_z_oid(draw(GcDbLine::make({10, 4, 1}, {12.25, -2.5, 7}))).value();
    EXPECT_EQ(odcisk_obiektu(source), "10.000,-2.500,12.250,4.000");
    EXPECT_EQ(odcisk_obiektu(handle_z_oid(draw(GcDbText::make({}, ""))).value()), "BRAK-EXT");
    EXPECT_EQ(odcisk_obiektu("no handle"), "BRAK");
}

TEST_F(Reactive, DescriptionKnowsWhetherItsSourcesAreAsRecorded) {
    const auto table = handle_z_oid(drawText()).value();
    Handles sources{table};         // itself as well, as points that were imported
    for (int i = 0; i < 3000; ++i)  // their handles are many times longer than a text of the file may be
        sources.push_back(handle_z_oid(draw(GcDbPoint::make({1000.5 + i, 7, 0}))).value());
    const Json params = Json::Object{{"jedn", "m²"}, {"sep", "|;"}};
    auto named = sources;
    named.emplace_back();  // of something that is in no drawing yet
    ASSERT_TRUE(zapisz_reakt(idOf(table), "POLA", named, params).ok);
    const auto expect = [&](State state) {
        const auto open = gcdbOpenObject(idOf(table), GcDb::kForWrite);
        for (const auto& answer : {stan_aktualnosci(idOf(table)), stan_z_otwartej(*open.value)}) {
            EXPECT_EQ(answer.stan, state);
            EXPECT_EQ(answer.typ, "POLA");
            EXPECT_EQ(answer.sourceCount, sources.size());
        }
    };
    saveDrawing(file);
    openDrawing(file);
    expect(State::AKTUALNE);

    // One point is moved, by another program.
    support::replaceFile(file, support::replaceAll(support::readFile(file), "\n1000.5\n", "\n1000.25\n"));
    openDrawing(file);
    expect(State::NIEAKTUALNE);

    const support::Restored restored(RECOMPUTE());
    const auto recompute = [&] { return recompute_i_rebaseline(idOf(table)); };
    EXPECT_EQ(recompute(), Recomputed::BRAK_FN);
    zarejestruj_recompute("POLA", [](auto...) -> bool { throw support::ValueError("no room"); });
    EXPECT_EQ(recompute(), Recomputed::BLAD);
    expect(State::NIEAKTUALNE);
    zarejestruj_recompute("POLA", [&](GcDbObjectId oid, const Handles& handles, const Json& given) {
        return oid == idOf(table) && handles == sources && writeJson(given) == writeJson(params);
    });
    EXPECT_EQ(recompute(), Recomputed::PRZELICZONO);
    expect(State::AKTUALNE);
    EXPECT_EQ(czytaj_reakt(idOf(table))->handles, sources);
    EXPECT_EQ(writeJson(czytaj_params(idOf(table))), writeJson(params));

    zapisz_obiekt(idOf(sources.back()), [](GcDbObject& point) { point.erase(); });
    expect(State::NIEAKTUALNE);
}

constexpr auto kWhereTheTextIs = R"(
import sys, ezdxf
drawing = ezdxf.readfile(sys.argv[1])
table = drawing.modelspace()[0]
data = [tag.value for tag in table.get_xdata("ORVEREAKT")]
longer = [tag.value for tag in table.get_extension_dict()["ORVEREAKT"].tags if tag.code == 1] if table.has_extension_dict else []
room = 16383 - len("ORVEREAKT") * 2 - 4 - sum(len(text) * 2 + 4 for text in data)
print(len("".join(data)), len("".join(longer)), max(map(len, data + longer)) <= 255, room > 0, drawing.audit().errors)
)";

// Other programs refuse more than 16 kB of extended data.
TEST_F(Reactive, LongRecordsLieWhereFilesHaveRoomForThem) {
    const auto table = handle_z_oid(drawText()).value();
    const auto expectText = [&](std::string_view expected) {
        saveDrawing(file);
        openDrawing(file);
        EXPECT_EQ(czytaj_sygnature(idOf(table))->sygnatura, expected);
    };
    const auto text = support::replaceAll(std::string(20000, '.'), ".", "12AB,");
    for (const auto& [size, place] : {std::pair(8000, "8006 0 True True []\n"),
                                      {8001, "6 8001 True True []\n"},
                                      {100000, "6 100000 True True []\n"}}) {
        ASSERT_TRUE(zapisz_sygnature(idOf(table), "ZLICZ", text.substr(0, size)));
        expectText(text.substr(0, size));
        EXPECT_EQ(support::pythonPrints(kWhereTheTextIs, file), place);
    }
    ASSERT_TRUE(zapisz_sygnature(idOf(table), "ZLICZ", "short"));
    expectText("short");

    zapisz_obiekt(idOf(table), [&](GcDbObject& object) {  // as older versions did
        object.setXData(std::vector<resbuf>{{kRegApp, std::string(APP)}, {kStr, "ZLICZ|" + text}});
    });
    expectText(text);
}

TEST_F(Reactive, SignatureThatFailsIsNeverCurrent) {
    const support::Restored restored(SYGNATURA());
    zarejestruj_sygnature("POLA", [](auto...) -> std::string { throw support::ValueError("no area"); });
    const auto table = drawText();
    EXPECT_TRUE(zapisz_reakt(table, "POLA", {"2A"}).ok);
    EXPECT_EQ(stan_aktualnosci(table).stan, State::NIEAKTUALNE);
}

TEST_F(Reactive, DescriptionOnALockedLayerIsWrittenAndTheLayerStaysLocked) {
    const auto table = drawText();
    lock("0");
    const auto write = [&](std::string_view text) {
        const bool written = zapisz_sygnature(table, "ZLICZ", text);
        EXPECT_TRUE(locked("0"));
        EXPECT_EQ(czytaj_sygnature(table)->sygnatura == text, written);
        return written;
    };
    EXPECT_TRUE(write("warstwa;A|B"));
    EXPECT_THROW(zapisz_obiekt(table, [](auto&) { throw support::ValueError("no"); }), support::ValueError);
    EXPECT_TRUE(locked("0"));

    int told = 0;
    const support::Restored restored(dodaj_tabele());
    dodaj_tabele() = [&](auto...) { ++told; };
    test::fail("setXData", {.nth = 1});
    EXPECT_FALSE(write("refused"));
    EXPECT_TRUE(logged("nie udalo sie zapisac powiazania"));
    test::fail("setXData", {.nth = 1, .throws = true});
    EXPECT_FALSE(zapisz_reakt(table, "POLA", {}).ok);
    EXPECT_EQ(told, 0);
    EXPECT_TRUE(zapisz_reakt(table, "POLA", {}).ok);
    EXPECT_EQ(told, 1);

    test::fail("getAt", {.nth = 2});  // when the layer is to be locked again
    EXPECT_TRUE(zapisz_sygnature(table, "ZLICZ", "1"));
    EXPECT_TRUE(logged("nie zmienilem blokady warstwy 0: eFailed"));
}

}  // namespace
}  // namespace orve_reactive_core
