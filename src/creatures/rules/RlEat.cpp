/*
 * Feeds the dragged creature to the one it is held against. While the finger holds it,
 * WantToBeCurrent looks up the target in every frame and leaves it in m_Selected, and ManualStart,
 * ManualUpdate and ManualEnd open and shut its mouth and run the growl. TouchUp checks both
 * partners again, then merges them through MergeBalls or MergeIntoRod, which hand the rest to an
 * action of the scene. EatFromHead enters the same TouchUp without a drag over the target, for a
 * rod that was just put on another one.
 */
#include "creatures/rules/RlEat.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/Voice.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/world/WorldContent.h"
#include "shell/ProfileContextManager.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/touch/TouchManager.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(RlEat::LastTimeEat)
static BT_TetriBlock_Item* AsRod(BT_Generic_Item* i) { return dynamic_cast<BT_TetriBlock_Item*>(i); }
static BT_Ball_Item* AsBall(BT_Generic_Item* i) { return dynamic_cast<BT_Ball_Item*>(i); }

// ---- who is near enough ---------------------------------------------------------------------------------
static Rect ZoneOf(BT_Generic_Item& candidate)
{
    // Whatever is not a rod gets a square of 3 by 3 around its centre.
    auto at = candidate.object().Position();
    auto* rod = AsRod(&candidate);
    if (!rod) return {at.x - 1.5f, at.y - 1.5f, 3, 3};
    // The column hangs from the top of the rod: at y 5 with a scale of 4 and a height down of 4,
    // it runs from 5 + 2 - 4 = 3 up to 7.
    float height = float(rod->GetHeightDown());
    return {at.x - 0.5f, at.y + rod->object().LocalScale().y / 2 - height, 0.9f, height};
}
static Rect MouthOf(BT_Generic_Item& dragged)
{
    auto* rod = AsRod(&dragged);
    auto centre = rod ? rod->ComputeCenterPosition() : dragged.object().Position();
    // The mouth is a little shorter than the creature, 2.8 for a height of 3, so a zone that only
    // touches its end does not count.
    float width = 1, height = float(dragged.GetHeight()) - 0.2f, angle = dragged.object().Angle();
    Rect mouth{centre.x - width / 2, centre.y - height / 2, width, height};
    if (angle >= 180 && angle < 315) mouth = {centre.x - height / 2, centre.y - width / 2, height, width};      // it lies on its side
    return mouth;
}
// The comparisons are strict: zones that share just an edge do not overlap.
static bool Overlap(Rect a, Rect b) { return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height; }

// Of the zones that the mouth overlaps, the one whose centre is nearest to the finger wins. For a
// rod the root of its chain is returned, which need not be the rod that was measured.
BT_Generic_Item* RlEat::FindTarget()
{
    m_SelectedDistance = 1e8f;
    auto finger = FingerPoint().XY();
    auto mouth = MouthOf(*itm);
    auto chain = itm->GetItmListAndMe();
    BT_Generic_Item* winner = nullptr;
    for (auto& ref : RlMgr::m_WorldContent) {
        auto* candidate = ref.get();
        // The chain of the dragged creature is left out, or it could be fed to its own stack.
        if (!candidate || candidate->m_IsTaken || !candidate->object().IsActive() || candidate->m_NumType == NumType::BLOB || std::ranges::count(chain, candidate)) continue;
        auto zone = ZoneOf(*candidate);
        float d = Distance(finger, zone.Centre());
        if (d >= m_SelectedDistance || !Overlap(zone, mouth)) continue;
        m_SelectedDistance = d;
        auto* rod = AsRod(candidate);
        winner = rod ? rod->GetRoot() : candidate;
    }
    return winner;
}
// Holds the eaters of running Act_EatBlock actions only, so merging balls do not appear here.
// Without an action manager the list is empty.
std::vector<BT_Generic_Item*> RlEat::GetEatingBlockList()
{
    std::vector<BT_Generic_Item*> all;
    if (auto* manager = NumSceneDirectoryServices::Actions())
        for (auto& eat : manager->GetLActFromType<Act_EatBlock>()) if (eat->m_WhoIsEating) all.push_back(eat->m_WhoIsEating.get());
    return all;
}
// A rod is also busy when it merely belongs to the chain of an eater, or while cells are still to
// come.
bool RlEat::canEat(BT_Generic_Item* item)
{
    return item->m_CellsToCome == 0 && std::ranges::none_of(GetEatingBlockList(), [&](auto* eater) { return eater == item || eater->ChainContains(item); });
}
// Being asked has an effect: m_Selected is replaced on each call, also when the answer is false.
bool RlEat::WantToBeCurrent()
{
    auto* winner = FindTarget();
    bool inCharge = itm->m_RlMgr && itm->m_RlMgr->m_Current.get() == this;
    // RlMgr calls ManualEnd and ManualStart only when the rule changes, so a change of target
    // within this rule is handled here. ManualEnd has to run while m_Selected is still the old
    // target.
    if (inCharge && m_Selected && m_Selected != winner) {  // the old one closes its mouth, the new one opens it
        ManualEnd();
        m_Selected = winner;
        ManualStart();
    } else m_Selected = winner;
    if (!winner) return false;
    constexpr float guard = Act_EatBlock::td1;
    // MergeIntoRod renews m_CreationTime, so this guard also holds back rods that have just been
    // part of a merge. The age of the dragged creature counts only if it is a rod.
    if (Now() - winner->m_CreationTime < guard || (AsRod(itm.get()) && Now() - itm->m_CreationTime < guard)) return false;
    if (!canEat(winner)) return false;
    if (auto* rod = AsRod(winner); rod && rod->m_AllowOnlyMove) return false;
    // The zone of a ball is wide, so the centres must also be closer than 0.9.
    if (AsBall(winner) && Distance(winner->object().Position().XY(), itm->object().Position().XY()) >= 0.9f) return false;
    // LastTimeEat is shared by all creatures: after a drop on a target, no other merge is offered
    // for 0.1 seconds.
    return Now() > LastTimeEat + 0.1f && !winner->IsHoldRecurs();
}

