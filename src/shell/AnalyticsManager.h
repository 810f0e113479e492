/*
 * Declares the way of an event from the game to its receivers. AnalyticsManager keeps track of the
 * open level, the open page and a pause, and GamingStatsMgr holds the composite that passes events
 * on to its services, of which one kind writes them to the log. AppInfoManager is asked which
 * pages have been entered before. Services must join the composite before its Init is called.
 */
#pragma once
#include "engine/base/Format.h"
#include "framework/analytics/Analytics.h"
#include "shell/AppInfoManager.h"

// What the game tells of its use
namespace Veltrix::Duvorov::Analytics {
using namespace Veltrix::Analytics;

// Where counts of single uses go
struct IStatisticService {
    // Lets a service be destroyed correctly through a pointer to this interface.
    virtual ~IStatisticService() = default;
    virtual void Init() = 0;
    virtual void NotifyGamePlay() = 0;
    virtual void NotifyGameQuit() = 0;
    // Both arguments are strings, so a swap would compile: the name is the event's text, the
    // category a word such as "Design" or "ProgressionStart".
    virtual void NotifyCustomMetric(const std::string& name, const std::string& category) = 0;
    virtual void NotifyCustomMetricValue(const std::string& name, const std::string& category, float value) = 0;
    virtual void NotifyBuyEvent(const std::string& currency, int amount, const std::string& itemId) = 0;
};
// Passes each call on in the order in which services were added, and does nothing if there are
// none. As it is a service itself, one composite can hold another.
class CompositeStatisticsService : public IStatisticService {
public:
    // The pointer must not be null, since the loops below use it untested. A service added after
    // Init has to be initialised by the caller.
    void AddStatisticsService(std::shared_ptr<IStatisticService> service) { services.push_back(std::move(service)); }
    void Init() override { for (auto& s : services) s->Init(); }
    void NotifyGamePlay() override { for (auto& s : services) s->NotifyGamePlay(); }
    void NotifyGameQuit() override { for (auto& s : services) s->NotifyGameQuit(); }
    void NotifyCustomMetric(const std::string& name, const std::string& category) override { for (auto& s : services) s->NotifyCustomMetric(name, category); }
    void NotifyCustomMetricValue(const std::string& name, const std::string& category, float value) override { for (auto& s : services) s->NotifyCustomMetricValue(name, category, value); }
    void NotifyBuyEvent(const std::string& currency, int amount, const std::string& itemId) override { for (auto& s : services) s->NotifyBuyEvent(currency, amount, itemId); }
private:
    std::vector<std::shared_ptr<IStatisticService>> services;
};
// Fills the numbered places of the format and writes at the Info level, in spite of the method's
// name.
struct Logger { template<class... A> void Debug(const char* format, A&&... arguments) const { Log::Info(Format(format, std::forward<A>(arguments)...)); } };
// The type is ignored; each caller gets the same plain logger.
struct LogManager { static Logger getLogger(const std::type_info&) { return {}; } };
// Each call becomes a line of the log
class DummyStatisticsService : public IStatisticService {
public:
    void Init() override { logger.Debug("STATS: Using Dummy Statistics Service"); }
    void NotifyGamePlay() override { logger.Debug("STATS: PlayGame"); }
    void NotifyGameQuit() override { logger.Debug("STATS: QuitGame"); }
    // The category is printed before the name: "Shop:Open" in "Design" gives "STATS: Design :
    // Shop:Open".
    void NotifyCustomMetric(const std::string& name, const std::string& category) override { logger.Debug("STATS: {0} : {1}", category, name); }
    void NotifyCustomMetricValue(const std::string& name, const std::string& category, float value) override { logger.Debug("STATS: {0} : {1} = {2}", category, name, value); }
    void NotifyBuyEvent(const std::string& currency, int amount, const std::string& itemId) override { logger.Debug("STATS: Achat {0} : {1} for {2}", currency, amount, itemId); }
private:
    Logger logger = LogManager::getLogger(typeid(DummyStatisticsService));
};
// The one statistics service of a run, made when first asked for. A player's build sends nothing.
class GamingStatsMgr {
public:
    static GamingStatsMgr& GetInstance();
    static std::shared_ptr<CompositeStatisticsService> InstantiateStatisticsService();
    // This and the three calls below need a service. GetInstance sets it; an object built directly
    // has none.
    void NotifyGamePlay() { service->NotifyGamePlay(); }
    void LogCustom(const std::string& name, const std::string& category) { service->NotifyCustomMetric(name, category); }
    void LogCustomValue(const std::string& name, const std::string& category, float value) { service->NotifyCustomMetricValue(name, category, value); }
    void LogBuyEvent(const std::string& currency, int amount, const std::string& itemId) { service->NotifyBuyEvent(currency, amount, itemId); }
    std::shared_ptr<CompositeStatisticsService> service;
    // Empty until the first GetInstance.
    static inline std::shared_ptr<GamingStatsMgr> instance;
};

// Levels and menu pages: begun, won, left, and how long they took. One of each is open at most.
class AnalyticsManager {
public:
    explicit AnalyticsManager(std::shared_ptr<App::AppInfoManager> appInfoManager) : appInfoManager(std::move(appInfoManager)) {}
    // Read when the composite is made, so a later change adds no service to it.
    bool m_ShowDummyAnalytics = false;

    // The level name must not be empty, or the level counts as not open and neither its win nor
    // its failure is sent.
    void EnterALevel(const std::string& gameName, const std::string& chapterName, const std::string& levelName, int whichLevel, int whichCat);
    void WinCurrentLevel();
    void FailCurrentLevel();
    void EnterMenuPage(const std::string& menuPage, bool askForFirstEntry);
    // Does nothing without an open page, so EnterMenuPage can call it each time.
    void LeaveMenuPage();
    // More than a question: when it returns the flag, it has also declared the page as seen.
    std::string FirstEntryFlag(const std::string& menuPage, bool askForFirstEntry);
    void SendEvent(const std::string& name);
    void SendEventValue(const std::string& name, float value);
    void UseAButton(const std::string& buttonName);
    void BuyItem(const std::string& currency, int amount, const std::string& itemId);
    void Pause();
    void UnPause();                                        // a pause belongs to no level and no page
private:
    // The level name alone decides; game and chapter may be empty.
    bool IsInLevel() const { return !levelName.empty(); }
    std::string LevelText() const { return gameName + ":" + chapterName + ":" + levelName; }
    void ReportProgress() const;
    std::shared_ptr<App::AppInfoManager> appInfoManager;
    std::string m_CurrentMenuPage, m_CurrentFirstEntryFlag, gameName, chapterName, levelName;
    // For the pause, -1 means that none is running. The other two are not tested against it: an
    // empty page or level name keeps them from being used.
    float m_LevelStartTime = -1, m_MenuPageStartTime = -1, m_PauseStartTime = -1;
    int m_pageIndex = -1, m_levelButtonIndexInPage = -1, m_levelIndex = -1;
};
}
