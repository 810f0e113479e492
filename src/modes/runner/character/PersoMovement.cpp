/*
 * Moves the runner one physics step at a time and decides which state it is in. PhysicsStep takes
 * over the finger count and the ground height, lets Step handle the current state, then updates
 * animation, bubble and cloud. Contacts come in through TriggerBegan, which just raises flags;
 * PhysicsStep clears them at its end. EnterRun and EnterFall zero the fall speed and the jump
 * clock, so a later jump is timed afresh. Heights are those of the runner's middle, half a unit
 * above what it stands on.
 */
#include "modes/runner/character/NewPerso.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/bodies/Physics.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/level/RunnerItems.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/SelectDifficulty.h"

// Where the runner goes, and what stops it
namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;

// ---- what is around ---------------------------------------------------------------------------------------------
static float Probe(Vector3 from, Vector2 direction, float gap, float none)
{
    // Gives the height the runner's middle has when it touches what was hit: ground with its top
    // at 2 gives 2.5, a ceiling at 6 gives 5.5.
    static const uint32_t solid = ~LayerMask({"Perso", "Bonus"});
    auto hit = Physics::RayXY(from, direction, 100, solid);
    return hit ? hit->point.y - direction.y * gap : none;
}
float NewPerso::GroundProbe() const                        // from its middle: what is higher stands in front of it
{
    auto p = object().Position();
    // One ray near each side, so it still stands while one side is over a gap. The higher ground
    // wins, and -10000 means there is none.
    return std::max(Probe(p + Vector3{0.3f, 0, 0}, {0, -1}, 0.5f, -10000), Probe(p - Vector3{0.45f, 0, 0}, {0, -1}, 0.5f, -10000));
}
float NewPerso::CeilProbe() const
{
    auto p = object().Position();
    return std::min(Probe(p + Vector3{0.45f, 0, 0}, {0, 1}, 0.5f, 10000), Probe(p - Vector3{0.45f, 0, 0}, {0, 1}, 0.5f, 10000));
}
SceneObject* NewPerso::ForwardProbe() const
{
    static const uint32_t others = ~LayerMask({"Perso"});
    auto hit = Physics::RayXY(object().Position(), {1, 0}, 100, others);
    return hit && hit->distance < 10 ? &hit->collider->object() : nullptr;
}
// In line with a star the runner hurries, and near the flag it sprints
void NewPerso::LookAhead()
{
    auto* ahead = ForwardProbe();
    auto is = [&](const char* word) { return ahead && ahead->Name().find(word) != std::string::npos; };
    auto* line = object().Get<LineRenderer>();
    if (is("Flag")) m_ForwardSpeedCoeff = 8;
    else if (is("Bonus") || is("Coin")) {
        m_ForwardSpeedCoeff = 2.5f;
        if (line && ahead->Position().x - object().Position().x < 5) {
            line->SetOn(true);
            line->to = ahead->Position() - Vector3{0.5f, 0, 0};
            if (!m_MatLine.empty()) line->material = m_MatLine[size_t(Floor(Now() * 12)) % m_MatLine.size()];
            if (line->material) line->colour = line->material->colour;
        }
    } else {
        m_ForwardSpeedCoeff = 1.2f;
        if (line) line->SetOn(false);
    }
    if (line && line->to.x < object().Position().x) line->SetOn(false);        // that star is caught, or missed
    auto& smoothed = m_ForwardSpeedCoeffSmoothed;
    // Going up stops before it would pass the wanted value, so the speed doesn't tremble round it;
    // 1.2 to 2.5 takes about 65 steps. Going down may end up to 0.02 below.
    if (smoothed < m_ForwardSpeedCoeff && smoothed + 0.02f <= m_ForwardSpeedCoeff) smoothed += 0.02f;
    else if (smoothed > m_ForwardSpeedCoeff) smoothed -= 0.02f;
}

