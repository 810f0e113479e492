#include "family/profiles/SyncProfileManager.h"
#include "engine/base/Format.h"

namespace TamboroFamily::Profiles {
using Tamboro::Profiles::Profile, Tamboro::Profiles::ProfileException;

Task<AnyProfile> SyncProfileManager::SynchronizedCreate(std::string nickname, CancellationToken token)
{
    if (Count() >= capacity) throw ProfileException(Profile("", nickname), "{0} would provoke an excess of capacity");         // before the service has it
    auto made = co_await service->Create(nickname, token);
    bool isKnown = Contains(made);                         // the list was synchronized meanwhile
    if (Count() == int(isKnown) && profileStateManagerFactory)
        try { Runtime::Profiles::ProfileAutoStateTransferor(profileStateManagerFactory, synchronizerManager).TryAutoStateTransfer(made); }
        catch (const std::exception& e) { Log::Warning("Progress stays with \"auto\" until the next start of play: " + std::string(e.what())); }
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
    auto synchronizer = synchronizers ? synchronizers->TryGet(profile) : nullptr;
    if (auto* all = dynamic_cast<CompositeSynchronizer<AnyProfile>*>(synchronizer.get()))
        for (auto& s : all->Synchronizers()) if (auto* state = dynamic_cast<ProfileStateCloudSynchronizer*>(s.get())) return state->StateManager;
    return profileStateManagerFactory->Create(profile);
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
        Log::Info(Format("Progression from auto/default profile transferred to profile {0}", profile->ToString()));
    }
    // No cloud has these two, so only deleting ends them: the next child begins with nothing
    if (automaticState) automatic->Delete();
    if (formerState) former->Delete();
}
}
