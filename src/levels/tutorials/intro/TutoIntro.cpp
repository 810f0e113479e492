/*
 * Runs the first lesson as a chain of numbered steps. Start goes to step 0, or straight to 15 when
 * the lesson is done already or there is no status to ask. Each frame Teach looks at the current
 * step and at the rods in the scene and asks StepManager for the next one; Remind then speaks a
 * hint when a step drags on. At step 14 EndTutorial stores the result and may wait for a rating
 * request before TutorialComplete goes to 15.
 */
#include "levels/tutorials/intro/TutoIntro.h"
#include "creatures/Voice.h"
#include "creatures/rules/RlEat.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/tutorials/IGoalBiggerZone.h"
#include "levels/tutorials/TutoOneEatOne.h"
#include "levels/tutorials/TutoSlice.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core {
RESETS(TutoIntro::Instance)
constexpr float OnTheFloor = -4.48f;                       // a 1 that stands is lower
constexpr float OutOfSight = -6;
constexpr float AtRest = 0.9f;

// ---- who is there -------------------------------------------------------------------------------------------
int TutoIntro::countBlocks(int v) { return int(std::ranges::count(FindAll<BT_TetriBlock_Item>(), v, &BT_TetriBlock_Item::m_Value)); }
int TutoIntro::countBlocksMinOf(int v) { return int(std::ranges::count_if(FindAll<BT_TetriBlock_Item>(), [v](auto* rod) { return rod->m_Value >= v; })); }
void TutoIntro::ClearText() { for (auto* text : FindAll<FadeOutAlpha>()) text->Go(); }

// ---- start -----------------------------------------------------------------------------------------------------
void TutoIntro::Start()
{
    ITutoIntro::Instance = Instance = this;
    StepM = object().Get<TetriBlock::StepManager>();
    // askMode is static and WaitAndSet refuses a step that isn't higher: with 14 left from an
    // earlier run, the request for step 1 would be ignored.
    TetriBlock::StepManager::askMode = 0;
    StepM->SetMode(-1);
    CheckTutorialIsComplete();
}
void TutoIntro::CheckTutorialIsComplete()
{
    auto* status = ProfileContextManager::Status();
    if (status && !status->TutorialDone()) StartTutorial();
    else SkipTutorial();
}
void TutoIntro::SkipTutorial()
{
    if (auto& shown = TutoDone; !shown.empty()) if (auto& one = shown[size_t(Random::Shared().Int(0, int(shown.size())))]) one->SetActive(true);
    StepM->SetMode(15);
    SoundMgr::PlayMusic("Sound/boucleGen", 0.6f);
}
void TutoIntro::StartTutorial()
{
    soundAmbiance = SoundMgr::PlaySoundOnCam("Sound/Ambiance/ambiance", 0.3f, true);
    SoundMgr::PlaySoundOnCam("Sound/bzoing2", 0.4f);
    if (m_TXTPlay) m_TXTPlay->SetActive(true);
    StepM->SetMode(0);
}

// ---- the lesson ------------------------------------------------------------------------------------------------
void TutoIntro::Frame()
{
    Teach();
    // Teach comes first: when it has called EndTutorial, which lists the rods and switches the
    // limit off, they start to leave in the same frame.
    if (leftLimit && !leftLimit->IsActiveInTree()) makeLeavingMozzles();
    Remind();
}
// From top to bottom as the child meets it. One that goes on at once lets the next begin in the same frame.
void TutoIntro::Teach()
{
    bool someoneHungers = !FindAll<Tuto::TutoOneEatOne>().empty(), someoneWaitsForTheCut = !FindAll<Tuto::TutoSlice>().empty();
    // Reads the step anew at each call: after goesOnTo(2) in step 1, is(2) is already true below,
    // while next changes the step only after its wait.
    auto is = [this](int step) { return StepM->CurrentMode == step; };
    auto next = [this](int step, float seconds) { StepM->WaitAndSet(seconds, step); };
    auto goesOnTo = [this](int step) { StepM->SetMode(step); };
    auto sound = [](const char* path) { SoundMgr::PlaySoundOnCam(path, 0.4f); };

    if (is(0)) next(1, 3);
    if (is(1)) {                                           // a creature falls from the sky, and a hand taps it
        sound("Sound/chuteLongueRebond");
        if (tutoClicFirstMozzle) tutoClicFirstMozzle->Activate();
        goesOnTo(2);
    }
    if (is(2)) next(3, 2.1f);
    if (is(3)) {
        makeJumpingMozzle();
        next(4, 15);
    }
    if (is(4)) {                                           // another one, to be eaten
        sound("Sound/INTNUM_wistle_down_02");
        goesOnTo(5);
    }
    if (is(5)) next(6, 0.4f);
    if (is(6)) {
        makeJumpingMozzle();
        if (countBlocks(2) != 0 && !someoneHungers) next(7, 2);
    }
    if (is(7)) {                                           // two more
        sound("Sound/INTNUM_wistle_down_02");
        goesOnTo(8);
    }
    if (is(8)) next(9, 0.5f);
    if (is(9)) ShowEatingToWhoStops(someoneHungers);
    // next raises askMode to 10 at once, so the sound is played once although the 4 stays there
    // during the wait.
    if (is(9) && countBlocks(4) != 0 && !someoneHungers && StepM->askMode < 10) {
        sound("Sound/bzoing2");
        next(10, 1.5f);
    }
    if (is(10) && countAllBlocks() > 1) next(11, 0.3f);    // the 4 was cut
    if (is(11) && !someoneWaitsForTheCut) next(12, 2);
    if (is(12)) {                                          // a pipe to build a ten from
        if (m_Toolbox) m_Toolbox->SetActive(true);
        if (auto& goal = IGoalBiggerZone::Instance) {
            goal->autorepop = false;
            goal->LaunchAnimationGoIn();
        }
        goesOnTo(13);
    }
    if (is(13)) ShowEatingToWhoPiles();
    if (is(6) || is(9) || (m_ShowsEating && m_ShowsEating->IsActiveInTree())) for (auto* rod : FindAll<BT_TetriBlock_Item>()) RlEat::EatFromHead(*rod);
    if (is(13) && (countBlocksMinOf(10) > 0 || countAllBlocks() == 0)) {
        if (auto& goal = IGoalBiggerZone::Instance) goal->LaunchAnimationGoOut();
        next(14, 1);
    }
    // The step remains 14 until TutorialComplete, so the flag keeps EndTutorial from running again
    // in each frame of the rating request.
    if (is(14) && !waitsForRating) EndTutorial();
    if (is(15)) makeDancingMozzles();
}

