/*
 * Runs a puzzle from the first rod in hand to the last filled piece. In Frame, FollowHands notes
 * what fingers hold and judges what they let go; a rod dropped on a free piece of its number is
 * destroyed and the piece filled. In LateFrame, NoteMoves picks the item that moves and AimAt ties
 * it to a nearby piece, turning it and granting or withdrawing its right to eat. inHands,
 * m_CurrentNum and m_CurrentPzp carry this state between the two. Start hooks the pieces' fill
 * events, which send a wave of bounces through filled neighbours.
 */
#include "hub/puzzle/Puzzle.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/rules/RlEat.h"
#include "engine/content/Content.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/touch/TouchManager.h"
#include "hub/AnimMozzleWin.h"
#include "sandbox/toolbox/ToolBox.h"
#include "shell/progress/ProfileStatusManager.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using enum InterpolateFct::Equations;
// NearEnough limits aiming, DropReach limits a drop on a piece that was not aimed at, and TapReach
// is how far a hand must go before the drop counts as a move.
constexpr float NearEnough = 3, DropReach = 1.5f, TapReach = 0.5f;

// ---- pieces -------------------------------------------------------------------------------------------------
void Puzzle::RegisterPieces(PuzzlePiece* piece) { if (!std::ranges::count(m_LPieces, piece)) m_LPieces.emplace_back(piece); }
// A null entry counts as filled, and so does an empty list: a puzzle without pieces is complete at
// once.
bool Puzzle::IsComplete() const { return std::ranges::all_of(m_LPieces, [](auto& p) { return !p || p->IsFilled(); }); }
std::vector<PuzzlePiece*> Puzzle::GetFreePiece() const
{
    std::vector<PuzzlePiece*> free;
    for (auto& piece : m_LPieces) if (piece && !piece->IsFilled()) free.push_back(piece.get());
    return free;
}
Bounds Puzzle::ComputeBoundPuzzle() const
{
    // The box starts as a point at the puzzle's own position, so that position is inside it even
    // when the pieces lie elsewhere.
    auto at = object().Position();
    Bounds all{at, at};
    for (auto& piece : m_LPieces) if (piece) all.Include(piece->GetOBB(1).GetBounds());
    return all;
}
static void StandUp(BT_Generic_Item& item);
void Puzzle::PiecesInputResponsive(bool value)
{
    IsResponsive = value;
    for (auto& piece : m_LPieces) if (piece && piece->m_Collider) piece->m_Collider->SetOn(value);
    if (value) {
        for (auto& toolbox : tab) if (toolbox) toolbox->ActiveToolBox(true);
        return;
    }
    // The held items must stand up before the list is cleared, as nothing would turn them back or
    // let them eat again afterwards.
    for (auto& held : inHands) if (held.item) StandUp(*held.item);
    inHands.clear();
    m_CurrentNum = nullptr;
    ForgetTarget();
    HideLink();
    auto active = FindAll<ToolBox>();
    if (!active.empty()) tab.assign(active.begin(), active.end());         // asked twice, it still knows whom to show again
    for (auto* toolbox : active) toolbox->ActiveToolBox(false);
}

// ---- what is stored --------------------------------------------------------------------------------------------
std::shared_ptr<IConfig> Puzzle::GetConfig() const
{
    auto config = std::make_shared<PuzzleConfig>();
    // Pieces are stored by where they lie, not by index, so Configure can find them again even if
    // their order in the list has changed.
    for (auto& piece : m_LPieces) if (piece && piece->IsFilled()) config->lPieceFilled.push_back(piece->object().LocalPosition());
    return config;
}
void Puzzle::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<PuzzleConfig>(config);
    // A config of another type changes nothing. A matching one only adds filled pieces; it empties
    // none.
    if (!record) return;
    for (auto& point : record->lPieceFilled)
        for (auto& piece : m_LPieces) {                    // at its own depth: it may have been stored while it bounced
            if (piece && piece->ContainPoint(object().ToWorld(WithZ(point.XY(), piece->object().LocalPosition().z)))) piece->Filled_LL(false, false);
        }
}
void Puzzle::DeclareKnowledgeMapFillSlot(PuzzlePiece::DisplayType type, int value)
{
    using enum PuzzlePiece::DisplayType;
    static const std::map<PuzzlePiece::DisplayType, const char*> names = {
        {None, "FillSlotSize"}, {ValueColor, "FillSlotValue"}, {Face, "FillSlotFace"}, {PtValue, "FillSlotSizeValue"}, {PtFace, "FillSlotSizeFace"}};
    // A display type that the table lacks is not counted.
    if (auto name = names.find(type); name != names.end()) ProfileStatusManager::Count(name->second, value);
}

