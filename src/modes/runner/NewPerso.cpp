/*
 * Carries the runner through a level as a state machine: Start, Run, Jump, Fall, GoBack and Win.
 * Frame counts the fingers and places what is drawn; PhysicsStep takes that count, probes the
 * ground, sets the pace by what lies ahead, takes one step of the present state and updates
 * bubble, animation and cloud. Contacts with obstacles raise flags for the next step, while items
 * are taken at once. Jumps, bubble and cloud count from m_StartingJump_GroundHeight. Beyond the
 * flag StartStateWIn stores the stars and tells the list of levels.
 */
#include "modes/runner/NewPerso.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/AnimMozzleWin.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/purse/BT_Purse.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/RunnerEffects.h"
#include "modes/runner/RunnerItems.h"
#include "modes/runner/RunnerLevelGenerator.h"
#include "modes/runner/RunnerWinAnim.h"
#include "modes/runner/ScRunner.h"
#include "modes/runner/SelectDifficulty.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;
using enum InterpolateFct::Equations;
RESETS(NewPerso::Instance)

// ---- the beginning ------------------------------------------------------------------------------------------
static SceneObject* Named(const SceneObject& in, const char* name)
{
    SceneObject* found = nullptr;
    in.EachBelow(true, [&](const SceneObject& o) { if (o.Name() != name) return true; found = const_cast<SceneObject*>(&o); return false; });
    return found;
}
template<class T> static T* Named(const SceneObject& in, const char* name) { auto* o = Named(in, name); return o ? o->Get<T>() : nullptr; }

void NewPerso::Created() { Instance = this; }
void NewPerso::Start()                                     // the list of levels is filled by now
{
    m_Animator = object().Below<Animator>(true);
    m_TxtShowTarget = Named<TextLabel>(*m_Phylact, "TxtShowTarget");
    m_Phylact256 = Named(*m_Phylact, "Phylact256");
    m_Phylact256_Quad = m_Phylact256->Child("Phylact");
    m_Phylact256_Patt = m_Phylact256->Child("Patt");
    m_Phylact128 = Named(*m_Phylact, "Phylact128");
    m_Phylact128_Patt = m_Phylact128->Child("Patt");
    m_Cloud = Named(object(), "CloudTest");
    m_CloudTxt = Named<TextLabel>(*m_Cloud, "CloudTxt");
    m_CloudInterTxt = Named<TextLabel>(*m_Cloud, "CloudInterTxt");
    m_Phylact->SetActive(false);
    m_Cloud->SetActive(false);
    SelectDifficulty::InitDifficulty();
    LoadLastLevel();
    SelectStoredInput();
}
void NewPerso::LoadLastLevel()
{
    auto* list = BT_ListPuzzle::Inst.get();
    auto* profile = ProfileContextManager::Status();
    auto* levels = RunnerLevelGenerator::Instance.get();
    // Past this line and the next, list can't be null: without one, either the next level is
    // loaded here, or levels is null and the method ends.
    if (levels && !list) return levels->LoadNext();
    if (!profile || !levels || profile->LastRunnerPlayed().empty()) return;
    auto name = profile->LastRunnerPlayed();
    // A level that is gone from the list or has no picture gives way to the first open one.
    if (!list->GetPto(name) || !RunnerLevelGenerator::LevelPicture(*list->GetPto(name))) name = BT_ListPuzzle::GetFirstOpenLevelName(Progression::LevelStatus::GameType::Runner);
    if (!list->GetPto(name)) return;
    levels->LoadCSV(list->GetPto(name), list->GetStatus(name));
    levels->WaitingforStart = true;
}
void NewPerso::SelectStoredInput()
{
    // Chooses the stored input mode by calling OnTouchUp of its button, as a touch would. Two
    // buttons are the least, since button 1 is the last resort.
    if (m_BTInput.size() < 2) return;
    auto* profile = ProfileContextManager::Status();
    int stored = profile ? profile->RunnerCurrentInputMode() : 2;
    // An unknown mode becomes 2. With just two buttons that is out of range as well, so chosen
    // stays null and button 1 is taken.
    if (stored < 0 || stored >= int(m_BTInput.size())) stored = 2;
    auto* chosen = stored < int(m_BTInput.size()) ? m_BTInput[size_t(stored)].get() : nullptr;
    if (!chosen || !chosen->IsActive()) chosen = m_BTInput[1].get();
    if (chosen) chosen->OnTouchUp();
    for (auto& button : m_BTInput) if (button) button->m_AllowPopup = true;
}
void NewPerso::Restart()
{
    restart.Stop();
    auto* levels = RunnerLevelGenerator::Instance.get();
    // Heights are one more than the number they stand for: floor 0 gives 1, which the bubble
    // counts as 0.
    m_StartingJump_GroundHeight = float(levels ? levels->GetFloor(0) : 0) + 1;
    auto* actions = NumSceneDirectoryServices::Actions();
    if (actions) actions->Clear();
    object().SetPosition({-3.5f, 4, 0});
    m_State = State::Start;
    m_Bonus = 0;
    m_SpeedY = stepX = m_DurationOfANewJump = 0;
    m_PV = m_StartingPV;
    if (m_Crown) m_Crown->SetActive(SelectDifficulty::m_DifficultyLevel == 3);
    if (m_ambiance) m_ambiance->Restart();
    if (!actions) return;
    auto intro = std::make_shared<ActionSerie>();
    // While m_SpeedX is 0, FallDown adds no speed, so the runner keeps its height during the
    // slide.
    intro->AddAction(ActionDelegate::AtStart([this] { m_IntroAnimIsPlaying = true; m_SpeedX = 0; }));
    auto slide = std::make_shared<ActionInterpolate>(SineEaseIn, -5.5f, 3.7f, 2.5f);
    // A shared pointer held by the slide's own callback would keep the slide alive for good, hence
    // the raw one. Only x is changed; the height is left to FallDown.
    slide->m_UpdateValue += [this, s = slide.get()] { auto at = object().Position(); object().SetPosition({s->GetValue(), at.y, at.z}); };
    intro->AddAction(slide);
    intro->AddAction(ActionDelegate::AtStart([this] { m_IntroAnimIsPlaying = false; }));
    actions->Add(intro);
}

