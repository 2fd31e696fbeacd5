#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/entities.h"
#include "host/values.h"

// What tests can switch and read. Only they, self-tests and measurements include this, and the program for its options.
namespace host::test {

void reset();  // a new run of the program: a new drawing, host present, the usual build, no faults
void setHostPresent(bool);
void setBuild(std::optional<int>);  // a new run with this number in VERNUM; none: VERNUM cannot be read
void treatAsOpened(bool);           // hand out every object as if it came from a file
void lockDrawing(bool);             // tables, spaces and dictionaries refuse to open for write

struct Fault {
    int nth = 0;          // the nth call from now; 0: every one
    bool throws = false;  // instead of a refusal
};
void fail(std::string_view call, Fault = {});

std::string run(std::string_view typed);  // types it, then the end of the input; gives what commands printed and asked

int openObjects();  // after every command: none
std::vector<GcDbObjectId> drawOrder(GcDbObjectId space);
std::vector<gds_name> highlighted();
std::vector<gds_name> pickFirst();
GcDbExtents view();

// A new object of that class in no drawing, degraded or not.
Open<GcDbObject> dummy(std::string_view className, bool degraded);

}  // namespace host::test
