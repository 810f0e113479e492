/*
 * Scene helpers: one lets a creature eat another, one opens a mouth, and small components create
 * creatures, load the rods' pictures early or hide a container at the start.
 */
#include "creatures/items/NumTools.h"
#include "creatures/NumFactory.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/animation/SWF_Animation.h"

namespace Veltrix::Duvorov {
Action NumTools::Eat(BT_Generic_Item* eater, BT_Generic_Item* eaten)
{
    // The height has to be read before the eaten chain is destroyed.
    auto eat = std::make_shared<Act_EatBlock>(eaten->GetHeight(), eater, nullptr, nullptr, true, 0);
    eaten->DestroyAllChain();
    return eat;
}
void NumTools::OpenMouth(BT_Generic_Item* item, bool open) { if (auto* body = item ? item->Animation() : nullptr) body->isOpeningMouth = open; }

void NumCreator::Start()
{
    NumFactory::Instance().Create(m_Value, m_Type, object().Position(), m_TenPow);
    // The placeholder goes with its whole object once the creature stands in its place.
    Destroy(&object());
}
void NumPreloader::Created()
{
    for (int worth : {1, 10, 100, 1000}) for (auto& picture : Content::InFolder<Picture>("NumbGenerator/Output/Block/" + std::to_string(worth))) LTexNums.push_back(picture);
}
void PreLoadedNums::Start() { object().SetActive(false); }
DESCRIBE(NumCreator, Component) { FIELDS(m_Type, m_Value, m_TenPow) }
DESCRIBE(NumPreloader, Component) {}
DESCRIBE(PreLoadedNums, Component) {}
}