// ---- who was put on a head ------------------------------------------------------------------------------------
BT_TetriBlock_Item* RlEat::WhoStandsOn(const BT_TetriBlock_Item& rod, float above)
{
    // For a rod of value 4 at y 5 the head is at 7. Another of value 3 and height down 3 at y 8.5
    // has its foot at 8.5 + 1.5 - 3 = 7 and stands on it. With above at 0.7, feet between 6.85 and
    // 7.7 are accepted, and the first match is returned, not the nearest.
    auto head = rod.object().Position().XY() + Vector2{0, float(rod.m_Value) / 2};
    for (auto* other : WorldContent::All<BT_TetriBlock_Item>()) {
        if (other == &rod || other->m_IsTaken || other->m_TetriFrom || other->IsHoldRecurs()) continue;
        auto foot = other->object().Position().XY() + Vector2{0, float(other->m_Value) / 2 - float(other->GetHeightDown())};
        if (std::fabs(foot.x - head.x) < 0.8f && foot.y > head.y - 0.15f && foot.y < head.y + above) return other;
    }
    return nullptr;
}
// It grows, or aims at a piece of the picture, for one. The tutorial's rod of one has no rules either, but waits to be fed.
static bool IsLocked(BT_Generic_Item& i) { return i.m_IsTaken || !i.m_RlMgr || (!ITutoOneEatOne::Instance && !i.m_RlMgr->GetRule<RlEat>()) || !RlEat::canEat(&i); }
void RlEat::EatFromHead(BT_TetriBlock_Item& eater, float justNow)
{
    constexpr float overIt = 0.7f;                         // a small hand lets go before it is there, and still moves
    auto* put = IsLocked(eater) || eater.m_TetriFrom || eater.m_AllowOnlyMove ? nullptr : WhoStandsOn(eater, overIt);
    auto* eat = put && put->m_RlMgr ? put->m_RlMgr->GetRule<RlEat>() : nullptr;
    // The upper rod must have been dragged and let go within the last justNow seconds, so rods
    // that have stood there longer are left alone.
    if (!eat || IsLocked(*put) || !put->m_Draged || Now() > put->TouchUpTime + justNow || put->m_TenPow != eater.m_TenPow) return;
    for (auto* held : eater.GetItmListAndMe()) if (held->m_RlMgr) held->m_RlMgr->LetGo();      // by the other hand
    // The target is set by hand, as no WantToBeCurrent has chosen it. From here on it is an
    // ordinary release.
    eat->m_Selected = &eater;
    eat->TouchUp();
}

