#pragma once
#include "family/core/BackendSettings.h"
#include "family/profiles/ProfileSystemInstaller.h"
#include "family/screens/OrientationSettings.h"
#include "framework/commands/Commands.h"
#include "framework/diagnostics/ApplicationLogger.h"
#include "framework/diagnostics/DiagnosticsReporter.h"

namespace Tamboro::Family {
// Fits the family layer to its product
struct TamboroFamilyProductSettings : ::Settings {
    struct SerializableKeyValueStringPair { std::string Key, Value; };
    struct FileLoggerSettings { std::string filePath = "data"; int64_t maxSize = 8388608; };     // a folder below that of the data; bytes
    using AnyCommand = std::shared_ptr<Veltrix::Commands::CommandAsset>;
    static constexpr const char* ResourcePath = "TamboroFamilyProductSettings";

    std::string tamboroAppName;                            // on the family's platform
    std::shared_ptr<Backend::BackendSettings> backendSettings;
    std::shared_ptr<TamboroFamily::Profiles::ProfileSystemInstaller> profileSystemInstaller;
    AnyCommand clearGameDataCommand, clearDataCommand, logoutCommand;              // the second one runs when a session is wiped
    bool showAppsHubAtStart = false, logoutEnabled = false, deleteAccountEnabled = false;
    int32_t sessionsBeforeShowingAppsHub = 0;
    AnyCommand beforeShowUIModalCommand, afterClosingUIModalCommand;
    OrientationSettings orientationSettings;
    std::string amplitudeProductionAPIKey, amplitudeExperimentalAPIKey;
    std::vector<SerializableKeyValueStringPair> xTamboroTrackingParameters;
    std::string oauthClientIdMobile, oauthRedirectUriMobile;
    bool quickGameProfileOnFocusEnabled = false;
    std::vector<std::string> quickMenuLauncherUnaffectedScenes;
    std::string googleAuthIOSReverseClientId, googleAuthIOSClientId, googleAuthWebClientId;
    std::string helpPage;                                  // for parents; its address goes on with the language
    Veltrix::Diagnostics::Reports::DiagnosticsReporter::Settings diagnosticsReporterSettings;
    Veltrix::Diagnostics::Reports::DiagnosticsFolderReportBuilder::Settings diagnosticsFolderReportBuilderSettings;
    bool loggerEnabled = false;
    Veltrix::Diagnostics::Logs::ApplicationLogger::Settings applicationLoggerSettings;
    FileLoggerSettings fileLoggerSettings;

    static std::shared_ptr<TamboroFamilyProductSettings> Load();       // or null
    std::shared_ptr<TamboroFamilyProductSettings> Copy() const;        // to be changed in a run, with all that it names
    Family::BackendEnvironment BackendEnvironment() const { return backendSettings->backendEnvironment; }
    void SetBackendEnvironment(Family::BackendEnvironment environment) { backendSettings->SetBackendEnvironment(environment); }
    const std::string& AmplitudeAPIKey() const { return BackendEnvironment() == Family::BackendEnvironment::production ? amplitudeProductionAPIKey : amplitudeExperimentalAPIKey; }
    const std::string& XTamboroTracking();                 // goes with each request to the family service
    static std::string GetDeviceType();                    // "tablet" or "phone"
    static float DeviceDiagonalSizeInInches();
private:
    std::string xTamboroTracking;
};
}
