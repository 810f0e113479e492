#include "family/profiles/ProfileManagerStorer.h"
#include "engine/base/Preferences.h"
#include "engine/content/Json.h"

namespace TamboroFamily::Profiles {
void ProfileManagerStorer::Initialize()
{
    Load();
    subscription = observable->Subscribe(std::shared_ptr<Tamboro::Profiles::IObserver<ProfileManagerState>>(shared_from_this(), this));        // told at once
}
// An app that ended during a login has the children of one account, and the record of another
bool ProfileManagerStorer::IsAnothers() const
{
    auto owner = storage->GetString(OwnerKey()), user = account();
    return !owner.empty() && !user.empty() && owner != user;
}
void ProfileManagerStorer::Load()
{
    if (!storage->HasKey(storageKey) || IsAnothers()) return;
    try { stateable->SetState(std::make_shared<ProfileManagerState>(FromJson<ProfileManagerState>(storage->GetString(storageKey), JsonForm::Save))); }
    catch (const JsonError& e) { Log::Error("The stored profiles can't be read: " + std::string(e.what())); }
}
void ProfileManagerStorer::Save(const ProfileManagerState& state)
{
    storage->SetString(storageKey, ToJson(state, JsonForm::Save));
    storage->SetString(OwnerKey(), account());
    Preferences::Flush();                                  // tablets end apps without a word
}
}
