/*
 * Loads, saves and deletes the record of the family's account, kept as JSON under one key. Read
 * treats empty text as an error, like damaged text; Load answers either with an empty record and
 * sets isDamaged, which the next Save or good Load clears. Listeners learn of the user through
 * OnUserIdModified, from Save only when the user differs from the stored one.
 */
#include "family/core/Session.h"
#include "engine/base/Hashes.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/content/Json.h"

namespace Tamboro::Family {
void SessionData::GenerateDefaultUserId() { defaultUserId = "auto_" + Hashes::NewId(); }
std::string SessionData::ToString() const
{
    auto shown = *this;
    // The copy shares the token with the session, so the pointer is dropped here rather than the
    // token behind it emptied.
    shown.token = nullptr;
    shown.deviceSecret = shown.idToken = "";
    return ToJson(shown, JsonForm::Save, true);
}

static std::shared_ptr<SessionData> Read(const std::string& text)
{
    if (text.empty()) throw JsonError("it is empty");      // else it would count as that of another back end, and all would go
    return std::make_shared<SessionData>(FromJson<SessionData>(text, JsonForm::Save));
}

// Nobody can be subscribed yet, so the event of this first Load reaches no one.
Session::Session(std::shared_ptr<Nimbal::Persistence::IDataStorage> storage) : Storage(std::move(storage)) { Load(); }
void Session::Load()
{
    if (!Storage->HasKey(storageKey)) return;
    try {
        Data = Read(Storage->GetString(storageKey));
        isDamaged = false;
    } catch (const JsonError& e) {
        Log::Warning("The stored session can't be read: " + std::string(e.what()));
        Data = std::make_shared<SessionData>();
        isDamaged = true;
    }
    OnUserIdModified(Data->userId());
}
void Session::Save()
{
    bool isSameUser = false;
    // Has to run before SetString, which overwrites the record to compare with. Stored text that
    // can't be read counts as another user.
    try { isSameUser = Read(Storage->GetString(storageKey))->userId() == Data->userId(); } catch (const JsonError&) {}
    if (!isSameUser) OnUserIdModified(GetUserId());
    Storage->SetString(storageKey, ToJson(*Data, JsonForm::Save));
    Preferences::Flush();
    isDamaged = false;
}
void Session::Delete()
{
    Data = std::make_shared<SessionData>();
    Storage->DeleteAll();
    Preferences::DeleteSetAside();                         // there its tokens may stand, too
    OnUserIdModified(Data->userId());
}
std::string Session::GetUserId() const
{
    auto user = Data->userId();
    return user.empty() ? Data->defaultUserId : user;
}
DESCRIBE(SessionData) { FIELDS(defaultUserId, token, deviceSecret, idToken, backendEnvironment, sessionCount, userData) }
}
