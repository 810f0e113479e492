/*
 * Plays the preschool scene by way of the save menu and checks that a saved game brings back what
 * belongs to it and nothing of its neighbours. The usual path is NewGame or OpenGame, some play, a
 * scene change or a simulated kill, then OpenGame again, with the state compared as one string
 * from Seen. Between scenes the state lives in AppStorage under keys such as SaveSlot_00/scene,
 * which some tests overwrite by hand to imitate damage. Scene changes take many frames, so Settle
 * has to run before the new scene's objects are looked up. The later tests leave saving aside and
 * try the map, the arrows, the whirl, the shelf and the corner buttons.
 */
#include "creatures/NumFactory.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/rules/RlDragNDrop.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Preferences.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/widgets/ScreenEffects.h"
#include "hub/puzzle/ValueDisplayer.h"
#include "menus/gate/AgeGatePopUp.h"
#include "menus/shelf/BT_Progression.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/effects/VortexTool.h"
#include "modes/preschool/map/BT_MapMain.h"
#include "modes/preschool/rewards/BoxCadeau.h"
#include "modes/preschool/saves/ScMenuSave.h"
#include "modes/preschool/saves/SceneSaves.h"
#include "modes/preschool/tutor/ScPreSchool.h"
#include "modes/preschool/view/BT_ArrowCamera.h"
#include "sandbox/accessories/AccessoireMozzles.h"
#include "sandbox/toolbox/ToolBox.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include <algorithm>
#include <set>

using namespace Veltrix::Duvorov;
using namespace Core;
using Menus::ScPreSchool;
using Menus::Interface::BT_ArrowCamera;
using Menus::Interface::Map::BT_MapMain;
using Menus::Interface::Map::MapUnlocker;
using Menus::Save::ScMenuSave;

