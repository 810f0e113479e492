#pragma once
#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/world/SliceManager.h"

namespace Veltrix::Duvorov {
// Switches between building numbers on the ground and exploring the line
class BT_Zoom : public Touchable {
    DESCRIBED(BT_Zoom)
public:
    static inline Ref<BT_Zoom> Instance;
    bool isEditionMode = true;
    float m_TargetZoom = 6, m_TargetScroll = 6;            // of the view on the ground
    Ref<SliceManager> m_SliceM;
    Ref<SceneObject> m_ToolBox1, m_ToolBox2;
    void OnTouchDown() override;
    void Created() override { Instance = this; }
    void Frame() override;
};
// Knows which rocket the finger is over
class ScZoom : public ScBase {
    DESCRIBED(ScZoom)
public:
    void Created() override { BaseStart(); }
    void Frame() override;
};
}
