#pragma once
#include "engine/objects/Component.h"
#include "engine/base/Files.h"
#include "engine/content/Record.h"

// A recorded sound. Its length is known without a sound device too.
class Clip : public Asset {
public:
    float Length() const { return length; }                // seconds
    static std::shared_ptr<Clip> FromMpeg(const Bytes& bytes, std::string name);   // null if it can't be read
    struct Samples;
    std::shared_ptr<Samples> samples;
    float length = 0;
};

// Plays a clip. Destroying or deactivating its object stops it.
class SoundSource : public Component {
    DESCRIBED(SoundSource)
public:
    std::shared_ptr<Clip> clip;
    float volume = 1;
    bool loops = false, playsWhenActive = false;
    float range = 0;                                       // 0: heard everywhere alike; else evenly down to nothing at this distance from the main camera

    void Play();                                           // from the beginning
    void Stop();
    void Pause();
    void Resume();
    bool IsPlaying() const;
    float Position() const;                                // seconds
    void SetPosition(float seconds);

    void Enabled() override;
    void Disabled() override;
    struct Voice;                                          // the mixer's own
private:
    std::shared_ptr<Voice> voice;
    friend struct SoundCare;
};

namespace Sound {
    // Clips begun since last asked, by path: for scripts and tests
    std::vector<std::string> TakeBegun();
    // Without a device: the mix of all that plays from now on, written as a WAV file when it ends
    void BeginRecording();
    void EndRecording(const std::filesystem::path& file);
    // A low-pass over all that is heard; the cut-off is kept within 10 and 22,000 Hz
    void SetLowPass(bool on, float cutOff = 22000);

    void Open();
    void Reset();
}
