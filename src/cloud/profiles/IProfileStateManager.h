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
    // Beside the state is kept which version of it the cloud has. Of commits that are equal otherwise this tells which
    // counts: 1 the cloud's, -1 ours.
    virtual void Exchanged(const ICommit& state, const std::string& identifier) = 0;
    virtual int CompareEqual(const ICommit& local, const std::string& identifier) const = 0;
};
// A state that can't be taken over, or not now
struct ProfileStateSynchronizationException : std::runtime_error {
    ProfileStateSynchronizationException(AnyProfile profile, const std::string& message) : runtime_error(message), profile(std::move(profile)) {}
    const AnyProfile& Profile() const { return profile; }
private:
    AnyProfile profile;
};
}
