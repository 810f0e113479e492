#pragma once
#include "engine/content/JsonTree.h"
#include "engine/base/TextMap.h"
#include <memory>

namespace Veltrix::Analytics {
using Properties = TextMap<JsonTree>;                      // texts, numbers, flags

// All that is reported on how the game is used goes through here
struct IAnalytics {
    virtual ~IAnalytics() = default;
    virtual void Initialize(std::string apiKey, std::string appName) = 0;
    virtual void LogEvent(std::string eventName) = 0;
    virtual void LogEvent(std::string eventName, Properties properties) = 0;
    virtual void SetUserProperty(std::string propertyName, JsonTree value) = 0;
    virtual void SetUserProperties(Properties properties) = 0;
    virtual void SetUserID(std::string userID) = 0;
};
Properties DefaultUserProperties(const std::string& appName);          // of the app and its build

// Sends nothing: each call becomes a line of the log
class DebugLogAnalytics : public IAnalytics {
public:
    void Initialize(std::string apiKey, std::string appName) override;
    void LogEvent(std::string eventName) override;
    void LogEvent(std::string eventName, Properties properties) override;
    void SetUserProperty(std::string propertyName, JsonTree value) override;
    void SetUserProperties(Properties properties) override;
    void SetUserID(std::string userID) override;
};

// The vendor's own kit, on devices that have it
struct NativeAnalytics {
    virtual ~NativeAnalytics() = default;
    virtual void Start(const std::string& apiKey, bool logging) = 0;   // with its protection of children on
    virtual void LogEvent(const std::string& name, const Properties& properties) = 0;
    virtual void SetUserProperties(const Properties& properties) = 0;
    virtual void SetUserID(const std::string& id) = 0;
};
// Starts that kit and keeps events that come too early
struct AnalyticsHelper {
    enum class InitializationState { NotInitialized, Pending, Initialized };
    static inline std::shared_ptr<NativeAnalytics> kit;    // none on a desktop
    static inline std::shared_ptr<NativeAnalytics> amplitude;
    static inline std::string amplitudeAPIKey, appName;
    static inline InitializationState initializationState = InitializationState::NotInitialized;
    static inline std::vector<std::pair<std::string, Properties>> pendingEvents;

    static void InitAnalytics(std::string apiKey, std::string appName);
    static void InitAnalytics(std::string apiKey);         // once; later calls do nothing
    static void ContinueInit();
    static void LogEvent(const std::string& name, const Properties& properties = {});
    static void SetUserProperties(const Properties& properties) { if (amplitude) amplitude->SetUserProperties(properties); }
    static void SetUserID(const std::string& id) { if (amplitude) amplitude->SetUserID(id); }
};
class AmplitudeAnalytics : public IAnalytics {
public:
    void Initialize(std::string apiKey, std::string appName) override { AnalyticsHelper::InitAnalytics(std::move(apiKey), std::move(appName)); }
    void LogEvent(std::string eventName) override { AnalyticsHelper::LogEvent(eventName); }
    void LogEvent(std::string eventName, Properties properties) override { AnalyticsHelper::LogEvent(eventName, properties); }
    void SetUserProperty(std::string name, JsonTree value) override { Properties one; one[name] = std::move(value); AnalyticsHelper::SetUserProperties(one); }
    void SetUserProperties(Properties properties) override { AnalyticsHelper::SetUserProperties(properties); }
    void SetUserID(std::string userID) override { AnalyticsHelper::SetUserID(userID); }
};
}