// ---- once per frame -------------------------------------------------------------------------------------------
int NewPerso::CountFinger() const
{
    int count = m_Keyboard_NbFinger;
    if (m_InputStyle == InputStyle::MultiTouch) {
        auto held = [](const Touch& t) { return t.phase == TouchPhase::Moved || t.phase == TouchPhase::Resting; };
        // The finger on the booster is no jump: three fingers with one there make 2. If no touch
        // is counted while isHold is set, the sum is -1, which the clamp turns into 0.
        count = int(std::ranges::count_if(Input::Touches(), held)) - (RunnerBooster::Instance && RunnerBooster::Instance->isHold ? 1 : 0);
    }
    return std::clamp(count, 0, 10);
}
// Physics steps come 50 times a second, pictures 60 times: without this every sixth would stand still
float NewPerso::SeenX() const { return object().Position().x + stepX * (Now() - PhysicsNow()) / PhysicsDuration(); }
void NewPerso::Frame()
{
    m_NbFingerUpdate = CountFinger();
    auto at = object().Position();
    // Half a step after a move of 0.1, the runner is seen 0.05 ahead of its body.
    float seen = SeenX();
    if (m_Picture) m_Picture->SetPosition({seen, at.y, at.z});
    if (m_Shadow) {
        m_Shadow->colour.a = Clamp01(1 - at.y / 20);
        m_Shadow->object().SetPosition({seen, 0.5f, m_Shadow->object().Position().z});
    }
    if (auto* line = object().Get<LineRenderer>()) line->from = {seen, at.y, at.z};
    if (auto* line = m_Cloud->Get<LineRenderer>()) {
        auto cloud = m_Cloud->Position();
        line->from = {cloud.x, cloud.y + 0.2f, cloud.z};
        line->to = {seen, at.y - 0.5f, cloud.z};
    }
    Sound::SetLowPass(!m_Pause, m_ForwardSpeedCoeffSmoothed * 7230.7695f - 7230);
}
void NewPerso::Disabled() { Sound::SetLowPass(false); }