// The helpers look their objects up anew at each call, because a scene change replaces them. Hold
// no reference from Menu() or Map() across a load.
class SavedGamesTest : public EngineTest {
protected:
    // The first 5 frames let a load that was just asked for create its loader or its fade; without
    // them the loop could find neither and end at once. The limit of 1200 frames keeps a stuck
    // load from hanging the run, but reaching it reports nothing: the caller's next check has to
    // notice.
    static void Settle()                                   // until the curtain has fallen away
    {
        Engine::Step(5);
        auto darkens = [] { return Fade::Instance && Fade::Instance->m_FadeType == Fade::FadeType::Out; };
        for (int i = 0; i < 1200 && (ScLoading::loader || darkens()); ++i) Engine::Step();
        Engine::Step(30);
    }
    static void Open(const char* scene) { LoadScene(scene); Settle(); }
    static ScMenuSave& Menu() { return *ScMenuSave::Inst; }
    static BT_MapMain& Map() { return *FindFirst<BT_MapMain>(); }
    static const std::string& Where() { return Scenes::Active()->name; }
    static auto& Storage() { return *ProfileContextManager::Instance->AppStorage; }
    // Calls the touch handler directly, past the Input fingers, so it works even if something
    // covers the button or the view is elsewhere. A wrong name is not caught here, as the result
    // of Find is used unchecked.
    static void Press(const char* name) { Find(name)->Get<Touchable>()->OnTouchDown(); }
    static void NewGame()
    {
        Open("ScMenuSave");
        // One past the last saved game: with games at places 0 and 1 this shows place 2, where a
        // new one can be begun.
        Menu().m_CurrentSaveShown = int(Menu().m_LSaveInfo.size());
        Menu().MoveToTarget();
        Press("NewGameButton");
        Settle();
        // A failed ASSERT leaves just this helper, not the test that called it, so the test runs
        // on in the wrong scene and more failures may follow the first.
        ASSERT_EQ(Where(), "ScPreSchool_Dragon");
    }
    // The place is an index into the list of saved games, not the slot number in the storage keys.
    // The button pressed is "Save1" whatever the place, so the menu has to be moved there first.
    static void OpenGame(int place)
    {
        Open("ScMenuSave");
        Menu().m_CurrentSaveShown = place;
        Menu().MoveToTarget();
        Press("Save1");
        Settle();
        ASSERT_EQ(Where(), "ScPreSchool_Dragon");
    }
    // The numbers stand in the order in which FindAll gives the toolboxes, so two strings match
    // only if that order is the same after a load.
    static std::string Tools()
    {
        std::string all;
        for (auto* t : FindAll<ToolBox>(true)) all += std::to_string(int(t->m_CurrentTool)) + " ";
        return all;
    }
    // What a child would see of its game
    static std::string Seen()
    {
        // Joined into one string so that a failed comparison prints the whole state. Locked places
        // and slots are left out, and crowns and creatures are merely counted: one that has moved
        // goes unnoticed here, which is why WhatLiesAtTheEdgeLiesThereTomorrow looks at a
        // position.
        std::string seen = "zoom " + std::to_string(ScPreSchool::m_DebugZoom) + ", tools " + Tools() + ", open:";
        for (auto& place : Map().m_TheButtons) if (!place->IsLocked()) seen += " " + place->object().Name();
        for (auto& slot : ProgressionDisplayer::m_LSlot) if (!slot->m_IsLocked) seen += " " + slot->m_Item;
        seen += ", crowns " + std::to_string(FindAll<AccessoireMozzles>().size()) + ", creatures " + std::to_string(FindAll<BT_Generic_Item>().size());
        return seen;
    }
    static void PlayOn()                                   // a place, a thing, a tool, the far view, and a crown that lies there
    {
        // Things are built from config records, the same kind of record that a saved scene's text
        // consists of, so what is made here can be saved and built again.
        PreSchool::FactoryRPS factory(std::make_shared<Container>());
        Map().UnlockMap("PS_3");
        ProgressionDisplayer::Instance->Unlock(0);
        auto pipe = std::make_shared<ToolBoxConfig>();
        pipe->ToolBoxName = "ToolBoxRight";
        pipe->LTool = {"RodFaceU"};
        factory.FindOrInstantiate(pipe);
        FindFirst<ScPreSchool>()->SetZoom(1);
        auto crown = std::make_shared<AccessoireMozzlesConfig>();
        crown->PrefabName = "Couronne";
        crown->Position = {2, 3, 0};
        factory.FindOrInstantiate(crown);
        Engine::Step(120);
    }
    // Imitates a killed app by running the fixture's end and start around a copy of the data
    // directory. The copy is taken first, so nothing that TearDown still writes or clears away can
    // count as saved.
    void KilledAndStartedAgain()
    {
        auto kept = data.string() + "-kept";
        // A broken-off run may have left this directory behind, and copying onto files that exist
        // would throw.
        std::filesystem::remove_all(kept);
        std::filesystem::copy(data, kept, std::filesystem::copy_options::recursive);
        EngineTest::TearDown();
        EngineTest::SetUp();
        // SetUp has made a new data directory, and a rename onto a directory that isn't empty
        // fails, so it has to go first.
        std::filesystem::remove_all(data);
        std::filesystem::rename(kept, data);
        // SetUp ran while the new directory was in place, so the preferences must be read once
        // more from the files just put back.
        Preferences::Reload();
    }
};

