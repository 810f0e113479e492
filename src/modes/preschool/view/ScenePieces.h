#pragma once
#include "engine/device/Sound.h"
#include "foundation/widgets/ScreenEffects.h"

namespace Veltrix::Duvorov::Core::Menus {
// A wall at the edge of the opened screens, or a ceiling above the view. Its box lies on its side: y is its thickness.
// A thick wall also pushes back who lay at the edge of a wider view.
class ColliderPositionner : public Component {
    DESCRIBED(ColliderPositionner)
public:
    int m_ColPosition = 0;                                 // 0 left wall, 1 right wall, 2 ceiling, 3 stays where it is
    void Start() override { Frame(); }                     // by now a saved game has set the view: else what it keeps at the edges would be pushed in
    void Frame() override;
};

// Today's weather: one of seven colours of the sky, what is heard, and now and then rain
class Meteo : public Component {
    DESCRIBED(Meteo)
public:
    Ref<SoundSource> music;
    Ref<ShaderColorUpdater> shader;
    Ref<SceneObject> rain;
    void Start() override;
};
}
