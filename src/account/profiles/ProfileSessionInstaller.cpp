/*
 * Finds out who plays in a scene and binds that profile and its session in the container. A
 * profile already bound wins, then the one of the running session, then the manager's current one,
 * and at last one made up on the spot. Bindings that exist for the profile, the avatar bundle and
 * the reset command are kept.
 */
#include "account/profiles/ProfileSessionInstaller.h"
#include "account/profiles/ProfileExtensions.h"

namespace Veltrix::AccountServices::Profiles::Installers {
using namespace Tamboro::Profiles::Session;

// Made without any manager, so it isn't registered here. The bundle must hold a picture, as the
// result is used untested.
static AnyProfile Somebody(const Views::ProfileAvatarBundle& avatars)
{
    auto child = std::make_shared<Tamboro::Profiles::Profile>("auto", "Auto");
    ProfileExtensions::AddLocalGroup(*child);
    ProfileExtensions::SetAvatar(*child, avatars.GetRandomAvatar()->name);
    return child;
}
void ProfileSessionInstaller::InstallBindings(Container& c)
{
    Log::Info("Installing profile context");
    auto sessions = c.Get<IProfileSessionManager>();
    auto session = IProfileSessionManagerExtensions::GetCurrent(*sessions);
    auto profile = c.TryGet<IProfile>();
    if (!profile && session) profile = session->Profile();
    if (!profile) profile = c.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>()->Current();
    if (!profile) profile = Somebody(*c.Get<Views::ProfileAvatarBundle>());
    if (!session) {
        session = IProfileSessionManagerExtensions::GetOrCreate(*sessions, profile);
        if (!session->PlaySession()) session->Setup();     // it may only be paused
    }
    if (!c.IsBound<IProfile>()) c.Bind<IProfile>(profile);
    c.Bind<IProfileSession>(session);
}
void ProfileSessionMonoInstaller::InstallBindings(Container& c)
{
    // Bound before the installer runs, which asks the container for the bundle when it has to make
    // up a child.
    if (profileAvatarBundle && !c.IsBound<Views::ProfileAvatarBundle>()) c.Bind(profileAvatarBundle);
    ProfileSessionInstaller().InstallBindings(c);
    if (resetProgressionCommand && !c.IsBound<Commands::IResetProgressionCommand>()) c.Bind<Commands::ResetProgressionCommand, Commands::IResetProgressionCommand>(resetProgressionCommand);
}
DESCRIBE(ProfileSessionMonoInstaller, Component) { FIELDS(profileAvatarBundle, resetProgressionCommand) }
}
