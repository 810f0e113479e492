#include "framework/diagnostics/DiagnosticsReporter.h"
#include "engine/Archives.h"
#include "engine/Device.h"
#include "engine/JsonTree.h"
#include "engine/Unicode.h"
#include "framework/app/BuildEnv.h"
#include <deque>
#include <iostream>

namespace Veltrix::Diagnostics::Reports {
IDiagnosticReportBuilder::Metadata DiagnosticsFolderReportBuilder::GetMetadata()
{
    auto& build = Nimbal::Build::BuildEnv::Instance();
    return {{"version", build.GetFullVersionNumber()}, {"isEditor", Device::IsEditor() ? "True" : "False"}, {"buildProductId", build.GetBuildProductId()},
        {"bundleId", build.GetPref("BUILD_BUNDLE_ID")}, {"os", Device::SystemName()}, {"deviceModel", Device::Model()}, {"deviceName", Device::Model()},
        {"processorType", Device::Processor()}, {"systemMemorySize", std::to_string(Device::MemoryInMegabytes())}, {"graphicsMemorySize", "0"},
        {"graphicsDeviceName", Device::Graphics()}, {"graphicsDeviceVendor", ""}, {"graphicsDeviceVersion", ""}, {"graphicsDeviceType", Device::Graphics()}};
}
std::vector<Files::Path> DiagnosticsFolderReportBuilder::GetFilesRecursively(const Files::Path& path)
{
    std::vector<Files::Path> all;
    for (std::deque<Files::Path> folders{path}; !folders.empty(); folders.pop_front()) {
        try {
            for (auto& folder : Files::Folders(folders.front())) folders.push_back(folder);
            for (auto& file : Files::List(folders.front())) all.push_back(file);
        } catch (const std::exception& e) { std::cerr << e.what() << "\n"; }
    }
    return all;
}

// Save files go as copies whose login is blanked. What is not understood, or holds nothing but logins, stays here.
static bool Blank(const Files::Path& from, const Files::Path& to)
{
    JsonTree tree;
    try { tree = JsonTree::Parse(Files::ReadText(from)); } catch (const std::exception&) { return false; }
    auto values = JsonTree::List();
    for (size_t i = 0; i < tree["dataValues"].Size(); ++i) values.Add(tree["dataKeys"].At(i).Text() == "LoginAccess.Save" ? JsonTree() : tree["dataValues"].At(i));
    if (tree.Has("dataValues")) tree.Set("dataValues", values);
    Files::WriteText(to, tree.Write());
    return true;
}
std::pair<Bytes, std::string> DiagnosticsFolderReportBuilder::GetData()
{
    auto source = settings.sourceFolder.empty() ? Files::DataFolder() : Files::Inside(Files::DataFolder(), settings.sourceFolder);
    auto target = Files::DataFolder() / (settings.fileNameWithoutExtension + ".zip"), copies = Files::DataFolder() / (settings.fileNameWithoutExtension + ".copies");
    Files::Delete(target);
    Files::MakeFolder(source);
    Files::MakeFolder(copies);
    Bytes bytes;
    std::exception_ptr failure;
    try {
        std::vector<Archives::Entry> entries;
        for (auto& file : GetFilesRecursively(source)) {
            auto name = std::filesystem::relative(file, source).generic_string();
            auto kind = Unicode::Lower(file.extension().string());
            if (name.starts_with(".") || name.starts_with(copies.filename().string()) || name.find(".damaged-") != name.npos || name.starts_with("preferences") || name.starts_with("shared-logins")) continue;
            auto copy = copies / std::to_string(entries.size());
            if (kind == ".log") entries.push_back({file, name});
            else if (kind == ".json" && Blank(file, copy)) entries.push_back({copy, name});
        }
        Archives::Zip(entries, target);
        bytes = Files::Read(target);
    } catch (...) { failure = std::current_exception(); }
    Files::Delete(target);
    Files::DeleteFolder(copies);
    if (failure) std::rethrow_exception(failure);
    return {bytes, settings.fileNameWithoutExtension + ".zip"};
}

Task<> DiagnosticsReporter::Report(std::string message, CancellationToken token, std::function<void(float)> progress)
{
    auto data = reportBuilder->GetData();
    auto request = WebRequest::Post(settings.endPoint);
    WebRequest::Part file{"File", std::string(data.first.begin(), data.first.end()), data.second, "application/zip"}, text{"message", message, "", ""};
    request.parts = {file, text};
    for (auto& [key, value] : reportBuilder->GetMetadata()) request.parts.push_back({key, value, "", ""});
    if (authenticator && authenticator->CanAuthenticate()) authenticator->AuthenticateRequestHeaders(request.headers);
    request.progress = progress;
    std::exception_ptr failure;
    try { co_await Web::Send(request, token); } catch (const WebError&) { failure = ParseBackendException(std::current_exception()); }
    if (failure) std::rethrow_exception(failure);
}
std::exception_ptr DiagnosticsReporter::ParseBackendException(std::exception_ptr failure)
{
    try { std::rethrow_exception(failure); }
    catch (const NoAnswer& e) { return std::make_exception_ptr(DiagnosticsReporterNetworkException(std::string("Network Error: ") + e.what(), e.reply.status, failure)); }
    catch (const WebError& e) { return std::make_exception_ptr(DiagnosticsReporterException(e.what(), e.reply.status, failure)); }
    catch (...) { return failure; }
}
}
