#pragma once
#include "engine/base/Container.h"
#include "engine/widgets/Widget.h"
#include "family/login/SharedLogin.h"
#include "family/screens/ScreenController.h"

namespace Tamboro::Family::Login {
struct SharedLoginScreenLaunchData : ScreenLaunchData {
    explicit SharedLoginScreenLaunchData(bool clearCache) : clearCache(clearCache) {}
    const bool clearCache;                                 // read the shared accounts anew
};
struct SharedLoginScreenCompletion : ScreenCompletionDefault {
    explicit SharedLoginScreenCompletion(bool bySelectingUser) : CompletedBySelectingUser(bySelectingUser) {}
    const bool CompletedBySelectingUser;                   // else there was none, or none was wanted
};

// An account that another app on this tablet knows. Children see it first: for them the large button plays on without it.
class SharedLoginScreenView : public nimbal::ViewSystem::View {
    DESCRIBED(SharedLoginScreenView)
public:
    Event<> OnContinueClick, OnDontUseAccountClick;
    Ref<Button> continueButton, dontUseAccountButton;
    Ref<TextWidget> loggedInLabel, username;
    Ref<View> spinner;
    void Start() override;
    void SetUser(const std::string& userName);
    void ToggleButtons(bool active);
    void ShowSpinnerAndDisableButtons() { ToggleButtons(false); }
    void HideSpinnerAndEnableButtons() { ToggleButtons(true); }
    void OnContinueClicked() { OnContinueClick(); }
    void OnDontUseAccountClicked() { OnDontUseAccountClick(); }
private:
    bool hasUser = false;
};

// Offers those accounts one after the other, each once
class SharedLoginScreenViewController : public ScreenControllerOf<SharedLoginScreenView> {
    DESCRIBED(SharedLoginScreenViewController)
public:
    void OnContinueClick();
    void OnDontUseAccountClick();
    void SkipCurrentUserAndTryNext();
    void Destroyed() override;
protected:
    void LaunchScreen(const AnyData& data) override;
private:
    bool IsUsedUp(const SharedLoginUser& user) const;
    const SharedLoginUser* GetNextUser();
    void ShowNextUserIfAvailable();
    Task<> Continue();
    void OnLoginSuccess();
    void OnLoginFailed();
    size_t userIndex = 0;
    SharedLoginUsersList sharedUsersList;
    std::vector<SharedLoginUser> sharedUsers;
    std::vector<std::string> usedUpUserIDs;
    SharedLoginUser selectedUser;
    std::shared_ptr<IDisposable> noConnection;             // the popup that tells of it
    Subscriptions listening;
};
}
