/*
 * Checks which teacher codes are accepted, how the keypad asks for one, and how pauses and lost
 * focus reach the sleep handlers. The modes that Mode() makes within a test share one in-memory
 * storage, so a later mode starts from what an earlier one stored, as after a restart. The keypad
 * tests go through the controller: a request puts up the view, clicks on its keys feed it, and the
 * request ends granted, refused or still waiting. Frames have to be stepped between input and
 * expectation.
 */
#include "account/teacher/TeacherModeViewController.h"
#include "account/utilities/ApplicationEventManager.h"
#include "engine/device/Input.h"
#include "engine/objects/Scenes.h"
#include "support/EngineTest.h"

using namespace Veltrix;
using namespace AccountServices::TeacherAccess;
using Nimbal::Persistence::MemoryDataStorage;

class TeacherAccessTest : public EngineTest {
protected:
    std::shared_ptr<MemoryDataStorage> storage = std::make_shared<MemoryDataStorage>();
    std::shared_ptr<TeacherMode> Mode(std::vector<int> codes)
    {
        auto mode = std::make_shared<TeacherMode>(storage, TeacherMode::Settings{codes, {73412}});
        mode->Initialize();
        return mode;
    }
    static Views::TeacherCodeView* Keypad() { return FindFirst<Views::TeacherCodeView>(true); }
    // The view is looked up again for each digit, and the key is the child named after that digit.
    static void Type(std::string digits) { for (char c : digits) Keypad()->object().Child(std::string("Card/Keys/") + c)->Get<Button>()->Click(); }
};
TEST_F(TeacherAccessTest, LaterCodesRetireEarlierOnes)
{
    auto mode = Mode({111, 222, 333});
    int told = 0;
    auto listening = mode->onTeacherCodeChanged += [&] { ++told; };
    // Accepting 222 moves the index on and tells the listener, after which 111 is refused. After
    // 333, the last of the list, the shown index is empty and 111 counts again, so the round can
    // start over: 222 then tells a third time.
    struct { int code; bool isRight; const char* shown; int told; } steps[] = {{111, true, "", 0}, {222, true, ": 2", 1}, {111, false, ": 2", 1}, {0, false, ": 2", 1}, {333, true, "", 2}, {111, true, "", 2}, {222, true, ": 2", 3}};
    for (auto& s : steps) {
        EXPECT_EQ(mode->CheckCode(s.code), s.isRight) << s.code;
        EXPECT_EQ(mode->GetHumanizedCodeIndex(), s.shown);
        EXPECT_EQ(told, s.told);
    }
    mode->SetActive(true);
    // The active flag and the retired 111 both come from storage, as this mode has had no code
    // typed.
    auto next = Mode({111, 222, 333});
    EXPECT_TRUE(next->Active());
    EXPECT_FALSE(next->CheckCode(111));
    // The stored position belongs to the second code, past the end of a list of one.
    EXPECT_TRUE(Mode({444})->CheckCode(444));              // an update with fewer codes
    storage->SetString(TeacherMode::storageKey, "damaged");
    // Unreadable state costs one logged exception and leaves the mode inactive, and a readable
    // state stands in storage afterwards.
    EXPECT_FALSE(Mode({111})->Active());
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    EXPECT_NE(storage->Get<TeacherMode::State>(TeacherMode::storageKey), nullptr);
}
TEST_F(TeacherAccessTest, TheKeypadOpensOnlyForTheCodeAndAlwaysCloses)
{
    auto app = std::make_shared<Container>("app");
    app->Bind<Nimbal::Persistence::IFullDataStorage>(storage);
    auto mode = Mode({72941});
    auto keypad = [mode] {
        CopyPlace place;
        place.prepare = [&](SceneObject& o) { o.Get<Views::TeacherCodeView>()->teacherMode = mode; };
        return Copy(Content::Load<Template>("Prefab/Account/Keypad"), place)->Get<Views::TeacherCodeView>();
    };
    auto controller = std::make_shared<TeacherModeViewController>(mode, keypad);
    // Runs one request to its end. The keypad must be visible exactly as long as the request is
    // unfinished; 20 frames let it open, 60 let it close.
    auto ends = [&](const char* typed, std::function<void()> then) {
        auto request = controller->RequestAccess();
        Engine::Step(20);
        EXPECT_TRUE(Keypad()->Visible());
        Type(typed);
        if (then) then();
        Engine::Step(60);
        EXPECT_EQ(Keypad()->Visible(), !request.Done()) << typed;
        request.state->watched = true;
        return !request.Done() ? "waits" : request.Failed() ? "refused" : "granted";
    };
    EXPECT_STREQ(ends("72941", nullptr), "granted");
    // The entry stops at 12941, which is not the code, so the request goes on waiting and the next
    // row starts over it.
    EXPECT_STREQ(ends("129417", nullptr), "waits");        // a sixth sign is not taken
    // Erase empties the whole entry: had it taken only the 3 off 123, the 12 would remain and the
    // code would not fit into five signs.
    EXPECT_STREQ(ends("12", [] { Type("3"); Keypad()->object().Child("Card/Erase")->Get<Button>()->Click(); Type("72941"); }), "granted");
    EXPECT_STREQ(ends("7294", [] { Keypad()->object().Child("Card/Close")->Get<Button>()->Click(); }), "refused");
    EXPECT_STREQ(ends("7", [] { Input::PressKey(Key::Escape); }), "refused");
    CancellationSource scene;
    auto request = controller->RequestAccess(scene.Token());
    Engine::Step(20);
    scene.Cancel();
    Engine::Step(60);
    EXPECT_TRUE(request.Failed());
    EXPECT_FALSE(Keypad()->Visible());
    // A new request ends the one before it with a failure and keeps a keypad up for itself.
    auto first = controller->RequestAccess(), second = controller->RequestAccess();
    Engine::Step(30);
    EXPECT_TRUE(first.Failed());
    EXPECT_TRUE(Keypad()->Visible());                      // the second one's
    Type("72941");
    Engine::Step(60);
    EXPECT_TRUE(second.Done() && !second.Failed());
    request.state->watched = first.state->watched = true;
}
TEST_F(TeacherAccessTest, OnlyTheCodeThatShipsIsSpelledOut)
{
    // 73412 is also in the second list of the settings that Mode() builds, 55881 is not; only the
    // latter gets the plain explanation.
    for (int code : {73412, 55881}) {
        auto* keypad = Copy(Content::Load<Template>("Prefab/Account/Keypad"))->Get<Views::TeacherCodeView>();
        auto controller = std::make_shared<TeacherModeViewController>(Mode({code}), [=] { return keypad; });
        auto request = controller->RequestAccess();
        request.state->watched = true;
        EXPECT_EQ(keypad->Explanation() == "Veltrix.TeacherAccess.Code", code != 73412);       // without texts their keys stand there
        DestroyNow(&keypad->object());
    }
}

