#pragma once
#include "engine/device/Sound.h"
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/widgets/Layout.h"

namespace Veltrix::Duvorov::Core {
// What follows a win: a fanfare, two Mozzles that cheer from the lower corners, then quiet music
class AnimMozzleWin : public Component {
    DESCRIBED(AnimMozzleWin)
public:
    Ref<SoundSource> m_SndEnd, m_SndBoucle;                // the fanfare, and the music after it
    Ref<SoundAmbiance> m_ambiance;
    Ref<GUIAnchor> m_NumLeft, m_NumRight;
    static inline Ref<AnimMozzleWin> Instance;
    static inline bool m_EndAnimHasBeenStarted = false;    // and it isn't yet decided whether its music will play
    static inline bool m_HasBeenKilled = false;            // meanwhile: it won't
    static inline std::function<bool()> RunnerRuns;        // set by the runner, where the two stand farther apart

    void ComputeEndAction();                               // begins
    void Kill();                                           // silences it; the two leave
    void CleatAnim();                                      // hides the two at once
    Vector3 GetRValue() const;                             // where they stand, on the screen
    Vector3 GetLValue() const;
    void Created() override { Instance = this; }
private:
    void Cheer();
    void Show(bool on);
};
}
namespace Veltrix::Duvorov { using Core::AnimMozzleWin; }
