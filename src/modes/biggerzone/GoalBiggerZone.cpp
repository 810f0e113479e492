/*
 * Leads the tower mode through its stages, from entering a level to celebrating its heights. Frame
 * moves the pipe, has the rods eat from the head, places the button and garland by the target,
 * then tests the goal and the tens. NextState changes the stage and slides the pipe out;
 * UpdateAnim refreshes it out of sight and brings it back. The slide methods share m_StartTime,
 * where -1 means that nothing moves.
 */
#include "modes/biggerzone/GoalBiggerZone.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/rules/RlEat.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/InterpolateFct.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/widgets/Layout.h"
#include "hub/purse/BT_Purse.h"
#include "modes/biggerzone/BiggerZoneControls.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
constexpr float SlideTime = 2, InPlace = 1, OutOfSight = 1.25f;        // heights on the screen
constexpr float NextStageDelay = 5;
constexpr int StagesPlayed = 30;
RESETS(GoalBiggerZone::Instance)

// ---- the stages -------------------------------------------------------------------------------------------------
std::shared_ptr<Template> GoalBiggerZoneStep::GetRandomReward() const { return m_GOReward.empty() ? nullptr : m_GOReward[size_t(Random::Shared().Int(0, int(m_GOReward.size())))]; }
std::vector<std::shared_ptr<Template>> GoalBiggerZone::GetLGO(const std::vector<std::string>& names)
{
    std::vector<std::shared_ptr<Template>> all;
    for (auto& name : names) if (auto reward = Content::Load<Template>("AccessoiresMozzles/" + name)) all.push_back(reward);
    return all;
}
void GoalBiggerZone::Created()
{
    IGoalBiggerZone::Instance = Instance = this;
    m_LStep.push_back({10, 1, GetLGO({})});
    // The list gets 1 + 100 * 10 = 1001 stages, of which NextState goes through the first 30,
    // since it wraps at StagesPlayed.
    for (int round = 0; round < 100; ++round) for (int given = 1; given <= 10; ++given) m_LStep.push_back({100, given, GetLGO({})});
    lastNextTime = Now();
}
static void EnterLevel(const std::string& level)
{
    auto* reports = ProfileContextManager::Reports();
    if (reports && ScBiggerZone::Instance) reports->EnterALevel("SandBox", ScBiggerZone::Instance->GetCurrentChapter(), level, 0, 0);
}
static void WinLevel() { if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel(); }
void GoalBiggerZone::Start() { if (ScBiggerZone::Instance) EnterLevel("Goto10"); }       // only a level that was entered can be won
void GoalBiggerZone::CleanScene()
{
    for (auto& rod : ScBiggerZone::Global_LTetriBlock_Item()) if (rod) rod->Destroy(false);
}
void GoalBiggerZone::NextState()
{
    // Tested before the step advances: leaving stage 0 keeps its rods for the next stage, leaving
    // a later one clears them.
    if (m_CurrentStep != 0) CleanScene();
    lastNextTime = Now();
    m_CurrentStep = (m_CurrentStep + 1) % StagesPlayed;
    EnterLevel("Goto10");
    m_TargetSize = Step().m_NeededNum;
    if (ScBiggerZone::Instance) ScBiggerZone::Instance->m_State = ScBiggerZone::CamState::Down;
    if (auto reward = Step().GetRandomReward()) Copy(reward, {0, float(m_TargetSize) + 10, 0});
    Slide(InPlace, OutOfSight);
    HasPlayOnce = false;
}

// ---- the pipe comes and goes -----------------------------------------------------------------------------------------
void GoalBiggerZone::Slide(float from, float to)
{
    m_StartTime = Now();
    startVal = from;
    endVal = to;
}
void GoalBiggerZone::LaunchAnimationGoOut() { Slide(InPlace, OutOfSight); }
void GoalBiggerZone::LaunchAnimationGoIn()
{
    if (m_StartTime != -1) return;
    Slide(OutOfSight, InPlace);
    if (!m_ToolBox) return;
    auto at = m_ToolBox->object().Position();
    if (auto sparkle = Content::Load<Template>("Prefab/FXNewTuyau")) Copy(sparkle, at, {}, &m_ToolBox->object());         // it comes down with the pipe
    SoundMgr::PlaySound("Sound/japaneseGong", at, 1);
}
void GoalBiggerZone::UpdateAnim()
{
    if (m_StartTime == -1) return;
    float t = (Now() - m_StartTime) / SlideTime;
    auto* holder = m_ToolBox ? m_ToolBox->object().Parent() : nullptr;
    auto* anchor = holder ? holder->Get<GUIAnchor>() : nullptr;
    // The height bounces from startVal to endVal over SlideTime, and the pass that ends the slide
    // writes endVal itself.
    if (anchor) anchor->m_ViewportPosition.y = t < 1 ? InterpolateFct::BounceEaseOut(t, startVal, endVal - startVal, 1) : endVal;
    if (t <= 1) return;
    // Has to be cleared before LaunchAnimationGoIn, which returns at once while a slide is
    // running.
    m_StartTime = -1;
    if (endVal != OutOfSight) return;
    if (autorepop) LaunchAnimationGoIn();
    if (m_ToolBox) m_ToolBox->Refresh(Step().m_ToolBoxReward);
}