// ---- what is around ---------------------------------------------------------------------------------------------
static float Probe(Vector3 from, Vector2 direction, float gap, float none)
{
    // The rays begin at the runner itself, which must not stop them, nor may what lies in the
    // Bonus layer.
    static const uint32_t solid = ~LayerMask({"Perso", "Bonus"});
    auto hit = Physics::RayXY(from, direction, 100, solid);
    // Gives the height of the runner's middle when it touches: ground at 2 gives 2.5, a ceiling at
    // 6 gives 5.5.
    return hit ? hit->point.y - direction.y * gap : none;
}
float NewPerso::GroundProbe() const
{
    auto p = object().Position() + Vector3{0, 0.5f, 0};
    // The higher of two spots counts, one before and one behind the middle, so the runner stays up
    // on an edge until both have left it. A spot without ground gives -10000 and loses.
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
    auto& smoothed = m_ForwardSpeedCoeffSmoothed;
    // The pace changes by 0.02 a step, so going from 1.2 to 2.5 takes about 65 steps. A rise stops
    // short of its goal; a fall may pass it, say from 1.21 to 1.19 with a goal of 1.2, and then
    // rests there instead of trembling.
    if (smoothed < m_ForwardSpeedCoeff && smoothed + 0.02f <= m_ForwardSpeedCoeff) smoothed += 0.02f;
    else if (smoothed > m_ForwardSpeedCoeff) smoothed -= 0.02f;
}
void NewPerso::AutoZoom(float w)
{
    auto* levels = RunnerLevelGenerator::Instance.get();
    auto* scene = ScRunner::Instance.get();
    if (!levels || !scene) return;
    int x = Truncate(object().Position().x);
    // A running mean in which the old value weighs w times: with w at 59, a value of 4 and a
    // height of 11 give (4 * 59 + 10) / 60 = 4.1. So the zoom glides where the level's height
    // leaps.
    smoothedHeight = (smoothedHeight * w + float(levels->GetHeight(x)) - 1) / (w + 1);
    smoothedFloor = (smoothedFloor * w + float(levels->GetFloor(x))) / (w + 1);
    if (auto* follower = scene->object().Get<CamFollow>()) follower->ZoomState = (smoothedHeight - smoothedFloor) / 2;
}

// ---- one step ------------------------------------------------------------------------------------------------------
void NewPerso::PhysicsStep()
{
    // Without the 0, SeenX would let the picture run ahead of a body that stands still.
    if (m_Pause) { stepX = 0; return; }
    if (m_NbFingerUpdate != m_NbFinger && m_NbFingerUpdate != 0) SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.4f);
    m_NbFinger = m_NbFingerUpdate;
    m_GroundHeight = GroundProbe();
    AutoZoom(59);
    LookAhead();
    // States that don't call Advance leave it at 0, so the picture stays with the body.
    stepX = 0;
    Step();
    if (!m_IntroAnimIsPlaying) ShowBubble();
    DeclareAnimation();
    // An impact that the state didn't use, as in Start or GoBack, lapses here.
    m_ImpactTriggered = false;
    m_GroundHeight = GroundProbe();
    m_LastJumpHeight = GetTarget();
    ImpactEnCours = false;
    // Win is excluded, or the victory would be counted again in later steps.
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
    if (m_ImpactTriggered) StartImpact();
    else if (m_NbFinger > 0) {
        // Has to be set before EnterJump, which copies it into the tower.
        m_StartingJump_GroundHeight = m_GroundHeight;
        EnterJump();
    } else if (object().Position().y - m_GroundHeight > 0.1f) EnterFall();
}
void NewPerso::StepJump()
{
    Advance();
    ComputeCubes();
    m_hasJustJumped = false;
    // 0 means that the clock hasn't begun; it starts with the first step of the jump. After a
    // short tap at second 10 the runner keeps its height until 10.1, or until 11.3 where the key
    // needn't be held.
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
    // Once the runner is 0.8 below its base, new fingers count from the ground beneath: with a
    // base of 4 and ground at 1, the base becomes 1 below 3.2.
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
    // The way back can end only after a step without a new contact.
    if (!ImpactEnCours) GoBackCanStop = true;
    if (m_NbFinger > 0) JumpToTargetY();
    else {
        FallDown();
        if (Landed()) m_StartingJump_GroundHeight = m_GroundHeight;
    }
    if (MoveBack() || !GoBackCanStop) return;
    if (m_NbFinger > 0) JumpAgain();
    else if (Landed()) EnterRun();
    else EnterFall();
}
// FallDown stops 0.001 above the ground, well within this margin.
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
    // Expects at least one finger, as the delay is divided by the square of their number.
    JumpAgain();
    auto& tower = m_JumpAnim;
    tower.m_TimeStart = Now();
    // Cube k is due after m_TimeDelayRef * (k / n) * (k / n) for n fingers, so a tall tower is
    // finished in about the same time as a low one.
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
    // m_SpeedY is a distance per step, not per second. It grows with m_SpeedX, so a faster runner
    // also falls faster.
    m_SpeedY = std::min(m_SpeedYMax, m_SpeedY + m_AccY * PhysicsDuration() * m_SpeedX * 0.5f);
    // However fast the fall, it ends just above the ground instead of passing through it.
    SetHeight(std::max(m_GroundHeight + 0.001f, object().Position().y - m_SpeedY));
}
void NewPerso::JumpToTargetY()
{
    float ceiling = CeilProbe(), ground = GroundProbe(), target = GetTarget();
    // Goes a part of the way in each step: from 1 to a target of 5, with a delay of 3, it comes to
    // 2. The steps shrink as the target nears, and the ceiling cuts them off.
    float y = std::min((object().Position().y * m_DelayToTargetY + target) / (m_DelayToTargetY + 1), ceiling);
    if (y < ground) y = ground + 0.001f;
    SetHeight(y);
    isCeilLocked = y == ceiling && ceiling < target - 0.002f;
    isFloorLocked = std::fabs(y - ground) < 0.002f && ground > target + 0.002f;
    if (std::fabs(y - target) < 0.2f || y < target) m_SpeedY = 0;
    if (target > m_LastJumpHeight) SoundMgr::PlaySoundOnCam("Sound/ploinc", 0.05f);
}

