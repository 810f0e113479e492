#pragma once
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
// A number card, seen from the place that waits for it
struct ICard {
    virtual ~ICard() = default;
    bool isAttracted = false;                              // it is over such a place
    int value = 5;
    virtual bool IsHeld() const = 0;
    virtual bool CanBeTaken() const = 0;                   // not those that lie on the table
};
// Who asks for a card; stands on the main camera
struct ICardGame { virtual ~ICardGame() = default; virtual void NextStep(bool victory) = 0; };

// The empty place of a sum. It grows while a card is held over it, and takes the one that is let go there.
class ReceptorCardScript : public Component {
    DESCRIBED(ReceptorCardScript)
public:
    static inline std::vector<Ref<ReceptorCardScript>> m_LReceptor;
    int m_NeededNumb = 5;
    bool m_CenteredPosition = false;
    void Check(int value);
    void DisplayAttractionFeedback(bool attracted);
    void Start() override { m_LReceptor.push_back(this); }
    void Destroyed() override { std::erase(m_LReceptor, this); }       // the child may leave before it has answered
    void TriggerBegan(const Contact& c) override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
private:
    bool isGrown = false;
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Receptor; }
