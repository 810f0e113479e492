/*
 * Plays clips by copying a sound template, whose copy carries a source and a timer that destroys
 * it. The path overloads load the clip and pass it to the clip overloads, which end in
 * CreateSound. Music is one looping sound kept in m_MusicAudio; its volume is its own level times
 * the preference, so it is worked out again when either changes.
 */
#include "foundation/sound/SoundMgr.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
RESETS(SoundMgr::m_PrefabSound)
RESETS(SoundMgr::m_MusicAudio)
RESETS(SoundMgr::m_MusicSpecificVolume)
RESETS(SoundMgr::appPrefManager)

void TimedAutodestroy::Start() { m_StartTime = Now(); }
void TimedAutodestroy::Frame()
{
    if (!(Now() > m_StartTime + m_Duration)) return;
    audioClipToUnload = nullptr;
    // Comes last, because this component goes with its object.
    DestroyNow(&object());
}

std::shared_ptr<Template> SoundMgr::GetSoundBase()
{
    if (!m_PrefabSound) m_PrefabSound = Content::Load<Template>("Prefab/Sound");
    return m_PrefabSound;
}
// The clip must not be null, as its length and name are read; the template must carry both a
// SoundSource and a TimedAutodestroy.
SoundSource* SoundMgr::CreateSound(const std::shared_ptr<Clip>& clip, float volume, bool loop)
{
    auto* o = Copy(GetSoundBase());
    auto* source = o->Get<SoundSource>();
    auto* end = o->Get<TimedAutodestroy>();
    source->clip = clip;
    // Leaves a margin past the end: a clip of 5 seconds has its object for 6.
    end->m_Duration = clip->Length() * 1.2f;
    if (loop) end->SetOn(false);                           // lives until someone destroys it
    o->SetName("Sound : " + clip->name);
    source->volume = volume;
    source->loops = loop;
    source->Play();
    return source;
}
static std::shared_ptr<Clip> Load(const std::string& path)
{
    auto clip = Content::Load<Clip>(path);
    if (!clip) Log::Info(path + " : does not exist");
    return clip;
}
SoundSource* SoundMgr::PlaySound(const std::shared_ptr<Clip>& clip, Vector3 position, float volume, bool loop)
{
    auto* source = CreateSound(clip, volume, loop);
    source->object().SetPosition(position);
    return source;
}
SoundSource* SoundMgr::PlaySound(const std::shared_ptr<Clip>& clip, SceneObject& parent, float volume, bool loop)
{
    auto* source = CreateSound(clip, volume, loop);
    source->object().SetParent(&parent);
    source->object().SetLocalPosition({});
    return source;
}
SoundSource* SoundMgr::PlaySound(const std::string& path, Vector3 position, float volume, bool loop) { auto clip = Load(path); return clip ? PlaySound(clip, position, volume, loop) : nullptr; }
SoundSource* SoundMgr::PlaySound(const std::string& path, SceneObject& parent, float volume, bool loop) { auto clip = Load(path); return clip ? PlaySound(clip, parent, volume, loop) : nullptr; }
// Without a main camera the sound plays at the world's origin.
SoundSource* SoundMgr::PlaySoundOnCam(const std::shared_ptr<Clip>& clip, float volume, bool loop)
{
    auto* camera = Camera::Main();
    return camera ? PlaySound(clip, camera->object(), volume, loop) : PlaySound(clip, Vector3{}, volume, loop);
}
SoundSource* SoundMgr::PlaySoundOnCam(const std::string& path, float volume, bool loop) { auto clip = Load(path); return clip ? PlaySoundOnCam(clip, volume, loop) : nullptr; }

// The old music stops before the new clip is looked up, so a path that does not exist leaves
// silence and gives null. A level of 0.5 under a preference of 0.4 plays at 0.2.
SoundSource* SoundMgr::PlayMusic(const std::string& path, float volume)
{
    StopMusic();
    m_MusicSpecificVolume = volume;
    m_MusicAudio = PlaySoundOnCam(path, volume * MusicVolume(), true);
    return m_MusicAudio.get();
}
void SoundMgr::StopMusic()
{
    if (!m_MusicAudio) return;
    m_MusicAudio->Stop();
    Destroy(&m_MusicAudio->object());                      // it has no end of its own
    m_MusicAudio = nullptr;
}
void SoundMgr::ChangeSpecificMusicVolume(float volume)
{
    m_MusicSpecificVolume = volume;
    MusicVolumeHasChanged();
}
// PlayMusic reads the preference once, so whoever changes it while music plays has to call this.
void SoundMgr::MusicVolumeHasChanged() { if (m_MusicAudio) m_MusicAudio->volume = m_MusicSpecificVolume * MusicVolume(); }

DESCRIBE(TimedAutodestroy, Component) { FIELDS(m_Duration) }
}
