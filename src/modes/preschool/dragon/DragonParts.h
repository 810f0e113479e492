#pragma once
#include "engine/bodies/Physics.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Animator.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Dragon;

// Tells the dragon what comes into its mouth, stays there and leaves it
class DragonMouth : public Component {
    DESCRIBED(DragonMouth)
public:
    Ref<Dragon> m_Dragon;
    void TriggerBegan(const Contact& c) override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
};

// A part that can be tickled: the dragon laughs as long as its mood lasts
class DragonTicklish : public Component {
    DESCRIBED(DragonTicklish)
public:
    Ref<Dragon> m_Dragon;
    Ref<Touchable> m_Tchbl;
    Ref<Animator> m_Animator;                              // of the dragon
    Ref<SoundSource> m_Rire;                               // the laugh
    void LateFrame() override;
protected:
    virtual const char* Mood() const = 0;                  // the animator's flag while it is tickled
    void Laugh();
};
class DragonQueue : public DragonTicklish {                // the tail: even a touch tickles
    DESCRIBED(DragonQueue)
public:
    void Created() override;
protected:
    const char* Mood() const override { return "ChatouillerQueue"; }
};
class DragonVentre : public DragonTicklish {               // the belly
    DESCRIBED(DragonVentre)
public:
    void Created() override;
protected:
    const char* Mood() const override { return "Chatouiller"; }
};
}
