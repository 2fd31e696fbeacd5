#pragma once

#include <memory>

#include "orve_buildings3d_core.h"

namespace orve_buildings3d_core {

// Reads a CityGML document that comes piece by piece, and holds no more of it than one building.
class CityGml {
public:
    CityGml();
    ~CityGml();
    void feed(std::string_view piece);
    std::vector<Obstacle> finish();  // behind the last piece; only then is the document known to be whole

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace orve_buildings3d_core
