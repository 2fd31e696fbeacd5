#include "support/selftest.h"

#include <algorithm>
#include <cmath>

#include "orve_acoustics_core.h"
#include "support/format.h"

namespace orve_acoustics_core {
namespace {

using support::Value;

constexpr Bands everywhere(double value) { return {value, value, value, value, value, value}; }

std::string list(const auto& bands) {
    Value::List values;
    for (const std::optional<double> band : bands) values.items.push_back(band ? Value(*band) : Value());
    return shown(values);
}

// Worked out by hand, with round numbers in place of real materials.
support::SelfTest selftest() {
    support::SelfTest test{.mark = " FAIL ", .passMark = "  OK  "};
    const auto near = [&](const auto& bands, double expected, double most, std::string_view what) {
        const auto isNear = [&](std::optional<double> band) { return band && std::abs(*band - expected) < most; };
        test.check(std::ranges::all_of(bands, isNear), what, list(bands));
    };
    const Surface pow1[] = {{100, everywhere(0.1)}};
    const Surface pow2[] = {{50, everywhere(0.2)}, {50, everywhere(0)}};
    const Surface damped[] = {{100, everywhere(0.5)}};
    const auto A = chlonnosc_pasma(pow1);
    near(A, 10, 1e-9, "chlonnosc A=10 per pasmo (100·0,1)");
    near(rt60_sabine(100, A), 1.61, 0.001, "Sabine RT=1,61 s (0,161·100/10)");
    const auto [asr, St] = alfa_srednie(pow1);
    test.check(std::abs(asr[0] - 0.1) < 1e-9 && std::abs(St - 100) < 1e-9, "alfa_sred=0,1  S_total=100",
               shown(Value::Tuple{{asr[0], St}}));
    near(rt60_eyring(100, St, asr), 1.528, 0.01, "Eyring RT~1,528 s");
    near(chlonnosc_pasma(pow2), 10, 1e-9, "chlonnosc z 2 powierzchni = 10");
    test.check(rt60(100, pow1).metoda == Method::sabine, "auto -> sabine dla α=0,1", "'eyring'");
    test.check(rt60(100, damped).metoda == Method::eyring, "auto -> eyring dla α=0,5", "'sabine'");
    near(rt60_sabine(100, everywhere(10), everywhere(10)), 0.805, 0.001, "chlonnosc dodatkowa skraca RT (A 10->20)");
    return test;
}

}  // namespace
}  // namespace orve_acoustics_core

extern "C" int orve_acoustics_core_selftest() { return orve_acoustics_core::selftest().printLog(); }
