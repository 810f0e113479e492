#pragma once
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "framework/views/Spinners.h"

// When a playing child's game is synchronized without being asked
namespace Tamboro::Profiles::Synchronization::Triggers {
using Session::AnySession;
using Session::IProfileSessionManager;
using Veltrix::Views::Spinners::SpinnerView;

// The cloud has a newer game, which was refused because the child plays
bool HasConflict(const ISynchronizer<>& synchronizer);
// Waits for that: asks again, less and less often, until the cloud has answered. False: nothing is newer, or it is over.
Task<bool> HasNewerState(AnySynchronizer synchronizer, std::function<bool()> isOver);
// Takes that game and begins anew with it. Answers whether it did; the child plays on in any case.
// A `reload` of the caller's, like the session's own, covers the screen at once; then `reloads` is called.
using Reload = std::function<Task<>(AnySession)>;
Task<> ReloadItself(AnySession session);                   // the session's own
Task<bool> TakeNewerState(AnySynchronizer synchronizer, AnySession session, CancellationToken token, std::string who, Reload reload = ReloadItself, std::function<void()> reloads = nullptr);
// Both, behind a cover, as soon as it is there: the later it opens, the more is won in the old one, and lost
using Work = std::function<Task<>(CancellationToken)>;
Task<> TakeLateState(AnySynchronizer synchronizer, AnySession session, std::function<bool()> isOver, std::function<Task<>(Work)> cover);
constexpr float longestTake = 10;                          // seconds that a child waits for it behind a cover

// Each saved change of the playing child goes out at once
class ProfileSyncStorageOnStateChanged : public Shared, public SynchronizationTrigger<State::ProfileStateCloudSynchronizer, AnyProfile>, public IObserver<ICommit> {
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

// The tablet lay aside: perhaps its child has played on another one. Who derives from it tells when.
class NewerStateTrigger : public Shared, public SynchronizationTrigger<AnyProfile> {
public:
    static constexpr float shortestSpinner = 1;            // seconds
    void Dispose() override { cancellationTokenSource.Cancel(); }
protected:
    NewerStateTrigger(std::shared_ptr<SpinnerView> spinnerView, std::shared_ptr<IProfileSessionManager> profileSession, float longestCheck)
        : spinnerView(std::move(spinnerView)), profileSession(std::move(profileSession)), longestCheck(longestCheck) {}
    bool IsPlaying() const;                                // also while her play is paused, as a newer game is taken
    Task<> CheckConflicts();                               // behind the spinner
    virtual bool MayBegin(const void* /*holder*/) const { return true; }           // this check holds the spinner as `holder`
    virtual Task<> Reload(AnySession session) { return ReloadItself(std::move(session)); }
    std::shared_ptr<SpinnerView> spinnerView;
private:
    Task<> CheckConflicts(AnySynchronizer synchronizer, AnySession session, const void* holder);
    CancellationToken NewLimit();
    std::shared_ptr<IProfileSessionManager> profileSession;
    float longestCheck;                                    // seconds
    CancellationSource cancellationTokenSource;
};
}
