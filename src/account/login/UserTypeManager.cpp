/*
 * Keeps the current user type, tells the observers of it and stores it for the next start. The
 * constructor announces a first type, and Initialize then replaces it with the stored one, if
 * there is one, and announces again.
 */
#include "account/login/UserTypeManager.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Login {
UserTypeManager::UserTypeManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage, std::vector<std::shared_ptr<IUserTypeObserver>> observers, Controllers::UserType first)
    : dataStorage(std::move(dataStorage)), observers(std::move(observers))
{
    state->userType = first;
    Tell();
}
void UserTypeManager::Tell() { for (auto& o : observers) o->OnUserType(state->userType); }
void UserTypeManager::SetUserType(Controllers::UserType type)
{
    // Choosing the same type again neither tells nor stores anything.
    if (type == state->userType) return;
    state->userType = type;
    Tell();
    dataStorage->Set(storageKey, state);
}
void UserTypeManager::Initialize()
{
    auto stored = dataStorage->HasKey(storageKey) ? dataStorage->Get<State>(storageKey) : nullptr;
    // The stored record replaces the old object, so a pointer taken from GetState before this no
    // longer follows the manager.
    if (stored) state = stored;
    else dataStorage->Set(storageKey, state);              // or another build, which begins with another type, would take who is logged in for one
    Tell();
}
using State_ = UserTypeState;
DESCRIBE(State_, Record) { FIELDS(userType) }
}
