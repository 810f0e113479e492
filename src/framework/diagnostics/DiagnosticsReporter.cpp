#include "framework/diagnostics/DiagnosticsReporter.h"
#include "engine/base/Archives.h"
#include "engine/device/Device.h"
#include "engine/device/Graphics.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/base/Unicode.h"
#include "framework/app/BuildEnv.h"
#include <algorithm>
#include <deque>
#include <iostream>

namespace Veltrix::Diagnostics::Reports {
// The device's name is often a child's: it stays here
IDiagnosticReportBuilder::Metadata DiagnosticsFolderReportBuilder::GetMetadata()
{
    auto& build = Nimbal::Build::BuildEnv::Instance();
    Metadata facts{{"version", build.GetFullVersionNumber()}, {"isEditor", Device::IsEditor() ? "True" : "False"}, {"buildProductId", build.GetBuildProductId()},
        {"bundleId", build.GetPref("BUILD_BUNDLE_ID")}, {"os", Device::SystemName()}, {"deviceModel", Device::Model()}, {"deviceName", ""},
        {"processorType", Device::Processor()}, {"systemMemorySize", std::to_string(Device::MemoryInMegabytes())}};
    for (auto& fact : Device::GraphicsFacts()) facts.push_back(fact);
    return facts;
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

// Without logins and the names of children, wherever they stand
static constexpr std::string_view privateKeys[] = {"LoginAccess.Save", "profileManagerState", "m_PlayerName"};
static bool IsPrivate(std::string_view key) { return std::ranges::count(privateKeys, key) > 0; }
static bool NamesPrivate(const std::string& text) { return std::ranges::any_of(privateKeys, [&](auto key) { return text.find(key) != text.npos; }); }
static JsonTree Blanked(const JsonTree& tree)
{
    auto clean = tree.Is() == JsonTree::Sort::List ? JsonTree::List() : tree.Is() == JsonTree::Sort::Object ? JsonTree::Object() : tree;
    for (auto& element : tree.Elements()) clean.Add(Blanked(element));
    for (auto& [key, value] : tree.Members()) clean.Set(key, IsPrivate(key) ? JsonTree() : Blanked(value));
    if (!tree.Has("dataKeys")) return clean;
    auto values = JsonTree::List();                        // a save file keeps its keys and values side by side
    for (size_t i = 0; i < tree["dataValues"].Size(); ++i) values.Add(IsPrivate(tree["dataKeys"].At(i).Text()) ? JsonTree() : clean["dataValues"].At(i));
    return clean.Set("dataValues", values);
}
// What may hold logins and can't be cleaned stays on the device
bool DiagnosticsFolderReportBuilder::StaysHere(const std::string& name) const
{
    auto file = Files::Path(name).filename().string();
    return name.starts_with(".") || file.starts_with("preferences.json") || file.starts_with("shared-logins.json") || file.find(".damaged-") != file.npos || file.find(".new-") != file.npos;
}
static Archives::Entry Packed(const Files::Path& file, const std::string& name, const Files::Path& copy)
{
    auto kind = Unicode::Lower(file.extension().string());
    if (kind == ".log") return {file, name};
    std::string text;
    try {
        text = Files::ReadText(file);
        auto tree = JsonTree::Parse(text);
        if (tree["dataKeys"].Size() != tree["dataValues"].Size()) return {};        // damaged: no telling which is the login
        Files::WriteText(copy, Blanked(tree).Write());
        return {copy, name};
    }
    catch (const FileError&) { return {}; }
    catch (const JsonError&) { return kind == ".json" || NamesPrivate(text) ? Archives::Entry() : Archives::Entry{file, name}; }
}
std::pair<Bytes, std::string> DiagnosticsFolderReportBuilder::GetData()
{
    auto source = SourceFolderPath(), target = SourceTargetFile(), copies = Files::DataFolder() / (settings.fileNameWithoutExtension + ".copies");
    Files::Delete(target);
    Files::DeleteFolder(copies);
    Files::MakeFolder(source);
    Bytes bytes;
    std::exception_ptr failure;
    try {
        auto files = GetFilesRecursively(source);
        Files::MakeFolder(copies);
        std::vector<Archives::Entry> entries;
        for (auto& file : files) {
            auto name = file.lexically_relative(source).generic_string();
            if (StaysHere(name)) continue;
            if (auto entry = Packed(file, name, copies / std::to_string(entries.size())); !entry.name.empty()) entries.push_back(entry);
        }
        Archives::Zip(entries, target);
        bytes = Files::Read(target);
    } catch (...) { failure = std::current_exception(); }
    Files::Delete(target);
    Files::DeleteFolder(copies);
    if (failure) std::rethrow_exception(failure);
    return {bytes, settings.fileNameWithoutExtension + ".zip"};
}

WebHeaders DiagnosticsReporter::AuthorizationHeaders() const
{
    WebHeaders headers;
    authenticator->AuthenticateRequestHeaders(headers);
    return headers;
}
Task<> DiagnosticsReporter::Report(std::string message, CancellationToken token, std::function<void(float)> progress)
{
    auto data = reportBuilder->GetData();
    auto request = WebRequest::Post(settings.endPoint);
    WebRequest::Part file{"File", std::string(data.first.begin(), data.first.end()), data.second, "application/zip"}, text{"message", message, "", ""};
    request.parts = {file, text};
    for (auto& [key, value] : reportBuilder->GetMetadata()) request.parts.push_back({key, value, "", ""});
    if (authenticator && authenticator->CanAuthenticate()) request.headers = AuthorizationHeaders();
    request.progress = progress;
    request.timeout = 60;                                  // whoever sends it looks at a spinner
    try {
        auto reply = co_await Web::Send(request, token);
        if (Web::IsPage(reply)) throw BadReply("a page answers", reply);
    } catch (const WebError&) { std::rethrow_exception(ParseBackendException(std::current_exception())); }
}
std::exception_ptr DiagnosticsReporter::ParseBackendException(std::exception_ptr failure)
{
    try { std::rethrow_exception(failure); }
    catch (const NoAnswer& e) { return std::make_exception_ptr(DiagnosticsReporterNetworkException(std::string("Network Error: ") + e.what(), e.reply.status, failure)); }
    catch (const WebError& e) { return std::make_exception_ptr(DiagnosticsReporterException(e.what(), e.reply.status, failure)); }
    catch (...) { return failure; }
}
}
