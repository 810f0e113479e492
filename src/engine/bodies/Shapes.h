#pragma once
#include "Physics.h"

// A collider's place in the world, flat: turns about x and y are ignored
struct Placed {
    Vector2 centre, right{1, 0}, up{0, 1}, half;           // axes and half extents of a box
    float radius = 0;                                      // of a ball
    float near = 0, far = 0;                               // depth
    Vector2 low, high;                                     // upright hull
    bool upright = true;

    bool IsBall() const { return radius != 0; }
    bool ContainsFlat(Vector2 at) const;
    bool Contains(Vector3 at) const;
};
Placed PlaceBox(const SceneObject& o, Vector3 centre, Vector3 size);
Placed PlaceBall(const SceneObject& o, Vector3 centre, float radius);

float Reach(const Placed& p, Vector2 direction);           // from its centre
struct Gap { float distance; Vector2 direction; };         // below 0 when they overlap; from the first to the second
Gap GapBetween(const Placed& a, const Placed& b);
// Two colliders meet only where their depths share something. Faces that merely coincide overlap by rounding.
inline bool DepthsMeet(const Placed& a, const Placed& b) { return std::min(a.far, b.far) - std::max(a.near, b.near) > 0.001f; }

// Where a ray enters: distance and the face it meets there. One that begins inside does not enter.
struct Entry { float distance; Vector3 normal; };
std::optional<Entry> EnterAlongZ(const Placed& p, Vector3 from, bool towardsViewer);
std::optional<Entry> EnterInPlane(const Placed& p, Vector3 from, Vector2 direction);
