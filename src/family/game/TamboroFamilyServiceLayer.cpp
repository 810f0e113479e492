/*
 * Joins the family edition to the game's services. When the entry runs, it creates the family root
 * if there is none, binds its manager and analytics, and registers how the service layer is made.
 * The layer passes the game's requests on to that manager and keeps the locale of the family's
 * texts in step with the language preference.
 */
#include "family/game/TamboroFamilyServiceLayer.h"
#include "family/core/TamboroFamilyInstaller.h"
#include "family/dialogs/RateAppDialog.h"
#include "family/localization/StringTables.h"
#include "family/localization/TamboroFamilySystemLocaleSelector.h"
#include "family/screens/SceneTransitioner.h"
#include "shell/progress/PlayerPrefToFileMigrator.h"

namespace Veltrix::Duvorov {
using ::Tamboro::Family::TamboroFamilyManager;

TamboroFamilyServiceLayer::TamboroFamilyServiceLayer(Ref<TamboroFamilyManager> tamboro, std::shared_ptr<App::AppPrefManager> preferences, std::shared_ptr<Player> player)
    : Tamboro(std::move(tamboro)), preferences(std::move(preferences)), player(std::move(player))
{
    Storage::PlayerPrefToFileMigrator().TryMigrate();
    // Needs this->, because the move above has emptied the parameter of the same name. The
    // callback covers later changes; InitializeLanguage sets the first locale.
    languageChanges = this->preferences->onLanguageChanged += [this] { FollowLanguage(); };
}
// Parents read the language that was chosen with a flag, where there are texts in it, else that of the device
void TamboroFamilyServiceLayer::FollowLanguage()
{
    using Localization::TextManager;
    using Selector = ::Tamboro::Family::TamboroFamilySystemLocaleSelector;
    namespace Tables = ::Tamboro::Family::Localization::StringTables;
    auto all = Tables::AvailableLocales();
    auto culture = TextManager::GetCultureInfoFromLanguagePair(preferences->CurrentLanguage, preferences->CurrentSubLanguage).Name();
    // Only the language is compared, not the sub-language. A preference equal to what the device's
    // culture maps to doesn't count as a choice, and the startup locale is used.
    bool isChosen = preferences->CurrentLanguage != TextManager::GetLanguageFromCultureInfo(Culture::OfDevice()).language;     // the game speaks fewer languages
    auto locale = isChosen ? Selector::Closest(all, culture) : std::nullopt;
    // Falls back in steps: the closest match to a chosen language, then the startup locale, then
    // "en".
    Tables::SelectLocale(locale ? *locale : Selector::GetStartupLocale(all).value_or("en"));
}
std::shared_ptr<::Tamboro::Profiles::IProfile> TamboroFamilyServiceLayer::SelectedProfile()
{
    auto session = ::Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*Tamboro->ProfileSessionManager);
    return session ? session->Profile() : nullptr;
}
// While a transitioner exists a scene change is under way, so a further request is dropped.
void TamboroFamilyServiceLayer::GoToParentArea() { if (!FindFirst<::Tamboro::Family::SceneTransitioner>()) Detach(Tamboro->GoToProfileMenu()); }
Task<> TamboroFamilyServiceLayer::RequestRateApp()
{
    auto answer = co_await ::Tamboro::Family::RateApp::RateAppeDialogExtension::RequestRateApp(Tamboro->UserDialogManager());
    Log::Info("rating: " + EnumName(KindOf<decltype(answer)>(), int(answer)));
}
Task<std::string> TamboroFamilyServiceLayer::InitializeLanguage()
{
    FollowLanguage();
    // The player gets the preferred culture itself, not the locale that was picked for the
    // family's texts.
    return player->InitializeLanguage(Localization::TextManager::GetCultureInfoFromLanguagePair(preferences->CurrentLanguage, preferences->CurrentSubLanguage));
}

// No scene holds the family's root: it comes with the app's services, and stays
static const ServiceLayers::Entry entry(ServiceLayer::Tamboro, [](Container& c) {
    // The copied root must have set Instance by the time Copy returns, as the next lines use it
    // without a check.
    if (!TamboroFamilyManager::Instance) Copy(Content::Load<Template>("Prefab/Family/Root"));
    auto* manager = TamboroFamilyManager::Instance.get();
    if (!manager->LocalizationProvider) throw Failure("The family edition can't begin without its settings");
    c.Bind(manager);
    c.Bind<Analytics::IAnalytics>(manager->Analytics);
    ::Tamboro::Family::Testing::TamboroFamilyBridge().InstallBindings(c);
    c.Make<IAppContextServiceLayer>([manager](Container& c) {
        return std::make_shared<TamboroFamilyServiceLayer>(manager, c.Get<App::AppPrefManager>(), c.Get<TamboroFamilyServiceLayer::Player>());
    });
});
}
