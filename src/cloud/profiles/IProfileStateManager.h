#pragma once
#include "cloud/profiles/Observers.h"
#include "cloud/profiles/Profile.h"
#include "cloud/sync/Commit.h"

namespace Tamboro::Profiles::Synchronization::State {
using Tamboro::Synchronization::AnyCommit;
using Tamboro::Synchronization::ICommit;

// Keeps the local game state of one profile; its observers hear each new one
struct IProfileStateManager : IObservable<ICommit>, IDisposable {
    virtual AnyCommit GetState() = 0;                      // null when there is none
    virtual void SetState(const AnyCommit& commit) = 0;    // null clears it, once the cloud has just this state
    virtual void Delete() = 0;                             // in any case
    // Beside the state is kept which version of it the cloud has, and what is on its way there: so the next start knows too
    // whether something changed here or there
    virtual void Sending(const ICommit& state, const std::string& replaced) = 0;       // in place of the version with that identifier
    virtual void Refused() = 0;
    virtual void Exchanged(const ICommit& state, const std::string& identifier) = 0;
    virtual int Compare(const ICommit& local, const ICommit& remote) const = 0;        // 1: the cloud's counts, -1: ours
};
// A state that can't be taken over, or not now
struct ProfileStateSynchronizationException : std::runtime_error {
    ProfileStateSynchronizationException(AnyProfile profile, const std::string& message) : runtime_error(message), profile(std::move(profile)) {}
    const AnyProfile& Profile() const { return profile; }
private:
    AnyProfile profile;
};
}
