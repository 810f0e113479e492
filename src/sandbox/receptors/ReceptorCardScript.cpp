/*
 * Lets a number card settle in an empty place and passes the answer to the game on the main
 * camera. Contacts mark the card as attracted and grow the place; once the card is no longer held,
 * TriggerLasts moves it in, hides the place and has its value checked.
 */
#include "sandbox/receptors/ReceptorCardScript.h"
#include "engine/Engine.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
RESETS(ReceptorCardScript::m_LReceptor)

static ICard* CardIn(const Contact& c)
{
    auto* card = c.object().Get<ICard>();
    return card && card->CanBeTaken() ? card : nullptr;
}
void ReceptorCardScript::DisplayAttractionFeedback(bool attracted)
{
    // Acts only on a change; otherwise a second card would double the size again, from 2 to 4.
    if (std::exchange(isGrown, attracted) == attracted) return;
    object().SetLocalScale(object().LocalScale() * (attracted ? 2.0f : 0.5f));
    object().Move({0, attracted ? 1.0f : -1.0f, 0});
}
void ReceptorCardScript::TriggerBegan(const Contact& c)
{
    if (auto* card = CardIn(c)) { card->isAttracted = true; DisplayAttractionFeedback(true); }
}
void ReceptorCardScript::TriggerEnded(const Contact& c)
{
    if (auto* card = CardIn(c)) { card->isAttracted = false; DisplayAttractionFeedback(false); }
}
void ReceptorCardScript::TriggerLasts(const Contact& c)
{
    auto* card = CardIn(c);
    // The card's parent is what gets moved, so a card without one is ignored.
    auto* root = card ? c.object().Parent() : nullptr;
    if (!root) return;
    if (card->IsHeld()) { if (root->Position().y - object().Position().y < 2) card->isAttracted = true; return; }
    DisplayAttractionFeedback(false);
    auto at = object().Position();
    // When centred, the parent is shifted by the value: 1 gives no shift, 5 gives (1 - 5) * 0.5,
    // so 2 lower.
    root->SetPosition({at.x, at.y + (m_CenteredPosition ? float(1 - card->value) * 0.5f : 0), 0});
    if (auto* drawing = object().Get<Renderer>()) drawing->SetOn(false);
    Check(card->value);
}
void ReceptorCardScript::Check(int value)
{
    if (auto* game = Camera::Main() ? Camera::Main()->object().Get<ICardGame>() : nullptr) game->NextStep(value == m_NeededNumb);
}
DESCRIBE(ReceptorCardScript, Component) { FIELDS(m_NeededNumb, m_CenteredPosition) }
}
