/*
 * Keeps the views below an object filled with profile data. The installers collect the views and
 * make a refresher at once; it subscribes to its source, shows the present value and after that
 * calls Show for the events that concern it. The profile refreshers compare an updated profile
 * with their own or with the current one, while the user refresher builds its data from the login.
 */
#include "account/profiles/ProfileViewRefreshers.h"
#include "account/profiles/ProfileEditor.h"
#include "account/profiles/ProfileExtensions.h"
#include "engine/base/Log.h"

namespace Veltrix::AccountServices::Profiles::Controller {
void ViewRefresher::Show(const Views::ProfileViewData& data)
{
    for (auto& view : views) {
        // The cast gives null for a null view, so the test of view can come after it; only a
        // visible editor is passed over.
        auto* editor = dynamic_cast<Views::ProfileEditorView*>(view.get());
        if (view && !(editor && editor->Visible())) view->SetProfile(data);
    }
}
Views::ProfileViewData ViewRefresher::DataOf(const AnyProfile& profile) const { return ProfileExtensions::ToViewData(*profile, *bundle, false); }
void ViewRefresher::Show(const AnyProfile& profile) { if (profile) Show(DataOf(profile)); }

void ProfileViewRefresher::Initialize()
{
    changes += manager->onUpdated() += [this](const AnyProfile& updated) { OnUpdated(updated); };
    // The first fill goes through OnUpdated, so only a profile the manager holds is shown. The
    // copy keeps the loop whole if a view changes the list.
    for (auto& held : std::vector(manager->Profiles())) OnUpdated(held);
}
void ProfileViewRefresher::OnUpdated(const AnyProfile& updated) { if (updated->Equals(*profile)) Show(updated); }
void ProfileViewRefresher::Add(Ref<IProfileView> view)
{
    views.push_back(view);
    // A late view is filled straight away from the refresher's own profile, whether or not the
    // manager holds it.
    view->SetProfile(DataOf(profile));
}
void CurrentProfileViewRefresher::Initialize()
{
    // The current profile is asked for at each event, so the comparison follows a change of it
    // without a new subscription.
    changes += manager->onUpdated() += [this](const AnyProfile& updated) { if (auto current = manager->Current(); current && updated->Equals(*current)) Show(updated); };
    Show(manager->Current());
}
void CurrentProfileSelectedViewRefresher::Initialize()
{
    changes += manager->onSelected() += [this](const AnyProfile& selected) { Show(selected); };
    CurrentProfileViewRefresher::Initialize();
}
void ProfileUserViewRefresher::Initialize()
{
    changes += login->OnCurrentUserChanged += [this](const Nimbal::LoginAccess::User& user) { OnUserChanged(user); };
    OnUserChanged(login->CurrentUser());
}
void ProfileUserViewRefresher::OnUserChanged(const Nimbal::LoginAccess::User& user)
{
    Views::ProfileViewData data;
    // With nobody logged in the data stays empty and is still shown, which replaces the former
    // name.
    if (user) { data.id = user->Id(); data.name = user->UserName(); }
    Show(data);
}
}
namespace Veltrix::AccountServices::Profiles::Installers {
using namespace Controller;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
static ProfileViews ViewsBelow(const SceneObject& o)
{
    ProfileViews all;
    for (auto* view : o.AllBelow<IProfileView>(true)) all.emplace_back(view);
    return all;
}
void ProfileViewRefresherInstaller::InstallBindings(Container& container)
{
    auto views = ViewsBelow(object());
    auto manager = container.TryGet<ISyncProfileManager>();
    if (!manager) return;                                  // another layer
    auto bundle = container.Get<Views::ProfileAvatarBundle>();
    // The flag comes before a bound profile: if set, the views follow the selection even where the
    // container has one. Without the flag a bound profile is followed, and without that the
    // current one.
    if (refreshOnSelected) container.Make<CurrentProfileSelectedViewRefresher>([=](Container&) { return std::make_shared<CurrentProfileSelectedViewRefresher>(views, manager, bundle); }, Made::AtOnce);
    else if (auto profile = container.TryGet<Tamboro::Profiles::IProfile>()) container.Make<ProfileViewRefresher>([=](Container&) { return std::make_shared<ProfileViewRefresher>(views, manager, profile, bundle); }, Made::AtOnce);
    else container.Make<CurrentProfileViewRefresher>([=](Container&) { return std::make_shared<CurrentProfileViewRefresher>(views, manager, bundle); }, Made::AtOnce);
}
void ProfileViewerInstaller::InstallBindings(Container& container)
{
    auto profile = container.Get<Tamboro::Profiles::IProfile>();
    auto bundle = container.Get<Views::ProfileAvatarBundle>();
    auto data = ProfileExtensions::ToViewData(*profile, *bundle, false);
    Log::Info("====> (7) profile " + profile->ToString() + ", profileViewData.avatar " + (data.avatar ? data.avatar->name : "") + ", profile.avatar " + ProfileExtensions::GetAvatar(*profile));
    // A snapshot for those who ask the container: later updates reach the views through the
    // refresher and leave this object as it is.
    container.Bind(std::make_shared<Views::ProfileViewData>(data));
    auto views = ViewsBelow(object());
    auto manager = container.Get<ISyncProfileManager>();
    container.Make<ProfileViewRefresher>([=](Container&) { return std::make_shared<ProfileViewRefresher>(views, manager, profile, bundle); }, Made::AtOnce);
}
void ProfileUserRefresherInstaller::InstallBindings(Container& container)
{
    auto views = ViewsBelow(object());
    auto login = container.TryGet<Nimbal::LoginAccess::ILoginAccessController>();
    if (!login) return;
    container.Make<ProfileUserViewRefresher>([=](Container&) { return std::make_shared<ProfileUserViewRefresher>(views, login); }, Made::AtOnce);
}
DESCRIBE(ProfileViewRefresherInstaller, Component) { FIELDS(refreshOnSelected) }
DESCRIBE(ProfileViewerInstaller, Component) {}
DESCRIBE(ProfileUserRefresherInstaller, Component) {}
}