// ---- one step ------------------------------------------------------------------------------------------------------
void NewPerso::PhysicsStep()
{
    if (m_Pause) { stepX = 0; return; }
    if (m_NbFingerUpdate != m_NbFinger && m_NbFingerUpdate != 0) SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.4f);
    m_NbFinger = m_NbFingerUpdate;
    m_GroundHeight = GroundProbe();
    AutoZoom(59);
    LookAhead();
    stepX = 0;
    Step();
    if (!m_IntroAnimIsPlaying) ShowBubble();
    DeclareAnimation();
    m_ImpactTriggered = false;
    m_GroundHeight = GroundProbe();
    // JumpToTargetY compares its target with this in the next step, and sounds when it has risen.
    m_LastJumpHeight = GetTarget();
    ImpactEnCours = false;
    if (m_Level && object().Position().x > m_Level->m_PosFlag.x && m_State != State::Win) return StartStateWIn();
    ShowCloud();
}
void NewPerso::Step()
{
    switch (m_State) {
    case State::Start:
        FallDown();
        if (Landed()) { LandingEffect(); EnterRun(); }
        return;
    case State::Run: return StepRun();
    case State::Jump: return StepJump();
    case State::Fall: return StepFall();
    case State::GoBack: return StepGoBack();
    case State::Win: return;
    }
}
void NewPerso::StepRun()
{
    ComputeCubes();
    Advance();
    // An impact goes before the fingers. The ground height is from before Advance, so an edge is
    // noticed a step later.
    if (m_ImpactTriggered) StartImpact();
    else if (m_NbFinger > 0) {
        m_StartingJump_GroundHeight = m_GroundHeight;
        EnterJump();
    } else if (object().Position().y - m_GroundHeight > 0.1f) EnterFall();
}
void NewPerso::StepJump()
{
    Advance();
    ComputeCubes();
    m_hasJustJumped = false;
    // Holds the moment of the jump's first step, not a length; 0 means not yet begun. Without
    // fingers the runner keeps its height until the wait below, counted from that moment, is over.
    if (m_DurationOfANewJump == 0) m_DurationOfANewJump = Now();
    // In the first level a tap is enough; whoever has won it holds the key
    bool mustBeHeld = BT_ListPuzzle::Inst && BT_ListPuzzle::Inst->UseSousTirette();
    if (m_ImpactTriggered) StartImpact();
    else if (m_NbFinger > 0) JumpToTargetY();
    else if (Now() - m_DurationOfANewJump > (mustBeHeld ? 0.1f : 1.3f)) EnterFall();
}
void NewPerso::StepFall()
{
    ComputeCubes();
    Advance();
    FallDown();
    // Well below the start of the jump, the base drops to the ground underneath: with a base of
    // 5.5 over ground at 2.5, once the runner is under 4.7.
    if (object().Position().y < m_StartingJump_GroundHeight - 0.8f) m_StartingJump_GroundHeight = m_GroundHeight;
    if (Landed()) {
        LandingEffect();
        m_StartingJump_GroundHeight = m_GroundHeight;
        EnterRun();
    } else if (m_ImpactTriggered) StartImpact();
    else if (m_NbFinger > 0) JumpAgain();
}
void NewPerso::StepGoBack()
{
    // New contacts may still begin right after the impact; a step without one is needed before the
    // state may end.
    if (!ImpactEnCours) GoBackCanStop = true;
    if (m_NbFinger > 0) JumpToTargetY();
    else {
        FallDown();
        if (Landed()) m_StartingJump_GroundHeight = m_GroundHeight;
    }
    // MoveBack is false when the way back is done or a new contact blocks it. Either ends the
    // state, once GoBackCanStop is set.
    if (MoveBack() || !GoBackCanStop) return;
    if (m_NbFinger > 0) JumpAgain();
    else if (Landed()) EnterRun();
    else EnterFall();
}
bool NewPerso::Landed() const { return object().Position().y < m_GroundHeight + 0.05f; }
void NewPerso::SetHeight(float y) const { auto at = object().Position(); object().SetPosition({at.x, y, at.z}); }
void NewPerso::EnterRun()
{
    m_State = State::Run;
    m_SpeedY = m_DurationOfANewJump = 0;
    SetHeight(m_GroundHeight);
}
void NewPerso::EnterFall()
{
    m_State = State::Fall;
    m_SpeedY = m_DurationOfANewJump = 0;
    StartFallY = object().Position().y;
}
void NewPerso::EnterJump()
{
    JumpAgain();
    auto& tower = m_JumpAnim;
    tower.m_TimeStart = Now();
    // ComputeCubes shows cube k after m_TimeDelay * k * k, so 4 fingers give cubes at 0, 1/16,
    // 4/16 and 9/16 of m_TimeDelayRef: a high tower is up in about that time too. The count must
    // be above 0, which StepRun has checked.
    tower.m_TimeDelay = tower.m_TimeDelayRef / float(m_NbFinger * m_NbFinger);
    tower.m_HeightStart = m_StartingJump_GroundHeight;
    tower.m_NbFingerJump = m_NbFinger;
    tower.m_NbFingerCurrent = 0;
}
void NewPerso::JumpAgain()                                 // in the air: without a new tower
{
    m_State = State::Jump;
    m_hasJustJumped = true;
}
float NewPerso::GetFinalSpeed() const { return m_SpeedX * m_ForwardSpeedCoeffSmoothed * (RunnerBooster::Instance ? RunnerBooster::Instance->m_Coeff : 1); }
void NewPerso::Advance(float direction)
{
    stepX = GetFinalSpeed() * PhysicsDuration() * direction;
    object().Move({stepX, 0, 0});
}
void NewPerso::FallDown()
{
    isCeilLocked = isFloorLocked = false;
    // m_SpeedY counts downwards, as a distance per step. It grows with m_SpeedX, so a faster
    // runner also falls faster.
    m_SpeedY = std::min(m_SpeedYMax, m_SpeedY + m_AccY * PhysicsDuration() * m_SpeedX * 0.5f);
    SetHeight(std::max(m_GroundHeight + 0.001f, object().Position().y - m_SpeedY));
}
void NewPerso::JumpToTargetY()
{
    float ceiling = CeilProbe(), ground = GroundProbe(), target = GetTarget();
    // Covers 1 / (m_DelayToTargetY + 1) of the way left in each step: with a delay of 4, from 1
    // towards 6, it gets to 2. The ceiling cuts this short, and the ground has the last word.
    float y = std::min((object().Position().y * m_DelayToTargetY + target) / (m_DelayToTargetY + 1), ceiling);
    if (y < ground) y = ground + 0.001f;
    SetHeight(y);
    // Held down if the ceiling stopped it short of the target, held up if the ground is above the
    // target; ParticleCeil and ParticleFloor show this.
    isCeilLocked = y == ceiling && ceiling < target - 0.002f;
    isFloorLocked = std::fabs(y - ground) < 0.002f && ground > target + 0.002f;
    if (std::fabs(y - target) < 0.2f || y < target) m_SpeedY = 0;
    if (target > m_LastJumpHeight) SoundMgr::PlaySoundOnCam("Sound/ploinc", 0.05f);
}

