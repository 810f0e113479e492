#pragma once
#include "engine/bodies/Physics.h"

namespace Veltrix::Duvorov {
// Small hands let go while they still move: what passes closely over a stand or a glass comes down on it. What is thrown flies on.
inline void CatchAbove(Vector3 mouth, Body& body, Vector3 foot)
{
    constexpr float thrown = 12;
    float aside = mouth.x - foot.x, above = foot.y - mouth.y;
    if (!body.kinematic && std::fabs(body.velocity.x) < thrown && std::fabs(aside) < 0.85f && above > -0.05f && above < 1.5f)
        body.velocity.x += (aside * 4 - body.velocity.x) * 0.25f;
}
}
