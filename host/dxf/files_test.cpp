#include <gtest/gtest.h>

#include <fstream>
#include <random>

#include "host/classes/opening.h"
#include "host/database.h"
#include "host/dictionary.h"
#include "host/entities.h"
#include "host/file.h"
#include "host/testing.h"
#include "support/error.h"
#include "support/file.h"
#include "support/number.h"
#include "support/test_python.h"
#include "support/text.h"

namespace host {
namespace {

struct Files : testing::Test {
    Files() { test::reset(); }

    // What was repaired, in one line.
    std::string open(std::string_view text) {
        std::ofstream(file, std::ios::binary) << text;
        return support::join(openDrawing(file), "; ");
    }
    std::string save() {
        saveDrawing(file);
        return support::readFile(file);
    }

    support::TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "a.dxf";
};

// "0 LINE 8 0" as the lines of a file; "_" stands for an empty line.
std::string lines(std::string_view words) {
    std::string text;
    for (auto word : support::words(words)) text.append(word == "_" ? "" : word).append("\n");
    return text;
}
std::string entities(std::string_view words) {
    return lines("0 SECTION 2 ENTITIES") + lines(words) + lines("0 ENDSEC 0 EOF");
}

struct Show {
    std::string operator()(const std::string& value) const { return value.empty() ? "_" : value; }
    std::string operator()(double value) const { return support::general(value); }
    std::string operator()(std::int64_t value) const { return std::to_string(value); }
    std::string operator()(const GcGePoint2d& p) const { return (*this)(p.x) + "," + (*this)(p.y); }
    std::string operator()(const GcGePoint3d& p) const {
        return (*this)(p.x) + "," + (*this)(p.y) + "," + (*this)(p.z);
    }
};
std::string shown(const Object& object) {
    auto text = object.type;
    for (auto& group : object.groups)
        text += " " + std::to_string(group.restype) + " " + std::visit(Show(), group.value);
    for (auto& part : object.parts) text += " | " + shown(part);
    return text;
}
std::string shownEntities() {
    std::string text;
    for (auto handle : store().find(store().modelSpace())->members) text += shown(*store().find(handle)) + "\n";
    return text.substr(0, text.size() - 1);
}
const Object& firstEntity() { return *store().find(store().find(store().modelSpace())->members.at(0)); }

TEST_F(Files, keepEveryText) {
    const std::vector<std::string> texts{"",
                                         " blanks ",
                                         "^",
                                         "^J ^^",
                                         "two\nlines\r\tand more",
                                         std::string("\0\x1f\x7f", 3),
                                         "łąka²",
                                         "😀^",
                                         "\\U+0142 %%c",
                                         std::string(9999, 'x')};
    {
        auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
        for (auto& text : texts) ASSERT_TRUE(space->appendGcDbEntity(*GcDbText::make({}, text)));
        ASSERT_TRUE(space->appendGcDbEntity(*GcDbText::make({}, "a\xffz\xc5")));
    }
    EXPECT_EQ(open(save()), "");
    std::vector<std::string> back;
    for (auto handle : store().find(store().modelSpace())->members) back.push_back(textOf(*store().find(handle), 1));
    EXPECT_EQ(back.back(), "a\uFFFDz\uFFFD");
    back.pop_back();
    EXPECT_EQ(back, texts);
}

TEST_F(Files, readTextsOfOldVersions) {
    struct Case {
        std::string_view version, page, inFile, text;
    };
    for (auto& [version, page, inFile, text] :
         {Case{"AC1015", "ANSI_1250", "\xb3\xb9ka \\U+2205^J\\U+D83D\\U+DE00 \\U+00", "łąka ∅\n😀 \\U+00"},
          Case{"AC1015", "ANSI_1252", "\x80 \x81 \xfc", "€ \uFFFD ü"}, Case{"AC1009", "dos852", "\xa5", "ą"},
          Case{"AC1018", "ANSI_936", "\xd6\xd0", "中"}, Case{"AC1015", "unheard_of", "\xb3", "ł"},
          Case{"AC1009", "iso8859-2", "\xb1", "ą"}, Case{"AC1009", "8859_2", "\xb1", "ą"},
          Case{"AC1015", "ANSI_1252", "łąka", "łąka"}, Case{"AC1021", "ANSI_1250", "łąka \\U+2205", "łąka \\U+2205"},
          Case{"AC1021", "ANSI_1250", "\xb3", "\uFFFD"}}) {
        const auto header = "0 SECTION 2 HEADER 9 $ACADVER 1 " + std::string(version) + " 9 $DWGCODEPAGE 3 " +
                            std::string(page) + " 0 ENDSEC";
        const auto remarks = open(lines(header) + lines("0 SECTION 2 ENTITIES 0 TEXT 1") + std::string(inFile) + "\n" +
                                  lines("0 ENDSEC 0 EOF"));
        EXPECT_EQ(remarks.starts_with("This is an old kind of DXF"), version < "AC1021");
        EXPECT_EQ(textOf(firstEntity(), 1), text) << version << " " << page;
        EXPECT_NE(save().find("1\nAC1021\n"), std::string::npos);
    }
    // Handwritten files name no version.
    open("\uFEFF" + entities("0 TEXT 1 łąka"));
    EXPECT_EQ(textOf(firstEntity(), 1), "łąka");
    open(entities("0 TEXT 1 \xb3\xb9ka"));
    EXPECT_EQ(textOf(firstEntity(), 1), "łąka");
}

TEST_F(Files, writeNumbersSoThatTheyComeBack) {
    for (double number :
         {0.0, -0.0, 24.0, 0.1, 1e20, 1e-7, 5782341.123456789, 1.0 / 3, 5e-324, 1.7976931348623157e308}) {
        test::reset();
        auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
        ASSERT_TRUE(space->appendGcDbEntity(*GcDbPoint::make({number, 1, 2})));
        auto text = save();
        auto at = text.find("AcDbPoint\n10\n") + 13;
        EXPECT_NE(text.substr(at, text.find('\n', at) - at).find_first_of(".e"), std::string::npos);
        open(text);
        EXPECT_EQ(pointOf(firstEntity(), 10).x, number);
    }
}

// Random texts around the length where one group is full, of characters with one to four bytes.
struct RandomTexts {
    std::mt19937 random{7};
    int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
    std::string text(std::size_t most) {
        static const std::vector<std::string> characters{"a", "ł", "中", "😀", "^", "\n"};
        const std::size_t wanted = below(4) == 0 ? 0 : most - static_cast<std::size_t>(below(8));
        const bool mixed = below(2) == 0;
        std::string made, next = "a";
        while (made.size() + next.size() <= wanted) {
            made += next;
            next = mixed ? characters[static_cast<std::size_t>(below(6))] : "a";
        }
        return made;
    }
};

TEST_F(Files, keepExtendedDataOfAnyLength) {
    RandomTexts random;
    std::vector<std::vector<resbuf>> lists;
    {
        auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
        for (int i = 0; i < 500; ++i) {
            auto& list = lists.emplace_back(std::vector<resbuf>{{1001, "ORVE"}});
            for (int items = 1 + random.below(6); items > 0; --items)
                list.push_back(
                    random.below(8) == 0
                        ? resbuf{1040, 2.5}
                        : resbuf{1000, random.text(255UL * (1UL + static_cast<std::size_t>(random.below(3))))});
            auto point = GcDbPoint::make({});
            point->setXData(list);
            ASSERT_TRUE(space->appendGcDbEntity(*point));
        }
    }
    open(save());
    EXPECT_TRUE(store().named("APPID", "ORVE"));
    for (int i = 0; auto handle : store().find(store().modelSpace())->members)
        EXPECT_EQ((*gcdbOpenObject({store().number, handle}, GcDb::kForRead))->xData("ORVE"),
                  lists[static_cast<std::size_t>(i++)]);
}

TEST_F(Files, writeExtendedDataOfOthersAsTheyCame) {
    RandomTexts random;
    std::string data;
    for (int i = 0; i < 3000; ++i) {
        auto text = random.text(255);
        std::erase_if(text, [](char c) { return c == '^' || c == '\n'; });
        data += random.below(9) == 0 ? "1070\n5\n" : "1000\n" + text + "\n";
    }
    open(lines("0 SECTION 2 ENTITIES 0 POINT 10 0.0 20 0.0 1001 THEIRS") + data + lines("0 ENDSEC 0 EOF"));
    auto text = save();
    auto begin = text.find("1001\nTHEIRS\n") + 12;
    EXPECT_EQ(text.substr(begin, data.size()), data);
}

TEST_F(Files, bringOldAndHandwrittenEntitiesUpToDate) {
    struct Case {
        std::string_view file, drawing, remarks = "";
    };
    for (auto& [input, drawing, remarks] : {
             Case{"0 LINE 8 0 62 3 10 1 20 2 30 3 11 4 21 5",
                  "LINE 100 AcDbEntity 8 0 62 3 100 AcDbLine 10 1,2,3 11 4,5"},
             Case{"0 ARC 10 1 20 2 40 3 50 0 51 90 8 0",
                  "ARC 100 AcDbEntity 8 0 100 AcDbCircle 10 1,2 40 3 100 AcDbArc 50 0 51 90"},
             Case{"0 TEXT 100 AcDbEntity 8 0 1 a 73 2", "TEXT 100 AcDbEntity 8 0 100 AcDbText 1 a 100 AcDbText 73 2"},
             Case{"0 POLYLINE 8 0 66 1 70 1 40 2 41 2 10 0 20 0 30 7 0 VERTEX 8 0 10 1 20 2 42 0.5 0 VERTEX 10 3 20 4 "
                  "40 0 0 SEQEND",
                  "LWPOLYLINE 100 AcDbEntity 8 0 100 AcDbPolyline 90 2 70 1 38 7 10 1,2 40 2 41 2 42 0.5 10 3,4 40 0 "
                  "41 2"},
             Case{"0 POLYLINE 210 0 220 0 230 -1 0 VERTEX 10 1 20 2 30 7 0 VERTEX 10 3 20 4 30 7",  // a contour line
                  "LWPOLYLINE 100 AcDbEntity 8 0 100 AcDbPolyline 90 2 70 0 38 7 210 0,0,-1 10 1,2 10 3,4"},
             Case{"0 DIMENSION 70 0 13 1 23 2 0 DIMENSION 70 3 15 1 25 2",
                  "DIMENSION 100 AcDbEntity 8 0 100 AcDbDimension 70 0 100 AcDbAlignedDimension 13 1,2 100 "
                  "AcDbRotatedDimension\n"
                  "DIMENSION 100 AcDbEntity 8 0 100 AcDbDimension 70 3 100 AcDbDiametricDimension 15 1,2"},
             Case{"0 POLYLINE 0 VERTEX 10 1 20 2 30 7 0 VERTEX 10 3 20 4 30 8",
                  "POLYLINE 100 AcDbEntity 8 0 100 AcDb2dPolyline | VERTEX 100 AcDbEntity 8 0 100 AcDbVertex 100 "
                  "AcDb2dVertex 10 1,2,7 | VERTEX 100 AcDbEntity 8 0 100 AcDbVertex 100 AcDb2dVertex 10 3,4,8 | SEQEND "
                  "100 AcDbEntity 8 0"},
             Case{"0 POLYLINE 70 8 0 VERTEX 70 32 10 1 20 2 30 3",
                  "POLYLINE 100 AcDbEntity 8 0 100 AcDb3dPolyline 70 8 | VERTEX 100 AcDbEntity 8 0 100 AcDbVertex 100 "
                  "AcDb3dPolylineVertex 70 32 10 1,2,3 | SEQEND 100 AcDbEntity 8 0"},
             Case{"0 LWPOLYLINE 90 7 70 0 10 1 20 2",
                  "LWPOLYLINE 100 AcDbEntity 8 0 100 AcDbPolyline 90 1 70 0 10 1,2"},
             Case{"0 POINT 8 Ściany 10 1 20 2 0 POINT 8 ŚCIANY 6 Kreski 62 300 370 14",
                  "POINT 100 AcDbEntity 8 Ściany 100 AcDbPoint 10 1,2\nPOINT 100 AcDbEntity 8 Ściany 100 AcDbPoint",
                  "Missing layers were added: Ściany; Unknown linetypes became ByLayer: Kreski"},
             Case{"0 ACAD_TABLE 100 AcDbEntity 100 AcDbBlockReference 2 *T1 100 AcDbTable 2 text",
                  "ACAD_TABLE 100 AcDbEntity 8 0 100 AcDbBlockReference 2 *T1 100 AcDbTable 2 text",
                  "Missing blocks were added without content: *T1"},
             Case{"0 TEXT 1 a 7 Pismo", "TEXT 100 AcDbEntity 8 0 100 AcDbText 1 a 7 Standard 100 AcDbText",
                  "Unknown text styles became Standard: Pismo"},
             Case{"0 LEADER 100 AcDbEntity 100 AcDbLeader 3 Budowa 0 LEADER 100 AcDbEntity 100 AcDbLeader 3 STANDARD",
                  "LEADER 100 AcDbEntity 8 0 100 AcDbLeader 3 Standard\n"
                  "LEADER 100 AcDbEntity 8 0 100 AcDbLeader 3 Standard",
                  "Unknown dimension styles became Standard: Budowa"},
             Case{"0 INSERT 2 Okno 0 INSERT 0 ATTRIB 2 NR 1 5 0 VERTEX",
                  "INSERT 100 AcDbEntity 8 0 100 AcDbBlockReference 2 Okno",
                  "Missing blocks were added without content: Okno; References without a block were left out; "
                  "Attributes or vertices that belong to nothing were left out"},
             Case{"0 POINT 5 2A 0 POINT 5 2A",
                  "POINT 100 AcDbEntity 8 0 100 AcDbPoint\nPOINT 100 AcDbEntity 8 0 100 AcDbPoint",
                  "Objects with the handle of another one got a new handle"},
         }) {
        EXPECT_EQ(open(entities(input)), remarks);
        EXPECT_EQ(shownEntities(), drawing);
        EXPECT_EQ(open(save()), "");
        EXPECT_EQ(shownEntities(), drawing);
    }
    open(support::replaceAll(entities("0 POINT"), "POINT", " POINT "));
    EXPECT_EQ(firstEntity().type, "POINT");
    EXPECT_EQ(firstEntity().handle, 0x100) << "as in a new drawing";
}

// Faults of other programs, as they really write them. What LIST says must still hold after saving and opening again.
TEST_F(Files, ofOtherProgramsLoseNothing) {
    struct Case {
        std::string_view what, input, listed, remarks = "";
    };
    const auto list = [] { return test::run("LIST ALL\n").substr(1); };
    for (auto& [what, input, listed, remarks] : {
             Case{"a block in rows and columns",
                  "0 SECTION 2 BLOCKS 0 BLOCK 8 0 2 CHAIR 10 0 20 0 0 LINE 8 0 10 0 20 0 11 1 21 1 0 ENDBLK 0 ENDSEC "
                  "0 SECTION 2 ENTITIES 0 INSERT 5 100 100 AcDbEntity 8 0 100 AcDbMInsertBlock 2 CHAIR 10 0 20 0 70 4 "
                  "71 3 44 2 45 2 0 ENDSEC 0 EOF",
                  "#100 INSERT \"0\" (0,0) \"CHAIR\""},
             Case{"the layer behind the second marker",
                  "0 SECTION 2 ENTITIES 0 LINE 5 100 100 AcDbEntity 100 AcDbLine 8 Walls 62 3 6 CONTINUOUS 10 0 "
                  "20 0 11 5 21 5 0 ENDSEC 0 EOF",
                  "#100 LINE \"Walls\" (0,0) (5,5) color=3 linetype=Continuous", "Missing layers were added: Walls"},
             Case{"every x before every y", "0 SECTION 2 ENTITIES 0 LINE 8 0 10 1 11 9 20 2 21 8 0 ENDSEC 0 EOF",
                  "#100 LINE \"0\" (1,2) (9,8)"},
             Case{"no y at all", "0 SECTION 2 ENTITIES 0 POINT 8 0 10 1 0 ENDSEC 0 EOF", "#100 POINT \"0\" (1,0)",
                  "Points that lack a coordinate have 0 there"},
             Case{"the name of the program in front",
                  "999 dxfrw 0 SECTION 2 ENTITIES 0 POINT 8 0 10 1 20 2 0 ENDSEC 0 EOF", "#100 POINT \"0\" (1,2)"},
             Case{"a screen with two views",
                  "0 SECTION 2 TABLES 0 TABLE 2 VPORT 0 VPORT 2 *Active 0 VPORT 2 *Active 0 ENDTAB 0 ENDSEC "
                  "0 SECTION 2 ENTITIES 0 POINT 5 20 8 0 10 1 20 2 0 ENDSEC 0 EOF",
                  "#20 POINT \"0\" (1,2)"},
             Case{"a variable twice",
                  "0 SECTION 2 HEADER 9 $ACADVER 1 AC1021 9 $ACADVER 0 ENDSEC 0 SECTION 2 ENTITIES 0 POINT 8 0 10 1 "
                  "20 2 0 ENDSEC 0 EOF",
                  "#100 POINT \"0\" (1,2)"},
             Case{"a header that ends twice",
                  "0 SECTION 2 HEADER 9 $ACADVER 1 AC1021 0 ENDSEC 9 $ACADVER 70 1 0 ENDSEC 0 SECTION 2 ENTITIES "
                  "0 POINT 8 0 10 1 20 2 0 ENDSEC 0 EOF",
                  "#100 POINT \"0\" (1,2)"},
             Case{"a next handle that is out of reach",
                  "0 SECTION 2 HEADER 9 $HANDSEED 5 D9B071D01A0ACD22 0 ENDSEC 0 SECTION 2 ENTITIES 0 POINT 5 20 8 0 "
                  "10 1 20 2 0 ENDSEC 0 EOF",
                  "#20 POINT \"0\" (1,2)"},
             Case{"the end of a block among entities",
                  "0 SECTION 2 TABLES 0 TABLE 2 BLOCK_RECORD 0 BLOCK_RECORD 5 20 2 *Paper_Space0 0 ENDTAB 0 ENDSEC "
                  "0 SECTION 2 ENTITIES 0 POINT 5 100 8 0 10 1 20 2 0 ENDBLK 330 20 0 ENDSEC 0 EOF",
                  "#100 POINT \"0\" (1,2)", "Objects in a section for others were left out"},
         }) {
        EXPECT_EQ(open(lines(input)), remarks) << what;
        EXPECT_EQ(list(), listed) << what;
        EXPECT_EQ(open(save()), "") << what;
        EXPECT_EQ(list(), listed) << what;
    }

    // Layers stay off and frozen, whatever else is done to them, and attributes go with theirs. What nobody sees, such
    // as a block that was never inserted, keeps none in use.
    open(lines(
        "0 SECTION 2 HEADER 9 $CLAYER 8 Gone 0 ENDSEC 0 SECTION 2 TABLES 0 TABLE 2 LAYER 0 LAYER 2 Roof 70 1 62 -3 "
        "6 Missing 0 ENDTAB 0 ENDSEC 0 SECTION 2 BLOCKS 0 BLOCK 2 DOOR 0 POINT 8 Wood 0 ENDBLK 0 BLOCK 2 SHED "
        "0 POINT 8 Dust 0 ENDBLK 0 ENDSEC 0 SECTION 2 ENTITIES 0 INSERT 8 0 2 DOOR 0 ATTRIB 8 Roof 2 NR 1 5 0 SEQEND "
        "0 ENDSEC 0 EOF"));
    test::run("LAYER Rename Roof\nattic\nLAYER Rename attic\nAttic\nLAYER Color 5 Attic\nLAYER LOck Attic\n");
    EXPECT_EQ(open(save()), "");
    const auto layers = gcdbWorkingDatabase()->getLayerTable(GcDb::kForRead);
    layers.value->generateUsageData();
    std::string used;
    for (const auto& name : layers.value->names())
        if (layers.value->getAt(name, GcDb::kForRead)->isInUse()) used += name + " ";
    EXPECT_EQ(used, "Attic 0 Wood ");
    EXPECT_EQ(test::run("LAYER List\n"),
              "\n\"Attic\" color=5 off frozen locked\n\"0\" color=7 current\n\"Wood\" color=7\n\"Dust\" color=7");
}

// The same for what LIST does not show: these words are in the file, and still there after saving twice.
TEST_F(Files, ofOtherProgramsKeepWhatNobodySees) {
    for (std::string_view input : {
             // The style of a file of shapes has no name.
             "0 SECTION 2 TABLES 0 TABLE 2 STYLE 0 STYLE 5 20 2 _ 70 1 3 ltypeshp.shx 0 STYLE 5 21 2 _ 70 1 3 own.shx "
             "0 ENDTAB 0 ENDSEC 0 EOF",
             // What other applications keep with an object and with a vertex, and the shapes of solid bodies.
             "0 SECTION 2 ENTITIES 0 POINT 5 20 102 {THEIRS 1 anything 102 } 8 0 10 1 20 2 "
             "0 POLYLINE 8 0 0 VERTEX 8 0 10 1 20 2 1001 SURVEYOR 1000 boundary 0 SEQEND 0 ENDSEC "
             "0 SECTION 2 ACDSDATA 70 2 71 2 0 ACDSRECORD 90 1 2 AcDbDs::ID 0 ENDSEC 0 EOF",
             // A dictionary with the handle of a table.
             "0 SECTION 2 TABLES 0 TABLE 2 APPID 5 E 0 APPID 5 20 2 X 70 0 0 ENDTAB 0 ENDSEC 0 SECTION 2 OBJECTS "
             "0 DICTIONARY 5 C 330 0 100 AcDbDictionary 3 MINE 350 E 0 DICTIONARY 5 E 330 C 100 AcDbDictionary 3 DATA "
             "350 F 0 XRECORD 5 F 330 E 100 AcDbXrecord 1 important 0 ENDSEC 0 EOF",
             // Settings for printing that are written like an entity.
             "0 SECTION 2 OBJECTS 0 DICTIONARY 5 C 330 0 100 AcDbDictionary 3 PRINTING 350 E 0 LAYOUTPRINTCONFIG 5 E "
             "330 C 100 AcDbEntity 8 0 100 CAcLayoutPrintConfig 93 0 0 ENDSEC 0 EOF",
             // Random handles of 64 bits
             "0 SECTION 2 ENTITIES 0 POINT 5 D9B071D01A0ACD22 8 0 10 1 20 2 0 ENDSEC 0 SECTION 2 OBJECTS 0 DICTIONARY "
             "5 C 330 0 100 AcDbDictionary 3 ACAD_GROUP 350 D 0 DICTIONARY 5 D 330 C 100 AcDbDictionary 3 G 350 "
             "F9B071D01A0ACD22 0 GROUP 5 F9B071D01A0ACD22 330 D 100 AcDbGroup 300 _ 70 0 71 1 340 D9B071D01A0ACD22 "
             "0 ENDSEC 0 EOF",
         }) {
        open(lines(input));
        open(save());
        const auto saved = save();
        for (auto word : support::words(input))
            EXPECT_TRUE(word.size() < 7 || saved.find("\n" + std::string(word) + "\n") != saved.npos) << word;
    }
}

TEST_F(Files, giveEachNewObjectAHandleOfItsOwn) {
    for (std::string_view last : {"FF", "FFFFFFFFFFFFFFF", "D9B071D01A0ACD22"}) {
        open(entities("0 POINT 5 " + std::string(last) + " 8 0 10 1 20 2"));
        for (int i = 0; i < 3; ++i) {
            test::run("LINE 0,0 1,1\n\n");
            EXPECT_EQ(open(save()), "") << last;
        }
    }
}

TEST_F(Files, findTheSpaceOfALayout) {
    // Programs for clouds of points leave out the handles of the records that their layouts name.
    open(
        lines("0 SECTION 2 TABLES 0 TABLE 2 BLOCK_RECORD 5 1 0 BLOCK_RECORD 2 *Model_Space 340 22 0 BLOCK_RECORD 2 "
              "*Paper_Space 340 1E 0 ENDTAB 0 ENDSEC 0 SECTION 2 OBJECTS 0 DICTIONARY 5 C 330 0 100 AcDbDictionary "
              "3 ACAD_LAYOUT 350 1A 0 DICTIONARY 5 1A 330 C 100 AcDbDictionary 3 Sheet 350 1E 3 Model 350 22 "
              "3 Lost 350 26 0 LAYOUT 5 1E 330 1A 100 AcDbPlotSettings 1 _ 100 AcDbLayout 1 Sheet 70 1 71 1 330 1B "
              "0 LAYOUT 5 22 330 1A 100 AcDbPlotSettings 1 _ 100 AcDbLayout 1 Model 70 1 71 0 330 1F "
              "0 LAYOUT 5 26 330 1A 100 AcDbPlotSettings 1 _ 100 AcDbLayout 1 Lost 70 1 71 2 330 23 0 ENDSEC 0 EOF"));
    save();
    EXPECT_EQ(support::pythonPrints("import sys, ezdxf\n"
                                    "drawing = ezdxf.readfile(sys.argv[1])\n"
                                    "audit = drawing.audit()\n"
                                    "print(drawing.layout_names(), audit.errors, audit.fixes)",
                                    file),
              "['Sheet', 'Model'] [] []\n");
}

TEST_F(Files, keepTheirGroupsThoughTheDictionaryOfAllOthersNamesAnOwner) {
    open(
        lines("0 SECTION 2 OBJECTS 0 DICTIONARY 5 C 330 3 100 AcDbDictionary 3 ACAD_GROUP 350 D 0 DICTIONARY 5 D 330 C "
              "100 AcDbDictionary 0 ENDSEC 0 EOF"));
    EXPECT_EQ(store().dictionary("ACAD_GROUP")->handle, 0xD);
}

TEST_F(Files, refuseWhatTheyCannotRead) {
    auto nested = [](int deep) {
        std::string words = "0 SECTION 2 BLOCKS ";
        for (int i = 0; i < deep; ++i)
            words += "0 BLOCK 2 B" + std::to_string(i) + " 0 INSERT 2 B" + std::to_string(i + 1) + " 0 ENDBLK ";
        return lines(words + "0 ENDSEC 0 EOF");
    };
    struct Case {
        std::string file, reason;
    };
    newDrawing();
    for (auto& [input, reason] : {
             Case{"", "Line 1: the file is empty"},
             Case{"AC1032", "This is a DWG file; only DXF can be read"},
             Case{"Any Binary DXF\r\n\x1a", "This is a binary DXF file; only texts can be read"},
             Case{"some text", "Line 1: this is no DXF file"},
             Case{entities("0 LINE 10 1,5"), "Line 7: a number should stand here"},
             Case{entities("0 LINE 10 nan"), "Line 7: this number is not finite"},
             Case{entities("0 LINE 62 red"), "Line 7: a whole number should stand here"},
             Case{entities("0 LINE 1 two\n\nlines"), "Line 9: the code of a group should stand here"},
             Case{"0\nSECTION\n2", "Line 3: the file ends within a group"},
             Case{lines("0 SECTION 2 ENTITIES 0 LINE 8 0"), "Line 9: the file ends before ENDSEC"},
             Case{lines("0 SECTION 2 TABLES 0 TABLE 2 LAYER 0 ENDSEC 0 EOF"), "Line 9: ENDTAB is missing"},
         }) {
        const auto* before = &store();
        try {
            open(input);
            ADD_FAILURE() << reason;
        } catch (const support::ValueError& error) {
            EXPECT_EQ(error.what(), reason);
        }
        EXPECT_EQ(&store(), before);
    }
    EXPECT_THROW(open(nested(40)), support::ValueError);
    EXPECT_EQ(open(nested(30)), "Missing blocks were added without content: B30");
    EXPECT_EQ(
        open(lines("0 SECTION 2 BLOCKS 0 BLOCK 2 A 0 INSERT 2 B 0 ENDBLK 0 BLOCK 2 B 0 INSERT 2 A 0 POINT 0 ENDBLK "
                   "0 ENDSEC 0 EOF")),
        "References that showed a block within itself were left out: A");
    EXPECT_EQ(open(save()), "");
    EXPECT_EQ(open(lines("0 SECTION 2 ENTITIES 0 ENDSEC")), "The end of the file is missing; it may have been cut off");
    EXPECT_THROW(openDrawing(folder.path() / "missing.dxf"), support::OSError);
    EXPECT_THROW(saveDrawing(folder.path() / "missing" / "a.dxf"), support::OSError);
}

TEST_F(Files, ofSomebodyElseAreNotReplacedUnasked) {
    open(entities("0 POINT 8 0 10 1 20 2"));
    test::run("SAVE\nLINE 0,0 1,1\n\n");
    const auto theirs = entities("0 POINT 8 Theirs 10 1 20 2");
    std::ofstream(file) << theirs;
    EXPECT_NE(test::run("SAVE\n\n").find("Another program has changed"), std::string::npos);
    EXPECT_EQ(support::readFile(file), theirs);
    test::run("SAVE\nYes\nLINE 0,0 1,1\n\nSAVE\n");
    EXPECT_FALSE(unsavedChanges());
    EXPECT_EQ(support::readFile(file).find("Theirs"), std::string::npos);
    test::run("U\nU\n");
    EXPECT_TRUE(unsavedChanges()) << "the file has what was undone";
}

TEST_F(Files, behindALinkAreSavedWhereTheyLie) {
    const auto link = folder.path() / "link.dxf";
    std::filesystem::create_symlink(file, link);
    save();
    saveDrawing(link);
    EXPECT_TRUE(is_symlink(link));
    std::filesystem::remove(file);
    EXPECT_THROW(saveDrawing(link), support::OSError);
    EXPECT_TRUE(is_symlink(link));
}

TEST_F(Files, giveADrawingOrAReasonHoweverTheyAreDamaged) {
    open(
        entities("0 INSERT 2 A 66 1 0 ATTRIB 2 NR 1 5 0 SEQEND 0 POLYLINE 70 8 0 VERTEX 10 1 20 2 0 SEQEND "
                 "0 LWPOLYLINE 10 1 20 2 0 TEXT 1 a 1001 ORVE 1000 ^J 1010 1 1020 2"));
    const auto whole = save();
    auto survives = [&](const std::string& text) {
        try {
            open(text);
        } catch (const support::ValueError&) {
            return;
        }
        const auto saved = save();
        EXPECT_NO_THROW(open(saved)) << text;
    };
    for (std::size_t at = 0; at < whole.size(); at += 23) {
        survives(whole.substr(0, at));
        auto changed = whole;
        changed[at] = "\n09^\xff"[at % 5];
        survives(changed);
    }
    // Tables and records where none belong, names that would break a line, dictionaries that are none, an extent
    // without end.
    for (std::string_view words :
         {"0 SECTION 2 ENTITIES 0 LINE 10 1e308 20 0 11 -1e308 21 0 0 ENDSEC",
          "0 SECTION 2 OBJECTS 0 LAYER 2 A 0 TABLE 2 B 0 LINE 8 C 0 DICTIONARY 3 ACAD_GROUP 350 0 0 ENDSEC",
          "0 SECTION 2 ENTITIES 0 BLOCK_RECORD 2 *Model_Space 0 DICTIONARY 0 TABLE 2 LAYER 0 ENDSEC",
          "0 SECTION 2 TABLES 0 TABLE 2 A^JB 0 LAYER 2 C 0 ENDTAB 0 TABLE 2 LAYER 0 STYLE 2 D 0 ENDTAB 0 ENDSEC",
          "0 SECTION 2 HEADER 9 $ACADVER 1 ^J 9 $CLAYER 62 1 9 $HANDSEED 5 ^J 0 ENDSEC",
          "0 SECTION 2 OBJECTS 0 DICTIONARY 3 ACAD_GROUP 350 5 0 GROUP 5 5 0 ENDSEC",
          "0 SECTION 2 OBJECTS 0 DICTIONARY 3 ACAD_GROUP 3 ACAD_IMAGE_DICT 350 CD 0 ENDSEC"})
        survives(lines(words) + lines("0 EOF"));
}

TEST_F(Files, leaveOutWhatIsErasedOrEmpty) {
    {
        auto space = gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite);
        auto point = GcDbPoint::make({});
        ASSERT_TRUE(space->appendGcDbEntity(*point));
        EXPECT_EQ(point->createExtensionDictionary(), Gcad::eOk);
        auto groups = gcdbWorkingDatabase()->getGroupDictionary(GcDb::kForWrite);
        auto group = GcDbGroup::make("", true);
        ASSERT_TRUE(groups->setAt("GRUPA", *group));
        group->append(std::vector{point->objectId()});
        EXPECT_EQ(point->erase(), Gcad::eOk);
    }
    const auto seed = "$HANDSEED\n5\n" + handleText(store().nextHandle());
    const auto saved = save();
    newDrawing();
    EXPECT_EQ(support::replaceAll(saved, seed, "$HANDSEED\n5\n100"), save());
}

TEST_F(Files, neverGiveAHandleOutTwice) {
    const auto draw = [] {
        return (*gcdbWorkingDatabase()->getCurrentSpace(GcDb::kForWrite)->appendGcDbEntity(*GcDbPoint::make({})))
            .handle;
    };
    const auto erased = draw();
    EXPECT_EQ(gcdbOpenObject({store().number, erased}, GcDb::kForWrite)->erase(), Gcad::eOk);
    open(save());
    EXPECT_GT(draw(), erased);
}

}  // namespace
}  // namespace host
