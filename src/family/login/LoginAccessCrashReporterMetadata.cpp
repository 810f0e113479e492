/*
 * Writes the id of the current account into the crash notes, once at the start and again whenever
 * the user changes.
 */
#include "family/login/LoginAccessCrashReporterMetadata.h"
#include "engine/device/Device.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family::Login {
static void Note(const std::string& user) { TheBridges().crashNotes->Note("userid", user); }
void LoginAccessCrashReporterMetadata::Start()
{
    if (!TamboroFamilyManager::Instance) return;
    auto login = TamboroFamilyManager::Instance->LoginAccessController;
    // The event tells later changes only.
    Note(login->CurrentUserID());
    login->OnCurrentUserChanged().Add(this, Note);
}
DESCRIBE(LoginAccessCrashReporterMetadata, Component) {}
}
