#pragma once
#include "family/login/menu/LoginScreen.h"
#include "family/login/menu/SharedLoginScreen.h"

namespace Tamboro::Family::Login {
// The login scene: first the accounts that other apps know, then, behind the parents' gate, the service's pages.
// Whoever opened the scene hears once whether a parent is logged in, and leads on.
class TamboroFamilyLoginMenuController : public Component {
    DESCRIBED(TamboroFamilyLoginMenuController)
public:
    bool ShowLoginSignupOrSkipDialog = false, SkipSharedLogin = false, SkipWebLogin = false;
    std::function<void()> OnLoginSuccessCallback, OnLoginFailedCallback;
    Ref<ScreenController> loadingScreen, loginScreen;
    Ref<SharedLoginScreenViewController> sharedLoginScreen;
    void Initialize();
private:
    void GoToLogin();
    Task<> LaunchSharedLoginScreen();
    Task<bool> IsSharedLoginDone();
    void GoToWebLoginParentGate();
    Task<> LaunchWebLoginScreen();
    bool IsParentLoggedIn() const;
    void LoginComplete();
    void OnLoginSuccess();
    void OnLoginFailed();
    void End(const std::function<void()>& callback);
    Ref<TamboroFamilyManager> manager;
};
}
