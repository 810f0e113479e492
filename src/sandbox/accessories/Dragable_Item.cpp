/*
 * Makes an object follow the finger that holds it. Touching stores the gap between object and
 * finger, and ManualUpdate adds it to the finger's place, at the object's own depth, after which
 * m_Accessoire may correct the result. The static helpers give accessories the same finger point
 * and the speed of a throw.
 */
#include "sandbox/accessories/Dragable_Item.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "sandbox/accessories/AccessoireBase.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
Vector3 Dragable_Item::FingerPoint(const Touchable& held)
{
    return Camera::Main() ? WithZ(Camera::Main()->ScreenToWorld(held.GetMyTouchPosition()).XY(), 0) : Vector3{};
}
Vector2 Dragable_Item::ThrowSpeed(const InertiaCalculator& way)
{
    constexpr float highest = 16;                          // a quick hand would throw it over the walls of the world
    if (FrameDuration() <= 0) return {};
    // Turns the average step of a frame into speed: 0.5 in 0.02 seconds is 25, which is cut to 16
    // upwards but kept sideways or downwards.
    auto speed = way.GetAverageSpeed() / FrameDuration();
    return {speed.x, std::min(speed.y, highest)};
}
void Dragable_Item::OnTouchDown()
{
    if (!m_DragEnable) return;
    Touchable::OnTouchDown();
    Follow();
}
void Dragable_Item::Follow()
{
    finger = m_ID;
    m_holdOffset = WithZ((object().Position() - FingerPoint(*this)).XY(), 0);
}
void Dragable_Item::OnTouchUp() { if (m_DragEnable) Touchable::OnTouchUp(); }
void Dragable_Item::ManualUpdate()
{
    if (!m_DragEnable || !IsHold()) return;
    if (finger != m_ID) Follow();                          // another one goes on
    auto to = WithZ((FingerPoint(*this) + m_holdOffset).XY(), object().Position().z);
    object().SetPosition(m_Accessoire ? m_Accessoire->AdaptPositionToMouse(to) : to);
}
DESCRIBE(Dragable_Item, Touchable) { FIELDS(m_Accessoire, m_DragEnable, m_BlocAxis_X, m_BlocAxis_Y) }
}
