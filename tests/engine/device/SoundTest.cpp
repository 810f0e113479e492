/*
 * Tests sound sources by the engine's own clock and by what is mixed into a recording. A source is
 * played while the engine steps, and the recording between BeginRecording and EndRecording is
 * written as a file and read back as samples. Position, length and loudness can so be compared
 * without listening.
 */
#include "engine/drawing/Camera.h"
#include "engine/content/Content.h"
#include "engine/objects/SceneObject.h"
#include "engine/device/Sound.h"
#include "support/EngineTest.h"
#include <cstring>

class SoundTest : public EngineTest {
protected:
    static SoundSource* Make(const std::shared_ptr<Clip>& clip)
    {
        auto* s = (new SceneObject("Voice"))->Add<SoundSource>();
        s->clip = clip;
        return s;
    }
    // Skips the 44 bytes of the header and takes the rest as 16-bit samples. The file must hold at
    // least that header, as the sizes are unsigned.
    static std::vector<int16_t> Recorded(const std::filesystem::path& file)
    {
        auto bytes = Files::Read(file);
        std::vector<int16_t> all((bytes.size() - 44) / 2);
        std::memcpy(all.data(), bytes.data() + 44, all.size() * 2);
        return all;
    }
};

TEST_F(SoundTest, HasItsTrueLengthWithoutADevice)
{
    auto clip = Content::Load<Clip>("Test/Beep");
    ASSERT_GT(clip->Length(), 0.1f);
    auto* s = Make(clip);
    s->Play();
    Engine::Step(3);
    EXPECT_NEAR(s->Position(), 3 / 60.f, 1e-4);
    s->Pause();
    Engine::Step(30);
    EXPECT_FALSE(s->IsPlaying());
    s->Resume();
    EXPECT_NEAR(s->Position(), 3 / 60.f, 1e-4);
    // Three frames were played before the pause, and the thirty paused ones don't count. The limit
    // of 1000 ends the loop should the clip never stop.
    int frames = 3;
    for (; s->IsPlaying() && frames < 1000; ++frames) Engine::Step();
    EXPECT_NEAR(float(frames) / 60, clip->Length(), 0.02f);
    s->loops = true;
    s->Play();
    Engine::Step(1000);
    EXPECT_TRUE(s->IsPlaying());
    s->object().SetActive(false);
    s->object().SetActive(true);
    EXPECT_FALSE(s->IsPlaying());                          // went with its object
    // Play was called twice; neither Resume nor the rounds of the loop count as a beginning.
    EXPECT_EQ(Sound::TakeBegun().size(), 2u);
}
TEST_F(SoundTest, ManyAtOnceWithoutAClick)
{
    auto clip = Content::Load<Clip>("Test/Tone");
    std::vector<SoundSource*> all;
    auto file = data / "mix.wav";
    Sound::BeginRecording();
    for (int i = 0; i < 32; ++i) {
        all.push_back(Make(clip));
        // 32 voices at 0.02 add up to 0.64 of a single full one, which leaves the mix some room.
        all.back()->volume = 0.02f;
        all.back()->Play();
    }
    Engine::Step(4);
    for (auto* s : all) Destroy(&s->object());              // in the middle of the tone
    Engine::Step(4);
    Sound::EndRecording(file);
    auto mix = Recorded(file);
    // Each step records 735 samples, a sixtieth of 44100, so eight steps give 5880.
    ASSERT_EQ(mix.size(), 8u * 735);
    // Finds the largest step between neighbouring samples, which is what a click would show up as.
    auto jump = [&](size_t from, size_t to) { int most = 0; for (size_t i = from + 1; i < to; ++i) most = std::max(most, std::abs(mix[i] - mix[i - 1])); return most; };
    EXPECT_GT(jump(0, 4 * 735), 500);
    EXPECT_LE(jump(4 * 735, mix.size()), jump(735, 4 * 735));           // dies away, is not cut off
    EXPECT_EQ(mix.back(), 0);
}
TEST_F(SoundTest, OnlyARangeMakesItQuieterWithDistance)
{
    (new SceneObject("Camera"))->Add<Camera>();
    auto clip = Content::Load<Clip>("Test/Beep");
    // Records six frames of one source and gives the loudest sample. The source is stopped and a
    // step taken before returning, so that it doesn't sound in the next recording.
    auto loudness = [&](float distance, float range) {
        auto* s = Make(clip);
        s->object().SetPosition({distance, 0, 0});
        s->range = range;
        s->volume = 0.5f;
        Sound::BeginRecording();
        s->Play();
        Engine::Step(6);
        Sound::EndRecording(data / "one.wav");
        s->Stop();
        Engine::Step();
        int loudest = 0;
        for (int v : Recorded(data / "one.wav")) loudest = std::max(loudest, std::abs(v));
        return float(loudest);
    };
    float full = loudness(100, 0);
    EXPECT_GT(full, 1000);
    // Half the range away leaves half the loudness. Dividing by the full one takes the clip's own
    // level and the volume out of the result.
    EXPECT_NEAR(loudness(5, 10) / full, 0.5f, 0.02f);
    EXPECT_EQ(loudness(20, 10), 0);
}
