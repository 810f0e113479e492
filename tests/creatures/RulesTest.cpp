/*
 * Tests rules that have to be added by hand. The first test gives a rod a snapping rule and checks
 * when it joins the rod it is dropped on; the second runs one RuleMgr of its own beside the
 * creatures, feeds it trigger events and checks who gets the eaten rod.
 */
#include "BlockWorldTest.h"
#include "creatures/rules/RlSnap.h"
#include "creatures/rules/RuleMgr.h"
#include "engine/device/Sound.h"

// Rules that no creature has by itself
class RulesTest : public BlockWorldTest {
protected:
    static BT_TetriBlock_Item* Rod(int value, float x, int power = 0) { return NumFactory::Instance().Create_Teriblock_LLL(value, power, {x, float(value) / 2, 0}); }
};
TEST_F(RulesTest, ARodSnapsOntoItsOwnKind)
{
    // Offsets count from the spot where the 3 would stand on the 4. Being 0.8 aside and 0.4 up
    // still snaps, 1.2 up does not, and neither does a partner that only moves or is of another
    // place.
    struct { int power; bool onlyMoves; Vector2 off; const char* left; } cases[] = {
        {0, false, {0.8f, 0.4f}, "3+4"}, {0, false, {0, 1.2f}, "3 4"}, {0, true, {}, "3 4"}, {1, false, {}, "3 4x10"}};
    for (auto& c : cases) {
        for (auto* i : Items()) i->Destroy(false);
        Engine::Step(2);
        auto *dragged = Rod(3, -3), *partner = Rod(4, 2, c.power);
        partner->m_AllowOnlyMove = c.onlyMoves;
        Settle();
        // Dragging is taken out and added again so that snapping enters the list before it.
        dragged->m_RlMgr->RemoveRule<RlDragNDrop>();
        dragged->m_RlMgr->Add(std::make_shared<RlSnap>(), -1);
        dragged->m_RlMgr->Add(std::make_shared<RlDragNDrop>(), -1);
        Drag({-3, 1.5f}, Vector2{2, 5.5f} + c.off);
        EXPECT_EQ(World(), c.left);
        EXPECT_EQ(Find("FX_Snap")->Position().x, -25);
        // Half of 4 and half of 3 make 3.5 between the middles.
        if (dragged->m_TetriTo) { EXPECT_LT(Distance(dragged->object().Position(), partner->object().Position() + Vector3{0, 3.5f, 0}), 0.01f); }
        for (auto* source : FindAll<SoundSource>()) EXPECT_FALSE(source->loops && source->IsPlaying());         // no sparkle goes on
    }
}
TEST_F(RulesTest, OneManagerForAWholeSceneFeedsTheLastThatWasNear)
{
    auto *eaten = Rod(2, -3), *first = Rod(3, 0), *last = Rod(4, 3);
    Settle();
    eaten->m_RlMgr->RemoveRule<RlDragNDrop>();
    RuleMgr manager(ProfileContextManager::Instance->touchManager);
    manager.RegisterRule(std::make_shared<RuleEat>(), false);
    // The second registration changes nothing: the rule is listed once and stays inactive until
    // ActiveRules.
    manager.RegisterRule(std::make_shared<RuleEat>(), true);           // the first one stays
    EXPECT_EQ(manager.ToString(), "RuleMgr : \nRuleEat is Active : False");
    manager.ActiveRules<RuleEat>(true);
    Press(0, {-3, 1});
    manager.Update();
    ASSERT_EQ(manager.LCurrentRules().size(), 1u);
    // The 4 is met last, so it gets the 2 and becomes 6, while the 3 met in between is left alone.
    for (auto* near : {last, first, last}) {
        eaten->m_OnTriggerEnter(near);
        eaten->m_OnTriggerStay(near);
    }
    Lift(0);
    // This manager belongs to no creature, so the test updates it itself before each step.
    for (int i = 0; i < 120; ++i, Engine::Step()) manager.Update();
    EXPECT_EQ(World(), "3 6");
}
