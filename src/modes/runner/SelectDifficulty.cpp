/*
 * Holds the chosen runner difficulty and rebuilds the level when the choice has changed. The
 * choice is static, so all buttons share it, and SelectOne writes it to the profile. A press only
 * marks and stores it; OnTiretteClose compares it with the difficulty of the last launch and
 * reloads if they differ. A separate slider feeds the runner's speed.
 */
#include "modes/runner/SelectDifficulty.h"
#include "engine/Engine.h"
#include "engine/drawing/Renderer.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/RunnerWinAnim.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;
using Menus::Puzzle::BT_Tirette;
RESETS(SelectDifficulty::m_DifficultyLevel)
RESETS(SelectDifficulty::m_DifficultyLastLaunch)
RESETS(RN_SliderSpeed::Instance)

void SelectDifficulty::InitDifficulty()
{
    auto* profile = ProfileContextManager::Status();
    int stored = profile ? profile->RunnerCurrentDifficulty() : m_DifficultyLevel;
    // Anything outside 0 to 3 becomes 1, so a stored 4 or -1 gives the second difficulty.
    m_DifficultyLevel = stored >= 0 && stored < 4 ? stored : 1;
}
float SelectDifficulty::Getcoeff()
{
    static constexpr float coefficients[] = {0.4f, 0.5f, 1, 1.5f};
    return m_DifficultyLevel >= 0 && m_DifficultyLevel < 4 ? coefficients[m_DifficultyLevel] : 0;
}
void SelectDifficulty::OnTiretteOpen()
{
    DisableAll();
    SelectOne(m_DifficultyLevel, "OnTiretteOpen");
}
void SelectDifficulty::OnTiretteClose()
{
    if (m_DifficultyLevel == m_DifficultyLastLaunch) return;
    // Noted before the reload, so closing again with the same choice does nothing.
    OnLaunchLevel();
    if (auto& levels = RunnerLevelGenerator::Instance) levels->ReLoad();
}
void SelectDifficulty::DisableAll() { if (auto* all = Find("Difficulty_Selecter")) for (auto* sprite : all->AllBelow<SpriteRenderer>()) sprite->SetOn(false); }
void SelectDifficulty::SelectOne(int i, const std::string& methode)
{
    auto* all = Find("Difficulty_Selecter");
    // Children are numbered from one: i = 0 lights "Niv1". This only switches a mark on, so
    // callers run DisableAll first.
    auto* chosen = all ? all->Child("Niv" + std::to_string(i + 1)) : nullptr;
    if (auto* sprite = chosen ? chosen->Get<SpriteRenderer>() : nullptr) sprite->SetOn(true);
    m_DifficultyLevel = i;
    bool isWon = RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying;
    // The curtain's own opening must not send it up again, and during the win it stays where it
    // is.
    if (methode != "OnTiretteOpen" && !isWon && BT_Tirette::Instance) BT_Tirette::Instance->SetState(BT_Tirette::State::Up);
    if (auto* profile = ProfileContextManager::Status()) profile->SetRunnerCurrentDifficulty(i);
    if (BT_ListPuzzle::Inst) BT_ListPuzzle::Inst->RefreshCurrentCat();
}
void SelectDifficulty::PointerDown()
{
    DisableAll();
    SelectOne(m_Difficulty, "PointerDown");
}

void RN_SliderSpeed::Created()
{
    Instance = this;
    // The slider takes over the runner's speed first, since Frame then writes the slider's value
    // back.
    if (m_Slider && NewPerso::Instance) m_Slider->SetValue(NewPerso::Instance->m_SpeedX);
}
// Waits for the intro, which needs a speed of 0.
void RN_SliderSpeed::Frame() { if (auto& perso = NewPerso::Instance; m_Slider && perso && !perso->m_IntroAnimIsPlaying) perso->m_SpeedX = m_Slider->Value(); }
DESCRIBE(SelectDifficulty, Component) { FIELDS(m_Difficulty) }
DESCRIBE(RN_SliderSpeed, Component) { FIELDS(m_Slider) }
}
