#pragma once
#include "engine/base/Numbers.h"
#include <vector>

namespace Veltrix::Duvorov {
// Remembers where in the view a dragged thing was, so that it can be thrown
struct InertiaCalculator {
    std::vector<Vector3> m_LastPos;                        // at most 4, the oldest first
    void Add(Vector3 position);
    Vector3 GetAverageSpeed() const;                       // per frame; the newest position is left out
};
}
