/*
 * Connects a profile manager with the storage: the stored state is put in first, then each state
 * that the manager tells of is written back.
 */
#include "cloud/profiles/ProfileManagerStorer.h"
#include "framework/persistence/RecoveryReads.h"

namespace Tamboro::Profiles::Storage {
using namespace Nimbal::Persistence;
namespace Recovery = Veltrix::AccountServices::Utilities::DataStorageRecoveryExtensions;

ProfileManagerStorer::ProfileManagerStorer(std::shared_ptr<IStateable<ProfileManagerState>> stateable, std::shared_ptr<IObservable<ProfileManagerState>> observable,
                                           std::shared_ptr<IFullDataStorage> storage, Settings settings)
    : stateable(std::move(stateable)), observable(std::move(observable)), storage(std::move(storage)), settings(std::move(settings)) {}
ProfileManagerStorer::ProfileManagerStorer(const std::shared_ptr<IProfileManager>& manager, std::shared_ptr<IFullDataStorage> storage)
    : ProfileManagerStorer(manager, manager, std::move(storage), Settings()) {}

void ProfileManagerStorer::Initialize()
{
    // Must come before subscribing: the manager answers a new observer with its present state at
    // once, and OnNext would write that over the stored profiles before they had been read.
    stateable->SetState(Recovery::GetOrCreateSafe<ProfileManagerState>(*storage, StorageKey()));
    subscription = observable->Subscribe(std::shared_ptr<IObserver<ProfileManagerState>>(shared_from_this(), this));   // told at once, which stores the key
}
}
