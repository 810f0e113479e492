#pragma once
#include "engine/base/Container.h"
#include "engine/widgets/Widget.h"
#include "family/login/ILoginAccessController.h"
#include "family/screens/ScreenController.h"

namespace Tamboro::Family::Login {
struct LoginScreenLaunchData : ScreenLaunchData {
    enum class Actions { Login, ChooseSignupLoginOrSkip };
    Actions Action = Actions::Login;
    bool IgnoreBrowserLoginCookie = false;                 // the page asks for the password even if it knows who is there
};

// What stands here while the login page is open in the browser, and when it has failed
class LoginScreenView : public nimbal::ViewSystem::View {
    DESCRIBED(LoginScreenView)
public:
    static constexpr float timeToCancel = 4;               // seconds with a page beside the app
    Event<> OnAttemptSignUpClick, OnAttemptLoginClick, OnCancelLoginClick, OnRetryLoginClick;
    Ref<Button> retryButton, cancelButton;
    Ref<TextWidget> message;
    Ref<View> spinner;
    Ref<SceneObject> card, hint;                           // around them; says that a page has opened
    void Start() override;
    void SetUseFullscreenBrowser(bool uses) { useFullscreenBrowser = uses; }
    void ShowError(const std::string& error);
    void AttemptLogin() { Attempt(); }
    void AttemptSignUp() { Attempt(); }
    void ShowCancelAndRetryButton();
    void OnSuccessfulAuthentication() { ShowNothing(); }
    void OnLoginClicked() { OnAttemptLoginClick(); }       // for buttons of a scene
    void OnSignUpClicked() { OnAttemptSignUpClick(); }
    void OnCancelClicked();
    void OnRetryClicked();
private:
    void Attempt();
    Task<> ShowCancelLater(CancellationToken token);
    void ShowNothing();
    bool useFullscreenBrowser = false;
    CancellationSource scheduled;
};

// Logs a parent in, or makes an account, on the service's pages
class LoginScreenViewController : public ScreenControllerOf<LoginScreenView> {
    DESCRIBED(LoginScreenViewController)
public:
    static constexpr float timeBeforePage = 0.7f;          // seconds
    void Frame() override;
    void Destroyed() override;
protected:
    void LaunchScreen(const AnyData& data) override;
private:
    using Step = void (LoginScreenViewController::*)();
    void ShowOptionsOrForceLogin();
    Task<> ShowSignUpLoginOrSkipPopup();
    Task<> ShowSkipAuthenticationPopup();
    void ShowNoConnectionPopup(Step onReconnected);
    void OnAttemptLoginClick() { Attempt("Log In", &LoginScreenViewController::LaunchBrowserLogin); }
    void OnAttemptSignUpClick() { Attempt("Create Account", &LoginScreenViewController::LaunchBrowserSignUp); }
    void OnCancelLoginClick();
    void OnRetryLoginClick() { ShowOptionsOrForceLogin(); }
    void Attempt(const char* action, Step launch);
    Task<> LaunchSoon(Step launch);
    void LaunchBrowserLogin();
    void LaunchBrowserSignUp();
    void LaunchBrowser(std::string address, bool asksAnew);
    void OnSuccessfulBrowserAuthentication(const AnyToken& token);
    Task<> LoginWithBrowserToken(AnyToken token);
    void OnAuthenticationError(const std::string& message);
    void Report(const char* event, const char* property, std::string value) const;
    bool ignoreBrowserLoginCookie = false, browserIsVisible = false;
    std::string authenticationAction;
    std::shared_ptr<LoginScreenLaunchData> loginScreenLaunchData;
    std::shared_ptr<IDisposable> noConnection;             // the popup that tells of it
    Subscriptions listening;
};
}
