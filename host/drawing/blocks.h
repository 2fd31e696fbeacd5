#pragma once

#include "host/drawing/store.h"

// What block definitions hold.
namespace host {

GcGePoint3d originOf(const Object& block);  // which references put on their own point

// Whether a space or definition would, with a reference to that block, show itself.
bool wouldContainItself(Store&, std::uint64_t space, const Object& block);

// Whether two definitions draw the same; see sameContent in database.h.
bool sameContent(Store&, const Object& block, const Object& other, double tolerance);

}  // namespace host