// ---- impacts --------------------------------------------------------------------------------------------------------
static void Effect(const std::shared_ptr<Template>& effect, Vector3 at) { if (effect) DestroyAfter(Copy(effect, at), 10); }
void NewPerso::TriggerBegan(const Contact& c)
{
    auto& o = c.object();
    if (m_Pause || o.Get<RN_Item>()) return;
    // The states act on the first flag in their own step; the second holds MoveBack until
    // PhysicsStep clears it.
    m_ImpactTriggered = ImpactEnCours = true;
}
void NewPerso::StartImpact()
{
    m_ImpactTriggered = false;
    m_DurationOfANewJump = 0;
    // On difficulty 3 an impact costs the whole run. A second one during the wait doesn't begin it
    // anew.
    if (SelectDifficulty::m_DifficultyLevel == 3 && !restart.IsRunning()) restart = Begin(RestartAfterImpact());
    m_State = State::GoBack;
    auto at = object().Position();
    // MoveBack measures from here: after an impact at x 20, with a GoBack_Distance of 2, it goes
    // on until 18.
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
    // A contact on the way back halts the runner, so it isn't pushed through what it met behind.
    if (ImpactEnCours) return false;
    Advance(-1);
    return object().Position().x > OldPosition_GoBack - GoBack_Distance;
}
void NewPerso::LandingEffect()
{
    auto at = object().Position();
    if (StartFallY > at.y + 0.95f) Effect(GroundEffectL, at + Vector3{0.2f, -0.4f, -10});
    SoundMgr::PlaySoundOnCam("Sound/INTNUM_rebondv2_02", 0.1f);
}

// ---- caught -----------------------------------------------------------------------------------------------------------
template<class Item> bool NewPerso::Take(const SceneObject& o, const char* sound, float volume)
{
    auto* item = o.Get<Item>();
    if (!item || !item->m_IsAlive) return false;
    // Cleared at once, since a contact lasts over several steps and the item would be taken again.
    item->m_IsAlive = false;
    item->Explose();
    SoundMgr::PlaySoundOnCam(sound, volume);
    return true;
}
void NewPerso::TriggerLasts(const Contact& c)
{
    if (m_Pause) return;
    static const char* const pings[] = {"Sound/ping1", "Sound/ping2", "Sound/ping3"};
    auto& o = c.object();
    // A runner that falls or goes back passes stars by, and so does one before the first step of
    // its jump. Take isn't called then, so the star stays alive for later. Coins and breakables
    // are taken whatever the state.
    bool catchesStars = m_State == State::Run || (m_State == State::Jump && !m_hasJustJumped);
    if (catchesStars && Take<RN_Stars>(o, pings[Random::Shared().Int(0, 3)], 0.02f)) {
        ++m_Bonus;
        StarParticles(o.Position());
    }
    if (Take<RN_Coin>(o, "Sound/ting4Ok", 0.05f)) if (auto& purse = Menus::Puzzle::BT_Purse::Instance) purse->AddCoin(1, false);
    Take<RN_Breakable>(o, "Sound/goutte", 0.7f);
}
void NewPerso::StarParticles(Vector3 at) const
{
    float v = Random::Shared().Float();
    int n = v > 0.7f ? 4 : v > 0.3f ? 1 : v > 0.1f ? 2 : 3;
    if (auto sparks = Content::Load<Template>("Particles/Particule_" + std::to_string(n))) Copy(sparks, at - Vector3{0, 0, 5});
}

