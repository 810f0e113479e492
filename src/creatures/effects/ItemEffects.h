#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "engine/drawing/Renderer.h"

// Small components that decorate the creatures and keep them in shape
namespace Veltrix::Duvorov::Core {
// On the ground below something; fainter the higher that is
class Shadow : public Component {
    DESCRIBED(Shadow)
public:
    float m_Hauteur = 0.8f, m_HauteurTreshold = 10, m_Alpha = 1;
    Ref<SpriteRenderer> m_SprtRdr;
    bool m_ComputeAlpha = true;
    Ref<SceneObject> m_Root;
    void SetAlpha(float a);
    void SetHauteurBase(float h);
    void SetHauteurTreshold(float t) { m_HauteurTreshold = t; }
    void SetWidth(float w);
    void Start() override;
    void Frame() override;
private:
    void Place();
};
// A sign between two items that stay joined
class RigidLink : public Component {
    DESCRIBED(RigidLink)
public:
    Ref<BT_Generic_Item> m_Block1, m_Block2;
    Vector3 SnapFeedBack() const;
    void Frame() override;
};
// Lifts rods that sank into the floor
class NumFloorRestore : public Component { DESCRIBED(NumFloorRestore) public: void Frame() override; };
}

namespace Veltrix::Duvorov::Core::Furniture::MozzleStuff {
// The flash of a creature that refuses
class FXNoEat : public Component {
    DESCRIBED(FXNoEat)
public:
    float TimeStart = 0, TimeDuration = 0.33f;
    void Init(BT_Generic_Item* item);
    void Frame() override;
};
// The sign on a join between two stacked items; a cut finds the join by it
class FXSnapScript : public Component {
    DESCRIBED(FXSnapScript)
public:
    Ref<BT_Generic_Item> m_Block1, m_Block2;               // the upper and the lower one
    Vector3 SnapFeedBack() const;
    void LateFrame() override;
};
// The link drawn between two neighbouring digits
class Ball_Link_Script : public Component {
    DESCRIBED(Ball_Link_Script)
public:
    Ref<BT_Ball_Item> m_Ball1, m_Ball2;                    // of the higher and the lower place
    Vector3 SnapFeedBack() const;
    void Frame() override;
};
// One flame for each power of ten
class Ball_fire_controller : public Component {
    DESCRIBED(Ball_fire_controller)
public:
    std::shared_ptr<Template> m_PrefabBase;
    void Setup(int tenPow);
    void Display(bool on);
};
class AutoRotate : public Component {
    DESCRIBED(AutoRotate)
public:
    float m_StartTime = 0;
    void Start() override;
    void Frame() override;
};
}
namespace Veltrix::Duvorov {
using namespace Core::Furniture::MozzleStuff;
}
