/*
 * Gives tests an engine without a window and a data folder named by process id, so that test
 * programs running side by side don't share files. SetUp listens to the log before opening the
 * engine, and TearDown turns exceptions still in the log into failures. Take removes entries
 * beforehand; Kill swaps the folder.
 */
#include "support/EngineTest.h"
#include "engine/content/Content.h"
#include "engine/base/Files.h"
#include "support/SourceFolder.h"
#include <unistd.h>

std::filesystem::path TestAssets() { return SourceFolder() / "tests/assets"; }

void EngineTest::SetUp()
{
    data = std::filesystem::temp_directory_path() / ("mozzles-test-" + std::to_string(getpid()));
    std::filesystem::remove_all(data);
    log.clear();
    listening = Log::Written() += [this](const LogEntry& e) { log.push_back(e); };
    EngineOptions options;
    options.window = false;
    options.data = data;
    options.shipped = SourceFolder() / "assets";
    Engine::Open(options);
    Content::AddFolder(TestAssets());
}
void EngineTest::TearDown()
{
    Engine::Reset();
    Engine::Close();
    // Ended after Close, so that an exception logged while closing still fails the test.
    listening.End();
    for (auto& e : log) if (e.type == LogType::Exception) ADD_FAILURE() << "in the log: " << e.text;
    std::filesystem::remove_all(data);
}
void EngineTest::Kill()
{
    auto left = data;
    left += "-left";
    std::filesystem::remove_all(left);
    // Copied before Close, whose later writes a killed app would not have made.
    std::filesystem::copy(data, left, std::filesystem::copy_options::recursive);
    Engine::Close();                                       // this writes more
    std::filesystem::remove_all(data);
    std::filesystem::rename(left, data);
    Engine::Reset();
}
std::vector<std::string> EngineTest::Take(LogType type)
{
    std::vector<std::string> taken;
    for (auto& e : log) if (e.type == type) taken.push_back(e.text);
    std::erase_if(log, [&](auto& e) { return e.type == type; });
    return taken;
}
