/*
 * Leads a level from the child's arrival to the way out. Created() prepares the room and the
 * camera's entry, and Start() fetches the services and settles the basket. From then on
 * BaseUpdate() checks the goal in each frame and starts StepSuccess() once. In a room that step
 * opens Sortie, and BaseUpdate() waits for the open exit and for the stars to be gone before it
 * starts StepExit(). The two steps meet only through the state of Sortie.
 */
#include "levels/ScTetriBlock.h"
#include "engine/Engine.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "foundation/sound/SoundMgr.h"
#include "levels/LevelGenerator.h"
#include "levels/world/MapLoader.h"
#include "levels/world/waves/DoorWarpScript.h"
#include "levels/world/waves/IntroScroll.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/basket/Basket.h"
#include "sandbox/receptors/ReceptorContainers.h"

namespace Veltrix::Duvorov::Core::Menus {
RESETS(ScTetriBlock::IntroCameraDirection)

static bool SceneHas(const char* part) { return Scenes::Active()->name.find(part) != std::string::npos; }
static GameDesign::IntroScroll* Scroll() { return Camera::Main() ? Camera::Main()->object().Get<GameDesign::IntroScroll>() : nullptr; }

// ---- the child comes -------------------------------------------------------------------------------------------------
void ScTetriBlock::Created()                               // before the room is built: the first of a row exchanges its ends
{
    BaseStart();
    if (MapLoader::IsRoom()) EnterRoom();
}
void ScTetriBlock::Start()
{
    m_NSDS = NumSceneDirectoryServices::Instance;
    object().Add<SoundSource>();
    BringBasket();
    if (SceneHas("_Map")) if (auto* row = Find("/PermaLevel")) Destroy(row);
}
void ScTetriBlock::EnterRoom()
{
    bool isFirst = LevelGenerator::CurrentMapX == 0;
    if (!isFirst) {
        Rocher = Find("rocher");
        Sortie = Find("sortie");
    }
    // Sortie is looked up before it is hidden; the reference kept here is what StepSuccess() later
    // switches on.
    if (auto* hidden = isFirst ? Find("BT_PreviousScene") : Sortie.get()) hidden->SetActive(false);
    if (auto* home = isFirst ? nullptr : Find("WayOut")) home->SetActive(false);           // the arrow at its place leads one room back
    auto* scroll = Scroll();
    if (!scroll || IntroCameraDirection == 0) return;
    if (IntroCameraDirection == -1) scroll->FromRightToCenter();
    else if (isFirst) scroll->FromCenterToRightExit(1);
    else scroll->FromLeftToCenter();
}
// It hangs where things are taken from one place to another: at home, behind doors, and at the end of a row of rooms
void ScTetriBlock::BringBasket()
{
    auto& levels = LevelGenerator::Instance();
    // Read in every scene, at home too, so the current planet and row must always lie within
    // m_LevelMap. In a row of five rooms the last has CurrentMapX 4, and 5 == 4 + 1 keeps the
    // basket.
    size_t rooms = levels.m_LevelMap[size_t(levels.CurrentMapZ)][size_t(levels.CurrentMapY)].size();
    if (SceneHas("_Map") || FindFirst<GameDesign::DoorWarpScript>() || rooms == size_t(levels.CurrentMapX) + 1) Basket::StartScene();
    else if (auto* basket = Find("Basket")) Destroy(basket);
}

// ---- the goal ----------------------------------------------------------------------------------------------------------
bool ScTetriBlock::IsSolved() const
{
    auto* receptors = m_NSDS ? m_NSDS->Services().TryGet<ReceptorContainers>().get() : nullptr;
    bool solved = receptors && receptors->AllIsValid();
    auto* waves = GameDesign::ZombieWaveManager::Instance.get();
    // A finished wave solves the level whatever the receptors hold; otherwise they alone decide.
    if (!waves || !waves->m_Current->IsOver()) return solved;
    // Although the method is const, this changes the wave, so a call to IsSolved() is more than a
    // question.
    waves->m_Current->m_StartTime = -1;
    return true;
}
void ScTetriBlock::BaseUpdate()
{
    // The flag is exchanged only once the goal is reached, so the success runs a single time, even
    // if a receptor is emptied and filled again.
    if (IsSolved() && !std::exchange(m_IsLevelFinished, true)) {
        SoundMgr::PlaySoundOnCam("Sound/Doors/doorStone", 0.4f);
        for (auto* a : FindAll<Animator>()) a->SetBool("Solved", true);            // who watches cheers: the mole, the way on
        Begin(StepSuccess());
    }
    bool isOpen = Sortie && Sortie->IsActive();
    if (isOpen && !goesOn && !Find("/World/Star(Clone)")) {
        goesOn = true;
        Begin(StepExit());
    }
}
Routine ScTetriBlock::StepSuccess()
{
    co_yield Pause::Time(1.2f);
    // Outside the rooms, success ends with the sound and the animations.
    if (!MapLoader::IsRoom() || !Rocher || !Sortie) co_return;
    Rocher->SetActive(false);
    Sortie->SetActive(true);
    auto *end = Find("Max"), *beyond = Find("Max2");
    if (!end || !beyond) co_return;
    // Max limits how far the view scrolls, so the swap opens the part up to Max2. No pause lies
    // between opening Sortie and this, so StepExit() cannot start with the old limit.
    auto at = end->Position();
    end->SetPosition(beyond->Position());
    beyond->SetPosition(at);
}
Routine ScTetriBlock::StepExit()
{
    co_yield Pause::Time(1);
    if (auto* scroll = Scroll()) scroll->FromCenterToRightExit(0.6f);
}
DESCRIBE(ScTetriBlock, Component) { FIELDS(Rocher, Sortie, m_IsLevelFinished) }
DESCRIBE(ScTemplate, ScTetriBlock) { FIELDS(m_CoinCounter) }
}