// m_GO must hold at least ten entries. With the step begun at 20 and a hungry creature last seen
// at 27, the mole appears after 31.
void TutoIntro::ShowEatingToWhoStops(bool someoneHungers)  // with two 2s, or a 3 and a 1
{
    constexpr float aWhile = 4;
    if (someoneHungers) fedSince = Now();
    auto& step = StepM->m_GO[9];
    if (auto* mole = step ? step->Child("Mole") : nullptr; mole && Now() > std::max(fedSince, StepM->StartModeTime) + aWhile) mole->SetActive(true);
}
void TutoIntro::ShowEatingToWhoPiles()
{
    constexpr float aWhile = 1.5f, half = 1.8f, aside = 3.4f;
    auto rods = FindAll<BT_TetriBlock_Item>();
    // A frame in which no rod stands on another restarts the count, so a pile must last 1.5
    // seconds on end.
    if (std::ranges::none_of(rods, [](auto* rod) { return RlEat::WhoStandsOn(*rod); })) pileSince = Now();
    if (!m_ShowsEating || m_ShowsEating->IsActive() || Now() <= pileSince + aWhile) return;
    // Cells that the mole would cover at x. With the mole at 2, a single rod of 3 at 2.5 gives 3
    // there and 0 at 5.4, so the mole moves aside; on a tie it stays.
    auto hidden = [&](float x) {
        int cells = 0;
        for (auto* rod : rods) if (std::fabs(rod->object().Position().x - x) < half) cells += rod->m_Value;
        return cells;
    };
    if (float x = m_ShowsEating->Position().x; hidden(x + aside) < hidden(x)) m_ShowsEating->Move({aside, 0, 0});
    m_ShowsEating->SetActive(true);                        // it stays: the child takes the pile apart to do the same
}

// ---- its end ----------------------------------------------------------------------------------------------------
void TutoIntro::EndTutorial()
{
    if (soundAmbiance) soundAmbiance->Pause();
    SoundMgr::PlayMusic("Sound/boucleGen", 1);
    if (leftLimit) leftLimit->SetActive(false);
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) m_LMozzleToEject.push_back(rod);
    auto* status = ProfileContextManager::Status();
    // Read before the flag is set below, because a rating is asked for only the first time.
    bool isFirstTime = status && !status->TutorialDone();
    if (isFirstTime) {
        status->SetTutorialDone(true);
        ProfileContextManager::Instance->dataStorageManager->PersistChanges();         // the app may be killed at any time
    }
    auto* layer = AppContextLayerHelper::API();
    if (isFirstTime && layer && layer->CanShowRateAppDialogAfterTutorial()) Detach(AskForRating());
    else TutorialComplete();                               // also if another device has told meanwhile that the lesson is done
}
Task<> TutoIntro::AskForRating()
{
    // waitsForRating records that this object has blocked the touches, so Destroyed lifts the
    // block only in that case.
    TouchManager::m_BlockInput = waitsForRating = true;
    // A failed request is only logged, and the lesson then ends as it does after an answer.
    try {
        auto request = AppContextLayerHelper::API()->RequestRateApp();
        co_await request;
        Log::Info("requesting review result: answered");
    } catch (const std::exception& e) { Log::Error(std::string("exception requesting review: ") + e.what()); }
    if (!std::exchange(waitsForRating, false)) co_return;  // the child has left
    TouchManager::m_BlockInput = false;
    TutorialComplete();
}
// m_BlockInput is static: left set, it would go on blocking input after this object is gone.
void TutoIntro::Destroyed() { if (std::exchange(waitsForRating, false)) TouchManager::m_BlockInput = false; }
void TutoIntro::TutorialComplete()
{
    // SetMode doesn't report step 15, so the last reported step has to be won here.
    StepM->SetMode(15);
    if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();
}

