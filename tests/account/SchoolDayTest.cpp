#include "account/backend/BackendBinders.h"
#include "account/dialogs/UserChoiceDialog.h"
#include "account/login/TeacherStudentLoginFlowController.h"
#include "account/teacher/TeacherMode.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/Touchable.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"

namespace Veltrix::AccountServices {
using Login::Controllers::IScreenFlowController;

// Pupils and teachers share a tablet, on stand-ins of the servers
class SchoolDayTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Content::AddFolder(SourceFolder() / "tools/assets");
        LoadScene("ScLoginAccess");
        Engine::Step(120);
    }
    template<class T> static std::shared_ptr<T> The() { return Scenes::AppServices()->Get<T>(); }
    static bool WaitFor(const std::function<bool()>& condition) { for (int i = 0; i < 1200 && !condition(); ++i) Engine::Step(); return condition(); }
    static bool Asks() { auto* who = FindFirst<Login::Views::UserTypeSelectionMenuView>(); return Scenes::Active()->name == "ScLoginAccess" && who && who->Visible() && who->object().IsActiveInTree(); }
    static void Touch(const char* name) { Find(name)->Get<Duvorov::Touchable>()->OnTouchUp(); }
    static bool Answers(const char* screen, const char* button)
    {
        auto isOpen = [&] { auto* o = Find(screen); return o && o->Get<nimbal::ViewSystem::View>()->Visible(); };
        if (!WaitFor(isOpen)) return false;
        Engine::Step(30);
        Find(screen)->Child(button)->Get<Button>()->Click();
        return true;
    }
    static UserDialog::Choice::UserChoiceDialog* Dialog() { for (auto* d : FindAll<UserDialog::Choice::UserChoiceDialog>()) if (d->IsOpen()) return d; return nullptr; }
};
TEST_F(SchoolDayTest, HoweverOftenTheLoginIsLeftOneFlowLives)
{
    std::vector<std::weak_ptr<IScreenFlowController>> flows;
    auto page = The<Backend::OAuthManagerStub>();
    for (int i = 0; i < 20; ++i) {
        ASSERT_TRUE(WaitFor(Asks)) << i;
        flows.push_back(Scenes::Active()->services->Get<IScreenFlowController>());
        Engine::Step(30);
        page->error = i % 2;                               // the page never answers: the user gives up
        Touch("Teacher");
        if (page->error) {
            ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
            Dialog()->okButton->Click();
            Engine::Step(90);
            EXPECT_TRUE(Asks());
            page->error = false;
            Touch("Teacher");
        }
        ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu"; })) << i;
        EXPECT_TRUE(The<TeacherAccess::TeacherMode>()->Active());
        Engine::Step(120);
        auto logout = The<Nimbal::LoginAccess::ILoginAccessController>()->Logout({}, false);
        ASSERT_TRUE(WaitFor([&] { return logout.Done(); }));
        EXPECT_FALSE(The<TeacherAccess::TeacherMode>()->Active());
    }
    ASSERT_TRUE(WaitFor(Asks));
    Engine::Step(60);
    EXPECT_EQ(std::ranges::count_if(flows, [](auto& f) { return !f.expired(); }), 0);
    log.clear();
    Engine::Step(600);
    EXPECT_EQ(std::ranges::count_if(log, [](auto& e) { return e.text.starts_with("===> Play"); }), 0) << "nobody tries again by itself";
}
TEST_F(SchoolDayTest, APupilWhoIsStillLoggedInPlaysOnWithOneTap)
{
    auto login = The<Nimbal::LoginAccess::ILoginAccessController>();
    ASSERT_TRUE(WaitFor(Asks));
    Touch("Satchel");
    ASSERT_TRUE(Answers("Join class", "Later"));
    ASSERT_TRUE(Answers("My picture", "Column/Editor/Done"));
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScIntroMarket"; }));
    Engine::Step(240);
    EXPECT_FALSE(The<TeacherAccess::TeacherMode>()->Active());
    LoadScene("ScLoginAccess");                            // the pupil is still logged in, and plays on
    ASSERT_TRUE(Answers("Welcome back", "Column/Bag"));
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScIntroPuzzle"; }));
    EXPECT_TRUE(login->LoggedIn());
}
}
