/*
 * Queues analytics events, mirrors the queue in storage and posts it in batches as JSON. LogEvent
 * copies the user state into a new event, saves the queue and starts a send once enough events
 * have come in. SendAnalytics posts a copy of the queue's front and removes those events after the
 * post has succeeded, so a failed batch stays for a later try. At the start, Initialize puts
 * stored events ahead of those logged early. The conversion functions turn properties into typed
 * strings for storage and back.
 */
#include "framework/analytics/AmplitudeWeb.h"
#include "engine/base/Culture.h"
#include "engine/device/Device.h"
#include "engine/base/Format.h"
#include "engine/web/Web.h"
#include <algorithm>
#include <array>
#include <random>

namespace Veltrix::Analytics::AmplitudeWeb {
// Equality and hash both go through this list, which keeps them in step: a field missing here
// would count in neither.
static auto All(const AmplitudeGeneralUserProperties& p)
{
    return std::array{&p.userId, &p.deviceId, &p.platform, &p.osName, &p.osVersion, &p.country, &p.language, &p.deviceModel, &p.deviceBrand, &p.deviceManufacturer};
}
bool AmplitudeGeneralUserProperties::operator==(const AmplitudeGeneralUserProperties& o) const
{
    // The lambda compares the texts; comparing the pointers themselves would make two equal
    // records differ.
    return std::ranges::equal(All(*this), All(o), [](auto* a, auto* b) { return *a == *b; });
}
uint32_t AmplitudeGeneralUserProperties::GetHashCode() const
{
    uint32_t hash = 0;
    // The multiplication makes the order of the fields count, and the unsigned hash simply wraps
    // on overflow.
    for (auto* text : All(*this)) hash = (hash * 397) ^ (text->empty() ? 0 : Hash32(*text));
    return hash;
}

std::string AmplitudeEvent::NewInsertId()
{
    static std::random_device source;
    return Format("{0}-{1}-{2}", source(), source(), source());
}

// ---- as stored --------------------------------------------------------------------------------------------
std::string AmplitudeEventConversion::CreateAmplitudePropertyString(const std::string& key, const JsonTree& value)
{
    using enum JsonTree::Sort;
    // A whole number 3 under "level" becomes "level;long;3". Null, lists and objects are stored
    // with the type string, so they come back as text.
    switch (value.Is()) {
    case Bool: return key + ";bool;" + (value.Bool() ? "True" : "False");
    case Int: return key + ";long;" + std::to_string(value.Int());
    case Float: return key + ";double;" + value.Write();
    case Text: return key + ";string;" + value.Text();
    case None: return key + ";string;null";
    default: return key + ";string;" + value.Write();
    }
}
std::pair<std::string, JsonTree> AmplitudeEventConversion::CreateAmplitudePropertyKeyValuePair(const std::string& text)
{
    // The first two semicolons separate and later ones belong to the value: "name;string;a;b"
    // gives the value "a;b". A key must therefore contain no semicolon.
    auto first = text.find(';'), second = text.find(';', first == text.npos ? text.npos : first + 1);
    if (second == text.npos) throw Failure("a stored property has no type");
    auto type = text.substr(first + 1, second - first - 1), value = text.substr(second + 1);
    auto key = text.substr(0, first);
    // Must match the spelling written by CreateAmplitudePropertyString; other text reads as false.
    if (type == "bool") return {key, value == "True"};
    if (type == "long") return {key, JsonTree(value).Int()};
    if (type == "double") return {key, JsonTree(value).Number()};
    return {key, value};
}
static std::vector<std::string> Stored(const Properties& properties)
{
    std::vector<std::string> all;
    for (auto& [key, value] : properties) all.push_back(AmplitudeEventConversion::CreateAmplitudePropertyString(key, value));
    return all;
}
Properties AmplitudeEventConversion::CreateAmplitudePropertyDictionary(const std::vector<std::string>& texts)
{
    Properties all;
    for (auto& text : texts) {
        auto [key, value] = CreateAmplitudePropertyKeyValuePair(text);
        // If a key occurs twice, the later entry wins.
        all[key] = value;
    }
    return all;
}
UnsentEvent AmplitudeEventConversion::ToUnsentEvent(const AmplitudeEvent& e)
{
    UnsentEvent stored;
    stored.eventType = e.eventType;
    stored.date = e.time;
    stored.insertId = e.insertId;
    stored.generalUserProperties = e.userState.GeneralUserProperties;
    stored.eventProperties = Stored(e.eventProperties);
    stored.userProperties = Stored(e.userState.CustomUserProperties);
    return stored;
}
AmplitudeEvent AmplitudeEventConversion::ToAmplitudeEvent(const UnsentEvent& e)
{
    AmplitudeEvent event{{e.generalUserProperties, CreateAmplitudePropertyDictionary(e.userProperties)}, e.eventType, CreateAmplitudePropertyDictionary(e.eventProperties), e.date};
    // The event was built with a fresh id. A stored one replaces it, so that an event sent before
    // a restart is still recognised as the same; a record without an id keeps the fresh one.
    if (!e.insertId.empty()) event.insertId = e.insertId;
    return event;
}

void AmplitudeWebUnsentEventStorer::Initialize()
{
    Load();
    Save();
}
void AmplitudeWebUnsentEventStorer::Load()
{
    state = AccountServices::Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<State>(*dataStorage, "amplitudeQueue");
    Log::Info(Format("{0} Restored event queue of {1}", "AmplitudeWebUnsentEventStorer", state->unsentEvents.size()));
}
void AmplitudeWebUnsentEventStorer::Save(const CappedQueue<AmplitudeEvent>& events)
{
    // The stored list is replaced as a whole, so events that have left the queue vanish from
    // storage too. The state must have been loaded before this.
    state->unsentEvents.clear();
    for (auto& e : events) state->unsentEvents.push_back(AmplitudeEventConversion::ToUnsentEvent(e));
    Save();
}
void AmplitudeWebUnsentEventStorer::Dispose()
{
    Save();
    Log::Info(Format("{0} Storing event queue of {1}", "AmplitudeWebUnsentEventStorer", state->unsentEvents.size()));
}
std::vector<AmplitudeEvent> AmplitudeWebUnsentEventStorer::GetUnsentEvents()
{
    // Lets the analytics ask for events even if Initialize of the storer has not run yet.
    if (!state) Load();
    std::vector<AmplitudeEvent> all;
    for (auto& e : state->unsentEvents) {
        // One unreadable event is logged and skipped, and the others are still returned.
        try { all.push_back(AmplitudeEventConversion::ToAmplitudeEvent(e)); } catch (...) { Log::Failure(std::current_exception()); }     // no reason not to start
    }
    return all;
}

// ---- on their way ----------------------------------------------------------------------------------------------
static JsonTree Tree(const Properties& properties)
{
    auto tree = JsonTree::Object();
    for (auto& [key, value] : properties) tree.Set(key, value);
    return tree;
}
// The events come by value because the coroutine's own copy has to last across the wait for the
// reply.
Task<> AmplitudeWebService::PostAnalytics(std::vector<AmplitudeEvent> events, CancellationToken token)
{
    auto list = JsonTree::List();
    for (auto& e : events) {
        auto one = JsonTree::Object();
        auto& user = e.userState.GeneralUserProperties;
        // The user id is left out while it is unknown; the device id goes along in either case.
        if (!user.userId.empty()) one.Set("user_id", user.userId);
        one.Set("device_id", user.deviceId).Set("insert_id", e.insertId).Set("event_type", e.eventType).Set("event_properties", Tree(e.eventProperties)).Set("time", e.time).Set("user_properties", Tree(e.userState.CustomUserProperties));
        list.Add(one);
    }
    auto body = JsonTree::Object();
    body.Set("api_key", settings.ApiKey).Set("events", list);
    auto request = WebRequest::Post(settings.endpoint);
    request.Json(body.Write(false, true)).Header("Accept", "*/*");
    request.timeout = settings.timeout;
    auto reply = co_await Web::Send(request, token);
    // A web page in place of the service's answer counts as a failure. Throwing keeps
    // SendAnalytics from removing the batch.
    if (Web::IsPage(reply)) throw BadReply("a page answers", reply);
}

void AmplitudeWebAnalytics::SetSDKUserProperties()
{
    auto& p = userState.GeneralUserProperties;
    // The id is computed from model and system name instead of being stored.
    p.deviceId = std::to_string(Hash32(Device::Model() + " " + Device::SystemName()));
    p.platform = EnumName(KindOf<Platform>(), int(Device::Kind()));
    p.osName = Device::SystemName();
    p.country = Culture::OfDevice().RegionName();
    p.language = EnumName(KindOf<DeviceLanguage>(), int(LanguageOfDevice()));
    p.deviceModel = Device::Model();
}
void AmplitudeWebAnalytics::Initialize(std::string, std::string appName)
{
    SetSDKUserProperties();
    SetUserProperties(DefaultUserProperties(appName));
    auto unsent = unsentEventStorer->GetUnsentEvents();
    // Oldest first; events with the same millisecond keep their stored order.
    std::ranges::stable_sort(unsent, {}, &AmplitudeEvent::time);
    // Events logged before this call are taken out and put back behind the stored ones. A full
    // queue gives up its front, so the oldest go first.
    std::vector<AmplitudeEvent> early(events.begin(), events.end());
    events.Dequeue(events.Count());
    events.AddRange(unsent);
    events.AddRange(early);
    isInitialized = true;
    // Saved before the first send, so that the early events are in storage as well.
    unsentEventStorer->Save(events);
    Detach(SendAnalytics());
}
void AmplitudeWebAnalytics::LogEvent(std::string eventName, Properties properties)
{
    // Events logged before Initialize carry a copy of the user state too, so the device data has
    // to be filled in by now.
    if (!isInitialized) SetSDKUserProperties();
    events.Enqueue({userState, std::move(eventName), std::move(properties)});
    // Until Initialize has merged the stored events, saving this queue would overwrite them.
    if (!isInitialized) return;
    ++requestCount;
    // With the default settings the first send from here comes at the fifth event, later ones
    // after ten more. While a batch is under way the count goes on, so the next event after it can
    // start a send at once.
    if (!isSending && ((!isFirstRequestDone && requestCount > 4) || requestCount >= settings.minEventPerBatch)) {
        isFirstRequestDone = true;
        requestCount = 0;
        Detach(SendAnalytics());
    }
    unsentEventStorer->Save(events);
}
// One batch at a time. What the full queue dropped meanwhile was the front of that batch.
Task<> AmplitudeWebAnalytics::SendAnalytics(CancellationToken token)
{
    if (events.Count() == 0 || isSending) co_return;
    isSending = true;
    dropped = 0;
    // A copy, since the queue may change during the wait. At most maxEventPerBatch go out; the
    // rest wait for a later call.
    std::vector<AmplitudeEvent> batch(events.begin(), events.begin() + std::min(events.Count(), settings.maxEventPerBatch));
    int count = int(batch.size());
    try {
        co_await webService->PostAnalytics(batch, token);
        // Of 30 events sent, 4 may have been pushed out of the full queue meanwhile; then 26 are
        // left to remove. Removing 30 would take 4 that were not sent.
        events.Dequeue(std::max(0, count - dropped));
        unsentEventStorer->Save(events);
    }
    catch (const WebError& e) { Log::Info(Format("{0} batch of {1} not sent, Error={2} : {3}", "AmplitudeWebAnalytics", count, e.reply.status, e.what())); }
    catch (...) { Log::Failure(std::current_exception()); }
    // Reached after a failure too, as both handlers swallow the exception. If the flag stayed set,
    // no further batch could start.
    isSending = false;
}
DESCRIBE(AmplitudeGeneralUserProperties, Record) { FIELDS(userId, deviceId, platform, osName, osVersion, country, language, deviceModel, deviceBrand, deviceManufacturer) }
DESCRIBE(UnsentEvent, Record) { FIELDS(eventType, date, generalUserProperties, eventProperties, userProperties, insertId) }
DESCRIBE(AmplitudeWebUnsentEventStorer::State, Record) { FIELDS(unsentEvents) }
DESCRIBE(AmplitudeWebService::Settings, Record) { FIELDS(ApiKey, endpoint, timeout, minEventPerBatch, maxEventPerBatch, maxUnsentEventStorage) }
}
