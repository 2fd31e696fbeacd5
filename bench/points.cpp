// Imports lists of surveyed points of growing length. The time for each point should not grow with them.

#include <ctime>
#include <iostream>

#include "host/commands.h"
#include "host/file.h"
#include "support/error.h"
#include "support/file.h"
#include "support/format.h"

extern "C" void orve_xyz_impl_load();

namespace {

std::string list(int count) {
    std::string text;
    for (int i = 0; i < count; ++i) {
        const int row = i / 500, column = i % 500;
        text += support::fill("%d %.3f %.3f %.3f\n", i + 1, 5789456 + row * 1.37, 7501234 + column * 1.91, 102.5);
    }
    return text;
}

double import(const std::filesystem::path& file) {
    host::newDrawing();
    bool typed = false;
    std::string said;
    host::Terminal terminal{.readLine = [&](std::string_view) -> std::optional<std::string> {
                                if (typed) return {};
                                typed = true;
                                return "ORVE_XYZ " + file.string();
                            },
                            .write = [&](std::string_view text) { said += text; }};
    const auto start = std::clock();
    host::commandLoop(terminal);
    const auto seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    if (said.find("PL-2000 str.7") == said.npos) throw support::RuntimeError(said);
    return seconds;
}

}  // namespace

int main() {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "points.txt";
    orve_xyz_impl_load();
    for (const int count : {50'000, 100'000, 200'000}) {
        support::replaceFile(file, list(count));
        const double seconds = import(file);
        std::cout << support::fill("%7d points %6.2f s %5.1f us each\n", count, seconds, seconds / count * 1e6);
    }
}
