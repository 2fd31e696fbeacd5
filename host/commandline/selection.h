#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/drawing/groups.h"

// How entities are chosen, by what is typed.
namespace host {

GcDbExtents view();                      // of the current space, as ZOOM left it
std::optional<GcDbExtents> askWindow();  // by two corners
std::vector<gds_name> living(std::span<const gds_name>);
std::vector<gds_name> namesOf(const std::vector<Object*>&);

// What is nearest to a point, as far as the rounding of its numbers may lead; of several in one place the topmost.
std::optional<gds_name> pick(GcGePoint3d, std::string_view typed);
std::optional<gds_name> lastDrawn();                       // of the current space
std::optional<gds_name> byHandle(std::string_view typed);  // "#2A": a living entity
// Asks for objects until Enter. `lineIsEnough`: what follows on the line of the command is the whole selection.
Answer<std::vector<gds_name>> selectObjects(bool lineIsEnough);

std::vector<std::pair<std::string, std::size_t>> groups();  // that hold something: names, and how many objects
std::vector<gds_name> groupNamed(std::string_view name);
std::string noGroup(std::string_view name);  // the sentence that says so, and which there are

}  // namespace host
