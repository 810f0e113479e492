#include "framework/diagnostics/ApplicationLogger.h"
#include "engine/base/Events.h"
#include "engine/base/Format.h"

namespace Veltrix::Diagnostics::Logs {
ApplicationLogger::ApplicationLogger(std::vector<std::shared_ptr<ILogAppender>> appenders, Settings s) : settings(s), logAppenders(std::move(appenders)), defer(s.defer)
{
    listening = ::Log::Written() += [this](const LogEntry& entry) { OnLogMessageReceived(entry); };
}
void ApplicationLogger::OnLogMessageReceived(const LogEntry& entry)
{
    if (defer) return deferBuffer.push_back(entry);
    for (auto& appender : std::vector(logAppenders)) appender->Log(entry.text, entry.stackTrace, entry.type);
}
Task<> ApplicationLogger::ProcessDeferredLogs()
{
    if (!std::exchange(defer, false)) co_return;
    if (settings.deferExtraFrame) co_await NextFrame();
    for (auto& entry : std::exchange(deferBuffer, {})) OnLogMessageReceived(entry);
}

// ---- the file ------------------------------------------------------------------------------------------
FileLogger::FileLogger(Settings s) : settings(std::move(s))
{
    auto& path = settings.filePath;
    if (!path.has_extension()) throw std::invalid_argument("file path must contain an extension");
    filePreviousPath = path.parent_path() / (path.stem().string() + "-prev" + path.extension().string());
}
void FileLogger::Initialize()
{
    if (std::exchange(initialized, true)) return;
    auto folder = std::filesystem::absolute(settings.filePath).parent_path();
    Files::MakeFolder(folder);
    ::Log::Info("Initialize filelogger in : " + folder.string());
}
void FileLogger::Log(const std::string& message, const std::string& stackTrace, LogType type)
{
    static const char* const names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    try {                                                  // a logger's own failures are not logged
        Initialize();
        auto tail = type >= LogType::Log && !stackTrace.empty() ? "\nStackTrace: " + stackTrace : "";
        auto entry = "[" + ToStringUTC(DateTime::UtcNow()) + "] " + names[int(type)] + ": " + message + tail + "\n";
        if (Files::Exists(settings.filePath) && Files::Size(settings.filePath) > settings.maxSize) {
            Files::Delete(filePreviousPath);
            Files::Move(settings.filePath, filePreviousPath);
        }
        Files::AppendText(settings.filePath, entry + "\n");
    } catch (...) {}
}

// ---- in containers ----------------------------------------------------------------------------------------
void ApplicationLoggerInstaller::InstallBindings(Container& container)
{
    if (auto outer = container.TryGet<ApplicationLogger>()) return ::Log::Info("Using outer applicationLogger " + FullNameOf(*outer));
    container.Make<ApplicationLogger, IApplicationLogger>([settings = settings](Container& c) { return std::make_shared<ApplicationLogger>(c.All<ILogAppender>(), settings); }, Made::AtOnce);
    container.Get<IApplicationLogger>();                   // from now on
}
void FileLoggerInstaller::InstallBindings(Container& container)
{
    if (auto outer = container.TryGet<FileLogger>()) return ::Log::Info("Using outer fileLogger " + FullNameOf(*outer));
    container.Bind<FileLogger, ILogAppender>(std::make_shared<FileLogger>(settings));
    ApplicationLoggerInstaller({true, true}).InstallBindings(container);
}
}
namespace Nimbal::SimpleLog {
TimeTicker::Ticks TimeTicker::Now()
{
    auto ms = DateTime::Now().UnixMilliseconds();
    return {ms / 1000, int(ms % 1000)};
}
std::string NimbalDebug::ClassOf(const std::source_location& from)
{
    std::string text = from.function_name();               // "void Room::Class::Method(int)"
    text = text.substr(0, text.find('('));
    text = text.substr(text.rfind(' ') + 1);
    auto method = text.rfind("::");
    if (method == text.npos) return "{NoClass}";
    text = text.substr(0, method);
    auto scope = text.rfind("::");
    return "{" + (scope == text.npos ? text : text.substr(scope + 2)) + "}";
}
std::string NimbalDebug::CreateMessage(const std::string& level, const std::string& name, const std::string& text)
{
    auto now = TimeTicker::Now();
    return Format("{0}.{1}\t{2}:\t{3}: {4}", now.seconds, now.millis, level, name, text);
}
void NimbalDebug::LogInfo(const std::string& text, std::source_location from) { if (EnableInfo) Log::Info(CreateMessage("INFO", ClassOf(from), text)); }
}
