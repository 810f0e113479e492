/*
 * Tests things that are worn, carried or played with in the block world: accessories on rods, a
 * megaphone that names numbers, a flag that makes a slab, stones, a toy and a gramophone. The
 * tests put objects above the ground, step the engine until they rest, play a finger through
 * Press, Move, Lift or Drag, and then read positions, the text of World() or the sounds begun.
 * Waiting between these steps matters, as falling, sticking and merging take frames.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/Voice.h"
#include "engine/device/Sound.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/accessories/AccessoireMozzles.h"
#include "sandbox/devices/Flag.h"
#include "sandbox/props/Gramophone.h"
#include "sandbox/props/MovableProps.h"
#include "creatures/designs/Level_File.h"

class AccessoryTest : public BlockWorldTest {
protected:
    // Calls EngineTest::SetUp directly, past BlockWorldTest, so that this class picks its own
    // scene.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Receptors");
        Engine::Step(60);
    }
    // Takes the height of the foot, not of the centre: a rod of 3 with its foot at 0 is created at
    // y 1.5. Only value enters the height, so a rod with power 1 is placed as if it were that many
    // single units high.
    static BT_TetriBlock_Item* Rod(int value, float x, float foot, int power = 0) { return NumFactory::Instance().Create_Teriblock_LLL(value, power, {x, foot + float(value) / 2, 0}); }
    static AccessoireMozzles* Hat(float x, float y)
    {
        auto record = std::make_shared<AccessoireMozzlesConfig>();
        record->PrefabName = "Thimble";
        record->RootObject = "World";
        record->Position = {x, y, 0};
        return NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<AccessoireMozzles>(record);
    }
    template<class T> static T* Make(const char* path, Vector3 at) { return Copy(Content::Load<Template>(path), at)->Below<T>(); }
};

TEST_F(AccessoryTest, AHatFallsOnItsWearerAndLooksForANewOne)
{
    auto* rod = Rod(3, 0, 0);
    auto* hat = Hat(0, 6);
    Settle();
    EXPECT_EQ(hat->m_Num, rod);
    EXPECT_NEAR(hat->object().Position().y, 2.5f, 0.1f);   // on the highest unit
    Drag({0, 1}, {4, 2});
    Settle();
    EXPECT_NEAR(hat->object().Position().x, rod->object().Position().x, 0.1f);
    rod->Destroy(false);
    Settle();
    EXPECT_FALSE(hat->m_Sticked);
    EXPECT_LT(hat->object().Position().y, 1);              // on the ground, where a finger finds it
    EXPECT_GT(hat->object().Position().y, -1);
    auto* two = Rod(2, -4, 0);
    Settle();
    // The finger takes the hat 0.7 above its origin and lets go at 2.2, which leaves the origin at
    // 1.5, the centre of the top unit of a rod of 2.
    auto at = hat->object().Position().XY() + Vector2{0, 0.7f};
    Drag(at, {-4, 2.2f});
    Settle();
    EXPECT_EQ(hat->m_Num, two);
    EXPECT_TRUE(std::dynamic_pointer_cast<AccessoireMozzlesConfig>(hat->GetConfig())->Sticked);
}
TEST_F(AccessoryTest, AFeatherIsWornAndACarCarriesTheWholeStack)
{
    auto* rod = Rod(3, -4, 0);
    auto* feather = Make<Accessoire>("Accessoires/Plume", {-4, 6, 0});
    auto* car = Make<Accessoire>("Accessoires/Car", {3, 1, 0});
    Settle();
    EXPECT_EQ(feather->m_numb, rod);
    EXPECT_NEAR(feather->object().Position().y, 3, 0.1f);
    // The low rod spans 1.5 to 3.5 and the high one starts at 3.5, so the two touch when the joint
    // is made.
    auto *low = Rod(2, 3, 1.5f), *high = Rod(4, 3, 3.5f);
    high->CreateJoint(low);
    Settle();
    EXPECT_EQ(car->m_numb, high);
    // A rod of 2 has its foot 1 below its centre, and that foot rests at the height of the car's
    // own origin.
    EXPECT_NEAR(low->object().Position().y - 1, car->object().Position().y, 0.1f);
    Drag({3, 0.4f}, {6, 2});
    Settle();
    EXPECT_NEAR(low->object().Position().x, car->object().Position().x, 0.1f);
    EXPECT_GT(car->object().Position().x, 5);
    for (auto* gone : {low, high}) gone->Destroy(false);
    Settle();
    auto at = car->object().Position().x;
    auto* two = Rod(2, at, 1.5f);
    Rod(1, 0, 0);
    Settle();
    Drag({0, 0.5f}, two->object().Position().XY());        // who rides is fed, and rides on
    Settle();
    Drag({at, 0.4f}, {1, 2});
    Settle();
    // The 3 with the feather has stayed at -4; the other 3 is the 2 that was fed 1, and it must
    // have come along with the car.
    for (auto* item : Items()) EXPECT_NEAR(item->object().Position().x, item == rod ? -4 : car->object().Position().x, 0.1f);
    EXPECT_EQ(World(), "3 3");
}
TEST_F(AccessoryTest, TheMegaphoneSaysWhoComesAndWhoIsLetGoBeforeIt)
{
    auto* phone = Make<Accessoire>("Accessoires/Megaphone", {0, 1, 0});
    Settle();
    // Counts the clips of one number among the sounds begun since the last call. Taking the sounds
    // also clears them, which is why a bare said("") serves to forget what came before.
    auto said = [](const char* number) { auto all = Sound::TakeBegun(); return std::ranges::count(all, std::string("Sound/Duvorov/en/BASE/") + number); };
    said("");
    Rod(7, 1.6f, 0.1f);
    Engine::Step(180);
    EXPECT_EQ(said("7"), 1);
    auto* thirteen = NumFactory::Instance().Create<BT_Ball_Item>(13, {-3, 3, 0}, false);
    Engine::Step(60);
    for (int i = 0; i < 2; ++i) {
        Drag(thirteen->object().Position().XY(), {0.9f + 0.2f * float(i), 0.9f});
        Engine::Step(60);
        EXPECT_EQ(said("13"), 1) << i;
    }
    Voice::Say({"12", "PLUS", "1", "13"}, Voice::Option::WIN, 12, 1);         // the sum that made it says so
    Drag(thirteen->object().Position().XY(), {0.9f, 0.9f});
    said("");
    Engine::Step(240);
    EXPECT_EQ(said("13"), 0);
    auto at = thirteen->object().Position().XY();
    for (int i = 0; i < 4; ++i) {                          // tapped again and again: it falls into 10 and 3, and is gone itself
        Press(0, at);
        Lift(0);
        EXPECT_LE(MostSaid(20), 1) << i;
    }
    auto* wearer = Rod(2, -4, 1);
    Settle();
    // Held 0.7 above its origin and released 1.6 above the rod's centre, the phone ends 0.9 above
    // that centre, just under the top of a rod of 2.
    Drag(phone->object().Position().XY() + Vector2{0, 0.7f}, wearer->object().Position().XY() + Vector2{0, 1.6f});
    Settle();
    EXPECT_EQ(phone->m_numb, wearer);
    EXPECT_EQ(TouchManager::GetTouchableAtPosition(Pixels(wearer->object().Position().XY() + Vector2{0, 0.5f})), wearer);     // its face is free
}
TEST_F(AccessoryTest, OfASumBeforeTheMegaphoneOnlyTheTotalIsNamed)
{
    Make<Accessoire>("Accessoires/Megaphone", {0, 1, 0});
    // left is the text of World() afterwards, named the one number that may be heard. In the third
    // case 8 and 5 stand as 3+10 but are named 13 in a single clip.
    struct { int eater, eaten, another; const char *left, *named; } cases[] = {{1, 4, 0, "5", "5"}, {1, 4, 7, "5 7", "5"}, {8, 5, 0, "3+10", "13"}};
    for (auto& c : cases) {
        auto *eater = Rod(c.eater, 1.6f, 0.1f), *eaten = Rod(c.eaten, 4.5f, 0.1f);
        std::vector rods{eaten};
        if (c.another) rods.push_back(Rod(c.another, 2.7f, 0.1f));
        Engine::Step(180);
        for (auto* rod : rods) {                           // let go after the eater
            auto at = rod->object().Position().XY();
            Drag(at, at + Vector2{0, 1});
            Engine::Step(60);
        }
        Sound::TakeBegun();
        // Both ends of the drag are centres of lowest units: for a rod of 4 that is 1.5 below its
        // middle.
        Drag(eaten->object().Position().XY() - Vector2{0, float(c.eaten - 1) / 2}, eater->object().Position().XY() - Vector2{0, float(c.eater - 1) / 2});
        Engine::Step(300);
        EXPECT_EQ(World(), c.left);
        std::string named;
        // Joins the last path parts of the number and WIN clips in the order they began, so an
        // addend such as 4 would show up as an extra word and fail the comparison.
        for (auto& name : Sound::TakeBegun()) if (name.find("/BASE/") != name.npos || name.find("/WIN/") != name.npos) named += name.substr(name.rfind('/') + 1) + " ";
        EXPECT_TRUE(named == c.named + std::string(" ") || named == c.named + std::string(" WIN ")) << c.left << ": " << named;
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(60);
    }
}
TEST_F(AccessoryTest, WhoRollsToTheMegaphoneIsNamedABreathAfterASum)
{
    Make<Accessoire>("Accessoires/Megaphone", {0, 1, 0});
    Settle();
    Voice::Say({"6", "PLUS", "4", "10"}, Voice::Option::WIN, 6, 4);
    Rod(4, 1.6f, 0.1f);
    while (Voice::IsSaying()) Engine::Step();
    auto named = [] { return std::ranges::count(Sound::TakeBegun(), "Sound/Duvorov/en/BASE/4"); };
    // Counted from the end of the sum: no name in the first 15 frames, then one within the next
    // 60.
    Engine::Step(15);                                      // "10, 4" at one go is 14 in Chinese
    EXPECT_EQ(named(), 0);
    Engine::Step(60);
    EXPECT_EQ(named(), 1);
}
TEST_F(AccessoryTest, AFlagMakesASlabFromARod)
{
    auto* flag = Make<FlagScript>("Prefab/Flag", {-3, 2.8f, 0});
    auto* handle = flag->m_Strech.get();
    Rod(3, -4.07f, 0.7f, 1);                               // three tens are no height
    Settle();
    EXPECT_FALSE(flag->m_Receptor->m_Itm);
    Items()[0]->Destroy(false);
    Rod(3, -4.07f, 0.7f);
    Settle();
    ASSERT_TRUE(flag->m_Receptor->m_Itm);
    EXPECT_EQ(flag->m_CoeffY, 3);
    auto at = handle->object().Position().XY();
    Press(0, {4, 9});                                      // the other hand rests on the glass
    Press(1, at);
    Engine::Step(2);
    EXPECT_EQ(World(), "3");
    Move(1, at, at + Vector2{2.7f, 0});
    EXPECT_EQ(World(), "3*3");
    Rod(2, -4.07f, 0.7f);                                  // the next one is there already
    Settle();
    Lift(1);
    Lift(0);
    Settle();
    EXPECT_EQ(World(), "2 3*3");
    // The slab of height 3 lies on the ground with its centre at 1.5. The rod of 2 has its centre
    // at 1.62 and so its foot at 0.62, raised by the flag's receptor.
    for (auto* item : Items()) EXPECT_NEAR(item->object().Position().y, item->m_NumType == NumType::BLOB ? 1.5f : 1.62f, 0.1f);
    EXPECT_EQ(flag->m_CoeffY, 2);
    flag->m_Receptor->m_Itm->Destroy(false);
    Settle();
    Drag(handle->object().Position().XY(), {4, 5});        // without a rod it does nothing
    EXPECT_EQ(World(), "3*3");
}
TEST_F(AccessoryTest, AStoneIsCarriedByItsOwnFingerAndKeptInAWorld)
{
    auto record = std::make_shared<MovablePropsConfig>();
    record->PrefabName = "blubB03_Props";
    record->Position = {-3, 1, 0};
    auto* first = NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<MovableProps>(record);
    record->Position = {3, 1, 0};
    auto* second = NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<MovableProps>(record);
    Settle();
    auto place = [](MovableProps* p) { return p->m_Movable->object().Position().XY(); };
    auto from = place(first), to = place(second);
    Press(0, from);
    Press(1, to);
    Move(1, to, {5, 4});
    EXPECT_NEAR(place(first).x, -3, 0.2f);
    EXPECT_NEAR(place(second).x, 5, 0.2f);
    Engine::Step(5);                                       // put down, not thrown
    Lift(0);
    Lift(1);
    Settle();
    EXPECT_LT(place(second).y, 1);
    // Read now, because second must not be used once its object is destroyed.
    float wide = second->object().Scale().x;
    Level_File::GetWorld();
    auto text = Level_File::Serialize(*Level_File::m_Level);
    Destroy(&first->object());
    Destroy(&second->object());
    Engine::Step();
    Level_File::m_Level = Level_File::Deserialize(text);
    Level_File::SetWorld();
    auto all = FindAll<MovableProps>();
    ASSERT_EQ(all.size(), 2u);
    // Relies on the stones coming back in the order they were made, so that index 1 is the one
    // carried to 5.
    EXPECT_NEAR(place(all[1]).x, 5, 0.5f);
    EXPECT_EQ(all[1]->object().Scale().x, wide);
}
TEST_F(AccessoryTest, AToyThatIsFlungUpComesDownAgain)
{
    auto* toy = Copy(Content::Load<Template>("Prefab/Item/Mushroom"), {0, 1, 0}, {}, Find("World"));
    Settle();
    Press(0, toy->Position().XY());
    Move(0, toy->Position().XY(), {2, 11}, 4);
    // Lifted straight after the move, without the five frames of rest the stone got above, so the
    // toy leaves with its speed.
    Lift(0);
    Engine::Step(360);
    EXPECT_LT(toy->Position().y, 1);
}
TEST_F(AccessoryTest, ATapSwitchesTheMusic)
{
    auto record = std::make_shared<GramonPhoneConfig>();
    record->RootObject = "World";
    record->Sound = "Sound/Ambiance/menu";
    auto* player = dynamic_cast<Gramophone*>(NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate<Props>(record));
    ASSERT_TRUE(player);
    Settle();
    EXPECT_TRUE(player->m_Sound->IsPlaying());
    // A tap stays in place and lifts after 3 frames. The drag further down starts at the same
    // point but must leave the music on.
    auto tap = [] { Press(0, {0, 1.5f}); Engine::Step(3); Lift(0); Engine::Step(3); };
    tap();
    EXPECT_FALSE(player->m_Sound->IsPlaying());
    tap();
    EXPECT_TRUE(player->m_Sound->IsPlaying());
    Drag({0, 1.5f}, {4, 4});
    Settle();
    EXPECT_TRUE(player->m_IsPlaying);
    EXPECT_NEAR(player->object().Position().x, 4, 0.1f);
    EXPECT_NEAR(player->object().Position().y, 0, 0.1f);
    EXPECT_EQ(std::dynamic_pointer_cast<GramonPhoneConfig>(player->GetConfig())->Sound, "Sound/Ambiance/menu");
}
