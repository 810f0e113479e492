#include "modes/preschool/effects/BT_DragonResetStep.h"
#include "engine/base/Clock.h"
#include "foundation/sound/SoundMgr.h"
#include "modes/preschool/dragon/Dragon.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void BT_DragonResetStep::Enabled()
{
    Touchable::Enabled();
    shownAt = Now();
}
void BT_DragonResetStep::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (Now() - shownAt < 0.7f) return;                    // the button that closes the shelf was here a moment ago: some tap twice
    if (!m_Dragon || !m_Dragon->TutorIsActive()) return;   // a gift waits
    SoundMgr::PlaySoundOnCam("Sound/guitar16", 1);
    m_Dragon->RemoveAllNums();
    m_Dragon->SetCurrentRequest(m_Dragon->GetCurrentTutorStep());
}
DESCRIBE(BT_DragonResetStep, Touchable) { FIELDS(m_Dragon) }
}
