// Writes and reads workbooks of growing size, and the largest with openpyxl, too. Each step is a process of its own, so
// that none profits from memory that another has already taken. Prints the processor time and the memory of the fastest
// of three runs, since other work on the machine only ever adds to them.

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <ctime>
#include <functional>
#include <iostream>
#include <string>

#include "orve_xlsx_core.h"
#include "support/error.h"
#include "support/file.h"
#include "support/format.h"
#include "support/number.h"

namespace {

constexpr int kRows = 100'000;

constexpr const char* kOpenpyxl = R"(
import sys, time, openpyxl
step, file, count = sys.argv[1], sys.argv[2], int(sys.argv[3])
if step == "write":
    rows = [["P%d" % i, 5972481.37 + i / 100, 7500000.12 + i, i % 7, "opis %d" % (i % 100)] for i in range(count)]
start = time.process_time()
if step == "write":
    book = openpyxl.Workbook()
    for row in rows: book.active.append(row)
    book.save(file)
else:
    rows = [[cell.value for cell in row] for row in openpyxl.load_workbook(file).active]
print(time.process_time() - start)
)";

double processorTime() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

double write(const std::filesystem::path& file, int count) {
    std::vector<orve_xlsx_core::Row> rows;
    rows.reserve(count);
    for (int i = 0; i < count; ++i)
        rows.push_back({support::fill("P%d", i), 5972481.37 + i / 100.0, 7500000.12 + i, i % 7,
                        support::fill("opis %d", i % 100)});
    const double start = processorTime();
    orve_xlsx_core::zapisz(file, rows);
    return processorTime() - start;
}

double read(const std::filesystem::path& file) {
    const double start = processorTime();
    const auto rows = orve_xlsx_core::czytaj(file);
    return processorTime() - start;
}

struct Cost {
    double seconds = 0;
    long megabytes = 0;
};

// Runs the step in a process of its own; it prints the seconds that it took.
Cost once(const std::function<void()>& step) {
    std::array<int, 2> ends = {};
    if (pipe(ends.data()) != 0) throw support::OSError("pipe");
    const auto child = fork();
    if (child == 0) {
        dup2(ends[1], STDOUT_FILENO);
        step();
        std::cout.flush();
        _exit(0);
    }
    close(ends[1]);
    std::array<char, 64> printed = {};
    const auto size = ::read(ends[0], printed.data(), printed.size());
    close(ends[0]);
    rusage used = {};
    wait4(child, nullptr, 0, &used);
    return {support::readReal({printed.data(), static_cast<std::size_t>(std::max(size, ssize_t{0}))}).value(),
            used.ru_maxrss / 1024};
}

double measured(std::string_view name, int count, const std::function<void()>& step) {
    const auto [seconds, megabytes] = std::ranges::min({once(step), once(step), once(step)}, {}, &Cost::seconds);
    std::cout << support::fill("%-16s %7d rows %7.3f s %5d MB\n", name, count, seconds, megabytes) << std::flush;
    return seconds;
}

}  // namespace

int main() {
    const support::TemporaryFolder folder;
    const auto file = folder.path() / "a.xlsx";
    double ours[2] = {}, theirs[2] = {};
    for (int count : {kRows / 4, kRows / 2, kRows}) {
        ours[0] = measured("Orve writes", count, [&] { std::cout << write(file, count); });
        ours[1] = measured("Orve reads", count, [&] { std::cout << read(file); });
    }
    const auto openpyxl = [&](const char* step) {
        execl("/usr/bin/python3", "python3", "-c", kOpenpyxl, step, file.c_str(), std::to_string(kRows).c_str(),
              nullptr);
    };
    theirs[0] = measured("openpyxl writes", kRows, [&] { openpyxl("write"); });
    theirs[1] = measured("openpyxl reads", kRows, [&] { openpyxl("read"); });
    std::cout << support::fill("Orve writes %.0f times and reads %.0f times as fast\n", theirs[0] / ours[0],
                               theirs[1] / ours[1]);
}
