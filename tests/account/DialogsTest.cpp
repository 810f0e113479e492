#include "account/dialogs/UserChoiceDialog.h"
#include "account/dialogs/UserDialogManager.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "account/localization/LocaleSelection.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/device/Input.h"
#include "framework/localization/GlocalizationUtils.h"
#include "support/EngineTest.h"

using namespace Nimbal::Glocalization;
using namespace Nimbal::LoginAccess;
using namespace Veltrix::AccountServices;
using namespace UserDialog;
using Login::Utilities::ILoginAccessForceLogoutController;
using StatusMenu::Views::LoginAccessSimpleDialogView;
using Veltrix::Duvorov::AgeGatePopUp;
namespace Extensions = Login::Utilities::LoginAccessControllerExtensions;

// A school whose account server does as the test says
struct School : Shared, ILoginAccessController, ILoginAccessForceLogoutController {
    User user;
    std::vector<std::exception_ptr> failures;              // of the next calls, in order
    bool answers = true, wasForced = false;
    User CurrentUser() const override { return user; }
    bool LoggedIn() const override { return bool(user); }
    bool LoggingIn() const override { return false; }
    bool SessionExpired() const override { return false; }
    void LoadSession() override {}
    Task<User> RefreshSession(CancellationToken) override { co_return user; }
    Task<User> Login(CancellationToken token) override
    {
        auto answered = Answer(token);
        co_await answered;
        user = std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ida");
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
        wasForced = true;
        co_return std::exchange(user, nullptr);
    }
private:
    Task<> Answer(CancellationToken token)
    {
        co_await Seconds(0.2f, token);
        auto isAnswered = [this] { return answers; };
        co_await Until(isAnswered, token);
        if (failures.empty()) co_return;
        auto failure = failures.front();
        failures.erase(failures.begin());
        std::rethrow_exception(failure);
    }
};
template<class E> static std::exception_ptr Failing(E e) { return std::make_exception_ptr(std::move(e)); }
// As deep as a log-out has it
static std::exception_ptr Offline()
{
    auto lost = Failing(Tamboro::CloudStorage::CloudStorageNetworkException("nobody answered"));
    return Failing(LoginAccessException("Impossible to synchronize", Failing(Failure("profile", Failing(Failure("state", lost))))));
}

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