// ---- the tower of cubes -----------------------------------------------------------------------------------------------
void NewPerso::ComputeCubes()
{
    auto& tower = m_JumpAnim;
    int k = tower.m_NbFingerCurrent;
    // The square makes the cubes come slower towards the top: 3 fingers with an m_TimeDelayRef of
    // 0.9 give a delay of 0.1 and cubes after 0, 0.1 and 0.4 seconds. One call shows one cube at
    // most.
    if (k >= tower.m_NbFingerJump || Now() <= tower.m_TimeStart + tower.m_TimeDelay * float(k * k)) return;
    ++tower.m_NbFingerCurrent;
    ShowCube(k);
}
void NewPerso::ShowCube(int k)
{
    auto at = object().Position();
    int value = m_NbFinger > 0 ? m_NbFinger : m_JumpAnim.m_NbFingerJump;           // after a short tap it grows on
    float h = m_JumpAnim.m_HeightStart + float(k), half = float(value) / 2;
    // With NumberKeyboard one cube near the middle bears the number, the one with k = 2 for 4
    // fingers as for 5; with HeadKeyboard each cube does.
    bool isHead = m_InputStyle == InputStyle::HeadKeyboard, isMiddle = half < float(k + 1) && half >= float(k);
    if (m_PrefabShowValue && (isHead || (m_InputStyle == InputStyle::NumberKeyboard && isMiddle)))
        Copy(m_PrefabShowValue, {at.x, h, at.z + 0.1f})->Get<SpriteSelecter>()->SetValue(value, isHead);
    if (m_FakeOne) Copy(m_FakeOne, {at.x, h, at.z + 1.1f})->Get<FakeOneAnimJump>()->m_Color = SWF_Ball::getColor(value);
}
void NewPerso::AnimJump() { Begin(Staircase()); }
Routine NewPerso::Staircase()
{
    // The stairs end at the ceiling if the target lies above it. Both ends and the place are fixed
    // here, though the runner moves on meanwhile.
    int from = Truncate(m_GroundHeight), to = Truncate(std::min(GetTarget(), CeilProbe()));
    auto at = object().Position();
    for (int h = from; h <= to; ++h) {
        if (m_FakeOne) Copy(m_FakeOne, {at.x + float(h - from) * 0.05f * m_SpeedX, float(h), at.z + 1.1f})->Get<FakeOneAnimJump>()->m_Color = SWF_Ball::getColor(to - from);
        co_yield Pause::Time(0.05f);
    }
}
int NewPerso::CountFingerMouse()
{
    // Clicks stand for fingers: three quick ones make 3. The count lasts while the button is held
    // and for m_Mouse_DelayForZero after that.
    if (Input::ButtonWentDown()) ++mouseFingers;
    if (Input::ButtonHeld()) mouseTime = Now();
    if (Now() - mouseTime > m_Mouse_DelayForZero) mouseFingers = 0;
    return mouseFingers;
}

