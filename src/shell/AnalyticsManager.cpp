/*
 * Turns play into statistics: levels begun, won or failed, menu pages entered and left, buttons
 * and purchases. AnalyticsManager remembers the open level and page with their start times and
 * hands each event as text to the one GamingStatsMgr, which passes it to its services. Level
 * starts and wins also go to the service layer if there is one. Entering a page closes the open
 * page and level, while entering a level closes only the level before it.
 */
#include "shell/AnalyticsManager.h"
#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "shell/ProfileContextManager.h"
#include "shell/layers/ServiceLayer.h"
#include "shell/progress/Progression.h"

namespace Veltrix::Duvorov::Analytics {
RESETS(GamingStatsMgr::instance)
static constexpr const char* Design = "Design";
static GamingStatsMgr& Stats() { return GamingStatsMgr::GetInstance(); }
static std::string SceneName() { auto* scene = Scenes::Active(); return scene ? scene->name : ""; }

GamingStatsMgr& GamingStatsMgr::GetInstance()
{
    if (instance) return *instance;
    instance = std::make_shared<GamingStatsMgr>();
    // The services have to be in the composite before Init, which reaches only those already
    // added.
    instance->service = InstantiateStatisticsService();
    instance->service->Init();
    return *instance;
}
std::shared_ptr<CompositeStatisticsService> GamingStatsMgr::InstantiateStatisticsService()
{
    auto all = std::make_shared<CompositeStatisticsService>();
    auto* reports = ProfileContextManager::Reports();
    // Without the editor and the flag the composite stays empty, and each event ends in a loop
    // over nothing.
    if (Device::IsEditor() && reports && reports->m_ShowDummyAnalytics) all->AddStatisticsService(std::make_shared<DummyStatisticsService>());
    return all;
}

// ---- levels -------------------------------------------------------------------------------------------------
void AnalyticsManager::EnterALevel(const std::string& game, const std::string& chapter, const std::string& level, int whichLevel, int whichCat)
{
    // A level still open counts as failed. This must come first, since its event needs the old
    // names and start time.
    FailCurrentLevel();
    gameName = game;
    chapterName = chapter;
    levelName = level;
    m_LevelStartTime = Now();
    Stats().LogCustom(LevelText(), "ProgressionStart");
    m_pageIndex = whichCat;
    m_levelButtonIndexInPage = whichLevel;
    // Nine levels to a page: button 4 of page 2 has the index 4 + 2 * 9 = 22.
    m_levelIndex = whichLevel + whichCat * 9;
    Properties properties;
    properties["minigame_name"] = gameName;
    properties["chapter"] = chapterName;
    properties["level_name"] = levelName;
    properties["level_index"] = m_levelIndex;
    properties["menu_page_index"] = m_pageIndex;
    properties["level_button_index_in_page"] = m_levelButtonIndexInPage;
    if (auto* layer = AppContextLayerHelper::API()) layer->Analytics()->LogEvent("Start Level", properties);
}
void AnalyticsManager::WinCurrentLevel()
{
    if (!IsInLevel()) return;
    Stats().LogCustomValue(LevelText(), "ProgressionComplete", Now() - m_LevelStartTime);
    // Progress is reported before the names are cleared, because ReportProgress puts them into its
    // properties.
    if (auto* layer = AppContextLayerHelper::API(); layer && layer->DoAnalyticsWinCurrentLevel()) ReportProgress();
    // The empty level name marks that no level is open, so a FailCurrentLevel after a win sends
    // nothing.
    gameName = chapterName = levelName = "";
}
void AnalyticsManager::ReportProgress() const
{
    auto model = Core::Progression::ModelOf(*ProfileContextManager::Instance->ProfileStorage);
    auto progression = Core::Progression::ProgressionCalculator().Compute(model);
    Properties overall, all;
    overall["game_completion_percentage"] = progression.Percentage();
    overall["levels_completed"] = progression.levelsComplete;
    all["minigame_name"] = gameName;
    all["chapter"] = chapterName;
    all["level_name"] = levelName;
    all["level_index"] = m_levelIndex;
    all["page_index"] = m_pageIndex;
    all["level_button_index_in_page"] = m_levelButtonIndexInPage;
    for (auto& [name, value] : overall) all[name] = value;
    // WinCurrentLevel calls this only after API() has given it a layer, so the pointer is not
    // tested again.
    auto analytics = AppContextLayerHelper::API()->Analytics();
    analytics->SetUserProperties(overall);
    analytics->SetUserProperties(all);
}
void AnalyticsManager::FailCurrentLevel()
{
    if (!IsInLevel()) return;
    Stats().LogCustomValue(LevelText(), "ProgressionFail", Now() - m_LevelStartTime);
    gameName = chapterName = levelName = "";
}

// ---- pages, buttons, events -----------------------------------------------------------------------------------
void AnalyticsManager::EnterMenuPage(const std::string& menuPage, bool askForFirstEntry)
{
    LeaveMenuPage();
    FailCurrentLevel();
    m_CurrentMenuPage = menuPage;
    // The flag is kept so that the MenuQuit event gets the same prefix as its MenuEnter.
    m_CurrentFirstEntryFlag = FirstEntryFlag(menuPage, askForFirstEntry);
    m_MenuPageStartTime = Now();
    Stats().LogCustom(m_CurrentFirstEntryFlag + SceneName() + ":MenuEnter:" + menuPage, Design);
}
void AnalyticsManager::LeaveMenuPage()
{
    if (m_CurrentMenuPage.empty()) return;
    Stats().LogCustomValue(m_CurrentFirstEntryFlag + SceneName() + ":MenuQuit:" + m_CurrentMenuPage, Design, Now() - m_MenuPageStartTime);
    m_CurrentMenuPage = m_CurrentFirstEntryFlag = "";
}
std::string AnalyticsManager::FirstEntryFlag(const std::string& menuPage, bool askForFirstEntry)
{
    // The flag is given once for a page: the first call declares the name, and later ones find it
    // declared. An open scene puzzle suppresses it without declaring anything.
    if (!askForFirstEntry || appInfoManager->HasOpenScenePuzzle() || appInfoManager->HasAlreadyDeclaredString(menuPage)) return "";
    appInfoManager->DeclareString(menuPage);
    return "FirstEntry:";
}
void AnalyticsManager::SendEvent(const std::string& name) { Stats().LogCustom(name, Design); }
void AnalyticsManager::SendEventValue(const std::string& name, float value) { Stats().LogCustomValue(name, Design, value); }
void AnalyticsManager::UseAButton(const std::string& buttonName) { Stats().LogCustom(SceneName() + ":ButtonUse:" + buttonName, Design); }
void AnalyticsManager::BuyItem(const std::string& currency, int amount, const std::string& itemId) { Stats().LogBuyEvent(currency, amount, itemId); }

// ---- pauses -------------------------------------------------------------------------------------------------
void AnalyticsManager::Pause() { m_PauseStartTime = Now(); }
void AnalyticsManager::UnPause()
{
    if (m_PauseStartTime < 0) return;
    // Back to -1, so that a second UnPause without a Pause moves nothing.
    float length = Now() - std::exchange(m_PauseStartTime, -1);
    // Start times move on by the length of the pause: begun at 100, paused from 120 to 150 and
    // left at 170, a page starts at 130 and counts 40 seconds.
    m_MenuPageStartTime += length;
    m_LevelStartTime += length;
}
}
