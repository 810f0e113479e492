#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// Holds one of each thing that a level will bring. When the level is built they stand behind everything for one picture, and
// so are drawn while the curtain still hangs there, not in the frame in which they come.
class Rehearsal : public Component {
    DESCRIBED(Rehearsal)
public:
    static inline Ref<Rehearsal> Instance;
    Ref<SceneObject> m_Cast;
    void Begin();
    void Created() override { Instance = this; }
    void Frame() override;
private:
    int frames = 0;                                        // until they leave
};
}
