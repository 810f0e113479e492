#pragma once
#include "engine/objects/Component.h"
#include "engine/base/Numbers.h"

namespace Veltrix::Duvorov {
// Two fingers, or the wheel, zoom
class SpaceBG_StateZoom : public Component {
    DESCRIBED(SpaceBG_StateZoom)
public:
    static inline Ref<SpaceBG_StateZoom> Instance;
    float m_DistRef = 0, m_LastDelta = 0;                  // of the fingers at first; how far they had spread in the last frame
    void ManualStart();
    void ManualUpdate();
    void ManualEnd();
    void Created() override { Instance = this; }
};
// One finger scrolls; the line glides on when it is let go
class SpaceBG_StateScroll : public Component {
    DESCRIBED(SpaceBG_StateScroll)
public:
    static inline Ref<SpaceBG_StateScroll> Instance;
    Vector3 m_PreviousDown;
    float m_Speed = 0;
    bool first = false;
    void ManualStart();
    void ManualUpdate();
    void ManualEnd() {}
    void Created() override { Instance = this; }
};
// The sky behind the line, on which the child explores it
class SpaceBG : public Component {
    DESCRIBED(SpaceBG)
public:
    int LastNumberTouch = 0;
    void Created() override;
    void Frame() override;
private:
    void Answer(int touches);
};
}
