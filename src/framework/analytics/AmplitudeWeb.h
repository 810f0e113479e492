/*
 * Declares the web reporter as three cooperating objects: the analytics owns the live queue, the
 * service posts a batch, and the storer keeps a copy in storage. The same settings reach both
 * sides, with key, address and timeout used by the service, batch sizes and queue length by the
 * analytics. Events travel as AmplitudeEvent in memory and as UnsentEvent in storage. The stored
 * state has to be loaded before the queue is saved, which the analytics' Initialize sees to.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/base/DateTime.h"
#include "framework/analytics/Analytics.h"
#include "framework/persistence/RecoveryReads.h"

// Reports over the web where there is no kit. Events are kept until they have arrived, also across restarts.
namespace Veltrix::Analytics::AmplitudeWeb {
using AccountServices::Utilities::CappedQueue;

struct AmplitudeGeneralUserProperties : Record {
    std::string userId, deviceId, platform, osName, osVersion, country, language, deviceModel, deviceBrand, deviceManufacturer;
    bool operator==(const AmplitudeGeneralUserProperties& o) const;
    uint32_t GetHashCode() const;
};
struct AmplitudeUserState { AmplitudeGeneralUserProperties GeneralUserProperties; Properties CustomUserProperties; };
// Filled by position in LogEvent and ToAmplitudeEvent, so the order of the members matters.
struct AmplitudeEvent {
    AmplitudeUserState userState;                          // as it was when the event happened
    std::string eventType;
    Properties eventProperties;
    // Taken when the event is created, not when it is sent; a restored event passes its stored
    // date instead.
    int64_t time = DateTime::UtcNow().UnixMilliseconds();
    std::string insertId = NewInsertId();                  // the service counts an event once, however often it is sent
    static std::string NewInsertId();
};
struct UnsentEvent : Record {                              // as stored
    std::string eventType;
    int64_t date = 0;
    AmplitudeGeneralUserProperties generalUserProperties;
    // For example "level;long;3"; the type in the middle lets the value be rebuilt.
    std::vector<std::string> eventProperties, userProperties;          // "key;type;value"
    std::string insertId;
};
namespace AmplitudeEventConversion {
    UnsentEvent ToUnsentEvent(const AmplitudeEvent& e);
    AmplitudeEvent ToAmplitudeEvent(const UnsentEvent& e);
    std::string CreateAmplitudePropertyString(const std::string& key, const JsonTree& value);
    std::pair<std::string, JsonTree> CreateAmplitudePropertyKeyValuePair(const std::string& text);
    Properties CreateAmplitudePropertyDictionary(const std::vector<std::string>& texts);
}

class AmplitudeWebService : public Shared {
public:
    struct Settings : Record {
        std::string ApiKey, endpoint;
        float timeout = 5;
        // The last number caps the queue: with 100, further events push out old ones, and a batch
        // takes up to 30 of them.
        int minEventPerBatch = 10, maxEventPerBatch = 30, maxUnsentEventStorage = 100;
    };
    explicit AmplitudeWebService(Settings settings) : settings(std::move(settings)) {}
    Task<> PostAnalytics(std::vector<AmplitudeEvent> events, CancellationToken token = {});
private:
    Settings settings;
};

class AmplitudeWebUnsentEventStorer : public Shared, public IInitializable, public IDisposable {
public:
    struct State : Record { std::vector<UnsentEvent> unsentEvents; };
    explicit AmplitudeWebUnsentEventStorer(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage) : dataStorage(std::move(storage)) {}
    void Initialize() override;
    void Dispose() override;
    void Load();
    // Writes the state as it stands; the key must be the one Load reads.
    void Save() { dataStorage->Set("amplitudeQueue", state); }
    void Save(const CappedQueue<AmplitudeEvent>& events);
    std::vector<AmplitudeEvent> GetUnsentEvents();
private:
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage;
    // Null until Load has run. Saving a queue and Dispose both need it.
    std::shared_ptr<State> state;
};

class AmplitudeWebAnalytics : public Shared, public IAnalytics, public IDisposable {
public:
    // The queue reads its capacity through this->settings, because the parameter of the same name
    // has already been moved from.
    AmplitudeWebAnalytics(std::shared_ptr<AmplitudeWebUnsentEventStorer> storer, std::shared_ptr<AmplitudeWebService> service, AmplitudeWebService::Settings settings)
        : unsentEventStorer(std::move(storer)), webService(std::move(service)), settings(std::move(settings)), events(this->settings.maxUnsentEventStorage)
    {
        // SendAnalytics subtracts this count from the batch, so that events already pushed out are
        // not removed a second time. The lambda holds this, so the object must stay where it is.
        events.OnCapacityReached += [this] { ++dropped; };
    }
    void Initialize(std::string apiKey, std::string appName) override;             // the key comes from the settings
    void LogEvent(std::string eventName) override { LogEvent(std::move(eventName), {}); }
    void LogEvent(std::string eventName, Properties properties) override;
    // Affects events logged from now on; those already queued keep the copy of the user state they
    // were given.
    void SetUserProperty(std::string name, JsonTree value) override { userState.CustomUserProperties[name] = std::move(value); }
    void SetUserProperties(Properties properties) override { for (auto& [key, value] : properties) userState.CustomUserProperties[key] = value; }
    void SetUserID(std::string userID) override { userState.GeneralUserProperties.userId = std::move(userID); }
    // Before Initialize the queue lacks the stored events, and saving it would replace them.
    void Dispose() override { if (isInitialized) unsentEventStorer->Save(events); }
    Task<> SendAnalytics(CancellationToken token = {});
private:
    void SetSDKUserProperties();
    std::shared_ptr<AmplitudeWebUnsentEventStorer> unsentEventStorer;
    std::shared_ptr<AmplitudeWebService> webService;
    AmplitudeUserState userState;
    // Must stay declared before events: members are built in this order, and the queue's capacity
    // comes from here.
    AmplitudeWebService::Settings settings;
    CappedQueue<AmplitudeEvent> events;
    bool isInitialized = false;                            // until then events wait in memory, behind the stored ones
    bool isFirstRequestDone = false, isSending = false;
    int requestCount = 0, dropped = 0;                     // since the last send; while a batch is on its way
};
}
