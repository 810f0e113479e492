#include "family/login/menu/LoginScreen.h"
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/AndroidBrowsers.h"
#include "family/login/LoginService.h"
#include "family/login/menu/AuthenticationDialogs.h"

namespace Tamboro::Family::Login {
// ---- what is seen -----------------------------------------------------------------------------------------------
void LoginScreenView::Start()
{
    View::Start();
    cancelButton->Clicked.Add(this, [this] { OnCancelClicked(); });
    retryButton->Clicked.Add(this, [this] { OnRetryClicked(); });
    ShowNothing();
}
void LoginScreenView::ShowNothing()
{
    scheduled.Cancel();
    spinner->SetVisible(false);
    for (auto* part : {&cancelButton->object(), &retryButton->object(), &message->object(), card.get()}) part->SetActive(false);
}
void LoginScreenView::Attempt()
{
    ShowNothing();
    card->SetActive(true);
    hint->SetActive(true);
    if (useFullscreenBrowser) return spinner->SetVisible(true);
    scheduled = CancellationSource::Linked({Token()});
    Detach(ShowCancelLater(scheduled.Token()));
}
Task<> LoginScreenView::ShowCancelLater(CancellationToken token)
{
    co_await Seconds(timeToCancel, token);
    ShowCancelAndRetryButton();
}
void LoginScreenView::ShowCancelAndRetryButton()
{
    cancelButton->object().SetActive(true);
    spinner->SetVisible(false);
}
void LoginScreenView::ShowError(const std::string& error)
{
    ShowNothing();
    hint->SetActive(false);
    message->text = error;
    for (auto* part : {card.get(), &message->object(), &retryButton->object()}) part->SetActive(true);
}
void LoginScreenView::OnCancelClicked()
{
    ShowNothing();
    OnCancelLoginClick();
}
void LoginScreenView::OnRetryClicked()
{
    ShowNothing();
    OnRetryLoginClick();
}
DESCRIBE(LoginScreenView, nimbal::ViewSystem::View) { FIELDS(retryButton, cancelButton, message, spinner, card, hint) METHOD(OnLoginClicked) METHOD(OnSignUpClicked) }

// ---- what to do -------------------------------------------------------------------------------------------------
using Choices = AuthenticationChoicesDialogResult;
using Benefits = AuthenticationBenefitsDialogResult;

void LoginScreenViewController::LaunchScreen(const AnyData& data)
{
    loginScreenLaunchData = std::dynamic_pointer_cast<LoginScreenLaunchData>(data);
    if (!loginScreenLaunchData) throw std::invalid_argument("The login screen was launched without its data");
    listening.Clear();
    auto& login = *Manager->LoginAccessController;
    listening += login.OnSuccessfulAuthentication() += [this](const AnyToken& token) { OnSuccessfulBrowserAuthentication(token); };
    listening += login.OnFailedAuthentication() += [this](const std::string& message) { OnAuthenticationError(message); };
    listening += Screen()->OnAttemptLoginClick += [this] { OnAttemptLoginClick(); };
    listening += Screen()->OnAttemptSignUpClick += [this] { OnAttemptSignUpClick(); };
    listening += Screen()->OnCancelLoginClick += [this] { OnCancelLoginClick(); };
    listening += Screen()->OnRetryLoginClick += [this] { OnRetryLoginClick(); };
    bool isFull = Manager->BackendSettings()->UseFullScreenBrowser();
    Log::Info(Format("LoginScreenViewController launch  UseFullScreenBrowser:{0}", isFull));
    Screen()->SetUseFullscreenBrowser(isFull);
    Log::Info("LoginScreenViewController SetupLogin,   loginScreenLaunchData.Action:" + EnumName(KindOf<LoginScreenLaunchData::Actions>(), int(loginScreenLaunchData->Action)));
    ignoreBrowserLoginCookie = loginScreenLaunchData->IgnoreBrowserLoginCookie;
    ShowOptionsOrForceLogin();
}
void LoginScreenViewController::Report(const char* event, const char* property, std::string value) const
{
    Veltrix::Analytics::Properties told;
    told[property] = std::move(value);
    Analytics()->LogEvent(event, told);
}
void LoginScreenViewController::ShowOptionsOrForceLogin()
{
    if (loginScreenLaunchData->Action == LoginScreenLaunchData::Actions::ChooseSignupLoginOrSkip) Detach(ShowSignUpLoginOrSkipPopup());
    else OnAttemptLoginClick();
}
Task<> LoginScreenViewController::ShowSignUpLoginOrSkipPopup()
{
    auto choice = co_await AuthenticationChoicesDialogExtension::RequestAuthenticationChoices(Manager->UserDialogManager(), Token());
    Report("Authentication Popup Choice", "choice:", EnumName(KindOf<Choices>(), int(choice)));
    if (choice == Choices::Login) OnAttemptLoginClick();
    else if (choice == Choices::Signup) OnAttemptSignUpClick();
    else co_await ShowSkipAuthenticationPopup();
}
Task<> LoginScreenViewController::ShowSkipAuthenticationPopup()
{
    auto choice = co_await AuthenticationBenefitsDialogExtension::RequestAuthenticationBenefits(Manager->UserDialogManager(), Token());
    Report("Authentication Benefits Popup Choice", "choice:", EnumName(KindOf<Benefits>(), int(choice)));
    if (choice == Benefits::Login) OnAttemptLoginClick();
    else if (choice == Benefits::SignUp) OnAttemptSignUpClick();
    else Complete();
}
void LoginScreenViewController::Attempt(const char* action, Step launch)
{
    authenticationAction = action;
    Report("Authenticate Popup Choice", "authentication_action", action);
    if (Manager->IsInternetReachable()) Detach(LaunchSoon(launch));
    else ShowNoConnectionPopup(launch);
}
// Who closes it is back at the choice, or, where there was none, done here
void LoginScreenViewController::ShowNoConnectionPopup(Step onReconnected)
{
    Analytics()->LogEvent("Authenticate No Connection Error");
    auto closed = [this] {
        if (loginScreenLaunchData->Action == LoginScreenLaunchData::Actions::Login) Complete();
        else ShowOptionsOrForceLogin();
    };
    noConnection = Manager->InternetGate->ShowNoConnectionPopup([this, onReconnected] { (this->*onReconnected)(); }, true, closed);
}

// ---- the page ---------------------------------------------------------------------------------------------------
Task<> LoginScreenViewController::LaunchSoon(Step launch)
{
    co_await Seconds(timeBeforePage, Token());
    (this->*launch)();
}
void LoginScreenViewController::LaunchBrowserLogin()
{
    Screen()->AttemptLogin();
    LaunchBrowser(Manager->BackendSettings()->loginEndPoint, ignoreBrowserLoginCookie);
}
void LoginScreenViewController::LaunchBrowserSignUp()
{
    Screen()->AttemptSignUp();
    LaunchBrowser(Manager->BackendSettings()->signupEndPoint, false);
}
void LoginScreenViewController::LaunchBrowser(std::string address, bool asksAnew)
{
    browserIsVisible = true;
    TamboroFamilyManager::AllowPortraitOrientation();
    address += (address.find('?') == address.npos ? "?appName=" : "&appName=") + Manager->Settings->tamboroAppName + "&appVersion=" + Device::AppVersion();
    auto& language = Localization::StringTables::SelectedLocale();
    if (language != "en") address += "&lang=" + language;
    if (asksAnew && address.find("&prompt=login") == address.npos) address += "&prompt=login";
    // The page turns the anonymous account into a real one. Its token goes to nobody who could only listen.
    auto& data = *Session()->Data;
    if (data.IsStubUser() && data.token && address.starts_with("https://")) address += "&stubUser=true&stubUserId=" + data.userId() + "&stubUserToken=" + data.token->access_token;
    Manager->BackendSettings()->oauthSettings->authorizationEndpoint = address;
    auto& login = *Manager->LoginAccessController;
    if (login.LoggingIn()) login.CancelAttempt();          // it allows one at a time
    login.AttemptAuthenticate();
}
void LoginScreenViewController::OnCancelLoginClick()
{
    browserIsVisible = false;
    Manager->LoginAccessController->CancelAttempt();
    ShowOptionsOrForceLogin();
}
// It is told of each new token, also when the session only got a fresh one
void LoginScreenViewController::OnSuccessfulBrowserAuthentication(const AnyToken& token)
{
    if (!browserIsVisible || token == Session()->Data->token) return;
    Screen()->OnSuccessfulAuthentication();
    Detach(LoginWithBrowserToken(token));
}
Task<> LoginScreenViewController::LoginWithBrowserToken(AnyToken token)
{
    Log::Info("LoginScreenViewController LoginWithBrowserToken");
    browserIsVisible = false;
    std::exception_ptr failure;
    try { co_await Manager->LoginService->LoginWithBrowserToken(token, Token()); } catch (...) { failure = std::current_exception(); }
    if (Token().IsCancelled()) co_return;
    if (!failure) co_return Complete();
    Log::Warning("The login failed after the page: " + ClassOf(failure));
    ShowOptionsOrForceLogin();
}
void LoginScreenViewController::OnAuthenticationError(const std::string& message)
{
    if (!browserIsVisible) return;
    Log::Warning("OnAuthenticationError:" + message);
    Manager->LoginAccessController->CancelAttempt();
    browserIsVisible = false;
    Report("Authenticate Error", "authentication_action", authenticationAction);
    Screen()->ShowError(Manager->LocalizeText("generic_error_unexpected_message"));
}
void LoginScreenViewController::Frame()
{
    if (!browserIsVisible || !Input::KeyWentDown(Key::Escape) || !Manager->BackendSettings()->UseFullScreenBrowser()) return;
    Log::Info("Escape Key was pressed with full screen browser visible");
    using namespace Nimbal::Backend::Browser;
    if (auto browser = std::dynamic_pointer_cast<AndroidBrowserWithGoogleSignIn>(BrowserUtils::PlatformBrowser())) browser->EscapeKeyPressed();
}
void LoginScreenViewController::Destroyed()
{
    listening.End();
    if (noConnection) noConnection->Dispose();
    if (browserIsVisible && Manager) Manager->LoginAccessController->CancelAttempt();          // nobody waits for its page any more
    ScreenController::Destroyed();
}
DESCRIBE(LoginScreenViewController, ScreenController) {}
}
