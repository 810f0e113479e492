/*
 * Sends a paid creature up the line to the height of its value and brings it back. OnUserPay
 * checks the item and calls Launch; then Frame takes the time from Progress and hands it to Fly,
 * waits at the top for ComeHome and ends in Land, which makes the creature again from m_Distance
 * and m_Type. An m_TimeStart of 0 means the rocket is at home. A flight also steers the view,
 * reports to PlanetManager and leaves a ribbon.
 */
#include "modes/spaceline/RocketScript.h"
#include "creatures/NumFactory.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/InterpolateFct.h"
#include "modes/spaceline/BT_Zoom.h"
#include "modes/spaceline/PlanetManager.h"
#include "modes/spaceline/SpaceManager.h"

namespace Veltrix::Duvorov {
RESETS(RocketScript::m_LShop)
RESETS(TrailManager::Instance)
constexpr int Most = 9999;                                 // creatures show four digits

void RocketScript::Created()
{
    m_LShop.emplace_back(this);
    // Fly adds this to its height and Land returns to it, so it is read before the first flight.
    inity = object().Position().y;
    Show();
}
void RocketScript::Destroyed()
{
    Touchable::Destroyed();
    std::erase_if(m_LShop, [this](auto& rocket) { return !rocket || rocket == this; });
}

// ---- somebody gets in ------------------------------------------------------------------------------------------
bool RocketScript::IsUnder(Vector3 finger) const
{
    auto *camera = Camera::Main();
    auto* area = object().Get<Collider>();
    if (!camera || !area) return false;
    auto at = camera->ScreenToWorld(WithZ(finger.XY(), 15));
    auto bounds = area->WorldBounds();
    return bounds.Contains({at.x, at.y, bounds.Centre().z});
}
void RocketScript::OnUserPay(SceneObject& item)
{
    auto* held = item.Get<Touchable>();
    // An item with a finger counts only once it is let go over this rocket; one with a negative
    // m_ID skips both tests.
    if (held && held->m_ID >= 0 && (Touchable::IsFingerDown(held->m_ID) || !IsUnder(held->GetMyTouchPosition()))) return;      // it was cut in the hand, or another one is here
    auto pay = [&](BT_Generic_Item* who, Paid kind) {
        if (!who || who->m_IsTaken || who->m_CellsToCome > 0) return;  // it was eaten on the way, or still eats
        int worth = who->GetFullValue();
        if (worth < 1) return;
        if (worth > Most) return who->fx();
        // Land rebuilds the passenger from m_Distance and m_Type, so it must run before they are
        // overwritten for the new one.
        if (m_TimeStart != 0) Land();                      // who is in it gets out first
        Launch(float(worth));
        who->DestroyAllChain();
        m_Type = kind;
    };
    pay(item.Below<BT_TetriBlock_Item>(), Rod);
    pay(item.Below<BT_Ball_Item>(), Ball);
}
void RocketScript::Launch(float distance)
{
    isOntopTimeStamp = AllowBackwardTimeStamp = 0;
    AllowBackward = isOnTop = false;
    m_Distance = distance;
    // The small addition keeps the start from being 0, which would mean at home.
    m_TimeStart = Now() + 0.0001f;
    m_Duration = 3;
    // Three seconds for each digit, one way: 5 takes 3, 42 takes 6 and 1000 takes 12.
    for (float rest = distance; rest >= 10; rest /= 10) m_Duration += 3;
    if (TrailManager::Instance) TrailManager::Instance->NewTrail();
    if (m_Pilot) m_Pilot->picture = Content::Load<Picture>("Rod/head-" + std::to_string(int(distance)).substr(0, 1));
}

// ---- the flight ------------------------------------------------------------------------------------------------------
float RocketScript::Progress() const                       // 1: at the top, 2: home again
{
    // Time spent at the top is taken out, so progress stands still there. With a duration of 6, a
    // start at 0 and a wait from 6 to 10, the clock at 13 gives (13 - 4) / 6 = 1.5.
    float waited = 0;
    if (AllowBackwardTimeStamp != 0) waited = isOntopTimeStamp != 0 ? AllowBackwardTimeStamp - isOntopTimeStamp : 0;
    else if (isOntopTimeStamp != 0) waited = Now() - isOntopTimeStamp;
    return (Now() - waited - m_TimeStart) / m_Duration;
}
void RocketScript::Frame()
{
    Touchable::Frame();
    Show();
    if (m_TimeStart == 0) return;
    float t = Progress();
    if (t >= 2) return Land();
    if (t > 1) {
        // Runs once for each flight; the frame before stopped short of the top, so Fly(1) sets the
        // exact height.
        if (!std::exchange(isOnTop, true)) {
            Fly(1);
            isOntopTimeStamp = Now();
            if (PlanetManager::Instance) PlanetManager::Instance->JustReach(int(m_Distance));
        }
        if (!AllowBackward) return;
        // The way down mirrors the way up: 1.25 is flown as 0.75.
        t = 2 - t;
    }
    Fly(t);
}
void RocketScript::Fly(float t)
{
    float height = InterpolateFct::QuintEaseInOut(t, 0, 1, 1) * m_Distance;
    auto at = object().Position();
    // Otherwise BT_Zoom would pull the view back to the ground.
    if (BT_Zoom::Instance) BT_Zoom::Instance->isEditionMode = false;
    if (auto* space = SpaceManager::Instance.get()) {
        // A frame without duration would divide by zero, so it gets the smallest speed, 10.
        float speed = FrameDuration() > 0 ? std::max(std::fabs(height - at.y) * 0.5f / FrameDuration(), 10.0f) : 10;
        float zoom = std::min(std::max(6.0f, height), space->MaxScale);
        if (t > 0.5f) {                                    // near its top the view comes close
            // k falls from 1 at half time to 0 at the top; at 0.75 it is 0.125, so the speed
            // already makes up seven eighths of the zoom.
            float k = std::pow(1 - (t - 0.5f) * 2, 3.0f);
            zoom = std::max(speed * (1 - k) + k * zoom, 10.0f);
        }
        space->m_ZoomCoeff = zoom;
        space->m_ZoomCenter = height;
    }
    object().SetPosition({at.x, height + inity, at.z});
}
void RocketScript::OnTouchDown()
{
    Touchable::OnTouchDown();
    ComeHome();
}
void RocketScript::ComeHome()
{
    // A second call would lengthen the wait that Progress subtracts and throw the rocket back
    // towards the top.
    if (!isOnTop || AllowBackward) return;
    AllowBackwardTimeStamp = Now();
    AllowBackward = true;
}
void RocketScript::Land()
{
    m_TimeStart = 0;
    isOnTop = false;
    auto at = object().Position();
    object().SetPosition({at.x, inity, at.z});
    if (BT_Zoom::Instance) BT_Zoom::Instance->isEditionMode = true;
    float height = 2;
    // A rod of 1972 appears 4.5 above home, half of its largest digit.
    if (m_Type == Rod) height = std::max(height, float(std::ranges::max(std::to_string(int(m_Distance))) - '0') / 2);     // the tallest doesn't rise out of the ground
    auto* back = NumFactory::Instance().Create(int(m_Distance), m_Type == Ball ? NumType::BALL : NumType::BLOC, {at.x, inity + height, 0}, m_Type == Rod);
    if (auto* body = back ? back->object().Get<Body>() : nullptr) body->AddForce({(Random::Shared().Float() - 0.5f) * 300, 300});
    if (auto* planets = PlanetManager::Instance.get(); planets && planets->GetUnreachedList().empty()) planets->NewGoal(1);
}
void RocketScript::Show()
{
    bool flies = m_TimeStart != 0, waits = flies && isOnTop && !AllowBackward;
    auto show = [](auto& part, bool on) { if (part && part->IsActive() != on) part->SetActive(on); };
    show(m_Idle, !flies);
    show(m_Flying, flies && !waits);
    show(m_Waiting, waits);
    if (m_Pilot) m_Pilot->SetOn(flies);
    if (auto* area = object().Get<Collider>()) area->SetOn(flies);     // at home it must not lie over those who stand before it
}

// ---- trails ----------------------------------------------------------------------------------------------------------
void RocketTrailScript::Frame()
{
    auto* rocket = Find("Rocket");
    if (!rocket) return;
    float height = rocket->Position().y;
    // The ribbon only grows, so it keeps its full height while the rocket comes down.
    if (height <= object().LocalScale().y) return;
    object().SetLocalScale({1.5f, height, 0});
    object().SetPosition({object().Position().x, height * 0.5f, 30});
}
void TrailManager::NewTrail()
{
    // Ribbons follow the same rocket, so the older ones step aside and are switched off before a
    // new one comes.
    for (auto& trail : m_LTrail) if (trail) {
        trail->object().Move({-2, 0, 0});
        trail->SetOn(false);
    }
    if (m_TrailPrefab) m_LTrail.emplace_back(Copy(m_TrailPrefab, Vector3{})->Get<RocketTrailScript>());
}
DESCRIBE(RocketScript, Touchable) { FIELDS(m_Distance, m_TimeStart, m_Duration, isOnTop, AllowBackward, m_Idle, m_Flying, m_Waiting, m_Pilot) }
DESCRIBE(RocketTrailScript, Component) {}
DESCRIBE(TrailManager, Component) { FIELDS(m_TrailPrefab) }
}