// ---- the creatures move by themselves -------------------------------------------------------------------------------
static bool NowAndThen() { return Random::Shared().Int(0, 30) == 0; }
static void Jump(BT_TetriBlock_Item& rod, int aside)
{
    rod.m_Rigidbody->AddForce({float(Random::Shared().Int(-aside, aside)), float(Random::Shared().Int(150, 200))});
    SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.1f);
}
static bool IsFree(const BT_TetriBlock_Item& rod) { return rod.m_Rigidbody && !rod.m_Rigidbody->kinematic; }
// A rod in motion gets no further push until it is slower than 0.9, or the forces of successive
// frames would add up.
static bool StandsStill(const BT_TetriBlock_Item& rod) { return IsFree(rod) && rod.m_Rigidbody->velocity.Length() < AtRest; }

void TutoIntro::makeJumpingMozzle()
{
    auto rods = FindAll<BT_TetriBlock_Item>();
    // Only the last rod found may jump, and only while it is low enough to be standing; the check
    // for an empty list must come before back().
    if (NowAndThen() && !rods.empty() && rods.back()->object().Position().y < OnTheFloor && IsFree(*rods.back())) Jump(*rods.back(), 25);
}
void TutoIntro::makeDancingMozzles()
{
    auto rods = FindAll<BT_TetriBlock_Item>();
    if (!NowAndThen() || rods.empty()) return;
    auto& rod = *rods[size_t(Random::Shared().Int(0, int(rods.size())))];
    if (StandsStill(rod)) Jump(rod, 5);
}
void TutoIntro::makeLeavingMozzles()
{
    for (auto& rod : m_LMozzleToEject) {
        if (!rod) continue;
        // The push is repeated whenever the rod is nearly at rest, so one that gets stuck on its
        // way is set going again.
        if (StandsStill(*rod)) rod->m_Rigidbody->AddForce({-850, float(Random::Shared().Int(80, 100))});
        if (rod->object().Position().x >= OutOfSight) continue;
        rod->Destroy(false);
        // Cleared here and erased after the loop, because erasing inside it would invalidate the
        // range being walked.
        rod = nullptr;
    }
    std::erase_if(m_LMozzleToEject, [](auto& rod) { return !rod; });
}

// ---- spoken hints, for a child that hesitates ----------------------------------------------------------------------
void TutoIntro::Remind()
{
    // Five seconds are free, then periods of ten are counted: tick must exceed the 0 that SetMode
    // stores, so the first hint is due 15 seconds into the step.
    float waited = Now() - StepM->StartModeTime - 5, tick = std::floor(waited / 10);
    if (waited <= 0 || tick <= lastTick || Voice::IsSaying()) return;
    // With waited at 12 this stores 1 and the next hint is due at 20; with 17 it stores 2 and the
    // next is due at 30.
    lastTick = std::round(waited / 10);                    // a late one stands for the next, too
    if (auto voice = getCurrentVoice(); !voice.empty()) Detach(PlayTutorialVoiceOver(voice));
}
std::string TutoIntro::getCurrentVoice() const
{
    int step = StepM->CurrentMode;
    auto* speech = ProfileContextManager::Speech();
    // Once a later step has been asked for, the hint would come too late. The steps with hints are
    // entered through WaitAndSet, so askMode equals the step until then.
    if (!speech || StepM->askMode != step) return "";
    const char* hint = (step == 6 || step == 9) && FindFirst<Tuto::TutoOneEatOne>() ? "THE MOZZLE IS HUNGRY"
        : (step == 10 || step == 11) && FindFirst<Tuto::TutoSlice>() ? "SLICE THE MOZZLE WITH YOUR FINGER" : nullptr;
    if (hint) for (auto& path : speech->ClipProvider().GetTutorialVoiceoverResourcePaths()) if (path.ends_with(hint)) return path;
    return "";
}
Task<> TutoIntro::PlayTutorialVoiceOver(std::string path) { return Voice::SayHint(std::move(path)); }

DESCRIBE(TutoIntro, Component, ITutoIntro) { FIELDS(TutoDone, m_TXTPlay, m_Toolbox, m_ShowsEating, leftLimit, tutoClicFirstMozzle) }
}
