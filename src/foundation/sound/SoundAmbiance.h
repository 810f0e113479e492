#pragma once
#include "engine/drawing/Particles.h"
#include "engine/device/Sound.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
// A looping background sound; the one that starts last takes over from the others
class SoundAmbiance : public Component {
    DESCRIBED(SoundAmbiance)
public:
    std::shared_ptr<Clip> m_Sound;
    float m_Volume = 1, m_VolumeTmp = 0;                   // full, and of the running fade; both without the preference
    Ref<SoundSource> m_Source;
    void Restart();
    void FadeIn();
    void FadeOut(bool destroy = true);
    void Start() override;
    void Frame() override;
private:
    ActionMgr m_ActMgr;
    bool m_FadingOut = false;
};
// Sounds whenever its fireworks throw new sparks
class FeuDartificeSound : public Component {
    DESCRIBED(FeuDartificeSound)
public:
    std::string m_SoundName;                               // below "Sound/"
    int m_numberOfParticles = 0;
    void Frame() override;
};
}
