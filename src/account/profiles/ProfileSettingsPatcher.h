/*
 * Starts a patch for each profile the manager lists at initialization and waits for none of them;
 * profiles that join later are not visited from here. Patch is public as well, so a single profile
 * can be handed to it directly.
 */
#pragma once
#include "account/profiles/ProfileExtensions.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/localization/Locales.h"

namespace Veltrix::AccountServices::Profiles {
// Gives profiles without an avatar or a language one when the app starts
class ProfileSettingsPatcher : public Shared, public IInitializable, public IDisposable {
public:
    ProfileSettingsPatcher(std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profiles, std::shared_ptr<Views::ProfileAvatarBundle> bundle, std::shared_ptr<Nimbal::Glocalization::LocaleManager> locales)
        : profiles(std::move(profiles)), bundle(std::move(bundle)), locales(std::move(locales)) {}
    // The loop runs over its own copy of the list, so a patch that changes the manager's list
    // cannot disturb it.
    void Initialize() override { for (auto all = profiles->Profiles(); auto& p : all) Detach(Patch(p)); }
    void Dispose() override { ending.Cancel(); }
    Task<> Patch(AnyProfile profile, CancellationToken token = {});
private:
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profiles;
    std::shared_ptr<Views::ProfileAvatarBundle> bundle;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> locales;
    CancellationSource ending;
};
struct ProfileAvatarPatcherInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
