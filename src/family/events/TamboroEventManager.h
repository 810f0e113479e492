#pragma once
#include "engine/base/TextMap.h"
#include "engine/web/Web.h"
#include "family/core/TamboroFamilyManager.h"
#include <deque>

// What the family service is told of how far children have come
namespace Tamboro::Family::Events {
struct TamboroUserEvent {
    std::string event_type, user_id;
    TextMap<std::string> user_properties, event_properties;
    bool operator==(const TamboroUserEvent&) const = default;
    JsonTree ToJson() const;
    static TamboroUserEvent From(const JsonTree& tree);
};

// A queue that outlives the app: the oldest goes first, and leaves only when it has arrived. No game tells of a milestone yet.
class TamboroEventManager : public Shared {
public:
    static constexpr const char* fileName = "queuedTamboroEvents.json";
    TamboroEventManager(Ref<TamboroFamilyManager> manager, std::string endpoint);
    void Begin() { TrySendUnsentEvents(); }                // what an earlier run has left
    void TriggerMilestoneEvent(std::string milestoneName);
    void ForgetChildren();                                 // events that name one are not for the next owner's account
    const std::deque<TamboroUserEvent>& UnsentEvents() const { return queue; }
private:
    void LoadUnsentEvents();
    void SaveUnsentEvents();
    TamboroUserEvent CreateUserEvent(std::string milestoneName) const;
    WebRequest CreateRequest(const TamboroUserEvent& event) const;
    Task<bool> SendEvent(TamboroUserEvent event);
    void TrySendUnsentEvents();
    Task<> Flush();
    Files::Path File() const { return Files::DataFolder() / fileName; }
    Ref<TamboroFamilyManager> manager;
    std::string endpoint;
    std::deque<TamboroUserEvent> queue;
    bool flushing = false;                                 // one at a time, or events would arrive twice
};
}
