// drawing IN.dxf OUT.dxf: seconds to open and to save; see drawing.py
#include <chrono>
#include <iostream>

#include "host/file.h"

int main(int, char** arguments) {
    const auto seconds = [](auto&& work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    std::cout << seconds([&] { host::openDrawing(arguments[1]); }) << " ";
    std::cout << seconds([&] { host::saveDrawing(arguments[2]); }) << "\n";
}
