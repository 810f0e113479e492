/*
 * Decodes sound files to 16-bit mono samples, mixes the voices of all sources and, where there is
 * no audible device, moves them on frame by frame instead. Play() makes a voice that shares its
 * clip's samples and puts it in a list; the audio thread, or the frame while recording, pulls
 * samples from there through Mix(). The lock guards that list, the voices in it and the low-pass.
 * A source keeps only a pointer to its latest voice, so a stopped one can fade out in the list by
 * itself.
 */
#include "engine/device/MadeClip.h"
#include "engine/drawing/Camera.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"
#include <SDL.h>
#include <SDL_mixer.h>
#include <atomic>
#include <chrono>
#include <future>
#include <mutex>

constexpr int Rate = ClipRate;
constexpr int Ramp = Rate / 250;                           // what is stopped dies away within 4 ms, without a click

struct Clip::Samples {
    std::vector<int16_t> all;
    // Set after `all` has been filled. Until then the audio thread doesn't touch `all`.
    std::atomic<bool> ready = true;
    double count = 0;                                      // known before they are decoded
    std::function<void(Samples&)> decode;                  // where nobody hears it, only a recording needs it
};

// What a source plays. The audio thread reads it under the lock.
struct SoundSource::Voice {
    std::shared_ptr<Clip::Samples> samples;
    double position = 0;                                   // in samples
    // Below 0 it hasn't been heard yet and starts right at the volume, without a glide.
    float volume = 1, heard = -1;                          // heard: glides to the volume
    bool loops = false, plays = false, dies = false;
    // Gives one sample and moves on by one. A clip that is still being decoded gives silence and
    // keeps its position, so its beginning isn't lost; if it is stopped meanwhile, it ends at
    // once.
    float Next()
    {
        if (!plays) return 0;
        if (!samples->ready) { plays = !dies; return 0; }
        if (heard < 0) heard = volume;
        // Rate / 250 is 176 samples. A dying voice steps by its own volume / 176, so a quiet one
        // takes as long to fade as a loud one. The floor of 0.01 keeps the step above 0 where the
        // volume was just set to 0 but is still heard.
        float wanted = dies ? 0 : volume, step = (dies ? std::max(volume, 0.01f) : 1) / Ramp;
        heard += std::clamp(wanted - heard, -step, step);
        if (dies && heard <= 0) { plays = false; return 0; }
        auto at = size_t(position);
        if (at >= samples->all.size()) {
            if (!loops || samples->all.empty()) { plays = false; return 0; }
            position = 0;
            at = 0;
        }
        ++position;
        return float(samples->all[at]) * heard;
    }
};

static std::mutex lock;
static std::vector<std::shared_ptr<SoundSource::Voice>> voices;
static float cutOff = 0, lowPassed = 0;
static bool device = false, decoder = false, recording = false;
static std::vector<int16_t> recorded;
static std::vector<std::string> begun;

