/*
 * Builds rows for children and gives each row a container of services that belongs to its child.
 * The factory installer binds a RowFactory, whose Create fills such a container, copies the prefab
 * into it and hands the row to the refresher. Two further installers add a synchronizer and the
 * display of its state.
 */
#include "account/teacher/ProfileRowInstallers.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Profiles::Installers {
using Controller::ProfileViewRefresher;
using Tamboro::Profiles::IProfile;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;

void ProfileListItemViewInstaller::InstallBindings(Container& container)
{
    container.Bind<IProfile>(profile);
    // Keeps its own copy of the profile, because RowFactory calls this on a temporary installer
    // that is gone before Initialize runs.
    container.Make<ProfileViewRefresher>([profile = profile](Container& c) {
        return std::make_shared<ProfileViewRefresher>(Controller::ProfileViews(), c.Get<ISyncProfileManager>(), profile, c.Get<Views::ProfileAvatarBundle>());
    }, Made::AtOnce);
}
struct RowFactory : Views::ProfileListItemView::Factory {
    std::shared_ptr<Template> prefab;
    // Weak, because that container holds this factory: a strong pointer back would keep both alive
    // for good.
    std::weak_ptr<Container> around;
    Views::ProfileListItemView* Create(AnyProfile profile) override
    {
        CopyPlace place;
        place.services = std::make_shared<Container>(profile->Id(), std::vector{around.lock()});
        ProfileListItemViewInstaller(profile).InstallBindings(*place.services);
        // Must follow the bindings and precede the copy, so that the row finds its services ready.
        place.services->Initialize();
        auto* row = Copy(prefab, place)->Get<Views::ProfileListItemView>();
        // The refresher was made with an empty set of views, as the row didn't exist yet, so it
        // learns of the row here.
        place.services->Get<ProfileViewRefresher>()->Add(row);
        return row;
    }
};
void ProfileListItemViewFactoryInstaller::InstallBindings(Container& container)
{
    auto factory = std::make_shared<RowFactory>();
    factory->prefab = profileListItemPrefab;
    factory->around = std::static_pointer_cast<Container>(container.shared_from_this());
    container.Bind<Views::ProfileListItemView::Factory>(factory);
}
void ProfileListItemSynchonizationStatusInstaller::InstallBindings(Container& container)
{
    // Without a synchronizer there is no state to show, so the view is hidden and nothing is
    // bound.
    if (!synchronizer) return statusView->SetVisible(false);
    using Synchronization::View::SynchronizationStatusViewController;
    container.Bind<Tamboro::Synchronization::ISynchronizer<>>(synchronizer);
    container.Make([synchronizer = synchronizer, statusView = statusView](Container&) { return std::make_shared<SynchronizationStatusViewController>(synchronizer, statusView); }, Made::AtOnce);
}
void ProfileListItemViewWithSynchronizationInstaller::InstallBindings(Container& container)
{
    container.Bind<Tamboro::Synchronization::ISynchronizer<AnyProfile>>(profileSynchronizer);
    // The child is taken from the synchronizer, so row and status can't speak of different
    // profiles. This needs a synchronizer, though the status installer would accept null.
    ProfileListItemViewInstaller(profileSynchronizer->Entity()).InstallBindings(container);
    ProfileListItemSynchonizationStatusInstaller(statusView, profileSynchronizer).InstallBindings(container);
}
DESCRIBE(ProfileListItemViewFactoryInstaller, Component) { FIELDS(profileListItemPrefab) }
}
