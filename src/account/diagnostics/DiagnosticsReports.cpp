/*
 * Gathers, sends and reports on problem reports, and binds the parts that do it. A button command
 * or a deep link calls SendReport on the view controller, which may ask first, sends through the
 * reporter under a spinner and then shows how it went. The folder report builder puts ids of the
 * login and the playing profile ahead of the base metadata. The installers at the end hand
 * settings and services to these classes, so the services they ask for must be bound by the time
 * the factories run.
 */
#include "account/diagnostics/DiagnosticsReports.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"

namespace Veltrix::AccountServices::Diagnostics {
using Localization::LegacyLocalizationManager;
using Reports::DiagnosticsReporterException;
using Reports::DiagnosticsReporterNetworkException;

// Reads the three services when it is called, so a report describes the moment it is built and not
// the moment this builder was made. With nobody logged in and nobody playing, both ids read
// "none", while userType still names the manager's current value.
DiagnosticsFolderReportBuilder::Metadata DiagnosticsFolderReportBuilder::GetMetadata()
{
    auto user = loginAccessController->CurrentUser();
    auto playing = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*profileSessionManager);
    auto userType = EnumName(KindOf<Login::Controllers::UserType>(), int(userTypeManager->UserType()));
    Metadata all{{"userId", user ? user->Id() : "none"}, {"userType", userType}, {"currentProfile", playing ? playing->Profile()->Id() : "none"}};
    // The base pairs are appended after the three above and nothing is merged, so a key used by
    // both would appear twice.
    for (auto& pair : Reports::DiagnosticsFolderReportBuilder::GetMetadata()) all.push_back(pair);
    return all;
}

// Takes localization keys, not texts. Without a cancel key the dialog's cancel field keeps its
// default, which is how the result dialogs get by with a single button text.
static UserDialog::DialogRequest Dialog(const char* message, const char* ok, const char* cancel = nullptr)
{
    UserDialog::DialogRequest dialog;
    dialog.title = LegacyLocalizationManager::Get("Veltrix.DiagnosticsReporter.ButtonTitle");
    dialog.message = LegacyLocalizationManager::Get(message);
    dialog.ok = LegacyLocalizationManager::Get(ok);
    if (cancel) dialog.cancel = LegacyLocalizationManager::Get(cancel);
    return dialog;
}
Task<> DiagnosticsReporterViewController::SendReport(std::string message, bool confirmation, CancellationToken cancellationToken)
{
    using UserDialog::UserChoiceDialogExtension::RequestChoice;
    // Kept apart from the linked token because later steps must tell Dispose from the caller's
    // cancellation.
    auto own = cancellationTokenSource.Token();
    auto token = CancellationSource::Linked({cancellationToken, own}).Token();
    if (confirmation) {
        auto question = Dialog("Veltrix.DiagnosticsReporter.PopupTitle", "Veltrix.Yes", "Veltrix.No");
        auto answer = co_await Quietly(RequestChoice(userDialogManager, question, token));
        // The cancelled flag is tested first, so the value is read only when there was an answer.
        // Cancelling and answering no both end here without a report.
        if (answer.cancelled || !*answer.value) co_return;
    }
    // Stays null on success, otherwise holds the key of the message to show. The handlers below
    // only note the key, since co_await is not allowed inside a catch handler. Exceptions of other
    // types leave this method.
    const char* trouble = nullptr;
    // The spinner hold lives inside the try block, so it is destroyed before a handler runs and
    // before the result dialog is requested.
    try {
        ::Veltrix::Views::Spinners::SpinnerHold busy(Ref(spinnerView.get()), this);
        co_await diagnosticsReporter->Report(message, token);
    }
    catch (const DiagnosticsReporterNetworkException&) { trouble = "Veltrix.Dialog.NoConnexion.Message"; }
    catch (const DiagnosticsReporterException&) { trouble = "Veltrix.Dialog.SomethingWrong.Message"; }
    // After Dispose a failure is dropped without a dialog. A success is still confirmed.
    if (trouble && own.IsCancelled()) co_return;
    auto result = Dialog(trouble ? trouble : "Veltrix.DiagnosticsReporter.Confirm", "Veltrix.Ok");
    // A failure dialog closes with either token. The confirmation follows the caller's token
    // alone, so disposing this controller in response to the event below doesn't take it away.
    auto shown = Quietly(RequestChoice(userDialogManager, result, trouble ? token : cancellationToken));
    // Raised while the confirmation may still be open. Only the failure path waits for its dialog,
    // so on success the task can finish before the user presses the button.
    if (!trouble) OnSendDiagnosticReport();
    if (trouble) co_await shown;
}
// With accessControl set, the teacher access request must succeed before anything is sent;
// otherwise the confirmation in SendReport is the only question.
Task<> DiagnosticsReporterMonoCommand::SendAsync()
{
    auto controller = Services().Get<DiagnosticsReporterViewController>();
    if (accessControl) {
        auto access = co_await Quietly(Services().Get<TeacherAccess::TeacherModeViewController>()->RequestAccess(Token()));
        // The component can go away during the wait, so its token is checked before object() is
        // used.
        if (access.cancelled || Token().IsCancelled()) co_return;
    }
    auto* scene = object().InScene();
    // No token is passed, so a report once begun doesn't depend on this component. In a scene
    // named "MainMenu" the message is "Sent from MainMenu"; without a scene the name is left
    // blank.
    Detach(controller->SendReport("Sent from " + (scene ? scene->name : ""), true));
}

