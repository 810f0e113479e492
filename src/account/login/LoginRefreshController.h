#pragma once
#include "account/utilities/IApplicationEventManager.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "engine/base/Container.h"
#include "framework/scenes/SceneField.h"
#include "framework/views/Spinners.h"

namespace Veltrix::AccountServices::Login {
// Keeps the session valid while the app runs: looks after it when the tablet wakes up, and when certain scenes begin. Who is
// refused is logged out; a missing network changes nothing.
class LoginRefreshController : public Shared, public ApplicationEvents::IApplicationResumeHandler, public IInitializable, public IDisposable {
public:
    struct Settings {
        bool debugLog = true;
        bool simulateExpired = false;                      // each check finds the session refused
        float simulateExpiredDelay = 2;
        int onResumeIntervalSeconds = 10;                  // a shorter sleep is none
        std::vector<SceneFieldUtility::SceneField> refreshLoginScenes;
        int refreshLoginSceneLogoutDelay = 2;              // seconds
    };
    static constexpr float longestSpinner = 5;             // then the check goes on behind the play
    using Controller = std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController>;
    // The controller is asked for when it is needed: it may itself want what tells of resumes
    LoginRefreshController(std::function<Controller()> login, std::function<std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView>()> spinnerView, Settings settings)
        : login(std::move(login)), spinnerView(std::move(spinnerView)), settings(std::move(settings)) {}
    void Initialize() override;
    void Dispose() override;
    void OnApplicationResume(double inactivity) override;
    // After an answer of 401 the session is renewed even if it should still be valid
    Task<> CheckLogoutRefresh(int logoutDelay, bool wasRefused = false);
private:
    Controller Login() { return loginAccessController ? loginAccessController : loginAccessController = login(); }
    Task<bool> IsExpired(bool wasRefused, CancellationToken token);
    Task<> HideSpinnerLater(CancellationToken token);
    void ShowSpinner(bool on) { spinnerView()->SetVisible(on, this); }
    void DebugLog(const std::string& message) const { if (settings.debugLog) Log::Info(message); }
    std::function<Controller()> login;
    std::function<std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView>()> spinnerView;
    Settings settings;
    Controller loginAccessController;
    std::optional<CancellationSource> cancellationTokenSource;         // of the check that runs
    Subscriptions scenes;
};
struct LoginRefreshControllerInstaller : IInstaller {
    LoginRefreshController::Settings settings;
    explicit LoginRefreshControllerInstaller(LoginRefreshController::Settings settings = {}) : settings(std::move(settings)) {}
    void InstallBindings(Container& container) override;
};
// For a scene of its own
struct LoginRefreshControllerMonoInstaller : Component {
    LoginRefreshController::Settings settings;
    void Created() override { LoginRefreshControllerInstaller(settings).InstallBindings(Services()); }
};
}
