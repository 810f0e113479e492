/*
 * Counts taps on a pipe and acts when none has come for longer than m_MaxDelta seconds. Each tap
 * restarts the wait; Frame then turns the total into a rod or, in ball mode, into balls.
 */
#include "sandbox/toolbox/WarpScript.h"
#include "creatures/actions/CreationActions.h"
#include "engine/base/Clock.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
constexpr int FirstWrittenNumber = 1265;                   // balls count on from here

void WarpScript::PointerDown()
{
    m_timeLastClick = Now();
    ++clickcount;
    SoundMgr::PlaySoundOnCam("Sound/JapaneseGong", 0.4f);
}
void WarpScript::Frame()
{
    if (m_timeLastClick == 0 || Now() <= m_timeLastClick + m_MaxDelta) return;
    m_timeLastClick = 0;
    // Count and time are cleared before anything is made, so the next series starts from 0. In
    // ball mode three taps give 1265 + 3 = 1268.
    int taps = std::exchange(clickcount, 0);
    if (m_BallMode) CreateBalls(taps + FirstWrittenNumber); else Create_Barre(taps);
}
void WarpScript::CreateBalls(int number)
{
    auto* first = Act_CreateBallList::Action(number, (m_Spot ? *m_Spot : object()).Position(), false);
    if (auto* body = first->object().Get<Body>()) body->velocity = {0, -5};
}
void WarpScript::Create_Barre(int n)
{
    SoundMgr::PlaySoundOnCam(n <= 8 ? "Sound/doing" : n == 9 ? "Sound/feeClochette" : "Sound/puuu", 0.4f);
    // A length without a template drops nothing, though its sound has played.
    if (auto rod = Content::Load<Template>("Prefab/Block/1/Block" + std::to_string(n))) Copy(rod, (m_Spot ? *m_Spot : object()).Position(), {}, Find("World"));
}
DESCRIBE(WarpScript, Component) { FIELDS(m_MaxDelta, m_BallMode, m_Spot) }
}