// Game 0 is played and game 1 left untouched, then both are opened in turn. The way out leads once
// through the puzzle intro and once through the menu, so saving must not depend on where the child
// goes.
TEST_F(SavedGamesTest, TwoGamesInTurnKeepWhatIsTheirs)
{
    NewGame();
    auto fresh = Seen();
    PlayOn();
    auto played = Seen();
    // Guards the comparisons below: if PlayOn changed nothing that Seen reports, a mix-up of the
    // two games could not be told from success.
    ASSERT_NE(fresh, played);
    ScLoading::LoadScene("ScIntroPuzzle");                 // as its way home does
    Settle();
    NewGame();
    EXPECT_EQ(Seen(), fresh);
    ScLoading::LoadScene("ScMenuSave");
    Settle();
    OpenGame(0);
    EXPECT_EQ(Seen(), played);
    OpenGame(1);
    EXPECT_EQ(Seen(), fresh);
}
TEST_F(SavedGamesTest, ShortVisitsDoNotLeadBackToTheFirstLesson)
{
    NewGame();
    // Request 7 has to come back as tutor step 6, on the third visit as on the first. If each load
    // went one step back, the second visit would already give 5.
    FindFirst<PreSchool::Dragon>()->SetCurrentRequest(7);
    for (int visit = 0; visit < 3; ++visit) {
        ScLoading::LoadScene("ScMenuSave");
        Settle();
        OpenGame(0);
        EXPECT_EQ(FindFirst<PreSchool::Dragon>()->GetCurrentTutorStep(), 6);
    }
}
TEST_F(SavedGamesTest, AGiftThatWasNotOpenedComesDownAgain)
{
    auto gift = [] { return FindFirst<PreSchool::BoxCadeau>(); };
    NewGame();
    // One call of CreateBox need not bring a box, so it is tried up to 20 times. If none came, the
    // ASSERT at the first visit would tell.
    for (int i = 0; i < 20 && !gift(); ++i) FindFirst<PreSchool::Dragon>()->CreateBox();
    for (int visit : {1, 2, 3}) {
        ScLoading::LoadScene("ScMenuSave");
        Settle();
        OpenGame(0);
        // The box is opened during visit 2, so visits 1 and 2 must find it and visit 3 must not.
        // This has to be an ASSERT, because the next line uses the pointer.
        ASSERT_EQ(gift() != nullptr, visit < 3);
        if (visit == 2) gift()->OnTouchDown();
        Engine::Step(5);                                   // the map has not shown the new place yet
    }
    // Visit 2 was left 5 frames after the box was opened, so the unlocking must not wait for the
    // map's own display of it.
    EXPECT_FALSE(Map().GetBT("PS_3")->IsLocked());
    NewGame();
    EXPECT_FALSE(gift());
}
TEST_F(SavedGamesTest, WhatAGiftHasOpenedStaysOpenThoughTheAppIsKilled)
{
    NewGame();
    while (!FindFirst<PreSchool::BoxCadeau>()) FindFirst<PreSchool::Dragon>()->CreateBox();
    Engine::Step();
    FindFirst<PreSchool::BoxCadeau>()->OnTouchDown();
    // Between the touch and the kill there is neither a scene change nor a lost focus. What the
    // gift opened must therefore be in the files within these 5 frames.
    Engine::Step(5);
    KilledAndStartedAgain();
    OpenGame(0);
    EXPECT_FALSE(Map().GetBT("PS_3")->IsLocked());
}
TEST_F(SavedGamesTest, WhateverWasTakenFromTheShelfIsThereTomorrow)
{
    // Collects the names of configurable objects that don't sit beneath a creature. A multiset
    // keeps doubles, so losing one of two things with the same name still shows.
    auto things = [] {
        std::multiset<std::string> all;
        for (auto* c : ComponentsThatAre<IConfigurable>()) if (c->object().Above<BT_Generic_Item>() == nullptr) all.insert(c->object().Name());
        return all;
    };
    NewGame();
    PreSchool::FactoryRPS factory(std::make_shared<Container>());
    size_t before = things().size();
    auto& places = ProgressionDisplayer::Instance->m_LBTProgression;
    for (size_t i = 0; i < places.size(); ++i) {
        auto record = SceneObjectExtension::GetConfig(*places[i]->m_ToPop->root);
        // Spreads the things over eight columns from x = -3 to x = 4: number 10 gives 10 % 8 - 3 =
        // -1. They start at height 3 and have 60 frames to come down before they are counted.
        record->Position = {float(i % 8) - 3, 3, 0};
        ASSERT_TRUE(factory.FindOrInstantiate(record)) << i;
    }
    Engine::Step(60);
    auto played = things();
    // Every entry of the shelf must add exactly one thing. An entry that merely found something
    // already there, or brought a second object along, would miss the 40.
    EXPECT_EQ(played.size(), before + 40);
    ScLoading::LoadScene("ScMenuSave");
    Settle();
    OpenGame(0);
    EXPECT_EQ(things(), played);
}
TEST_F(SavedGamesTest, WhatLiesAtTheEdgeLiesThereTomorrow)
{
    // The greatest x among the crowns, and at least 0. PlayOn puts one at x = 2 and the test
    // another at 8.5, so the answer comes from the second, and losing it would give about 2.
    auto edge = [] {
        float x = 0;
        for (auto* crown : FindAll<AccessoireMozzles>()) x = std::max(x, crown->object().Position().x);
        return x;
    };
    // The wide screen must be set before the game begins, so that x = 8.5 lies within its view.
    Screen::Resize(1366, 1024);
    NewGame();
    PlayOn();
    Copy(Content::Load<Template>("AccessoiresMozzles/Couronne"), Vector3{8.5f, 1, 0});
    Engine::Step(60);
    for (auto* next : {"ScMenuSave", "ScIntroPuzzle"}) {   // the second stands upright: the view is narrower already while this one goes
        ScLoading::LoadScene(next);
        Engine::Step(6);
        // The focus goes and returns in the middle of the scene change. If a thing were pulled
        // into the narrower view and saved at that moment, edge() would come back below 8.5.
        Engine::Focus(false);
        Engine::Focus(true);
        Settle();
        OpenGame(0);
        EXPECT_NEAR(edge(), 8.5f, 0.1f) << next;
    }
}
TEST_F(SavedGamesTest, WhoIsKilledLosesNothing)
{
    NewGame();
    PlayOn();
    BT::BT_Progression::Instance->Open();                  // its toolboxes are hidden now
    Engine::Step(30);
    auto played = Seen();
    // Losing the focus is the last thing the app hears before it is killed here, and the whole
    // state must be in the files after it. No scene change helps.
    Engine::Focus(false);
    KilledAndStartedAgain();
    OpenGame(0);
    EXPECT_EQ(Seen(), played);
}