TEST_F(DialogsTest, AQuestionTakesOneAnswerAndGoes)
{
    enum By { Ok, Cancel, Beside, BackKey, Asker };
    struct { const char* cancel; By by; std::optional<bool> answer; } cases[] = {
        {"", Ok, true}, {"", BackKey, true}, {"", Asker, {}}, {"No", Ok, true}, {"No", Cancel, false}, {"No", Beside, false}, {"No", BackKey, false}, {"No", Asker, {}}};
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.cancel) + " " + std::to_string(c.by));
        CancellationSource source;
        auto answer = Quietly(UserChoiceDialogExtension::RequestChoice(dialogs, {"Title", "Message", "Yes", c.cancel}, source.Token()));
        auto* dialog = Open();
        ASSERT_TRUE(dialog);
        EXPECT_TRUE(AgeGatePopUp::IsAnyOpen());            // home button and title leave the key to it
        EXPECT_EQ(dialogs->RequestCount(), 1);
        if (!*c.cancel) Tap({5, 5});                       // an alert can't be closed from beside
        EXPECT_FALSE(answer.Done());
        switch (c.by) {
            case Ok: Tap(dialog->okButton); break;
            case Cancel: Tap(dialog->cancelButton); break;
            case Beside: Tap({5, 5}); break;
            case BackKey: PressBack(); break;
            case Asker: source.Cancel(); EXPECT_EQ(dialogs->RequestCount(), 0); Engine::Step(3);
        }
        ASSERT_TRUE(answer.Done());
        EXPECT_EQ(answer.state->value->value, c.answer);
        EXPECT_EQ(dialogs->RequestCount(), 0);
        EXPECT_FALSE(AgeGatePopUp::IsAnyOpen());
        Engine::Step(40);
        EXPECT_FALSE(FindFirst<Choice::UserChoiceDialog>(true));
    }
}
TEST_F(DialogsTest, AFailedLoginIsExplainedOnceAndTheNextTryWorks)
{
    struct { std::exception_ptr failure; std::string words; size_t logged; } cases[] = {
        {Offline(), "Log in: There is no internet right now.\nPlease try again later.", 0},
        {Failing(LoginAccessException("refused")), "Log in: That didn’t work.\nPlease try again.", 1}};
    for (auto& c : cases) {
        school->failures = {c.failure};
        auto login = Quietly(Extensions::LoginWithUserDialog(school, dialogs));
        EXPECT_EQ(Words(), c.words);
        EXPECT_EQ(dialogs->RequestCount(), 1);             // the one that told of the progress has gone
        EXPECT_EQ(Take(LogType::Exception).size(), c.logged);
        EXPECT_FALSE(login.Done());
        PressBack();
        login.state->watched = true;
        EXPECT_TRUE(login.Failed());
        EXPECT_THROW(std::rethrow_exception(login.state->failure), LoginAccessException);
        EXPECT_FALSE(school->LoggedIn());
    }
    auto login = Extensions::LoginWithUserDialog(school, dialogs);
    Engine::Step(60);
    ASSERT_TRUE(login.Done());
    EXPECT_EQ(school->user->UserName(), "Ida");
    EXPECT_EQ(Words(), "none");
}
TEST_F(DialogsTest, WhoeverDoesNotWantToWaitStopsTheLogin)
{
    school->answers = false;
    auto login = Quietly(Extensions::LoginWithUserDialog(school, dialogs));
    EXPECT_EQ(Words(), "Log in: Please log in on the page that has opened.");
    Tap(Open()->okButton);
    ASSERT_TRUE(login.Done());
    EXPECT_TRUE(login.state->value->cancelled);
    school->answers = true;
    EXPECT_EQ(Words(), "none");
    EXPECT_FALSE(school->LoggedIn());
}
TEST_F(DialogsTest, ALogoutThatFailsMayBeTriedAgainAndAtLastBeForced)
{
    const std::string offline = "Log out: There is no internet right now.\nPlease try again later.";
    auto* question = Question();
    Engine::Step(5);
    for (bool forces : {false, true}) {
        school->user = std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ida");
        school->failures = {Offline(), Offline()};
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs, 1, true);
        Engine::Step(60);
        EXPECT_TRUE(AgeGatePopUp::IsAnyOpen());
        Tap(question->yesButton);
        EXPECT_EQ(Words(), offline);
        EXPECT_FALSE(question->Visible());
        Tap(Open()->okButton);                             // try again
        EXPECT_TRUE(Words().starts_with("Log out anyway?: We can’t reach your account"));
        Tap(forces ? Open()->okButton : Open()->cancelButton);
        EXPECT_TRUE(logout.Done());
        EXPECT_EQ(school->wasForced, forces);
        EXPECT_EQ(school->LoggedIn(), !forces);
    }
}
TEST_F(DialogsTest, ALogoutAsksFirst)
{
    auto* question = Question();
    question->dialogMessageTranslationKey = "Veltrix.StatusMenu.LogoutDialogMessage";
    Profiles::Views::ProfileViewData ida;
    ida.name = "Ida";
    question->SetProfile(ida);
    Engine::Step(5);
    school->user = std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ida");
    for (int way = 0; way < 4; ++way) {
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs);
        Engine::Step(60);
        EXPECT_EQ(question->dialogMessage->text, "Log out, Ida?");
        if (way == 0) Tap(question->noButton);
        else if (way == 1) PressBack();
        else if (way == 2) Tap({5, 5});
        else Tap(question->yesButton);
        Engine::Step(60);
        EXPECT_TRUE(logout.Done()) << way;
        EXPECT_FALSE(question->Visible());
        EXPECT_EQ(school->LoggedIn(), way < 3);
    }
    app->Get<LocaleManager>()->SetLocaleUI("fi-FI");
    EXPECT_EQ(question->dialogMessage->text, "Kirjaudutko ulos, Ida?");
}
TEST_F(DialogsTest, TheScreensBeginInTheDevicesLanguageIfTheyHaveIt)
{
    struct { const char *device, *locale; } cases[] = {{"sv-SE", "en-US"}, {"nb-NO", "nb-NO"}, {"fi-FI", "fi-FI"}, {"fr-BE", "fr-FR"}};
    auto shared = Content::Load<LocaleSettings>("Localization/Settings");
    for (auto& c : cases) {
        SetLanguageOfDevice(c.device);
        Container own;
        own.Bind(shared);
        Veltrix::AccountServices::Localization::DefaultLocaleAutoDetectorInstaller().InstallBindings(own);
        EXPECT_EQ(own.Get<LocaleSettings>()->defaultLocaleUI->cultureName, c.locale);
    }
    EXPECT_EQ(shared->defaultLocaleUI->cultureName, "en-US");
}
