/*
 * Turns the touches or the mouse of a frame into calls on Touchables, once a frame however many
 * managers are updated. A pressed Touchable keeps the finger's number in m_ID, and later phases
 * find it by that number; the mouse keeps its target in focused. A second finger takes a Touchable
 * over, and the first waits in case the second lifts. Fingers and buttons that change while input
 * is blocked are noted and settled in the next unblocked frame.
 */
#include "foundation/touch/TouchManager.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/bodies/Physics.h"
#include "engine/widgets/Widget.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(TouchManager::m_BlockInput)
RESETS(TouchManager::CurrentState)
RESETS(TouchManager::HasStartDraging)
RESETS(TouchManager::CurrentTouchable)
RESETS(TouchManager::m_LTouchable)
RESETS(TouchManager::focused)
RESETS(TouchManager::hold)
static std::vector<TouchManager*> started;                 // the app's first
static long lastDispatch = -1;
static std::vector<int> lostFingers;                       // that went up or down while input was blocked
static bool lostButton = false;
struct Waiting { int finger; Ref<Touchable> touchable; };
static std::vector<Waiting> waiting;                       // fingers that rest on what another one has taken over
RESETS(lastDispatch)
RESETS(waiting)
RESETS(lostFingers)
RESETS(lostButton)

TouchManager::~TouchManager() { TouchManager::Dispose(); }
void TouchManager::ManualStart()
{
    std::erase(started, this);
    // The list is shared, so it is cleared only when no other manager is started; a scene's
    // manager must not drop what the app's has registered.
    if (started.empty()) { m_LTouchable.clear(); lastDispatch = -1; }
    started.push_back(this);
    Instance = this;
}
void TouchManager::Dispose()                               // when a scene's own one goes, the app's is in charge again
{
    std::erase(started, this);
    if (Instance == this) Instance = started.empty() ? nullptr : started.back();
}
void TouchManager::Register(Touchable& t)
{
    if (std::ranges::find(m_LTouchable, &t, &Ref<Touchable>::get) == m_LTouchable.end()) m_LTouchable.emplace_back(&t);
    t.m_TouchMgr = this;
}
void TouchManager::UnRegister(Touchable& t)
{
    std::erase_if(m_LTouchable, [&](auto& r) { return !r || r == &t; });
    t.m_TouchMgr = nullptr;
}
Touchable* TouchManager::GetTouchableAtPosition(Vector2 at)
{
    auto hit = Physics::Pick(at);
    return hit ? hit->collider->object().Get<Touchable>() : nullptr;
}
Touchable* TouchManager::GetTouchableFromTouchID(int id)
{
    for (auto& t : m_LTouchable) if (t && t->m_ID == id) return t.get();
    return nullptr;
}

void TouchManager::ManualUpdate()
{
    if (std::exchange(lastDispatch, FrameCount()) == FrameCount()) return;
    CurrentState = TouchState::None;
    if (m_BlockInput) NoteLost();
    else {
        ReleaseLost();
        if (!Input::Touches().empty()) ComputeUsingTouch(); else ComputeUsingMouse();
    }
    // Tested again, as a handler may have set m_BlockInput during the dispatch.
    if (CurrentState == TouchState::None || m_BlockInput) {
        CurrentTouchable = nullptr;
        HasStartDraging = false;
    }
}

// ---- what was pressed when input was blocked, and let go meanwhile ----------------------------------
static void Forget(int finger) { std::erase_if(waiting, [&](auto& w) { return w.finger == finger || !w.touchable; }); }
static void Release(Touchable& t)                          // a touch-up that never counts as a click
{
    std::erase_if(waiting, [&](auto& w) { return w.touchable == &t; });
    t.m_ID = -1;
    t.m_Draged = true;
    t.OnTouchUp();
}
void TouchManager::ReleaseHoldersOf(int finger, const Touchable* except)
{
    // Walks a copy, since OnTouchUp may register or remove Touchables.
    for (auto& t : std::vector(m_LTouchable)) if (t && t != except && t->m_ID == finger) Release(*t);
}
void TouchManager::NoteLost()
{
    // Presses are noted as well as releases: a number that starts anew can no longer belong to its
    // old holder.
    for (auto& t : Input::Touches()) if (t.phase != TouchPhase::Moved && t.phase != TouchPhase::Resting) lostFingers.push_back(t.finger);
    lostButton |= Input::ButtonWentUp();
}
void TouchManager::ReleaseLost()
{
    for (int finger : std::exchange(lostFingers, {})) {
        Forget(finger);
        ReleaseHoldersOf(finger);
    }
    // Unless a release was noted earlier, a button going up in this very frame is left to
    // ComputeUsingMouse as an ordinary one.
    bool isGone = std::exchange(lostButton, false) || !(Input::ButtonHeld() || Input::ButtonWentUp());
    if (!hold || !isGone) return;
    hold = false;
    if (auto t = std::exchange(focused, nullptr)) Release(*t);
}

