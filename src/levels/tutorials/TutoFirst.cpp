/*
 * Leads through the first lesson as a chain of states: eating, slicing, then scrolling. Frame
 * handles one state per call and moves on when a named timer has run long enough or when the
 * number of creatures in the world shows that the child has done it. Show brings in the mole with
 * a gesture, and the mole lives in the world too, so it has to be reckoned with in the counts.
 * Press, at the end, serves a pair of buttons that take turns.
 */
#include "levels/tutorials/TutoFirst.h"
#include "creatures/items/BT_Generic_Item.h"
#include "engine/base/Clock.h"
#include "levels/tutorials/TutoSelection.h"

namespace Veltrix::Duvorov::Core::Tuto {
constexpr float BeforeTheCut = 7, Pushing = 4;
constexpr Vector3 MoleHill{-7.5f, 0.5f, 0};

// Using a name again starts its clock afresh.
void TutoFirst::CreateStartingTime(const std::string& name) { timers[name] = Now(); }
float TutoFirst::GetElapsedTimeSince(const std::string& name) const
{
    auto began = timers.find(name);
    // A timer that was never started reads 0, as if it had begun just now.
    return began == timers.end() ? 0 : Now() - began->second;
}
void TutoFirst::Start() { world = Find("/World"); }

// The creatures, and the mole while it is there. Their shadows lie in the world too.
int TutoFirst::CountInWorld() const
{
    // A direct child counts if it is the mole or has a BT_Generic_Item in it, which leaves the
    // shadows out.
    return int(std::ranges::count_if(world->Children(), [this](auto* child) { return child == animTuto.get() || child->template Below<BT_Generic_Item>(true); }));
}
void TutoFirst::Show(const std::string& gesture)
{
    // Placed under the world, so from here on CountInWorld is one higher until the mole is
    // destroyed.
    animTuto = Copy(Content::Load<Template>("Prefab/TrouTaupe"), MoleHill, {}, world.get());
    animTuto->SetLocalScale({1, 1, 1});
    animTuto->Get<TutoSelection>()->Select(gesture);
}
void TutoFirst::PushTheWorld()
{
    // Children without a Body are passed over. The force is given once per call, so the caller
    // repeats it for as long as the push should last.
    for (auto* child : world->Children()) if (auto* body = child->Below<Body>(true)) body->AddForce({10, 10});
}
static void LimitView(Vector3 low, Vector3 high)
{
    if (auto* min = Find("Min")) min->SetPosition(low);
    if (auto* max = Find("Max")) max->SetPosition(high);
}
void TutoFirst::Frame()
{
    using enum enumState;
    if (!world) return;
    // Goes to the next value of the enum, so the order of its values is the order of the lesson. A
    // state put in between shifts what follows.
    auto goOn = [this] { state = enumState(int(state) + 1); };
    switch (state) {
    case INIT:
        CreateStartingTime("INIT");
        LimitView({}, {0, 30, 0});
        return goOn();
    case TRIGGER_TUTOEATING:
        if (HasPassed("INIT", durationBeforeTutoEating)) goOn();
        return;
    case START_TUTOEATING:
        Show("eat");
        return goOn();
    case TUTOEATING:
        // The mole is one of the three, so this goes on once at most two creatures are left, which
        // means that one has been eaten.
        if (CountInWorld() > 3) return;
        CreateStartingTime("TUTOEATING");
        return goOn();
    case END_TUTOEATING:
        if (!HasPassed("TUTOEATING", durationBeforeHidingTuto)) return;
        Destroy(animTuto);
        return goOn();
    case TRIGGER_TUTOSLICING:
        // The mole is gone by now, so 1 means a single creature.
        if (CountInWorld() != 1) return;
        // Started at the first frame with one creature and not again, even if the count changes in
        // between; the lesson just doesn't go on until it is 1 again.
        if (!IsTimerInitialized("TRIGGER_TUTOSLICING")) CreateStartingTime("TRIGGER_TUTOSLICING");
        if (HasPassed("TRIGGER_TUTOSLICING", BeforeTheCut)) goOn();
        return;
    case START_TUTOSLICING:
        Show("slice");
        return goOn();
    case TUTOSLICING:
        // The mole and two creatures make three: the single one has been cut.
        if (CountInWorld() < 3) return;
        CreateStartingTime("TUTOSLICING");
        return goOn();
    case END_TUTOSLICING:
        if (!HasPassed("TUTOSLICING", durationBeforeHidingTuto)) return;
        Destroy(animTuto);
        CreateStartingTime("END_TUTOSLICING");
        return goOn();
    case TRIGGER_TUTOSCROLLING:
        if (HasPassed("END_TUTOSLICING", durationBeforeTutoScrolling)) goOn();
        return;
    case START_TUTOSCROLLING:                              // all hop to the right, where there is more to see
        // The view is widened once, on the first pass through this state. The push below is
        // repeated in each frame until the time is up.
        if (!IsTimerInitialized("START_TUTOSCROLLING")) {
            LimitView({-1, 0, 0}, {20, 30, 0});
            CreateStartingTime("START_TUTOSCROLLING");
        }
        PushTheWorld();
        if (!HasPassed("START_TUTOSCROLLING", Pushing)) return;
        Show("scroll");
        return goOn();
    case TUTOSCROLLING: return goOn();
    case END_TUTOSCROLLING: return;
    }
}

// ---- the column ---------------------------------------------------------------------------------------------------
template<class Button> static void Press(Button& pressed)
{
    if (pressed.m_Animator) pressed.m_Animator->SetBool("Clic", true);
    // The other button can be touched from now on and this one no longer, so they are pressed in
    // turn. If Other isn't set, this one is still switched off.
    if (auto* other = pressed.Other ? pressed.Other->object().template Get<Collider>() : nullptr) other->SetOn(true);
    if (auto* own = pressed.object().template Get<Collider>()) own->SetOn(false);
}
void Tuto_ColClosed::PointerDown() { Press(*this); }
void Tuto_ColOpened::PointerDown() { Press(*this); }

DESCRIBE(TutoFirst, Component) { FIELDS(durationBeforeTutoEating, durationBeforeTutoSlicing, durationBeforeTutoScrolling, durationBeforeHidingTuto) }
DESCRIBE(Tuto_ColClosed, Component) { FIELDS(m_Animator, Other) }
DESCRIBE(Tuto_ColOpened, Component) { FIELDS(m_Animator, Other) }
}
