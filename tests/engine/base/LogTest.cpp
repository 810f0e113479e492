/*
 * Checks that log listeners can't disturb the log or each other, and how a chain of failures is
 * written as one line.
 */
#include "engine/base/Events.h"
#include "support/EngineTest.h"

class LogTest : public EngineTest {};

TEST_F(LogTest, WhatAListenerLogsOrFailsWithNeverComesBack)
{
    int told = 0, after = 0;
    // The Error logged in here reaches neither listener, otherwise told would climb without end
    // and after would pass 1. The exception stops neither the second listener nor the caller of
    // Info.
    auto first = Log::Written() += [&](const LogEntry&) { ++told; Log::Error("the file can't be written"); throw std::runtime_error("x"); };
    auto second = Log::Written() += [&](const LogEntry&) { ++after; };
    Log::Info("hello");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(after, 1);
    first.End();
    Log::Info("again");
    EXPECT_EQ(after, 2);
    second.End();
}
TEST_F(LogTest, FailuresTellTheirChainAndCancellingIsNone)
{
    auto inner = std::make_exception_ptr(std::runtime_error("no disk"));
    // Only the first line of the message is logged, then the inner failure after "<-".
    auto outer = std::make_exception_ptr(Failure("not saved\n{\"name\":\"Zoé\"}", inner));     // a server's reply stays out
    Log::Failure(outer);
    Log::Failure(std::make_exception_ptr(Cancelled()));
    EXPECT_EQ(Take(LogType::Exception), (std::vector<std::string>{"Failure: not saved <- runtime_error: no disk"}));
    EXPECT_EQ(InnerOf(outer), inner);
    EXPECT_TRUE(FindFailure<std::runtime_error>(outer));
    EXPECT_FALSE(FindFailure<std::logic_error>(outer));
}
