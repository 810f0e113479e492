/*
 * Prepares the runner, starts its runs, counts fingers and collects what it touches. Start finds
 * the child objects, then settles difficulty, level and input style in that order. Restart resets
 * the run's state and queues an intro that moves the runner in by itself while its speed is 0.
 * Each frame refreshes the finger count before the display, and SeenX estimates the place between
 * two physics steps for the camera. TriggerLasts takes stars, coins and breakables, each item
 * once.
 */
#include "modes/runner/character/NewPerso.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Input.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/purse/BT_Purse.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/level/RunnerItems.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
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
    // Returning false ends the search, so the first match counts; without one the result is null.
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
    // From here on some finds are used without a check: the prefab must keep these names.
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
    // Without a list there is no entry to look up, so the generator picks the level itself.
    if (levels && !list) return levels->LoadNext();
    if (!profile || !levels || profile->LastRunnerPlayed().empty()) return;
    auto name = profile->LastRunnerPlayed();
    // The last level may have left the list or have no picture; then the first open runner level
    // takes its place. If that is not listed either, nothing is loaded.
    if (!list->GetPto(name) || !RunnerLevelGenerator::LevelPicture(*list->GetPto(name))) name = BT_ListPuzzle::GetFirstOpenLevelName(Progression::LevelStatus::GameType::Runner);
    if (!list->GetPto(name)) return;
    levels->LoadCSV(list->GetPto(name), list->GetStatus(name));
    levels->WaitingforStart = true;
}
void NewPerso::SelectStoredInput()
{
    // Button 1 is the last resort, so two are needed. A missing or invalid choice becomes 2, and
    // if that button is absent or inactive, 1: with two buttons, a stored 5 ends at 1.
    if (m_BTInput.size() < 2) return;
    auto* profile = ProfileContextManager::Status();
    int stored = profile ? profile->RunnerCurrentInputMode() : 2;
    if (stored < 0 || stored >= int(m_BTInput.size())) stored = 2;
    auto* chosen = stored < int(m_BTInput.size()) ? m_BTInput[size_t(stored)].get() : nullptr;
    if (!chosen || !chosen->IsActive()) chosen = m_BTInput[1].get();
    if (chosen) chosen->OnTouchUp();
    // Allowed only after the OnTouchUp above, so that restoring the stored choice happens without
    // it.
    for (auto& button : m_BTInput) if (button) button->m_AllowPopup = true;
}
void NewPerso::Restart()
{
    // A restart still waiting would otherwise begin the run a second time.
    restart.Stop();
    auto* levels = RunnerLevelGenerator::Instance.get();
    // One unit above the first floor, or 1 without a level; GetTarget adds the fingers to this
    // height.
    m_StartingJump_GroundHeight = float(levels ? levels->GetFloor(0) : 0) + 1;
    auto* actions = NumSceneDirectoryServices::Actions();
    // Clears earlier actions first, else an unfinished intro would go on moving the runner beside
    // the new one.
    if (actions) actions->Clear();
    object().SetPosition({-3.5f, 4, 0});
    m_State = State::Start;
    m_Bonus = 0;
    // stepX must go too, or SeenX would add the last step of the old run to the new place.
    m_SpeedY = stepX = m_DurationOfANewJump = 0;
    m_PV = m_StartingPV;
    if (m_Crown) m_Crown->SetActive(SelectDifficulty::m_DifficultyLevel == 3);
    if (m_ambiance) m_ambiance->Restart();
    if (!actions) return;
    actions->Add(InOrder({
        Then([this] { m_IntroAnimIsPlaying = true; m_SpeedX = 0; }),
        Tween(SineEaseIn, -5.5f, 3.7f, 2.5f, [this](float x) { auto at = object().Position(); object().SetPosition({x, at.y, at.z}); }),
        Then([this] { m_IntroAnimIsPlaying = false; })}));
}

