/*
 * Replaces the login, the user type and the dialogs with objects that answer from plain fields,
 * and offers a test base that loads the login scene and lets tests touch it. A test sets the
 * fields, hands the objects to the code it checks and reads back what they kept. Unlike a real
 * dialog, nothing here waits for a finger.
 */
#pragma once
#include "account/login/UserTypeSelectionMenu.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/Touchable.h"
#include "menus/dialogs/IUserDialogManager.h"
#include "shell/layers/AccountContracts.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"

// Stand in for the school's services in tests of one of them
namespace Veltrix::AccountServices {
using namespace Nimbal::LoginAccess;

struct FixedLogin : Shared, ILoginAccessController {
    User user;
    // Stores the user before telling the listeners, so one that asks CurrentUser back gets the new
    // value. Login and Logout tell nobody; use Set when a test needs the change to be heard.
    void Set(User to) { user = std::move(to); OnCurrentUserChanged(user); }
    User CurrentUser() const override { return user; }
    bool LoggedIn() const override { return user != nullptr; }
    bool LoggingIn() const override { return false; }
    bool SessionExpired() const override { return false; }
    Task<User> RefreshSession(CancellationToken) override { co_return user; }
    Task<User> Login(CancellationToken) override { co_return user; }
    Task<User> Logout(CancellationToken, bool) override { co_return std::exchange(user, nullptr); }
    void LoadSession() override {}
};
struct FixedUserType : Login::IUserTypeManager {
    Login::Controllers::UserType type = Login::Controllers::UserType::Student;
    Login::Controllers::UserType UserType() const override { return type; }
    void SetUserType(Login::Controllers::UserType to) override { type = to; }
};
// Answers each question as it is told to, and keeps what was said
struct FixedDialogs : Shared, UserDialog::IUserDialogManager {
    bool yes = true;
    std::vector<std::string> said;
    Task<std::any> Request(const std::type_info&, UserDialog::DialogRequest request, CancellationToken) override
    {
        // Keeps the message alone, without title or buttons. The reply is a bool inside std::any
        // whatever type was asked for, so this suits yes-or-no questions and alerts.
        said.push_back(request.message);
        return Answer(yes);
    }
    static Task<std::any> Answer(bool yes) { co_return std::any(yes); }
    void DestroyAllRequests() override {}
    int RequestCount() const override { return 0; }
    void AddProvider(Ref<UserDialog::IUserDialogProvider>) override {}
    void RemoveProvider(Ref<UserDialog::IUserDialogProvider>) override {}
    bool HasProvider(Ref<UserDialog::IUserDialogProvider>) const override { return true; }
};

// The edition as it plays, from the login on, on stand-ins of the servers
class TrialSchoolTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Content::AddFolder(SourceFolder() / "tools/assets");
        LoadScene("ScLoginAccess");
        Engine::Step(120);
    }
    template<class T> static std::shared_ptr<T> The() { return Scenes::AppServices()->Get<T>(); }
    // The scene, the view and its place in the tree all count; who is tested for null before it is
    // used, so a missing view gives false.
    static bool Asks() { auto* who = FindFirst<Login::Views::UserTypeSelectionMenuView>(); return Scenes::Active()->name == "ScLoginAccess" && who && who->Visible() && who->object().IsActiveInTree(); }
    // Calls the handler directly, with no finger involved, so the object must exist and carry a
    // Touchable, but needn't be in reach on the screen.
    static void Touch(const char* name) { Find(name)->Get<Duvorov::Touchable>()->OnTouchUp(); }
    // Steps at most 1200 times and stops as soon as the condition holds. The condition is asked
    // once more for the result, so it should have no side effects.
    static bool WaitFor(const std::function<bool()>& condition) { for (int i = 0; i < 1200 && !condition(); ++i) Engine::Step(); return condition(); }
};
}
