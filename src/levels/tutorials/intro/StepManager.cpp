/*
 * Keeps the lesson's current step and moves to another, at once through SetMode or after a pause
 * through WaitAndSet, whose routine ends in SetMode or in a further wait. While a wait runs,
 * askMode holds the step requested and CurrentMode the one still shown. The back key marks the
 * lesson as done and loads another scene.
 */
#include "levels/tutorials/intro/StepManager.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Routine.h"
#include "engine/device/Input.h"
#include "foundation/touch/IHasBackKey.h"
#include "levels/tutorials/intro/TutoIntro.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::TetriBlock {
RESETS(StepManager::Instance)
RESETS(StepManager::askMode)
RESETS(StepManager::askWait)
constexpr int LastStep = 14;                               // of the lesson itself; then the menu is open

static void Report(int step)
{
    auto* reports = ProfileContextManager::Reports();
    if (!reports || step < 1 || step > LastStep) return;
    reports->WinCurrentLevel();
    reports->EnterALevel("Tuto", "Intro", "Step" + std::to_string(step), 0, 0);
}
void StepManager::SetMode(int i)
{
    Report(i);
    CurrentMode = i;
    StartModeTime = Now();
    if (auto& lesson = TutoIntro::Instance) lesson->lastTick = 0;
    // With i = -1 no index matches, so every object is hidden.
    for (size_t j = 0; j < m_GO.size(); ++j) if (m_GO[j]) m_GO[j]->SetActive(int(j) == i);
}
void StepManager::WaitAndSet(float wait, int i)
{
    // TutoIntro asks again in every frame of a step; refusing the same step keeps the running wait
    // from starting over.
    if (i <= askMode) return;
    askMode = i;
    askWait = wait;
    EndRoutines();
    Begin(Go());
}
Routine StepManager::Go()
{
    co_yield Pause::Time(askWait);
    if (askMode == 10 && TutoIntro::countBlocks(4) == 0) WaitAndSet(5, 11);            // it was cut meanwhile
    else if (askMode == 11 && TutoIntro::countBlocksMinOf(2) == 0) WaitAndSet(5, 12);
    else SetMode(askMode);
}
void StepManager::Frame()
{
    auto* status = ProfileContextManager::Status();
    if (!Input::KeyWentDown(Key::Escape) || !status || status->TutorialDone() || ScLoading::loader || IHasBackKey::IsAnyOpen()) return;
    status->SetTutorialDone(true);
    ScLoading::LoadScene("ScIntroPuzzle");
}
DESCRIBE(StepManager, Component) { FIELDS(m_GO, CurrentMode) }
}
