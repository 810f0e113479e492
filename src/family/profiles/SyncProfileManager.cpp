#include "family/profiles/SyncProfileManager.h"
#include "engine/base/Format.h"
#include "engine/base/Preferences.h"
#include "engine/web/Web.h"

namespace TamboroFamily::Profiles {
using Tamboro::Profiles::Profile, Tamboro::Profiles::ProfileException;

Task<AnyProfile> SyncProfileManager::Synchronize(AnyProfile profile, CancellationToken token)
{
    std::string name = profile->Nickname();
    auto exchange = Tamboro::Profiles::Synchronization::SyncProfileManager::Synchronize(profile, token);
    exchange.state->watched = true;                        // it may go on behind the play
    float until = Now() + longestExchange;
    auto isTime = [&] { return exchange.Done() || Now() >= until; };
    if (!isTime()) co_await Until(isTime);
    if (profile->Nickname() != name && Contains(profile)) Update(profile);         // stores the new one: the next start may have no network
    if (exchange.Done()) co_return co_await exchange;
    throw NoAnswer("The cloud is silent");
}
// What was won before any child had a name. One who has a game of its own leaves it to the next, unless it is known whose it was.
void SyncProfileManager::CarryOverTo(const AnyProfile& first, bool isKnown) const
{
    if (!profileStateManagerFactory) return;
    try { if (isKnown || !profileStateManagerFactory->Create(first)->GetState()) Runtime::Profiles::ProfileAutoStateTransferor(profileStateManagerFactory, synchronizerManager).TryAutoStateTransfer(first); }
    catch (const std::exception& e) { Log::Warning("Progress stays with \"auto\" until the next start of play: " + std::string(e.what())); }
}
Task<std::vector<AnyProfile>> SyncProfileManager::Synchronize(CancellationToken token, Tolerates tolerates)
{
    auto all = co_await Tamboro::Profiles::Synchronization::SyncProfileManager::Synchronize(std::move(token), std::move(tolerates));
    auto first = std::ranges::find_if(Profiles(), [name = store->GetString(unanswered)](auto& p) { return !name.empty() && p->Nickname() == name; });
    if (first != Profiles().end()) {                       // on another tablet she may have played meanwhile, and a sibling been added
        CarryOverTo(*first, true);
        store->DeleteKey(unanswered);
    }
    if (Count() > 0) Update(Profiles().front());           // stores them with the pictures that have come: the next start may have no network
    co_return all;
}
Task<AnyProfile> SyncProfileManager::SynchronizedCreate(std::string nickname, CancellationToken token)
{
    if (Count() >= capacity) throw ProfileException(Profile("", nickname), "{0} would provoke an excess of capacity");         // before the service has it
    bool isFirst = Count() == 0 || !store->GetString(unanswered).empty();      // siblings may have come from another tablet
    if (Count() == 1 && !isFirst) CarryOverTo(Profiles().front());             // who is here already comes before the new one
    if (isFirst) {
        store->SetString(unanswered, nickname);
        Preferences::Flush();
    }
    auto made = co_await service->Create(nickname, token);
    store->DeleteKey(unanswered);
    bool isKnown = Contains(made);                         // the list was synchronized meanwhile
    if (isFirst) CarryOverTo(made);
    if (isKnown) co_return Get(made->Id());
    Add(made);
    co_return made;
}
}
namespace TamboroFamily::Runtime::Profiles {
using namespace Tamboro::Profiles;
using namespace Tamboro::Profiles::Synchronization;
using namespace Tamboro::Profiles::Synchronization::State;
using AnyState = std::shared_ptr<IProfileStateManager>;

AnyState ProfileAutoStateTransferor::StateManagerOf(const AnyProfile& profile) const
{
    auto game = synchronizers ? OfGame(*synchronizers, profile) : nullptr;
    return game ? game->StateManager : profileStateManagerFactory->Create(profile);
}
void ProfileAutoStateTransferor::TryAutoStateTransfer(const AnyProfile& profile) const
{
    Log::Info("TryAutoStateTransfer: " + profile->Id());
    if (profile->Id() == DefaultProfileId || profile->Id() == Profile::DefaultId) return;
    auto former = StateManagerOf(std::make_shared<Profile>(DefaultProfileId)), automatic = StateManagerOf(std::make_shared<Profile>()), target = StateManagerOf(profile);
    auto formerState = former->GetState(), automaticState = automatic->GetState(), own = target->GetState();
    auto& source = automaticState ? automaticState : formerState;
    if (source && (!own || own->CompareTo(*source) == 1)) {
        target->SetState(source);
        target->Sending(*source, "");                      // no cloud has it yet: what stands there may be less
        Log::Info(Format("Progression from auto/default profile transferred to profile {0}", profile->ToString()));
    }
    // No cloud has these two, so only deleting ends them: the next child begins with nothing
    if (automaticState) automatic->Delete();
    if (formerState) former->Delete();
}
}
