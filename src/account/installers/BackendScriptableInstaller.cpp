/*
 * Binds the account server's services, the sign-in and the login controllers into a container.
 * InstallBindings first settles its own settings, then binds either stubs or real services under
 * shared interfaces, and last the controllers, which ask for those interfaces and so need not know
 * which set is there. The bindings are largely makers that run later, so they can name types that
 * other installers bind, such as the profile and play session managers. The login mode must
 * already be in the container when InstallBindings starts.
 */
#include "account/installers/BackendScriptableInstaller.h"
#include "account/login/LoginAccessControllerMultiplexer.h"
#include "account/login/LoginAccessControllers.h"
#include "account/profiles/CloudTransport.h"
#include "backend/userbackend/ActivityReport.h"
#include "engine/base/Unicode.h"
#include "engine/device/Device.h"
#include "framework/app/BuildEnv.h"

namespace Veltrix::AccountServices::Installers {
using namespace Nimbal::Backend::UserBackend;
using namespace Nimbal::Backend::OAuth;
using Backend::BackendSettings;
using Login::IUserTypeManager;
using Nimbal::LoginAccess::LoginAccessController;
using Nimbal::Persistence::FileBaseDataStorage;
using Profiles::Synchronization::CloudStorage::ExternalAuthorizationProviderStub;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using ::UserBackend::Student::IStudentService;
using UserSession::IUserPlaySessionManager;

// The whole name is compared, whatever its case: "Offline" and "OFFLINE" match, "Offline2" does
// not. Renaming the mode's asset therefore changes how the build logs in.
bool BackendScriptableInstaller::IsOffline(const LoginAccessMode& mode) { return Unicode::Lower(mode.name) == "offline"; }
void BackendScriptableInstaller::InstallBindings(Container& c)
{
    bool isOffline = IsOffline(*c.Get<LoginAccessMode>());
    // Has to come before the connection checker is bound below, because that maker takes its own
    // copy of these settings when it is registered. Cleared later, the old address would stay in
    // the copy.
    if (isOffline) connectionCheckerSettings.endpoint = "";            // such a login asks nobody
    // Stubs asked for in the settings stay on in every mode, and the offline mode adds them where
    // they were off.
    installerSettings.useStubs = installerSettings.useStubs || isOffline;
    // Overwrites the installer's own isDev if such settings are bound, else keeps it.
    // OverrideOAuth tests the flag, so this must come first.
    if (auto build = c.TryGet<Settings>()) installerSettings.isDev = build->isDev;         // says nothing of stand-ins
    OverrideOAuth(c);
    // Bound only after OverrideOAuth, which may put a clone in the place of settings. Bound
    // earlier, askers could hold the OAuth settings of the object that was replaced.
    c.Bind(settings->oauthSettings);
    // Backend settings that were bound before are kept here. If OverrideOAuth made a clone, it has
    // already put that in their place.
    if (!c.IsBound<BackendSettings>()) c.Bind(settings);
    c.Make<Backend::IConnectionChecker>([settings = connectionCheckerSettings](Container&) { return std::make_shared<Backend::ConnectionChecker>(settings); });
    c.Make<Backend::OAuthUserTypeParameterBinder, Login::IUserTypeObserver>([](Container& c) { return std::make_shared<Backend::OAuthUserTypeParameterBinder>(c.Get<OAuthSettings>()); });
    c.Make<Backend::OAuthLocaleParameterBinder, Nimbal::Glocalization::ILocaleHandler>([](Container& c) { return std::make_shared<Backend::OAuthLocaleParameterBinder>(c.Get<OAuthSettings>()); });
    // Asks for all observers of the user type, among them the OAuth parameter binder registered
    // above. The mode's firstUserType goes in as well, which is Teacher unless the asset says
    // otherwise.
    c.Make<Login::UserTypeManager, IUserTypeManager>([](Container& c) { return std::make_shared<Login::UserTypeManager>(c.Get<FileBaseDataStorage>(), c.All<Login::IUserTypeObserver>(), c.Get<LoginAccessMode>()->firstUserType); }, Made::AtOnce);
    // Exactly one of the two runs. Both bind IOAuthManager, IAuthenticator and the user and group
    // services, and BindLogins relies on the first and on both user services.
    installerSettings.useStubs ? BindStubs(c) : BindServices(c);
    // Brings the authenticator together with everything bound as IAuthenticable. A new service
    // that leaves IAuthenticable out of its binding is not in that list.
    c.Make([](Container& c) { return std::make_shared<Backend::AuthenticatorBinder>(c.Get<IAuthenticator>(), c.All<IAuthenticable>()); }, Made::AtOnce);
    BindLogins(c);
    Log::Info("===> BackendScriptableInstaller redirectUri: " + settings->oauthSettings->redirectUri);
}

// ---- where the login page leads back --------------------------------------------------------------------------------
void BackendScriptableInstaller::OverrideOAuth(Container& c)
{
    bool isDesktop = Device::IsDesktopPlayer();
    // A phone build that is neither a development build nor on the development backend leaves
    // here, with settings still the object it was configured with.
    if (!isDesktop && !installerSettings.isDev && !installerSettings.useDevBackend) return;
    // The lines below write into the OAuth settings, so they work on a clone. The container is
    // pointed at the same clone, or its askers would go on reading the unchanged object.
    settings = settings->Clone();
    if (c.IsBound<BackendSettings>()) c.Rebind(settings);
    auto& oauth = *settings->oauthSettings;
    // Desktop comes first: a development build on a desktop gets the desktop address and keeps its
    // client id, as the second branch is then not looked at.
    if (isDesktop) {
        oauth.redirectUri = oAuthOverrideSettings.desktopRedirectUri;
        Log::Info("===> BackendScriptableInstaller redirect uri isDesktopPlayerOrEditor override " + oauth.redirectUri);
    } else if (installerSettings.isDev) {
        try {
            oauth.redirectUri = Nimbal::Build::BuildEnv::Instance().GetPref("BUILD_CUSTOM_URI_SCHEME") + "://oauth/callback";
            oauth.clientId = oAuthOverrideSettings.devMobileClientId;
            Log::Info("===> BackendScriptableInstaller redirect uri installerSettings.isDev override " + oauth.redirectUri);
        } catch (const std::exception& e) { Log::Failure(std::make_exception_ptr(Nimbal::Persistence::InvalidOperation(std::string("Cannot override uri scheme: ") + e.what()))); }
    }
    // An empty production host would be found at every position, and the loop below would insert
    // without end.
    if (!installerSettings.useDevBackend || hosts.production.empty()) return;
    for (auto* address : {&oauth.authorizationEndpoint, &oauth.tokenEndpoint, &oauth.sessionDestructionEndpoint})
        for (size_t at = 0; (at = address->find(hosts.production, at)) != address->npos; at += hosts.development.size()) address->replace(at, hosts.production.size(), hosts.development);
}
void BackendScriptableInstaller::OverrideBrowsers()
{
    // Runs after the OAuth settings were bound, but writes into that same object, so those who
    // fetch it from the container find the chosen browsers.
    auto& oauth = *settings->oauthSettings;
    if (iosBrowserSettings != IOSBrowserOverrideSettings::Default) oauth.iOSBrowserSettings = IOSBrowserSettings(iosBrowserSettings);
    if (androidBrowserSettings != AndroidBrowserOverrideSettings::Default) oauth.androidBrowserSettings = AndroidBrowserSettings(androidBrowserSettings);
}

// ---- who answers ----------------------------------------------------------------------------------------------------------
template<class T, class... As> static void BindStub(Container& c)
{
    // Besides its own type and the ones in As, each stub is bound as IAuthenticable and
    // INetworkServiceStub. Through these two the authenticator binder and the network binder find
    // it, without a list of stubs to keep up.
    c.Make<T, IAuthenticable, Testing::INetworkServiceStub, As...>([](Container& c) { return std::make_shared<T>(c.Get<Testing::IBackendStub>(), c.Get<Testing::IAuthenticatorStub>(), c.Get<Testing::INetworkStub>()); });
}
void BackendScriptableInstaller::BindStubs(Container& c)
{
    auto authenticator = std::make_shared<Backend::LoggedInAuthenticatorStub>();
    // The same manager stub is bound as IOAuthManager below, so the authenticator and the login
    // controllers work with one object and not with two separate logins.
    authenticator->oAuthManager = oAuthManagerStub;
    c.Bind<Testing::AuthenticatorStub, Testing::IAuthenticatorStub, IAuthenticator>(authenticator);
    if (backendStub) c.Bind<Testing::IBackendStub>(backendStub);
    else c.Bind<Testing::IBackendStub>(std::make_shared<Testing::BackendStub>());
    c.Bind<Testing::NetworkStub, Testing::INetworkStub>(networkStub);
    c.Bind<Backend::OAuthManagerStub, IOAuthManager>(oAuthManagerStub);
    BindStub<Testing::ActivityReportServiceStub>(c);
    BindStub<::UserBackend::Users::UserStudentServiceStub, IStudentService, IUserService<UserStudentInfo>>(c);
    BindStub<Testing::UserTeacherServiceStub, IUserService<UserTeacherInfo>>(c);
    BindStub<GroupServiceStub, IGroupService>(c);
    // Made at once because nothing here asks for it: its work is to join the network stub to the
    // service stubs.
    c.Make([](Container& c) { return std::make_shared<Backend::NetworkStubBinder>(c.Get<Testing::INetworkStub>(), c.All<Testing::INetworkServiceStub>()); }, Made::AtOnce);
    // Each asker gets a provider of its own, as in BindServices. The cloud storage of each profile
    // asks for one.
    c.Make<IExternalAuthorizationProviderService>([](Container&) { return std::make_shared<ExternalAuthorizationProviderStub>(); }, Made::ForEachAsker);
}
// Unlike BindStub, this binds only under the types in As. A class that is to be found by its own
// name must be listed twice, as ActivityReportService is. The host is read when the maker runs, so
// rebound backend settings are respected.
template<class T, class... As> static void BindService(Container& c, Made when = Made::AtFirstUse)
{
    // Lists of classes can be read by this serializer only
    c.Make<As...>([](Container& c) { return std::make_shared<T>(c.Get<BackendSettings>()->host, std::make_shared<Nimbal::Persistence::JsonSerializor>()); }, when);
}
void BackendScriptableInstaller::BindServices(Container& c)
{
    OverrideBrowsers();
    BindService<ActivityReportService, ActivityReportService, IAuthenticable>(c);
    BindService<Stubs::UserStudentService, IStudentService, IUserService<UserStudentInfo>, IAuthenticable>(c);
    BindService<UserTeacherService, IUserService<UserTeacherInfo>, IAuthenticable>(c);
    BindService<GroupService, IGroupService, IAuthenticable>(c);
    BindService<ExternalAuthorizationProviderService, IExternalAuthorizationProviderService>(c, Made::ForEachAsker);
    c.Make<IAuthenticator>([](Container& c) { return std::make_shared<OAuthenticator>(c.Get<IOAuthManager>()); });
    c.Make<OAuthManager, IOAuthManager>([](Container& c) {
        CopyPlace place;
        // Works only if the container is itself held by a shared pointer, since it hands out a
        // share of itself here.
        place.services = std::static_pointer_cast<Container>(c.shared_from_this());
        auto* receiver = Copy(Content::Load<Template>("OAuthManager"), place);
        receiver->SetName("DeepLinkReceiver");
        KeepAcrossScenes(*receiver);
        auto* manager = receiver->Get<OAuthManager>();
        // Done before the manager is returned, so no asker of this binding gets one that still has
        // the template's settings.
        manager->OverrideSettings(c.Get<OAuthSettings>());
        return Container::Hold(manager);
    });
    // The listener sits on the same object as the manager. Asking for it therefore makes the
    // manager first, and no second receiver is copied.
    c.Make([](Container& c) { return Container::Hold(c.Get<OAuthManager>()->object().Get<DeepLinkListener>()); });
}

// ---- who logs in -----------------------------------------------------------------------------------------------------------
void BackendScriptableInstaller::BindLogins(Container& c)
{
    using namespace Login;
    // Bound under its own class only; ILoginAccessController belongs to the multiplexer below. The
    // login settings are copied when this is registered, so later changes to the field do not
    // reach it. The adapter gets both user services, and so one controller can serve students and
    // teachers.
    c.Make([settings = loginAccessSettings](Container& c) {
        auto users = std::make_shared<UserServiceAdapter>(c.Get<IUserTypeManager>(), c.Get<IUserService<UserStudentInfo>>(), c.Get<IUserService<UserTeacherInfo>>());
        return std::make_shared<LoginAccessController>(c.Get<IOAuthManager>(), users, c.Get<FileBaseDataStorage>(), settings);
    });
    c.Make([](Container& c) {
        return std::make_shared<StudentLoginAccessController>(c.Get<ISyncProfileManager>(), c.Get<IUserPlaySessionManager>(), c.Get<LoginAccessController>(), c.Get<TeacherMode>(), c.Get<Nimbal::Glocalization::LocaleManager>(), c.Get<Storage::DataStorageManager>());
    });
    c.Make([](Container& c) {
        return std::make_shared<TeacherLoginAccessController>(c.Get<LoginAccessController>(), c.Get<ISyncProfileManager>(), c.Get<TeacherMode>(), c.Get<IUserPlaySessionManager>(), c.Get<Storage::DataStorageManager>(),
            c.Get<Nimbal::Glocalization::LocaleManager>());
    });
    // Who asks for ILoginAccessController gets this one, which has the student, teacher and plain
    // controllers beneath it. It is made at once and draws those in, so the profile, play session,
    // storage and locale services they need must be bound by then.
    c.Make<LoginAccessControllerMultiplexer, Nimbal::LoginAccess::ILoginAccessController, Utilities::ILoginAccessForceLogoutController>([](Container& c) {
        return std::make_shared<LoginAccessControllerMultiplexer>(c.Get<FileBaseDataStorage>(), c.Get<LoginAccessMode>(), c.Get<IUserTypeManager>(), c.Get<Backend::IConnectionChecker>(), c.Get<StudentLoginAccessController>(),
            c.Get<TeacherLoginAccessController>(), c.Get<LoginAccessController>(), c.Get<ISyncProfileManager>(), c.Get<IUserPlaySessionManager>(), c.Get<TeacherMode>(), c.Get<Nimbal::Glocalization::LocaleManager>());
    }, Made::AtOnce);
}
using Record_ = BackendScriptableInstallerSettings;
using OAuthOverride_ = BackendScriptableInstaller::OAuthOverrideSettings;
using Hosts_ = BackendScriptableInstaller::Hosts;
DESCRIBE(Record_) { FIELDS(useStubs, useDevBackend, isDev) }
DESCRIBE(OAuthOverride_) { FIELDS(desktopRedirectUri, devMobileClientId) }
DESCRIBE(Hosts_) { FIELDS(production, development) }
// Names all data fields of the installer. One added to the struct needs an entry here too, or the
// description lacks it.
DESCRIBE(BackendScriptableInstaller, ::Settings, IInstaller)
{
    FIELDS(installerSettings, connectionCheckerSettings, loginAccessSettings, settings, iosBrowserSettings, androidBrowserSettings, oAuthOverrideSettings, hosts, backendStub, networkStub, oAuthManagerStub)
}
}
