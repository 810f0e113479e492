#pragma once
#include "engine/content/Content.h"
#include "engine/device/Sound.h"

namespace Veltrix::Duvorov {
// Destroys its object once its time has passed, and lets go of a voice clip first
class TimedAutodestroy : public Component {
    DESCRIBED(TimedAutodestroy)
public:
    float m_StartTime = 0, m_Duration = 0;
    std::shared_ptr<Clip> audioClipToUnload;
    void Start() override;
    void Frame() override;
};

// What the sound manager asks of the app's preferences
struct MusicPreference {
    virtual ~MusicPreference() = default;
    float musicVolume = 0.4f;                              // 0 to 1, until the stored one is read
};

// The one way to play an effect or music. An effect is a short-lived object that destroys itself after its clip.
class SoundMgr {
public:
    static void Initialize(std::shared_ptr<MusicPreference> preferences) { appPrefManager = std::move(preferences); }
    static std::shared_ptr<Template> GetSoundBase();
    static SoundSource* CreateSound(const std::shared_ptr<Clip>& clip, float volume, bool loop);

    // Null when the clip does not exist
    static SoundSource* PlaySound(const std::string& path, Vector3 position, float volume = 0.4f, bool loop = false);
    static SoundSource* PlaySound(const std::string& path, SceneObject& parent, float volume = 0.4f, bool loop = false);
    static SoundSource* PlaySound(const std::shared_ptr<Clip>& clip, Vector3 position, float volume = 0.4f, bool loop = false);
    static SoundSource* PlaySound(const std::shared_ptr<Clip>& clip, SceneObject& parent, float volume = 0.4f, bool loop = false);
    static SoundSource* PlaySoundOnCam(const std::string& path, float volume = 0.4f, bool loop = false);
    static SoundSource* PlaySoundOnCam(const std::shared_ptr<Clip>& clip, float volume = 0.4f, bool loop = false);

    static SoundSource* PlayMusic(const std::string& path, float volume = 0.4f);     // one at a time, scaled by the preference
    static void StopMusic();
    static void ChangeSpecificMusicVolume(float volume);
    static void MusicVolumeHasChanged();

    static inline std::shared_ptr<Template> m_PrefabSound;
    static inline Ref<SoundSource> m_MusicAudio;
    static inline float m_MusicSpecificVolume = 0;
    static inline std::shared_ptr<MusicPreference> appPrefManager;
    static float MusicVolume() { return appPrefManager ? appPrefManager->musicVolume : 0.4f; }
    static float Allowed(float volume) { return std::min(volume, MusicVolume()); }      // of a tune that the preference doesn't scale
};
}
