/*
 * Sends a parent's problem report and says how it went. SendReportWithUserDialog may ask first and
 * then hands over to SendReport, which opens the modal, uploads through the reporter and shows the
 * outcome. The report builder adds the user, the profile and the backend to the report's metadata,
 * and names what must stay on the device.
 */
#include "family/diagnostics/DiagnosticsManager.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/events/TamboroEventManager.h"
#include "family/login/LoginService.h"

namespace Tamboro::Family {
using UserDialogSystem::UserChoiceDialogExtension::RequestChoice;

DiagnosticsFolderReportBuilder::Metadata DiagnosticsFolderReportBuilder::GetMetadata()
{
    // The manager and its parts may be absent, so each is checked before use and a report can
    // still be made without a login, a session or a profile.
    auto* manager = TamboroFamilyManager::Instance.get();
    auto orNone = [](std::string text) { return text.empty() ? "none" : text; };
    auto user = manager && manager->LoginAccessController ? manager->LoginAccessController->CurrentUserID() : "";
    auto data = manager && manager->Session ? manager->Session->Data->userData : nullptr;
    auto child = manager && manager->ProfileManager ? manager->ProfileManager->Current() : nullptr;
    Metadata all{{"userId", orNone(user)}, {"username", orNone(data && data->user ? data->user->username : "")}, {"profileId", child ? child->Id() : Profiles::Profile::DefaultId},
        {"backendEnv", manager && manager->Settings ? NameOf(manager->Settings->BackendEnvironment()) : "unknown"}};
    // The family's entries come first, followed by those of the base class.
    for (auto& pair : Reports::DiagnosticsFolderReportBuilder::GetMetadata()) all.push_back(pair);
    return all;
}
bool DiagnosticsFolderReportBuilder::StaysHere(const std::string& name) const
{
    // The comparison is by prefix, so names that add something to the event file's name stay here
    // as well.
    return Reports::DiagnosticsFolderReportBuilder::StaysHere(name) || name.starts_with(Events::TamboroEventManager::fileName);
}

// Unlike GetMetadata, this needs a living manager.
static std::string Text(const char* key) { return TamboroFamilyManager::Instance->LocalizeText(key); }
static Task<Quiet<bool>> Say(const char* title, const char* message, CancellationToken token, const char* cancel = nullptr)
{
    auto asked = RequestChoice(TamboroFamilyManager::Instance->UserDialogManager(), Text(title), Text(message), Text("ok"), cancel ? Text(cancel) : "", false, token);
    return Quietly(std::move(asked));
}
Task<> DiagnosticsManager::SendReport(std::string message, CancellationToken token)
{
    auto manager = TamboroFamilyManager::Instance;
    // A catch block can't contain co_await, so the handlers just note the text key and the dialog
    // follows after them. A cancelled report leaves this null and shows no error.
    const char* trouble = nullptr;
    try {
        co_await manager->ShowUIModal(this, token);
        co_await Upload(message, token);
        co_await Say("send_diagnostics_title", "send_diagnostics_success", token);
        // Listeners hear of it after the success dialog is done, not right after the upload.
        OnSendDiagnosticReport();
    }
    catch (const Cancelled&) {}
    catch (const Reports::DiagnosticsReporterNetworkException&) { trouble = "not_connected_to_internet"; }
    catch (...) {
        Log::Error("The report was not sent: " + ClassOf(std::current_exception()));
        trouble = "generic_error_unexpected_message";
    }
    if (trouble) co_await Say("generic_error_unexpected_title", trouble, token);
    co_await manager->CloseUIModal(this);                  // whoever has given up wants to play on, too
}
Task<> DiagnosticsManager::Upload(std::string message, CancellationToken token)
{
    // The spinner is held for this task alone, so it is released before SendReport shows a dialog,
    // also when the upload fails.
    Veltrix::Views::Spinners::SpinnerHold busy(TamboroFamilyManager::Instance->Spinner(), this);
    co_await reporter->Report(message, token);
}
Task<> DiagnosticsManager::SendReportWithUserDialog(std::string message, bool confirmation, CancellationToken token)
{
    if (!confirmation) co_return co_await SendReport(message, token);
    auto manager = TamboroFamilyManager::Instance;
    co_await manager->ShowUIModal(this, token);
    auto answer = co_await Say("send_diagnostics_title", "send_diagnostics_message", token, "cancel");
    // No answer counts as a no. After a yes, SendReport closes the modal; otherwise it has to be
    // closed here.
    if (answer.value.value_or(false)) co_await SendReport(message, token);
    else co_await manager->CloseUIModal(this);
}
}