// ---- bubble and base height ---------------------------------------------------------------------------------------------
std::string NewPerso::PrintGraduation_GetText() const
{
    // On ground of height 4 the bubble reads 3; a jump from there with two fingers reads 3+2, and
    // the same jump from height 1 just 2.
    if (m_State == State::Run || m_State == State::Fall) return std::to_string(Round(m_GroundHeight - 1));
    int base = Round(m_StartingJump_GroundHeight - 1);
    if (base == 0) return std::to_string(m_NbFinger);
    return std::to_string(base) + (m_NbFinger != 0 ? "+" + std::to_string(m_NbFinger) : "");
}
int NewPerso::PrintGraduation_GetHeight() const { return Floor((m_State == State::Run || m_State == State::Fall ? m_GroundHeight : GetTarget()) - 1); }
void NewPerso::ShowBubble()
{
    auto text = PrintGraduation_GetText();
    auto* camera = Camera::Main();
    float zoom = std::sqrt(camera->size / 5), scale = 1.25f * zoom;
    m_Phylact->SetLocalScale({scale, scale, 1});
    if (m_State == State::Run) m_HasTouchedGroundOnce = true;
    bool isSeen = text != "0" && m_HasTouchedGroundOnce;
    m_Phylact->SetActive(isSeen);
    if (!isSeen) return;
    float length = float(text.size());
    m_TxtShowTarget->text = text;
    m_Phylact128->SetActive(length <= 2);
    m_Phylact256->SetActive(length > 2);
    if (length > 2) {
        auto size = m_Phylact256_Quad->LocalScale();
        auto at = m_Phylact256_Quad->LocalPosition();
        m_Phylact256_Quad->SetLocalScale({length / 1.75f, size.y, size.z});
        m_Phylact256_Quad->SetLocalPosition({(length / 1.75f - 1.5f) * -0.3f - 1.45f, at.y, at.z});
    }
    // Below the upper edge of the view; the tail goes on pointing at the runner
    float c = std::min(0.0f, camera->object().Position().y + camera->size - 2.5f * zoom - object().Position().y);
    auto* parts = m_Phylact->Parent();
    parts->SetLocalPosition({parts->LocalPosition().x, c, parts->LocalPosition().z});
    // Limits the tail alone, as the bubble has already moved by the whole distance: the tail turns
    // by 40 degrees at most.
    c = std::max(c, -2.0f);
    for (auto* tail : {m_Phylact128_Patt.get(), m_Phylact256_Patt.get()}) {
        tail->SetLocalPosition({tail->LocalPosition().x, -0.25f * c + 0.68f, c < -1 ? 0.01f : -0.01f});        // turned far, only its tip is seen
        tail->SetLocalRotation({0, 0, -20 * c});
    }
}
void NewPerso::ShowCloud()
{
    auto at = m_Cloud->Position();
    float base = m_StartingJump_GroundHeight, y = object().Position().y;
    m_Cloud->SetActive(base > 1);
    // A base of 1 is the number 0, which needs no cloud.
    if (base <= 1) return m_Cloud->SetPosition({at.x, -2, at.z});
    if (at.Length() < 0.1f) at = object().Position();
    // In Run the cloud closes half the gap per step, from 2.1 to 3.1 with a base of 5; in other
    // states it is there at once.
    at.y = m_State == State::Run ? (at.y + base - 0.9f) / 2 : base - 0.9f;
    m_Cloud->SetPosition(at);
    m_CloudTxt->text = std::to_string(Round(base - 1));
    bool between = m_NbFinger > 0 && y > at.y + 1;
    m_CloudInterTxt->object().SetActive(between);
    if (!between) return;
    m_CloudInterTxt->text = "+" + std::to_string(m_NbFinger);
    m_CloudInterTxt->object().SetPosition({at.x + 0.35f, (at.y + y) / 2, m_CloudInterTxt->object().Position().z});
}
void NewPerso::DeclareAnimation()
{
    static const char* const names[] = {"StateJump", "StateRun", "StateJump", "StateFall", "StateGoBack", nullptr};
    if (m_State == m_LastState) return;
    // Used for the old state first, then for the new one: if both share a name, the other order
    // would leave it switched off.
    auto set = [&](State s, bool on) { if (auto* name = names[int(s)]; name && m_Animator) m_Animator->SetBool(name, on); };
    set(m_LastState, false);
    set(m_State, true);
    m_LastState = m_State;
}

