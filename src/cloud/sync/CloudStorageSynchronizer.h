#pragma once
#include "cloud/storage/CloudStorageStubs.h"
#include "cloud/sync/Commit.h"
#include "cloud/sync/Synchronizers.h"
#include "engine/base/Clock.h"
#include <limits>

namespace Tamboro::Synchronization {
struct ICloudStorageServiceWithRefreshableToken : virtual CloudStorage::ICloudStorageService {
    virtual Task<> RefreshToken(CancellationToken cancellationToken) = 0;          // renews what its requests are signed with
};

// Keeps one resource of the cloud and a copy here in step: asks which is newer, then takes or sends it. A store that is
// busy, broken or refuses is left alone for a while; nothing begins by itself when that has passed.
template<class... T> class CloudStorageSynchronizer;
template<> class CloudStorageSynchronizer<> : public SynchronizerBase<> {
public:
    struct Settings {
        int tooManyRequestsPauseDuration = 5000, backendIssuePauseDuration = 15000;    // milliseconds
        bool debug = false;
        Colour debugColor = RandomColour();
        static Colour RandomColour();
    };
    static constexpr double UntilRestart = std::numeric_limits<double>::infinity();

    Task<SynchronizationState> Synchronize(SynchronizationState fromState, CancellationToken cancellationToken) override;
    bool IsPaused() const { return RealNow() < pausedUntil; }
    bool IsPulling() const { return isPulling && IsSynchronizing(); }  // a newer one is on its way here
    [[noreturn]] void Pause(double seconds, SynchronizationState state, std::exception_ptr why);       // ends the run
protected:
    using Service = std::shared_ptr<ICloudStorageServiceWithRefreshableToken>;
    CloudStorageSynchronizer(Service cloudStorageService, Triggers triggers, Settings settings)
        : SynchronizerBase<>(std::move(triggers), DebugSettings{settings.debug, settings.debugColor}), CloudStorageService(std::move(cloudStorageService)), settings(settings) {}

    virtual std::string RemoteResourcePath() const = 0;
    virtual bool LocalExists() = 0;
    virtual AnyCommit GetLocal() = 0;                      // null where there is none
    virtual Task<> SetLocal(AnyCommit commit, CancellationToken cancellationToken) = 0;                // one from the cloud
    // 1 takes the cloud's, -1 sends ours. Asked twice: before the cloud's is read, when only its metadata are known, and with its data.
    virtual int Compare(const ICommit& local, const ICommit& remote) { return local.CompareTo(remote); }
    // A write in place of the version with that identifier begins; it is refused, or both sides are the same. Neither is told
    // when the answer gets lost.
    virtual void Sending(const ICommit& local, const std::string& replaced) { (void)local, (void)replaced; }
    virtual void Refused() {}
    virtual void Exchanged(const AnyCommit& local, const CloudStorage::IMetadataHolder& stored) { (void)local, (void)stored; }

    Task<SynchronizationState> SynchronizeState(SynchronizationState state, int requestToken, CancellationToken token) override;
    Task<SynchronizationState> ResolveState(SynchronizationState state, int requestToken, CancellationToken token);
    Task<SynchronizationState> RecoverState(SynchronizationState state, int requestToken, CancellationToken token);
    const Service CloudStorageService;
private:
    SynchronizationState Recorded(SynchronizationState state) const;
    void Judge(SynchronizationState state, const std::exception_ptr& failure, int requestToken);
    Task<bool> Peek(int requestToken, CancellationToken token);        // is there one
    // False when something has changed here meanwhile
    Task<bool> Create(AnyCommit local, int requestToken, CancellationToken token);
    Task<bool> Pull(AnyCommit local, int requestToken, CancellationToken token);
    Task<bool> Push(AnyCommit local, int requestToken, CancellationToken token);
    Task<bool> Send(AnyCommit local, int requestToken, CancellationToken token);
    Task<> Write(AnyCommit local, int requestToken);
    Settings settings;
    std::optional<Task<>> writing;                         // goes on when its run is cancelled, and the next run waits for it
    std::string cachedResourceIdentifier;                  // of the version last seen: the only one that a push replaces
    CloudStorage::MetadataMap peeked;
    bool isPulling = false;
    std::optional<CloudStorage::ReadResult> untaken;       // while its child plays: then only the taking is left
    double pausedUntil = 0;                                // by a clock that nobody sets
};
template<class T> class CloudStorageSynchronizer<T> : public CloudStorageSynchronizer<>, public ISynchronizer<T> {
public:
    const T& Entity() const override { return entity; }
protected:
    CloudStorageSynchronizer(T entity, Service cloudStorageService, Triggers triggers, Settings settings) : CloudStorageSynchronizer<>(std::move(cloudStorageService), std::move(triggers), settings), entity(std::move(entity)) {}
private:
    T entity;
};

namespace Stubs {
class CloudStorageServiceStubWithRefresh : public CloudStorage::Stubs::CloudStorageServiceStub, public ICloudStorageServiceWithRefreshableToken {
public:
    CloudStorageServiceStubWithRefresh(std::string authToken, std::shared_ptr<CloudStorage::Stubs::INetworkStub> networkStub, std::shared_ptr<CloudStorage::Stubs::ICloudStorageStub> storageStub)
        : CloudStorageServiceStub(authToken, std::move(networkStub), std::move(storageStub)), first(std::move(authToken)) {}
    Task<> RefreshToken(CancellationToken cancellationToken) override; // back to the first one
private:
    std::string first;
};
}
}