// ---- life --------------------------------------------------------------------------------------------------------
void Puzzle::Start()
{
    if (auto thread = Content::Load<Template>("Prefab/PuzzleLink")) m_Link = Copy(thread);
    HideLink();
    m_ActMgr.Start();
    ComputeNeighborhood();
    auto centre = Content::Load<Template>("Prefab/CenterPicto");
    for (auto& piece : m_LPieces) {
        if (!piece) continue;
        // Hooked before the check below, so a piece that was filled before Start goes through
        // Filled_LL once more with the listener in place.
        piece->m_FilledEvent.Add(this, [this, p = piece.get()] { ComputeAction(p, 2, 0.1f); });
        if (piece->IsFilled()) piece->Filled_LL(false, false);
        if (!centre) continue;
        auto* picto = Copy(centre, &piece->object());
        picto->SetLocalPosition({0, 0, -0.5f});
        // The picto starts out invisible; it stays reachable through m_DPictoCenter.
        if (auto* drawn = picto->Below<Renderer>(true)) drawn->OwnMaterial().tint.a = 0;
        m_DPictoCenter[piece.get()] = picto;
    }
}
// Pieces are neighbours when their boxes, taken at 1.2, overlap, so a small gap between them does
// not stop a wave. It compares pairs, about 10,000 for 100 pieces, and runs once in Start: a piece
// registered later has no neighbours.
void Puzzle::ComputeNeighborhood()
{
    m_DNeighborhood.clear();
    for (auto& a : m_LPieces) {
        auto& near = m_DNeighborhood[a.get()];
        for (auto& b : m_LPieces) if (a && b && a != b && a->GetOBB(1.2f).Overlaps(b->GetOBB(1.2f))) near.push_back(b);
    }
}
void Puzzle::Frame()
{
    // Comes before the early returns, so bounces go on while input is off and after the puzzle is
    // finished.
    m_ActMgr.Update();
    if (!IsResponsive) return;
    FollowHands();
    if (m_Finished || !IsComplete()) return;
    if (m_Link) Destroy(m_Link);
    m_Finished = true;
}
void Puzzle::Destroyed()
{
    m_ActMgr.Clear();
    auto* scene = object().InScene();
    // When the whole scene goes, the thread and the Mozzles are left to it.
    if (scene && scene->goes) return;
    if (m_Link) Destroy(m_Link);
    if (AnimMozzleWin::Instance) AnimMozzleWin::Instance->Kill();
}