// ---- once per frame -------------------------------------------------------------------------------------------
int NewPerso::CountFinger() const
{
    // The held key counts unless the style is MultiTouch. There, touches that moved or rest are
    // counted, less one for a held booster: four touches with one on the booster give 3. The clamp
    // catches -1, when the booster is held but no touch is in those phases.
    int count = m_Keyboard_NbFinger;
    if (m_InputStyle == InputStyle::MultiTouch) {
        auto held = [](const Touch& t) { return t.phase == TouchPhase::Moved || t.phase == TouchPhase::Resting; };
        count = int(std::ranges::count_if(Input::Touches(), held)) - (RunnerBooster::Instance && RunnerBooster::Instance->isHold ? 1 : 0);
    }
    return std::clamp(count, 0, 10);
}
int NewPerso::CountFingerMouse()
{
    // Each click adds a finger, and holding the button keeps the count alive. Three quick clicks
    // give 3; more than 0.2 s after the last hold it falls to 0.
    if (Input::ButtonWentDown()) ++mouseFingers;
    if (Input::ButtonHeld()) mouseTime = Now();
    if (Now() - mouseTime > m_Mouse_DelayForZero) mouseFingers = 0;
    return mouseFingers;
}
// Physics steps come 50 times a second, pictures 60 times: without this every sixth would stand still
float NewPerso::SeenX() const { return object().Position().x + stepX * (Now() - PhysicsNow()) / PhysicsDuration(); }
void NewPerso::Frame()
{
    m_NbFingerUpdate = CountFinger();
    ShowPlace();
    // Off during a pause. The value climbs steeply with the smoothed coefficient: about 0.77 at 1,
    // about 7231.5 at 2.
    Sound::SetLowPass(!m_Pause, m_ForwardSpeedCoeffSmoothed * 7230.7695f - 7230);
}
// The filter belongs to the sound as a whole, so it would outlast the runner if it were not
// switched off here.
void NewPerso::Disabled() { Sound::SetLowPass(false); }

// ---- caught -----------------------------------------------------------------------------------------------------------
template<class Item> bool NewPerso::Take(const SceneObject& o, const char* sound, float volume)
{
    // False for another kind of item or one already taken, so a caller can try one kind after
    // another on the same object.
    auto* item = o.Get<Item>();
    if (!item || !item->m_IsAlive) return false;
    // A contact is reported as long as it lasts; without this mark one star would count at every
    // report.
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
    // Just after a jump begins, and in the other states, stars are passed over but stay alive. One
    // still touched when the flag clears can then be caught.
    bool catchesStars = m_State == State::Run || (m_State == State::Jump && !m_hasJustJumped);
    if (catchesStars && Take<RN_Stars>(o, pings[Random::Shared().Int(0, 3)], 0.02f)) {
        ++m_Bonus;
        StarParticles(o.Position());
    }
    // Coins and breakables are taken in any state. Without a purse the coin still vanishes with
    // its sound, but is not added.
    if (Take<RN_Coin>(o, "Sound/ting4Ok", 0.05f)) if (auto& purse = Menus::Puzzle::BT_Purse::Instance) purse->SetCoins(purse->Coins() + 1);
    Take<RN_Breakable>(o, "Sound/goutte", 0.7f);
}

DESCRIBE(NewPerso, Component)
{
    FIELDS(m_Pause, ChocEffect, GroundEffectL, FireWorks, m_Shadow, m_ambiance, m_StartingPV, m_SpeedX, m_SpeedYMax, m_AccY, m_DelayToTargetY, GoBack_Distance, m_Crown, m_Phylact,
        m_State, m_PV, m_Bonus, m_NbFinger, m_GroundHeight, m_StartingJump_GroundHeight, m_InputStyle, m_Keyboard_NbFinger, m_BTInput, m_FakeOne, m_PrefabShowValue, m_MatLine,
        m_ForwardSpeedCoeffSmoothed, m_Picture)
}
}
