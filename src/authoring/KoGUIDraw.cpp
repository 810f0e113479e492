/*
 * Draws points as squares centred on their place and circles as closed rings of straight lines.
 */
#include "authoring/KoGUIDraw.h"

namespace Veltrix::Duvorov {
void KoGUIDraw::DrawPnt(Canvas& canvas, Vector2 at, float width, Colour colour) { DrawRect(canvas, {at.x - width / 2, at.y - width / 2, width, width}, colour); }
void KoGUIDraw::DrawCircle(Canvas& canvas, Vector2 centre, float radius, float width, Colour colour)
{
    // A radius of 9.5 gives 10 sides, a radius of 0 none at all.
    int sides = int(std::ceil(radius));
    auto at = [&](int k) { float a = 2 * Pi * float(k) / float(sides); return centre + Vector2{std::cos(a), std::sin(a)} * radius; };
    for (int k = 0; k < sides; ++k) DrawLine(canvas, at(k), at(k + 1), width, colour);
}
}
