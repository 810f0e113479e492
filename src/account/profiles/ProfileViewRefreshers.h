/*
 * Pushes data into a set of views whenever its source changes, and installs the refreshers that do
 * so. The base holds the views and the subscriptions; a derived class subscribes in Initialize,
 * without which no event arrives, and hands what it receives to Show. The installers do their work
 * in Created, with the container they get from Services.
 */
#pragma once
#include "account/profiles/ProfileViewData.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"

// Tell views of profiles whenever those change. Each fills the views below one object.
namespace Veltrix::AccountServices::Profiles::Controller {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::IProfileManager;
using Views::IProfileView;
using ProfileViews = std::vector<Ref<IProfileView>>;
using Bundle = std::shared_ptr<Views::ProfileAvatarBundle>;

class ViewRefresher : public IInitializable, public IDisposable {
public:
    // The handlers hold a bare pointer to the refresher and must not be called after its end; the
    // views keep what was last shown.
    void Dispose() override { changes.End(); }
protected:
    ViewRefresher(ProfileViews views, Bundle bundle) : views(std::move(views)), bundle(std::move(bundle)) {}
    void Show(const AnyProfile& profile);
    void Show(const Views::ProfileViewData& data);         // an editor that is open keeps what is being typed and chosen
    // Needs a bundle, as it is dereferenced; a refresher made without one shows ready data
    // instead.
    Views::ProfileViewData DataOf(const AnyProfile& profile) const;
    ProfileViews views;
    Bundle bundle;
    Subscriptions changes;
};
class ProfileViewRefresher : public ViewRefresher {        // of one profile
public:
    ProfileViewRefresher(ProfileViews views, std::shared_ptr<IProfileManager> manager, AnyProfile profile, Bundle bundle) : ViewRefresher(std::move(views), std::move(bundle)), manager(std::move(manager)), profile(std::move(profile)) {}
    void Initialize() override;
    void Add(Ref<IProfileView> view);
    // Takes out each entry equal to the view, so one that was added twice goes entirely.
    void Remove(const Ref<IProfileView>& view) { std::erase(views, view); }
private:
    void OnUpdated(const AnyProfile& updated);
    std::shared_ptr<IProfileManager> manager;
    AnyProfile profile;
};
class CurrentProfileViewRefresher : public ViewRefresher { // of the current one, when it changes
public:
    CurrentProfileViewRefresher(ProfileViews views, std::shared_ptr<IProfileManager> manager, Bundle bundle) : ViewRefresher(std::move(views), std::move(bundle)), manager(std::move(manager)) {}
    void Initialize() override;
protected:
    std::shared_ptr<IProfileManager> manager;
};
class CurrentProfileSelectedViewRefresher : public CurrentProfileViewRefresher {       // and when another one is chosen
public:
    using CurrentProfileViewRefresher::CurrentProfileViewRefresher;
    // Subscribes to the selection first and then runs the base's Initialize, so it reacts to both
    // events.
    void Initialize() override;
};
class ProfileUserViewRefresher : public ViewRefresher {    // of who is logged in
public:
    // Passes no bundle, so DataOf must not be called on this one.
    ProfileUserViewRefresher(ProfileViews views, std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> login) : ViewRefresher(std::move(views), nullptr), login(std::move(login)) {}
    void Initialize() override;
private:
    void OnUserChanged(const Nimbal::LoginAccess::User& user);
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> login;
};
}
namespace Veltrix::AccountServices::Profiles::Installers {
// On the object whose views are to be filled
class ProfileViewRefresherInstaller : public Component, public IInstaller {
    DESCRIBED(ProfileViewRefresherInstaller)
public:
    bool refreshOnSelected = false;
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
// For things that show one bound profile
class ProfileViewerInstaller : public Component, public IInstaller {
    DESCRIBED(ProfileViewerInstaller)
public:
    void Created() override { InstallBindings(Services()); }
    // Needs a profile, a bundle and a manager in the container, where the other two installers
    // return quietly without their manager or login.
    void InstallBindings(Container& container) override;
};
class ProfileUserRefresherInstaller : public Component, public IInstaller {
    DESCRIBED(ProfileUserRefresherInstaller)
public:
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
}
