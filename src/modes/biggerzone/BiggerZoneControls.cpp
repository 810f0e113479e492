/*
 * Runs the on-screen controls of the tower mode. The buttons write the camera state of the shared
 * ScBiggerZone and then call Follow, while their Frame methods read that state back to decide
 * which of them shows. The tape copies its marks once and keeps them at the screen's left edge,
 * and each mark compares its height with HighestHead. Small components turn back what rises too
 * high, print a height and count playing time.
 */
#include "modes/biggerzone/BiggerZoneControls.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"
#include "foundation/utilities/BugFix.h"
#include "modes/biggerzone/GoalBiggerZone.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
using Zone = ScBiggerZone;
RESETS(BT_ZoomBiggerZone::m_LastState)
RESETS(BiggerGraduationScript::HighestHead)

// ---- buttons -------------------------------------------------------------------------------------------------
static void ShowButton(SceneObject& button, bool show)
{
    // Renderers and colliders are switched instead of the object, so the button's Frame keeps
    // running and can bring it back.
    for (auto* picture : button.AllBelow<Renderer>(true)) picture->SetOn(show);
    for (auto* area : button.GetAll<Collider>()) area->SetOn(show);
}
void BT_ZoomBiggerZone::Frame()
{
    auto* zone = Zone::Instance.get();
    if (!zone) return;
    // The button with a positive offset shows while zoomed out, the other while not. The tool box
    // follows show alone, even when CanUp hides the button.
    bool show = (zone->m_ZoomState == Zone::CamZoomState::ZoomOut) == (m_ZoomOffset > 0);
    if (m_ToolBox && m_ToolBox->IsActive() == show) m_ToolBox->SetActive(!show);
    lastState = !show;
    ShowButton(object(), show && zone->CanUp);
}
void BT_ZoomBiggerZone::PointerDown()
{
    auto* zone = Zone::Instance.get();
    if (!zone) return;
    if (zone->m_ZoomState == Zone::CamZoomState::ZoomOut) {
        zone->m_ZoomState = Zone::CamZoomState::ZoomIn;
        zone->m_State = m_LastState;
    } else {
        // Being static, m_LastState is shared: the button that zooms out stores the state here and
        // the one that zooms in restores it.
        m_LastState = zone->m_State;
        zone->m_State = Zone::CamState::Manual;
        zone->m_ZoomState = Zone::CamZoomState::ZoomOut;
    }
    zone->Follow();
}
void BT_ArrowBiggerZone::Frame()
{
    auto* zone = Zone::Instance.get();
    if (!zone) return;
    bool isHigh = zone->m_State != Zone::CamState::Manual && !zone->GroundIsSeen();        // also when a finger has moved the view there
    // The down arrow shows while the ground is out of view, the up arrow while the ground is seen
    // and CanUp allows it. In the Manual state, which zooming out sets, neither shows.
    ShowButton(object(), isDown ? isHigh : !isHigh && zone->CanUp && zone->m_State != Zone::CamState::Manual);
}
void BT_ArrowBiggerZone::PointerDown()
{
    auto* zone = Zone::Instance.get();
    if (!zone) return;
    zone->m_State = isDown ? Zone::CamState::Down : Zone::CamState::Up;
    zone->Follow();
}
void BT_NextStep::PointerDown()
{
    if (GoalBiggerZone::Instance) GoalBiggerZone::Instance->NextState();
    if (Zone::Instance) Zone::Instance->Reset();
    object().SetActive(false);
}

// ---- the tape --------------------------------------------------------------------------------------------------
void BiggerGraduationPositionner::Created()
{
    for (int a = 0; a <= 100; ++a) {
        auto& kind = a % 10 == 0 ? m_GraduationPrefab10 : m_GraduationPrefab5;
        if (!kind) continue;
        auto* mark = Copy(kind, &object());
        // The local height is the number on the tape, and the mark's own script compares it with
        // HighestHead.
        mark->SetLocalPosition({0, float(a), 0});
        if (auto* label = mark->Below<TextLabel>(true)) label->text = std::to_string(a);
        if (a == 0) mark->SetActive(false);                // the ground shows it
        m_LGraduation.emplace_back(mark);
    }
}
void BiggerGraduationPositionner::Frame()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    auto at = object().Position();
    float left = camera->ScreenToWorld(Vector3{0, 0, 1}).x;
    if (at.x != left) object().SetPosition({left, at.y, at.z});
}
void BiggerGraduationScript::Created() { m_IAmAFive = object().Name().find('5') != std::string::npos; }
void BiggerGraduationScript::Frame()
{
    auto* zone = Zone::Instance.get();
    // While someone is eating, the marks keep their last state.
    if (!zone || GoalBiggerZone::isSomeoneEating()) return;
    int show = HighestHead >= object().LocalPosition().y && !(m_IAmAFive && zone->m_ZoomState == Zone::CamZoomState::ZoomOut);
    // shown starts at -1, so the first pass sets the renderers whatever show is; later passes
    // touch them only on a change.
    if (std::exchange(shown, show) != show) for (auto* part : object().AllBelow<Renderer>(true)) part->SetOn(show);
}

// ---- ceiling, labels, time ---------------------------------------------------------------------------------------
void BiggerZoneCeilScript::TriggerLasts(const Contact& c)
{
    constexpr float highest = 120;
    constexpr auto key = "BiggerZoneCeilScript.TriggerLasts";
    if (!c.other) return BugFix::ReportOnce(key, "null Collider");
    if (!c.otherBody) return BugFix::ReportOnce(key, "null rigibody");
    auto& rise = c.otherBody->velocity.y;
    // A body rising at 8 leaves at -4; one already falling keeps its speed.
    if (rise > 0) rise *= -0.5f;
    auto& thrown = c.otherBody->object();
    auto at = thrown.Position();
    if (at.y > highest) thrown.SetPosition({at.x, highest, at.z});
}
void BiggerZoneGoalViewer::Frame() { if (auto* label = object().Below<TextLabel>()) label->text = std::to_string(Truncate(object().Position().y)); }
void BZTimeCounter::PhysicsStep()
{
    auto* status = ProfileContextManager::Status();
    if (!status) return;
    status->AddBiggerZoneTime(PhysicsDuration());
    status->AddPlayerInGameTime(PhysicsDuration());
}

DESCRIBE(BT_ZoomBiggerZone, Component) { FIELDS(m_ZoomOffset, m_ToolBox) }
DESCRIBE(BT_ArrowBiggerZone, Component) { FIELDS(isDown) }
DESCRIBE(BT_NextStep, Component) {}
DESCRIBE(BiggerGraduationPositionner, Component) { FIELDS(m_GraduationPrefab10, m_GraduationPrefab5) }
DESCRIBE(BiggerGraduationScript, Component) {}
DESCRIBE(BiggerZoneCeilScript, Component) {}
DESCRIBE(BiggerZoneGoalViewer, Component) {}
DESCRIBE(BZTimeCounter, Component) {}
}
