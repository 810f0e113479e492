#pragma once
#include "account/utilities/IApplicationEventManager.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "framework/views/Spinners.h"

// When a profile is synchronized without being asked
namespace Veltrix::AccountServices::Profiles::Synchronization::Triggers {
using ApplicationEvents::IApplicationEventManager;
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Session::AnySession;
using Tamboro::Profiles::Session::IProfileSessionManager;
using Tamboro::Synchronization::AnySynchronizer;
using Tamboro::Synchronization::ICommit;
using Tamboro::Synchronization::SynchronizationTrigger;

// The cloud has a newer game, which was refused because the child plays
bool HasConflict(const Tamboro::Synchronization::ISynchronizer<>& synchronizer);
// Takes that game and begins anew with it. Answers whether it did; the child plays on in any case.
Task<bool> TakeNewerState(AnySynchronizer synchronizer, AnySession session, CancellationToken token, std::string who, std::function<void()> reloads = nullptr);

// Each saved change of the playing child goes out at once
class ProfileSyncStorageOnStateChanged : public Shared, public SynchronizationTrigger<Tamboro::Profiles::Synchronization::State::ProfileStateCloudSynchronizer, AnyProfile>, public Tamboro::Profiles::IObserver<ICommit> {
public:
    explicit ProfileSyncStorageOnStateChanged(std::shared_ptr<IProfileSessionManager> profileSession) : profileSession(std::move(profileSession)) {}
    void Dispose() override { if (storageChangeSubscription) storageChangeSubscription->Dispose(); }
    void OnNext(const std::shared_ptr<ICommit>& commit) override;
    void OnError(std::exception_ptr) override {}
    void OnCompleted() override {}
protected:
    void Initialize() override;
private:
    std::shared_ptr<IProfileSessionManager> profileSession;
    std::shared_ptr<IDisposable> storageChangeSubscription;
};

// The tablet lay aside: perhaps its child has played on another one
class ProfileSyncStorageOnResume : public Shared, public SynchronizationTrigger<AnyProfile>, public ApplicationEvents::IApplicationResumeHandler {
public:
    struct Settings { int inactivityTimeBeforeTrigger = 5; };          // seconds
    static constexpr float longestCheck = 5, shortestSpinner = 1;      // seconds
    ProfileSyncStorageOnResume(std::shared_ptr<IApplicationEventManager> applicationEventManager, std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView, std::shared_ptr<IProfileSessionManager> profileSession, Settings settings)
        : applicationEventManager(std::move(applicationEventManager)), spinnerView(std::move(spinnerView)), profileSession(std::move(profileSession)), settings(settings) {}
    void Dispose() override;
    void OnApplicationResume(double inactivity) override;
protected:
    void Initialize() override { applicationEventManager->Add(*this); }
private:
    Task<> CheckConflicts();
    Task<> CheckConflicts(AnySynchronizer synchronizer, AnySession session, CancellationToken token, const void* holder);
    std::shared_ptr<IApplicationEventManager> applicationEventManager;
    std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView;
    std::shared_ptr<IProfileSessionManager> profileSession;
    Settings settings;
    CancellationSource cancellationTokenSource;
};

// After a long sleep
class SynchronizeOnResumeTrigger : public Shared, public SynchronizationTrigger<>, public ApplicationEvents::IApplicationResumeHandler {
public:
    struct Settings { int intervalThreshold = 120; };      // seconds
    SynchronizeOnResumeTrigger(std::shared_ptr<IApplicationEventManager> applicationEventManager, Settings settings) : applicationEventManager(std::move(applicationEventManager)), settings(settings) {}
    void Dispose() override { applicationEventManager->Remove(*this); }
    void OnApplicationResume(double inactivity) override;
protected:
    void Initialize() override { applicationEventManager->Add(*this); }
private:
    std::shared_ptr<IApplicationEventManager> applicationEventManager;
    Settings settings;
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
