/*
 * Lets a finger pull a bubble about on its thread and turns a touch that hardly moved into a
 * click. Init records the resting place and scale that the way back aims at, so it has to come
 * before the first touch. A touch then runs through down, which stops any motion, drag, which
 * decides whether it still is a tap, and up, which springs back and may click. Names of covered
 * bubbles live in a static set, apart from the bubbles themselves. The parents' variant puts a
 * gate before the click.
 */
#include "menus/bubbles/BubbleChild.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "menus/bubbles/MenuBubble.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/ProfileContextManager.h"
#include <set>

namespace Veltrix::Duvorov::Core::PreSchool::MenuBubble {
using enum InterpolateFct::Equations;
static std::set<std::string> covered;                      // at the last look at the menu
RESETS(covered)

void BubbleChild::Active(bool value)
{
    m_IsActive = value && (m_SceneToLoad.empty() || Scenes::Exists(m_SceneToLoad));
    if (!m_IsActive) covered.insert(object().Name());
    // erase returns the number of names removed, so this holds once: for a bubble covered at an
    // earlier call and active now. One that is active at its first call shows no cover at all.
    bool opensNow = m_IsActive && covered.erase(object().Name());      // since the last visit
    if (m_Cache) m_Cache->SetActive(!m_IsActive || opensNow);
    if (m_Cache && opensNow) DropCover();
}
// Its button pops off, and the pocket falls
void BubbleChild::DropCover()
{
    // t is in seconds. With up = 5 the button rises about 0.57 by t = 0.23 and ends 5 * 1.2 - 11 *
    // 1.44 = 9.84 below its start, on top of what the pocket, its parent, falls.
    auto fall = [](Ref<SceneObject> o, float up, float turns) {
        auto from = o->LocalPosition();
        return Tween(Linear, 0.0f, 1.2f, 1.2f, [=](float t) {
            if (!o) return;
            o->SetLocalPosition({from.x, from.y + up * t - 11 * t * t, -1});
            o->SetLocalRotation({0, 0, turns * t});
        });
    };
    auto* button = m_Cache->Child("Button");
    std::vector<Action> both{InOrder({Wait(button ? 0.35f : 0), fall(m_Cache, 0, 35)})};
    if (button) both.push_back(fall(button, 5, -400));
    // Kept out of m_ActMgr, which TouchDown clears: a touch would leave the cover hanging in
    // mid-fall. With a button the pocket starts 0.35 s after it, and the cover is switched off
    // after about 0.9 + 0.35 + 1.2 = 2.45 s.
    m_Pocket.Add(InOrder({Wait(0.9f), Then([] { SoundMgr::PlaySoundOnCam("Sound/INTRO_Clic_open", 1); }), Together(both), Then([cover = m_Cache] { if (cover) cover->SetActive(false); })}));
}
void BubbleChild::Init()
{
    m_StartPos = object().Position();
    m_StartPosZ = m_StartPos.z;
    m_StartLocalPos = object().LocalPosition();
    m_StartScl = object().LocalScale();
}
void BubbleChild::Start()
{
    m_ActMgr.Start();
    if (m_Tch) {
        m_Tch->m_Dragged += [this] { Drag(); };
        m_Tch->m_DraggedStart += [this] { ComputeDecalDrag(); };
        m_Tch->m_TouchUp += [this] { DragUp(); };
        m_Tch->m_TouchDown += [this] { TouchDown(); };
    }
    if (m_BubbleRoot && m_LinkPrefab) {
        m_Link = Copy(m_LinkPrefab, &object());
        m_Link->SetLocalPosition({});
    }
    UpdateLink();
}
void BubbleChild::Frame()
{
    m_ActMgr.Update();
    m_Pocket.Update();
    UpdateLink();
    if (m_HideWhenOpen && m_ObjectToHide) m_ObjectToHide->SetActive(!m_HideWhenOpen->IsActiveInTree());
}
void BubbleChild::UpdateLink()
{
    if (!m_Link || !m_BubbleRoot) return;
    auto r = m_BubbleRoot->object().Position(), p = object().Position();
    // The thread is a child of the bubble and inherits its scale, hence the division. At distance
    // 4 and scale 1 the factor is 6, and 6 * 2/3 is 4 again. The floor of 0.1 avoids dividing by
    // zero while the menu grows from nothing.
    m_Link->SetLocalScale({Distance(r, p) * 1.5f / std::max(0.1f, object().Scale().x), 0.5f, 1});      // the thread's picture is 2/3 long
    m_Link->SetPosition({(r.x + p.x) / 2, (r.y + p.y) / 2, m_StartPosZ + 1});
    m_Link->SetAngle(std::atan2(r.y - p.y, r.x - p.x) * 180 / std::numbers::pi_v<float>);
}

// ---- pulled, let go, tapped -----------------------------------------------------------------------------------
Vector3 BubbleChild::FingerPoint() const
{
    auto* camera = Camera::Main();
    return camera ? camera->ScreenToWorld(m_Tch->GetMyTouchPosition()) : Vector3{};
}
void BubbleChild::TouchDown()
{
    m_ActMgr.Clear();
    object().SetLocalScale(m_StartScl * 0.75f);
    m_StartPos = FingerPoint();
}
// The offset from finger to centre, so that the bubble doesn't jump under the finger when the drag
// begins.
void BubbleChild::ComputeDecalDrag() { m_DecalDrag = WithZ((object().Position() - FingerPoint()).XY(), 0); }
void BubbleChild::Drag()
{
    auto finger = FingerPoint();
    m_Dragged = true;
    object().SetPosition(WithZ((finger + m_DecalDrag).XY(), object().Position().z));
    m_MovementDrag = finger - m_StartPos;
    // Once set it stays until the finger lifts: going 0.6 away and back again is a pull, not a
    // tap.
    m_MovementDetected |= m_MovementDrag.Length() > 0.5f;
}
// The farther it was pulled, the faster it comes back
void BubbleChild::SpringBack()
{
    auto at = object().LocalPosition();
    // 5 away takes 0.5 s, 1 away 2.5 s. The floor of 0.1 prevents a division by zero and limits
    // the time to 25 s.
    m_ActMgr.Add(Tween(ElasticEaseOut, at.XY(), m_StartLocalPos.XY(), 2.5f / std::max(0.1f, Distance(at, m_StartLocalPos)),
        [this](Vector2 p) { object().SetLocalPosition(WithZ(p, m_StartLocalPos.z)); }));
}
void BubbleChild::DragUp()
{
    // A shaky tap sets m_Dragged but not m_MovementDetected: it springs back and still clicks.
    // Both flags are cleared here for the next touch.
    if (std::exchange(m_Dragged, false)) SpringBack();
    m_ActMgr.Add(Tween(BounceEaseOut, object().LocalScale().XY(), m_StartScl.XY(), 0.5f, [this](Vector2 s) { object().SetLocalScale(WithZ(s, 1)); }));
    SoundMgr::PlaySoundOnCam(m_IsActive ? "Sound/INTRO_Clic_open" : "Sound/INTRO_Clic_negative", 1);
    if (!std::exchange(m_MovementDetected, false)) Clicked();
}
void BubbleChild::Clicked()
{
    if (!m_IsActive) return;
    if (!m_SceneToLoad.empty()) ScLoading::LoadScene(m_SceneToLoad);
    auto* reports = ProfileContextManager::Reports();
    if (m_WinToOpen1) {
        m_WinToOpen1->SetActive(true);
        // With both windows set, only the second is reported as the page entered.
        if (!m_WinToOpen2 && reports) reports->EnterMenuPage(m_WinToOpen1->Name(), false);
    }
    if (m_WinToOpen2) {
        m_WinToOpen2->SetActive(true);
        if (reports) reports->EnterMenuPage(m_WinToOpen2->Name(), false);
    }
}
DESCRIBE(BubbleChild, Component) { FIELDS(m_Tch, m_LinkPrefab, m_MB, m_BubbleRoot, m_SceneToLoad, m_Cache, m_WinToOpen1, m_WinToOpen2, m_HideWhenOpen, m_ObjectToHide) }

// ---- the grown-ups' ----------------------------------------------------------------------------------------------
void BubbleChildParentsArea::Start()
{
    BubbleChild::Start();
    auto* layer = ProfileContextManager::AppContextService();
    object().SetActive(layer && layer->CanShowParentArea());
}
void BubbleChildParentsArea::Clicked()
{
    if (!isBubbleActive()) return;
    auto* layer = ProfileContextManager::AppContextService();
    if (layer && layer->UsesExternalParentGate()) return layer->GoToParentArea();
    // The Ref covers a bubble that is gone by the time somebody passes. Naming BubbleChild::
    // bypasses this override, which would just open the gate again.
    if (auto* gate = FindFirst<AgeGate::Scripts::AgeGatePopUp>()) gate->Open([me = Ref<BubbleChildParentsArea>(this)] { if (me) me->BubbleChild::Clicked(); }, "ParentsCorner");
}
DESCRIBE(BubbleChildParentsArea, BubbleChild) {}
}
