#pragma once
#include "engine/base/Container.h"
#include "engine/base/Files.h"
#include "framework/web/Authenticator.h"

// Sends support what happened on a device: save files and logs, without logins
namespace Veltrix::Diagnostics::Reports {
struct IDiagnosticReportBuilder {
    using Metadata = std::vector<std::pair<std::string, std::string>>;
    virtual ~IDiagnosticReportBuilder() = default;
    virtual Metadata GetMetadata() = 0;
    virtual std::pair<Bytes, std::string> GetData() = 0;   // the report file and its name
};
struct IDiagnosticsReporter {
    virtual ~IDiagnosticsReporter() = default;
    virtual Task<> Report(std::string message, CancellationToken token = {}, std::function<void(float)> progress = nullptr) = 0;
};

class DiagnosticsFolderReportBuilder : public IDiagnosticReportBuilder {
public:
    struct Settings {
        std::string sourceFolder;                          // below the data folder
        std::string fileNameWithoutExtension = "DiagnosticsReport";
    };
    explicit DiagnosticsFolderReportBuilder(Settings settings) : settings(std::move(settings)) {}
    Metadata GetMetadata() override;
    std::pair<Bytes, std::string> GetData() override;
    static std::vector<Files::Path> GetFilesRecursively(const Files::Path& path);  // level by level
protected:
    virtual bool StaysHere(const std::string& name) const; // its path in the source folder
    Files::Path SourceFolderPath() const { return settings.sourceFolder.empty() ? Files::DataFolder() : Files::Inside(Files::DataFolder(), settings.sourceFolder); }
    Files::Path SourceTargetFile() const { return Files::DataFolder() / (settings.fileNameWithoutExtension + ".zip"); }
    Settings settings;
};

struct DiagnosticsReporterException : Failure {
    DiagnosticsReporterException(const std::string& message, int64_t statusCode, std::exception_ptr inner) : Failure(message, inner), StatusCode(statusCode) {}
    int64_t StatusCode;
};
struct DiagnosticsReporterNetworkException : DiagnosticsReporterException { using DiagnosticsReporterException::DiagnosticsReporterException; };

class DiagnosticsReporter : public Shared, public IDiagnosticsReporter, public Nimbal::Backend::Authenticator::IAuthenticable {
public:
    struct Settings { std::string endPoint; };
    using Signer = Nimbal::Backend::Authenticator::IAuthenticator;
    DiagnosticsReporter(Settings settings, std::shared_ptr<IDiagnosticReportBuilder> reportBuilder) : settings(std::move(settings)), reportBuilder(std::move(reportBuilder)) {}
    std::shared_ptr<Signer> Authenticator() const override { return authenticator; }
    void SetAuthenticator(std::shared_ptr<Signer> signer) override { authenticator = std::move(signer); }
    Task<> Report(std::string message, CancellationToken token, std::function<void(float)> progress) override;
    virtual WebHeaders AuthorizationHeaders() const;
    static std::exception_ptr ParseBackendException(std::exception_ptr webFailure);
private:
    Settings settings;
    std::shared_ptr<IDiagnosticReportBuilder> reportBuilder;
    std::shared_ptr<Signer> authenticator;
};
}
