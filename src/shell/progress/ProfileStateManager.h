#pragma once
#include "cloud/profiles/IProfileStateManager.h"
#include "cloud/profiles/ProfileSessions.h"
#include "framework/persistence/DataStorageManager.h"

namespace Veltrix::Duvorov::App::Synchronization {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Session::AnySession;
using Tamboro::Profiles::Synchronization::State::IProfileStateManager;
using Tamboro::Synchronization::AnyCommit;
using Tamboro::Synchronization::ICommit;

// A child's save file as the cloud exchanges it: each write while the child plays becomes a commit, and one from the
// cloud becomes the save file
class ProfileStateManager : public Shared, public IProfileStateManager {
public:
    class Commit;
    class Factory;
    ProfileStateManager(AnySession profileSession, std::shared_ptr<AccountServices::Storage::IDataStorageManager> dataStorageManager, std::shared_ptr<Nimbal::Persistence::ITextSerializor> serializer);
    AnyCommit GetState() override;                         // null where the child has played nothing
    void SetState(const AnyCommit& state) override;        // not while the child plays
    void Delete() override;
    void Sending(const ICommit& state, const std::string& replaced) override;
    void Refused() override;
    void Exchanged(const ICommit& state, const std::string& identifier) override;
    int Compare(const ICommit& local, const ICommit& remote) const override;
    std::shared_ptr<IDisposable> Subscribe(const std::shared_ptr<Tamboro::Profiles::IObserver<ICommit>>& observer) override;
    void UpdateState(const AnyCommit& newState);
    void Dispose() override { listening.End(); }
private:
    void OnPersisted(const std::string& id, Nimbal::Persistence::IFullDataStorage& storage);
    AnyCommit CommitOf(Nimbal::Persistence::IFullDataStorage& storage, Bytes file = {});
    void Replace(const AnyCommit& state);
    Nimbal::Persistence::DataPersistenceObjectModel ModelIn(const ICommit& state) const;        // fails where it is no save
    int CoinsIn(const ICommit& state) const;
    void ForgetDamage();
    void Clear();
    void WriteWaiting();                                   // what the child won last; fails while the file is older
    bool IsInCloud();
    const AnyProfile& Profile() const { return profileSession->Profile(); }
    Files::Path Path() const;
    Files::Path NotePath() const { return Path().replace_extension("cloud"); }
    // Stands beside the file
    struct Note {
        std::string md5s;                                  // of data that the cloud has
        std::string identifier;                            // under which; empty if that is unknown
        std::string sent, replaced;                        // MD5 of data on their way, and the version that they replace, or perhaps have replaced
        bool Has(const std::string& md5) const { return !md5.empty() && md5s.find(md5) != md5s.npos; }
        bool IsOnItsWay() const { return !sent.empty(); }
    };
    Note ReadNote() const;
    void WriteNote(const Note& note) const;
    AnySession profileSession;
    std::shared_ptr<AccountServices::Storage::IDataStorageManager> dataStorageManager;
    std::shared_ptr<Nimbal::Persistence::ITextSerializor> serializer;
    AnyCommit commit;
    bool isDamaged = false;                                // it is what was left of a damaged save
    Tamboro::Profiles::Observers<ICommit> observers;
    Slot listening;
};

// The one of the later reset is ahead, then the one with more levels won
class ProfileStateManager::Commit : public ICommit {
public:
    explicit Commit(AnyCommit commit) : commit(std::move(commit)) {}
    const Bytes& Data() const override { return commit->Data(); }
    const TextMap<std::string>& Metadata() const override { return commit->Metadata(); }
    bool Equals(const ICommit& other) const override { return commit->Equals(other); }
    int CompareTo(const ICommit& other) const override;
    int Version() const { return VersionOf(*this); }
    float Progression() const { return ProgressionOf(*this); }
private:
    static int VersionOf(const ICommit& commit);           // -1 where it is not told
    static float ProgressionOf(const ICommit& commit);
    AnyCommit commit;
};

class ProfileStateManager::Factory : public Tamboro::Synchronization::IFactory<AnyProfile, std::shared_ptr<IProfileStateManager>> {
public:
    Factory(std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> sessions, std::shared_ptr<AccountServices::Storage::IDataStorageManager> storages, std::shared_ptr<Nimbal::Persistence::ITextSerializor> serializer)
        : sessions(std::move(sessions)), storages(std::move(storages)), serializer(std::move(serializer)) {}
    std::shared_ptr<IProfileStateManager> Create(AnyProfile profile) override;
private:
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> sessions;
    std::shared_ptr<AccountServices::Storage::IDataStorageManager> storages;
    std::shared_ptr<Nimbal::Persistence::ITextSerializor> serializer;
};
}
