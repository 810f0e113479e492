/*
 * Runs a demo scene by tweens. Presses and releases change a button by queuing actions in its own
 * manager, which Frame advances; the room keeps two managers, one for the falling star and one for
 * the guiding hand. At each stop the hand's tour calls the touch methods of the button there, as a
 * finger would.
 */
#include "foundation/scene/TestRoom.h"
#include "engine/drawing/Camera.h"
#include "engine/content/Types.h"
#include "foundation/actions/TutorialHand.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
using enum InterpolateFct::Equations;

void SpringButton::Frame()
{
    Touchable::Frame();
    m_ActMgr.Update();
}
// Starts from m_Now, the factor reached so far, so a press during the spring back does not jump.
// RemoveAll also ends a running flight home.
void SpringButton::ScaleTo(float size, float seconds, bool springs)
{
    m_ActMgr.RemoveAll();
    m_ActMgr.Add(Tween(springs ? ElasticEaseOut : QuadEaseOut, m_Now, size, seconds, [this](float s) { m_Now = s; object().SetLocalScale(m_Size * s); }));
}
void SpringButton::OnTouchDown()
{
    Touchable::OnTouchDown();
    ScaleTo(0.8f, 0.1f, false);
}
void SpringButton::OnTouchUp()
{
    Touchable::OnTouchUp();
    ScaleTo(1, 0.6f, true);
    if (!m_Sound.empty()) SoundMgr::PlaySound(m_Sound, object().Position());
    // Queued after ScaleTo, whose RemoveAll would otherwise throw this flight away.
    if (m_Follows && m_Draged) {
        auto back = std::make_shared<ActionInterpolateVec3>(BackEaseOut, object().Position(), m_Home, 0.5f);
        // The callback holds a bare pointer: a shared one inside the action's own event would keep
        // the action alive for good.
        auto* at = back.get();
        back->m_UpdateValue += [this, at] { object().SetPosition(at->GetValue()); };
        m_ActMgr.Add(back);
    }
    if (m_Target) Call(*m_Target, m_Method);
}
void SpringButton::OnDrag()
{
    Touchable::OnDrag();
    if (!m_Follows) return;
    auto finger = Camera::Main()->ScreenToWorld(GetMyTouchPosition());
    // The finger gives x and y; the depth stays that of the home position.
    object().SetPosition({finger.x, finger.y, m_Home.z});
}

void TestRoom::ShowHand()
{
    if (m_Tour.GetNbAction() > 0) return;                  // one hand, one tour
    auto tour = std::make_shared<ActionSerie>();
    auto* hand = m_Hand.get();
    tour->AddAction(std::make_shared<ActionTutoAD>(hand, true));
    tour->AddAction(std::make_shared<ActionWait>(0.4f));
    for (auto& place : m_Places) {
        tour->AddAction(std::make_shared<ActionTutoMove>(hand, place->Position()));
        tour->AddAction(std::make_shared<ActionTutoClic>(hand));
        tour->AddAction(ActionDelegate::AtStart([place] { if (auto* b = place ? place->Get<SpringButton>() : nullptr) { b->OnTouchDown(); b->OnTouchUp(); } }));
    }
    tour->AddAction(std::make_shared<ActionTutoAD>(hand, false));
    m_Tour.Add(tour);
}
void TestRoom::DropStar()
{
    auto* star = &m_Star->object();
    auto from = star->Position();
    auto fall = std::make_shared<ActionSerie>();
    auto height = [star, from](float y) { star->SetPosition({from.x, y, from.z}); };
    auto alpha = [this](float a) { m_Star->colour.a = m_Title->colour.a = a; };
    // The series lasts 2.2 seconds: 1.2 to fall and 0.5 for each fade.
    fall->AddAction(Tween(BounceEaseOut, from.y, 2.6f, 1.2f, height));
    fall->AddAction(Tween(Linear, 1.0f, 0.0f, 0.5f, alpha));
    // Goes back up while alpha is 0, so the jump is not seen.
    fall->AddAction(ActionDelegate::AtStart([height, from] { height(from.y); }));
    fall->AddAction(Tween(Linear, 0.0f, 1.0f, 0.5f, alpha));
    m_ActMgr.ToTheEnd();
    m_ActMgr.Add(fall);
    SoundMgr::PlaySound("Sound/StarsEffect", from);
}
void TestRoom::SwitchMusic()
{
    m_MusicPlays = !m_MusicPlays;
    if (m_MusicPlays) SoundMgr::PlayMusic("Sound/Samba7"); else SoundMgr::StopMusic();
}
DESCRIBE(SpringButton, Touchable) { FIELDS(m_Sound, m_Target, m_Method, m_Follows) }
DESCRIBE(TestRoom, Component) { FIELDS(m_Hand, m_Places, m_Star, m_Title) METHOD(ShowHand) METHOD(DropStar) METHOD(SwitchMusic) }
}
