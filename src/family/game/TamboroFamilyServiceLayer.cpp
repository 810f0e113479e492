#include "family/game/TamboroFamilyServiceLayer.h"
#include "family/core/TamboroFamilyInstaller.h"
#include "family/dialogs/RateAppDialog.h"
#include "family/screens/SceneTransitioner.h"
#include "shell/progress/PlayerPrefToFileMigrator.h"

namespace Veltrix::Duvorov {
using ::Tamboro::Family::TamboroFamilyManager;

TamboroFamilyServiceLayer::TamboroFamilyServiceLayer(Ref<TamboroFamilyManager> tamboro, std::shared_ptr<App::AppPrefManager> preferences, std::shared_ptr<Player> player)
    : Tamboro(std::move(tamboro)), preferences(std::move(preferences)), player(std::move(player))
{
    Storage::PlayerPrefToFileMigrator().TryMigrate();
}
std::shared_ptr<::Tamboro::Profiles::IProfile> TamboroFamilyServiceLayer::SelectedProfile()
{
    auto session = ::Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*Tamboro->ProfileSessionManager);
    return session ? session->Profile() : nullptr;
}
void TamboroFamilyServiceLayer::GoToParentArea() { if (!FindFirst<::Tamboro::Family::SceneTransitioner>()) Detach(Tamboro->GoToProfileMenu()); }
Task<> TamboroFamilyServiceLayer::RequestRateApp()
{
    auto answer = co_await ::Tamboro::Family::RateApp::RateAppeDialogExtension::RequestRateApp(Tamboro->UserDialogManager());
    Log::Info("rating: " + EnumName(KindOf<decltype(answer)>(), int(answer)));
}
Task<std::string> TamboroFamilyServiceLayer::InitializeLanguage()
{
    return player->InitializeLanguage(Localization::TextManager::GetCultureInfoFromLanguagePair(preferences->CurrentLanguage, preferences->CurrentSubLanguage));
}

// No scene holds the family's root: it comes with the app's services, and stays
static const ServiceLayers::Entry entry(ServiceLayer::Tamboro, [](Container& c) {
    if (!TamboroFamilyManager::Instance) Copy(Content::Load<Template>("Prefab/Family/Root"));
    auto* manager = TamboroFamilyManager::Instance.get();
    c.Bind(manager);
    c.Bind<Analytics::IAnalytics>(manager->Analytics);
    ::Tamboro::Family::Testing::TamboroFamilyBridge().InstallBindings(c);
    c.Make<IAppContextServiceLayer>([manager](Container& c) {
        return std::make_shared<TamboroFamilyServiceLayer>(manager, c.Get<App::AppPrefManager>(), c.Get<TamboroFamilyServiceLayer::Player>());
    });
});
}
