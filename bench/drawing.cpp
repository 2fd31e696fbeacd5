// drawing IN.dxf OUT.dxf: seconds to open and to save; see drawing.py
#include <algorithm>
#include <chrono>
#include <iostream>

#include "host/file.h"

namespace {

double seconds(auto&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main(int, char** arguments) {
    double open = 1e9, save = 1e9;
    for (int run = 0; run < 3; ++run) {  // the first one waits for memory more than for the program
        open = std::min(open, seconds([&] { host::openDrawing(arguments[1]); }));
        save = std::min(save, seconds([&] { host::saveDrawing(arguments[2]); }));
    }
    std::cout << open << " " << save << "\n";
}
