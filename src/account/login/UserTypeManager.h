/*
 * Declares the holder of the user type, its stored record and the interface through which others
 * hear of it. Reading goes straight to the record in memory; storage is touched only by Initialize
 * and SetUserType.
 */
#pragma once
#include "framework/persistence/DataStorage.h"
#include "framework/persistence/IStateable.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::Login {
using Controllers::UserType;
// Expect repeated calls with the same type, as construction and Initialize both announce whatever
// is current.
struct IUserTypeObserver { virtual ~IUserTypeObserver() = default; virtual void OnUserType(UserType userType) = 0; };

struct UserTypeState : Record {                            // UserTypeManager::State, as it is stored
    Controllers::UserType userType = Controllers::UserType::Teacher;
    bool operator==(const UserTypeState& o) const { return userType == o.userType; }
};
// Whether a pupil, a teacher or a parent uses this device; remembered over log-outs and starts
class UserTypeManager : public Shared, public IUserTypeManager, public IInitializable, public Nimbal::Persistence::IStateable<UserTypeState> {
public:
    using State = UserTypeState;
    // With another key the stored types would no longer be found, and devices would begin with the
    // constructor's type again.
    static constexpr const char* storageKey = "UserType";
    // The list of observers is fixed here, and they are called before the constructor returns.
    UserTypeManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage, std::vector<std::shared_ptr<IUserTypeObserver>> observers, Controllers::UserType first = Controllers::UserType::Teacher);
    Controllers::UserType UserType() const override { return state->userType; }
    void SetUserType(Controllers::UserType type) override;
    void Initialize() override;                            // the stored one
    void SetState(std::shared_ptr<State> newState) override { state->userType = newState->userType; }  // tells and stores nothing
    // Hands out the live record, not a copy: whoever writes to it changes UserType() without the
    // observers hearing of it.
    std::shared_ptr<State> GetState() override { return state; }
private:
    void Tell();
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage;
    std::vector<std::shared_ptr<IUserTypeObserver>> observers;
    std::shared_ptr<State> state = std::make_shared<State>();
};
}
