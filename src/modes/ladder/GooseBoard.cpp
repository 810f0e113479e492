/*
 * Runs a ladder level: it turns the level's text into parts hanging at heights, watches the rod on
 * the lit spot every frame, and ends with the flag, stars and coins. Start or StartLevel leads to
 * LoadCSV, which clears the board and begins Populate; that fills LConfig, the plan, and then
 * m_LBoardPart, what was built from it. Frame compares the lit rod's value with the one noted
 * before, and a change begins Act, which sets off the part at that height if the rod still stands
 * there. Clear has to come before each build, because routines, camera flags and static counters
 * outlive a level.
 */
#include "modes/ladder/GooseBoard.h"
#include "creatures/Voice.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/rules/RlEat.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/world/ScrollScript.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/content/Types.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/AnimMozzleWin.h"
#include "hub/BubbleGoalScript.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/curtain/MenuP.h"
#include "modes/ladder/GooseCameras.h"
#include "modes/ladder/LadderDisplays.h"
#include "modes/shared/ChapterDecor.h"
#include "shell/ProfileContextManager.h"
#include <algorithm>
#include <charconv>
#include <tuple>

namespace Veltrix::Duvorov {
using PartType = BoardPartConfig::BoardPartType;
using CurtainState = IBT_Tirette::State;
RESETS(GooseBoard::Instance)
constexpr float Reach = 0.45f, Foot = 0.17f;               // of the spot; the height of its plate
constexpr float AboveFlag = 5.6f;                          // as far the view can go on: the curtain's hem hides its upper edge

// ---- the level's text --------------------------------------------------------------------------------------------
static std::vector<std::string> Split(const std::string& text, std::string_view separators)
{
    // Starts with one empty part, so empty text gives one part, not none. Neighbouring separators
    // give empty parts, which keeps the positions: "a;3,,b" split at ";," gives "a", "3", "" and
    // "b".
    std::vector<std::string> parts{""};
    for (char c : text) if (separators.find(c) != separators.npos) parts.emplace_back(); else parts.back() += c;
    return parts;
}
static std::optional<int> WholeNumber(std::string_view text)
{
    // The number has to fill the whole text: "12" and "-3" pass, while "", "12a", " 12" and what
    // doesn't fit an int give nothing.
    int v = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), v);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return v;
}
std::vector<int> BoardPartKey::Heights(const std::string& text)
{
    std::vector<int> heights;
    // What isn't a whole number is dropped without a word: "4&x&9" gives 4 and 9.
    for (auto& part : Split(text, "&")) if (auto h = WholeNumber(part)) heights.push_back(*h);
    return heights;
}
std::shared_ptr<BoardPartConfig> BoardPartConfig::Create(const std::string& type, int height, const std::string& arg, bool showGraduation)
{
    // No type at all counts as the enum's value 0. An unknown one gets 0 in the config too, but
    // leaves known empty, and for that it is refused below.
    auto known = type.empty() ? std::optional<int64_t>(0) : EnumValue(KindOf<BoardPartType>(), type, true);
    auto config = std::make_shared<BoardPartConfig>(BoardPartConfig{height, BoardPartType(known.value_or(0)), arg, showGraduation});
    // An Add needs a number above 0 and a Key at least one readable height; the other kinds take
    // their argument as it is. Callers get null for the rest and have to check for it.
    bool sound = known && (config->m_BoardPart != PartType::Add || WholeNumber(arg).value_or(0) > 0) && (config->m_BoardPart != PartType::Key || !BoardPartKey::Heights(arg).empty());
    if (sound) return config;
    Log::Error("The ladder can't hold \"" + type + ";" + arg + "\" at height " + std::to_string(height) + ": nothing hangs there");
    return nullptr;
}
static bool ShowsNumber(const std::vector<std::string>& fields)
{
    if (fields.size() < 3) return false;
    auto flag = fields[2];
    // Only a to z are raised, independent of the locale. The search then accepts TRUE anywhere in
    // the field, so "True" with a carriage return behind it still counts.
    std::ranges::transform(flag, flag.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return flag.find("TRUE") != flag.npos;
}
void GooseBoard::FillLConfig(const std::vector<std::string>& lines)
{
    // The place of the line is the height: the first one hangs at 1. Skipped lines count as well,
    // so a part on the fifth line is at 5 whatever stands before it. LConfig therefore rises and
    // holds each height at most once.
    for (size_t i = 0; i < lines.size(); ++i) {
        auto fields = Split(lines[i], ";,");
        if (fields.size() < 2 || fields[0].empty() || fields[0] == "Fake") continue;
        if (auto config = BoardPartConfig::Create(fields[0], int(i) + 1, fields[1], ShowsNumber(fields))) LConfig.push_back(config);
    }
}

// ---- a level begins -------------------------------------------------------------------------------------------------
void GooseBoard::Created()
{
    IGooseBoard::Instance = Instance = this;
    ILevelMode::Instance = this;
    // It asks Instance at the time of the call and doesn't hold this. With 5 added and a pipe that
    // has 3 left it answers 3; without a board or a pipe, 0.
    Neighbours::AddedOnBoard = [] {                        // what was swallowed again gives no new ones
        auto* pipe = Instance ? Instance->Pipe() : nullptr;
        return pipe ? std::min(BoardPartAdd::m_TotalAdded, pipe->TotalValue) : 0;
    };
    Neighbours::CameraSequencePlays = Act_GooseIntroCam::IsSomeThingPlaying;
    scmin = Find("SceneMin");
    scmax = Find("SceneMax");
}
void GooseBoard::Start()
{
    m_CoinManager = std::make_shared<Core::Menus::CoinManager>(m_CoinPrefab, m_MenuP.get());
    auto* list = List();
    auto first = list ? list->GetFirstOpenLevelName(LevelStatus::GameType::Goose) : "";
    // Without a list or an open level the board stays empty until StartLevel is called.
    if (first.empty()) return;
    LoadCSV(list->GetPto(first), list->GetStatus(first));
    ShowPage();                                            // the child may have played on another one last time
}
void GooseBoard::Destroyed()
{
    AbortAnim();
    // The hooks and the total don't belong to the object and would outlive it, so they are undone
    // by hand.
    Neighbours::AddedOnBoard = nullptr;
    Neighbours::CameraSequencePlays = nullptr;
    BoardPartAdd::m_TotalAdded = 0;
}
void GooseBoard::StartLevel(const std::string& level)
{
    if (!List()) return;
    // Has to come before the report, which reads the m_CurrentPto set here. The level that Start
    // picks is loaded without a report.
    LoadCSV(List()->GetPto(level), List()->GetStatus(level));
    SendStartLevelAnalytics();
}
BT_Toolbox_Warp* GooseBoard::Pipe() const { return m_ToolBox ? m_ToolBox->object().Below<BT_Toolbox_Warp>() : nullptr; }
void GooseBoard::LoadCSV(std::shared_ptr<LevelPto> level, std::shared_ptr<LevelStatus> status)
{
    // Returns before Clear, so a null level leaves the one being played as it is.
    if (!level) return;
    int category = List() ? List()->GetCatIndex(level->m_Filename) : 0;
    if (auto& decor = ChapterAssetSelecter::Instance) decor->RefreshAsset(category);
    // Stops the routines of the old level first; a Populate still waiting between two parts would
    // otherwise go on building into the new one.
    Clear();
    currentStatus = status;
    m_CurrentPto = level;
    if (auto* profile = ProfileContextManager::Status()) profile->SetGooseMenuCurrentCategory(category);
    auto path = "Goose/CSV/" + level->m_Directory + "/" + level->m_Filename;
    auto text = Content::Load<TextAsset>(path);
    Log::Info("Loading : " + path);
    // The old level is gone by now and m_CurrentPto names the new one, so a missing text leaves an
    // empty board.
    if (!text) return Log::Error("The ladder level " + path + " is missing");
    SoundMgr::PlaySoundOnCam("Sound/INGAME_Bonus_Writing_appear", 0.4f);
    auto* context = ProfileContextManager::Instance.get();
    auto row = context && context->PuzzleDataManager ? context->PuzzleDataManager->GetDataInfoFromLevelName(level->m_Filename) : nullptr;
    if (row && m_ToolBox) {
        m_ToolBox->InitTools({ToolBox::ToolBoxType::RodFaceUSpecific});
        if (auto* pipe = dynamic_cast<BT_ToolBox_Specific*>(Pipe())) {
            pipe->Refresh(row->m_PzlConf->Tlbx.ForcedValue);
            pipe->m_MaxTotalValue = Truncate(row->m_PzlConf->MaxSize);
        }
    }
    Begin(Populate(Split(text->text, "\n")));
}
void GooseBoard::ShowPage() { if (m_Tirette && m_CurrentPto && List()) m_Tirette->ShowPage(List()->GetCatIndex(m_CurrentPto->m_Filename)); }
// Locking switches off the curtain's collider, so it can't be hit while Populate builds.
void GooseBoard::LockCurtain(bool locked) { if (m_Tirette) if (auto* tab = m_Tirette->object().Get<Collider>()) tab->SetOn(!locked); }
Routine GooseBoard::Populate(std::vector<std::string> lines)
{
    // Both ways out of this routine unlock it again. If the routine is cut off at a pause, Clear
    // does it.
    LockCurtain(true);
    auto* lamp = SpotLight ? SpotLight->Below<LightAnimator>(true) : nullptr;
    if (lamp) lamp->Reset();
    co_yield Pause::Time(0.4f);
    LConfig.clear();
    FillLConfig(lines);
    auto goal = std::ranges::find(LConfig, PartType::Goal, &BoardPartConfig::m_BoardPart);
    if (goal == LConfig.end()) {
        Log::Error("The ladder level " + LoadedLevel() + " has no goal");
        LockCurtain(false);
        co_return;
    }
    Config aim = *goal;
    // LConfig rises, so its last entry is the highest. The rungs, the lamp and the upper limit of
    // the view are measured by it.
    cammaxY = LConfig.back()->height;
    if (lamp) lamp->Init(1, float(cammaxY) * 0.1f, 1);
    ShowAllGrads();
    ShowAllValue(lines);
    // UpdateKey marks what keys hide, so it has to run before the open parts are gathered. When
    // the flag itself is hidden, the intro travels to the lowest key instead.
    int firstKey = UpdateKey(), intro = aim->m_IsLocked ? firstKey : aim->height;
    std::vector<Config> open;
    for (auto& config : LConfig) if (!config->m_IsLocked) open.push_back(config);
    for (size_t i = 0; i < open.size(); ++i) {
        CreateBoardPart(open[i]);
        // Shares half a second among the parts, however many there are: ten of them appear 0.05
        // seconds apart.
        co_yield Pause::Time(0.5f / float(open.size()));
    }
    // Comes after the building, since CreateBoardPart hands the flag to the camera action that
    // makes it appear.
    if (auto* actions = NumSceneDirectoryServices::Actions()) actions->Add(std::make_shared<Act_GooseIntroCam>(Camera::Main(), intro));
    LockCurtain(false);
}
BoardPartBase* GooseBoard::CreateBoardPart(const Config& config)
{
    // A part that still hangs gives null, not the part. One that is gone has left an empty Ref in
    // the map and can be built again.
    if (auto known = m_LBoardPart.find(config); known != m_LBoardPart.end() && known->second) return nullptr;       // two keys may name it
    // The template is found by the name of the kind, so a new kind needs one called Itm_ and that
    // name, or nothing is built.
    auto prefab = Content::Load<Template>("Prefab/NewBiggerZone/Itm_" + EnumName(KindOf<PartType>(), int(config->m_BoardPart)));
    if (!prefab) return nullptr;
    // One unit of height is one step of the ladder. As a child of the board, the copy goes when
    // Clear destroys the children.
    auto* made = Copy(prefab, object().Position() + Vector3{0, float(config->height), 0}, {}, &object());
    auto* part = made->Below<BoardPartBase>(true);
    if (auto* adder = dynamic_cast<BoardPartAdd*>(part)) adder->Init(WholeNumber(config->m_Arg).value_or(0));
    if (auto* key = dynamic_cast<BoardPartKey*>(part)) key->Init(config->m_Arg);
    if (config->m_BoardPart == PartType::Goal) {
        if (BubbleGoalScript::Instance) BubbleGoalScript::Instance->Init(config->m_Arg);
        Act_GooseIntroCam::m_BoardPartB = part;
    }
    if (part) m_LBoardPart[config] = part;
    return part;
}
// Locks in the plan what keys name, and answers the height of the lowest key, or 0 without one. A
// key at 3 with "7&9" locks what is planned at 7 and 9; a height where nothing is planned is
// passed over.
int GooseBoard::UpdateKey()
{
    int first = 0;
    for (auto& config : LConfig) {
        if (config->m_BoardPart != PartType::Key) continue;
        if (first == 0) first = config->height;
        for (int h : BoardPartKey::Heights(config->m_Arg)) if (auto hidden = GetBoardPartAtHeight(h)) hidden->m_IsLocked = true;
    }
    return first;
}
GooseBoard::Config GooseBoard::GetBoardPartAtHeight(int h) const
{
    // Searches the plan, so it also finds parts that are locked and not built yet; GetPart looks
    // only among the built ones.
    auto found = std::ranges::find(LConfig, h, &BoardPartConfig::height);
    return found == LConfig.end() ? nullptr : *found;
}
BoardPartBase* GooseBoard::GetPart(int height) const
{
    // A hidden part isn't in the map until it is built, so a rod that reaches its height sets
    // nothing off. A part that is gone gives null as well.
    for (auto& [config, part] : m_LBoardPart) if (config->height == height) return part.get();
    return nullptr;
}

// ---- rungs and numbers ---------------------------------------------------------------------------------------------
void GooseBoard::ShowAllGrads()
{
    // Needs cammaxY from Populate. Both ends are included: 20 gives 21 rungs, from 0 to 20.
    for (int j = 0; GraduationPrefab && j <= cammaxY; ++j) m_Grads.emplace_back(Copy(GraduationPrefab, object().Position() + Vector3{0, float(j), 0}, {}, &object()));
}
void GooseBoard::ShowAllValue(const std::vector<std::string>& lines)
{
    bool any = false;
    // Goes by the raw lines and not by LConfig, so a height can show its number even where nothing
    // hangs.
    for (size_t i = 0; i < lines.size(); ++i) if (ShowsNumber(Split(lines[i], ";,"))) {
        ShowValue(int(i) + 1);
        any = true;
    }
    // The 0 at the ground appears only together with other numbers.
    if (any) ShowValue(0);
}
void GooseBoard::ShowValue(int i)
{
    if (!ValuePrefab || ContainValue(float(i))) return;
    auto* made = Copy(ValuePrefab, object().Position() + Vector3{1.5f, float(i), -2.8f}, {}, &object());
    if (auto* label = made->Below<TextLabel>(true)) label->text = std::to_string(i);
    // Labels share m_Grads with the bare rungs, so ShowOneState and HighlightOneState look for a
    // label on each entry first.
    m_Grads.emplace_back(made);
}
bool GooseBoard::ContainValue(float y) const
{
    return std::ranges::any_of(m_Grads, [=](auto& o) { auto* value = o ? o->template Below<BoardPartValue>(true) : nullptr; return value && value->object().Position().y == y; });
}
// Fires only if the animator isn't in that state already, so that refreshing over and over doesn't
// set it off again.
static void Trigger(Animator& animator, const char* trigger, const char* unlessIn) { if (!animator.IsIn(unlessIn)) animator.Trigger(trigger); }
void GooseBoard::ShowOneState(int i)
{
    for (auto& o : m_Grads) {
        auto* label = o ? o->Below<TextLabel>(true) : nullptr;
        auto* animator = label ? label->object().Above<Animator>() : nullptr;
        if (!animator) continue;
        if (label->text == std::to_string(i)) animator->Trigger("triggerActivated"); else Trigger(*animator, "triggerIdle", "idle");
    }
}
void GooseBoard::HighlightOneState(int i)
{
    for (auto& o : m_Grads) {
        auto* label = o && o->Below<BoardPartValue>(true) ? o->Below<TextLabel>(true) : nullptr;
        auto* animator = label && label->text == std::to_string(i) ? label->object().Above<Animator>() : nullptr;
        if (animator) animator->Trigger("triggerWin");
    }
}
void GooseBoard::HideAllValue() { for (auto& o : m_Grads) if (auto* animator = o ? o->Below<Animator>(true) : nullptr) Trigger(*animator, "triggerIdle", "idle"); }
void GooseBoard::RefreshSleepStatus(int threshold)
{
    // A threshold of 0 also forgets the noted rod. WatchSpot then takes the next one as new, even
    // if it is the same rod with the same value.
    if (threshold == 0) {
        LastSpotlightedFullValue = 0;
        LastSpotlighted = noted = nullptr;
    }
    for (auto& [config, part] : m_LBoardPart) {
        auto* animator = part && config->m_BoardPart != PartType::Key ? part->object().Above<Animator>() : nullptr;
        if (!animator) continue;
        // What the rod has outgrown sleeps: at 5 a part at 4 sleeps, while those at 5 and above
        // stay awake. Keys are left out above.
        if (config->height < threshold) Trigger(*animator, "triggerSleep", "sleep"); else Trigger(*animator, "triggerIdle", "idle");
    }
}

// ---- the lit spot -------------------------------------------------------------------------------------------------------
BT_TetriBlock_Item* GooseBoard::GetSpotLighted()
{
    // More than a question: it also moves the rod it finds, makes it kinematic and may say its
    // number. StandsThere has these effects too, since it calls this.
    if (!SpotLight) return nullptr;
    auto spot = SpotLight->Position();
    BT_TetriBlock_Item* found = nullptr;
    std::vector<BT_TetriBlock_Item*> there;
    // Compared from left to right: a growing rod worth 2 goes before a still one worth 9, then
    // comes the noted one, and only then the higher value.
    auto rank = [this](auto* rod) { return std::tuple(rod->m_CellsToCome > 0, rod == noted.get(), rod->GetFullValue()); };        // nobody takes the place of who grows or stands there: he would be hidden
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) {
        // A rod's position is its middle, so half its value is taken off to reach its foot: one of
        // 6 with its middle at 3 stands at 0. Depth doesn't count.
        if (rod->m_IsTaken || Distance(spot.XY(), rod->object().Position().XY() - Vector2{0, float(rod->m_Value) * 0.5f}) >= Reach) continue;
        there.push_back(rod);
        if (!found || rank(rod) > rank(found)) found = rod;
    }
    if (!found) return nullptr;
    auto* root = found->GetRoot();
    int full = root->GetFullValue();
    // Only the first rod after a reset is announced, because the noted value is 0 only then, and
    // only once it has stopped growing.
    bool isNew = LastSpotlightedFullValue == 0 && found != LastSpotlighted.get() && found->m_CellsToCome == 0;
    if (isNew && !Voice::IsSaying(full)) Voice::Say({std::to_string(full)}, Voice::Option::WIN, full);
    // The root is the top link of a chain, so its middle lies half its own length below the whole
    // height. A chain of 8 with a root of 5 puts it at 8 - 2.5 + 0.17 = 5.67 above the spot, with
    // the other 3 below it.
    Vector3 at = spot + Vector3{0, float(full) - float(root->m_Value) * 0.5f + Foot, 0};
    // Moves it only when it is out of place, and keeps its depth.
    if (auto now = root->object().Position(); !(now.XY() == at.XY())) root->object().SetPosition({at.x, at.y, now.z});
    if (root->m_Rigidbody) root->m_Rigidbody->kinematic = true;
    for (auto* rod : there) {                              // who was put there while he grew doesn't stay hidden behind him: what isn't eaten in a second is pushed aside
        auto* other = rod->GetRoot();
        if (other != root && other->m_Rigidbody && other->m_Rigidbody->kinematic && other->m_KinematicEndTime == -1) other->SetTimedKinematic(1);
    }
    return found;
}
static bool SomebodyEats()
{
    auto* actions = NumSceneDirectoryServices::Actions();
    return actions && !actions->GetLActFromType<Act_EatBlock>().empty();
}
bool GooseBoard::StandsThere(const BT_TetriBlock_Item* rod, int value)
{
    if (!rod || rod->m_IsTaken || SomebodyEats()) return false;
    auto* there = GetSpotLighted();
    // The rod may by now be one link of a chain found by another link. That still counts, as long
    // as the whole is worth the same.
    return there && (there == rod || there->ChainContains(rod)) && there->GetFullValue() == value;
}
Routine GooseBoard::Calm(float seconds)
{
    co_yield Pause::Time(seconds);
    while (SomebodyEats()) co_yield Pause::Frame();
}
Routine GooseBoard::Act(Ref<BoardPartBase> part, Ref<BT_TetriBlock_Item> rod, int value)
{
    co_yield Pause::For(Calm(0.9f));
    // Asked again after the wait, as the rod may have been taken or have grown. If it went from 5
    // to 7, the part at 5 does nothing, and WatchSpot has begun another Act for whatever hangs at
    // 7.
    if (part && StandsThere(rod.get(), value)) part->Action(*rod);
}
// What the scissors cut off stays on its head. Who is put on top of that, or fed to it, has built on the same pile
static std::vector<BT_TetriBlock_Item*> PileOn(BT_TetriBlock_Item& lit)
{
    // The lit rod is at index 0 and the topmost last, so the list is never empty.
    std::vector pile{&lit};
    while (auto* next = RlEat::WhoStandsOn(*pile.back())) pile.push_back(next);
    return pile;
}
static bool SomebodyEatsOn(BT_TetriBlock_Item& lit) { return std::ranges::any_of(PileOn(lit), [&](auto* rod) { return rod != &lit && rod->m_CellsToCome > 0; }); }
static void EatFromPile(BT_TetriBlock_Item& lit, bool isFed)
{
    auto pile = PileOn(lit);
    auto& top = *pile.back();
    top.m_Draged |= isFed;
    // Ties each rod to the one below it, from the top down to index 2. In a pile of four that
    // joins 3 to 2 and 2 to 1; the rod at 1 gets no joint to the lit one, and piles of one or two
    // get none at all.
    if (top.m_Draged) for (size_t i = pile.size(); --i > 1;) pile[i]->GetLowestInChain()->CreateJoint(pile[i - 1]);
    RlEat::EatFromHead(lit);
}
void GooseBoard::WatchSpot()
{
    auto* lit = GetSpotLighted();
    // The noted rod and value are kept while nobody stands there or the rod is held. Lifted and
    // put back with the same value, it doesn't set off its part a second time.
    if (!lit || lit->IsHoldRecurs()) {
        if (m_Selecteur) m_Selecteur->SetPosition({0, -10, 0});
    } else if (SomebodyEats()) pileIsFed |= SomebodyEatsOn(*lit->GetRoot());
    else {
        // The flag was gathered over all the frames of the merge; it is used once here and cleared
        // in the same step.
        EatFromPile(*lit->GetRoot(), std::exchange(pileIsFed, false));
        int value = lit->GetFullValue();
        // Either change is enough: another rod with the same value, or the same rod with a new
        // one. Without this check an Act would begin every frame.
        if (lit != noted.get() || value != LastSpotlightedFullValue) {
            ShowOneState(value);
            RefreshSleepStatus(value);
            if (auto* part = GetPart(value)) {
                SoundMgr::PlaySoundOnCam("Sound/Gameplay/INTNUM_rebondcopain_01", 0.4f);
                if (PrefabBonus) Copy(PrefabBonus, part->object().Position() + Vector3{0, 0, -3});
                Begin(Act(part, lit, value));
            }
        }
        LastSpotlightedFullValue = value;
        noted = lit;
    }
    // Follows the lit rod in every case, even to null, whereas noted changes only when a value was
    // looked at in calm.
    LastSpotlighted = lit;
}

