/*
 * Declares the report builder, the controller that runs a report from question to result, and two
 * ways to start it: a component for buttons and a listener for deep links. Both starters go
 * through the controller's SendReport, so the question, spinner and result dialogs are the same
 * for each. The controller holds a cancellation source that Dispose triggers, which stops a report
 * in progress. The installer structs carry the settings and bind these classes into a container.
 */
#pragma once
#include "account/diagnostics/DeepLinkManager.h"
#include "account/teacher/TeacherModeViewController.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileSessions.h"
#include "framework/diagnostics/ApplicationLogger.h"
#include "framework/diagnostics/DiagnosticsReporter.h"
#include "framework/persistence/DataStorageManager.h"
#include "framework/views/Spinners.h"
#include "menus/dialogs/IUserDialogManager.h"
#include "shell/layers/AccountContracts.h"

// Whoever has a problem can send a report of it
namespace Veltrix::AccountServices::Diagnostics {
namespace Reports = ::Veltrix::Diagnostics::Reports;

// Adds by their ids who is logged in and who plays
class DiagnosticsFolderReportBuilder : public Reports::DiagnosticsFolderReportBuilder {
public:
    using Sessions = Tamboro::Profiles::Session::IProfileSessionManager;
    // The settings go to the base builder; the three services are shared and are not queried until
    // GetMetadata.
    DiagnosticsFolderReportBuilder(Settings settings, std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController, std::shared_ptr<Login::IUserTypeManager> userTypeManager, std::shared_ptr<Sessions> profileSessionManager)
        : Reports::DiagnosticsFolderReportBuilder(std::move(settings)), loginAccessController(std::move(loginAccessController)), userTypeManager(std::move(userTypeManager)), profileSessionManager(std::move(profileSessionManager)) {}
    Metadata GetMetadata() override;
private:
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccessController;
    std::shared_ptr<Login::IUserTypeManager> userTypeManager;
    std::shared_ptr<Sessions> profileSessionManager;
};

// Asks, sends, and tells how it went
class DiagnosticsReporterViewController : public Shared, public IDisposable {
public:
    // Raised after a report was sent without an exception, never after a refusal or a failure.
    Event<> OnSendDiagnosticReport;
    DiagnosticsReporterViewController(std::shared_ptr<Reports::IDiagnosticsReporter> diagnosticsReporter, std::shared_ptr<UserDialog::IUserDialogManager> userDialogManager,
        std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView)
        : diagnosticsReporter(std::move(diagnosticsReporter)), userDialogManager(std::move(userDialogManager)), spinnerView(std::move(spinnerView)) {}
    // With confirmation false the report goes out at once, but the result dialog still appears.
    // The token is the caller's own way to stop it, in addition to Dispose.
    Task<> SendReport(std::string message, bool confirmation, CancellationToken cancellationToken = {});
    // Cancels the question, the sending and a failure dialog, which all listen to this source. The
    // confirmation after a success doesn't.
    void Dispose() override { cancellationTokenSource.Cancel(); }
private:
    Task<bool> Say(std::string text, CancellationToken token);
    std::shared_ptr<Reports::IDiagnosticsReporter> diagnosticsReporter;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialogManager;
    std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView;
    // Nothing renews this source, so a call to SendReport after Dispose starts with a token that
    // is already cancelled.
    CancellationSource cancellationTokenSource;
};
// For a button
class DiagnosticsReporterMonoCommand : public Component {
    DESCRIBED(DiagnosticsReporterMonoCommand)
public:
    bool accessControl = false;                            // only with the teachers' code
    // Returns at once; the work goes on detached, so the button gets no result back.
    void Send() { Detach(SendAsync()); }
private:
    Task<> SendAsync();
};
// The app's own link "://diagnostics" asks for a report
class DiagnosticsReporterDeepLinker : public IDeepLinkListener {
public:
    // Shares ownership of the controller, which therefore lives at least as long as this listener.
    explicit DiagnosticsReporterDeepLinker(std::shared_ptr<DiagnosticsReporterViewController> controller) : diagnosticsReporterViewController(std::move(controller)) {}
    void OnDeepLinkActivated(const std::string& url) override;
    // Built from the app's own scheme on each call, and used by OnDeepLinkActivated for the
    // comparison.
    static std::string Link();
private:
    std::shared_ptr<DiagnosticsReporterViewController> diagnosticsReporterViewController;
};

namespace Installers {
// Binds builder, reporter and view controller together, since each of the last two asks the
// container for what the one before provides.
struct DiagnosticsScriptableInstaller : AccountServices::Installers::StandaloneScriptableInstallerFor<Reports::IDiagnosticsReporter> {
    Reports::DiagnosticsFolderReportBuilder::Settings reportBuilderSettings;
    Reports::DiagnosticsReporter::Settings reporterSettings;
    void InstallBindings(Container& container) override;
};
// Only where links open apps
struct DiagnosticsReporterDeepLinkInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
}
namespace Veltrix::AccountServices::Installers {
// Turns filePath into a full path and leaves the rest to FileLoggerInstaller, which receives
// maxSize unchanged.
struct FileLoggerScriptableInstaller : StandaloneScriptableInstallerFor<::Veltrix::Diagnostics::Logs::FileLogger> {
    std::string filePath;                                  // below the data folder; else "data/debugger.log"
    int64_t maxSize = 1048576;
    void InstallBindings(Container& container) override;
};
}