// ---- impacts --------------------------------------------------------------------------------------------------------
void NewPerso::TriggerBegan(const Contact& c)
{
    auto& o = c.object();
    if (m_Pause || o.Get<RN_Item>()) return;
    m_ImpactTriggered = ImpactEnCours = true;
}
void NewPerso::StartImpact()
{
    m_ImpactTriggered = false;
    m_DurationOfANewJump = 0;
    // At difficulty 3 an impact also starts the level over a moment later; a further impact during
    // that wait doesn't begin a second restart.
    if (SelectDifficulty::m_DifficultyLevel == 3 && !restart.IsRunning()) restart = Begin(RestartAfterImpact());
    m_State = State::GoBack;
    auto at = object().Position();
    OldPosition_GoBack = at.x;
    Effect(ChocEffect, at - Vector3{0, 0, 10});
    GoBackCanStop = false;
    SoundMgr::PlaySoundOnCam("Sound/GamePlay/ploink", 0.1f);
}
Routine NewPerso::RestartAfterImpact()
{
    SoundMgr::PlaySoundOnCam("Sound/pouetdblok", 0.05f);
    co_yield Pause::Time(0.4f);
    Restart();
    if (auto& levels = RunnerLevelGenerator::Instance) levels->ReLoad();
}
bool NewPerso::MoveBack()
{
    if (ImpactEnCours) return false;
    Advance(-1);
    return object().Position().x > OldPosition_GoBack - GoBack_Distance;
}
}
