#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "engine/base/Log.h"
#include "framework/persistence/Serializers.h"
#include <map>

namespace Nimbal::Persistence {
struct InvalidOperation : Failure { using Failure::Failure; };
struct KeyNotFound : Failure { explicit KeyNotFound(std::string_view key) : Failure("there is no key \"" + std::string(key) + "\"") {} };
struct WrongClass : Failure { using Failure::Failure; };
struct DamagedFile : InvalidOperation { using InvalidOperation::InvalidOperation; };       // it was set aside
using Stored = std::shared_ptr<Record>;                    // shared with whoever stored it, and changed in place

struct IDataStorage {
    virtual ~IDataStorage() = default;
    virtual void SetString(std::string_view key, std::string value) = 0;
    virtual std::string GetString(std::string_view key, std::string defaultValue = "") = 0;
    virtual bool HasKey(std::string_view key) = 0;
    virtual void DeleteKey(std::string_view key) = 0;
    virtual void DeleteAll() = 0;
    virtual std::vector<std::string> GetAllKeys() = 0;
};
// Pairs of a key and a record. Changes stay in memory until someone calls Save.
struct IFullDataStorage : IDataStorage {
    Event<IFullDataStorage&> OnDataChanged;
    virtual void Set(std::string_view key, Stored value) = 0;
    virtual Stored Get(std::string_view key) = 0;
    virtual Stored GetAs(std::string_view key, const std::function<bool(const Record&)>& fits, const std::type_info& wanted) = 0;
    template<class T> std::shared_ptr<T> Get(std::string_view key)
    {
        return std::dynamic_pointer_cast<T>(GetAs(key, [](const Record& r) { if constexpr (std::is_same_v<T, Record>) return true; else return dynamic_cast<const T*>(&r) != nullptr; }, typeid(T)));
    }
    virtual void Save() = 0;
    virtual void Load() = 0;
    virtual std::string ToString() const = 0;              // names it in logs and in the storage manager

    // Records were lost, or the file could not be read: what is here is less than there was and must not count as progress.
    // Stays so over later starts, until the storage is emptied, its file is replaced, or someone who knows better says SetDamaged(false).
    virtual bool WasDamaged() { return false; }
    virtual void SetDamaged(bool) {}
    // False for a file that exists and can't be read: it is left as it is, and all changes end with this run
    virtual bool CanBeWritten() const { return true; }
    virtual void DeleteSetAside() {}                       // the damaged files that stand beside, with all that can still be read in them
};

template<class T> struct Wrapper : Record { T wrapped{}; };
struct StringWrapper : Wrapper<std::string> {};            // how a text is stored

// What a save file holds
struct DataPersistenceObjectModel : Record {
    TextMap<Stored> _data;
    std::vector<std::string> dataKeys;                     // filled only for writing and reading
    std::vector<Stored> dataValues;
    bool shouldRecreateDictionary = false;
    void OnBeforeSerialize();
    void OnAfterDeserialize() { shouldRecreateDictionary = _data.empty(); }        // one form of JSON fills the table itself
    TextMap<Stored>& GetData();
    // What is left of a damaged file. It stands among the records, so that every copy of the file tells it.
    static constexpr const char* DamageMark = "(damaged)";
    bool WasDamaged() { return GetData().Has(DamageMark); }
    void SetDamaged(bool damaged);
    void RecreateDictionary();                             // a key that stands twice fails
};

struct IObjectFileStorer {
    using ContentCallback = std::function<void(const std::string&)>;
    virtual ~IObjectFileStorer() = default;
    virtual void SaveObject(const DataPersistenceObjectModel& model, const ContentCallback& contentCallback) = 0;
    virtual std::shared_ptr<DataPersistenceObjectModel> LoadObject() = 0;
    virtual std::shared_ptr<DataPersistenceObjectModel> LoadReadable() = 0;        // each record that can be read by itself
    virtual std::string SetAside() = 0;                    // a file that can't be read; answers its new name
    virtual void DeleteSetAside() = 0;
    virtual std::string ToString() const = 0;
};
class ObjectFileStorer : public IObjectFileStorer {
public:
    ObjectFileStorer(std::shared_ptr<ITextSerializor> serializer, Files::Path path, bool enableStreaming = false);
    Files::Path GetPath(bool CreateIfNecessary) const;     // makes its folder if asked
    void SaveObject(const DataPersistenceObjectModel& model, const ContentCallback& contentCallback) override;
    std::shared_ptr<DataPersistenceObjectModel> LoadObject() override;
    std::shared_ptr<DataPersistenceObjectModel> LoadReadable() override;
    std::string SetAside() override;
    void DeleteSetAside() override;
    std::string ToString() const override { return "ObjectFileStorer: " + path.string(); }
private:
    std::shared_ptr<ITextSerializor> serializer;
    Files::Path path;
    bool enableStreaming;
};

// A whole store in memory, saved as one file
class FileBaseDataStorage : public Shared, public IFullDataStorage {
public:
    explicit FileBaseDataStorage(std::shared_ptr<IObjectFileStorer> ofs) : ofs(std::move(ofs)) {}
    std::function<void(IFullDataStorage&, const std::string&)> OnDataSaved;        // with the text that was written
    std::function<void(DataPersistenceObjectModel&, const char*)> OnCheckConsistency;