// ---- the rod in hand aims at a piece --------------------------------------------------------------------------------
static BT_TetriBlock_Item* RodOf(BT_Generic_Item& item) { return dynamic_cast<BT_TetriBlock_Item*>(&item); }
static Vector2 MiddleOf(BT_Generic_Item& item) { return (RodOf(item) ? RodOf(item)->ComputeCenterPosition() : item.object().Position()).XY(); }
static bool IsEating(BT_Generic_Item& item) { return item.m_RlMgr && dynamic_cast<RlEat*>(item.m_RlMgr->m_Current.get()); }
// Adds the rule only if it is absent, so AimAt may call this frame after frame.
static void LetEat(BT_Generic_Item& item)                  // but not who grows: the sum is about to take its place
{
    if (item.m_RlMgr && !item.m_RlMgr->GetRule<RlEat>() && RlEat::canEat(&item)) item.m_RlMgr->Add(std::make_shared<RlEat>(), 0);
}
static void StandUp(BT_Generic_Item& item)                 // it aims at no piece any more
{
    if (auto* rod = RodOf(item)) rod->InitRotInterpol(0, false);
    LetEat(item);
}
// Let go now it fills its piece, whoever stands before it
static void ForbidEating(BT_Generic_Item& item)
{
    auto* rules = item.m_RlMgr.get();
    if (!rules || !rules->GetRule<RlEat>()) return;
    // Has to be asked before the rule is removed, since it looks at the current rule. An eater is
    // ended by hand first, then the drag takes over, so the item stays with the finger.
    bool wasEating = IsEating(item);
    if (auto eating = wasEating ? rules->m_Current : nullptr) eating->ManualEnd();
    rules->RemoveRule<RlEat>();
    if (!wasEating) return;
    // The exact type is wanted here; a rule derived from RlDragNDrop does not match.
    for (auto& rule : rules->m_LRlBase) if (rule && typeid(*rule) == typeid(RlDragNDrop)) rules->m_Current = rule;
    if (auto drag = rules->m_Current) drag->ManualStart();
}
void Puzzle::HideLink() { if (auto* thread = m_Link ? m_Link->Below<Renderer>(true) : nullptr) thread->SetOn(false); }
void Puzzle::DrawLink(Vector2 from, Vector2 to)
{
    auto* thread = m_Link ? m_Link->Below<Renderer>(true) : nullptr;
    if (!thread) return;
    thread->SetOn(true);
    // The length follows the distance: 4 apart at scale 1 gives 6. The floor of 0.1 keeps a puzzle
    // scaled to nothing from causing a division by zero.
    m_Link->SetLocalScale({Distance(from, to) * 1.5f / std::max(0.1f, object().Scale().x), 0.85f, 1});
    m_Link->SetPosition(WithZ((from + to) / 2, 5));
    m_Link->SetAngle(std::atan2(from.y - to.y, from.x - to.x) * ToDegrees);
}
void Puzzle::ForgetTarget()
{
    if (!m_CurrentPzp) return;
    m_CurrentPzp->ParticleStop();
    m_CurrentPzp->UnLink();
    m_CurrentPzp = nullptr;
}
// The first free piece that contains the point wins at once, in list order; otherwise the nearest
// within NearEnough, the earlier one on a tie. The number plays no part here, so an item may aim
// at a piece it cannot fill.
PuzzlePiece* Puzzle::FindTarget(Vector2 at) const
{
    PuzzlePiece* nearest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    for (auto* piece : GetFreePiece()) {
        if (piece->ContainPoint(WithZ(at, 0))) return piece;
        float distance = piece->GetDistance(WithZ(at, 0));
        if (distance > NearEnough || distance >= best) continue;
        nearest = piece;
        best = distance;
    }
    return nearest;
}
void Puzzle::LateFrame()
{
    if (!IsResponsive || m_Finished) return;
    // Must come before the aiming, as it may change m_CurrentNum and drop the old target.
    NoteMoves();
    if (!m_CurrentNum) {
        HideLink();
        for (auto& piece : m_LPieces) if (piece) piece->ParticleStop();
        return ForgetTarget();
    }
    auto at = MiddleOf(*m_CurrentNum);
    if (auto* target = FindTarget(at)) AimAt(*target, at);
    else if (m_CurrentPzp) {
        StandUp(*m_CurrentNum);
        ForgetTarget();
        HideLink();
    }
    if (IsEating(*m_CurrentNum)) {                         // it is about to merge
        ForgetTarget();
        HideLink();
    }
}
// Keeps one target linked at a time: the old one is released before the new one is taken. An item
// that is eating takes no new target, and LateFrame hides the thread drawn for it here.
void Puzzle::AimAt(PuzzlePiece& piece, Vector2 at)
{
    if (m_CurrentPzp && m_CurrentPzp != &piece) m_CurrentPzp->ParticleStop();
    bool covers = piece.NumFit(m_CurrentNum.get());
    if (m_CurrentPzp != &piece && !IsEating(*m_CurrentNum)) {
        if (m_CurrentPzp) m_CurrentPzp->UnLink();
        m_CurrentPzp = &piece;
        piece.Link();
        piece.PlayParticle();
    }
    // An item that does not cover the piece may eat again. One that covers it and has its number
    // may not, so letting go fills the piece instead of merging. One that covers it with another
    // number keeps the right it had.
    if (!covers) LetEat(*m_CurrentNum);
    else if (m_CurrentNum->GetFullValue() == piece.Value()) ForbidEating(*m_CurrentNum);
    if (auto* rod = RodOf(*m_CurrentNum)) rod->InitRotInterpol(piece.GetRotation(), false);
    DrawLink(at, piece.object().Position().XY());
}

