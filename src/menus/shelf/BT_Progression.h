#pragma once
#include "foundation/touch/IHasBackKey.h"

namespace Veltrix::Duvorov::Core {
void ShowOnly(SceneObject& o, bool shown);                 // without switching it off: it goes on watching

namespace BT {
// The button that opens the shelf of rewards, which lies above the world: the view goes up to it and back
class BT_Progression : public Component, public IHasBackKey {
    DESCRIBED(BT_Progression)
public:
    static inline Ref<BT_Progression> Instance;
    static inline Vector3 CameraRefPos{0, 7, -10}, m_Target;           // where the view belongs, and where it is going
    bool isOpen = false;
    std::vector<Ref<SceneObject>> m_HideIfOpen;
    void Open();                                           // shows what is new; closes an open shelf
    void ShowNew();                                        // the same, but an open shelf stays open
    void Close();
    void SetViewBelow(Vector3 position, float size);       // of the world: at once, or when the shelf closes
    float IntoView(float x) const;                         // so that what falls from there comes down within the view below
    void Created() override { Instance = this; }
    void PointerDown() override { Toggle(); }
    void Frame() override;
    bool IsOpen() const override { return isOpen; }
    void LateFrame() override;
private:
    void Toggle();
    float OldSize = 0, startTime = 0;                      // of the camera; 0: the view stands still
    Vector3 FromPosition;
};
// For scenes whose view begins somewhere else
class BT_Progression_Patch : public Component { DESCRIBED(BT_Progression_Patch) public: void Created() override; };
}
class AutoHideInInventory : public Component { DESCRIBED(AutoHideInInventory) public: void Frame() override; };
}
