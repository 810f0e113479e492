/*
 * Makes rods, stacks of rods and rows of digit balls from templates, and takes creatures away
 * again. The constructors of the makers only hook a call of the static Action onto the start
 * event, so the same work can be had at once by calling Action directly. A stack is built from
 * single rods, and LastReturn hands its topmost rod to later steps.
 */
#include "creatures/actions/CreationActions.h"
#include "creatures/NumFactory.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/effects/ItemEffects.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
// ---- a rod -------------------------------------------------------------------------------------------
Act_CreateNumb::Act_CreateNumb(int value, Vector3 position, int power) { StartActionEvent += [=] { Action(value, position, power); }; }
BT_TetriBlock_Item* Act_CreateNumb::Action(int value, Vector3 position, int power)
{
    if (value > 10) {
        SoundMgr::PlaySoundOnCam("Sound/explosionSourde", 0.4f);
        return nullptr;
    }
    // The folder follows the power and the file the value: value 3 with power 1 loads
    // Prefab/Block/10/Block3.
    auto prefab = Content::Load<Template>(Format("Prefab/Block/{0}/Block{1}", PowerOfTen(power), value));
    auto* rod = Copy(prefab, position, {}, Find("World"))->Below<BT_TetriBlock_Item>(true);
    rod->m_TenPow = power;
    rod->TouchUpTime = Now();                              // it comes from what a finger did
    return rod;
}

// ---- a stack ------------------------------------------------------------------------------------------
Act_CreateNumbList::Act_CreateNumbList(std::vector<int> v, Vector3 position, BT_Generic_Item* from, BT_Generic_Item* to, int power, bool linkinside) : values(std::move(v)), linkfrom(from), linkto(to)
{
    // The links are read at the start, so a creature that has vanished in the meantime arrives as
    // null and is not joined.
    StartActionEvent += [=, this] { LastReturn = Action(values, position, linkfrom.get(), linkto.get(), power, linkinside); };
}
static void Join(BT_Generic_Item* upper, BT_Generic_Item* lower)
{
    upper->CreateJoint(lower);
    upper->CreateSnapFX(lower);
}
BT_Generic_Item* Act_CreateNumbList::Action(std::vector<int>& values, Vector3 position, BT_Generic_Item* linkfrom, BT_Generic_Item* linkto, int power, bool linkinside)
{
    if (linkfrom && linkfrom->m_IsTaken) linkfrom = nullptr;
    if (linkto && linkto->m_IsTaken) linkto = nullptr;
    float height = 0;
    BT_Generic_Item* previous = nullptr;
    for (int& value : values) {
        auto* rod = Act_CreateNumb::Action(std::abs(value), position + Vector3{0, height, 0}, power);
        if (!rod) continue;
        rod->SetTimedKinematic(0.4f);
        if (value == -10 && values.size() == 1) {
            if (auto* body = rod->Animation()) body->isAppearing = true;
            // The sign has done its work; left at -10 it would make height negative and put linkto
            // below the new ten.
            value = 10;
        }
        if (previous && linkinside) Join(rod, previous);
        else if (!previous && linkfrom) Join(rod, linkfrom);
        previous = rod;
        height += float(value);
    }
    if (linkto && previous) {
        // linkto is placed by its centre, while height counts from the middle of the lowest cell:
        // on 7 cells a rod of 4 gets 2 + 7 - 0.5 = 8.5, the middle of cells 7 to 10.
        linkto->object().SetPosition(position + Vector3{0, float(linkto->m_Value) * 0.5f + height - 0.5f, 0});
        linkto->SetTimedKinematic(0.4f);
        Join(linkto, previous);
    }
    return previous;
}

// ---- a written number -------------------------------------------------------------------------------------
Act_CreateBallList::Act_CreateBallList(int number, Vector3 position, bool fold) { StartActionEvent += [=] { Action(number, position, fold); }; }
BT_Ball_Item* Act_CreateBallList::Action(int number, Vector3 position, bool fold)
{
    BT_Ball_Item* previous = nullptr;
    // Digits come off from the right: 352 gives 2, then 5 one step to the left, then 3 two steps,
    // or all in one place if folded. Only the last four digits count, and a number of 0 or below
    // makes nothing and returns null.
    for (int power = 0, rest = number % 10000; rest > 0; ++power, rest /= 10) {
        auto prefab = Content::Load<Template>(Format("Prefab/Ball/{0}/Ball_{1}", PowerOfTen(power), rest % 10));
        if (!prefab) continue;
        auto* ball = Copy(prefab, position - Vector3{fold ? 0 : float(power), 0, 0}, {}, Find("World"))->Below<BT_Ball_Item>(true);
        ball->TouchUpTime = Now();
        if (previous) LinkBall(ball, previous);
        previous = ball;
    }
    if (fold && previous) previous->Fold();
    return previous;
}
void Act_CreateBallList::LinkBall(BT_Ball_Item* higher, BT_Ball_Item* lower) { NumFactory::LinkBall(lower, higher); }

Act_DestroyNumb::Act_DestroyNumb(SceneObject* creature)
{
    // Cutting is barred from construction on, for ten seconds, as the removal itself may come
    // later in a series.
    if (auto* item = creature ? creature->Below<BT_Generic_Item>(true) : nullptr) item->m_NextAllowedSliceTime = Now() + 10;
    StartActionEvent += [creature = Ref<SceneObject>(creature)] {
        if (auto* item = creature ? creature->Below<BT_Generic_Item>(true) : nullptr) item->Destroy(false);
    };
}
}
