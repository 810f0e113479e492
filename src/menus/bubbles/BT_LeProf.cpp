/*
 * A button whose parent slides down into view for a while and up again, and which leads to
 * "ScIntroMarket". Start works out the open and the closed place, and PhysicsStep changes the
 * target by time and glides towards it. Frame overrules this: with a current user id, or without a
 * name in slot 0, it holds the parent at the closed place.
 */
#include "menus/bubbles/BT_LeProf.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::PreSchool::MenuBubble {
void BT_LeProf::Start()
{
    appInfoManager = Services().TryGet<App::AppInfoManager>();
    appContextServiceLayer = Services().TryGet<IAppContextServiceLayer>();
    // Has to come before the parent's position is read, since the open place is made from it.
    KeepInSafeArea();
    // Stays 1 up to a screen of 4 to 3 upright; at 16 to 9 it is about 1.33.
    float k = std::max(1.0f, float(Screen::Height()) / float(Screen::Width()) * 3 * 0.25f);
    auto& moved = *object().Parent();
    m_PositionOpen = moved.LocalPosition() * k;
    m_PositionClose = m_PositionTarget = m_PositionOpen + Vector3{0, 2 * k, 0};
    moved.SetLocalPosition(m_PositionClose);
    // Acts as if it had closed earlier, so that the first opening comes after m_TimeClosedFirst
    // instead of m_TimeClosed.
    m_TimeLastChange = PhysicsNow() - m_TimeClosed + m_TimeClosedFirst;
}
void BT_LeProf::KeepInSafeArea() const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    auto at = camera->WorldToScreen(object().Parent()->Position());
    auto safe = Screen::SafeArea();
    float height = float(Screen::Height());
    at.x = std::clamp(at.x, safe.x, safe.x + safe.width);
    // The safe area counts y from the other edge, so y is turned over for the clamp and back
    // again.
    at.y = height - std::clamp(height - at.y, safe.y, safe.y + safe.height);
    object().Parent()->SetPosition(camera->ScreenToWorld(at));
}
void BT_LeProf::Frame()
{
    Touchable::Frame();
    auto* status = ProfileContextManager::Status();
    auto* name = status ? status->GetSlotPlayerName(0) : nullptr;
    bool hasUser = appInfoManager && !appInfoManager->CurrentUserId().empty();
    if (!hasUser && name && !name->empty()) return;
    m_IsOpen = false;
    m_PositionTarget = m_PositionClose;
    object().Parent()->SetLocalPosition(m_PositionClose);
}
void BT_LeProf::ComeOrGo(bool come)
{
    m_IsOpen = come;
    m_PositionTarget = come ? m_PositionOpen : m_PositionClose;
    m_TimeLastChange = PhysicsNow();
}
void BT_LeProf::PhysicsStep()
{
    auto& moved = *object().Parent();
    // Goes 5% of the remaining way in each step, so about half of it is left after 14 steps.
    moved.SetLocalPosition(moved.LocalPosition() * 0.95f + m_PositionTarget * 0.05f);
    if (appContextServiceLayer && !appContextServiceLayer->CanShowTeacherAvatar()) return moved.SetActive(false);
    auto* status = ProfileContextManager::Status();
    bool allowed = status && status->HasPlayedPuzzle() && !(m_PannelChangePlayer && m_PannelChangePlayer->IsActiveInTree());
    float since = PhysicsNow() - m_TimeLastChange;
    // True only in the step in which the zone is first seen open; otherwise an open zone would
    // bring the button back right after each closing.
    bool justOpened = IsParentZoneOpen() && !m_ParentZoneWasOpen;
    if (allowed && !m_IsOpen && (since > m_TimeClosed || justOpened)) ComeOrGo(true);
    else if (allowed && m_IsOpen && since > m_TimeOpen) ComeOrGo(false);
    m_ParentZoneWasOpen = IsParentZoneOpen();
}
void BT_LeProf::OnTouchUp()
{
    Touchable::OnTouchUp();
    // The popup gets a callback that checks the button before using it, as it may be gone by then.
    if (IsParentZoneOpen()) OpenWithAgeGate();
    else if (m_AgeGatePopup) m_AgeGatePopup->Open([me = Ref<BT_LeProf>(this)] { if (me) me->OpenWithAgeGate(); }, "");
}
void BT_LeProf::OpenWithAgeGate() { ScLoading::LoadScene("ScIntroMarket"); }
DESCRIBE(BT_LeProf, Touchable) { FIELDS(m_PannelChangePlayer, m_AgeGatePopup, m_ParentZone) }
}
