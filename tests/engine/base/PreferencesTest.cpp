/*
 * Checks that preferences survive a Flush and a Reload, that an unreadable file is put aside
 * instead of lost, and that a locked data folder can't be opened by another engine.
 */
#include "engine/base/Files.h"
#include "engine/base/Preferences.h"
#include "support/EngineTest.h"
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

class PreferencesTest : public EngineTest {};

TEST_F(PreferencesTest, AreKeptAndABrokenFileIsSetAside)
{
    Preferences::Set("child", "Zoé \"7\"");
    Preferences::SetFloat("volume", 0.1f);
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_EQ(Preferences::Get("child"), "Zoé \"7\"");
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.1f);
    Preferences::Set("child", "Zo\xe9");                    // an ill-formed byte costs one letter, not all preferences
    Preferences::Flush();
    Preferences::Reload();
    EXPECT_EQ(Preferences::Get("child"), "Zo\xEF\xBF\xBD");

    // The first text breaks off in the middle; the second is whole JSON but no object. Each is one
    // logged error and leaves the preferences empty but usable.
    for (std::string broken : {"{ \"child\": \"Zo", "[]"}) {
        Files::WriteText(data / "preferences.json", broken);
        Preferences::Reload();
        EXPECT_FALSE(Preferences::Has("child"));
        EXPECT_EQ(Take(LogType::Error).size(), 1u);
        Preferences::Set("child", "new");
        Preferences::Flush();
        // The number grows, so the second broken file doesn't overwrite the first.
        EXPECT_EQ(Files::ReadText(data / (broken == "[]" ? "preferences.json.broken-2" : "preferences.json.broken-1")), broken);
    }
    Preferences::DeleteSetAside();
    EXPECT_EQ(Files::List(data), std::vector{data / "preferences.json"});
}
TEST_F(PreferencesTest, ASecondGameIsNotOpenedOnThem)
{
    // A flock belongs to the opened file, not to the process, so this descriptor can play the
    // other game. Closing it gives the lock back.
    int first = open(data.c_str(), O_RDONLY);
    ASSERT_EQ(flock(first, LOCK_EX), 0);
    EngineOptions second;
    second.data = data;
    EXPECT_THROW(Engine::Open(second), Failure);
    close(first);
}
