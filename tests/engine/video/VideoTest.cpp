/*
 * Plays the shipped film from a clip, from files and from a server, and checks what the player
 * reports. Its three events write words into told, so a test sees at once which came and in what
 * order. Frames have to be stepped for the film to go on, and PlayOut does so until the player
 * stops.
 */
#include "engine/content/Content.h"
#include "engine/video/VideoPlayer.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"

// The shipped film
struct VideoTest : EngineTest {
    void SetUp() override
    {
        EngineTest::SetUp();
        player = (new SceneObject("Film"))->Add<VideoPlayer>();
        player->target = Picture::Make(90, 120);
        // Only this word ends in a space, so a second showing reads "started endedstarted ".
        player->Started.Add([this] { told += "started "; });
        player->EndReached.Add([this] { told += "ended"; });
        player->Failed.Add([this](const std::string&) { told += "failed"; });
    }
    // The limit is 3600 frames, a minute of game time for a film of about 20 s, so a player that
    // never stops can't hang the test.
    void PlayOut() { for (int i = 0; i < 60 * 60 && player->IsPlaying(); ++i) Engine::Step(); }
    static Bytes Shipped() { return Files::Read(Content::FileOf("Film/play-3x4")); }
    VideoPlayer* player = nullptr;
    std::string told;
};
TEST_F(VideoTest, AFilmPlaysFromBeginningToEnd)
{
    auto clip = Content::Load<VideoClip>("Film/play-3x4");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->width * 4, clip->height * 3);
    player->clip = clip;
    player->Play();
    Engine::Step(60);
    EXPECT_EQ(told, "started ");
    EXPECT_NEAR(player->Time(), 1, 0.1);
    EXPECT_NEAR(player->Length(), 20, 1.5);
    EXPECT_TRUE(player->object().Get<SoundSource>()->IsPlaying());
    auto before = player->target->Pixels();
    double at = player->Time();
    // No frame runs between the two readings, so it is StepForward alone that moves the time on.
    player->StepForward();
    EXPECT_GT(player->Time(), at);
    Engine::Step(300);
    EXPECT_NE(player->target->Pixels(), before);
    PlayOut();
    EXPECT_EQ(told, "started ended");
    EXPECT_NEAR(player->Time(), player->Length(), 0.2);

    player->Play();                                        // once more, and left in the middle
    Engine::Step(30);
    EXPECT_LT(player->Time(), 1);
    player->object().SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
    // Switching the object off ends the showing without a word: it is neither an end nor a
    // failure.
    EXPECT_EQ(told, "started endedstarted ");
}
TEST_F(VideoTest, WhatIsNoWholeFilmFails)
{
    auto whole = Shipped(), cut = whole, damaged = whole;
    cut.resize(whole.size() / 2);
    // The first third stays whole, so the fault lies well inside the file.
    for (size_t i = whole.size() / 3; i < damaged.size(); ++i) damaged[i] = uint8_t(i * 7);
    auto head = whole;
    for (size_t i = 40; i < 4000; i += 3) head[i] ^= 0x5a;
    struct { const char* what; Bytes bytes; } cases[] = {{"cut", cut}, {"damaged", damaged}, {"head", head}, {"text", Bytes(5000, 'x')}, {"empty", {}}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        told = "";
        Files::Write(data / "film.mp4", c.bytes);
        player->url = (data / "film.mp4").string();
        player->Play();
        PlayOut();
        // A film with a sound beginning may start before it fails, so only the last word counts; a
        // file that isn't there must fail without having started.
        EXPECT_TRUE(told.ends_with("failed")) << told;
    }
    told = "";
    player->url = (data / "none.mp4").string();
    player->Play();
    PlayOut();
    EXPECT_EQ(told, "failed");
}
TEST_F(VideoTest, AFilmComesFromTheNet)
{
    TestServer server;
    auto bytes = Shipped();
    server.On("GET", "/film.mp4", {200, {bytes.begin(), bytes.end()}});
    for (auto* name : {"/film.mp4", "/none.mp4"}) {
        player->url = server.Address() + name;
        player->Play();
        // Frames are stepped faster than real time, and the net needs real time, hence the sleep.
        // The first word ends the wait.
        for (int i = 0; i < 5000 && player->IsPlaying() && told.empty(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
        // told is emptied for the next round, which calls Play while the first film may still be
        // running.
        EXPECT_EQ(std::exchange(told, ""), name[1] == 'f' ? "started " : "failed");
    }
}