// ---- the goal ----------------------------------------------------------------------------------------------------------
bool GoalBiggerZone::isSomeoneEating()
{
    auto* actions = NumSceneDirectoryServices::Actions();
    return actions && !actions->GetLActFromType<Act_EatBlock>().empty();
}
bool GoalBiggerZone::CheckEndCondition()
{
    auto* rod = ScBiggerZone::Instance ? ScBiggerZone::Instance->getBiggerMozzle() : nullptr;
    // The rod must be tall enough and nearly at rest, below a speed of 0.01, so a tower that is
    // falling or still settling doesn't count.
    if (!rod || !rod->m_Rigidbody || rod->m_Rigidbody->velocity.Length() >= 0.01f || rod->GetFullValue() < Step().m_NeededNum) return false;
    WinLevel();
    return true;
}
void GoalBiggerZone::ShowBTRestart()
{
    // Holds the button back for five seconds after the stage began. Frame calls this again while
    // the goal holds, so the button comes once the time is over; HasPlayOnce keeps the sound to
    // once per stage.
    if (lastNextTime != -1 && Now() - lastNextTime < NextStageDelay) return;
    if (!std::exchange(HasPlayOnce, true)) SoundMgr::PlaySoundOnCam("Sound/yeah", 0.4f);
    if (m_GOBT) m_GOBT->SetActive(true);
}
void GoalBiggerZone::Firework(int i)
{
    if (i == 0) return;
    auto* camera = Camera::Main();
    // For i = 3 the burst is at height 30.6, with one m_Fireworks1 and three m_Fireworks2.
    Vector3 at{camera ? camera->object().Position().x : 0, float(10 * i) + 0.6f, 0};
    if (m_Fireworks1) Copy(m_Fireworks1, at);
    if (m_Fireworks2) for (int n = 0; n < i; ++n) Copy(m_Fireworks2, at);
    SoundMgr::PlaySoundOnCam("Sound/GamePlay/fuzz", 0.4f);
    // The running level is won before the next one replaces it as the current level.
    WinLevel();
    EnterLevel("Goto" + std::to_string(10 * i));
    if (auto* status = ProfileContextManager::Status()) status->SetHasPlayedBiggerZone(true);
    Core::Menus::Puzzle::BT_Purse::KeepAll();
}
void GoalBiggerZone::CelebrateTens()
{
    auto* rod = ScBiggerZone::Instance ? ScBiggerZone::Instance->getBiggerMozzle() : nullptr;
    // While someone eats, lastHeight stays as it is, so tens passed meanwhile are celebrated
    // afterwards.
    if (!rod || isSomeoneEating()) return;
    int height = rod->GetFullValue();
    // Going from 8 to 23 in one step fires for 10 and for 20. lastHeight also follows the tower
    // down, so a ten that is lost and reached again is celebrated again.
    for (int i = 0; i <= 10; ++i) if (lastHeight < 10 * i && height >= 10 * i) Firework(i);
    lastHeight = height;
}
void GoalBiggerZone::Frame()
{
    UpdateAnim();
    // UpdateAnim runs before this test, so a slide goes on during the intro while the goal logic
    // waits.
    if (Scenes::IsActive("ScIntroPuzzle")) return;
    // Loops over a copy, so changes to the shared list while rods are eaten can't invalidate the
    // iteration.
    for (auto& rod : std::vector(ScBiggerZone::Global_LTetriBlock_Item())) if (rod) RlEat::EatFromHead(*rod);      // a pile as high as the garland is one Mozzle
    autorepop = true;
    if (m_ToolBox) m_ToolBox->m_MaxTotalValue = m_TargetSize;
    if (m_GOBT) m_GOBT->SetPosition({-0.07f, std::max(float(m_TargetSize), BiggerGraduationScript::HighestHead) + 0.85f, 10});      // a higher tower doesn't hide it
    if (m_Garland) m_Garland->SetPosition({0, float(m_TargetSize), m_Garland->Position().z});
    // The goal is tested first because CheckEndCondition also reports the win, in the other stages
    // too; the button is for stage 0.
    if (CheckEndCondition() && m_CurrentStep == 0) ShowBTRestart();
    CelebrateTens();
}
DESCRIBE(GoalBiggerZone, Component) { FIELDS(m_ToolBox, m_CurrentStep, m_GOBT, m_Garland, m_TargetSize, m_Fireworks1, m_Fireworks2) }
}
