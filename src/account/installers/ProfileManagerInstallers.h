/*
 * Declares how a container gets its profile manager. The base struct carries the avatar, import
 * and management settings and leaves one step, InstallProfileManager, to its two subtypes. The
 * offline one needs just a capacity; the online one adds a transport, synchronization and
 * triggers, each group with settings of its own.
 */
#pragma once
#include "account/installers/Installers.h"
#include "account/profiles/ProfileSyncTriggers.h"
#include "account/profiles/ProfileSynchronization.h"
#include "account/teacher/ProfileManagementSettings.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "shell/layers/AccountContracts.h"

// The profiles of this device, and what keeps them in step
namespace Veltrix::AccountServices::Installers {
struct ProfileManagerScriptableInstaller : StandaloneScriptableInstallerFor<Tamboro::Profiles::Synchronization::ISyncProfileManager> {
    std::shared_ptr<Profiles::Views::ProfileAvatarBundle> profileAvatarBundle;
    Profiles::Views::ProfileImportSettings profileImportSettings;
    Profiles::Controller::ProfileManagementControllerSettings profileManagementControllerSettings;
    void InstallBindings(Container& container) override;
protected:
    // Pure, so the base can't be installed by itself: a subtype must say which manager is bound.
    virtual void InstallProfileManager(Container& container) = 0;
    // Has a body in the base, so a subtype overrides it just to replace the session manager.
    virtual void InstallProfileSessionManager(Container& container);
};
// Nothing is sent: each profile counts as synchronized
struct ProfileOfflineManagerInstaller : ProfileManagerScriptableInstaller {
    int profileCapacity = 50;
protected:
    void InstallProfileManager(Container& container) override;
};
struct ProfileOnlineManagerInstaller : ProfileManagerScriptableInstaller {
    enum class BackendVersion { FrontEndProxy, Sas };
    // The capacity is a separate field from the offline installer's, also 50: change both to keep
    // them equal.
    struct Settings { BackendVersion backendVersion = BackendVersion::FrontEndProxy; int profileCapacity = 50; std::string cloudAddress; };
    struct DebugSettings { bool debug = false; };
    BackendScriptableInstallerSettings testSettings;       // of these only useStubs counts
    Settings settings;
    DebugSettings debugSettings;
    Profiles::Synchronization::Triggers::SynchronizeOnResumeTrigger::Settings syncOnResumeTriggerSettings;
    Profiles::Synchronization::Triggers::ProfileSyncStorageOnResume::Settings syncStorageOnResumeTriggerSettings;
    bool Debug() const { return debugSettings.debug; }
protected:
    void InstallProfileManager(Container& container) override;
    virtual void InstallProfileSynchronization(Container& container);
    virtual void InstallSynchronizationTriggers(Container& container);
private:
    // Private and not virtual, unlike the two steps above: a subtype can replace synchronization
    // or triggers, but not the transport.
    void InstallTransport(Container& container);
};
}
