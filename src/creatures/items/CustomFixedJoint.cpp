/*
 * Hangs rods under one another by writing their positions rather than by a physics constraint. The
 * joint of the top rod walks down the stack and places each lower rod at a growing offset, with
 * the top's own rotation. A held rod has its box and gravity off until its joint is killed.
 */
#include "creatures/items/CustomFixedJoint.h"

namespace Veltrix::Duvorov {
BT_Generic_Item* CustomFixedJoint::Held() const { return connectedBody ? connectedBody->object().Get<BT_Generic_Item>() : nullptr; }

static void SetFree(BT_Generic_Item& rod, bool free)
{
    if (!rod.m_ColliderPhysic) rod.m_ColliderPhysic = rod.object().Get<BoxCollider>();
    if (rod.m_ColliderPhysic) rod.m_ColliderPhysic->SetOn(free);
    if (auto* body = rod.object().Get<Body>()) body->gravity = free;
}
void CustomFixedJoint::Refresh()
{
    auto *below = Held(), *own = object().Get<BT_Generic_Item>();
    if (!below || !own) return;
    // Half of both lengths: a 3 above a 5 gives -(5 + 3) * 0.5 = -4.
    m_OffsetPos = {0, -float(std::abs(below->m_Value) + std::abs(own->m_Value)) * 0.5f, 0};
    SetFree(*below, false);
}
void CustomFixedJoint::Kill()
{
    auto* below = Held();
    connectedBody = nullptr;
    if (auto* own = object().Get<BT_TetriBlock_Item>()) own->RefreshCollider(0, false);
    // If another joint has taken the rod over meanwhile, its physics must stay off.
    if (below && (!below->m_JoinedFrom || below->m_JoinedFrom == this)) SetFree(*below, true);
}
void CustomFixedJoint::UpdatePosition()
{
    if (!bti) bti = object().Get<BT_TetriBlock_Item>();
    // Joints further down return here, so one walk places the whole stack.
    if (!bti || bti->m_TetriFrom) return;
    auto top = object().Position(), turn = object().Rotation();
    Vector3 sum;
    for (auto* joint = this; joint;) {
        auto* below = joint->Held();
        if (!below) return;
        if (joint->m_OffsetPos == Vector3{}) joint->Refresh();
        sum += joint->m_OffsetPos;
        auto at = top + object().DirectionToWorld(sum);
        auto* body = joint->connectedBody.get();
        if (!body->kinematic) body->velocity = {};
        body->object().SetPosition(at);
        body->object().SetRotation(turn);
        joint = below->Joint();
    }
}
DESCRIBE(CustomFixedJoint, Component) { FIELDS(connectedBody, m_OffsetPos, isPassive) }
}
