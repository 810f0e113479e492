#pragma once
#include "engine/drawing/Animator.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core {
// One tab of the parents' zone and its page; the others' pages give way to it
class BT_OngletParentCorner : public Touchable {
    DESCRIBED(BT_OngletParentCorner)
public:
    Ref<Animator> m_Animator;
    Ref<SceneObject> m_Page;
    void Clic();
    void UnClic();
    void Created() override;
    void OnTouchUp() override;
private:
    void Mark(bool chosen);
};
// What grown-ups find behind their gate: music, advice on playing along, the way to all levels
class Pn_ParentZone : public Component {
    DESCRIBED(Pn_ParentZone)
public:
    static inline Ref<Pn_ParentZone> Instance;
    std::vector<Ref<BT_OngletParentCorner>> m_lBT;
    void Created() override;
};
// Closes a panel, as the back key does. From the page of other apps it first leads back to the first tab.
class BT_CloseObject : public Component {
    DESCRIBED(BT_CloseObject)
public:
    static inline Ref<BT_CloseObject> Instance;
    Ref<SceneObject> m_ToClose;
    bool BuyMode = false;                                  // the page of other apps is shown
    void ClicTab1();
    void Close();
    void Created() override { Instance = this; }
    void PointerUp() override;
    void Frame() override;
    void LateFrame() override;
private:
    bool m_BackKey = false;
};
}
