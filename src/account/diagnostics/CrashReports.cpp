/*
 * Writes the user's id and type and the current profile into the crash notes whenever they change.
 */
#include "account/diagnostics/CrashReports.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"

namespace Veltrix::AccountServices::Utilities {
// An empty value is written as "none", so that the note of an earlier user or profile does not
// remain.
static void Note(const char* key, const std::string& value) { TheBridges().crashNotes->Note(key, value.empty() ? "none" : value); }

void CrashReportMetadataUpdater::Initialize()
{
    users += loginAccessController->OnCurrentUserChanged += [this](auto& user) { OnUserChanged(user); };
    // The subscription takes a shared pointer, so this object must already be owned by one when
    // Initialize runs.
    subscription = profileManager->Subscribe(std::static_pointer_cast<CrashReportMetadataUpdater>(shared_from_this()));
    // Notes the user who was logged in before the subscription began.
    OnUserChanged(loginAccessController->CurrentUser());
}
void CrashReportMetadataUpdater::Dispose()
{
    users.Clear();
    if (subscription) subscription->Dispose();
}
void CrashReportMetadataUpdater::OnUserChanged(const Nimbal::LoginAccess::User& user)
{
    Note(useridKey, user ? user->Id() : "");
    Note(usertypeKey, user ? EnumName(KindOf<Login::Controllers::UserType>(), int(userTypeManager->UserType())) : "");
}
void CrashReportMetadataUpdater::OnNext(const std::shared_ptr<Tamboro::Profiles::ProfileManagerState>& state) { Note(currentProfileKey, state ? state->current : ""); }
}
