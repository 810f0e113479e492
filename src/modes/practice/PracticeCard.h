#pragma once
#include "foundation/touch/Touchable.h"
#include "sandbox/receptors/ReceptorCardScript.h"

namespace Veltrix::Duvorov {
// A Mozzle as a card: it follows the finger, and jumps back to the deck unless a place takes it
class PracticeCard : public Touchable, public ICard {
    DESCRIBED(PracticeCard)
public:
    bool isHold() const { return isHeld; }
    bool isInDeck = false;                                 // the terms of the sum stay where they lie
    Vector3 initialPos;
    bool IsHeld() const override { return isHeld; }
    bool CanBeTaken() const override { return isInDeck; }
    void Created() override { initialPos = Card().Position(); }
    void Frame() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
private:
    SceneObject& Card() const { return *object().Parent(); }
    bool isHeld = false;
};
}
