/*
 * Runs the onboarding screen, the welcome screen and the two links to legal pages. Onboarding
 * opens the website, then asks the group service repeatedly until a class turns up, the dialog is
 * answered or the teacher puts it off. The welcome screen completes shortly after its avatar is
 * launched, or cancels when the wrong user is there. The views turn clicks into events, which the
 * controllers subscribe to in Start.
 */
#include "account/login/WelcomeScreens.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/device/Device.h"

namespace Veltrix::AccountServices::Login::Views {
using Localization::LegacyLocalizationManager;

void UnconventionalOnboardingMenuView::Start()
{
    View::Start();
    Refresh();
    // The spinner goes on before the event; WaitForClass takes it off again when the wait is over.
    if (goToVeltrixAccountButton) goToVeltrixAccountButton->Clicked.Add(this, [this] { SetWaiting(true); OnGoToVeltrixAccount(); });
    if (laterButton) laterButton->Clicked.Add(this, [this] { OnLater(); });
    OnVisibleChange.Add(this, [this](View&) { if (Visible() && mozzleAnimator) mozzleAnimator->Trigger("Bounce"); });
}
void UnconventionalOnboardingMenuView::Refresh() { if (onboardingMessage) onboardingMessage->text = LegacyLocalizationManager::Get("Veltrix.UnconventionalOnboardingMenu.Message", {profile.name}); }
DESCRIBE(UnconventionalOnboardingMenuView, ProfileView) { FIELDS(onboardingMessage, goToVeltrixAccountButton, laterButton, spinner, mozzleAnimator) }

void WelcomeBackMenuView::Start()
{
    View::Start();
    if (wrongUserButton) wrongUserButton->Clicked.Add(this, [this] { OnWrongUserClick(); });
    // Refresh does nothing while hidden, so the texts have to be made up whenever the view
    // appears.
    OnVisibleChange.Add(this, [this](View&) { Refresh(); });
    localeManager = Services().TryGet<Nimbal::Glocalization::LocaleManager>();
    if (localeManager) localeManager->RegisterLocaleHandler(*this);
    Refresh();
}
void WelcomeBackMenuView::Refresh()
{
    if (!Visible()) return;
    if (welcomeBackMessage) welcomeBackMessage->text = LegacyLocalizationManager::Get("Veltrix.WelcomeBackMenu.WelcomeBackMessage", {profile.name});
    if (wrongUserButtonText) wrongUserButtonText->text = LegacyLocalizationManager::Get("Veltrix.WelcomeBackMenu.WrongUserButton", {profile.name});
}
DESCRIBE(WelcomeBackMenuView, ProfileView) { FIELDS(profileAvatarView, wrongUserButton, wrongUserButtonText, welcomeBackMessage) }
}
namespace Veltrix::AccountServices::Login::Controllers {
using Localization::LegacyLocalizationManager;

// ---- the first class -----------------------------------------------------------------------------------------------------
void UnconventionalOnboardingMenuController::Start()
{
    auto& services = Services();
    backendSettings = services.TryGet<Backend::BackendSettings>();
    userDialog = services.TryGet<UserDialog::IUserDialogManager>();
    groupService = services.TryGet<Nimbal::Backend::UserBackend::IGroupService>();
    if (!Screen()) return;
    Screen()->OnGoToVeltrixAccount.Add(this, [this] { GoToAccount(); });
    Screen()->OnLater.Add(this, [this] { loopRequest = false; Complete(); });
}
void UnconventionalOnboardingMenuController::GoToAccount()
{
    Device::OpenAddress(backendSettings->host + "/classes");
    // The exchange lets one wait run at a time. The first press finds false and starts it; a
    // second press during the wait finds true and merely opens the website again.
    if (!std::exchange(loopRequest, true)) Detach(WaitForClass());
}
// A failed request is logged and counts as no class, so the loop simply asks again later.
// Cancellation is passed on, or the wait would outlast its scene.
Task<bool> UnconventionalOnboardingMenuController::HasClass(CancellationToken token)
{
    try {
        auto classes = co_await groupService->GetGroupsInfo(token);
        co_return !classes.empty();
    } catch (const Cancelled&) { throw; }
    catch (const std::exception&) { Log::Error("the classes could not be asked for: " + TextOf(std::current_exception())); }
    co_return false;
}
Task<> UnconventionalOnboardingMenuController::WaitForClass()
{
    auto scene = cancellationTokenSource.Token();
    // Linked to the scene, so the dialog closes along with it, yet can also be cancelled alone
    // once a class is found.
    auto dialog = CancellationSource::Linked({scene});
    UserDialog::DialogRequest request;
    request.message = LegacyLocalizationManager::Get("Veltrix.UnconventionalOnboardingMenu.WaitMessage");
    request.ok = LegacyLocalizationManager::Get("Veltrix.Cancel");
    request.progress = true;
    // Started but not awaited: the dialog stays open while the loop asks, and Done() tells whether
    // it has been answered.
    auto answer = Quietly(UserDialog::UserChoiceDialogExtension::RequestChoice(userDialog, request, dialog.Token()));
    bool found = false;
    while (!found && loopRequest && !answer.Done()) {
        found = co_await HasClass(scene);
        // The pause counts from the end of the request. With 4 seconds, an answer at second 10
        // means the next question at 14; if the dialog is answered at 12, the pause ends there.
        float until = Now() + delayBetweenLoopIterations;
        auto isTime = [until, &answer, this] { return answer.Done() || !loopRequest || Now() >= until; };
        if (!found) co_await Until(isTime, scene);
    }
    // Worked out before loopRequest is cleared. It is true if the dialog ended the loop, and false
    // after the later button, which has already completed the screen.
    bool wasGivenUp = !found && loopRequest;
    loopRequest = false;
    dialog.Cancel();
    if (auto* screen = Screen()) screen->SetWaiting(false);
    if (wasGivenUp) found = co_await HasClass(scene);      // it may be there by now
    if (found) Complete();
}
DESCRIBE(UnconventionalOnboardingMenuController, ScreenController) { FIELDS(delayBetweenLoopIterations) }

// ---- welcome back --------------------------------------------------------------------------------------------------------
void WelcomeBackMenuController::Start()
{
    if (!Screen()) return;
    Screen()->OnWrongUserClick.Add(this, [this] {
        // Cancels where GoOn completes, which keeps the two ways out of this screen apart.
        cancellationTokenSource.Cancel();
        screen->SetVisible(false);
    });
    if (auto* avatar = Screen()->AvatarView()) avatar->onLaunched.Add(this, [this](const Profiles::Views::ProfileViewData&) { Detach(GoOn()); });
}
Task<> WelcomeBackMenuController::GoOn()
{
    co_await Seconds(0.3f);
    // The screen may have gone during the pause.
    if (screen) Complete();
}
DESCRIBE(WelcomeBackMenuController, ScreenController) {}

void TermsAndPrivacyController::Start()
{
    auto site = Services().TryGet<Backend::BackendSettings>();
    auto lead = [&](const Ref<Button>& button, std::string address, const char* page) {
        if (!button) return;
        // A configured address wins. An empty privacyPolicyUrl becomes the host followed by
        // "/privacy-policy"; without a host it stays empty and the button is hidden.
        if (address.empty() && site && !site->host.empty()) address = site->host + page;
        button->object().SetActive(!address.empty());
        // The address is captured by value, since the parameter is gone by the time somebody
        // clicks.
        button->Clicked.Add(this, [address] { Device::OpenAddress(address); });
    };
    lead(privacyPolicyButton, privacyPolicyUrl, "/privacy-policy");
    lead(termsAndConditionsButton, termsAndConditionsUrl, "/terms-and-conditions");
}
DESCRIBE(TermsAndPrivacyController, Component) { FIELDS(privacyPolicyButton, termsAndConditionsButton, privacyPolicyUrl, termsAndConditionsUrl) }
}
