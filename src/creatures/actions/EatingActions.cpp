/*
 * Plays the merge of creatures as timed series of steps. Act_EatBlock lifts the eater while cubes
 * grow beneath it, puts a new rod in their place, and leaves what exceeds ten to a rod of one that
 * starts a further Act_EatBlock. The launcher does this for the pieces of a cut after a wait,
 * while balls are summed and written anew. Positions, cube times and flags on the creatures are
 * settled in the constructors, so build an action only when it is about to be played.
 */
#include "creatures/actions/EatingActions.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/rules/RlMgr.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Renderer.h"
#include <algorithm>

namespace Veltrix::Duvorov {
// ---- the merge of two rods -------------------------------------------------------------------------------
static void StampChain(BT_Generic_Item* item) { if (item) for (auto* i : item->GetItmListAndMe()) i->m_CreationTime = Now(); }

// What is over ten: a rod of one on top that eats the rest
Act_CreateAndPoop::Act_CreateAndPoop(int rest, Vector3 at, std::shared_ptr<Act_CreateNumbList> grown, int power)
{
    // The rod of one exists only from this moment, so its merge can't be part of the series built
    // earlier and goes to the common action list. For 7 + 5 it eats the remaining 1 and becomes 2
    // on top of the ten.
    StartActionEvent += [=] {
        auto* below = grown->LastReturn.get();
        auto* rod = Act_CreateNumb::Action(1, at, power);
        StampChain(rod);
        StampChain(below);
        if (below) below->m_CellsToCome = 0;
        NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(rest, rod, below, nullptr, false, 0));
    };
}
// In the mode where the view follows the tallest rod
static Action CheckTallest(const BT_Generic_Item::Items& eating, int total)
{
    std::vector<Ref<BT_Generic_Item>> eaters(eating.begin(), eating.end());
    return ActionDelegate::AtStart([=] {
        auto* zone = IScBiggerZone::Instance.get();
        auto* camera = Camera::Main();
        auto* tallest = zone ? zone->getBiggerMozzle() : nullptr;
        if (!tallest || !camera) return;
        float y = camera->WorldToView(zone->m_TargetCamPos).y;
        if (y >= 0 && y <= 1) return;
        if (std::ranges::find(eaters, tallest, &Ref<BT_Generic_Item>::get) != eaters.end() || total >= tallest->GetFullValue()) zone->LastEatTime = Now();
    });
}
// Who is about to be replaced can't be held on to: whoever opened a mouth for it closes it
static void LetGo(BT_Generic_Item& eater)
{
    if (!eater.isHold || !eater.m_RlMgr) return;
    eater.m_RlMgr->LetGo();
    eater.SetPhysic(false);
    eater.isHold = false;
}
Act_EatBlock::Act_EatBlock(int cells, BT_Generic_Item* eater, BT_Generic_Item* prev, BT_Generic_Item* next, bool first, float timedelay) : m_WhoIsEating(eater)
{
    // 7 eating 5 gives sum 12 and rise 3: the rod grows to ten, and the 2 left over go on above.
    int own = eater->m_Value, sum = own + cells, rise = std::min(cells, 10 - own);
    auto at = eater->object().Position();
    float duration = own == 10 ? 0 : td1;
    eater->m_EndAnimValue = own + 1;
    eater->m_CellsToCome = cells;
    int total = cells * PowerOfTen(eater->m_TenPow) + eater->GetFullValue() + (prev ? prev->GetFullValue() : 0);

    auto grow = std::make_shared<Act_PoopN>(eater, rise, prev, next, duration, first ? rise : sum % 10, timedelay, sum == 10);
    // Added after the handler that makes the rod, and relies on running second, with LastReturn
    // filled. It holds a plain pointer, as a shared one inside the action's own event would keep
    // the action alive for ever.
    grow->actc->StartActionEvent += [=, made = grow->actc.get(), eater = Ref<BT_Generic_Item>(eater)] {        // from here on the grown rod stands for both
        if (eater) {
            LetGo(*eater);
            eater->m_IsTaken = true;
            eater->m_CellsToCome = 0;
        }
        if (made->LastReturn) made->LastReturn->m_CellsToCome = std::max(sum - 10, 0);
    };
    auto together = std::make_shared<ActionParallel>();
    together->AddAction(std::make_shared<Act_BlockRiseAnim>(eater, at, at + Vector3{0, float(rise), 0}, duration));
    together->AddAction(grow);
    AddAction(together);
    // The new rod is placed by its lowest cell: for an own value of 7 that is 7.01 above the
    // eater's centre, ten cells over its foot plus a gap of 0.01.
    if (sum > 10) AddAction(std::make_shared<Act_CreateAndPoop>(sum - 11, at + Vector3{0, 10.51f - 0.5f * float(own), 0}, grow->actc, eater->m_TenPow));
    auto eating = eater->GetItmListAndMe();
    if (IScBiggerZone::Instance && IGoosePlateform::Instance && !IGoosePlateform::Instance->ContainOneItem(eating)) AddAction(CheckTallest(eating, total));
}

void Act_BlockRiseAnim::StartAction()
{
    ActionBase::StartAction();
    if (m_Block) m_Block->SetPhysic(false);
    StartTime = Now();
}
bool Act_BlockRiseAnim::Update_LL()
{
    // The constructor keeps m_Duration at 0.001 or more, so a full ten, whose merge takes no time,
    // doesn't divide by zero.
    float k = (Now() - StartTime) / m_Duration;
    if (m_Block) m_Block->object().SetPosition(Lerp(m_From, m_To, k));
    return k < 1;
}

