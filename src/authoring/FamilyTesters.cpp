/*
 * Carries out testers' links and shows the login data on an overlay, and sets up a profile screen
 * that works with stubs. The overlay component registers the three link listeners with the deep
 * link manager when it starts. Two of them do nothing unless that component exists, while the one
 * for the device secret doesn't ask for it. The installer at the end is separate from all this and
 * puts its own manager into the view beside it.
 */
#include "authoring/FamilyTesters.h"
#include "engine/base/Unicode.h"
#include "engine/drawing/Screen.h"
#include "family/diagnostics/DiagnosticsManager.h"
#include "family/login/SharedLogin.h"
#include "family/profiles/GameProfileViews.h"
#include "family/profiles/SyncProfileManager.h"
#include "framework/app/AppInfoUtility.h"
#include "framework/app/AppQuitUtility.h"

namespace Tamboro::Family::DeepLink::Listeners::QA {
// Looks for the text anywhere in the link and ignores case, so "QA=" is also found in "...?qa=1".
// What follows the "=" is not read.
static bool LaunchParamPresent(const std::string& url, const std::string& text) { return Unicode::Lower(url).find(Unicode::Lower(text)) != std::string::npos; }

void QADeepLinkListener::OnDeepLinkActivated(const std::string& url)
{
    if (QAGUI::instance && LaunchParamPresent(url, std::string(DeepLinkParameters::EnableQAGUI) + "=")) QAGUI::SetActive(true);
}
Task<> SendDiagnosticsListener::OnLaunchWithDeepLink(std::string url)
{
    if (QAGUI::instance && LaunchParamPresent(url, DeepLinkParameters::SendDiagnostics)) co_await TamboroFamilyManager::Instance->DiagnosticsManager->SendReport("Sent with deeplink");
}
void DeleteDeviceSecretListener::OnDeepLinkActivated(const std::string& url)
{
    if (!LaunchParamPresent(url, std::string(DeepLinkParameters::DeleteDeviceSecret) + "=")) return;
    Log::Info("Delete Device Secret Deeplink Activated!");
    Detach(DeleteDeviceSecret());
}
// The order matters. The session is refreshed first and the secret cleared after it, so the
// cleared state is what gets saved. The shared user is then made from that same session, without
// the secret. Quitting comes last, when both have been written.
Task<> DeleteDeviceSecretListener::DeleteDeviceSecret()
{
    auto manager = TamboroFamilyManager::Instance;
    auto login = manager->LoginAccessController;
    Log::Info("Refreshing Login Session...");
    co_await login->RefreshSession();
    Log::Info("Login Session Refreshed!");
    auto& session = *manager->Session;
    session.Data->deviceSecret.clear();
    session.Save();
    auto user = Login::GetSharedLoginUserExtension::GetSharedLoginUserFromCurrentSession(session, NameOf(manager->Settings->BackendEnvironment()));
    // The cast is to a reference, so a controller without the shared keystore throws here: the
    // session is already saved by then, but the app doesn't quit.
    dynamic_cast<Login::ILoginAccessWithSharedKeystoreController&>(*login).AddUserToSharedKeystore(user, true);
    Veltrix::AccountServices::Utilities::Quit::AppQuitUtility::Quit();
}
}
namespace Tamboro::Family {
void QAGUI::Start()
{
    // A second overlay removes its object and leaves before the listeners are added, so one link
    // isn't handled twice.
    if (instance) return Destroy(&object());
    instance = this;
    auto& links = *TamboroFamilyManager::Instance->DeepLinkManager;
    links.AddListener(std::make_shared<DeepLink::Listeners::QA::SendDiagnosticsListener>());
    links.AddListener(std::make_shared<DeepLink::Listeners::QA::QADeepLinkListener>());
    links.AddListener(std::make_shared<DeepLink::Listeners::QA::DeleteDeviceSecretListener>());
}
void QAGUI::Frame()
{
    // Set before the early return, so that the box also disappears when the overlay is switched
    // off.
    box->object().SetActive(Active());
    if (!Active()) return;
    auto safe = Screen::SafeArea();
    float width = float(Screen::Width()), height = float(Screen::Height());
    // Anchors are fractions of the screen. Both get the same height, the upper edge of the safe
    // area: with a screen 2000 high and a safe area from 100 to 1900 that is 0.95. Only the width
    // is spanned.
    box->anchorMin = {safe.x / width, (safe.y + safe.height) / height};
    box->anchorMax = {(safe.x + safe.width) / width, box->anchorMin.y};
    auto& manager = *TamboroFamilyManager::Instance;
    auto& data = manager.Session->Data->userData;
    // The user data may be absent, and then the name stays empty.
    text->text = " uuid: " + manager.LoginAccessController->CurrentUserID() + "\n username: " + (data && data->user ? data->user->username : "") + "\n identifier: " + Device::PackageId() +
                 " version: " + Veltrix::Analytics::AppInfoUtility::GetFullVersion() + "\n backend: " + NameOf(manager.Settings->BackendEnvironment());
}
RESETS(QAGUI::instance)
DESCRIBE(QAGUI, Component) { FIELDS(box, text) }
}
namespace TamboroFamily::Profiles::Test {
using namespace Tamboro::Profiles;

void ProfileManagementTestInstaller::Created()
{
    std::vector<std::shared_ptr<Profile>> known;
    // Entries that are switched off are left out. The others go to the service stub below, not
    // straight into the local manager.
    for (auto& stub : profiles) if (stub.enabled) known.push_back(std::make_shared<Profile>(stub.id, stub.nickname));
    auto local = std::make_shared<ProfileManager>(6);
    if (testPersistence) {
        auto store = std::make_shared<Nimbal::Persistence::DataPersistence>("GameProfileManagementTest");
        // Emptied before the storer starts, so it finds no list from an earlier run. Without
        // testPersistence this flag has no effect.
        if (clearPersistence) store->DeleteAll();
        // Held in a member, so that the storer outlives this method.
        storer = std::make_shared<ProfileManagerStorer>("Profiles", local, local, store);
        storer->Initialize();
    }
    auto synchronizers = std::make_shared<Tamboro::Profiles::Synchronization::ProfileSynchronizerManager>(std::make_shared<Tamboro::Profiles::Synchronization::ProfileSynchronizerFactoryStub>());
    object().Get<View::GameProfileManagementViewController>()->Manager = std::make_shared<TamboroFamily::Profiles::SyncProfileManager>(local, std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>(known), synchronizers, nullptr, 6, std::make_shared<Nimbal::Persistence::MemoryDataStorage>());
}
DESCRIBE(ProfileManagementTestInstaller::ProfileStub) { FIELDS(enabled, id, nickname) }
DESCRIBE(ProfileManagementTestInstaller, Component) { FIELDS(profiles, testPersistence, clearPersistence) }
}