struct Waker : ApplicationEvents::IApplicationSleepHandler, ApplicationEvents::IApplicationResumeHandler {
    std::vector<std::string>* told;
    bool fails;
    Waker(std::vector<std::string>* told, bool fails = false) : told(told), fails(fails) {}
    void OnApplicationSleep() override { told->push_back("sleep"); }
    void OnApplicationResume(double inactivity) override
    {
        // Noted before the throw, so a failing handler still shows up in the list.
        told->push_back("resume " + std::to_string(int(inactivity)));
        if (fails) throw Failure("no");
    }
};
TEST_F(TeacherAccessTest, PausesAndLostFocusAreOneSleep)
{
    std::vector<std::string> told;
    // One handler comes in through the constructor and one through Add, so both ways are covered.
    // The failing one is registered first, to show that the second is still told.
    auto first = std::make_shared<Waker>(&told, true);
    auto manager = std::make_shared<ApplicationEvents::ApplicationEventManager>(std::vector<std::shared_ptr<ApplicationEvents::IApplicationEventHandler>>{first});
    Waker second(&told);
    manager->Add(second);
    manager->Initialize();
    // Pause and focus overlap here, yet each handler hears one sleep and one resume, with the 7
    // seconds between them.
    Engine::Focus(true);
    Engine::Pause(true);
    Engine::Focus(false);
    Engine::SleepFor(7);
    Engine::Focus(true);
    Engine::Pause(false);
    EXPECT_EQ(told, (std::vector<std::string>{"sleep", "sleep", "resume 7", "resume 7"}));
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);        // of the first, which keeps nobody from hearing
    manager->Remove(second);
    manager->Dispose();
    Engine::Pause(true);
    Engine::Pause(false);
    // Still the four entries from before: Dispose also silences the first handler, which was not
    // removed by hand.
    EXPECT_EQ(told.size(), 4u);
}