std::string DiagnosticsReporterDeepLinker::Link() { return Device::BuildValue("BUILD_CUSTOM_URI_SCHEME") + "://diagnostics"; }
void DiagnosticsReporterDeepLinker::OnDeepLinkActivated(const std::string& url)
{
    if (url == Link()) Detach(diagnosticsReporterViewController->SendReport("Send report from deep link", true));
}

// ---- what the root binds -----------------------------------------------------------------------------------
namespace Installers {
// The factories capture copies of the settings, so they don't refer back to this installer when
// they run.
void DiagnosticsScriptableInstaller::InstallBindings(Container& container)
{
    container.Make<Reports::IDiagnosticReportBuilder>([settings = reportBuilderSettings](Container& c) {
        return std::make_shared<DiagnosticsFolderReportBuilder>(settings, c.Get<Nimbal::LoginAccess::ILoginAccessController>(), c.Get<Login::IUserTypeManager>(), c.Get<Tamboro::Profiles::Session::IProfileSessionManager>());
    });
    // One factory serves three types, so code that handles IAuthenticable objects can reach the
    // reporter without knowing of diagnostics.
    container.Make<Reports::IDiagnosticsReporter, Reports::DiagnosticsReporter, Nimbal::Backend::Authenticator::IAuthenticable>([settings = reporterSettings](Container& c) {
        return std::make_shared<Reports::DiagnosticsReporter>(settings, c.Get<Reports::IDiagnosticReportBuilder>());
    });
    container.Make<DiagnosticsReporterViewController>([](Container& c) {
        return std::make_shared<DiagnosticsReporterViewController>(c.Get<Reports::IDiagnosticsReporter>(), c.Get<UserDialog::IUserDialogManager>(), c.Get<::Veltrix::Views::Spinners::SpinnerView>());
    });
}
void DiagnosticsReporterDeepLinkInstaller::InstallBindings(Container& container)
{
    // On other platforms no listener is bound here at all, so there is nothing to switch off
    // later.
    if (Device::Kind() != Platform::Android && Device::Kind() != Platform::Ios) return;
    container.Make<IDeepLinkListener>([](Container& c) { return std::make_shared<DiagnosticsReporterDeepLinker>(c.Get<DiagnosticsReporterViewController>()); });
}
using BuilderSettings_ = Reports::DiagnosticsFolderReportBuilder::Settings;
using ReporterSettings_ = Reports::DiagnosticsReporter::Settings;
DESCRIBE(BuilderSettings_) { FIELDS(sourceFolder, fileNameWithoutExtension) }
DESCRIBE(ReporterSettings_) { FIELDS(endPoint) }
DESCRIBE(DiagnosticsScriptableInstaller, AccountServices::Installers::StandaloneScriptableInstaller) { FIELDS(reportBuilderSettings, reporterSettings) }
}
DESCRIBE(DiagnosticsReporterMonoCommand, Component) { FIELDS(accessControl) METHOD(Send) }
}
namespace Veltrix::AccountServices::Installers {
void FileLoggerScriptableInstaller::InstallBindings(Container& container)
{
    // The default name applies only to an empty filePath; both cases are resolved against the data
    // folder.
    auto file = Files::Inside(Files::DataFolder(), filePath.empty() ? "data/debugger.log" : filePath);
    ::Veltrix::Diagnostics::Logs::FileLoggerInstaller({file, maxSize}).InstallBindings(container);
}
DESCRIBE(FileLoggerScriptableInstaller, StandaloneScriptableInstaller) { FIELDS(filePath, maxSize) }
}
