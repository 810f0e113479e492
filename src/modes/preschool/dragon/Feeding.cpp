/*
 * Small helpers for feeding: what is held, which contacts count, and how a sound ends.
 */
#include "modes/preschool/dragon/Feeding.h"
#include "creatures/items/BT_Generic_Item.h"
#include "modes/preschool/rewards/BoxCadeau.h"

namespace Veltrix::Duvorov::Core::PreSchool {
bool IsHeld(const Touchable& t)
{
    auto* creature = dynamic_cast<const BT_Generic_Item*>(&t);
    return creature ? creature->IsHoldRecurs() : t.IsHold();
}
// If the contact's object is a creature, the other collider must be a trigger; a gift box doesn't
// count, and anything else does.
bool CountsAsFed(const Contact& c) { return c.object().Get<BT_Generic_Item>() ? c.other->trigger : !c.object().Get<BoxCadeau>(); }
void End(Ref<SoundSource>& sound)
{
    if (sound) Destroy(&sound->object());
    // Cleared so that a second call does nothing.
    sound = nullptr;
}
}
