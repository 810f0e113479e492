/*
 * Records milestones and delivers them one by one, oldest first, over the web. An event enters the
 * queue, the queue is saved to a file, and Flush sends the first event and removes it once it has
 * arrived. The queue in memory leads: the file is read at construction and afterwards only
 * rewritten as a whole. ForgetChildren can change the queue while Flush waits for a reply, so
 * Flush looks at it again after each one.
 */
#include "family/events/TamboroEventManager.h"
#include "engine/device/Device.h"
#include "family/core/utilities/Failures.h"

namespace Tamboro::Family::Events {
static JsonTree Map(const TextMap<std::string>& texts)
{
    auto tree = JsonTree::Object();
    for (auto& [key, text] : texts) tree.Set(key, text);
    return tree;
}
static TextMap<std::string> Map(const JsonTree& tree)
{
    TextMap<std::string> texts;
    for (auto& [key, value] : tree.Members()) texts[key] = value.Text();
    return texts;
}
JsonTree TamboroUserEvent::ToJson() const
{
    return JsonTree::Object().Set("event_type", event_type).Set("user_id", user_id).Set("user_properties", Map(user_properties)).Set("event_properties", Map(event_properties));
}
TamboroUserEvent TamboroUserEvent::From(const JsonTree& tree)
{
    return {tree["event_type"].Text(), tree["user_id"].Text(), Map(tree["user_properties"]), Map(tree["event_properties"])};
}

// Loading sends nothing yet: Flush needs shared_from_this, which doesn't work inside a
// constructor. TrySendUnsentEvents has to be called later.
TamboroEventManager::TamboroEventManager(Ref<TamboroFamilyManager> manager, std::string endpoint) : manager(manager), endpoint(std::move(endpoint)) { LoadUnsentEvents(); }
void TamboroEventManager::LoadUnsentEvents()
{
    if (!Files::Exists(File())) return;
    // Declared outside the try so that the handler can log its length.
    std::string text;
    try {
        text = Files::ReadText(File());
        auto all = JsonTree::Parse(text);
        if (all.Is() != JsonTree::Sort::List) throw JsonError("it holds no list");
        // One that says nothing would be refused for ever, and hold up the others
        for (auto& event : all.Elements()) if (auto read = TamboroUserEvent::From(event); !read.event_type.empty()) queue.push_back(std::move(read));
    } catch (const std::exception& e) {                    // it names children: the log gets its length only
        Log::Error("LoadUnsentEvents: " + std::to_string(text.size()) + " characters can't be read: " + ShortNameOf(e));
        // Some events may have been read before the failure. They go too, so the queue holds the
        // whole list or nothing.
        queue.clear();
        // Moved aside, the file doesn't fail again at the next start and isn't overwritten by the
        // next save. If the move fails, the start goes on all the same.
        try { Files::Move(File(), File().string() + ".damaged-events"); } catch (const FileError&) {}
    }
}
void TamboroEventManager::SaveUnsentEvents()
{
    auto all = JsonTree::List();
    for (auto& event : queue) all.Add(event.ToJson());
    // A failed write is only logged; the events stay in memory and can still be sent.
    try { Files::WriteText(File(), all.Write()); } catch (const std::exception& e) { Log::Error(std::string("SaveUnsentEvents: ") + e.what()); }
}
TamboroUserEvent TamboroEventManager::CreateUserEvent(std::string milestoneName) const
{
    auto profile = manager->ProfileManager ? manager->ProfileManager->Current() : nullptr;
    TamboroUserEvent event;
    event.event_type = "[FAM] Milestone Reached";
    // The user is fixed when the milestone happens, while the token is taken at sending.
    event.user_id = manager->Session->GetUserId();
    auto& properties = event.event_properties;
    properties["profile_id"] = profile ? profile->Id() : "";
    properties["app_name"] = Device::PackageId();
    properties["milestone_name"] = std::move(milestoneName);
    properties["player_name"] = profile ? profile->Nickname() : "";
    properties["app_version"] = Device::AppVersion();
    return event;
}
void TamboroEventManager::TriggerMilestoneEvent(std::string milestoneName)
{
    if (!manager) throw std::logic_error("TamboroEventManager is not initialised!");
    queue.push_back(CreateUserEvent(std::move(milestoneName)));
    // Saved before sending, so the event survives if the app ends during the request.
    SaveUnsentEvents();
    TrySendUnsentEvents();
}
void TamboroEventManager::ForgetChildren()
{
    // Events made without a selected profile carry an empty profile_id and stay in the queue.
    auto namesOne = [](const TamboroUserEvent& event) { auto* child = event.event_properties.Find("profile_id"); return child && !child->empty(); };
    if (std::erase_if(queue, namesOne)) SaveUnsentEvents();
}

// ---- sending ----------------------------------------------------------------------------------------------
WebRequest TamboroEventManager::CreateRequest(const TamboroUserEvent& event) const
{
    auto request = WebRequest::Post(endpoint);
    request.followsRedirects = false;                      // the token is for this host only
    // The token must exist here. Flush checks that before it sends an event.
    request.Header("Authorization", "Bearer " + manager->Session->AuthorizationToken()->access_token);
    return request.Json(event.ToJson().Write());
}
Task<bool> TamboroEventManager::SendEvent(TamboroUserEvent event)
{
    auto request = CreateRequest(event);
    try {
        auto reply = co_await Web::Send(request);
        // A 204 counts as delivered. A 302 does not, and neither does a web page sent with a 200.
        co_return reply.status < 300 && !Web::IsPage(reply);           // a redirected one has not arrived
    } catch (const WebError& e) { Log::Warning("a usage event was not delivered: " + TextOf(std::make_exception_ptr(WebRequestErrorException(request, e)))); }      // that text tells no secret
    co_return false;
}
// One Flush runs at a time. An event added meanwhile isn't lost, because the running loop looks at
// the queue again before it ends.
void TamboroEventManager::TrySendUnsentEvents() { if (!flushing) Detach(Flush()); }
Task<> TamboroEventManager::Flush()
{
    // Keeps this object alive during the waits, even if its owner lets go of it.
    auto self = std::static_pointer_cast<TamboroEventManager>(shared_from_this());
    flushing = true;
    auto isLoggedIn = [this] { auto token = manager ? manager->Session->AuthorizationToken() : nullptr; return token && !token->access_token.empty(); };
    while (!queue.empty() && !endpoint.empty() && isLoggedIn()) {
        // A copy, because the queue may change during the wait and the comparison below needs the
        // event that was sent.
        auto event = queue.front();
        bool arrived = co_await SendEvent(event);
        if (!arrived) break;                               // it stays first until the next start or milestone
        // Say the queue is A, B and A is forgotten while it is being sent. B is then in front, and
        // removing the first would lose it unsent.
        if (queue.empty() || queue.front() != event) continue;         // forgotten meanwhile
        queue.pop_front();
        SaveUnsentEvents();
    }
    flushing = false;
}
}
