/*
 * Tries a machine that turns the rods standing in its two pockets into one ball at the press of a
 * button. Rods are dropped or carried into the pockets, the button is tapped, and World() shows
 * the result after the room has settled. The last test puts the machine and a door into one room
 * and lets random hands play there in rounds, with new rods and balls for each.
 */
#include "creatures/WildHands.h"
#include "sandbox/devices/OsmoseTransformer.h"

class TransformerTest : public WildHands {
protected:
    static OsmoseTransformer* Machine(Vector3 at) { return Copy(Content::Load<Template>("OsmosTransformer"), at)->Get<OsmoseTransformer>(); }
    // No frame is stepped after the lift, so the caller has to step or settle before looking at
    // the result.
    static void Tap(Vector2 at) { Press(0, at); Engine::Step(3); Lift(0); }
    static constexpr Vector3 Place{-1, 1.4f, 0};
    // A world position that belongs to a machine standing at Place; the two have to be changed
    // together.
    static constexpr Vector2 Button{1.9f, 1.07f};
};
TEST_F(TransformerTest, RodsInTheirPocketsBecomeOneNumber)
{
    auto* machine = Machine(Place);
    auto& factory = NumFactory::Instance();
    factory.Create_Teriblock_LLL(4, 0, {0.4f, 5, 0});
    // Slot 0 holds the ones and slot 1, to its left, the tens: 4 and 3 tens make 34.
    factory.Create_Teriblock_LLL(3, 1, {-1.1f, 5, 0});
    Settle();
    EXPECT_EQ(machine->m_LSlot[0]->Nums()->m_Value, 4);
    EXPECT_EQ(machine->m_LSlot[1]->Nums()->m_Value, 3);
    for (int i : {0, 1}) EXPECT_NEAR(machine->m_LSlot[size_t(i)]->Nums()->object().Position().x, machine->m_LSlot[size_t(i)]->object().Position().x, 0.05f);
    Tap(Button);
    Engine::Step(20);
    Tap(Button);                                           // an impatient child
    Settle(150);
    EXPECT_EQ(World(), "(34)");
    for (auto* ball : Items()) ball->Destroy(false);
    Engine::Step(2);
    factory.Create_Teriblock_SubValue(2, 0, {0.4f, 3, 0}, {3});        // a stack is no digit
    Settle(180);
    Tap(Button);
    Settle(150);
    EXPECT_EQ(World(), "2+3");
}
// A child carries a long one by its middle: its foot passes through pocket and ground
TEST_F(TransformerTest, ARodLetGoTooLowStandsInItsPocket)
{
    auto* machine = Machine(Place);
    auto* rod = NumFactory::Instance().Create_Teriblock_LLL(7, 0, {-4, 3.5f, 0});
    Settle();
    Press(0, {-4, 3});
    // The 7 is gripped at 3, half a unit below its centre, so at y = 1 its centre is at 1.5 and
    // its foot at -2, under the ground.
    Move(0, {-4, 3}, {0.3f, 1}, 60);
    Engine::Step(5);
    Lift(0);
    Settle();
    EXPECT_EQ(machine->m_LSlot[0]->Nums(), rod);
    EXPECT_GT(rod->object().Position().y, 3.5f);
}
// Door and transformer under wild hands, one and two
TEST_F(TransformerTest, NothingIsWonOrLostInARoomOfDevices)
{
    random.Seed(uint64_t(Setting("MOZZLES_SEED", 1)));
    LoadScene("BlockWorld");
    Engine::Step(60);
    if (auto* home = Find("Home")) home->SetActive(false);
    Machine(Place);
    Copy(Content::Load<Template>("Porte"), {2, 8, 0});
    places = {{2, 8}, {2, 7}, {1, 9}, Button, Button, {0.3f, 3}, {-1, 3}, {-2.3f, 3}};
    // With the default of 200 this makes five rounds. Bodies and camera are renewed in each, while
    // machine and door stay.
    for (int actions = Setting("MOZZLES_ACTIONS", 200); actions > 0; actions -= 40) {
        for (auto* item : Items()) item->Destroy(false);
        Camera::Main()->object().SetPosition({0, 6.095f, -50});
        // The comparison serves as the power: rods 2 and 5 are tens, the other four are ones.
        for (int i = 0; i < 6; ++i) NumFactory::Instance().Create_Teriblock_LLL(random.Int(1, 10), i % 3 == 2, {float(i) * 1.7f - 4.5f, 7, 0});
        for (int i = 0; i < 2; ++i) NumFactory::Instance().Create(random.Int(1, 400), NumType::BALL, {random.Float(-4, 3), random.Float(5, 11), 0}, false);
        if (!Play()) return;
    }
}
