#pragma once
#include "engine/bodies/Physics.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
class BT_Generic_Item;
namespace Core::GameDesign {
enum class WaveType : int { Block, Ball };                 // shaped like a rod; a ball with its number written on it

// A grumpy creature with a number. A Mozzle of just that number, thrown at it, calms it: a cloud of fluff, and a star lies there.
// It sits on the creature's body; its drawing is the body's sibling "Skin".
class AntiMozzleScript : public Component {
    DESCRIBED(AntiMozzleScript)
public:
    enum class AntiMozzleBehaviour : int { GoForward, GoForwardAndStop };          // walks to the left; waits where it came out

    int m_NeededNumb = 5;
    bool mustDie = false;                                  // the right Mozzle has hit it
    float m_Speed = 1;                                     // world units a second
    WaveType m_Type = WaveType::Block;
    AntiMozzleBehaviour m_Behaviour = AntiMozzleBehaviour::GoForward;

    void Start() override;
    void Frame() override;
    void TriggerBegan(const Contact& c) override { Meet(c); }
    void TriggerLasts(const Contact& c) override { Meet(c); }          // a held one counts when it is let go
    void PointerDown() override;
private:
    void SetSkin(SceneObject& skin);
    void SetOsmose(SceneObject& skin);
    void Hop(SceneObject& skin, float time);
    BT_Generic_Item* MozzleOf(const Body& body) const;     // if it is of a kind that counts here
    void Meet(const Contact& c);
    void Calm(BT_Generic_Item& mozzle);
    void Refuse(BT_Generic_Item& mozzle);
    bool Waits() const { return m_Behaviour == AntiMozzleBehaviour::GoForwardAndStop; }
    Ref<SceneObject> skin;
    Vector3 skinFromBody, skinSize;
    float cameAt = 0, refusedAt = -1, hiddenAt = -1, hopHeight = 0.25f;
};
}
namespace Core::GameDesign { using AntiMozzleBehaviour = AntiMozzleScript::AntiMozzleBehaviour; }
}
