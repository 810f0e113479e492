#pragma once
#include "creatures/NumFactory.h"
#include "engine/bodies/Physics.h"
#include "sandbox/accessories/AccessoireBase.h"

namespace Veltrix::Duvorov::Core::Furniture {
// A curtain of beads: what a finger carries through it is changed, once for each pass, and the finger goes on holding it
class Porte : public Touchable {
    DESCRIBED(Porte)
public:
    bool m_AllowTransformation = true;                     // nothing that it has changed is still inside
    Vector3 m_MouseDirection, m_MousePrecPos;              // of the pointer: the way it went last, and where it was
    std::vector<Ref<SceneObject>> m_Strings;               // they swing when a finger passes

    bool MouseInCollider(const Touchable& held) const;     // the finger that holds it
    void Frame() override;
    void LateFrame() override;
    void TriggerLasts(const Contact& c) override;
protected:
    virtual Touchable* TransformNum(Touchable& held) = 0;  // who is held now; null: it passes unchanged
    void PopBlock(const std::vector<BT_Generic_Item*>& rods, Vector3 position) const;       // out, along the finger's way
    void HoldNewNum(BT_Generic_Item& item, Vector3 position, BT_Generic_Item* old, Touchable& held) const;
    BT_Generic_Item* CreateRods(int value, Vector3 finger, float foot, BT_Generic_Item* old, Touchable& held) const;        // the held one
private:
    void Swing();
    std::vector<Ref<Touchable>> m_Made;                    // and whose finger has not left yet
    float swing = 0, swingSpeed = 0;
};

// Rods become balls, balls become rods
class Porte_Script : public Porte {
    DESCRIBED(Porte_Script)
protected:
    Touchable* TransformNum(Touchable& held) override;
private:
    Touchable* CreateBallFromBlock(BT_TetriBlock_Item& rod) const;
    Touchable* CreateBlockFromBall(BT_Ball_Item& ball) const;
};
// A rod becomes a beam as long as it, a beam a rod
class PorteStone : public Porte {
    DESCRIBED(PorteStone)
public:
    bool IsHorizontal = false;                             // its beams lie flat
    void Frame() override;
protected:
    Touchable* TransformNum(Touchable& held) override;
private:
    Touchable* CreateStoneFromBlock(BT_TetriBlock_Item& rod) const;
    Touchable* CreateBlockFromStone(AccessoireBase& beam, Touchable& held) const;
    static int GetValue(const AccessoireBase& beam);        // 0: it is no beam
    static int GetPow(const AccessoireBase& beam);
    void HoldNewStone(Touchable& beam, Vector3 position, BT_TetriBlock_Item& rod) const;
};
// Turns a beam
class PorteRotate : public Porte {
    DESCRIBED(PorteRotate)
protected:
    Touchable* TransformNum(Touchable& held) override;
};
}
namespace Veltrix::Duvorov {
using Core::Furniture::Porte;
using Core::Furniture::Porte_Script;
using Core::Furniture::PorteRotate;
using Core::Furniture::PorteStone;
}
