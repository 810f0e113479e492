#pragma once
#include "framework/persistence/DataStorage.h"

namespace Nimbal::Persistence {
// The older store: texts in the device's preferences, each store below its own prefix, with a list of its keys
class DataPersistence : public Shared, public IDataStorage {
public:
    explicit DataPersistence(std::string prefix);
    void SetString(std::string_view key, std::string value) override;
    std::string GetString(std::string_view key, std::string defaultValue = "") override;
    bool HasKey(std::string_view key) override;
    void DeleteKey(std::string_view key) override;
    void DeleteAll() override;                             // its own only
    std::vector<std::string> GetAllKeys() override;
    std::string Prefix(std::string_view key) const { return m_Prefix + std::string(key); }
    void LoadKeys();
    void SaveKeys();
    static constexpr const char* m_KeyPrefixRepo = "KEYS_DATA";
protected:
    DataPersistence() = default;
private:
    void ReadAgain() { if (isShared) LoadKeys(); }
    std::vector<std::string> m_LKeys;                      // in the order first set
    std::string m_Prefix;
    bool isShared = false;                                 // another store may have the same prefix: the stored list is the true one
};
// Without a prefix, and blind to the keys of earlier runs
struct DataPersistence2 : DataPersistence { DataPersistence2() = default; };
}
