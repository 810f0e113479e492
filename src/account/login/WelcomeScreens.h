/*
 * Declares the views and controllers for onboarding, for greeting a returning pupil and for the
 * legal links. Each view holds its widgets and offers events, while its controller decides what a
 * press leads to and when the screen is done. Widgets that the scene lacks are passed over.
 */
#pragma once
#include "account/backend/BackendSettings.h"
#include "account/login/ScreenController.h"
#include "account/profiles/ProfileViews.h"
#include "framework/localization/Locales.h"
#include "menus/dialogs/IUserDialogManager.h"

// A teacher without a class makes one on the website; a pupil who comes back is greeted
namespace Veltrix::AccountServices::Login::Views {
using Profiles::Views::ProfileAvatarView;
using Profiles::Views::ProfileView;
using Profiles::Views::ProfileViewData;
using nimbal::ViewSystem::View;

class UnconventionalOnboardingMenuView : public ProfileView {
    DESCRIBED(UnconventionalOnboardingMenuView)
public:
    Event<> OnGoToVeltrixAccount, OnLater;
    void Refresh() override;
    // Changes the spinner only. Both buttons can still be pressed, which is why GoToAccount guards
    // against a second wait.
    void SetWaiting(bool waits) { if (spinner) spinner->SetVisible(waits); }
    void Start() override;
private:
    Ref<TextWidget> onboardingMessage;
    Ref<Button> goToVeltrixAccountButton, laterButton;     // the latter goes on without a class
    Ref<View> spinner;
    Ref<Animator> mozzleAnimator;
};
class WelcomeBackMenuView : public ProfileView, public Nimbal::Glocalization::ILocaleHandler {
    DESCRIBED(WelcomeBackMenuView)
public:
    Event<> OnWrongUserClick;
    // Null if the scene has no avatar, so callers have to check.
    ProfileAvatarView* AvatarView() const { return profileAvatarView.get(); }
    void Refresh() override;
    // Both locales are ignored: the texts are simply fetched again, and only if the view is
    // visible.
    void OnLocaleSet(Nimbal::Glocalization::GlocaleHold, Nimbal::Glocalization::GlocaleHold) override { Refresh(); }
    void Start() override;
    // The manager was given a reference to this view, so it has to be released before the view
    // goes. The pointer is kept for this.
    void Destroyed() override { if (localeManager) localeManager->UnregisterLocaleHandler(*this); }
private:
    Ref<ProfileAvatarView> profileAvatarView;
    Ref<Button> wrongUserButton;
    Ref<TextWidget> wrongUserButtonText, welcomeBackMessage;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
};
}
namespace Veltrix::AccountServices::Login::Controllers {
class UnconventionalOnboardingMenuController : public ScreenControllerOf<Views::UnconventionalOnboardingMenuView> {
    DESCRIBED(UnconventionalOnboardingMenuController)
public:
    void Start() override;
private:
    void GoToAccount();
    Task<> WaitForClass();                                 // asks until there is one, or nobody waits any more
    // False also means that the question failed, not just that there is no class.
    Task<bool> HasClass(CancellationToken token);
    std::shared_ptr<Backend::BackendSettings> backendSettings;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
    std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
    // True while a wait is running. The later button clears it to stop the loop, and the wait
    // clears it at its own end so that a new one can begin.
    bool loopRequest = false;
    // Seconds between one answer and the next question; requests of one wait don't overlap.
    float delayBetweenLoopIterations = 4;
};
class WelcomeBackMenuController : public ScreenControllerOf<Views::WelcomeBackMenuView> {
    DESCRIBED(WelcomeBackMenuController)
public:
    void Start() override;
private:
    // Lets the launched avatar be seen for 0.3 seconds before the screen completes.
    Task<> GoOn();
};
class TermsAndPrivacyController : public Component {
    DESCRIBED(TermsAndPrivacyController)
public:
    Ref<Button> privacyPolicyButton, termsAndConditionsButton;
    std::string privacyPolicyUrl, termsAndConditionsUrl;   // else the account site's; a button without an address is not there
    void Start() override;
};
}
