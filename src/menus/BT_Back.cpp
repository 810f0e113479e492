/*
 * Runs the menu buttons that act after a hold of one second. A touch notes the time and shows the
 * loading animation, and Frame calls Click once the time is over, if the finger is still on the
 * drawing. The object's name chooses the action. The zoom button works apart from this clock: in
 * each frame it widens the view while held and brings it back afterwards.
 */
#include "menus/BT_Back.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "levels/LevelGenerator_Player.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
constexpr float m_duration = 1;                            // seconds
constexpr float m_UnZoom_SizeOutStep = 0.1f, m_UnZoom_SizeOutMax = 16, m_UnZoom_SizeInStep = 0.01f, m_UnZoom_PosOutStep = 0.1f, m_UnZoom_PosInStep = 0.01f;   // a frame

void BT_Back::Created()
{
    if (auto* camera = Camera::Main()) {
        // Keeps the button equally large on the screen: a camera of size 14 shows twice as much as
        // one of 7, so the scale doubles.
        object().SetLocalScale(object().LocalScale() * (camera->size / 7));
        m_UnZoom_CamInitSize = camera->size;
        m_UnZoom_CamInitPos = camera->object().Position();
    }
    ShowLoad(false);
}
void BT_Back::ShowLoad(bool on) { if (loadAnim) loadAnim->object().SetActive(on); }        // it begins anew each time
void BT_Back::OnTouchDown()
{
    Touchable::OnTouchDown();
    m_start = Now();
    ShowLoad(true);
    if (object().Name() == "Good" && LevelGenerator_Player::Instance) LevelGenerator_Player::Instance->Next();
}
void BT_Back::OnTouchUp()
{
    Touchable::OnTouchUp();
    // Letting go early clears the start, so that Frame never comes to Click.
    m_start = 0;
    ShowLoad(false);
}
void BT_Back::Frame()
{
    Touchable::Frame();
    if (IsHold()) HoldAction(); else ReleaseAction();
    if (m_start == 0 || Now() - m_start <= m_duration) return;
    if (IsFingerInside()) Click();
    // Cleared even if the finger has slid off: one touch gets one try, and a longer hold doesn't
    // click again.
    m_start = 0;
}
bool BT_Back::IsFingerInside() const
{
    auto *camera = Camera::Main();
    auto *drawn = object().Below<Renderer>();
    if (!camera || !drawn) return false;
    auto finger = camera->ScreenToWorld(GetMyTouchPosition());
    auto bounds = drawn->WorldBounds();
    return finger.x >= bounds.min.x && finger.x <= bounds.max.x && finger.y >= bounds.min.y && finger.y <= bounds.max.y;
}
void BT_Back::Click()
{
    auto& name = object().Name();
    if (name == "BT_Home") ScLoading::LoadScene("ScIntro");
    else if (name == "BT_MenuTeacher") ScLoading::LoadScene("ScMenuTeacher");
    else if (name == "BT_Map") ScLoading::LoadScene("ScWorldMap");
    else if (name == "BT_Restart" && LevelGenerator_Player::Instance) LevelGenerator_Player::Instance->Replay();
}
void BT_Back::HoldAction()
{
    auto* camera = Camera::Main();
    if (object().Name() != "BT_UnZoom" || !camera || camera->size >= m_UnZoom_SizeOutMax) return;
    // Ten times faster than the way back: from 7 to 16 takes about 90 frames, the return about
    // 900.
    camera->size += m_UnZoom_SizeOutStep;
    camera->object().Move({0, m_UnZoom_PosOutStep, 0});
}
void BT_Back::ReleaseAction()
{
    auto* camera = Camera::Main();
    if (object().Name() != "BT_UnZoom" || !camera) return;
    if (camera->size > m_UnZoom_CamInitSize) camera->size -= m_UnZoom_SizeInStep;
    float above = camera->object().Position().y - m_UnZoom_CamInitPos.y;
    // Small steps seldom end exactly at the first height. The step that goes below it is followed
    // by a jump to the kept position, which ends the movement.
    if (above > 0) camera->object().Move({0, -m_UnZoom_PosInStep, 0});
    else if (above < 0) camera->object().SetPosition(m_UnZoom_CamInitPos);
}
DESCRIBE(BT_Back, Touchable) { FIELDS(loadAnim) }
}
