#pragma once
#include "engine/base/Events.h"
#include "framework/diagnostics/DiagnosticsReporter.h"

// Parents who have a problem can send a report of it
namespace Tamboro::Family {
namespace Reports = ::Veltrix::Diagnostics::Reports;

// Adds by their ids who is logged in and who plays; the children's names stay on the tablet
class DiagnosticsFolderReportBuilder : public Reports::DiagnosticsFolderReportBuilder {
public:
    using Reports::DiagnosticsFolderReportBuilder::DiagnosticsFolderReportBuilder;
    Metadata GetMetadata() override;
protected:
    bool StaysHere(const std::string& name) const override;
};

// Sends it, and tells how it went
class DiagnosticsManager : public Shared {
public:
    Event<> OnSendDiagnosticReport;                        // one has arrived
    explicit DiagnosticsManager(std::shared_ptr<Reports::IDiagnosticsReporter> reporter) : reporter(std::move(reporter)) {}
    Task<> SendReport(std::string message, CancellationToken token = {});          // the parent reads of a failure, the caller doesn't
    Task<> SendReportWithUserDialog(std::string message, bool confirmation = true, CancellationToken token = {});
private:
    Task<> Upload(std::string message, CancellationToken token);
    std::shared_ptr<Reports::IDiagnosticsReporter> reporter;
};
}
