#pragma once
#include "engine/base/Container.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/content/Types.h"
#include <source_location>

namespace Veltrix::Diagnostics::Logs {
struct ILogAppender {
    virtual ~ILogAppender() = default;
    virtual void Log(const std::string& message, const std::string& stackTrace, LogType logType) = 0;
};
struct IApplicationLogger : IInitializable, IDisposable {};

// Passes all that is logged on to its appenders; may hold it back until its owner is set up
class ApplicationLogger : public Shared, public IApplicationLogger {
public:
    struct Settings { bool defer = false, deferExtraFrame = true; };
    ApplicationLogger(std::vector<std::shared_ptr<ILogAppender>> logAppenders, Settings settings);
    void Initialize() override { Detach(ProcessDeferredLogs()); }
    void Dispose() override { listening.End(); }
    Task<> ProcessDeferredLogs();
    const std::vector<std::shared_ptr<ILogAppender>>& LogAppenders() const { return logAppenders; }
    void OnLogMessageReceived(const LogEntry& entry);
private:
    Settings settings;
    std::vector<std::shared_ptr<ILogAppender>> logAppenders;
    std::vector<LogEntry> deferBuffer;
    bool defer;
    Slot listening;
};

// Writes the log to a file; a full one is moved aside
class FileLogger : public Shared, public ILogAppender, public IInitializable {
public:
    struct Settings { Files::Path filePath; int64_t maxSize = 1048576; };
    explicit FileLogger(Settings settings);
    void Initialize() override;
    void Log(const std::string& message, const std::string& stackTrace, LogType logType) override;
    static std::string ToStringUTC(DateTime time) { return time.IsoText(); }
private:
    Settings settings;
    Files::Path filePreviousPath;
    bool initialized = false;
};

struct ApplicationLoggerInstaller : IInstaller {
    ApplicationLogger::Settings settings;
    explicit ApplicationLoggerInstaller(ApplicationLogger::Settings settings = {}) : settings(settings) {}
    void InstallBindings(Container& container) override;
};
struct FileLoggerInstaller : IInstaller {
    FileLogger::Settings settings;
    explicit FileLoggerInstaller(FileLogger::Settings settings) : settings(std::move(settings)) {}
    void InstallBindings(Container& container) override;
};
// Lets the held messages go while a container is still being filled
struct ApplicationLoggerInitializer : IInstaller { void InstallBindings(Container& container) override { container.Get<IApplicationLogger>()->Initialize(); } };
}
namespace Nimbal::SimpleLog {
struct TimeTicker {
    struct Ticks { int64_t seconds; int millis; };
    static Ticks Now();                                    // of the local clock
};
// Lines with time, level and the class that speaks
struct NimbalDebug {
    static inline bool EnableDebug = false, EnableInfo = true;
    static void LogInfo(const std::string& text, std::source_location from = std::source_location::current());
    static std::string ClassOf(const std::source_location& from);      // "{ClassName}"
    static std::string CreateMessage(const std::string& level, const std::string& name, const std::string& text);
};
}