// ---- and is let go ------------------------------------------------------------------------------------------------------
void Puzzle::PickUp()
{
    for (auto& touched : TouchManager::m_LTouchable) {
        auto* item = dynamic_cast<BT_Generic_Item*>(touched.get());
        // Skips what is already in inHands, so the place where it was taken is noted once and
        // PieceUnder can measure the whole move from there.
        if (!item || !item->IsHold() || item->m_IsTaken || std::ranges::count(inHands, item, [](auto& held) { return held.item.get(); })) continue;
        inHands.push_back({item, MiddleOf(*item), MiddleOf(*item)});
        m_CurrentNum = item;
    }
}
// Each is judged when its own finger lifts, whatever the others do
void Puzzle::FollowHands()
{
    // Walks a copy, because entries are erased from inHands on the way.
    for (auto& held : std::vector(inHands)) {
        if (held.item && !held.item->m_IsTaken && held.item->IsHold()) continue;
        std::erase_if(inHands, [&](auto& h) { return h.item == held.item; });
        // An item that was destroyed or taken leaves the list without being judged. The current
        // item changes only after LetGo, as PieceUnder still compares the released one with it to
        // know whether it was aiming.
        if (held.item && !held.item->m_IsTaken) LetGo(held);
        if (m_CurrentNum == held.item) m_CurrentNum = inHands.empty() ? nullptr : inHands.back().item;
    }
    PickUp();
}
// Aims with the one that moves
void Puzzle::NoteMoves()
{
    Ref<BT_Generic_Item> mover;
    for (auto& held : inHands) {
        if (!held.item) continue;
        auto at = MiddleOf(*held.item);
        // Stores the new place and compares it with the old one. LetGo later relies on this stored
        // place, the last one seen while the item was held.
        bool moves = Distance(std::exchange(held.at, at), at) > 0.01f;
        // The current item keeps its role while it moves, so two moving hands do not swap the
        // target back and forth. If it rests, the first other that moves takes over.
        if (moves && (!mover || held.item == m_CurrentNum)) mover = held.item;
    }
    if (!mover || mover == m_CurrentNum) return;
    ForgetTarget();
    m_CurrentNum = mover;
}
void Puzzle::LetGo(const Held& held)
{
    auto& item = *held.item;
    if (RodOf(item)) RodOf(item)->InitRotInterpol(0, true);
    bool merges = IsEating(item) || !RlEat::canEat(&item);             // with one that it holds, or that the other hand has put on its head
    // The piece is looked up before the chain is destroyed, because its number is read from the
    // item.
    if (auto* piece = merges ? nullptr : PieceUnder(held)) {
        item.DestroyAllChain();
        ForgetTarget();
        Fill(*piece);
    } else LetEat(item);
}
// The one it aims at, or the nearest of its number. One that was only tapped, or hardly moved, has to cover its piece: children tap
// rods to hear them. What counts is where the hand left it: who is let go in the ground stands higher already.
PuzzlePiece* Puzzle::PieceUnder(const Held& held) const
{
    int value = held.item->GetFullValue();
    // A target that was aimed at may be as far off as NearEnough allows, but it must have the
    // item's number and still be free. Otherwise GetPzP searches within the shorter DropReach.
    bool aims = m_CurrentNum == held.item && m_CurrentPzp && m_CurrentPzp->Value() == value && !m_CurrentPzp->IsFilled();
    auto* piece = aims ? m_CurrentPzp.get() : GetPzP(held.at, value);
    bool moved = Distance(held.at, held.from) > TapReach;
    return piece && (moved || piece->ContainPoint(WithZ(held.at, 0))) ? piece : nullptr;
}
// Measures to the piece's position, not to its outline as a hit test would. Exactly DropReach away
// is already too far.
PuzzlePiece* Puzzle::GetPzP(Vector2 at, int value) const
{
    PuzzlePiece* nearest = nullptr;
    float best = DropReach;
    for (auto* piece : GetFreePiece()) {
        float distance = Distance(piece->object().Position().XY(), at);
        if (piece->Value() != value || distance >= best) continue;
        nearest = piece;
        best = distance;
    }
    return nearest;
}
void Puzzle::Fill(PuzzlePiece& piece)
{
    // Only pieces filled by hand come through here and are counted; those restored by Configure
    // are not.
    piece.Filled_LL(true, true);
    DeclareKnowledgeMapFillSlot(piece.GetDisplayType(), piece.Value());
}

