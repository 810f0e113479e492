/*
 * Gathers the standard properties of the app, writes analytics calls to the log, and starts the
 * vendor's kit. The kit's helper moves from NotInitialized through Pending to Initialized: events
 * are dropped in the first state, held in the second and passed on in the third. ContinueInit
 * hands over the held events after the kit has its user properties. Where there is no kit, the
 * helper still reaches Initialized, but events go nowhere.
 */
#include "framework/analytics/Analytics.h"
#include "engine/device/Device.h"
#include "engine/Engine.h"
#include "framework/app/AppInfoUtility.h"

namespace Veltrix::Analytics {
RESETS(AnalyticsHelper::amplitude)
RESETS(AnalyticsHelper::initializationState)
RESETS(AnalyticsHelper::pendingEvents)

#ifdef __OPTIMIZE__                                        // the game that players get keeps its assertions, so NDEBUG tells nothing
static constexpr bool IsDebugBuild = false;
#else
// GCC and Clang define __OPTIMIZE__ when optimising, so this branch is the unoptimised build. The
// flag is reported as a property and also switches the kit's logging.
static constexpr bool IsDebugBuild = true;
#endif
Properties DefaultUserProperties(const std::string& appName)
{
    Properties all;
    all["app_name"] = appName;
    all["app_version"] = Device::AppVersion();
    all["app_identifier"] = Device::PackageId();
    all["app_installer_name"] = Device::Installer();
    // A known installer counts as a store, whatever its name.
    all["app_install_mode"] = Device::Installer().empty() ? "Unknown" : "Store";
    all["app_bundle_id"] = AppInfoUtility::GetBundleId();
    all["app_full_version"] = AppInfoUtility::GetFullVersion();
    all["app_is_debug_build"] = IsDebugBuild;
    return all;
}

// ---- to the log ---------------------------------------------------------------------------------------
static std::string ListOf(const Properties& properties)
{
    std::string text;
    // Two entries give "[a] = 1, [b] = 2,", with a comma after the last one too.
    for (auto& [key, value] : properties) text += (text.empty() ? "[" : " [") + key + "] = " + value.AsText() + ",";
    return text;
}
// The log shows whether there is a key, not the key itself.
void DebugLogAnalytics::Initialize(std::string apiKey, std::string appName) { Log::Info(std::string("Set API Key : ") + (apiKey.empty() ? "none" : "***") + "; Set Project Name : " + appName); }
void DebugLogAnalytics::LogEvent(std::string name) { Log::Info("Analytics Event: " + name); }
void DebugLogAnalytics::LogEvent(std::string name, Properties properties) { Log::Info("Analytics Event: " + name + " with properties " + ListOf(properties)); }
void DebugLogAnalytics::SetUserProperty(std::string name, JsonTree value) { Log::Info("User property: " + name + " = " + value.AsText()); }
void DebugLogAnalytics::SetUserProperties(Properties properties) { Log::Info("User properties: " + ListOf(properties)); }
void DebugLogAnalytics::SetUserID(std::string userID) { Log::Info("Set user ID : " + userID); }

// ---- the vendor's kit -------------------------------------------------------------------------------------
void AnalyticsHelper::InitAnalytics(std::string apiKey, std::string name)
{
    // Has to be set before the other overload runs, as ContinueInit reads it for the default
    // properties.
    appName = std::move(name);
    InitAnalytics(std::move(apiKey));
}
void AnalyticsHelper::InitAnalytics(std::string apiKey)
{
    if (initializationState != InitializationState::NotInitialized) return;
    amplitudeAPIKey = std::move(apiKey);
    // From here until ContinueInit finishes, LogEvent holds events back.
    initializationState = InitializationState::Pending;
    ContinueInit();
}
void AnalyticsHelper::ContinueInit()
{
    amplitude = kit;
    if (amplitude) {
        amplitude->Start(amplitudeAPIKey, IsDebugBuild);
        amplitude->SetUserProperties(DefaultUserProperties(appName));
    }
    // Set before the held events are replayed; while Pending, LogEvent would just put them back on
    // the list.
    initializationState = InitializationState::Initialized;
    Log::Info("Analytics initialization completed");
    // The exchange empties the shared list first, so the loop runs over a list that LogEvent
    // cannot change.
    for (auto& [name, properties] : std::exchange(pendingEvents, {})) LogEvent(name, properties);
}
void AnalyticsHelper::LogEvent(const std::string& name, const Properties& properties)
{
    if (initializationState == InitializationState::Pending) pendingEvents.emplace_back(name, properties);
    else if (initializationState == InitializationState::Initialized && amplitude) amplitude->LogEvent(name, properties);
}
}
