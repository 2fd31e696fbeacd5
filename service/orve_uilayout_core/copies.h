#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

namespace orve_uilayout_core {

// The copies of one kind: those whose names begin and end so, the ending in any letter case. The last name comes first.
std::vector<std::filesystem::path> copiesIn(const std::filesystem::path& folder, std::string_view beginning,
                                            std::string_view ending);
void przytnij_ring(const std::vector<std::filesystem::path>& ring);  // deletes all but the first few, if it can

}  // namespace orve_uilayout_core