// ---- dispatch -----------------------------------------------------------------------------------
static bool GoesOnWithOther(Touchable& t)                  // finger, that still lies on it
{
    // The finger that came to wait last is tried first. With finger 1 waiting and finger 2
    // lifting, m_ID goes back to 1 and no touch-up is sent. Once the Touchable has been dragged, a
    // finger no longer over it is passed over.
    for (;;) {
        auto other = std::ranges::find(waiting.rbegin(), waiting.rend(), &t, [](auto& w) { return w.touchable.get(); });
        if (other == waiting.rend()) return false;
        int finger = other->finger;
        Forget(finger);
        if (t.m_Draged && TouchManager::GetTouchableAtPosition(Touchable::getTouchFromFingerID(finger).position) != &t) continue;      // it was carried away from a palm
        t.m_ID = finger;
        if (t.m_Draged) t.m_DraggedStart();                // from there, or it would jump
        return true;
    }
}
void TouchManager::ComputeUsingTouch()
{
    // Handlers run while a copy of the touches is walked. CurrentState is one value for all
    // fingers, so the last touch in the list decides it.
    for (auto& touch : std::vector(Input::Touches())) {
        Ref<Touchable> t;
        switch (touch.phase) {
        case TouchPhase::Began: {
            HasStartDraging = false;
            CurrentState = TouchState::ClickDown;
            t = Widgets::Took(touch.finger) ? nullptr : GetTouchableAtPosition(touch.position);
            // A number that begins again has lost its earlier press: its waiting entries go and
            // its old holders are released, except the Touchable just pressed, which gets a new
            // touch-down.
            Forget(touch.finger);
            ReleaseHoldersOf(touch.finger, t.get());
            if (!t) break;
            // Worked out before m_ID is overwritten. A stale number whose finger is no longer down
            // does not count as held.
            bool isHeld = t->m_ID != touch.finger && Touchable::IsFingerDown(t->m_ID), isCarried = isHeld && t->m_Draged;
            if (isHeld) waiting.push_back({t->m_ID, t});
            if (Instance) Instance->Register(*t);
            CurrentTouchable = t;
            t->m_ID = touch.finger;
            t->OnTouchDown();
            // The handler may have destroyed the Touchable; t is then null.
            if (!t || !isCarried) break;
            t->m_Draged = true;                            // no click any more, whichever finger lets go last
            t->m_DraggedStart();
            break;
        }
        case TouchPhase::Moved:
        case TouchPhase::Resting: {
            bool moved = touch.phase == TouchPhase::Moved;
            if (moved) HasStartDraging = true;
            CurrentState = moved ? TouchState::Drag : TouchState::Stationnary;
            t = GetTouchableFromTouchID(touch.finger);
            if (!t) break;
            CurrentTouchable = t;
            if (moved) t->OnDrag(); else t->OnStationnary();
            if (t) t->OnTouchOver();
            break;
        }
        case TouchPhase::Ended:
        case TouchPhase::Cancelled:
            CurrentState = TouchState::ClickUp;
            // Done before the lookup, so GoesOnWithOther cannot choose the finger that is lifting.
            // A finger that was merely waiting finds no Touchable and ends here.
            Forget(touch.finger);
            t = GetTouchableFromTouchID(touch.finger);
            if (!t) break;
            CurrentTouchable = t;
            if (GoesOnWithOther(*t)) break;
            t->OnTouchUp();                                // it may ask once more where its finger is
            for (auto& held : m_LTouchable) if (held && held->m_ID == touch.finger) held->m_ID = -1;
            break;
        }
    }
}
void TouchManager::ComputeUsingMouse()
{
    Vector2 at = Input::PointerPosition();
    if (hold) {
        bool far = Distance(at, m_MousePosStart) > m_MouseScrollThreshold;
        if (far) HasStartDraging = true;
        CurrentState = far ? TouchState::Drag : TouchState::Stationnary;
        if (focused) { if (far) focused->OnDrag(); else focused->OnStationnary(); }
        // Movement restarts the timer; resting longer than m_DragTimeTreshold moves the start to
        // the pointer. With a threshold of 10, going from x 100 to 130 is a drag, and after a rest
        // at 130 the distance is 0 and the state is Stationnary again.
        if (Distance(at, m_MouseLastPos) > m_MouseScrollThreshold) { m_MouseLastPos = at; m_StartDragTime = Now(); }
        else if (Now() > m_StartDragTime + m_DragTimeTreshold) { m_MousePosStart = m_MouseLastPos = at; m_StartDragTime = Now(); }
        if (focused) focused->OnTouchOver();
    }
    // Checked after the hold block, so the frame of a fresh press sends no drag or rest.
    if (Input::ButtonWentDown()) {
        CurrentState = TouchState::ClickDown;
        hold = true;
        HasStartDraging = false;
        if (auto* t = Widgets::Took() ? nullptr : GetTouchableAtPosition(at)) {
            CurrentTouchable = focused = t;
            m_MousePosStart = m_MouseLastPos = at;
            m_StartDragTime = Now();
            t->OnTouchDown();
        }
    }
    // Comes after the press, so a click that fits in one frame gets both calls.
    if (Input::ButtonWentUp()) {
        hold = false;
        CurrentState = TouchState::ClickUp;
        if (focused) focused->OnTouchUp();
        focused = nullptr;
    }
}

void TouchableRetention::Start()
{
    auto app = Services().TryGet<TouchManager>();
    m_TouchMgr = app ? app.get() : TouchManager::Instance;
}
// Keeps the last Touchable for m_FollowTime after the touch has ended: with 0.5, one released at
// 10.0 is dropped in the first frame past 10.5. Touching another one takes over at once and stops
// the countdown.
void TouchableRetention::ComputeRetention()
{
    auto& current = TouchManager::CurrentTouchable;
    if (current && current != m_Touchable) { m_Touchable = current; m_FollowLastTch = false; }
    else if (!current && m_Touchable && !m_FollowLastTch) { m_FollowLastTch = true; m_StarTime = Now(); }
    if (m_FollowLastTch && Now() > m_StarTime + m_FollowTime) { m_FollowLastTch = false; m_Touchable = nullptr; }
}
DESCRIBE(TouchableRetention, Component) { FIELDS(m_FollowTime) }
}
