#include <algorithm>

#include "host/geometry.h"
#include "orve_pipe_core.h"

namespace orve_pipe_core {
namespace {

double extent(const Points& curve) {
    const auto along = [&](double host::GcGePoint2d::*axis) {
        const auto [low, high] = std::ranges::minmax(curve, {}, axis);
        return high.*axis - low.*axis;
    };
    return std::max(along(&host::GcGePoint2d::x), along(&host::GcGePoint2d::y));
}

// Drawings are in metres or in millimetres, so the tolerance follows their size.
double tolerance(const std::vector<Points>& curves) {
    double span = 0;
    for (const auto& curve : curves) span = std::max(span, extent(curve));
    return std::max(span * 1e-6, 1e-9);
}

struct Joint {
    std::size_t curve;
    bool atEnd, byLast;  // the end of the route that is met, and the end of the curve that meets it
    double gap;
};

// Of several as near as each other, the first.
Joint nearestJoint(const Points& route, const std::vector<Points>& curves) {
    std::vector<Joint> joints;
    joints.reserve(curves.size() * 4);
    for (std::size_t i = 0; i < curves.size(); ++i)
        for (const bool atEnd : {true, false})
            for (const bool byLast : {false, true})
                joints.push_back(
                    {i, atEnd, byLast,
                     distance(atEnd ? route.back() : route.front(), byLast ? curves[i].back() : curves[i].front())});
    return *std::ranges::min_element(joints, {}, &Joint::gap);
}

// The route keeps its own end point; that of the curve is dropped.
void attach(Points& route, Points curve, const Joint& joint) {
    if (joint.atEnd == joint.byLast) std::ranges::reverse(curve);
    if (joint.atEnd)
        route.insert(route.end(), curve.begin() + 1, curve.end());
    else
        route.insert(route.begin(), curve.begin(), curve.end() - 1);
}

}  // namespace

Joined sklej_trase(const std::vector<Points>& krzywe, std::optional<double> tol) {
    std::vector<Points> left;
    std::ranges::copy_if(krzywe, std::back_inserter(left), [](auto& curve) { return curve.size() >= 2; });
    if (left.empty()) return {};
    const double widest = tol ? *tol : tolerance(left);

    Joined joined{std::move(left.front()), 1};
    left.erase(left.begin());
    while (!left.empty()) {
        const auto joint = nearestJoint(joined.trasa, left);
        if (joint.gap > widest) break;
        const auto chosen = left.begin() + static_cast<std::ptrdiff_t>(joint.curve);
        attach(joined.trasa, std::move(*chosen), joint);
        left.erase(chosen);
        ++joined.count;
    }
    return joined;
}

}  // namespace orve_pipe_core
