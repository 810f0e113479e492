#pragma once
#include "engine/content/Content.h"
#include "engine/objects/Scenes.h"

// Actions that flows and buttons run
namespace Veltrix::Commands {
using Progress = std::function<void(float)>;               // 0 to 1
struct ICommand {
    virtual ~ICommand() = default;
    virtual Task<> Execute(CancellationToken token = {}, Progress progress = nullptr) = 0;
};
class CommandAsset : public Settings, public Shared, public ICommand {};           // one that a file sets up

class DebugLogCommand : public Shared, public ICommand {
public:
    DebugLogCommand(std::string message, Ref<Object> context, LogType logType) : message(std::move(message)), context(context), logType(logType) {}
    Task<> Execute(CancellationToken token, Progress progress) override;
private:
    std::string message;
    Ref<Object> context;
    LogType logType;
};
class DebugLogCommandAsset : public CommandAsset {
public:
    LogType logType = LogType::Log;
    std::string message;
    void AfterReading() override { command = std::make_shared<DebugLogCommand>(message, nullptr, logType); }
    Task<> Execute(CancellationToken token, Progress progress) override { return command->Execute(std::move(token), std::move(progress)); }
private:
    std::shared_ptr<DebugLogCommand> command;
};

class LoadSceneCommand : public Shared, public ICommand {
public:
    LoadSceneCommand(std::string scene, LoadMode parameters) : scene(std::move(scene)), parameters(parameters) {}
    Task<> Execute(CancellationToken token, Progress progress) override;           // cancelling ends the wait, not the load
private:
    std::string scene;
    LoadMode parameters;
};
class LoadSceneCommandAsset : public CommandAsset {
public:
    std::string sceneName;
    LoadMode parameters = LoadMode::Single;
    void AfterReading() override { command = std::make_shared<LoadSceneCommand>(sceneName, parameters); }
    Task<> Execute(CancellationToken token, Progress progress) override { return command->Execute(std::move(token), std::move(progress)); }
private:
    std::shared_ptr<LoadSceneCommand> command;
};
}
