#include "citygml.h"

#include <gtest/gtest.h>

#include "support/error.h"
#include "support/format.h"

extern "C" int orve_buildings3d_core_selftest();

namespace orve_buildings3d_core {
namespace {

TEST(Buildings, PassTheirBuiltInTest) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(orve_buildings3d_core_selftest(), 0);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with("\n\n16/16 OK\n"));
}

std::string model(std::string_view building) {
    return "<m xmlns:b='b'><b:Building>" + std::string(building) + "</b:Building></m>";
}
std::string face(std::string_view points, std::string_view dimension = "") {
    return support::fill("<Polygon><exterior><posList srsDimension='%s'>%s</posList></exterior></Polygon>", dimension,
                         points);
}
std::string lod0(std::string_view faces) { return support::fill("<lod0FootPrint>%s</lod0FootPrint>", faces); }
std::string height(std::string_view text) { return support::fill("<measuredHeight>%s</measuredHeight>", text); }

std::string shown(const std::vector<Obstacle>& buildings) {
    std::string text;
    for (const auto& [outline, high] : buildings) {
        text += support::fill("%s:", high);
        for (const auto& [x, y] : outline) text += support::fill(" %g,%g", x, y);
    }
    return text;
}

const std::string kFoot = face("0 0 5 4 0 5 4 4 5 0 4 5 0 0 5"), kTop = face("0 0 9 4 0 9 4 4 9 0 4 9 0 0 9");
const std::string kWall = face("0 0 5 9 0 5 9 0 9 0 0 9 0 0 5");

TEST(Buildings, HaveAnOutlineAndAHeight) {
    const struct {
        std::string_view what;
        std::string building, expected;
    } rows[] = {
        {"the foot, and what the faces span", kTop + kWall + kFoot, "4.0: 0,0 4,0 4,4 0,4"},
        {"a part on higher ground does not count", kFoot + face("0 0 7 9 0 7 9 9 7 0 9 7"), "2.0: 0,0 4,0 4,4 0,4"},
        {"the first of two equal feet", kFoot + face("7 7 5 11 7 5 11 11 5 7 11 5") + kTop, "4.0: 0,0 4,0 4,4 0,4"},
        {"measured", height(" 12.345 ") + kFoot, "12.35: 0,0 4,0 4,4 0,4"},
        {"only the first measured height counts", height("") + height("?") + height("7") + kFoot + kTop,
         "4.0: 0,0 4,0 4,4 0,4"},
        {"not measured above zero", height("-4") + kFoot + kTop, "4.0: 0,0 4,0 4,4 0,4"},
        {"flat", kFoot, ""},
        {"no face", height("5"), ""},
        {"a footprint goes before the foot", lod0(face("1 1 3 1 3 3 1 3 1 1")) + kFoot + kTop, "4.0: 1,1 3,1 3,3 1,3"},
        {"a footprint of a line", lod0(face("1 1 3 1 1 1")) + kFoot + kTop, ""},
        {"a footprint with five corners and heights",
         lod0(face("700000 500000 100 700010 500000 100 700010 500010 100 700005 500015 100 700000 500010 100 700000 "
                   "500000 100")) +
             height("3"),
         "3.0: 700000,500000 700010,500000 700010,500010 700005,500015 700000,500010"},
        {"a footprint of six points without heights is not as high as its coordinates",
         lod0(face("0 0 90 0 90 50 50 90 0 90 0 0")) + kFoot + kTop, "4.0: 0,0 90,0 90,50 50,90 0,90"},
        {"a list that says how it is to be read", face("0 0 1 1 4 0 2 2 4 4 3 3", "4") + height("3"),
         "3.0: 0,0 4,0 4,4"},
        {"a list that says nonsense", face("0 0 5 4 0 5 4 4 5 0 4 5", "1") + height("3"), "3.0: 0,0 4,0 4,4 0,4"},
        {"a number left over", face("0 0 5 4 0 5 4 4 5 0 4 5 7") + height("3"), "3.0: 0,0 4,0 4,4 0,4"},
        {"single positions",
         "<Polygon><pos>0 0</pos><pos>4 0</pos><pos>4 4</pos><pos>2 5</pos><pos>0 4</pos><pos>0 0</pos></Polygon>" +
             height("3"),
         "3.0: 0,0 4,0 4,4 2,5 0,4"},
    };
    for (const auto& [what, building, expected] : rows)
        EXPECT_EQ(shown(parsuj_citygml_lod1(model(building))), expected) << what;
}

TEST(Models, AreReadWhateverTheirEncodingAndHoweverTheyAreCut) {
    const std::string begin = "\xef\xbb\xbf<?xml version='1.0' encoding='windows-1250'?><?xml-stylesheet href='a'?>";
    const std::string name = "<name>\xa3\xf3\x64\x9f</name>";  // "Łódź" in that encoding
    const std::string text = begin + model(name + kFoot + kTop);
    for (std::size_t cut = 3; cut < text.size(); cut += 7) {
        CityGml reader;
        reader.feed(std::string_view(text).substr(0, cut));
        reader.feed(std::string_view(text).substr(cut));
        EXPECT_EQ(shown(reader.finish()), "4.0: 0,0 4,0 4,4 0,4");
    }
    const auto whole = model(kFoot + kTop);
    EXPECT_THROW(parsuj_citygml_lod1(whole.substr(0, whole.size() - 1)), support::ValueError);
    EXPECT_THROW(parsuj_citygml_lod1("<!DOCTYPE m [<!ENTITY a 'b'>]>" + whole), support::ValueError);
}

}  // namespace
}  // namespace orve_buildings3d_core
