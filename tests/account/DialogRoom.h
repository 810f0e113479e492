/*
 * Gives the dialog tests a school whose server calls succeed, wait or fail on demand, and a test
 * base that puts texts and dialogs into one container and works the screen by finger and key. A
 * test writes failures, answers or expired into the school, starts a login or log-out with it and
 * the dialogs, then reads the result through Open or Words. Both of these step the engine, so the
 * order of calls in a test is also its timing.
 */
#pragma once
#include "account/localization/LegacyLocalizationManager.h"
#include "account/localization/LocaleSelection.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/device/Input.h"
#include "framework/localization/GlocalizationUtils.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "menus/dialogs/UserDialogManager.h"
#include "support/EngineTest.h"

using namespace Nimbal::Glocalization;
using namespace Nimbal::LoginAccess;
using namespace Veltrix::AccountServices;
using namespace UserDialog;
using Login::Utilities::ILoginAccessForceLogoutController;
using StatusMenu::Views::LoginAccessSimpleDialogView;
using Veltrix::Duvorov::AgeGatePopUp;
namespace Extensions = Login::Utilities::LoginAccessControllerExtensions;

inline User Ida() { return std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ida"); }
// A school whose account server does as the test says
struct School : Shared, ILoginAccessController, ILoginAccessForceLogoutController {
    User user;
    // Each answered call takes out the first entry and throws it; an empty list means success.
    // With two entries, two calls fail and the third works.
    std::vector<std::exception_ptr> failures;              // of the next calls, in order
    bool answers = true, expired = false, wasForced = false;
    User CurrentUser() const override { return user; }
    bool LoggedIn() const override { return bool(user); }
    bool LoggingIn() const override { return false; }
    bool SessionExpired() const override { return expired; }
    void LoadSession() override {}
    Task<User> RefreshSession(CancellationToken token) override
    {
        auto answered = Answer(token);
        co_await answered;
        expired = false;
        co_return user;
    }
    Task<User> Login(CancellationToken token) override
    {
        // The user changes after Answer has come back, so a call that fails or is cancelled leaves
        // the school as it was.
        auto answered = Answer(token);
        co_await answered;
        user = Ida();
        co_return user;
    }
    Task<User> Logout(CancellationToken token, bool) override
    {
        auto answered = Answer(token);
        co_await answered;
        co_return std::exchange(user, nullptr);
    }
    Task<User> ForceLogout() override
    {
        // Goes round Answer, so neither a queued failure nor answers = false can hold it up.
        wasForced = true;
        co_return std::exchange(user, nullptr);
    }
private:
    Task<> Answer(CancellationToken token)
    {
        co_await Seconds(0.2f, token);
        auto isAnswered = [this] { return answers; };
        // The token is passed on so that a caller can give up while answers is still false.
        co_await Until(isAnswered, token);
        if (failures.empty()) co_return;
        auto failure = failures.front();
        // Taken out before the throw, so that a retry meets the next entry and not this one again.
        failures.erase(failures.begin());
        std::rethrow_exception(failure);
    }
};
template<class E> std::exception_ptr Failing(E e) { return std::make_exception_ptr(std::move(e)); }
// As deep as a log-out has it
inline std::exception_ptr Offline()
{
    auto lost = Failing(Tamboro::CloudStorage::CloudStorageNetworkException("nobody answered"));
    // The network error ends up three wrappers deep, so it is found only by following the inner
    // causes.
    return Failing(LoginAccessException("Impossible to synchronize", Failing(Failure("profile", Failing(Failure("state", lost))))));
}

// With the texts, the dialogs and the spinner of the whole app
class DialogsTest : public EngineTest {
protected:
    std::shared_ptr<Container> app;
    std::shared_ptr<IUserDialogManager> dialogs;
    std::shared_ptr<School> school = std::make_shared<School>();
    void SetUp() override
    {
        EngineTest::SetUp();
        app = std::make_shared<Container>();
        Content::Load<GlocalizationScriptableInstaller>("Localization/Installer")->InstallBindings(*app);
        Veltrix::AccountServices::Localization::LegacyLocalizationManagerInstaller().InstallBindings(*app);
        UserDialogSystemInstaller().InstallBindings(*app);
        app->Initialize();
        dialogs = app->Get<IUserDialogManager>();
    }
    void TearDown() override
    {
        // Let go before Dispose, since the manager comes from the container that is taken down
        // next.
        dialogs = nullptr;
        app->Dispose();
        app = nullptr;
        EngineTest::TearDown();
    }
    static void Tap(Vector2 at)
    {
        Input::PressFinger(0, at);
        Engine::Step(3);
        Input::LiftFinger(0);
        Engine::Step(3);
    }
    static void Tap(const Ref<Button>& button) { Tap(button->Pixels().Centre()); }
    static void PressBack()
    {
        Input::PressKey(Key::Escape);
        Engine::Step();
        Input::LiftKey(Key::Escape);
        Engine::Step(3);
    }
    static Choice::UserChoiceDialog* Open()
    {
        // Every look costs 60 steps, which also lets pending answers arrive. A test that must act
        // sooner has to do so before it calls Open or Words.
        Engine::Step(60);
        for (auto* d : FindAll<Choice::UserChoiceDialog>()) if (d->IsOpen()) return d;
        return nullptr;
    }
    static std::string Words() { auto* d = Open(); return d ? d->title->text + ": " + d->message->text : "none"; }
    LoginAccessSimpleDialogView* Question()
    {
        CopyPlace place;
        place.services = app;
        return Copy(Content::Load<Template>("Prefab/Account/SimpleDialog"), place)->Get<LoginAccessSimpleDialogView>();
    }
};
