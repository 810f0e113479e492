#pragma once
#include "Physics.h"

// A collider's place in the world, flat: turns about x and y are ignored
struct Placed {
    Vector2 centre, right{1, 0}, up{0, 1}, half;           // axes and half extents of a box
    float radius = 0;                                      // of a ball
    float near = 0, far = 0;                               // depth
    Vector2 low, high;                                     // upright hull
    bool upright = true;
};
struct Gap { float distance; Vector2 direction; };         // below 0 when they overlap; from the first to the second

Placed Place(const Collider& c);
Gap GapBetween(const Placed& a, const Placed& b);
// Two colliders meet only where their depths share something. Faces that merely coincide overlap by rounding.
inline bool DepthsMeet(const Placed& a, const Placed& b) { return std::min(a.far, b.far) - std::max(a.near, b.near) > 0.001f; }
