/*
 * Brings the device's list of profiles in line with the server's and runs the synchronizer of
 * each. A single profile goes through its synchronizer, and a fault comes back as an exception
 * that names the profile. The whole list first drops what the server lacks, then adds what is new,
 * then synchronizes what it holds. Adding, removing and updating wait for a successful exchange
 * before they touch the list. When a profile goes, its synchronizer goes before it, and one is
 * made for that purpose if need be, since the clearing up is its work.
 */
#include "cloud/profiles/SyncProfileManager.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileSynchronizers.h"

namespace Tamboro::Profiles::Synchronization {
using enum SynchronizationState;

// ---- one profile ------------------------------------------------------------------------------------
Task<AnyProfile> SyncProfileManager::Synchronize(AnyProfile profile, CancellationToken token)
{
    // After a failed login the next one brings a new object: what is kept in step must be the one that is shown
    if (auto old = synchronizerManager->TryGet(profile); old && old->Entity() != profile && manager->Get(profile->Id()) != old->Entity()) synchronizerManager->Replace(profile);
    auto synchronizer = ISynchronizerManagerExtensions::GetOrCreate(*synchronizerManager, profile);
    auto state = co_await SynchronizerExtensions::Synchronize(*synchronizer, token);
    // A failed run may end in this state without throwing, so it is turned into an exception here.
    // If no fault was kept, a bare Faulted stands in for it.
    if (state == Faulted) {
        auto fault = synchronizer->Fault();
        throw ProfileSynchronizationException(profile, fault ? *fault : SynchronizationException(Faulted));
    }
    co_return profile;
}
bool SyncProfileManager::IsGameSynchronizing(const AnyProfile& profile) const
{
    // Creates nothing: a profile without a synchronizer has no game under way, and the answer is
    // false.
    auto game = State::OfGame(*synchronizerManager, profile);
    return game && game->IsSynchronizing();
}
using namespace ISyncProfileManagerExtensions;
Task<AnyProfile> ISyncProfileManagerExtensions::SynchronizedAdd(Manager manager, AnyProfile profile, CancellationToken token)
{
    // Kept outside the handler, so that the clearing up below can fail on its own and the caller
    // still gets the first failure.
    std::exception_ptr failure;
    try {
        co_await manager->Synchronize(profile, token);
        manager->Add(profile);
        co_return profile;
    } catch (...) { failure = std::current_exception(); }
    // A profile that was in the list before stays there with its synchronizer. For any other,
    // Remove drops the synchronizer first, so it is gone even if the list then throws because it
    // doesn't know the profile.
    try { if (!manager->Contains(profile)) manager->Remove(profile); } catch (const ProfileException&) {}          // its synchronizer goes, which would fail for ever
    std::rethrow_exception(failure);
}
Task<AnyProfile> ISyncProfileManagerExtensions::SynchronizedAddAndSelect(Manager manager, AnyProfile profile, CancellationToken token)
{
    co_await SynchronizedAdd(manager, profile, token);
    manager->SetCurrent(profile);
    co_return profile;
}
Task<AnyProfile> ISyncProfileManagerExtensions::SynchronizedRemove(Manager manager, AnyProfile profile, CancellationToken token)
{
    // If this throws, the profile stays in the list and its synchronizer is kept.
    co_await manager->Synchronize(profile, token);
    manager->Remove(profile);
    co_return profile;
}
Task<> ISyncProfileManagerExtensions::SynchronizeBeforeLogout(Manager manager, std::vector<AnyProfile> profiles, CancellationToken token)
{
    std::vector<Task<AnyProfile>> runs;
    for (auto& p : profiles) runs.push_back(manager->Synchronize(p, token));
    // Gathers how each run ended, so one failure doesn't hide the others. An empty list passes.
    auto results = co_await AllResults(runs);
    for (auto& r : results) {
        // A refused game is looked for first and passed over. Cancellation is then handed on
        // unchanged, so that callers can tell it from a failure to synchronize.
        if (!r.failure || FindFailure<State::ProfileStateSynchronizationException>(r.failure)) continue;
        if (FindFailure<Cancelled>(r.failure)) std::rethrow_exception(r.failure);
        throw Nimbal::LoginAccess::LoginAccessException("Some profile could not be synchronized", r.failure);
    }
}
Task<AnyProfile> ISyncProfileManagerExtensions::SynchronizedUpdate(Manager manager, AnyProfile profile, CancellationToken token)
{
    // Comes before the exchange: the settings' synchronizer makes its new commit on the profile's
    // internal update, and without that it would compare the old one.
    profile->InternalUpdate();
    co_await manager->Synchronize(profile, token);
    manager->Update(profile);
    co_return profile;
}
Task<AnyProfile> SyncProfileManager::SynchronizedCreate(std::string nickname, CancellationToken token)
{
    // The server makes the profile, and the list takes the object that it returns. If the server
    // fails, the list is untouched. No exchange of settings or game happens here.
    auto made = co_await service->Create(nickname, token);
    Add(made);
    co_return made;
}
Task<AnyProfile> SyncProfileManager::SynchronizedDelete(AnyProfile profile, CancellationToken token)
{
    if (!Contains(profile)) throw std::invalid_argument("Profile " + profile->ToString() + " is unknown");
    // The server comes first: if it fails, the profile and its game are still here. Forget must
    // come before Remove, which takes away the synchronizer that knows where the game is kept.
    co_await service->Delete(profile, token);
    ISynchronizerManagerExtensions::GetOrCreate(*synchronizerManager, profile)->Forget();
    Remove(profile);
    co_return profile;
}
bool SyncProfileManager::Remove(const AnyProfile& profile)
{
    // This order matters to SynchronizedAdd, which counts on the synchronizer being gone even if
    // the next line throws.
    synchronizerManager->Remove(profile);
    return manager->Remove(profile);
}
void SyncProfileManager::Clear()
{
    // Goes through a copy, so the loop doesn't depend on the list staying as it is meanwhile.
    for (auto profiles = manager->Profiles(); auto& p : profiles) {
        ISynchronizerManagerExtensions::GetOrCreate(*synchronizerManager, p);          // it clears up as it goes
        synchronizerManager->Remove(p);
    }
    manager->Clear();
}

// ---- the whole list -------------------------------------------------------------------------------------
[[noreturn]] static void Raise(const AnyProfile& profile, const std::exception_ptr& failure)
{
    // Thrown again only to learn its type. The more special exception is caught first, or it would
    // be wrapped a second time. Whatever comes in, the caller gets a
    // ProfileSynchronizationException, and that includes a cancellation.
    try { std::rethrow_exception(failure); }
    catch (const ProfileSynchronizationException&) { throw; }
    catch (const SynchronizationException& e) { throw ProfileSynchronizationException(profile, e); }
    catch (...) { throw ProfileSynchronizationException(profile, SynchronizationException(Faulted, failure)); }
}
Task<> SyncProfileManager::SynchronizeAll(std::vector<AnyProfile> profiles, Tolerates tolerates, CancellationToken token)
{
    std::vector<Task<AnyProfile>> runs;
    for (auto& p : profiles) runs.push_back(Synchronize(p, token));
    auto results = co_await AllResults(runs);
    // Results stand in the order of the profiles, so the index tells whose failure it is. The
    // first one that isn't tolerated is raised, after all runs have ended. Without `tolerates`,
    // that is the first failure.
    for (size_t i = 0; i < results.size(); ++i)
        if (auto& failure = results[i].failure; failure && !(tolerates && tolerates(profiles[i], failure))) Raise(profiles[i], failure);
}
// The server no longer has it, or it is another account's, whose game this one's cloud must not get. What its own cloud doesn't
// have stays in its file.
void SyncProfileManager::LetGo(const AnyProfile& profile)
{
    ISynchronizerManagerExtensions::GetOrCreate(*synchronizerManager, profile);        // it clears up as it goes
    Remove(profile);
}
Task<std::vector<AnyProfile>> SyncProfileManager::Synchronize(CancellationToken token, Tolerates tolerates)
{
    // If this fails, nothing has been changed yet. Nulls are taken out next, because the
    // comparison below calls Equals on each entry.
    auto remote = co_await service->GetProfiles(token);
    std::erase(remote, nullptr);
    auto gone = manager->Profiles();
    // With A and B here and B and C on the server, `gone` is left with A. A is let go, C is added,
    // and then B and C are synchronized.
    std::erase_if(gone, [&](auto& p) { return std::ranges::any_of(remote, [&](auto& r) { return r->Equals(*p); }); });
    for (auto& p : gone) if (Contains(p)) LetGo(p);
    for (auto& p : remote) if (!Contains(p)) Add(p);
    // Runs over the list's own objects. For a profile known before, the server's answer holds
    // another object, and that one is what the caller gets back.
    co_await SynchronizeAll(manager->Profiles(), tolerates, token);
    co_return remote;
}

// ---- their synchronizers ----------------------------------------------------------------------------------
AnyProfileSynchronizer ProfileSynchronizerManager::Create(AnyProfile profile)
{
    // A second synchronizer for one profile would work on the same data as the first, so callers
    // go through GetOrCreate.
    if (TryGet(profile)) throw ProfileException(*profile, "{0} synchronizer already created");
    return map.emplace_back(profile, factory->Create(profile)).second;
}
AnyProfileSynchronizer ProfileSynchronizerFactory::Create(AnyProfile profile)
{
    std::vector<AnyProfileSynchronizer> children;
    // The children stand in the order of the factories. Each has triggers from its own factory,
    // and the composite gets further ones for the profile as a whole.
    for (auto& f : synchronizerFactories) children.push_back(f->Create(profile));
    return std::make_shared<CompositeSynchronizer<AnyProfile>>(profile, children, triggerFactory->Create());
}
Task<SynchronizationState> ProfileSynchronizerStub::SynchronizeState(SynchronizationState, int, CancellationToken) { co_return Synchronized; }
}