// ---- every frame ----------------------------------------------------------------------------------------------------------
void GooseBoard::Frame()
{
    if (scmin) scmin->SetPosition({-6.1f, 0, 0});
    // A ladder of 20 lets the view go up to 25.6; one of 8 would give 13.6, so 16 is used.
    if (scmax) scmax->SetPosition({6.1f, std::max(16.0f, float(cammaxY) + AboveFlag), 0});
    // The inner max keeps the upper bound from falling below 0, since std::clamp is undefined when
    // its bounds are crossed.
    if (auto* pipe = Pipe()) BoardPartAdd::m_TotalAdded = std::clamp(BoardPartAdd::m_TotalAdded, 0, std::max(0, pipe->TotalValue));
    WatchCoins();
    WatchSpot();
}
void GooseBoard::WatchCoins()
{
    if (!m_CoinManager || !m_Tirette) return;
    int coins = m_CoinManager->GetNbCoin();
    bool isDown = m_Tirette->m_State == CurtainState::Down;
    // A fallen curtain would cover the coins, so they are collected at once. The count was read
    // before this, so it drops to 0 in a later frame at the earliest.
    if (coins > 0 && isDown) m_CoinManager->GetAll();
    KeepCoinsInView();
    // Waits for the step from some coins to none, which happens once per shower. Merely having
    // none wouldn't do, as that would begin the routine every frame.
    if (m_CurrentLevelIsDone && lastcoincount > 0 && coins == 0 && !isDown) Begin(CurtainComes());
    lastcoincount = coins;
}
// The view is at the flag, perhaps high above the ground: its lower edge holds them
void GooseBoard::KeepCoinsInView()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    // The camera's size is half the height of its view: at 20 with size 8 the edge is at 12, and
    // coins below 13 are lifted to 13. With the edge near the ground nothing needs holding.
    float edge = camera->object().Position().y - camera->size;
    if (edge < 0.5f) return;
    for (auto& coin : m_CoinManager->coins) {
        auto* body = coin ? coin->object().Get<Body>() : nullptr;
        auto at = coin ? coin->object().Position() : Vector3{};
        if (!body || at.y >= edge + 1) continue;
        coin->object().SetPosition({at.x, edge + 1, at.z});
        // Only a falling coin bounces: -5 becomes 2, and one already rising keeps its speed.
        if (body->velocity.y < 0) body->velocity.y *= -0.4f;
    }
}
Routine GooseBoard::CurtainComes()
{
    co_yield Pause::Time(3.5f);
    while (m_Tirette && (m_Tirette->m_State == CurtainState::Coin || m_Tirette->m_State == CurtainState::GoingUp)) co_yield Pause::Frame();       // the purse is still shown
    // Looks at the state again, because the curtain may have been pulled down during the wait.
    if (m_Tirette && m_Tirette->m_State != CurtainState::Down && m_Tirette->m_State != CurtainState::GoingDown) m_Tirette->SetState(CurtainState::Down);
}

