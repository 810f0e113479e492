#pragma once
#include "engine/drawing/Renderer.h"
#include "sandbox/accessories/AccessoireBase.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// Hands out things to play with: it shows one, a tap drops it
class BT_ToolBox_ItemWarp : public Component {
    DESCRIBED(BT_ToolBox_ItemWarp)
public:
    std::vector<Ref<SceneObject>> m_LItem;                 // one of each kind, inactive
    Ref<Renderer> m_ItemRender;
    Ref<SceneObject> m_CurrentItem, m_SpawnPos;
    int m_CurrentIndex = 0;
    std::shared_ptr<Material> m_EmptyMat;
    void IncrmentIndex(int step);                          // from the last one to the first and back
    void SetCurrentItem(SceneObject* item);
    void CreateItem();
    void Created() override;
    void PointerDown() override { CreateItem(); }
};
// An arrow beside it
class BT_ToolBox_ItemSelector : public Component {
    DESCRIBED(BT_ToolBox_ItemSelector)
public:
    Ref<BT_ToolBox_ItemWarp> m_ItemWarp;
    int m_Increment = 1;
    void PointerDown() override { if (m_ItemWarp) m_ItemWarp->IncrmentIndex(m_Increment); }
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Toolbox; }