static void Mix(int16_t* out, size_t count)
{
    std::lock_guard guard(lock);
    // A one-pole filter: 1000 Hz gives a weight of about 0.13. Without a cut-off the weight is 1
    // and lowPassed follows the sum, so that switching the filter on starts from the present
    // sound.
    float weight = cutOff > 0 ? 1 - std::exp(-2 * Pi * cutOff / Rate) : 1;
    for (size_t i = 0; i < count; ++i) {
        float sum = 0;
        for (auto& v : voices) sum += v->Next();
        lowPassed += (sum - lowPassed) * weight;
        float v = (cutOff > 0 ? lowPassed : sum) / 32768;
        // Up to 0.7 nothing changes, and the curve goes on from there with the same slope: 1.0
        // becomes about 0.93, and 2.0 stays just below 1.
        if (std::fabs(v) > 0.7f) v = std::copysign(0.7f + 0.3f * std::tanh((std::fabs(v) - 0.7f) / 0.3f), v);    // many at once grow dense, not harsh
        out[i] = int16_t(std::clamp(v, -1.f, 1.f) * 32767);
    }
    std::erase_if(voices, [](auto& v) { return !v->plays; });
}
static void Callback(void*, uint8_t* stream, int length)
{
    // The length is in bytes, two to a sample. While paused no voice is asked for samples, so all
    // keep their place.
    if (Engine::IsPaused()) std::memset(stream, 0, size_t(length));
    else Mix(reinterpret_cast<int16_t*>(stream), size_t(length) / 2);
}
// Decoding needs the library's device to be open, be it one that nobody hears
static bool OpenDecoder(bool audible)
{
    // The first success holds for all later calls. DecodeLater() opens it before it starts a
    // thread, so those threads just find it open.
    if (decoder) return true;
    if (!audible) SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
    decoder = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 1, 512, nullptr, 0) == 0;
    // No audible device: the dummy driver still lets clips be decoded, and `device` stays false,
    // so that FrameWithoutDevice() moves the voices.
    if (!decoder && audible) { SDL_QuitSubSystem(SDL_INIT_AUDIO); return OpenDecoder(false); }
    Mix_Init(MIX_INIT_OGG);                                // before several threads ask for it at once
    device = decoder && audible;
    if (device) Mix_HookMusic(Callback, nullptr);
    return decoder;
}
std::shared_ptr<Clip> MakeClip(std::vector<int16_t> samples, std::string name)
{
    auto clip = std::make_shared<Clip>();
    clip->samples = std::make_shared<Clip::Samples>();
    clip->samples->all = std::move(samples);
    clip->samples->count = double(clip->samples->all.size());
    clip->length = float(clip->samples->count) / Rate;
    clip->name = std::move(name);
    return clip;
}
// Takes over the stream and closes it on each path. The library converts to the format the device
// was opened with, which is why the buffer can be read as 16-bit mono at our rate.
static std::shared_ptr<Clip> Decode(SDL_RWops* in)
{
    if (!OpenDecoder(Engine::HasWindow())) { SDL_RWclose(in); return nullptr; }
    auto* chunk = Mix_LoadWAV_RW(in, 1);
    if (!chunk) return nullptr;
    auto* from = reinterpret_cast<int16_t*>(chunk->abuf);
    auto clip = MakeClip({from, from + chunk->alen / 2}, "");
    Mix_FreeChunk(chunk);
    return clip;
}
static std::vector<int16_t> Beep()                         // a stand-in that can't be missed
{
    std::vector<int16_t> all;
    // Changes sign every 50 samples: 441 Hz for a quarter of a second.
    for (int i = 0; i < Rate / 4; ++i) all.push_back(i / 50 % 2 ? 6000 : -6000);
    return all;
}
// All but the shortest sounds would hold up the game while they are decoded. They are heard as soon as they are ready; the
// last page tells their length.
static std::vector<std::future<void>> decoding;
static std::shared_ptr<Clip> DecodeLater(const std::filesystem::path& file)
{
    // Null sends ReadClip() on to decode at once. The least size also makes sure that the read at
    // byte 40 stays within the text.
    if (file.extension() != ".ogg" || Files::Size(file) < 4'000 || !OpenDecoder(Engine::HasWindow())) return nullptr;
    auto text = Files::ReadText(file);
    auto last = text.rfind("OggS");
    if (last == text.npos || last + 14 > text.size()) return nullptr;
    uint64_t count;
    uint32_t rate;
    // The header of an Ogg page has its position, for Vorbis a count of samples, 6 bytes after its
    // start and 8 bytes long: hence the 14 above.
    std::memcpy(&count, &text[last + 6], sizeof count);
    std::memcpy(&rate, &text[40], sizeof rate);
    auto clip = std::make_shared<Clip>();
    clip->samples = std::make_shared<Clip::Samples>();
    clip->samples->ready = false;
    // Counted at our rate: 96,000 samples at 48,000 Hz become 88,200, which is 2 seconds.
    clip->samples->count = double(count) * Rate / std::max(1u, rate);
    clip->length = float(clip->samples->count) / Rate;
    // The lambda owns the file's text, as the stream over it makes no copy.
    auto decode = [text = std::move(text)](Clip::Samples& samples) {
        auto whole = Decode(SDL_RWFromConstMem(text.data(), int(text.size())));
        samples.all = whole ? std::move(whole->samples->all) : Beep();
        samples.ready = true;
    };
    if (!Engine::HasWindow()) { clip->samples->decode = std::move(decode); return clip; }
    // Destroying a future from std::async waits for its task, so only finished ones are dropped
    // here.
    std::erase_if(decoding, [](auto& d) { return d.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    decoding.push_back(std::async(std::launch::async, [samples = clip->samples, decode = std::move(decode)] { decode(*samples); }));
    return clip;
}
std::shared_ptr<Clip> Clip::FromMpeg(const Bytes& bytes, std::string name)
{
    auto clip = Decode(SDL_RWFromConstMem(bytes.data(), int(bytes.size())));
    if (clip) clip->name = std::move(name);
    return clip;
}
static std::shared_ptr<Asset> ReadClip(const std::filesystem::path& file)
{
    if (auto clip = DecodeLater(file)) return clip;
    if (auto clip = Decode(SDL_RWFromFile(file.c_str(), "rb"))) return clip;
    Log::Error("the sound " + file.string() + " can't be read");
    return MakeClip(Beep(), "");
}

// ---- sources -----------------------------------------------------------------------------------------
static float Loudness(const SoundSource& s)
{
    if (s.range <= 0) return s.volume;
    auto* camera = Camera::Main();
    // With a volume of 0.5, a range of 10 and a distance of 4, this gives 0.5 * 0.6 = 0.3. Without
    // a camera the distance doesn't count.
    return camera ? s.volume * Clamp01(1 - Distance(camera->object().Position().XY(), s.object().Position().XY()) / s.range) : s.volume;
}
void SoundSource::Enabled() { if (playsWhenActive) Play(); }
void SoundSource::Disabled() { Stop(); }
void SoundSource::Play()
{
    // The old voice fades out while the new one begins. It is stopped even where there turns out
    // to be nothing to play.
    Stop();
    if (!clip || !clip->samples || !IsActive()) return;
    voice = std::make_shared<Voice>();
    voice->samples = clip->samples;
    voice->volume = Loudness(*this);
    voice->loops = loops;
    voice->plays = true;
    begun.push_back(clip->path.empty() ? clip->name : clip->path);
    std::lock_guard guard(lock);
    voices.push_back(voice);
}
// The list still holds the voice until it has faded. A paused one isn't in the list and just goes.
void SoundSource::Stop()
{
    if (!voice) return;
    std::lock_guard guard(lock);
    voice->dies = true;
    voice = nullptr;
}
void SoundSource::Pause()
{
    if (!voice) return;
    std::lock_guard guard(lock);
    // Out of the list, the voice keeps its position but isn't asked for samples; Resume() puts it
    // back.
    std::erase(voices, voice);
}
void SoundSource::Resume()
{
    if (!voice || !voice->plays) return;
    std::lock_guard guard(lock);
    // Listed twice, a voice would be asked twice for each sample and run at double speed.
    if (std::ranges::find(voices, voice) == voices.end()) voices.push_back(voice);
}
// A paused voice doesn't count, as it isn't in the list. One that waits for its decoding does.
bool SoundSource::IsPlaying() const
{
    std::lock_guard guard(lock);
    return voice && voice->plays && std::ranges::find(voices, voice) != voices.end();
}
float SoundSource::Position() const
{
    std::lock_guard guard(lock);
    return voice ? float(voice->position / Rate) : 0;
}
void SoundSource::SetPosition(float seconds)
{
    std::lock_guard guard(lock);
    if (voice) voice->position = std::max(0.0, double(seconds) * Rate);
}

struct SoundCare {
    // The voice glides to the new volume in Next(), so a change here doesn't click.
    static void Follow()                                   // volume and loops may be set at any time
    {
        std::lock_guard guard(lock);
        for (auto* c : ComponentsThatAre<SoundSource>()) {
            auto& s = static_cast<SoundSource&>(*c);
            if (!s.voice) continue;
            s.voice->volume = Loudness(s);
            s.voice->loops = s.loops;
        }
    }
};
// Without a device sounds keep their length and position, and the mix can be written
static void FrameWithoutDevice()
{
    if (device) return;
    static std::vector<int16_t> part(Rate / 60);
    if (recording) {
        // Without a window the decoding was put off until now. No audio thread runs here, so this
        // needs no lock.
        for (auto& v : voices) if (!v->samples->ready && v->samples->decode) v->samples->decode(*v->samples);
        Mix(part.data(), part.size());
        recorded.insert(recorded.end(), part.begin(), part.end());
        return;
    }
    std::lock_guard guard(lock);
    for (auto& v : voices) {
        // Each frame counts as a sixtieth of a second, 735 samples, however long it really took.
        v->position += Rate / 60;
        double length = v->samples->count;
        // What loops keeps the overshoot: a length of 1000 and a position of 1470 give 470. An
        // empty clip ends even if it loops.
        if (v->dies) v->plays = false;
        else if (v->position >= length) { if (v->loops && length > 0) v->position = std::fmod(v->position, length); else v->plays = false; }
    }
    std::erase_if(voices, [](auto& v) { return !v->plays; });
}

namespace Sound {
std::vector<std::string> TakeBegun() { return std::exchange(begun, {}); }
// 0 means no filter to Mix(); the lower limit keeps a filter that is on from becoming that.
void SetLowPass(bool on, float hertz) { std::lock_guard guard(lock); cutOff = on ? std::clamp(hertz, 10.f, 22000.f) : 0; }
void BeginRecording() { recording = true; recorded.clear(); }
void EndRecording(const std::filesystem::path& file)
{
    recording = false;
    struct { char riff[4] = {'R', 'I', 'F', 'F'}; uint32_t size; char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '}; uint32_t sixteen = 16; uint16_t plain = 1, channels = 1; uint32_t rate = Rate, bytes = Rate * 2; uint16_t block = 2, bits = 16; char data[4] = {'d', 'a', 't', 'a'}; uint32_t length; } head;
    head.length = uint32_t(recorded.size() * 2);
    // The size leaves out the first 8 of the header's 44 bytes. One second has 88,200 bytes of
    // samples and so a size of 88,236.
    head.size = head.length + 36;
    std::string all(reinterpret_cast<const char*>(&head), sizeof head);
    all.append(reinterpret_cast<const char*>(recorded.data()), head.length);
    Files::WriteText(file, all);
}
void Open()
{
    Content::AddReader(typeid(Clip), {".ogg", ".wav", ".mp3"}, ReadClip);
    Engine::AddPart(Engine::Place::Animation, SoundCare::Follow);
    Engine::AddPart(Engine::Place::Animation, FrameWithoutDevice);
    Engine::AddPart(Engine::Place::Reset, Reset);
    Engine::AddPart(Engine::Place::Closing, [] {           // or the audio thread goes on reading what is destroyed at the end
        // Clearing waits for the decodings still running, which need the library, so it comes
        // before the audio is closed.
        decoding.clear();
        if (std::exchange(device, false)) { Mix_CloseAudio(); decoder = false; }
    });
}
void Reset()
{
    std::lock_guard guard(lock);
    // Cuts all off without a fade. A source may still hold its voice, but IsPlaying() is then
    // false.
    voices.clear();
    begun.clear();
    recording = false;
    cutOff = 0;
}
}
DESCRIBE(Clip, Asset) {}
DESCRIBE(SoundSource, Component)
{
    FIELDS(clip, volume, loops, playsWhenActive, range)
    METHOD(Play) METHOD(Stop) METHOD(Pause) METHOD(Resume)
}
