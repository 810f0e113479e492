/*
 * Glides its object along x from one place to another in m_Duration seconds. The public methods
 * choose the two ends, Go starts the clock, and Frame sets the position until the time is up.
 */
#include "levels/world/waves/IntroScroll.h"
#include "engine/base/Clock.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
static Vector3 At(const char* mark, float aside = 0)       // of the room
{
    auto* o = Find(mark);
    return o ? Vector3{o->Position().x + aside, 0, 0} : Vector3{};
}
void IntroScroll::FromLeftToCenter() { Go(At("Min2"), object().Position()); }
void IntroScroll::FromRightToCenter() { Go(At("Max2"), object().Position()); }
void IntroScroll::FromCenterToRightExit(float duration)
{
    m_Duration = duration;
    Go(object().Position(), At("Max", 4));
}
void IntroScroll::Go(Vector3 from, Vector3 to)
{
    m_From = from;
    m_To = to;
    finished = false;
    m_StartTime = Now();
}
void IntroScroll::Frame()
{
    if (finished) return;
    float t = (Now() - m_StartTime) / m_Duration;
    // Set before the move, so that the frame in which t passes 1 still puts the object at its
    // goal.
    finished = t >= 1;
    auto at = object().Position();
    object().SetPosition({m_From.x + (m_To.x - m_From.x) * std::clamp(t, 0.0f, 1.0f), at.y, at.z});
}
DESCRIBE(IntroScroll, Component) { FIELDS(m_Duration) }
}
