#include "levels/ScTetriBlock.h"
#include "engine/drawing/Animator.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/receptors/ReceptorContainers.h"

namespace Veltrix::Duvorov::Core::Menus {
void ScTetriBlock::Start()
{
    m_NSDS = NumSceneDirectoryServices::Instance;
    BaseStart();
}
void ScTetriBlock::BaseUpdate()
{
    auto* receptors = m_NSDS ? m_NSDS->Services().TryGet<ReceptorContainers>().get() : nullptr;
    if (m_IsLevelFinished || !receptors || !receptors->AllIsValid()) return;
    m_IsLevelFinished = true;
    SoundMgr::PlaySoundOnCam("Sound/Doors/doorStone", 0.4f);
    for (auto* a : FindAll<Animator>()) a->SetBool("Solved", true);    // who watches cheers: the mole, the way on
}
DESCRIBE(ScTetriBlock, Component) { FIELDS(m_IsLevelFinished) }
DESCRIBE(ScTemplate, ScTetriBlock) { FIELDS(m_CoinCounter) }
}
