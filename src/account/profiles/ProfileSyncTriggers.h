#pragma once
#include "account/utilities/IApplicationEventManager.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileSyncTriggers.h"

// When a profile is synchronized without being asked
namespace Veltrix::AccountServices::Profiles::Synchronization::Triggers {
using ApplicationEvents::IApplicationEventManager;
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Session::IProfileSessionManager;
using Tamboro::Profiles::Synchronization::Triggers::ProfileSyncStorageOnStateChanged;
using Tamboro::Synchronization::SynchronizationTrigger;

// The tablet lay aside: perhaps its child has played on another one
class ProfileSyncStorageOnResume : public Tamboro::Profiles::Synchronization::Triggers::NewerStateTrigger, public ApplicationEvents::IApplicationResumeHandler {
public:
    struct Settings { int inactivityTimeBeforeTrigger = 5; };          // seconds
    ProfileSyncStorageOnResume(std::shared_ptr<IApplicationEventManager> applicationEventManager, std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView, std::shared_ptr<IProfileSessionManager> profileSession, Settings settings)
        : NewerStateTrigger(std::move(spinnerView), std::move(profileSession), 5), applicationEventManager(std::move(applicationEventManager)), settings(settings) {}
    void Dispose() override;
    void OnApplicationResume(double inactivity) override;
protected:
    void Initialize() override { applicationEventManager->Add(*this); }
    bool MayBegin(const void* holder) const override;
private:
    static constexpr float longestFetch = 20;              // seconds, until all has gone out, or failed to
    Task<> FetchNewest(bool plays);
    std::shared_ptr<IApplicationEventManager> applicationEventManager;
    Settings settings;
    CancellationSource waiting;
};

// After a long sleep. The session is renewed at the same moment: with an expired one the cloud would refuse.
class SynchronizeOnResumeTrigger : public Shared, public SynchronizationTrigger<>, public ApplicationEvents::IApplicationResumeHandler {
public:
    struct Settings { int intervalThreshold = 120; };      // seconds
    static constexpr float longestRenewal = 5;             // seconds
    using Login = std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController>;
    SynchronizeOnResumeTrigger(std::shared_ptr<IApplicationEventManager> applicationEventManager, Settings settings, std::function<Login()> login)
        : applicationEventManager(std::move(applicationEventManager)), settings(settings), login(std::move(login)) {}
    void Dispose() override;
    void OnApplicationResume(double inactivity) override;
protected:
    void Initialize() override { applicationEventManager->Add(*this); }
private:
    std::shared_ptr<IApplicationEventManager> applicationEventManager;
    Settings settings;
    std::function<Login()> login;
    CancellationSource waiting;                            // ends with the child, who may be refused and leave
};
}
namespace Veltrix::AccountServices::Profiles {
// Decides what becomes of failures that nobody waited for: a lost connection is none
class UnobservedTaskExceptionHandler : public IInitializable, public IDisposable {
public:
    void Initialize() override;
    void Dispose() override;
};
}
