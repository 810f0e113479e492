/*
 * Checks how numbers look, how the loading screens cover a change of scenes, and that saving a
 * world loses nothing. The display tests hand a number record to a registry and look at the object
 * that comes back. The saving tests build stacks and balls, write them down with ConfigSerializor
 * or Level_File, often while a merge is running, and compare sums or the text of World. The sums
 * must hold in any frame, as a scene can be left at any time.
 */
#include "BlockWorldTest.h"
#include "creatures/designs/Level_File.h"
#include "creatures/displays/LoadingScreens.h"
#include "creatures/displays/NumberDisplays.h"
#include "creatures/displays/OsmoseSprite.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Screen.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Text.h"
#include "foundation/records/ConfigSerializor.h"
#include <numeric>
#include "foundation/widgets/Layout.h"

class DisplaysTest : public BlockWorldTest {
protected:
    static std::shared_ptr<NumConfig> Number(int full, int value = 1, int power = 0)
    {
        auto n = std::make_shared<NumConfig>();
        n->FullValue = full;
        n->Value = value;
        n->TenPower = power;
        return n;
    }
};
TEST_F(DisplaysTest, EachRegistryShowsTheNumberItsWay)
{
    EXPECT_EQ(FactoryRDisplayMini().FindOrInstantiate(Number(250, 5))->Name(), "Mininumb : 5");
    EXPECT_EQ(FactoryRDisplayWrite().FindOrInstantiate(Number(105))->Get<TextLabel>()->text, "105");
    // A 13 is drawn as the sprite for ten with "rod-3" beside it. The power 5 comes out as 3 in
    // the sprite.
    auto* rod = FactoryRDisplayFullRod().FindOrInstantiate(Number(0, 13, 5))->Get<RodSprite>();
    EXPECT_TRUE(rod->m_Rod10SpriteRenderer->object().IsActive());
    EXPECT_EQ(rod->m_RodSpriteRenderer->picture->name, "rod-3");
    EXPECT_EQ(rod->m_TenPow, 3);
    EXPECT_FLOAT_EQ(rod->m_PowSpriteRenderer->object().LocalPosition().y, 6.7f);
    EXPECT_EQ(FactoryRDisplayHead().FindOrInstantiate(Number(0, 4))->Get<RodSprite>()->m_RodSpriteRenderer->picture->name, "head-4");
    auto* osmose = FactoryRDisplayOsmose().FindOrInstantiate(Number(305))->Get<OsmoseSprite>();
    std::string digits;
    // Writes each digit with the number of children of its body: 305 gives three segments, the
    // first with the most parts.
    for (auto& segment : osmose->m_LOsmose) digits += segment->m_TextValue->text + "x" + std::to_string(segment->m_RootBody->Children().size()) + " ";
    EXPECT_EQ(digits, "3x3 0x1 5x2 ");                     // body, eye and mouth; body; body and tail
    osmose->SetAlpha(0.3f);
    // The alpha has to reach the parts of a segment as well; the eye is looked at in the first
    // segment, which has one.
    EXPECT_EQ(osmose->m_LOsmose[0]->m_Eye->colour, (Colour{1, 1, 1, 0.3f}));
}
// Adds nothing to its base: the registry chooses by class, and this one is registered nowhere
// itself.
struct TallRodConfig : RodConfig {};
DESCRIBE(TallRodConfig, RodConfig) {}
TEST_F(DisplaysTest, FactoriesFindOrBuildByTheRecordsClass)
{
    FactoryRegistry<IConfigurable> registry;
    // This factory builds from the prefab that the record names; the other one only looks for a
    // RodSprite that exists and configures it.
    auto built = std::make_shared<FactoryAccessories>(NumSceneDirectoryServices::Instance->instantiator, "Prefab");
    auto found = std::make_shared<FactoryFindAndConfigure<RodSprite>>();
    registry.RegisterFactory<IConfig>(built);
    registry.RegisterFactory<RodConfig>(found);
    registry.RegisterFactory<RodConfig>(built);            // the first one stays
    auto rod = std::make_shared<RodConfig>();
    auto tall = std::make_shared<TallRodConfig>();
    rod->Value = 7;
    EXPECT_EQ(registry.FindOrInstantiate(rod), nullptr);   // none is there yet
    tall->PrefabName = "Rod";
    // Both IConfig and RodConfig are bases of the record. The factory of IConfig answers, so an
    // object is built although RodConfig is nearer.
    auto* made = registry.FindOrInstantiate<RodSprite>(tall);          // the earliest base
    ASSERT_TRUE(made);
    EXPECT_EQ(made->object().Name(), "Rod");
    EXPECT_EQ(registry.FindOrInstantiate(rod), made);
    // The finder has also written the record's value into the object it found.
    EXPECT_EQ(made->Value(), 7);
    // The object found is no ball, so asking for one gives null instead of a wrong pointer.
    EXPECT_EQ(registry.FindOrInstantiate<BT_Ball_Item>(rod), nullptr);
    // Names that lead to no prefab, or out of the folder of prefabs, must throw and not return
    // null.
    for (auto* name : {"Nothing", "../Scenes/Demo", "../../tests/assets/Scenes/EmptyWorld", ""}) {
        tall->PrefabName = name;
        EXPECT_THROW(registry.FindOrInstantiate(tall), ContentError) << name;
    }
    EXPECT_EQ(NumSceneDirectoryServices::Instance->designFactory->FindOrInstantiate(rod), nullptr);    // registered nowhere
}
TEST_F(DisplaysTest, ATappedSquareOfTheCurtainVanishesAndSpeaks)
{
    NumFactory::Instance().Create_Teriblock_LLL(5, 0, {0, 3, 0});      // a creature behind it stays where it is
    auto* curtain = Copy(Content::Load<Template>("Prefab/LoadAnimRod"))->Get<LoadAnimRod>();
    Engine::Step(120);
    // Drops the sounds begun so far, so the next call returns just those of the tap.
    Sound::TakeBegun();
    Press(0, {0, 3});
    EXPECT_EQ(Sound::TakeBegun().size(), 1u);
    EXPECT_EQ(std::ranges::count_if(curtain->m_LGo, [](auto& block) { return block->object().template Below<RodSprite>()->m_Alpha == 0; }), 1);
    Lift(0);
    curtain->StartFadeOut();
    Engine::Step(30);
    // The call above emptied the list, so this also shows that lifting the finger began no sound.
    EXPECT_EQ(Sound::TakeBegun(), std::vector<std::string>{"Sound/LOAD_disappear"});
}
TEST_F(DisplaysTest, ASceneLeftInTheMiddleOfAMergeKeepsTheSum)
{
    auto* services = NumSceneDirectoryServices::Instance.get();
    // Counted from the end of the drag, which itself takes 27 frames: 1 to press, 20 to move, 5 to
    // rest and 1 to lift.
    for (int frames : {0, 10, 36, 40, 45, 60, 80}) {
        for (auto* item : Items()) item->Destroy(false);
        Settle(2);
        auto& factory = NumFactory::Instance();
        factory.Create_Teriblock_LLL(9, 0, {-3, 4.5f, 0});
        factory.Create_Teriblock_LLL(8, 0, {2, 4, 0});
        Settle();
        Drag({-3, 4.5f}, {2, 4.3f});
        Engine::Step(frames);
        ConfigSerializor scene(services->designFactory);
        // Written down in the middle of the merge. The merge then runs to its end and its result
        // is destroyed, so the sum below comes from the text alone.
        auto text = scene.SerializeScene({});
        Settle();
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(2);
        scene.Populate(text);
        Settle(60);
        int sum = 0;
        for (auto* item : Items()) sum += item->GetWorth();
        // 9 + 8, whether the text was taken before, during or after the merge.
        EXPECT_EQ(sum, 17) << frames << " " << World();
    }
}
TEST_F(DisplaysTest, TheCurtainCoversEveryFormat)
{
    // The columns are ten times width over height, rounded up: 768 by 1024 gives 7.5 and so 8,
    // 1280 by 720 gives 17.8 and so 18.
    struct { int width, height, columns; } formats[] = {{768, 1024, 8}, {1024, 768, 14}, {1280, 720, 18}, {450, 800, 6}};
    for (auto& f : formats) {
        Screen::Resize(f.width, f.height);
        auto* curtain = Copy(Content::Load<Template>("Prefab/LoadAnimRod"))->Get<LoadAnimRod>();
        std::string told;
        curtain->m_ActFadeIn += [&] { told += "covered "; };
        curtain->m_ActFadeOut += [&] { told += "free"; };
        Engine::Step();
        EXPECT_TRUE(GOLoader::m_IsLoading);
        EXPECT_EQ(curtain->m_LGo.size(), size_t(f.columns) * 10);
        Engine::Step(120);
        EXPECT_EQ(told, "covered ");
        Camera::Main()->object().Move({0, 0, 50});         // the next scene's stands elsewhere,
        Camera::Main()->size = 500;                        // and may see hundreds of numbers
        Engine::Step(2);
        EXPECT_GT(curtain->m_Background->Position().z, curtain->m_LGo.front()->object().Position().z);
        // Taller than twice the camera's size of 500, so it must have grown with the camera after
        // the curtain was made.
        EXPECT_GT(curtain->m_Background->Get<Renderer>()->WorldBounds().Size().y, 1000);
        curtain->StartFadeOut();
        Engine::Step(240);
        EXPECT_EQ(told, "covered free");
        EXPECT_FALSE(GOLoader::m_IsLoading);
        // The callbacks hold told by reference, and told ends with this round, so the curtain must
        // go in the same round.
        Destroy(&curtain->object());
        Engine::Step();
    }
}
TEST_F(DisplaysTest, AShieldCoversTheChangeOfScenes)
{
    auto* screen = (new SceneObject("Screen"))->Add<GOLoader>();
    auto* shield = new SceneObject("Shield", &screen->object());
    auto* drawn = shield->Add<MeshRenderer>();
    screen->m_Bouclier = shield;
    // Scales the shield over a time of 0.5, which is over after more than 20 and fewer than 40
    // steps, as the checks below expect.
    auto grows = [](float from, float to) {
        auto clip = std::make_shared<AnimationClip>();
        clip->tracks = {{"Shield", "scale", {{0, from}, {0.5f, to}}, true}};
        return clip;
    };
    screen->fadeIn = grows(0, 10);
    screen->fadeOut = grows(10, 30);
    std::string told;
    screen->m_ActFadeIn += [&] { told += "covered "; };
    screen->m_ActFadeOut += [&] { told += "free"; };
    Engine::Step(20);
    EXPECT_EQ(told, "");
    EXPECT_TRUE(GOLoader::m_IsLoading);
    Engine::Step(20);
    EXPECT_EQ(told, "covered ");
    // Moves the old camera away, so the place expected after the change can only come from the
    // camera of the new scene.
    Camera::Main()->object().SetPosition({7, 7, 7});
    LoadScene("EmptyWorld");
    Slot listening;
    // Checked while the scene reports itself loaded: the screen must already stand before the new
    // camera then, not a frame later.
    listening = Scenes::Loaded() += [&](Scene&) { EXPECT_EQ(screen->object().Position(), (Vector3{0, 6.095f, -49})); };
    Engine::Step(2);
    screen->StartFadeOut();
    Engine::Step(15);
    // Caught in the middle of the clip: at a scale of 20, halfway from 10 to 30, the expected
    // alpha is 10 / 40 * 0.5 = 0.125.
    EXPECT_NEAR(drawn->material->tint.a, 10 / (2 * shield->LocalScale().y) * 0.5f, 0.01f);
    Engine::Step(25);
    EXPECT_EQ(told, "covered free");
    EXPECT_FALSE(GOLoader::m_IsLoading || drawn->IsOn());
}
TEST_F(DisplaysTest, WhoLeavesInTheMiddleOfAMergeLosesNothing)
{
    auto& factory = NumFactory::Instance();
    auto* eaten = factory.Create_Teriblock_LLL(9, 0, {-3, 4.5f, 0});
    factory.Create_Teriblock_LLL(8, 0, {2, 4, 0});
    factory.Create_Teriblock_SubValue(3, 0, {5, 2, 0}, {4});
    Settle();
    ConfigSerializor scene(NumSceneDirectoryServices::Instance->designFactory);
    // Takes stock of the world in both ways of saving, and checks that they agree and that each
    // record's full value is its own value plus its sub-values. Returns the sum, which has to be 9
    // + 8 + 3 + 4 = 24 at all times.
    auto kept = [&] {
        Level_File::GetWorld();
        int sum = 0, full = 0;
        // The cast to a reference throws if an element is of another class, so the test can't pass
        // over it in silence.
        for (auto& e : Level_File::m_Level->m_LElement) sum += dynamic_cast<Core::Menus::Teacher::Data_Tetriblock&>(*e).m_Value;
        // Cleared and registered anew on each call, as the items change from frame to frame.
        scene.Clear();
        scene.RegisterAllConfigurable();
        for (auto& record : scene.Dump()) if (auto* rod = dynamic_cast<NumConfig*>(record.get())) {
            EXPECT_EQ(rod->FullValue, std::accumulate(rod->SubValue.begin(), rod->SubValue.end(), rod->Value));
            full += rod->FullValue;
        }
        EXPECT_EQ(full, sum);
        return sum;
    };
    Drag(eaten->object().Position().XY(), {2, 4.3f});      // 9 and 8: over ten
    // Takes stock before each step, so the frame in which the finger lifts is checked too.
    for (int i = 0; i < 150; ++i, Engine::Step()) EXPECT_EQ(kept(), 24) << i;
    Press(0, {3.8f, 2});                                   // the upper piece takes in the 3 above
    Move(0, {3.8f, 2}, {6.5f, 2}, 8);
    for (int i = 0; i < 150; ++i, Engine::Step()) EXPECT_EQ(kept(), 24) << i;
    Lift(0);
    EXPECT_EQ(World(), "2 5 7+10");

    for (auto* item : Items()) item->Destroy(false);
    auto* units = factory.Create<BT_Ball_Item>(47, {0, 6, 0}, false)->GetLast();
    Engine::Step(5);
    // The place is read anew for each tap. Each tap takes one off the 47, which leaves 44 and a
    // ball of 3.
    for (int tap = 0; tap < 3; ++tap) { Press(0, units->object().Position().XY()); Lift(0); }
    for (int i = 0; i < 60; ++i, Engine::Step()) {
        scene.Clear();
        scene.RegisterAllConfigurable();
        int sum = 0;
        for (auto& record : scene.Dump()) if (auto* number = dynamic_cast<NumConfig*>(record.get())) {
            // While the ones are on their way, each number must still be written as a ball, or it
            // would come back as something else.
            EXPECT_EQ(number->NumT, NumType::BALL) << i;
            sum += number->Value;
        }
        EXPECT_EQ(sum, 47) << i;
    }
    EXPECT_EQ(World(), "(3) (44)");
}
TEST_F(DisplaysTest, AWorldComesBackAsItWas)
{
    auto& factory = NumFactory::Instance();
    factory.Create_Teriblock_SubValue(3, 0, {-3, 1, 0}, {5, 2});
    factory.Create_Teriblock_LLL(7, 1, {0, 3.5f, 0});
    factory.Create(305, NumType::BALL, {1, 9, 0}, false);
    Settle(180);
    auto before = World();
    auto places = [] {
        std::vector<Vector3> all;
        for (auto* rod : FindAll<BT_TetriBlock_Item>()) all.push_back(rod->object().Position());
        // Orders the places by x first and then by y, so the same rod has the same index before
        // and after, in whatever order they are found.
        std::ranges::sort(all, {}, [](auto& p) { return p.x * 100 + p.y; });
        return all;
    };
    auto there = places();
    auto* services = NumSceneDirectoryServices::Instance.get();
    ConfigSerializor scene(services->designFactory);
    auto text = scene.SerializeScene({});
    Level_File::GetWorld();
    Level_File::Sauvegarder("Room");
    auto clear = [&] { for (auto* item : Items()) item->Destroy(false); Engine::Step(2); };
    auto expectPlaces = [&] {
        auto now = places();
        // Leaves only this lambda, not the test, but it keeps the loop from reading past the end
        // of the shorter list.
        ASSERT_EQ(now.size(), there.size());
        for (size_t i = 0; i < now.size(); ++i) EXPECT_LT(Distance(now[i].XY(), there[i].XY()), 0.05f) << i;
    };
    clear();
    scene.Populate(text);
    Settle(60);
    EXPECT_EQ(World(), before);
    expectPlaces();

    clear();
    // A name that was never saved gives an empty level. "Room" is loaded after it, so that
    // SetWorld builds the right one.
    EXPECT_EQ(Level_File::Charger("Nowhere")->m_LElement.size(), 0u);
    Level_File::Charger("Room");
    Level_File::SetWorld();
    Settle(300);                                           // its joints are forgotten, the stack still stands
    // The stack of 3, 5 and 2 comes back as three single rods, and the ball of 305 isn't part of
    // the level. The power of the 7 is kept.
    EXPECT_EQ(World(), "2 3 5 7x10");
    expectPlaces();
    EXPECT_EQ(Level_File::Serialize(File_Level()), R"({"CameraSize":0.0,"m_LElement":[]})");
    // The members stand in another order than they are written in, numbers have no decimals and
    // m_TenPow is left out. Reading must accept that, and writing gives the fixed order, with 0
    // for the power and 1.0 for the 1.
    auto one = Level_File::Deserialize(R"({"m_LElement":[{"$type":"Veltrix.Duvorov.Core.Menus.Teacher.Data_Tetriblock, any","m_Type":"Tetriblock","m_Position":{"z":3,"x":1,"y":2},"m_Value":7}]})");
    auto written = Level_File::Serialize(*one);
    EXPECT_NE(written.find(R"(","m_Value":7,"m_TenPow":0,"m_Position":{"x":1.0,"y":2.0,"z":3.0},"m_Type":"Tetriblock"}]})"), written.npos) << written;
}
