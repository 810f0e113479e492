/*
 * Moves the card's parent with the finger while it is held, and on release puts it back unless it
 * is attracted.
 */
#include "modes/practice/PracticeCard.h"
#include "engine/content/Types.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov {
void PracticeCard::OnTouchDown()
{
    Touchable::OnTouchDown();
    // A term on the table is never held.
    isHeld = isInDeck;
}
void PracticeCard::Frame()
{
    Touchable::Frame();
    if (!isHeld) return;
    auto finger = Camera::Main()->ScreenToWorld(GetMyTouchPosition());
    Card().SetPosition({finger.x, finger.y, 0});
}
void PracticeCard::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (std::exchange(isHeld, false) && !isAttracted) Card().SetPosition(initialPos);
}
DESCRIBE(PracticeCard, Touchable) { FIELDS(value, isInDeck) }
}
