/*
 * Builds generated levels in the template scene and plays their economy: things are dropped on
 * buildings, which take them as payment and put out goods, and the tests count by name what then
 * lies about. Give is the common way to pay, one copy at a time. The other tests cover the purse,
 * the rebuilding of a machine, the rooms at the ends of a row and shops that are put together by
 * hand.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Screen.h"
#include "foundation/utilities/SmallComponents.h"
#include "levels/LevelGenerator.h"
#include "levels/world/purse/Inventory.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/buildings/BuildingGenerator.h"
#include "sandbox/buildings/BuildingMan.h"
#include "sandbox/buildings/BuildingShop.h"

class IslandTest : public BlockWorldTest {
protected:
    // Calls EngineTest's set-up and not that of the direct base, because this scene takes the
    // place of the usual block world. The scene must be loaded first, since the level functions
    // build into it.
    void SetUp() override
    {
        EngineTest::SetUp();
        Screen::Turn(Orientation::LandscapeRight);
        LoadScene("ScTest_Template");
        Engine::Step(60);
    }
    static int Count(const std::string& name)
    {
        // Compares the whole name after the clone suffix is taken off, so a longer name that
        // merely begins alike isn't counted.
        auto all = FindAll<Core::Furniture::Accessoire::Accessoire>();
        return int(std::ranges::count_if(all, [&](auto* thing) { return WithoutClone(thing->object().Name()) == name; }));
    }
    static int Sparkling() { return int(std::ranges::count_if(FindAll<Particles>(), [](auto* p) { return p->object().Name().starts_with("FireworkLoop"); })); }
    // Drops so many of them there
    static void Give(int count, const std::string& name, Vector2 at)
    {
        for (int i = 0; i < count; ++i) {
            auto* thing = Copy(Content::Load<Template>("Accessoires/" + name), WithZ(at, 0));
            Engine::Step();
            // The copy gets a frame to start before it is offered, and the building a frame to
            // react. A thing the building doesn't want stays in the world and still counts.
            BuildingManager::Instance->Pay(*thing, at);
            Engine::Step();
        }
    }
};
TEST_F(IslandTest, LeavesBuyStarsAndStarsBuyMachinesAndDiamonds)
{
    // LvlFunc returns the building function; the second pair of brackets runs it.
    LevelGenerator::LvlFunc("Lvl_CookieIsland")();
    Engine::Step(60);
    EXPECT_EQ(Count("Feuille"), 30);
    const Vector2 stall{-46, 2}, machine{-35, 2}, lastStall{45, 2};
    Give(1, "Star", stall);                                // not what it wants: it stays
    EXPECT_EQ(Count("Star"), 1);
    // The stall takes two leaves for a star: after one leaf there is still 1 star, after the
    // second there are 2. The 30 leaves are unchanged because both copies were used up.
    Give(1, "Feuille", stall);
    EXPECT_EQ(Count("Star"), 1);
    Give(1, "Feuille", stall);
    EXPECT_EQ(Count("Star"), 2);
    EXPECT_EQ(Count("Feuille"), 30);

    // The 3 new stars make 5, and the machine keeps 3 of them, which leaves 2. After 1260 frames
    // it has made one; as nobody takes that one, the next 1260 frames add nothing.
    Give(3, "Star", machine);                              // its first level; then it makes one star each time one is taken
    EXPECT_EQ(Count("Star"), 2);
    Engine::Step(60 * 21);
    EXPECT_EQ(Count("Star"), 3);
    Engine::Step(60 * 21);
    EXPECT_EQ(Count("Star"), 3);

    // Ten stars open the stall and twenty more pay for one diamond. All 30 are used up, so the
    // count of stars is still 3 at the end.
    Give(10, "Star", lastStall);                           // it opens; only then its goods can be bought
    EXPECT_EQ(Count("diam"), 0);
    Give(20, "Star", lastStall);
    EXPECT_EQ(Count("diam"), 1);
    EXPECT_EQ(Count("Star"), 3);
    for (auto& entry : log) EXPECT_NE(entry.type, LogType::Error) << entry.text;
}
TEST_F(IslandTest, ATappedStarFliesToThePurseAndPaysNothing)
{
    LevelGenerator::LvlFunc("Lvl_CookieIsland")();
    Camera::Main()->object().Move({15, 0, 0});
    auto* star = Copy(Content::Load<Template>("Accessoires/Star"), {-35, 1, 0});
    Engine::Step(60);
    auto at = star->Position().XY();
    // The star lies on the machine, so a tap on it could be mistaken for a payment. That the input
    // still asks for 3 shows that the star went to the purse alone.
    auto* machine = dynamic_cast<BuildingUpgrader*>(BuildingManager::Instance->At(at));
    ASSERT_TRUE(machine);
    Press(0, at);
    Lift(0);
    Engine::Step(35);
    EXPECT_EQ(Count("Star"), 0);
    EXPECT_EQ(Inventory::Instance().GetQuantity("Star"), 1);
    EXPECT_EQ(machine->m_Input->m_Quantity, 3);
}
TEST_F(IslandTest, WhatLiesReadyDropsFromAMachineThatIsRebuilt)
{
    LevelGenerator::LvlFunc("Lvl_CookieIsland")();
    Give(3, "Star", {-35, 2});
    Engine::Step(60 * 21);
    // The three stars paid are gone by now, so the name can belong just to the one the machine has
    // made.
    auto* ready = Find("Star(Clone)");
    ASSERT_TRUE(ready);
    EXPECT_GT(ready->Position().y, 2);
    EXPECT_EQ(Sparkling(), 2);     // the leaf's, too
    // Pays for the next level while a star still lies ready. The same object must live on through
    // the rebuilding, as its height is read again below.
    Give(15, "Star", {-35, 2});
    Engine::Step(90);
    EXPECT_LT(ready->Position().y, 1);
    EXPECT_EQ(Sparkling(), 1);
}
TEST_F(IslandTest, TheRoomsAtTheEndsOfARow)
{
    // The level function works on objects with these names, so they must exist before it runs. It
    // hides the first, shows the second and lets Max and Max2 change places.
    new SceneObject("rocher");
    (new SceneObject("sortie"))->SetActive(false);
    (new SceneObject("Max2"))->SetPosition({20, 0, 0});
    // Read before the call, because afterwards Max2 stands here.
    auto end = Find("Max")->Position();
    LevelGenerator::LvlFunc("Lvl_GoHubBack")();
    Engine::Step(2);
    EXPECT_FALSE(Find("rocher")->IsActive());
    EXPECT_TRUE(Find("sortie")->IsActive());
    EXPECT_EQ(Find("Max")->Position().x, 20);
    EXPECT_EQ(Find("Max2")->Position(), end);
    // The second call swaps the two places back before the other end room is built. Three level
    // functions have then run, and still just one PermaLevel may be left.
    LevelGenerator::LvlFunc("Lvl_GoHubBack")();            // back again
    LevelGenerator::LvlFunc("Lvl_GoHub")();
    Engine::Step(2);
    EXPECT_EQ(FindAll<PermaLevel>().size(), 1u);
    EXPECT_GE(Count("Star"), 2);
    EXPECT_LE(Count("Star"), 4);
}

// Buys fifteen times from a shop built by hand at the origin. The paying function is handed in
// because Give is a protected member of the fixture, which a free function can't reach.
template<class Shop> static void BuyOften(int price, const std::string& of, void (*give)(int, const std::string&, Vector2))
{
    auto* place = new SceneObject("Shop", new SceneObject("Sign"));
    place->Add<BoxCollider>()->trigger = true;
    auto* shop = place->Add<Shop>();
    Engine::Step(2);
    for (int i = 0; i < 15; ++i) {
        // Looked up anew in each round, since the shop may offer something else after a sale. A
        // path such as Accessoires/Star becomes Star(Clone); a path without a slash is used whole,
        // because npos + 1 is 0.
        auto path = shop->m_LPrefab.at(shop->m_Output->m_Object);
        auto name = path.substr(path.rfind('/') + 1) + "(Clone)";
        EXPECT_TRUE(Content::Load<Material>(shop->m_LIcon.at(shop->m_Output->m_Object)));
        EXPECT_EQ(shop->m_Input->m_Quantity, price);
        // Pays all but one and then the last one, to prove the exact price: at a price of 4, three
        // stars bring nothing and the fourth brings the goods.
        give(price - 1, of, {});
        EXPECT_FALSE(Find(name)) << name;
        give(1, of, {});
        ASSERT_TRUE(Find(name)) << name;
        // Otherwise the next round could find these goods and take them for new ones.
        Destroy(Find(name));
        Engine::Step();
    }
    // The sign is the parent, so this removes the shop as well and leaves the origin free for the
    // next kind.
    Destroy(place->Parent());
    Engine::Step();
}
TEST_F(IslandTest, ReadyMadeShopsSellWhatTheyShow)
{
    BuyOften<Shop_01>(4, "Star", Give);
    BuyOften<Shop_02>(3, "Star", Give);
    BuyOften<Shop_03>(10, "Star", Give);
    BuyOften<Shop_04>(2, "Star", Give);
    BuyOften<Shop_05>(2, "diam", Give);
    BuyOften<Shop_Balcon>(4, "Star", Give);
}