// ---- while it is near ---------------------------------------------------------------------------------------
void RlEat::StopGrowl()
{
    if (m_EatSound) Destroy(&m_EatSound->object());
    m_EatSound = nullptr;
}
void RlEat::ShowTarget(bool chosen)
{
    auto* body = m_Selected ? m_Selected->Animation() : nullptr;
    if (!body) return;
    body->isOpeningMouth = chosen;
    // In this tutorial the target doubles its size while it is chosen. Once the merge has begun,
    // the scale is no longer touched here.
    if (auto* rod = dynamic_cast<SWF_Numb*>(body); rod && ITutoOneEatOne::Instance && !EatingAnimationLaunched) rod->m_Scale = chosen ? 2 : 1;
}
void RlEat::ManualStart()
{
    RlDragNDrop::ManualStart();
    if (auto* ball = AsBall(m_Selected.get())) ball->isWandering = false;
    // A ball stops wandering whatever its power, but a target of another power gets no growl.
    if (m_Selected && !SamePower()) return;
    StopGrowl();
    m_EatSound = SoundMgr::PlaySoundOnCam("Sound/maleGrowl", 0.4f);
}
void RlEat::ManualUpdate()
{
    RlDragNDrop::ManualUpdate();
    if (SamePower()) ShowTarget(true);
}
void RlEat::ManualEnd()
{
    RlDragNDrop::ManualEnd();
    if (auto* ball = AsBall(m_Selected.get())) ball->isWandering = true;
    // Mirrors ManualStart. A missing target must pass this test, because the growl may still be
    // running after the target was lost.
    if (m_Selected && !SamePower()) return;
    ShowTarget(false);
    StopGrowl();
}

// ---- the merge ------------------------------------------------------------------------------------------------
void RlEat::Refuse()
{
    // Drop calls the base class by name, so it does not come back into RlEat::TouchUp.
    Drop();
    itm->fx();
}
void RlEat::TouchUp()
{
    auto* target = m_Selected.get();
    // Checked again at the release, since EatFromHead arrives here without the tests of
    // WantToBeCurrent.
    if (!target || IsLocked(*itm) || IsLocked(*target)) return Drop();
    LastTimeEat = Now();
    if (!SamePower()) return Drop();
    int eaten = itm->GetFullValue(), unit = PowerOfTen(itm->m_TenPow);
    // Two balls may reach 9999 at most. A rod takes only whole cells of its unit: with a unit of
    // 10, an eaten 30 makes 3 cells and 34 is refused.
    if (AsBall(target) ? eaten + target->GetFullValue() > 9999 : eaten % unit != 0) return Refuse();

    if (ITutoOneEatOne::Instance && ITutoOneEatOne::Instance->m_BloclOne.get() == AsRod(target)) SoundMgr::PlaySoundOnCam("Sound/bzoing2", 0.4f);
    // Needs both partners as they are before the merge, to tell their chains from the rods above.
    if (AsRod(itm.get()) && AsRod(target)) ExploseMozzlePuttedOnMyHead();
    ManualEnd();                                           // physics back on, mouth shut, growl over
    bool makesTen = AsRod(target) && itm->m_Value + target->m_Value == 10;
    EatingAnimationLaunched = true;
    if (AsBall(target)) MergeBalls(); else MergeIntoRod(eaten / unit);
    SoundMgr::PlaySoundOnCam(makesTen ? "Sound/GamePlay/TenAppearing" : "Sound/eat" + std::to_string(Random::Shared().Int(1, 6)), 0.4f);

    // Removing RlDragNDrop removes derived rules too, this one included, and EatFromHead holds it
    // by a bare pointer only. It may be gone after the first round, so from here on use locals
    // such as target and no members.
    for (auto* partner : {itm.get(), target}) {            // from now on the sequence owns them
        if (partner->m_RlMgr) partner->m_RlMgr->RemoveRule<RlDragNDrop>();
        if (auto* rod = AsRod(partner)) rod->m_AllowOnlyMove = true;
    }
    if (auto* body = dynamic_cast<SWF_Numb*>(target->Animation())) body->m_Scale = 1;
}
void RlEat::MergeBalls()
{
    // The cast holds because TouchUp comes here only after AsBall has recognised the target.
    auto* target = static_cast<BT_Ball_Item*>(m_Selected.get());
    SayAddition(itm->GetFullValue(), target->GetFullValue(), target->StartTime, target);
    auto merge = std::make_shared<Act_EatBall>(target, itm.get());
    // FindTarget skips inactive creatures, so nothing else can be fed to the target while it is
    // hidden.
    target->object().SetActive(false);
    NumSceneDirectoryServices::Actions()->Add(merge);
}
void RlEat::MergeIntoRod(int cells)
{
    auto* target = m_Selected.get();
    // Kept before the joints are cut, because the action is given the rod below.
    auto* below = target->m_TetriTo.get();
    auto eaten = itm->GetItmListAndMe();                   // before it is taken apart
    // Both sums are read before the chains are changed, as speech and statistics need the old
    // values.
    int a = itm->GetFullValue(), b = target->GetFullValue();
    for (auto* i : eaten) i->m_IsTaken = true;             // or it would pass for the one on the ladder's spot
    SayAddition(a, b, target->StartTime, target);
    for (auto* i : eaten) i->m_CreationTime = Now();
    for (auto* i : target->GetItmList()) i->m_CreationTime = Now();
    target->DestroyJoint_Down();
    target->DestroyJoint_Up();
    itm->SetKinematic();
    for (auto* i : eaten) i->Destroy(false);
    if (auto* status = ProfileContextManager::Status()) status->KnowledgeIncrease("Eat");
    DeclareKnowledgeAddition(a, b);
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(cells, target, below, nullptr, true, 0));
}