    void SetString(std::string_view key, std::string value) override;
    std::string GetString(std::string_view key, std::string defaultValue) override;
    bool HasKey(std::string_view key) override { return model->GetData().Has(key); }
    void DeleteKey(std::string_view key) override;
    void DeleteAll() override;
    std::vector<std::string> GetAllKeys() override;
    void Set(std::string_view key, Stored value) override;
    using IFullDataStorage::Get;
    Stored Get(std::string_view key) override;
    Stored GetAs(std::string_view key, const std::function<bool(const Record&)>& fits, const std::type_info& wanted) override;
    void Save() override;
    void Load() override;
    std::string ToString() const override { return "FileBaseDataStorage: " + ofs->ToString(); }
    bool WasDamaged() override { return unreadable || model->WasDamaged(); }
    void SetDamaged(bool damaged) override;
    bool CanBeWritten() const override { return !unreadable; }
    void DeleteSetAside() override { ofs->DeleteSetAside(); }
    void NotifyModelChanged() { OnDataChanged(*this); }    // a stored record was changed in place
private:
    void Recover(const std::string& reason);
    Stored Reload(std::string_view cause, const std::function<bool(const Record&)>& fits, int remainingRetries);
    std::shared_ptr<DataPersistenceObjectModel> model = std::make_shared<DataPersistenceObjectModel>();
    std::map<std::string, Stored, std::less<>> nonPersistedModelSets;               // since the last save
    std::shared_ptr<IObjectFileStorer> ofs;
    bool unreadable = false;
};

class MemoryDataStorage : public Shared, public IFullDataStorage, public IDisposable {
public:
    void SetString(std::string_view key, std::string value) override;
    std::string GetString(std::string_view key, std::string defaultValue) override;
    bool HasKey(std::string_view key) override { return memory.Has(key); }
    void DeleteKey(std::string_view key) override { memory.Remove(key); }
    void DeleteAll() override { memory.clear(); }
    std::vector<std::string> GetAllKeys() override;
    void Set(std::string_view key, Stored value) override { memory[key] = std::move(value); }
    using IFullDataStorage::Get;
    Stored Get(std::string_view key) override;
    Stored GetAs(std::string_view key, const std::function<bool(const Record&)>& fits, const std::type_info& wanted) override;
    void Save() override {}
    void Load() override {}
    void Dispose() override { memory.clear(); }
    std::string ToString() const override { return "MemoryDataStorage"; }
private:
    TextMap<Stored> memory;
};
}