TEST_F(SavedGamesTest, NoGameIsMadeWhileScenesChange)
{
    LoadScene("BlockWorld");
    Engine::Step(5);
    ScLoading::LoadScene("ScMenuSave");
    // Waits for the short time in which the menu already exists while the loader is still there. A
    // press in that window must do nothing: no entry in the list, and the button stays.
    for (int i = 0; i < 1200 && !(ScMenuSave::Inst && ScLoading::loader); ++i) Engine::Step();
    ASSERT_TRUE(ScMenuSave::Inst);
    Press("NewGameButton");
    EXPECT_TRUE(Menu().m_LSaveInfo.empty());
    EXPECT_TRUE(Find("NewGameButton")->IsActive());
    Settle();
    Press("NewGameButton");
    EXPECT_EQ(Menu().m_LSaveInfo.size(), 1u);
    // With one saved game the places are 0 and 1. Whether it starts at 0 or 1, two steps back end
    // at 0 and three forward at 1, provided both ends hold; without limits the result would be
    // another number or an index outside the list.
    for (auto* arrow : {"Previous", "Previous", "Next", "Next", "Next"}) Press(arrow);        // too often, before they can hide
    EXPECT_EQ(Menu().m_CurrentSaveShown, 1);
    Settle();
    EXPECT_EQ(Where(), "ScPreSchool_Dragon");
}
TEST_F(SavedGamesTest, ADeletedGameTakesItsFilesAndNoOthers)
{
    Open("ScMenuSave");
    // There is room for 100 games, in slots 0 to 99. The 101st call must add nothing, and the
    // search for a free slot then answers -1.
    for (int i = 0; i < 101; ++i) Menu().CreateNewSlot();
    EXPECT_EQ(Menu().m_LSaveInfo.size(), 100u);
    EXPECT_EQ(Menu().GetNextSmallestSlot(), -1);
    // The neighbours 1 and 120 share their first characters with 12. Deleting by the prefix
    // "SaveSlot_12" without the slash would take 120 along.
    for (auto* key : {"SaveSlot_12/scene", "SaveSlot_1/x", "SaveSlot_120/x"}) Storage().SetString(key, "[]");
    Menu().m_CurrentSaveShown = 12;
    Press("Bin");
    ASSERT_TRUE(AgeGatePopUp::IsAnyOpen());
    // The bin merely opens the age gate. Nothing may be gone until its action is invoked, which
    // the next line does in place of an adult.
    EXPECT_EQ(Menu().m_LSaveInfo.size(), 100u);
    AgeGatePopUp::Instance->InvokeAction();
    // The freed slot becomes the smallest free one, and the menu steps back from place 12 to 11.
    EXPECT_EQ(Menu().GetNextSmallestSlot(), 12);
    EXPECT_EQ(Menu().m_CurrentSaveShown, 11);
    EXPECT_FALSE(Storage().HasKey("SaveSlot_12/scene"));
    EXPECT_TRUE(Storage().HasKey("SaveSlot_1/x") && Storage().HasKey("SaveSlot_120/x"));
}
TEST_F(SavedGamesTest, ADamagedListComesBackFromTheGames)
{
    Open("ScMenuSave");
    // One list breaks off in the middle, another can be read but names slot 7 twice and has -3 and
    // 400, which lie outside the hundred slots. The second must come down to a single 7, and 31
    // joins it because its scene is in the storage: two games.
    for (auto* list : {"[{\"m_Slot\":", "[{\"m_Slot\":7},{\"m_Slot\":7},{\"m_Slot\":-3},{\"m_Slot\":400}]", ""}) {
        Menu().m_Storer->SetString("Slot_SaveInfo", list);
        for (auto* key : {"SaveSlot_07/scene", "SaveSlot_31/scene"}) Storage().SetString(key, "[]");
        // Opened again so that the menu reads the list just written; the Menu() used above belongs
        // to the scene before.
        Open("ScMenuSave");
        ASSERT_EQ(Menu().m_LSaveInfo.size(), 2u) << list;
        EXPECT_TRUE(Menu().GetSaveInfoFromSlot(7) && Menu().GetSaveInfoFromSlot(31));
    }
}
TEST_F(SavedGamesTest, WhatCannotBeBuiltAnyMoreLeavesTheRest)
{
    NewGame();
    PlayOn();
    auto played = Seen();
    ScLoading::LoadScene("ScMenuSave");
    Settle();
    auto saved = Storage().GetString("SaveSlot_00/scene");
    auto accessory = R"([{"$type":"Veltrix.Duvorov.Core.Furniture.Accessoire.AccessoireMozzlesConfig, Game","PrefabName":"Gone"},{"$type":"Veltrix.Duvorov.Gone, Game"},)";
    // Puts two records in front of the saved ones. The saved text loses its "[" through substr(1),
    // and the new piece brings its own "[" and ends in a comma, so the whole is one array again.
    // That works because the saved array isn't empty.
    Storage().SetString("SaveSlot_00/scene", accessory + saved.substr(1));
    OpenGame(0);
    EXPECT_EQ(Seen(), played);
    // One exception for the known type with an unknown prefab and one for the unknown type.
    // Neither may stop the records behind it.
    EXPECT_EQ(Take(LogType::Exception).size(), 2u);
}
TEST_F(SavedGamesTest, ADamagedGameBeginsAnewAndItsTextIsKept)
{
    NewGame();
    auto fresh = Seen();
    // The first text breaks off inside a string. The second is valid JSON, but a string where an
    // array is needed, so a check for mere readability would let it through.
    for (auto* damaged : {"[{\"PrefabName\":\"Cour", "\"[]\""}) {
        ScLoading::LoadScene("ScMenuSave");
        Settle();
        Storage().SetString("SaveSlot_00/scene", damaged);
        OpenGame(0);
        EXPECT_EQ(Seen(), fresh);
        EXPECT_EQ(Take(LogType::Error).size(), 1u);
        // Saving the new game now would overwrite the damaged text if it lay under its old key
        // alone. The search below accepts it under whatever key of slot 00 it was kept.
        FindFirst<PreSchool::AutoSaveScene>()->SaveScene();
        auto keys = Storage().GetAllKeys();
        EXPECT_TRUE(std::ranges::any_of(keys, [&](auto& key) { return key.starts_with("SaveSlot_00/") && Storage().GetString(key) == damaged; }));
    }
}

