/*
 * Follows stars and hats between the room, where they are objects, and the inventory, where they
 * are quantities under a name. Each test changes one side by tap, drag or payment and then
 * compares both, through Stars() for the stock and Things() for what lies about. Frames pass
 * between the two because flights, openings and payments take time.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/drawing/Screen.h"
#include "levels/world/purse/ClickToEarn.h"
#include "levels/world/purse/Inventory.h"
#include "levels/world/purse/InventoryScript.h"
#include "sandbox/accessories/Accessoire.h"
#include "shell/EachChildAnew.h"

// The purse of stars, at home where they are spent
class PurseOfStarsTest : public BlockWorldTest {
protected:
    using Thing = Core::Furniture::Accessoire::Accessoire;
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
        LoadScene("ScDorazoz_Map");
        Engine::Step(90);
        // Holds for the camera as it stands after loading; the shop test, which moves the camera,
        // looks the counter up again.
        purse = Find("CoinCounter")->Position().XY();
    }
    static int Stars() { return Inventory::Instance().GetQuantity("Star"); }
    // The copy bears the name with "(Clone)" added, which is how the tests find it. One frame
    // passes before it is handed back.
    static SceneObject& Put(const char* thing, Vector2 at) { auto* o = Copy(Content::Load<Template>(std::string("Accessoires/") + thing), WithZ(at, 0)); Engine::Step(); return *o; }
    static void Tap(Vector2 at) { Press(0, at); Engine::Step(2); Lift(0); Engine::Step(3); }
    static std::string Things()
    {
        std::string all;
        for (auto* thing : FindAll<Thing>()) all += (all.empty() ? "" : " ") + WithoutClone(thing->object().Name());
        return all;
    }
    Vector2 purse;
};
TEST_F(PurseOfStarsTest, ATappedStarFliesIntoIt)
{
    Put("Star", {6, 3});
    Press(1, {4, 11});                                     // a hand rests on the glass
    Engine::Step(60);
    auto at = Find("Star(Clone)")->Position().XY();
    Drag(at, at + Vector2{-3, 0});                         // carried, not tapped
    Engine::Step(60);
    EXPECT_EQ(Things(), "Star");
    // The star leaves the room at once but is counted only when its flight ends: still 0 after the
    // tap's own 5 frames, 1 after 35 more.
    Tap(Find("Star(Clone)")->Position().XY());
    EXPECT_EQ(Things(), "");
    EXPECT_EQ(Stars(), 0);
    Engine::Step(35);
    EXPECT_EQ(Stars(), 1);
    Lift(1);
    for (float x : {5.0f, 6.0f, 7.0f}) Put("Star", {x, 6});
    // Takes the three loose stars in one call: 1 + 3 = 4.
    ClickToEarn::All();
    Engine::Step(35);
    EXPECT_EQ(Stars(), 4);
}
TEST_F(PurseOfStarsTest, AStarComesOutAndGoesBack)
{
    Tap(purse);
    EXPECT_EQ(Things(), "");                               // nothing out of nothing
    EXPECT_EQ(Stars(), 0);
    // Added under the copy's name yet read back as "Star", so the stock must drop the suffix.
    Inventory::Instance().Add("Star(Clone)", 2);
    Tap(purse);
    EXPECT_EQ(Stars(), 2);
    EXPECT_EQ(Things(), "");
    // A tap left the 2 stars where they were; a drag out of the purse takes one, 2 - 1 = 1.
    Drag(purse, {5, 6});
    EXPECT_EQ(Stars(), 1);
    EXPECT_EQ(Things(), "Star");
    Engine::Step(60);
    Drag(Find("Star(Clone)")->Position().XY(), purse);
    Engine::Step(3);
    EXPECT_EQ(Stars(), 2);
    EXPECT_EQ(Things(), "");
    Put("Bonnet02", {6, 1});
    Engine::Step(60);
    Drag(Find("Bonnet02(Clone)")->Position().XY(), purse);
    Engine::Step(3);
    EXPECT_EQ(Things(), "Bonnet02");                       // it takes stars only
    EachChildAnew::Begin();
    EXPECT_EQ(Stars(), 0);
}
TEST_F(PurseOfStarsTest, TheBagKeepsWhatItCanHandOut)
{
    auto& stock = Inventory::Instance();
    stock.Add("Star", 1);
    auto at = Find("Bag")->Position().XY();
    Camera::Main()->object().SetPosition({at.x, 5.7f, -50});
    Engine::Step(5);
    Tap(at + Vector2{0, 1});
    auto* bag = FindFirst<Core::GameDesign::InventoryScript>();
    // One line for each kind in stock, so the single star gives one.
    ASSERT_EQ(bag->m_LGo.size(), 1u);
    auto line = bag->m_LGo[0]->Position().XY();
    Put("Bonnet02", at + Vector2{4, 1});
    Engine::Step(60);
    Drag(Find("Bonnet02(Clone)")->Position().XY(), line);
    Engine::Step(3);
    EXPECT_EQ(stock.GetQuantity("Bonnet02"), 1);
    Tap(at + Vector2{0, 1});
    Tap(at + Vector2{0, 1});
    ASSERT_EQ(bag->m_LGo.size(), 2u);
    Drag(bag->m_LGo[0]->Position().XY(), at + Vector2{4, 5});
    EXPECT_EQ(Things(), "Bonnet02");
    EXPECT_EQ(stock.GetQuantity("Bonnet02"), 0);
    EXPECT_EQ(stock.GetQuantity("Star"), 1);
    Drag(bag->m_LGo[0]->Position().XY(), at + Vector2{4, 5});          // there is no second one
    EXPECT_EQ(stock.GetQuantity("Bonnet02"), 0);
    Engine::Step(60);
    // Dropped halfway between the two lines, so the bag must take things beside its lines too.
    Drag(Find("Bonnet02(Clone)")->Position().XY(), (bag->m_LGo[0]->Position().XY() + bag->m_LGo[1]->Position().XY()) / 2);
    Engine::Step(3);
    EXPECT_EQ(stock.GetQuantity("Bonnet02"), 1);
}
TEST_F(PurseOfStarsTest, StarsArePaidInShops)
{
    Inventory::Instance().Add("Star", 3);
    Camera::Main()->object().SetPosition({-10.5f, 5.7f, -50});
    Engine::Step(5);
    Press(1, {-8, 12});                                    // a hand rests on the glass
    for (int paid = 0; paid < 2; ++paid) {
        Drag(Find("CoinCounter")->Position().XY(), {-12.75f, 3});
        Engine::Step(20);
    }
    Lift(1);
    Engine::Step(120);
    // Two of the 3 stars are paid, and the one thing then in the room is no star but what they
    // bought.
    EXPECT_EQ(Stars(), 1);
    EXPECT_EQ(FindAll<Thing>().size(), 1u) << Things();
    EXPECT_NE(Things(), "Star");
}