Act_PoopN::Act_PoopN(BT_Generic_Item* eater, int rise, BT_Generic_Item* prev, BT_Generic_Item* next, float dTime, int colorn, float timedelay, bool perfectten)
{
    eater->SetKinematic();
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(eater)) rod->m_AllowOnlyMove = true;
    auto cube = Content::Load<Template>("Prefab/Block/1/FakeBlock1");
    auto at = eater->object().Position();
    // The foot is the middle of the lowest cell: a rod of 4 centred at 10 has it at 8.5.
    float foot = at.y - (float(eater->m_Value) * 0.5f - 0.5f), from = Now() + timedelay;
    for (int i = 0; i < rise; ++i) {
        // Cubes take turns: 3 of them in 0.6 seconds get 0.2 each. The times count from
        // construction, so timedelay must cover whatever runs before this series.
        float to = from + dTime / float(rise);
        AddAction(std::make_shared<Act_PoopOne>(cube, Vector3{at.x, foot + float(i) - 0.5f, at.z + 1}, colorn == -1 ? rise : colorn, *this, from, to));
        from = to;
    }
    int grown = rise + eater->m_Value;
    actc = std::make_shared<Act_CreateNumbList>(std::vector{grown == 10 && perfectten ? -10 : grown}, Vector3{at.x, foot, at.z}, prev, next, eater->m_TenPow, true);
    // The grown rod is made before the cubes and the eater go, so that its place doesn't stand
    // empty.
    AddAction(actc);
    AddAction(std::make_shared<Act_PoopNFinalize>(*this));
    AddAction(std::make_shared<Act_DestroyNumb>(&eater->TemplateObject()));
}
Act_PoopNFinalize::Act_PoopNFinalize(const Act_PoopN& owner)
{
    StartActionEvent += [cubes = owner.m_LPop] {
        for (auto& c : *cubes) DestroyNow(c);
        cubes->clear();
    };
}
void Act_PoopOne::StartAction()
{
    ActionBase::StartAction();
    g = Copy(m_CubePrefab, offset, {}, Find("World"));
    if (auto* drawn = g->Below<Renderer>(true)) drawn->OwnMaterial().tint = SWF_Ball::getColor(m_colorindex);
    if (auto* item = g->Below<BT_Generic_Item>(true)) {    // only the look of a creature
        // The body goes first, because it is found through the item.
        DestroyNow(item->object().Get<Body>());
        DestroyNow(item);
    }
    m_LPop->push_back(g);
}
bool Act_PoopOne::Update_LL()
{
    // Before its time a cube has height 0; a window without length would divide by zero and is
    // kept at 0.
    if (g) g->SetLocalScale({1, TimeTo > TimeFrom ? Clamp01((Now() - TimeFrom) / (TimeTo - TimeFrom)) : 0, 1});
    return Now() <= TimeTo;
}

// ---- after a cut ------------------------------------------------------------------------------------------------
Act_EatBlockLauncher::Act_EatBlockLauncher(BT_Generic_Item* block, const Act_CreateNumbList& pieces, BT_Generic_Item* prev, BT_Generic_Item* next, bool first)
{
    // The pieces must have been made already, since the position is read from the topmost one at
    // once.
    auto* piece = pieces.LastReturn.get();
    auto at = piece->object().Position();
    auto above = block->GetItmRecursivlyUP();
    int cells = 0;
    for (auto* i : above) cells += i->m_Value;
    float height = float(piece->m_Value + cells);
    auto* room = new SceneObject("EmptyCol");              // keeps others out of the place that the grown rod will take
    room->Add<BoxCollider>()->size = {1, height, 1};
    // A piece of 3 centred at 5 with 4 more cells will fill 3.5 to 10.5, so the box is centred at
    // 7.
    room->SetPosition({at.x, at.y - float(piece->m_Value) * 0.5f + height * 0.5f, at.z});

    auto waiting = above;
    waiting.push_back(piece);
    for (auto* i : waiting) {
        i->m_NextAllowedSliceTime = Now() + Act_EatBlock::td1;
        i->m_IsTaken = true;                               // nobody merges with them meanwhile
        // Left on, these colliders would overlap the box that now fills the same place.
        for (auto* c : i->object().GetAll<Collider>()) c->SetOn(false);
        i->SetKinematic();
    }
    AddAction(std::make_shared<ActionWait>(1.0f));
    AddAction(ActionDelegate::AtStart([rods = std::vector<Ref<BT_Generic_Item>>(above.begin(), above.end())] { for (auto& r : rods) if (r) r->Destroy(false); }));
    // The last argument equals the wait above: cube times are fixed here already, one second
    // before the series gets to them.
    AddAction(std::make_shared<Act_EatBlock>(cells, piece, prev, next, first, 1));
    AddAction(ActionDelegate::AtStart([room = Ref<SceneObject>(room)] { Destroy(room); }));
}

// ---- the merge of two written numbers ------------------------------------------------------------------------------
Act_EatBall::Act_EatBall(BT_Ball_Item* block, BT_Generic_Item* me)
{
    int total = 0;
    auto all = block->GetItmListAndMe(), eaten = me->GetItmListAndMe();
    all.insert(all.end(), eaten.begin(), eaten.end());
    // Total and position are taken before Destroy. Balls worth 20, 7, 10 and 5 become 42, and
    // writing it anew takes care of the carry.
    for (auto* i : all) total += i->GetWorth();
    AddAction(std::make_shared<Act_CreateBallList>(total, block->GetLast()->object().Position(), block->IsFold));
    for (auto* i : all) i->Destroy(false);
}
}