bool RlEat::TestPos(Vector3 point) const
{
    auto at = itm->object().Position();
    // With the eaten one at x 2, a rod at x 2.9 is above it and one at x 3 is not.
    return std::fabs(point.x - at.x) < 0.98f && point.y > at.y;
}
void RlEat::ExploseMozzlePuttedOnMyHead()
{
    auto targets = m_Selected->GetItmListAndMe(), own = itm->GetItmListAndMe();
    // Walks over a copy, so the loop survives a change of the list.
    for (auto& touchable : std::vector(TouchManager::m_LTouchable)) {
        auto* rod = dynamic_cast<BT_TetriBlock_Item*>(touchable.get());
        if (!rod || rod->m_IsTaken || std::ranges::count(targets, rod) || std::ranges::count(own, rod) || !TestPos(rod->object().Position())) continue;
        rod->object().Move({0, 0.01f, 0});
        if (!rod->m_Rigidbody) continue;
        // A kinematic body would ignore the force.
        rod->m_Rigidbody->kinematic = false;
        // Taller creatures push harder, but less than in proportion: height 1 gives 250, height 4
        // about 526.
        rod->m_Rigidbody->AddForce({0, 250 * std::pow(float(itm->GetHeight()), 0.537f)});
    }
}
// Compares the followers place by place, not the two heads, until the shorter row ends. Followers
// 0, 0 against 2, 5 give true; 1, 0 against 2, 5 give false.
bool RlEat::isJustAssignation(BT_Ball_Item* b1, BT_Ball_Item* b2)
{
    for (b1 = b1->m_FollowedBy.get(), b2 = b2->m_FollowedBy.get(); b1 && b2; b1 = b1->m_FollowedBy.get(), b2 = b2->m_FollowedBy.get())
        if (b1->m_Value != 0 && b2->m_Value != 0) return false;
    return true;
}

// ---- what is said and counted ----------------------------------------------------------------------------------
// Quick additions to the same creature go on in one sentence: 3 PLUS 2, 5 becomes 3 PLUS 6, 9
void RlEat::SayAddition(int eaten, int before, float targetStart, BT_Generic_Item* target)
{
    auto* speech = ProfileContextManager::Speech();
    if (!speech) return;
    auto text = [](int n) { return std::to_string(n); };
    int total = eaten + before, id = Voice::m_LastSoundSequenceID;
    // The running sentence goes on only if it is about the number the target had before, and the
    // target started less than two seconds ago.
    if (Now() < targetStart + 2 && Voice::m_LastV1 >= 0 && Voice::IsSaying(before)) {
        int left = Voice::m_LastV1 == 0 ? 0 : speech->CountRemainingWordsToPlayInSentence(id);     // one number stays, also if it has not begun
        // With a last addend of 2, before 5 and eaten 4, the two last words become 6 and 9.
        if (left >= 2) speech->ReplaceEndWithNewSequence(id, 2, {text(Voice::m_LastV1 + eaten), text(total)});
        else {                                             // too late to change the last addend: the sum goes on from its total
            speech->ReplaceEndWithNewSequence(id, left, {"PLUS", text(eaten), text(total)});
            // Set to zero so that the addition below leaves just the new addend: before 5 and
            // eaten 4 add PLUS 4, 9 and keep 4.
            Voice::m_LastV1 = 0;
            Voice::m_LastV2 = before;
        }
        Voice::m_LastV1 += eaten;
        return;
    }
    // Other sums are spoken by chance, but those that end in zero, or whose target is in the
    // spotlight, are spoken every time.
    bool says = Random::Shared().Int(0, 3) == 0 || total % 10 == 0;
    if (auto* lit = IGooseBoard::Instance ? IGooseBoard::Instance->GetSpotLighted() : nullptr) says = says || lit == target || lit->ChainContains(target);
    if (says) Voice::Say({text(before), "PLUS", text(eaten), text(total)}, Voice::Option::WIN, before, eaten);
}
void RlEat::DeclareKnowledgeAddition(int a, int b)
{
    ProfileStatusManager::Count("Addition", a, b);
    ProfileStatusManager::Count("AdditionResult", a + b);
}
}