// ---- a filled piece bounces, and those around it -------------------------------------------------------------------------
void Puzzle::ComputeAction(PuzzlePiece* piece, float power, float wait)
{
    // The wave starts with nobody reached. The list is shared with the Wave calls that follow,
    // which use it to avoid going back.
    m_LPiecesTmp.clear();
    m_ActMgr.Add(ActionZoomPiece(piece, power, true, "Sound/toc"));
    m_ActMgr.Add(InOrder({Wait(0.2f), Then([this, piece, power, wait] { Wave(piece, 1, power, wait); })}));
}
// Bounces the filled neighbours not reached yet, then starts from each of them. The whole ring is
// noted before the next calls run, so two of its members do not claim the same piece. It ends
// where a ring is empty.
void Puzzle::Wave(PuzzlePiece* piece, int generation, float power, float wait)
{
    std::vector<PuzzlePiece*> ring;
    for (auto& next : m_DNeighborhood[piece]) if (next && next->IsFilled() && !std::ranges::count(m_LPiecesTmp, next.get())) ring.push_back(next.get());
    m_LPiecesTmp.push_back(piece);
    m_LPiecesTmp.insert(m_LPiecesTmp.end(), ring.begin(), ring.end());
    bool rings = generation == 6 || generation == 9;
    for (auto* next : ring) {
        // With power 2 the first ring bounces at 1 and the second at about 0.67; generations 6 and
        // 9 are fixed at 1 and sound different.
        m_ActMgr.Add(ActionZoomPiece(next, rings ? 1 : power / float(generation + 1), true, rings ? "Sound/triangle17" : "Sound/toc"));
        m_ActMgr.Add(InOrder({Wait(wait * float(generation) * 0.125f), Then([this, next, generation, power, wait] { Wave(next, generation + 1, power, wait); })}));
    }
}
Action Puzzle::ActionZoomPiece(PuzzlePiece* piece, float power, bool sound, const std::string& soundName)
{
    // The steps run later, so they hold the piece by Ref and do nothing once it is gone.
    Ref<PuzzlePiece> zoomed(piece);
    auto show = [zoomed](float size) {
        if (!zoomed) return;
        auto& o = zoomed->object();
        o.SetLocalScale({size, size, size});
        o.SetLocalPosition(WithZ(o.LocalPosition().XY(), -size));
    };
    auto burst = [zoomed, power, sound, soundName, sparks = m_Particles] {
        if (!zoomed) return;
        // A toc gets louder with power: 2 gives about 0.03. Other sounds play at 0.15.
        if (sound) SoundMgr::PlaySoundOnCam(soundName, soundName == "Sound/toc" ? std::sqrt(power * 0.0005f) : 0.15f);
        if (!sparks) return;
        CopyPlace place;
        place.position = zoomed->object().Position();
        place.prepare = [power](SceneObject& o) { if (auto* thrown = o.Below<Particles>(true)) thrown->startSize = power; };
        Copy(sparks, place);
    };
    // Power 2 swells the piece to 5 times its size, power 0.5 to twice. The last step resets the
    // depth, which show leaves at -1.
    float largest = 2 * power + 1;
    return InOrder({
        Tween(ExpoEaseIn, 1.0f, largest, 0.25f, show),
        Together({Tween(BounceEaseOut, largest, 1.0f, 0.35f, show), Then(burst)}),
        Then([zoomed] { if (zoomed) zoomed->object().SetLocalPosition(WithZ(zoomed->object().LocalPosition().XY(), 0)); })});
}
void Puzzle::ComputeEndAction()
{
    // 2 pieces get the full 2, while 13 get 0.5.
    float power = std::min(2.0f, 7 / float(m_LPieces.size() + 1));    // many large pieces would hide the picture, and cost too much to draw
    for (auto& piece : m_LPieces) if (piece) m_ActMgr.Add(ActionZoomPiece(piece.get(), power, false, ""));
    if (AnimMozzleWin::Instance) AnimMozzleWin::Instance->ComputeEndAction();
}
DESCRIBE(Puzzle, Component, IConfigurable) { FIELDS(m_LPieces, m_Particles) }
}
