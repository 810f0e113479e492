/*
 * Looks at the screens as users see them: the cells for a class code, the links at the foot of the
 * login, the corner menu of each user type and the teacher's choice of pupils. Comes carries a
 * user from the first tap through the questions of a new account into the menu or the game, where
 * Corner and OpenMenu find what to check. Most steps call the widgets directly, with Engine steps
 * in between so that the screens can follow.
 */
#include "account/backend/BackendSettings.h"
#include "account/inputcode/CodeInput.h"
#include "account/login/UserTypeSelectionMenu.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/profiles/ProfileSelector.h"
#include "account/statusmenu/LoginAccessStatusMenuView.h"
#include "account/teacher/TeacherModeViewController.h"
#include "engine/base/Unicode.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "foundation/touch/Touchable.h"
#include "framework/app/BuildEnv.h"
#include "shell/ProfileContextManager.h"
#include "account/Fakes.h"

namespace Veltrix::AccountServices {
using Login::Controllers::UserType;
using StatusMenu::Views::LoginAccessStatusMenuView;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;

// What pupils, teachers and parents see and tap, on stand-ins of the servers
class ScreensTest : public TrialSchoolTest {
protected:
    static bool IsIn(const char* scene) { return WaitFor([scene] { return Scenes::Active()->name == scene; }); }
    // Until the main menu, or the pupil's game
    static bool Comes(UserType type)
    {
        Find(type == UserType::Student ? "Satchel" : type == UserType::Teacher ? "Teacher" : "Parent")->Get<Duvorov::Touchable>()->OnTouchUp();
        for (int i = 0; i < 1200 && Scenes::Active()->name == "ScLoginAccess"; ++i) {         // what an account lacks is asked for once, a class each time
            // Looks only at every 30th step, so half a second passes between clicks on the same
            // screen. Whichever of the three is visible gets its button clicked; a screen that
            // doesn't exist or isn't shown is passed over.
            for (auto& [screen, button] : {std::pair("Join class", "Later"), std::pair("My picture", "Column/Editor/Done"), std::pair("First class", "Later")})
                if (auto* o = i % 30 == 0 ? Find(screen) : nullptr; o && o->Get<nimbal::ViewSystem::View>()->Visible()) o->Child(button)->Get<Button>()->Click();
            Engine::Step();
        }
        Engine::Step(60);
        return Scenes::Active()->name != "ScLoginAccess";
    }
    static SceneObject* Corner() { return Find(Scenes::Active()->name == "MainMenu" ? "Corner(Clone)" : "GameCorner(Clone)"); }
    static LoginAccessStatusMenuView* OpenMenu() { for (auto* m : FindAll<LoginAccessStatusMenuView>(true)) if (m->Visible()) return m; return nullptr; }
};

TEST_F(ScreensTest, TypingIntoTheCells)
{
    auto* view = Find("Join class/Column/Code")->Get<Utilities::InputCodeComponent::Scripts::CodeInputView>();
    auto* field = Find("Join class/Column/Typed")->Get<TextField>();
    auto* done = Find("Join class/Column/Done")->Get<Button>();
    struct Case { const char *typed, *code; int cursor; };
    // Spaces are dropped, letters become capitals and the rest is cut after five. The ß becomes
    // SS: "foxß" fills all cells as FOXSS, while "foxeß" would be FOXESS and loses its last S. The
    // cursor stands on the next free cell, so 3 after FOX, but stays on the last one, 4, when the
    // code is full.
    for (auto& c : std::initializer_list<Case>{{"fox", "FOX", 3}, {"foxes", "FOXES", 4}, {"foxesandmore", "FOXES", 4}, {"fo xes", "FOXES", 4}, {"f ", "F", 1}, {"foxß", "FOXSS", 4}, {"foxeß", "FOXES", 4}, {"ä1", "Ä1", 2}, {"", "", 0}}) {
        field->SetText(c.typed);
        EXPECT_EQ(view->Code(), c.code) << c.typed;
        std::string shown;
        for (auto& item : view->Items()) shown += item->Content();
        EXPECT_EQ(shown, c.code);
        using State = Utilities::InputCodeComponent::Scripts::CodeInputItemView::CodeElementState;
        for (int i = 0; i < 5; ++i) {
            auto state = view->Items()[size_t(i)]->State();
            EXPECT_EQ(state == State::Selected || state == State::SelectedAndFulfilled, i == c.cursor) << c.typed << " " << i;
        }
        // Counts letters, not bytes: the Ä alone takes two bytes in UTF-8.
        EXPECT_EQ(done->interactable, Unicode::Length(c.code) == 5);
    }
    std::string sent;
    // Appended, not assigned, so that each sending leaves a trace: a return key that worked after
    // "fox" would give FOXFOXES, and one that sent twice FOXESFOXES.
    view->OnValidateInputCode += [&](const std::string& code) { sent += code; };
    view->Focus();
    for (auto* part : {"fox", "es"}) {                     // the return key came too early
        Input::Type(part);
        Engine::Step(2);
        Input::PressKey(Key::Return);
        Engine::Step();
        Input::LiftKey(Key::Return);
        Engine::Step();
    }
    EXPECT_EQ(sent, "FOXES");
}

TEST_F(ScreensTest, TheLoginLeadsToPrivacyAndTermsOnTheAccountSite)
{
    std::vector<std::string> opened;
    Slot listening;
    listening = Device::AddressOpened() += [&](const std::string& address) { opened.push_back(address); };
    // Without a host no page may open, so only the second round adds to the list. Click is called
    // directly on the button, hence the check that it's active at all.
    for (auto* host : {"", "https://school.example"}) {
        The<Backend::BackendSettings>()->host = host;
        LoadScene("ScLoginAccess");
        Engine::Step(120);
        for (auto* page : {"Foot/Privacy", "Foot/Terms"}) if (auto* button = Find(page); button->IsActiveInTree()) button->Get<Button>()->Click();
    }
    EXPECT_EQ(opened, (std::vector<std::string>{"https://school.example/privacy-policy", "https://school.example/terms-and-conditions"}));
}

TEST_F(ScreensTest, EachHasTheirMenu)
{
    struct Case { UserType type; bool isOpen; const char *menu, *rows; };
    for (auto& c : std::initializer_list<Case>{
        {UserType::Student, false, "Small", "Change LogOut "}, {UserType::Student, true, "Medium", "Change Codes Settings Quit LogOut "},
        {UserType::Parent, false, "Small", "LogOut "}, {UserType::Parent, true, "Medium", "Codes Quit LogOut "},
        {UserType::Teacher, false, "Small", "LogOut "}, {UserType::Teacher, true, "Big", "Codes Quit LogOut "}}) {
        SCOPED_TRACE(std::string(c.menu) + " " + c.rows);
        ASSERT_TRUE(WaitFor([] { return FindFirst<Login::Views::UserTypeSelectionMenuView>() && FindFirst<Login::Views::UserTypeSelectionMenuView>()->Visible(); }));
        Engine::Step(30);
        ASSERT_TRUE(Comes(c.type));
        auto mode = The<TeacherAccess::TeacherMode>();
        EXPECT_EQ(mode->Active(), c.type != UserType::Student);
        // Whatever the login has set, the case now decides whether the padlock is open.
        mode->SetActive(c.isOpen);
        auto* corner = Corner();
        ASSERT_TRUE(corner);
        Engine::Step(30);
        corner->Child("Badge")->Get<Button>()->Click();
        Engine::Step(30);
        auto* menu = OpenMenu();
        ASSERT_TRUE(menu);
        EXPECT_EQ(menu->object().Name(), c.menu);
        std::string rows;
        for (auto* row : menu->object().Child("Frame")->Children()) if (row->IsActive()) rows += row->Name() + " ";
        EXPECT_EQ(rows, c.rows);
        menu->LogoutButton()->Click();                     // with the padlock shut it asks for the code, then everybody for a yes
        Engine::Step(90);
        auto* keypad = FindFirst<TeacherAccess::Views::TeacherCodeView>();
        // The keypad may be null if none was made, which counts as not visible.
        EXPECT_EQ(keypad && keypad->Visible(), !c.isOpen);
        if (!c.isOpen) for (char digit : std::string("73412")) {
            keypad->object().Child("Card/Keys/" + std::string(1, digit))->Get<Button>()->Click();
            Engine::Step(30);
        }
        Engine::Step(60);
        auto* question = corner->Child("Log out")->Get<StatusMenu::Views::LoginAccessSimpleDialogView>();
        ASSERT_TRUE(question->Visible());
        corner->Child("Log out/Hanging/Panel/Yes")->Get<Button>()->Click();
        // Back at the login, where the next case begins.
        ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScLoginAccess"; }));
    }
}

TEST_F(ScreensTest, ATeacherLetsThreePupilsPlay)
{
    ASSERT_TRUE(Comes(UserType::Teacher));
    auto manager = The<ISyncProfileManager>();
    auto avatars = The<Profiles::Views::ProfileAvatarBundle>();
    EXPECT_FALSE(Find("Selector")->Get<nimbal::ViewSystem::View>()->Visible());
    for (auto* name : {"Zoë", "Ann", "Bob"}) {
        auto profile = std::make_shared<Tamboro::Profiles::Profile>(std::string("id-") + name, name);
        // The first letter picks the picture: Z is 90 and gives 6, A is 65 and gives 2, B is 66
        // and gives 3. So each pupil has a different one, and a wrong pairing shows below.
        Profiles::ProfileExtensions::SetAvatar(*profile, avatars->Avatars()[size_t(name[0] % 7)]->name);
        manager->Add(profile);
    }
    LoadScene("MainMenu");
    Engine::Step(90);
    EXPECT_EQ(Find("Screen/Version")->Get<TextWidget>()->text, Nimbal::Build::BuildEnv::Instance().GetFullVersionNumber());
    auto* shown = Find("Selector/Bag/Name")->Get<TextWidget>();
    auto* picture = Find("Selector/Bag/Picture")->Get<ImageWidget>();
    std::string names;
    for (int i = 0; i < 3; ++i) {
        names += shown->text + " ";
        EXPECT_EQ(picture->picture, avatars->Avatars()[size_t(shown->text[0] % 7)]);
        Find("Selector/Next")->Get<Button>()->Click();
        Engine::Step(10);
    }
    EXPECT_EQ(names, "Ann Bob Zoë ");
    // Three clicks in the loop have gone once round, back to Ann. This fourth one leads to Bob,
    // who must then be the one who plays.
    Find("Selector/Next")->Get<Button>()->Click();
    Find("Selector/Play")->Get<Button>()->Click();
    ASSERT_TRUE(IsIn("ScIntroMarket"));
    Engine::Step(60);
    EXPECT_EQ(Duvorov::ProfileContextManager::Status()->profileStatus->m_PlayerName, "Bob");
    auto* whose = Corner()->Child("Badge/Who plays here/Name");
    EXPECT_TRUE(whose->IsActiveInTree());
    EXPECT_EQ(whose->Get<TextWidget>()->text, "Bob");
    auto zoe = manager->Get("id-Zoë");
    Profiles::ProfileExtensions::SetCultureName(*zoe, "fi-FI");
    // Zoë is updated while Bob is the current profile, so a change that is applied to whoever
    // plays would show in his language.
    manager->Update(zoe);
    EXPECT_EQ(Profiles::ProfileExtensions::GetCultureName(*manager->Current()), "en-US") << "her news is none of his";
}
}
