/*
 * Keeps the crash notes current from two sources. Logins come through an event, and profile
 * changes through an observer subscription that calls OnNext with the whole state. Both begin in
 * Initialize and end in Dispose.
 */
#pragma once
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/objects/Component.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::Utilities {
// Crash notes tell who was logged in and who played, by their ids
class CrashReportMetadataUpdater : public Shared, public IInitializable, public IDisposable, public Tamboro::Profiles::IObserver<Tamboro::Profiles::ProfileManagerState> {
public:
    // The three keys are fixed, so a new value replaces the last one under the same name.
    static constexpr const char* useridKey = "userid";
    static constexpr const char* usertypeKey = "usertype";
    static constexpr const char* currentProfileKey = "currentProfile";
    using ProfileManager = Tamboro::Profiles::Synchronization::ISyncProfileManager;
    CrashReportMetadataUpdater(std::shared_ptr<Login::IUserTypeManager> userTypeManager, std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController, std::shared_ptr<ProfileManager> profileManager)
        : userTypeManager(std::move(userTypeManager)), loginAccessController(std::move(loginAccessController)), profileManager(std::move(profileManager)) {}
    void Initialize() override;
    void Dispose() override;
    void OnNext(const std::shared_ptr<Tamboro::Profiles::ProfileManagerState>& state) override;
    // Leaves the last noted profile in place, as does OnCompleted.
    void OnError(std::exception_ptr) override {}
    void OnCompleted() override {}
private:
    void OnUserChanged(const Nimbal::LoginAccess::User& user);
    // Asked for the type at each change of user, because the user object is read here just for its
    // id.
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController;
    std::shared_ptr<ProfileManager> profileManager;
    // Null until Initialize, which is why Dispose tests it.
    std::shared_ptr<IDisposable> subscription;
    Subscriptions users;
};
}
