/*
 * Carries out what the things on the ladder do to a rod: lengthen it, halve its pieces, blow it
 * up, uncover other things or end the level. Action starts the animation; cushions and bomb then
 * change the rod in a routine that waits first. As the rod may have changed meanwhile, the routine
 * asks the board again, with the value read at the start, before it touches anything. Gains and
 * losses are also booked in m_TotalAdded and in the pipe's total.
 */
#include "modes/ladder/BoardParts.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/Voice.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/AnimMozzleWin.h"
#include "hub/BubbleGoalScript.h"
#include "hub/purse/BT_Purse.h"
#include "modes/ladder/GooseBoard.h"
#include "modes/ladder/GooseCameras.h"
#include "shell/ProfileContextManager.h"
#include <algorithm>

namespace Veltrix::Duvorov {
using enum InterpolateFct::Equations;
using PartType = BoardPartConfig::BoardPartType;
RESETS(BoardPartAdd::m_TotalAdded)
static ActionMgr* Actions() { return NumSceneDirectoryServices::Actions(); }

// ---- what all have in common ----------------------------------------------------------------------------------
void BoardPartBase::Created()                              // it pops out sideways
{
    // The scale found here is the one the part grows to, so a derived Created has to change the
    // scale before it calls this one. Without an ActionMgr the part gets its full size at once.
    Vori = object().LocalScale();
    object().SetLocalScale({0, Vori.y, Vori.z});
    if (!Actions()) return object().SetLocalScale(Vori);
    Actions()->Add(Tween(BounceEaseOut, 0, Vori.x, 0.2f, [part = Ref<BoardPartBase>(this)](float x) { if (part) part->object().SetLocalScale({x, part->Vori.y, part->Vori.z}); }));
}
// Reached only by a kind without an Action of its own; BoardPartSub overrides it with an empty one
// and so does nothing, not even log.
void BoardPartBase::Action(BT_TetriBlock_Item&) { Log::Info("Not yet overrided "); }
bool BoardPartBase::Trigger(const char* trigger)
{
    auto* animator = object().Above<Animator>();
    if (animator) animator->Trigger(trigger);
    return animator;
}
void BoardPartBase::Speak(std::vector<std::string> words, bool wins)
{
    Voice::Say(words, wins ? Voice::Option::WIN : Voice::Option::BASE);
}
// -1 means there is nothing to say; of the parts here only the flag sets a number.
void BoardPartBase::say() { if (NeedToSay != -1) Begin(SayInTurn()); }
Routine BoardPartBase::SayInTurn()                         // after the sum that turned the key
{
    Silence silence;
    while (!silence.IsThere()) co_yield Pause::Frame();
    if (!silence.CameAfter(NeedToSay)) Speak({std::to_string(NeedToSay)}, false);      // a quick child's sum has named it
}

// ---- cushions ------------------------------------------------------------------------------------------------------
void BoardPartAdd::Created()                               // the longest needle fits into a narrow view
{
    constexpr float Longest = 3.8f;
    auto* camera = Camera::Main();
    // Size times aspect is half the view's width: size 8 and aspect 0.4 give 3.2, so the part
    // shrinks to 0.84. A wide view never enlarges it.
    float size = camera ? std::min(1.0f, camera->size * camera->Aspect() / Longest) : 1;
    object().SetLocalScale(object().LocalScale() * size);
    BoardPartBase::Created();
}
void BoardPartAdd::Init(int amount)
{
    m_ToAdd = amount;
    if (auto* label = object().Below<TextLabel>(true)) {   // on the sign at the needle's end; five cushions fit side by side
        label->text = "+" + std::to_string(amount);
        auto at = label->object().LocalPosition();
        // The sign moves out by 0.42 for each cushion: 3 put it at -2.60, and from 5 on it stays
        // at -3.44, as further cushions form a second row.
        label->object().SetLocalPosition({-1.34f - 0.42f * float(std::min(amount, 5)), at.y, at.z});
    }
    ShowCushions(true);
}
void BoardPartAdd::ShowCushions(bool all)                  // as many as it sews on, or the bare needles
{
    auto* look = object().Child("Look");
    // The pictures end at 10; a larger amount shows ten cushions, while the label and the sum keep
    // the true number.
    if (auto* picture = look ? look->Get<SpriteRenderer>() : nullptr) picture->picture = Content::Load<Picture>("Pictures/Tall/add-" + std::to_string(std::min(m_ToAdd, 10)) + (all ? "" : "-bare"));
}
// They slide to the rod one by one
void BoardPartAdd::SewOn()
{
    int count = std::min(m_ToAdd, 10);
    auto cushion = Content::Load<Picture>("Pictures/Tall/cushion-" + std::to_string(count));
    auto* needle = object().Child("Look");                 // they swell with it
    // This has to come before the needles are bared, since only the action queued at the end
    // brings the cushions back.
    if (!needle || !Actions()) return;
    ShowCushions(false);
    std::vector<Duvorov::Action> all;
    for (int k = 0; k < count; ++k) {
        Ref<SceneObject> one = new SceneObject("Cushion", needle);
        // Up to 5 lie in one row. Of 7, the first five lie at 0.22 and the other two at -0.22,
        // starting again from -1.31.
        Vector3 from{-1.31f - 0.42f * float(k % 5), count <= 5 ? 0 : k < 5 ? 0.22f : -0.22f, -0.1f};
        one->SetLocalPosition(from);
        one->Add<SpriteRenderer>()->picture = cushion;
        all.push_back(InOrder({Wait(0.1f * float(k)), Tween(QuadEaseIn, from.x, 0.0f, 0.25f, [one, from](float x) { if (one) one->SetLocalPosition({x, from.y, from.z}); }), Then([one] { if (one) Destroy(one); })}));
    }
    // Ten cushions start 0.1 seconds apart, the last lands after 1.15, and the needles are full
    // again after 1.75. This is only for show: the rod itself grows in Add.
    Actions()->Add(InOrder({Together(all), Wait(0.6f), Then([part = Ref<BoardPartAdd>(this)] { if (part) part->ShowCushions(true); })}));
}
// A sum that is still being spoken goes on, so that no two numbers are heard at once: 3 plus 3 plus 4, 10.
// What the scissors left was hardly ever named: 5 plus 2, 7, or 10 minus 5, 5 plus 2, 7
void BoardPartAdd::Say(int value) const
{
    std::vector words{std::to_string(value), std::string("PLUS"), std::to_string(m_ToAdd), std::to_string(value + m_ToAdd)};
    // The last sum's result needn't be repeated: after 3 plus 4, a rod of 7 that gets 3 is spoken
    // as "PLUS 3 10". While a sum is still being spoken, the words stay whole here.
    if (!Voice::IsSaying() && Voice::m_LastV1 + Voice::m_LastV2 == value) words.erase(words.begin());
    Voice::SayNext(words, Voice::Option::WIN, value, m_ToAdd);
}
void BoardPartAdd::Action(BT_TetriBlock_Item& rod)
{
    bti = &rod;
    // Read before the pause and handed on, so that Add can ask whether the rod still stands there
    // with this value.
    int value = rod.GetFullValue();
    Say(value);
    Trigger("triggerActivated");
    SewOn();
    Begin(Add(value));
}
Routine BoardPartAdd::Add(int value)
{
    co_yield Pause::For(GooseBoard::Calm(0.3f));
    auto* board = GooseBoard::Instance.get();
    // If the rod has gone or changed during the pause, nothing is added and no total is touched,
    // though the cushions have already slid.
    if (!board || !board->StandsThere(bti.get(), value) || !Actions()) co_return;
    auto* root = bti->GetRoot();
    bti = root;
    m_TotalAdded += m_ToAdd;
    // The gain is booked in one place only: as a negative removal if there is an
    // IToolBox_Destructor, otherwise in the pipe's total.
    if (auto& vacuum = IToolBox_Destructor::Instance) vacuum->RemoveValue(-m_ToAdd);
    else if (auto* pipe = board->Pipe()) pipe->TotalValue += m_ToAdd;
    // Both neighbours are read before the joints are cut, because Act_EatBlock needs them along
    // with the loosened root.
    auto *below = root->m_TetriTo.get(), *above = root->m_TetriFrom.get();
    root->DestroyJoint_Down();
    root->DestroyJoint_Up();
    Actions()->Add(std::make_shared<Act_EatBlock>(m_ToAdd, root, below, above, true, 0));
}

// ---- scissors ----------------------------------------------------------------------------------------------------------
void BoardPartCut::Action(BT_TetriBlock_Item& rod)
{
    Trigger("triggerActivated");
    std::vector<Ref<BT_TetriBlock_Item>> pieces;
    // The stack is listed in full before the first cut, since slicing changes the very chain that
    // is being walked.
    for (auto* piece : rod.GetItmListAndMe()) pieces.emplace_back(dynamic_cast<BT_TetriBlock_Item*>(piece));
    // Integer division: a 7 is sliced at 3, a 2 at 1. Ones can't be halved and stay whole.
    for (auto& piece : pieces) if (piece && piece->m_Value > 1) piece->Slice(piece->m_Value / 2);
}

// ---- wool that blows up ------------------------------------------------------------------------------------------------
void BoardPartBomb::Action(BT_TetriBlock_Item& rod)
{
    Trigger("triggerActivated");
    Begin(Explode(&rod, rod.GetFullValue()));
}
Routine BoardPartBomb::Explode(Ref<BT_TetriBlock_Item> rod, int value)
{
    auto* board = GooseBoard::Instance.get();
    co_yield Pause::For(GooseBoard::Calm(0.35f));
    if (!board || !board->StandsThere(rod.get(), value) || !Actions()) co_return;
    Actions()->Add(std::make_shared<Act_GooseBombCam>(Camera::Main()));
    co_yield Pause::For(GooseBoard::Calm(0.3f));
    // Asked a second time, because the rod can be pulled away during the camera's pause too.
    if (!board->StandsThere(rod.get(), value)) co_return;
    Vector3 foot = board->SpotLight->Position();
    std::vector<Ref<BT_TetriBlock_Item>> flying;
    for (int i = 0; i < value; ++i) {
        // The ones appear where the rod stood, one above the other: for a rod of 3 at 1, 2.05 and
        // 3.1 above the foot. Even ones are thrown to the left, odd ones to the right.
        auto* one = Act_CreateNumb::Action(1, foot + Vector3{0, 1 + 1.05f * float(i), 0}, 0);
        if (!one) continue;
        one->m_IsTaken = true;                             // for show: nobody may catch and feed them
        if (auto* body = one->object().Get<Body>()) body->AddForce({i % 2 == 0 ? -550.0f : 550.0f, 500});
        flying.emplace_back(one);
    }
    // The rod goes with everything that was sewn on, so the count starts again and the pipe loses
    // the full value, but never falls below 0.
    BoardPartAdd::m_TotalAdded = 0;
    rod->DestroyAllChain();
    board->HideAllValue();
    board->RefreshSleepStatus(0);
    if (auto* pipe = board->Pipe()) pipe->TotalValue = std::max(0, pipe->TotalValue - value);
    SoundMgr::PlaySoundOnCam("Sound/explosionSourde", 0.4f);
    co_yield Pause::Time(1.5f);
    for (auto& one : flying) if (one) one->DestroyAllChain();
}

// ---- keys ------------------------------------------------------------------------------------------------------------------
void BoardPartKey::Init(const std::string& text)
{
    for (int h : Heights(text)) m_KeyTarget.push_back(h);
    // The tag shows only the first target: for "12&15" the thing at 12. If nothing is planned
    // there, the looks stay as they are.
    auto hidden = GooseBoard::Instance && !m_KeyTarget.empty() ? GooseBoard::Instance->GetBoardPartAtHeight(m_KeyTarget[0]) : nullptr;
    if (!hidden) return;
    // The order must match that of m_LLook. A target of another kind, such as a second key,
    // switches all of these looks off.
    constexpr PartType shown[] = {PartType::Cut, PartType::Bomb, PartType::Add, PartType::Goal};
    for (size_t i = 0; i < m_LLook.size() && i < std::size(shown); ++i) if (m_LLook[i]) m_LLook[i]->SetActive(hidden->m_BoardPart == shown[i]);
}
void BoardPartKey::UnlockOne(int height)
{
    auto* board = GooseBoard::Instance.get();
    auto config = board ? board->GetBoardPartAtHeight(height) : nullptr;
    auto* part = config ? board->CreateBoardPart(config) : nullptr;
    if (!part) return;
    // Unlocked only once the part really exists; if the board can't create it, the config stays
    // locked.
    config->m_IsLocked = false;
    if (config->m_BoardPart == PartType::Key || (config->m_BoardPart == PartType::Goal && config->m_Arg.empty())) part->Trigger("triggerIntro");
}
void BoardPartKey::Action(BT_TetriBlock_Item&)
{
    if (std::exchange(turned, true)) return;               // its tour is on the way
    Trigger("triggerActivated");
    Begin(Turn());
}
// What its tag shows flies to its place on the ladder
void BoardPartKey::ShowTheWay()
{
    for (auto& look : m_LLook) {
        if (!look || !look->IsActive() || m_KeyTarget.empty() || !Actions()) continue;
        // The height on the ladder serves directly as world y: a target of 12 sends the look to y
        // 12, 1.5 to the left of the key. Its depth is kept.
        auto from = look->Position().XY(), to = Vector2{object().Position().x - 1.5f, float(m_KeyTarget[0])};
        Actions()->Add(InOrder({Tween(QuadEaseInOut, from, to, 0.5f, [look, z = look->Position().z](Vector2 at) { if (look) look->SetPosition(WithZ(at, z)); }), Then([look] { if (look) look->SetActive(false); })}));
    }
}
Routine BoardPartKey::Turn()
{
    co_yield Pause::Time(0.3f);
    ShowTheWay();
    if (Actions()) Actions()->Add(std::make_shared<Act_GooseKeyCam>(Camera::Main(), this));
}

// ---- the flag --------------------------------------------------------------------------------------------------------------
void BoardPartGoal::Created()
{
    SoundMgr::PlaySoundOnCam("Sound/INGAME_Bonus_Stars_appear", 0.4f);
    // The flag's height is also its number: at y 12.3 it says 12.
    NeedToSay = Truncate(object().Position().y);
    BoardPartBase::Created();
}
void BoardPartGoal::Action(BT_TetriBlock_Item&)
{
    auto* board = GooseBoard::Instance.get();
    // Without a board the flag isn't marked as done, so a later call can still win; with one, a
    // second touch does nothing.
    if (!board || std::exchange(m_done, true)) return;
    float y = object().Position().y;
    // The status has to be Done before the list is saved below, or the win would be missing from
    // what is stored.
    if (board->currentStatus) board->currentStatus->m_State = Core::Progression::LevelStatus::State::Done;
    board->EndOfLevel(y);
    if (auto* list = Core::Menus::Puzzle::BT_ListPuzzle::Inst.get()) {
        list->Save();
        list->RefreshCurrentCat();
    }
    Core::Menus::Puzzle::BT_Purse::KeepAll();
    if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();
    if (AnimMozzleWin::Instance) AnimMozzleWin::Instance->ComputeEndAction();
    Trigger("triggerWin");
    board->ShowValue(Truncate(y));
    board->HighlightOneState(Truncate(y));
}
DESCRIBE(BoardPartBase, Component) { METHOD(say) }
DESCRIBE(BoardPartSub, BoardPartBase) {}
DESCRIBE(BoardPartAdd, BoardPartBase) {}
DESCRIBE(BoardPartCut, BoardPartBase) {}
DESCRIBE(BoardPartBomb, BoardPartBase) {}
DESCRIBE(BoardPartKey, BoardPartBase) { FIELDS(m_LLook) }
DESCRIBE(BoardPartGoal, BoardPartBase) {}
}
