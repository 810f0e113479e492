#pragma once
#include "engine/content/Content.h"
#include "framework/persistence/DataStorage.h"
#include "framework/scenes/SceneField.h"

namespace Veltrix::AccountServices::Storage {
using Nimbal::Persistence::IFullDataStorage;
using SceneFieldUtility::SceneField;

struct IDataStorageManager {
    virtual ~IDataStorageManager() = default;
    Event<const std::string&, IFullDataStorage&> onDataModelChanged, onDataModelPersisted;     // with the storage's id
    virtual void SetEnabled(const std::string& id, bool enabled) = 0;
    virtual void SetDirty(const std::string& id, bool dirty) = 0;
    virtual void PersistChanges() = 0;
    virtual std::shared_ptr<IFullDataStorage> Get(const std::string& id) = 0;
    // A write that failed when its storage was removed is tried again later. Whoever deletes or replaces the file drops it first.
    virtual void DropFailedWrite(const std::string& id) = 0;
    virtual bool HasFailedWrite(const std::string& id) const = 0;      // one that still waits: the file is older
};

// A storage registered under a name of its own
class FileBaseStorageWithId : public Nimbal::Persistence::FileBaseDataStorage {
public:
    FileBaseStorageWithId(std::shared_ptr<Nimbal::Persistence::IObjectFileStorer> ofs, std::string id) : FileBaseDataStorage(std::move(ofs)), id(std::move(id)) {}
    std::string ToString() const override { return id; }
private:
    std::string id;
};

// Knows the app's storages and writes what has changed when the app rests, quits or changes scenes
class DataStorageManager : public Shared, public IDataStorageManager, public IInitializable, public ILateDisposable {
public:
    struct Settings {
        bool debug = false;
        std::vector<SceneField> persistOnUnloadedScenes, persistOnLoadedScenes;
        bool persistOnFocusLost = true, persistOnPause = true, persistOnQuit = true, persistOnRemoval = true;
    };
    struct DataStorageState {
        std::string id;
        bool changed = false, enabled = true, failed = false;          // its last write
        std::shared_ptr<IFullDataStorage> storage;
        Slot listening;
    };
    DataStorageManager(Settings settings, std::vector<std::shared_ptr<IFullDataStorage>> storages) : settings(std::move(settings)), storages(std::move(storages)) {}

    void Initialize() override;
    void LateDispose() override;
    void InitializeAndAdd(std::shared_ptr<IFullDataStorage> dataStorage, const std::string& id) { Add(std::move(dataStorage), id, true); }
    void Add(std::shared_ptr<IFullDataStorage> storage, const std::string& id, bool initialize);
    void Remove(const std::shared_ptr<IFullDataStorage>& dataStorage) { Remove(dataStorage->ToString()); }
    void Remove(const std::string& id);
    bool Contains(const std::shared_ptr<IFullDataStorage>& dataStorage) const;
    bool Contains(const std::string& id) const { return storageStateMap.Has(id); }
    std::shared_ptr<IFullDataStorage> Get(const std::string& id) override;
    void Clear(const std::string& id);
    void SetDirty(const std::string& id, bool changed) override;
    void SetEnabled(const std::string& id, bool enabled) override;
    bool IsDirty(const std::string& id) const;
    void PersistChanges() override;
    void DropFailedWrite(const std::string& id) override;
    bool HasFailedWrite(const std::string& id) const override;
    // A missing file is a first start, a damaged one was set aside; one that can't be read is left alone, and the storage never written
    static void Load(IFullDataStorage& storage, const std::string& prefix = "DataStorageManager: ");
private:
    void Trace(const std::string& text) const;
    using Entry = std::shared_ptr<DataStorageState>;       // outlives what listeners do to the registry meanwhile
    Entry Find(const std::string& id) const;
    static bool IsDue(const DataStorageState& state) { return state.changed && state.enabled && state.storage->CanBeWritten(); }
    bool Persist(const Entry& state);
    void OnChanged(const std::string& id);
    TextMap<Entry> storageStateMap;
    std::map<std::string, Entry> unwritten;                // removed, but their write failed
    Subscriptions subscriptions;
    Settings settings;
    std::vector<std::shared_ptr<IFullDataStorage>> storages;
};

// Stands for the manager in files; its implementation comes with the app's container
class DataStorageManagerScriptableProxy : public Settings, public IDataStorageManager, public IDisposable {
public:
    void SetImplementation(std::shared_ptr<IDataStorageManager> manager);
    const std::shared_ptr<IDataStorageManager>& Implementation() const { return implementation; }
    void SetEnabled(const std::string& id, bool enabled) override { if (implementation) implementation->SetEnabled(id, enabled); }
    void SetDirty(const std::string& id, bool dirty) override { if (implementation) implementation->SetDirty(id, dirty); }
    void PersistChanges() override { if (implementation) implementation->PersistChanges(); }
    std::shared_ptr<IFullDataStorage> Get(const std::string& id) override { return implementation ? implementation->Get(id) : nullptr; }
    void DropFailedWrite(const std::string& id) override { if (implementation) implementation->DropFailedWrite(id); }
    bool HasFailedWrite(const std::string& id) const override { return implementation && implementation->HasFailedWrite(id); }
    void Dispose() override { relays.Clear(); }
private:
    std::shared_ptr<IDataStorageManager> implementation;
    Subscriptions relays;
};

// Registers a storage for as long as its container lives
class DataStorageManagerAdderAndRemover : public Shared, public IInitializable, public ILateDisposable {
public:
    DataStorageManagerAdderAndRemover(std::shared_ptr<DataStorageManager> manager, std::shared_ptr<IFullDataStorage> storage) : manager(std::move(manager)), storage(std::move(storage)) {}
    void Initialize() override { if (!manager->Contains(storage)) manager->InitializeAndAdd(storage, storage->ToString()); }
    void LateDispose() override { manager->Remove(storage->ToString()); }
private:
    std::shared_ptr<DataStorageManager> manager;
    std::shared_ptr<IFullDataStorage> storage;
};
struct DataStorageManagerInstaller : IInstaller {
    DataStorageManager::Settings settings;
    explicit DataStorageManagerInstaller(DataStorageManager::Settings settings = {}) : settings(std::move(settings)) {}
    void InstallBindings(Container& container) override;
};
}
namespace Veltrix::AccountServices::Installers {
// An installer that is named by a file and must bind its main type
class StandaloneScriptableInstaller : public ::Settings, public IInstaller {
public:
    void Install(Container& container);                    // fails when the type is not bound
    virtual const std::type_info& GetComponentType() const = 0;
protected:
    virtual bool IsBound(Container& container) const = 0;
};
template<class T> class StandaloneScriptableInstallerFor : public StandaloneScriptableInstaller {
public:
    const std::type_info& GetComponentType() const override { return typeid(T); }
protected:
    bool IsBound(Container& container) const override { return container.IsBound<T>(); }
};
// The account layer's own file
class StorageScriptableInstaller : public StandaloneScriptableInstallerFor<Nimbal::Persistence::IFullDataStorage> {
public:
    std::string filePath;                                  // below the data folder
    void InstallBindings(Container& container) override;
};
}
