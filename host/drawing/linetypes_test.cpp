#include <gtest/gtest.h>

#include "host/database.h"
#include "host/drawing/groups.h"
#include "host/testing.h"
#include "support/number.h"

namespace host {
namespace {

TEST(Linetypes, areLoadedInAllTheirForms) {
    test::reset();
    auto& drawing = *gcdbWorkingDatabase();
    for (auto& [wanted, name, length, dashes] :
         {std::tuple("CENTER", "CENTER", 48.0, " 30 -6 6 -6"), std::tuple("center2", "CENTER2", 24.0, " 15 -3 3 -3"),
          std::tuple("HiddenX2", "HIDDENX2", 18.0, " 12 -6"), std::tuple("DOT", "DOT", 6.0, " 0 -6"),
          std::tuple("ACAD_ISO15W100", "ACAD_ISO15W100", 39.0, " 12 -3 12 -3 0 -3 0 -3 0 -3")}) {
        EXPECT_EQ(drawing.loadLineTypeFile(wanted, "gcadiso.lin"), Gcad::eOk) << wanted;
        auto table = drawing.getLinetypeTable(GcDb::kForRead);
        EXPECT_EQ(table->names().back(), name);
        EXPECT_EQ(table->getAt(name, GcDb::kForRead)->patternLength(), length) << name;
        std::string found;
        for (auto& group : table->getAt(name, GcDb::kForRead)->read().groups)
            if (group.restype == 49) found += " " + support::general(group.rreal());
        EXPECT_EQ(found, dashes) << name;
    }
    EXPECT_EQ(drawing.loadLineTypeFile("CENTER", "gcadiso.lin"), Gcad::eTaken);
    EXPECT_EQ(drawing.loadLineTypeFile("CENTER3", "gcadiso.lin"), Gcad::eNotFound);
    EXPECT_EQ(drawing.loadLineTypeFile("DASHED", "other.lin"), Gcad::eNotFound);
}

}  // namespace
}  // namespace host
