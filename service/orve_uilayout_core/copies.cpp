#include "copies.h"

#include <unistd.h>

#include <algorithm>
#include <functional>
#include <ranges>

#include "orve_uilayout_core.h"
#include "support/text.h"

namespace orve_uilayout_core {

namespace fs = std::filesystem;

std::vector<fs::path> copiesIn(const fs::path& folder, std::string_view beginning, std::string_view ending) {
    std::vector<fs::path> found;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const auto name = entry.path().filename().string();
        if (name.starts_with(beginning) && support::lower(name).ends_with(ending)) found.push_back(entry.path());
    }
    std::ranges::sort(found, std::greater());
    return found;
}

void przytnij_ring(const std::vector<fs::path>& ring) {
    for (const auto& old : ring | std::views::drop(RING_MAX)) ::unlink(old.c_str());  // leaves folders alone
}

}  // namespace orve_uilayout_core
