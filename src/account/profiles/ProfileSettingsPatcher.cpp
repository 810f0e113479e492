/*
 * Gives a profile a picture and a language where it has none, then saves and sends it. A profile
 * that has both is left alone and causes no update.
 */
#include "account/profiles/ProfileSettingsPatcher.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Profiles {
Task<> ProfileSettingsPatcher::Patch(AnyProfile profile, CancellationToken token)
{
    std::vector<CancellationToken> ends{token, ending.Token()};
    auto either = CancellationSource::Linked(ends).Token();
    // Both are asked before anything is set, since the answers also decide whether to save. A
    // picture named "none" isn't empty and so stays.
    bool hasNone = ProfileExtensions::GetAvatar(*profile).empty(), speaksNone = ProfileExtensions::GetCultureName(*profile).empty();
    if (hasNone) ProfileExtensions::SetAvatar(*profile, bundle->GetRandomAvatar()->name);
    if (speaksNone) ProfileExtensions::SetCulture(*profile, locales->DefaultLocaleUI()->CultureInfo());
    if (!hasNone && !speaksNone) co_return;
    Log::Info("===> Setting default values for profile " + profile->ToString());
    // Stops when either the caller's token or the patcher's own is cancelled; the values set above
    // stay in the profile even then.
    co_await Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizedUpdate(profiles, profile, either);
}
void ProfileAvatarPatcherInstaller::InstallBindings(Container& container)
{
    using Tamboro::Profiles::Synchronization::ISyncProfileManager;
    container.Make([](Container& c) { return std::make_shared<ProfileSettingsPatcher>(c.Get<ISyncProfileManager>(), c.Get<Views::ProfileAvatarBundle>(), c.Get<Nimbal::Glocalization::LocaleManager>()); }, Made::AtOnce);
}
DESCRIBE(ProfileAvatarPatcherInstaller, IInstaller) {}
}
