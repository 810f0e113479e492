/*
 * Remembers where each rod in the space above the shelf stands relative to it, and moves the rods
 * along when the shelf moves. Contacts that last add a rod or refresh its place, a contact that
 * ends drops it, and LateFrame puts the listed rods back at their places. Offset and Carry are
 * inverses of each other and must change together.
 */
#include "modes/biggerzone/GoosePlateform.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(GoosePlateform::Instance)

void GoosePlateform::Created() { IGoosePlateform::Instance = Instance = this; }
Collider* GoosePlateform::Volume() const                   // the space above the shelf
{
    for (auto* c : object().GetAll<Collider>()) if (c->trigger) return c;
    return object().Get<Collider>();
}
bool GoosePlateform::ContainOneItem(const std::vector<BT_Generic_Item*>& items)
{
    auto* volume = Volume();
    if (!volume) return false;
    auto space = volume->WorldBounds();
    return std::ranges::any_of(items, [&](auto* item) { return item && space.Contains(item->object().Position()); });
}
GoosePlateform::OriInfo GoosePlateform::Offset(const BT_TetriBlock_Item& rod) const
{
    auto* camera = Camera::Main();
    return {rod.object().Position() - object().Position() - Vector3{0, float(rod.m_Value) * 0.5f, 0}, camera ? camera->size : 0};
}
void GoosePlateform::TriggerLasts(const Contact& c)
{
    auto* rod = c.object().Above<BT_TetriBlock_Item>();
    if (!rod || !ContainOneItem({rod})) return;            // one beside the shelf only brushes it
    // Only a rod that is held or moves by itself is measured again. One at rest keeps its last
    // place, so the sliding shelf can't falsify it.
    bool moves = rod->isHold || (rod->m_Rigidbody && rod->m_Rigidbody->velocity.Length() > 0.01f);
    auto known = std::ranges::find(m_LBt, rod, [](auto& entry) { return entry.first.get(); });
    if (known == m_LBt.end()) m_LBt.emplace_back(rod, Offset(*rod));
    else if (moves) known->second = Offset(*rod);
}
void GoosePlateform::TriggerEnded(const Contact& c)
{
    auto* rod = c.object().Above<BT_TetriBlock_Item>();
    // Rods destroyed in the meantime leave the list here too.
    std::erase_if(m_LBt, [=](auto& entry) { return !entry.first || entry.first.get() == rod; });
}
void GoosePlateform::LateFrame()
{
    if (object().Position() == _lastpos) return;
    for (auto& [rod, at] : m_LBt) if (rod) Carry(*rod, at);
    _lastpos = object().Position();
}
void GoosePlateform::Carry(BT_TetriBlock_Item& rod, const OriInfo& at) const
{
    auto* camera = Camera::Main();
    if (rod.isHold || rod.m_IsTaken || (camera && camera->WorldToView(rod.object().Position()).x > 0.99f)) return;
    // Half the present m_Value comes back on top of the foot: a rod of 4 centred 3 above the shelf
    // was stored as 1 and returns to 3; shrunk to 2, it goes to 2, on the same foot.
    rod.object().SetPosition(object().Position() + at.m_Pos + Vector3{0, float(rod.m_Value) * 0.5f, 0});
}
DESCRIBE(GoosePlateform, Component) {}
}
