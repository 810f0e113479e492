#pragma once
#include "cloud/profiles/ProfileManagerStorer.h"
#include "framework/persistence/DataStorageManager.h"

namespace Veltrix::AccountServices::Profiles {
// Keeps the profiles of this device in the accounts' file. Changes are written at once: a class that was typed in outlives an
// app that is killed.
class ProfileManagerStorer : public Tamboro::Profiles::Storage::ProfileManagerStorer {
    using Base = Tamboro::Profiles::Storage::ProfileManagerStorer;
public:
    ProfileManagerStorer(const std::shared_ptr<Tamboro::Profiles::IProfileManager>& manager, std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage, std::shared_ptr<Storage::IDataStorageManager> storages)
        : Base(manager, std::move(storage)), storages(std::move(storages)) {}
    void Initialize() override
    {
        Base::Initialize();
        isRestored = true;
    }
    void OnNext(const std::shared_ptr<Tamboro::Profiles::ProfileManagerState>& state) override
    {
        Base::OnNext(state);
        if (isRestored) storages->PersistChanges();
    }
private:
    std::shared_ptr<Storage::IDataStorageManager> storages;
    bool isRestored = false;
};
}
