#include "framework/commands/Commands.h"

namespace Veltrix::Commands {
Task<> DebugLogCommand::Execute(CancellationToken, Progress)
{
    Log::Write(logType, message, context.get());
    co_return;
}
Task<> LoadSceneCommand::Execute(CancellationToken token, Progress progress)
{
    auto load = LoadScene(scene, parameters);
    while (!load->Done()) {
        if (progress) progress(load->Progress());
        co_await NextFrame(token);
    }
    co_await load->Wait(token);
    if (progress) progress(1);
}
DESCRIBE(CommandAsset, Settings) {}
DESCRIBE(DebugLogCommandAsset, CommandAsset) { FIELDS(logType, message) }
DESCRIBE(LoadSceneCommandAsset, CommandAsset) { FIELDS(sceneName, parameters) }
}
