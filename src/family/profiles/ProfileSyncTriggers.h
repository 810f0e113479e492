#pragma once
#include "cloud/profiles/ProfileSyncTriggers.h"

namespace TamboroFamily::Profiles {
using Tamboro::Profiles::Synchronization::Triggers::ProfileSyncStorageOnStateChanged;

// Whoever is quick plays while the newest game is still on its way, or before the tablet has its network again. It opens as soon as it is there.
Task<> FetchNewest(std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> sessions, std::shared_ptr<Tamboro::Profiles::Synchronization::ProfileSynchronizerManager> synchronizers, CancellationToken token);

// The tablet lay aside: perhaps its child has played on another one
class ProfileSyncStorageOnResume : public Tamboro::Profiles::Synchronization::Triggers::NewerStateTrigger {
public:
    struct Settings { int inactivityTimeBeforeTrigger = 5, timeout = 20; };        // seconds
    ProfileSyncStorageOnResume(std::shared_ptr<Veltrix::Views::Spinners::SpinnerView> spinnerView, std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> profileSession, Settings settings)
        : NewerStateTrigger(std::move(spinnerView), std::move(profileSession), float(settings.timeout)), settings(settings) {}
    void Dispose() override;
protected:
    void Initialize() override;
    Task<> Reload(Tamboro::Profiles::Session::AnySession session) override;        // behind the family's cover
private:
    void OnFocus(bool focus);
    Settings settings;
    Slot focusSubscription;
    double sleepTime = 0;                                  // when the focus was last lost
};
}
