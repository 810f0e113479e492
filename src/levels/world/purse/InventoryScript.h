#pragma once
#include "engine/content/Content.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::GameDesign {
// A bag that a tap opens: a line for each kind of thing in it stands above
class InventoryScript : public Touchable {
    DESCRIBED(InventoryScript)
public:
    std::shared_ptr<Template> m_Go;                        // of a line
    std::vector<Ref<SceneObject>> m_LGo;                   // the lines shown
    bool m_IsOpen = false;
    Ref<SceneObject> m_Shut, m_Wide;                       // its two pictures
    void Open();
    void Close();
    void OnTouchUp() override;
};
}
