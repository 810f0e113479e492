#pragma once
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include <filesystem>
#include <gtest/gtest.h>

// Opens the engine without a window, with a data folder of its own. An exception in the log fails the test unless it is awaited.
class EngineTest : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;
    // Takes the entries of one type out of the log, so that they are no failure
    std::vector<std::string> Take(LogType type);
    void Kill();                                           // the app, and start it anew with what its files hold
    std::filesystem::path data;
    std::vector<LogEntry> log;
private:
    Subscription listening;
};
std::filesystem::path TestAssets();                        // tests/assets