TEST_F(SavedGamesTest, ANewPlaceIsShownOnTheMap)
{
    NewGame();
    EXPECT_TRUE(Map().m_BackGround->IsActive());           // it lies open at the beginning
    Press("chateau");                                      // still locked
    Press("dragon");
    Engine::Step(20);
    EXPECT_FALSE(Map().m_BackGround->IsActive());
    // The unlocker opens the map by itself and unlocks the place later: still locked after 2 + 110
    // = 112 frames, open after 127, and the unlocker gone after 257.
    MapUnlocker::UnloclMap("chateau");
    Engine::Step(2);
    EXPECT_TRUE(Map().m_BackGround->IsActive());
    Engine::Step(110);
    EXPECT_TRUE(Map().GetBT("chateau")->IsLocked());
    Engine::Step(15);
    EXPECT_FALSE(Map().GetBT("chateau")->IsLocked());
    Engine::Step(130);
    EXPECT_FALSE(FindFirst<MapUnlocker>());
    // For a name that no place bears, the unlocker must remove itself within 3 frames instead of
    // waiting for something to show.
    MapUnlocker::UnloclMap("nowhere");
    Engine::Step(3);
    EXPECT_FALSE(FindFirst<MapUnlocker>());
}
TEST_F(SavedGamesTest, PlacesOnTheMapLeadBackToTheDragon)
{
    NewGame();
    for (auto* place : {"PS_3", "chateau", "PS_1", "PS_4"}) {
        Map().UnlockMap(place);
        Map().StartMap();
        Press(place);
        // Settle gives a loader just 5 frames to appear. These 20 let the place react to the press
        // first, else Settle could end before the change has begun.
        Engine::Step(20);
        Settle();
        ASSERT_NE(Where(), "ScPreSchool_Dragon") << place;
        Press("WayOut/Button");
        Settle();
        ASSERT_EQ(Where(), "ScPreSchool_Dragon") << place;
        EXPECT_FALSE(Map().GetBT(place)->IsLocked());
    }
}
TEST_F(SavedGamesTest, ArrowsLeadAsFarAsScreensAreOpen)
{
    NewGame();
    auto* camera = Camera::Main();
    float width = camera->Width(), end = BT_ArrowCamera::m_MaxGO->Position().x;
    // Asks the collider and not the picture, so it tells whether the arrow can be touched. The two
    // frames give the arrows time to follow the camera or the new limit.
    auto shown = [](const char* arrow) { Engine::Step(2); return Find(arrow)->Get<Collider>()->IsOn(); };
    EXPECT_FALSE(shown("To the left") || shown("To the right"));
    BT_ArrowCamera::OpenOneScreen(true);
    EXPECT_FLOAT_EQ(BT_ArrowCamera::m_MaxGO->Position().x, end + width);
    EXPECT_TRUE(shown("To the right"));
    Press("To the right");
    Press("To the right");                                 // too soon
    Engine::Step(60);
    // Exactly one width: a second press that counted during the ride would have sent the camera
    // further.
    EXPECT_NEAR(camera->object().Position().x, width, 0.001);
    EXPECT_TRUE(shown("To the left"));
    EXPECT_FALSE(shown("To the right"));
}
TEST_F(SavedGamesTest, TheWhirlSwallowsWhatIsLetGoInItAndRewardsIt)
{
    NewGame();
    Map().Close();
    FindFirst<ScPreSchool>()->SetZoom(1);                  // it isn't there in the near view
    Engine::Step(5);
    auto* vortex = FindFirst<PreSchool::VortexTool>();
    auto place = vortex->object().Position();
    Camera::Main()->object().SetPosition({place.x, place.y, -10});
    // Drags a new rod with a real finger from 2.5 beside the whirl into its middle and lets go.
    // Fingers take screen points, so each step of the path is converted from the world; the camera
    // was put over the whirl before so that the path lies on the screen.
    auto feed = [&](int value) {
        Vector3 beside{place.x - 2.5f, place.y, 0};
        auto* rod = NumFactory::Instance().Create(value, NumType::BLOC, beside, false);
        auto on = [](Vector3 at) { return Camera::Main()->WorldToScreen(at).XY(); };
        Engine::Step(2);
        Input::PressFinger(0, on(rod->object().Position()));
        for (float t = 0; t <= 1; t += 0.05f) { Input::MoveFinger(0, on(Lerp(beside, place, t))); Engine::Step(); }
        Engine::Step(5);
        EXPECT_TRUE(vortex->m_EatEnable && vortex->m_SoudnEle);
        Input::LiftFinger(0);
        Engine::Step(5);
    };
    int before = int(FindAll<BT_Generic_Item>().size());
    feed(4);
    feed(1);                                               // while the 4 still stands there
    // Both rods must be gone again, so the count is that from before the first.
    EXPECT_EQ(int(FindAll<BT_Generic_Item>().size()), before);
    auto shown = FindAll<PreSchool::AnimDisplayValue>();
    ASSERT_EQ(shown.size(), 1u);
    // The second number takes the place of the first and isn't added to it: 1, not 5.
    EXPECT_EQ(shown[0]->m_Value, 1);
    EXPECT_FALSE(vortex->m_SoudnEle);
    for (int i = 0; i < 600 && !FindFirst<PreSchool::BoxCadeau>(); ++i) Engine::Step();
    EXPECT_TRUE(FindFirst<PreSchool::BoxCadeau>());
    auto* growing = NumFactory::Instance().Create_Teriblock_LLL(2, 0, {place.x, place.y - 4, 0});          // up through the whirl, in a hand
    Engine::Step(2);
    // Without its drag rule the rod doesn't follow the finger. It stands 4 below the whirl and can
    // reach it just by growing from 2 to 7.
    growing->m_RlMgr->RemoveRule<RlDragNDrop>();
    NumSceneDirectoryServices::Actions()->Add(std::make_shared<Act_EatBlock>(7, growing, nullptr, nullptr, true, 0));
    Input::PressFinger(0, Camera::Main()->WorldToScreen(growing->object().Position()).XY());
    Engine::Step(22);
    EXPECT_TRUE(vortex->m_EatEnable);
    Input::LiftFinger(0);
    Engine::Step(5);
    EXPECT_FALSE(FindFirst<PreSchool::AnimDisplayValue>());            // the sum would come all the same
}
TEST_F(SavedGamesTest, AThingFromTheShelfComesDownWhereItCanBeReached)
{
    NewGame();
    Map().Close();
    auto& shelf = *ProgressionDisplayer::Instance;
    shelf.Unlock(0);                                       // its place is beyond the near view
    BT::BT_Progression::Instance->Open();
    Engine::Step(30);
    shelf.m_LBTProgression[0]->PointerDown();
    Engine::Step(900);
    auto* gift = FindFirst<PreSchool::BoxCadeau>();
    ASSERT_TRUE(gift);
    // View coordinates run from 0 to 1 across the screen, so all four bounds together mean that
    // the box can be touched.
    auto seen = Camera::Main()->WorldToView(gift->object().Position());
    EXPECT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << seen.x << " " << seen.y;
    gift->OnTouchDown();
    Engine::Step(10);
    EXPECT_EQ(FindAll<AccessoireMozzles>().size(), 1u);
}
TEST_F(SavedGamesTest, WhoTapsTwiceToCloseTheShelfDoesNotBeginAnew)
{
    NewGame();
    Map().Close();
    auto& dragon = *FindFirst<PreSchool::Dragon>();
    // Two quick touches, 9 frames each. The screen point is computed once, so the second lands on
    // the same spot even if the first has moved the button away.
    auto tap = [](const char* name) {
        auto at = Camera::Main()->WorldToScreen(SceneObjectExtension::BoundsRender(*Find(name)).Centre()).XY();
        for (int i = 0; i < 2; ++i) { Input::PressFinger(0, at); Engine::Step(3); Input::LiftFinger(0); Engine::Step(6); }
        Engine::Step(60);
    };
    tap("BT_Progression");
    ASSERT_TRUE(BT::BT_Progression::Instance->isOpen);
    // A Ref turns false when its object is destroyed, so this shows whether the dragon's request
    // was replaced.
    Ref<PreSchool::DragonRequest> wish = dragon.RequestDsiplayer;
    tap("BT_Progression");
    EXPECT_FALSE(BT::BT_Progression::Instance->isOpen);
    EXPECT_TRUE(wish);
    // The counterpart: a tap on "Again" does end the request, so the check before it was able to
    // fail.
    tap("Again");
    EXPECT_FALSE(wish);
}
TEST_F(SavedGamesTest, CornerButtonsAreAsLargeAsTheyLook)  // else who reaches for what lies beside one begins again
{
    NewGame();
    for (auto* name : {"BT_Home", "To the map", "Again", "BT_Progression"}) {
        auto touched = SceneObjectExtension::BoundsCollider(*Find(name)).Size(), drawn = SceneObjectExtension::BoundsRender(*Find(name)).Size();
        // The touch width may lie between 0.9 and 1.25 of the drawn width: for a button drawn 2
        // wide, between 1.8 and 2.5.
        EXPECT_LT(touched.x, drawn.x * 1.25f) << name;
        EXPECT_GT(touched.x, drawn.x * 0.9f) << name;
    }
}
