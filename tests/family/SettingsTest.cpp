/*
 * Checks small parts of the family layer one at a time: addresses for each environment, device
 * type, saved session, age gate, texts, the game's preparation and the splitting of long logs.
 * Several tests walk a table of cases. Screen size, device language and selected locale live
 * outside the objects under test, so what one case sets stays until the next one changes it.
 */
#include "engine/base/DateTime.h"
#include "engine/drawing/Screen.h"
#include "family/core/utilities/LogSplitUtility.h"
#include "family/core/TamboroFamilyProductSettings.h"
#include "family/dialogs/ParentsGateDialog.h"
#include "family/localization/StringTables.h"
#include "family/localization/TamboroFamilySystemLocaleSelector.h"
#include "family/screens/UICompatibilityManager.h"
#include "support/EngineTest.h"

using namespace Tamboro::Family;
using Nimbal::Persistence::DataPersistence;
struct FamilySettingsTest : EngineTest {
    void TearDown() override
    {
        // One test leaves the device at uk-UA, so the language is set back before the engine goes
        // down.
        SetLanguageOfDevice("");
        EngineTest::TearDown();
    }
};

TEST_F(FamilySettingsTest, AnotherBackEndHasDomainsOfItsOwn)
{
    Backend::BackendSettings b;
    b.productionDomain = "tamboro.example";
    b.loginEndPoint = "https://www.tamboro.example/login?next=https://tamboro.example/";
    b.usernameAvailableEndPoint = "https://tamboro.example/free";
    b.tamboroEventEndPoint = "https://events.example/";
    b.oauthSettings->tokenEndpoint = "https://login.tamboro.example/token";
    b.SetBackendEnvironment(BackendEnvironment::production);
    EXPECT_EQ(b.oauthSettings->tokenEndpoint, "https://login.tamboro.example/token");
    // The switch to stage changes the domain twice in the login address, in the host and inside
    // the next parameter. The later switch to qa leaves the stage addresses standing.
    b.SetBackendEnvironment(BackendEnvironment::stage);
    b.SetBackendEnvironment(BackendEnvironment::qa);       // an address changes once
    EXPECT_EQ(b.loginEndPoint, "https://www.tamboro-stage.example/login?next=https://tamboro-stage.example/");
    EXPECT_EQ(b.oauthSettings->tokenEndpoint, "https://login.tamboro-stage.example/token");
    // This address contains the production domain too and yet stays as it was.
    EXPECT_EQ(b.usernameAvailableEndPoint, "https://tamboro.example/free");
    EXPECT_EQ(b.tamboroEventEndPoint, "https://events.example/");
}
TEST_F(FamilySettingsTest, TheServiceHearsOfTheDevice)
{
    // Pixels alone don't decide: the phone 2400 wide has more of them across than the tablet of
    // 1920. In inches the diagonals are about 9.7, 6.6, 7.1 and 5.2, so phone and tablet part
    // between 6.6 and 7.1.
    struct { int width, height; float dots; const char* type; } cases[] = {{2048, 1536, 264, "tablet"}, {2400, 1080, 400, "phone"}, {1920, 1200, 320, "tablet"}, {1080, 1920, 420, "phone"}};
    for (auto& c : cases) {
        Screen::Resize(c.width, c.height);
        Screen::SetDotsPerInch(c.dots);
        EXPECT_EQ(TamboroFamilyProductSettings::GetDeviceType(), c.type) << c.width;
    }
    TamboroFamilyProductSettings settings;
    settings.tamboroAppName = "Mozzles";
    settings.xTamboroTrackingParameters = {{"Shop", "none"}};
    // The caller's own parameters come first, then the built-in ones. DeviceType is phone because
    // the last case above left the screen at 1080 by 1920.
    EXPECT_EQ(settings.XTamboroTracking(), "Shop/none;Platform/Editor;AppVersion/1.0.0;AppName/Mozzles;DeviceType/phone");
}
TEST_F(FamilySettingsTest, TheSessionTellsWhoIsNew)
{
    auto store = std::make_shared<DataPersistence>("TamboroFamily");
    Session session(store);
    std::vector<std::string> told;
    session.OnUserIdModified += [&](const std::string& id) { told.push_back(id); };
    session.Data->GenerateDefaultUserId();
    EXPECT_EQ(session.Data->defaultUserId.size(), 41u);
    session.Save();
    session.Save();                                        // nobody new
    session.Data->userData = std::make_shared<Service::UserData>();
    session.Data->userData->user = std::make_shared<Service::User>();
    session.Data->userData->user->uuid = "u1";
    session.Data->userData->user->username = "stub_user_7";
    session.Data->token = std::make_shared<AuthorizationToken>("hidden-token", 60, "hidden-refresh", "", "");
    session.Data->deviceSecret = session.Data->idToken = "hidden-device";
    // Now there is a user, whose uuid goes before the default id, so the listener hears u1. Three
    // saves give two calls.
    session.Save();
    EXPECT_EQ(told, (std::vector<std::string>{session.Data->defaultUserId, "u1"}));
    // Token, refresh token, device secret and id token all contain this word, so one search covers
    // the four.
    EXPECT_EQ(session.ToString().find("hidden"), std::string::npos);

    Session next(store);
    EXPECT_EQ(next.GetUserId(), "u1");
    EXPECT_TRUE(next.Data->IsStubUser());
    EXPECT_EQ(next.AuthorizationToken()->access_token, "hidden-token");
    next.Delete();
    EXPECT_TRUE(store->GetAllKeys().empty());
}
TEST_F(FamilySettingsTest, GrownUpsAreEighteenToAHundredFortyNine)
{
    // The limits move with the clock: if the year were 2030, 2012 and 1881 would pass, 2013 and
    // 1880 fail. Full-width digits count as digits. The smallest int is tried because the year
    // minus it doesn't fit an int.
    int now = DateTime::Now().Split().year;
    struct { std::string text; bool passes; } cases[] = {{std::to_string(now - 18), true}, {std::to_string(now - 149), true}, {"１９８５", true}, {std::to_string(now - 17), false}, {std::to_string(now - 150), false},
                                                         {std::to_string(now + 5), false}, {"-2147483648", false}, {"abc", false}, {"", false}};
    for (auto& c : cases) EXPECT_EQ(ParentsGateDialog::IsGrownUp(c.text), c.passes) << c.text;
}
TEST_F(FamilySettingsTest, TextsComeInTheDevicesLanguage)
{
    using Selector = TamboroFamilySystemLocaleSelector;
    // A device language without texts of its own gets a near relative, pt-PT to pt-BR and nn to
    // nb, or else English, as Greek does.
    struct { const char *device, *locale, *ok; } cases[] = {{"pt-PT", "pt-BR", "Para adultos"}, {"el-GR", "en", "For grown-ups"}, {"nn-NO", "nb", "For voksne"}, {"uk-UA", "uk", "Для дорослих"}};
    auto all = Localization::StringTables::AvailableLocales();
    EXPECT_EQ(all.size(), 13u);
    for (auto& c : cases) {
        SetLanguageOfDevice(c.device);
        EXPECT_EQ(Selector::GetStartupLocale(all), c.locale);
        Localization::StringTables::SelectLocale(c.locale);
        EXPECT_EQ(Localization::StringTables::Find("TamboroFamily", "gate_title"), c.ok);
    }
    EXPECT_EQ(Selector::Closest({"de", "fr"}, "fr-CH"), "fr");
    EXPECT_EQ(Localization::StringTables::Find("TamboroFamily", "no such key"), std::nullopt);
    for (auto& locale : all) {                             // every text, in every language
        Localization::StringTables::SelectLocale(locale);
        for (auto* key : {"ok", "retry", "not_connected_to_internet", "gate_question", "gate_instruction", "shape_triangle", "colour_black", "benefits_message"})
            EXPECT_TRUE(Localization::StringTables::Find("TamboroFamily", key)) << locale << " " << key;
    }
}
struct Counts : Shared, Veltrix::Commands::ICommand {
    int times = 0;
    Task<> Execute(CancellationToken, Veltrix::Commands::Progress) override { ++times; co_return; }
};
TEST_F(FamilySettingsTest, TheGamePreparesOnceForAllThatLiesOverIt)
{
    auto before = std::make_shared<Counts>(), after = std::make_shared<Counts>();
    auto manager = std::make_shared<UICompatibilityManager>(before, after);
    // The two commands also serve as the keys of two modals. The first is shown twice and closed
    // once, and that one close is enough: openings go by key and aren't counted. The second
    // command runs when the last key is closed.
    Detach(manager->ShowUIModal(&*before));
    Detach(manager->ShowUIModal(&*before));
    Detach(manager->ShowUIModal(&*after));
    Detach(manager->CloseUIModal(&*before));
    EXPECT_EQ(before->times, 1);
    EXPECT_EQ(after->times, 0);
    Detach(manager->CloseUIModal(&*after));
    EXPECT_EQ(after->times, 1);
}
TEST_F(FamilySettingsTest, LongTextsAreLoggedInPieces)
{
    // A piece holds at most 1000 characters: 1000 stay whole, 1001 leave one for a second piece.
    for (auto& [length, pieces] : std::vector<std::pair<size_t, std::vector<size_t>>>{{1000, {1000}}, {1001, {1000, 1}}, {2500, {1000, 1000, 500}}}) {
        std::vector<size_t> told;
        Service::LogSplitUtility::Log(std::string(length, 'x'), [&](std::string piece) { told.push_back(piece.size()); });
        EXPECT_EQ(told, pieces);
    }
}