// ---- it ends ---------------------------------------------------------------------------------------------------------------
void GooseBoard::EndOfLevel(float y)
{
    if (currentStatus) ++currentStatus->m_NbrStars;
    // From now on WinAnimationPlays answers true and WatchCoins waits for the last coin; Clear
    // takes it back.
    m_CurrentLevelIsDone = true;
    if (auto& bubble = BubbleGoalScript::Instance) bubble->EndRoutines();          // nobody needs to hear the task again
    if (m_CurrentPto && List()) List()->UnlockXNextLevel(m_CurrentPto->m_Filename, m_CurrentPto->m_GainLevel);
    ShowPage();                                            // or looked at others meanwhile
    float seen = ShowFlag(y);
    // The coins start at the height ShowFlag answers, not at the flag, which may still be out of
    // view.
    if (m_CurrentPto && m_CoinManager) m_CoinManager->PlopCoin(m_CurrentPto->m_GainMoney, {0, seen, 0});
}
// The view glides to it, unless it is well in view. Answers how high the flag, or what is seen below it, is now.
float GooseBoard::ShowFlag(float y)
{
    auto* camera = Camera::Main();
    auto* actions = NumSceneDirectoryServices::Actions();
    // Holds this, so it mustn't outlive the board; AbortAnim clears the actions that carry it.
    auto firework = [this, y] { if (m_PrefabFireWork) Copy(m_PrefabFireWork, object().Position() + Vector3{0, y, 1}); };
    if (!camera || !actions) {
        firework();
        return y;
    }
    float now = camera->object().Position().y, size = camera->size, top = std::max(16.0f, float(cammaxY) + AboveFlag);
    // The nearest height from which the flag is well in view. With size 8, the flag at 20 on a
    // ladder of 20 and the view at 8, the range is 17.6 to 24.8, so it glides to 17.6.
    float there = std::clamp(now, std::min(y - 0.3f * size, top - size), std::max(size, y + 0.6f * size));
    // Clamping leaves a value inside the range untouched, so this exact comparison holds.
    // Otherwise the firework waits for the glide to end.
    if (there == now) firework();
    else actions->Add(InOrder({std::make_shared<Act_GooseWinCam>(camera, there), Then(firework)}));
    // Reckons with the view before the glide: in that example the flag at 20 becomes 8 + 4 = 12.
    return std::clamp(y, now - 0.5f * size, now + 0.5f * size);
}
void GooseBoard::AbortAnim()
{
    EndRoutines();                                         // a build, a part about to act, the curtain that would fall
    if (AnimMozzleWin::Instance) AnimMozzleWin::Instance->Kill();
    if (auto* actions = NumSceneDirectoryServices::Actions()) actions->Clear();
    // The cleared actions can no longer run the last step that lowers these flags. Left up, they
    // would make IsSomeThingPlaying answer true for good.
    Act_GooseIntroCam::isPlaying = Act_GooseKeyCam::isPlaying = Act_GooseBombCam::isPlaying = Act_GooseWinCam::isPlaying = false;
}
void GooseBoard::Clear()
{
    AbortAnim();
    LockCurtain(false);
    m_CurrentLevelIsDone = false;
    if (ScrollScript::Instance) ScrollScript::Instance->Reset();
    if (SpaceBG_StateZoom2::Instance) SpaceBG_StateZoom2::Instance->Reset();
    LConfig.clear();
    BoardPartAdd::m_TotalAdded = 0;
    // The loop that follows needs destruction at once: a child that went only later would stay
    // last in the list, and the loop wouldn't end.
    m_LBoardPart.clear();
    while (!object().Children().empty()) DestroyNow(object().Children().back());
    m_Grads.clear();
    for (auto* rod : FindAll<BT_TetriBlock_Item>(true)) rod->Destroy(true);
    while (auto* cube = Find("FakeBlock1(Clone)")) DestroyNow(cube);   // of a merge that was going on
    if (BubbleGoalScript::Instance) BubbleGoalScript::Instance->Init("");
    if (m_ToolBox) for (auto* pipe : m_ToolBox->object().AllBelow<BT_Toolbox_Warp>(true)) pipe->TotalValue = 0;
    LastSpotlighted = noted = nullptr;
    // Back to 0, so the first rod of the next level is announced again.
    LastSpotlightedFullValue = 0;
    if (m_LevelName) m_LevelName->text = "";
}
void GooseBoard::SendStartLevelAnalytics()
{
    auto* reports = ProfileContextManager::Reports();
    auto* profile = ProfileContextManager::Status();
    if (!List() || !m_CurrentPto || !reports || !profile) return;
    int index = List()->GetIndex(m_CurrentPto->m_Filename), category = List()->m_CurrentCategorie;
    reports->EnterALevel("Ladder", List()->GetCurrentCategorieName(), m_CurrentPto->m_Filename, index, category);
    // A level that isn't in the list is still reported, but has no index under which its money
    // could be kept.
    if (index >= 0) profile->SetMaxMoneyAtStartLevel("MaxMoneyAtFirstLevel_Ladder", category, index, profile->MaxMoneyEver());
}
DESCRIBE(GooseBoard, Component)
{
    FIELDS(m_Selecteur, SpotLight, GraduationPrefab, ValuePrefab, m_PrefabFireWork, PrefabBonus, m_CoinPrefab, m_Tirette, m_MenuP, m_ToolBox, m_LevelName, LastSpotlightedFullValue,
           m_CurrentLevelIsDone)
}
}
