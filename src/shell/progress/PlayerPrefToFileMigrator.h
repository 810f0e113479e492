#pragma once
#include "framework/persistence/DataPersistence.h"
#include "framework/persistence/DataStorageManager.h"

namespace Veltrix::Duvorov::Storage {
// Earlier versions kept everything among the device's preferences: moves it into today's save files, once.
// What can't be moved stays where it is, and is tried again at the next start.
class PlayerPrefToFileMigrator {
public:
    void TryMigrate();
private:
    using SaveFile = AccountServices::Storage::FileBaseStorageWithId;
    void MigrateAppInfos();
    void MigratePreferences();
    void MigrateSlot(const std::string& slot);
    void FillSlot(SaveFile& save, const std::string& slot);
    int Number(const std::string& key, int other);         // one that is none is told and replaced
    Nimbal::Persistence::DataPersistence old{"Nimbal_DATA/"};
};
}
namespace Veltrix::Duvorov {
// Before any storage is read
struct AppStorageMigrationInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
