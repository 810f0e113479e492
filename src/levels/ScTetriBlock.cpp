#include "levels/ScTetriBlock.h"
#include "engine/Engine.h"
#include "engine/drawing/Animator.h"
#include "engine/objects/Scenes.h"
#include "foundation/sound/SoundMgr.h"
#include "levels/LevelGenerator.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/receptors/ReceptorContainers.h"

namespace Veltrix::Duvorov::Core::Menus {
RESETS(ScTetriBlock::IntroCameraDirection)

void ScTetriBlock::Start()
{
    m_NSDS = NumSceneDirectoryServices::Instance;
    BaseStart();
    BringBasket();
}
// It hangs where things are taken from one place to another: at home, and at the end of a row of rooms
void ScTetriBlock::BringBasket()
{
    auto& levels = LevelGenerator::Instance();
    bool atHome = Scenes::Active()->name.find("_Map") != std::string::npos;
    size_t rooms = levels.m_LevelMap[size_t(levels.CurrentMapZ)][size_t(levels.CurrentMapY)].size();
    if (atHome || rooms == size_t(levels.CurrentMapX) + 1) Basket::StartScene();
    else if (auto* basket = Find("Basket")) Destroy(basket);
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
