/*
 * Carries what a row of the profile list needs from the code that makes the row to the container
 * its bindings go into. The plain structs are filled through their constructors with a profile, a
 * synchronizer or a status view, and hold these until InstallBindings is called with a container.
 * The component among them needs no such caller: on creation it installs into the container that
 * Services() gives it.
 */
#pragma once
#include "account/profiles/ProfileViewRefreshers.h"
#include "account/profiles/SynchronizationStatusView.h"
#include "account/teacher/ProfileList.h"

// Rows that follow their profile by themselves
namespace Veltrix::AccountServices::Profiles::Installers {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Synchronization::AnyProfileSynchronizer;
using ProfileWithSynchronizationFactory = Tamboro::Synchronization::IFactory<AnyProfileSynchronizer, Views::ProfileListItemView*>;

struct ProfileListItemViewInstaller : IInstaller {
    AnyProfile profile;
    // Inside the initializer `profile` means the parameter, which hides the member, so the
    // argument is moved on into the member.
    explicit ProfileListItemViewInstaller(AnyProfile profile) : profile(std::move(profile)) {}
    void InstallBindings(Container& container) override;
};
// Binds a `ProfileListItemView::Factory`; each row gets a container of its own
class ProfileListItemViewFactoryInstaller : public Component, public IInstaller {
    DESCRIBED(ProfileListItemViewFactoryInstaller)
public:
    std::shared_ptr<Template> profileListItemPrefab;
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
// Without a synchronizer there is nothing to show
struct ProfileListItemSynchonizationStatusInstaller : IInstaller {
    Ref<Synchronization::View::ISynchronizationStatusView> statusView;
    AnyProfileSynchronizer synchronizer;
    ProfileListItemSynchonizationStatusInstaller(Ref<Synchronization::View::ISynchronizationStatusView> statusView, AnyProfileSynchronizer synchronizer) : statusView(statusView), synchronizer(std::move(synchronizer)) {}
    void InstallBindings(Container& container) override;
};
// Takes no profile beside the synchronizer, unlike ProfileListItemViewInstaller, so a row made
// this way needs its synchronizer first.
struct ProfileListItemViewWithSynchronizationInstaller : IInstaller {
    AnyProfileSynchronizer profileSynchronizer;
    Ref<Synchronization::View::ISynchronizationStatusView> statusView;
    ProfileListItemViewWithSynchronizationInstaller(AnyProfileSynchronizer synchronizer, Ref<Synchronization::View::ISynchronizationStatusView> statusView) : profileSynchronizer(std::move(synchronizer)), statusView(statusView) {}
    void InstallBindings(Container& container) override;
};
}
