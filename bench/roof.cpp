// Lays roofs over outlines of growing length, and has CGAL do the same: the lines must agree, and take less time.

#include <cmath>
#include <ctime>
#include <iostream>
#include <numbers>
#include <random>

#include "host/geometry.h"
#include "orve_roof_core.h"
#include "support/error.h"
#include "support/format.h"

using orve_roof_core::Outline;

double lengthByCgal(const Outline& outline);  // roof_cgal.cpp, since its headers need their own warnings

namespace {

std::mt19937 chance;
double between(double least, double most) { return std::uniform_real_distribution(least, most)(chance); }

// A row of houses, each as deep and as wide as it likes.
Outline street(int corners) {
    Outline outline{{0, 0}};
    double x = 0;
    for (int house = 1; house < corners / 2; ++house) {
        const double depth = between(6, 14);
        outline.push_back({x, -depth});
        x += between(5, 15);
        outline.push_back({x, -depth});
    }
    outline.push_back({x, 0});
    return outline;
}

Outline star(int corners) {
    Outline outline;
    for (int i = 0; i < corners; ++i) {
        const double angle = 2 * std::numbers::pi * i / corners, radius = between(20, 40);
        outline.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return outline;
}

double lengthByOrve(const Outline& outline) {
    const auto roof = orve_roof_core::straight_skeleton(outline);
    if (!roof.ok) throw support::RuntimeError("a roof is not whole");
    double sum = 0;
    for (const auto& [a, b] : roof.ridges) sum += distance(a, b);
    return sum;
}

struct Run {
    double length, milliseconds;
};
// Repeated until the clock can tell.
Run measured(double (*length)(const Outline&), const Outline& outline) {
    const auto start = std::clock();
    for (int runs = 1;; ++runs) {
        const double result = length(outline);
        const auto passed = std::clock() - start;
        if (passed > CLOCKS_PER_SEC / 10) return {result, 1e3 * static_cast<double>(passed) / CLOCKS_PER_SEC / runs};
    }
}

}  // namespace

int main() {
    std::cout << "outline  corners    Orve ms    CGAL ms\n";
    for (const auto& [name, made] : {std::pair{"street", &street}, {"star", &star}})
        for (const int corners : {10, 100, 1000}) {
            const Outline outline = made(corners);
            const auto orve = measured(lengthByOrve, outline), cgal = measured(lengthByCgal, outline);
            std::cout << support::fill("%-7s %8d %10.3f %10.3f\n", name, corners, orve.milliseconds, cgal.milliseconds);
            if (std::abs(orve.length - cgal.length) > 1e-6 * cgal.length)
                throw support::RuntimeError(
                    support::fill("%.6f m of lines, but %.6f by CGAL", orve.length, cgal.length));
        }
}
