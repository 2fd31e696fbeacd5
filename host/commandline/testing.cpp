#include "host/testing.h"

#include "host/classes/opening.h"
#include "host/classes/switches.h"
#include "host/commandline/selection.h"
#include "host/commandline/session.h"
#include "host/drawing/order.h"
#include "host/file.h"
#include "support/text.h"

namespace host {

namespace test {

void reset() {
    switches() = {.run = switches().run + 1};
    newDrawing();
    session() = {};
}

void setHostPresent(bool present) { switches().present = present; }
void setBuild(std::optional<int> number) {
    ++switches().run;
    switches().build = number;
}
void treatAsOpened(bool on) { switches().treatAsOpened = on; }
void lockDrawing(bool on) { switches().locked = on; }
void fail(std::string_view call, Fault ordered) { switches().faults.insert_or_assign(std::string(call), ordered); }

std::string run(std::string_view typed) {
    auto lines = support::lines(typed);
    auto next = lines.begin();
    std::string printed;
    Terminal terminal{.readLine = [&](std::string_view prompt) -> std::optional<std::string> {
                          if (prompt != kCommandPrompt) printed += prompt;
                          if (next == lines.end()) return {};
                          return std::string(*next++);
                      },
                      .write = [&](std::string_view text) { printed += text; }};
    int before = openObjects();
    commandLoop(terminal);
    if (openObjects() > before) throw HostError("a command left objects open: " + printed);
    return printed;
}

int openObjects() { return store().opened; }
std::vector<gds_name> highlighted() {
    auto& lit = store().highlighted;
    return living(std::vector(lit.begin(), lit.end()));
}
std::vector<gds_name> pickFirst() { return living(store().picked); }
GcDbExtents view() { return host::view(); }

std::vector<GcDbObjectId> drawOrder(GcDbObjectId space) {
    auto& record = *store().find(space.handle);
    auto entities = store().living(record.members);
    sortByDrawing(store(), record, entities);
    std::vector<GcDbObjectId> ids;
    for (auto* entity : entities) ids.push_back(idOf(*entity));
    return ids;
}

Open<GcDbObject> dummy(std::string_view className, bool degraded) {
    Object object{.type = "DUMMY"};
    bool entity = className == "GcDbTable" || (className.find("Table") == className.npos && className != "GcDbObject" &&
                                               className != "GcDbDictionary" && className != "GcDbGroup");
    if (entity) object.groups.push_back({100, "AcDbEntity"});
    if (className == "GcDbSolid") object.type = "SOLID";
    if (className != "GcDbEntity" && className != "GcDbObject")
        object.groups.push_back({100, "Ac" + std::string(className.substr(2))});
    auto made = makeNew<GcDbObject>(std::move(object));
    return Open<GcDbObject>(GcDbObject(made.take().opening(), degraded));
}

}  // namespace test
}  // namespace host
