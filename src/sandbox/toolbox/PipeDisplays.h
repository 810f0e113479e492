#pragma once
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// The face of the number that a pipe is about to give
class ToolBoxBlocInfo : public Component {
    DESCRIBED(ToolBoxBlocInfo)
public:
    Ref<BT_Toolbox_Bloc> m_Warp;
    std::vector<Ref<SceneObject>> m_LHeads;                // from 1 on
    ActionMgr m_ActMgr;
    void SetHead(int n);
    void UnActiveHead();
    SceneObject* GetCurrentHead() const;
    void ComputeHeadAction();                              // the number has left: its face folds away
    void Start() override { m_ActMgr.Start(); }
    void Frame() override;
    void TriggerEnded(const Contact& c) override;
};
// The count in digits on a disc of that number's colour
class ToolboxOsmoseInfo : public Component {
    DESCRIBED(ToolboxOsmoseInfo)
public:
    int m_Value = 0;
    Ref<BT_Toolbox_Warp> m_BtW;
    Ref<Renderer> m_Render;
    Ref<TextLabel> m_Text;
    void Frame() override;
};
}
