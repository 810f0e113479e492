/*
 * Tests the castle scene, where beams fill a drawn plan and a button appears once it is complete.
 * Some tests place beams directly, others build them by finger: taps on a sleeve, a trip through a
 * door for flat ones, then a drop into place. The remaining tests switch between building and
 * playing and check that rods survive being hidden. Plan coordinates are relative to the castle,
 * which stands 3 to the right of the world's origin.
 */
#include "creatures/NumFactory.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/rules/RlEat.h"
#include "engine/content/Content.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "sandbox/construction/ConstructionLoader.h"
#include "sandbox/devices/AccessoireStone.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;
using namespace Veltrix::Duvorov::Core::BT;

// The shipped castle, built with the beams of its plan
class ConstructionTest : public EngineTest {
protected:
    // Places a beam in its final spot, 0.01 above the exact height so that it doesn't start inside
    // the one below. Sizes under 10 get a leading zero to match the template names, as in
    // StoneRod_06_Movable.
    static SceneObject* Put(int size, bool upright, float x, float y)
    {
        auto* beam = Copy(Content::Load<Template>("Accessoires/StoneRod_" + std::string(size < 10 ? "0" : "") + std::to_string(size) + "_Movable"), Vector3{x + 3, y + 0.01f, 5});
        beam->Below<AccessoireStone>()->m_IsVertical = upright;
        return beam;
    }
    // The button counts as shown only if it exists and can be both seen and touched, so a hidden
    // or destroyed one gives false.
    static bool WinShows() { auto* win = Find("Win"); return win && win->Get<Renderer>()->IsOn() && win->Get<Collider>()->IsOn(); }
};
// All upright beams come out of a sleeve; flat ones are carried through the door first
class BuiltByFingersTest : public ConstructionTest {
protected:
    static Vector2 Pixels(Vector2 world) { return Camera::Main()->WorldToScreen(WithZ(world, 0)).XY(); }
    // Goes from one point to the other in 30 equal parts, one frame each, so that the held beam
    // can follow and meet the door on its way.
    static void Move(Vector2 from, Vector2 to)
    {
        for (int i = 1; i <= 30; ++i) { Input::MoveFinger(0, Pixels(from + (to - from) * (float(i) / 30))); Engine::Step(); }
    }
    // Makes one beam by hand and sets it down at a place of the plan. A failed ASSERT leaves only
    // this helper, so the caller has to look at HasFailure() before it goes on.
    static void Build(int size, bool upright, float x, float y)
    {
        auto sleeve = Pixels(Find("Stone")->Below<Core::Menus::Interface::Toolbox::BT_Toolbox_Warp>()->object().Position().XY() + Vector2{0, 0.8f});
        auto before = FindAll<AccessoireStone>();
        // One tap for each unit of length; the short pauses keep the taps apart.
        for (int i = 0; i < size; ++i) { Input::PressFinger(0, sleeve); Engine::Step(3); Input::LiftFinger(0); Engine::Step(6); }
        Engine::Step(240);
        AccessoireStone* beam = nullptr;
        // The new beam is the one that was not in the list taken before the taps.
        for (auto* stone : FindAll<AccessoireStone>()) if (!std::ranges::count(before, stone)) beam = stone;
        ASSERT_TRUE(beam) << size;
        Vector2 at = beam->object().Position().XY(), door = Find("Turning door")->Position().XY(), to{x + 3, y + 0.1f};
        Input::PressFinger(0, Pixels(at));
        Engine::Step(3);
        // Beams come out upright. Passing the door from right to left lays this one flat, and at
        // is then set to where the finger now is, so that the next move starts there without a
        // jump.
        if (!upright) {
            Move(at, door + Vector2{2.5f, 0});
            Move(door + Vector2{2.5f, 0}, door + Vector2{-1.5f, 0});
            Move(door + Vector2{-1.5f, 0}, door + Vector2{-1.5f, 4});          // round it, not through it again
            at = door + Vector2{-1.5f, 4};
        }
        EXPECT_EQ(beam->m_IsVertical, upright);
        // Carried at height 12, above the whole castle, and lowered straight down, so that it
        // doesn't run into beams already standing.
        Move(at, {to.x, 12});
        Move({to.x, 12}, to);
        Engine::Step(20);
        Input::LiftFinger(0);
        Engine::Step(60);
        EXPECT_NEAR(beam->object().Position().x, to.x, 0.3f) << size << " at " << x << " " << y;
    }
};
TEST_F(BuiltByFingersTest, TheCastleStandsAsDrawn)
{
    LoadScene("ScChateau");
    Engine::Step(60);
    // Listed from the ground up, as each beam needs its support first: the flat 8 at 3.5 lies on
    // the stacks that end at 3, and the roof at 6.5 on uprights that end at 6.
    struct { int size; bool upright; float x, y; } plan[] = {
        {6, true, -4.5f, 3}, {6, true, -5.5f, 3}, {6, true, 4.5f, 3}, {6, true, 5.5f, 3},
        {3, false, -2.5f, 0.5f}, {3, false, 2.5f, 0.5f}, {3, false, -2.5f, 1.5f}, {3, false, 2.5f, 1.5f}, {3, false, -2.5f, 2.5f}, {3, false, 2.5f, 2.5f}, {8, false, 0, 3.5f},
        {2, true, -1.5f, 5}, {2, true, 1.5f, 5}, {1, true, -3, 4.5f}, {1, true, 3, 4.5f}, {4, false, 0, 6.5f}, {3, false, -5, 6.5f}, {3, false, 5, 6.5f},
        {1, true, -6, 7.5f}, {1, true, -4, 7.5f}, {1, true, -1.5f, 7.5f}, {1, true, 0, 7.5f}, {1, true, 1.5f, 7.5f}, {1, true, 4, 7.5f}, {1, true, 6, 7.5f}};
    for (auto& beam : plan) {
        Build(beam.size, beam.upright, beam.x, beam.y);
        if (HasFailure()) break;
    }
    Engine::Step(120);
    EXPECT_TRUE(WinShows());
}
TEST_F(ConstructionTest, TheLastBeamBringsTheButton)
{
    LoadScene("ScChateau");
    Engine::Step(60);
    for (float side : {-1.0f, 1.0f}) {
        for (float x : {4.5f, 5.5f}) Put(6, true, side * x, 3);
        for (float y : {0.5f, 1.5f, 2.5f}) Put(3, false, side * 2.5f, y);
    }
    Put(8, false, 0, 3.5f);
    for (float side : {-1.0f, 1.0f}) { Put(2, true, side * 1.5f, 5); Put(1, true, side * 3, 4.5f); }
    Put(4, false, 0, 6.5f);
    for (float side : {-1.0f, 1.0f}) Put(3, false, side * 5, 6.5f);
    // The same plan as above without the middle piece of the top row, so the button must stay away
    // until that one is added.
    for (float x : {-6.0f, -4.0f, -1.5f, 1.5f, 4.0f, 6.0f}) Put(1, true, x, 7.5f);
    Engine::Step(120);
    EXPECT_FALSE(WinShows());
    auto* last = Put(1, true, 0, 7.5f);
    Engine::Step(120);
    EXPECT_TRUE(WinShows());

    auto* castle = Find("Castle")->Get<Core::ConstructionLoader>();
    // The point is the lower left corner of the last beam: 3 - 0.5 and 7.5 - 0.5. The call gives
    // false while the beam stands there and true once it is gone.
    EXPECT_FALSE(castle->IsPositionFilledByStone({2.5f, 7, 0}));
    DestroyNow(last);
    Engine::Step(2);
    EXPECT_TRUE(castle->IsPositionFilledByStone({2.5f, 7, 0}));        // open again
    EXPECT_FALSE(castle->IsConstructionDone());

    Find("Win")->Get<BT_ConstructionWin>()->PointerDown();
    Engine::Step(2);
    EXPECT_EQ(Find("Win"), nullptr);
    EXPECT_TRUE(Find("World")->IsActiveInTree());
    EXPECT_FALSE(Find("Plan")->IsActiveInTree());
    BT_SwitchPlayContruct::Instance->PointerDown();
    EXPECT_TRUE(Find("Plan")->IsActiveInTree());
}
TEST_F(ConstructionTest, AMergeEndsWhileTheChildBuilds)
{
    LoadScene("ScChateau");
    Engine::Step(60);
    BT_SwitchPlayContruct::Instance->PointerDown();
    auto *eater = NumFactory::Instance().Create_Teriblock_LLL(8, 0, {3, 5, 0}), *eaten = NumFactory::Instance().Create_Teriblock_LLL(7, 0, {0, 5, 0});
    Engine::Step(60);
    auto* eat = eaten->m_RlMgr->GetRule<RlEat>();
    eat->m_Selected = eater;
    eat->TouchUp();
    // Switches to building in the same frame the merge begins, so the merge has to run its course
    // while the rods are hidden.
    BT_SwitchPlayContruct::Instance->PointerDown();
    Engine::Step(120);
    BT_SwitchPlayContruct::Instance->PointerDown();
    Engine::Step(2);
    // Sums over all rods, so the check holds however the 15 is split; a rod lost on the way would
    // leave less.
    int sum = 0;
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) sum += rod->m_Value;
    EXPECT_EQ(sum, 15);
}
TEST_F(BuiltByFingersTest, HiddenRodsAreNeitherSeenNorCut)
{
    LoadScene("ScChateau");
    Engine::Step(60);
    BT_SwitchPlayContruct::Instance->PointerDown();
    NumFactory::Instance().Create_Teriblock_SubValue(4, 0, {3, 4, 0}, {3});
    Engine::Step(60);
    BT_SwitchPlayContruct::Instance->PointerDown();
    Engine::Step();
    EXPECT_EQ(FindFirst<FXSnapScript>(), nullptr);
    // Sweeps the finger across x 3, where the hidden 4 and 3 stand, from one side to the other. A
    // cut would change the two rods or the total of 7 checked below.
    for (float y : {1.5f, 3.1f, 5.0f}) {                   // two rods and what joins them
        Input::PressFinger(0, Pixels({0, y}));
        Engine::Step();
        Move({0, y}, {6, y});
        Input::LiftFinger(0);
        Engine::Step(60);
    }
    BT_SwitchPlayContruct::Instance->PointerDown();
    Engine::Step(60);
    auto rods = FindAll<BT_TetriBlock_Item>();
    ASSERT_EQ(rods.size(), 2u);
    EXPECT_EQ(rods[0]->GetFullValue(), 7);
    EXPECT_TRUE(FindFirst<FXSnapScript>());
}
