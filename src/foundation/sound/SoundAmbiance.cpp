/*
 * Fades a looping background sound in and out, and plays a burst sound for fireworks. On start an
 * ambiance asks the others it finds to fade out and be destroyed. Its tweens write m_VolumeTmp,
 * and Frame passes that on to the source.
 */
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
void SoundAmbiance::Start()
{
    m_ActMgr.Start();
    m_FadingOut = false;                                   // one that started in the same frame may have asked for it
    if (!m_Sound) return;
    // Silent at first, since the fade raises it. The source then moves from the camera to this
    // object, so that it goes with it.
    m_Source = SoundMgr::PlaySoundOnCam(m_Sound, 0, true);
    m_Source->object().SetParent(&object());
    for (auto* other : FindAll<SoundAmbiance>()) if (other != this) other->FadeOut(true);
    FadeIn();
}
void SoundAmbiance::Restart()
{
    if (!m_Source) return;
    m_Source->Stop();
    m_Source->Play();
}
static Action Fade(float& level, float from, float to) { return Tween(InterpolateFct::Equations::Linear, from, to, 2, [&level](float v) { level = v; }); }
void SoundAmbiance::FadeIn() { m_ActMgr.Add(Fade(m_VolumeTmp, 0, m_Volume)); }
void SoundAmbiance::FadeOut(bool destroy)
{
    if (std::exchange(m_FadingOut, true)) return;
    auto serie = std::make_shared<ActionSerie>();
    serie->AddAction(Fade(m_VolumeTmp, m_Source ? m_Source->volume : 0, 0));
    if (destroy) serie->AddAction(ActionDelegate::AtStart([this] { Destroy(&object()); }));        // with its source
    serie->AddAction(ActionDelegate::AtStart([this] { m_FadingOut = false; }));
    m_ActMgr.Add(serie);
}
void SoundAmbiance::Frame()
{
    m_ActMgr.Update();
    // Scaled anew in each frame, so a changed preference is heard at once.
    if (m_Source) m_Source->volume = m_VolumeTmp * SoundMgr::MusicVolume();
}
void FeuDartificeSound::Frame()
{
    auto* sparks = object().Get<Particles>();
    int count = sparks ? sparks->Count() : 0;
    // A rise from 3 to 8 sparks sounds; a fall from 8 to 5, or a rise from 0 to 1, does not.
    if (count > 1 && m_numberOfParticles < count) SoundMgr::PlaySoundOnCam("Sound/" + m_SoundName, 1, false);
    m_numberOfParticles = count;
}
DESCRIBE(SoundAmbiance, Component) { FIELDS(m_Sound, m_Volume) }
DESCRIBE(FeuDartificeSound, Component) { FIELDS(m_SoundName) }
}