// ---- the flag -----------------------------------------------------------------------------------------------------------
int NewPerso::GetNbStarWin() const
{
    // Goes first, so a level without bonuses gives 3 stars and there is no division by 0.
    if (m_Bonus == GetMaxBonus()) return 3;
    float share = float(m_Bonus) / float(GetMaxBonus());
    return share > Threshold2 ? 2 : share > Threshold1 ? 1 : 0;
}
static std::string CodeText(int code)
{
    auto text = std::to_string(code);
    // A code has one digit per difficulty, 0 to 3 for the stars or 9, which counts as none. What
    // doesn't fit, such as 12 or 4999, reads as 9999.
    bool isCode = text.size() == 4 && std::ranges::all_of(text, [](char c) { return (c >= '0' && c <= '3') || c == '9'; });
    return isCode ? text : "9999";
}
int NewPerso::GetNbrStarFromStarCode(int code, int difficulty)
{
    char digit = difficulty >= 0 && difficulty < 4 ? CodeText(code)[size_t(difficulty)] : '9';
    return digit == '9' ? 0 : digit - '0';
}
int NewPerso::SetNbrStarToStarCode(int code, int difficulty, int stars)
{
    auto text = CodeText(code);
    // 9999 with 2 stars on difficulty 1 becomes 9299.
    if (difficulty >= 0 && difficulty < 4) text[size_t(difficulty)] = std::to_string(stars)[0];
    return std::stoi(text);
}
void NewPerso::StartStateWIn()
{
    auto& levels = *RunnerLevelGenerator::Instance;
    auto status = levels.m_CurrentStatus;
    auto* list = BT_ListPuzzle::Inst.get();
    int difficulty = SelectDifficulty::m_DifficultyLevel;
    using State = Progression::LevelStatus::State;
    std::string level = status ? status->m_Filename : "";
    if (list && status && list->GetCatIndex(level) >= 0) list->SetCategorie(list->GetCatIndex(level), false);      // rows and columns are those of the page shown
    struct Finished { bool row, column, page, all; };
    // Called before and after the level is marked as done, so that only what this win completed is
    // reported. Without a list or a status it is all false.
    auto finished = [&]() -> Finished {
        if (!list || !status) return {};
        auto isDone = [](auto& s) { return s->m_State == State::Done; };
        return {list->IsCompete(level, true, false, false), list->IsCompete(level, false, true, false), list->IsCompete(level, false, false, true), std::ranges::all_of(list->GetCurrentCatStatus(), isDone)};
    };
    auto before = finished();
    // Has to be read before the status is set to Done.
    bool isFirst = status && status->m_State != State::Done;

    SoundMgr::PlaySoundOnCam("Sound/tuyauOk", 0.4f);
    if (auto& cheer = AnimMozzleWin::Instance) cheer->ComputeEndAction();
    // The full name is needed, as State means the status of a level in this method.
    m_State = NewPerso::State::Win;
    m_DurationOfANewJump = 0;
    auto at = object().Position();
    Effect(FireWorks, {at.x + 3, std::max(7.0f, at.y + 2), at.z - 5});
    if (auto* profile = ProfileContextManager::Status()) {
        profile->WinRunner(difficulty, int(m_InputStyle));
        profile->Save();
    }
    int stars = GetNbStarWin();
    if (status) {
        status->m_State = State::Done;
        // The best result stays: two stars don't replace three.
        if (GetNbrStarFromStarCode(status->m_NbrStars, difficulty) < stars) status->m_NbrStars = SetNbrStarToStarCode(status->m_NbrStars, difficulty, stars);
    }
    if (list && status) {
        if (stars >= 1 && levels.m_CurrentPto) list->UnlockXNextLevel(level, levels.m_CurrentPto->m_GainLevel);
        else list->Save();
    }
    object().SetActive(false);
    auto now = finished();
    // list is read only if eye is true, which can't be without a list.
    bool eye = now.all && !before.all, tutorial = eye && list->m_CurrentCategorie == 0;
    if (auto& win = RunnerWinAnim::Instance) win->Begin(eye);
    if (list && status) list->PuzzleIsDone(level, isFirst, now.row && !before.row, now.column && !before.column, now.page && !before.page, eye, tutorial);
    if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();
}

DESCRIBE(NewPerso, Component)
{
    FIELDS(m_Pause, ChocEffect, GroundEffectL, FireWorks, m_Shadow, m_ambiance, m_StartingPV, m_SpeedX, m_SpeedYMax, m_AccY, m_DelayToTargetY, GoBack_Distance, m_Crown, m_Phylact,
        m_State, m_PV, m_Bonus, m_NbFinger, m_GroundHeight, m_StartingJump_GroundHeight, m_InputStyle, m_Keyboard_NbFinger, m_BTInput, m_FakeOne, m_PrefabShowValue, m_MatLine,
        m_ForwardSpeedCoeffSmoothed, m_Picture)
}
}
