/*
 * Gives products ready answers for a cloud that can't be used: each of the two dialogs starts
 * SayAndQuit with its own text key and returns at once, while the alert and the end of the app
 * follow in the detached task.
 */
#include "family/core/utilities/TamboroFamilySynchronizerDefaults.h"
#include "family/core/TamboroFamilyManager.h"
#include "framework/app/AppQuitUtility.h"

namespace Tamboro::Family::Synchronization {
const std::vector<std::string> TamboroFamilySynchronizerDefaults::OnApplicationResumedBlacklist{"TamboroFamilyAppsHub", "TamboroFamilyIntro", "TamboroFamilyGameMenu", "TamboroFamilyQuickGameMenu"};

// The key is taken by value because the task runs on after its caller has returned.
static Task<> SayAndQuit(std::string key)
{
    auto& manager = *TamboroFamilyManager::Instance;
    // Waiting here keeps the app open until the alert has been answered.
    co_await UserDialogSystem::UserChoiceDialogExtension::RequestAlert(manager.UserDialogManager(), manager.LocalizeText(key), manager.LocalizeText("ok"));
    Veltrix::AccountServices::Utilities::Quit::AppQuitUtility::Quit();
}
void TamboroFamilySynchronizerDefaults::DisplayOutdatedClientDialog() { Detach(SayAndQuit("cloudstorage_outdated_client_popup_message")); }
void TamboroFamilySynchronizerDefaults::DisplayMandatorySynchronizationFailedPopup() { Detach(SayAndQuit("cloudstorage_mandatory_synchronization_failed")); }
}
