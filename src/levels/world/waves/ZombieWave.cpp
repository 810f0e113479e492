/*
 * Lets out the creatures of a wave when their time comes. Update first forgets those that are
 * gone, then goes through the waiting list, and Create copies a creature and hands its number,
 * speed, shape and behaviour to its script. FreePlace finds room for the ones that stand still.
 */
#include "levels/world/waves/ZombieWave.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
// A walking creature moves the object its script sits on, so the distance is measured to that one.
static Vector3 BodyOf(const SceneObject& creature)
{
    auto* script = creature.Below<AntiMozzleScript>(true);
    return script ? script->object().Position() : creature.Position();
}
void ZombieWave::Launch() { m_StartTime = Now(); }
void ZombieWave::Update()
{
    std::erase_if(m_Instanciated, [](auto& creature) { return !creature; });
    if (m_StartTime == -1) return;
    constexpr float hurry = 0.05f;                         // nobody shall wait for the next one with nothing to do
    float e = Now() - m_StartTime;
    std::erase_if(m_LElement, [&](const WaveElement& next) {
        // Counts once for each element still waiting: with four of them and nobody out, the start
        // goes back 0.2 seconds a frame. The e above is already taken, so this shows from the next
        // frame on.
        if (m_Instanciated.empty()) m_StartTime -= hurry;
        if (e <= next.m_Time) return false;
        Create(next);
        return true;
    });
}
void ZombieWave::Create(const WaveElement& we)
{
    int number = we.m_Value.at(0);
    Log::Info("Create " + std::to_string(number) + " ! ");
    bool waits = we.m_Behaviour == AntiMozzleBehaviour::GoForwardAndStop;
    auto* creature = Copy(Content::Load<Template>("Receptor/ReceptorFight"), waits ? FreePlace(we) : we.m_PopPosition);
    m_Instanciated.emplace_back(creature);
    auto* script = creature->Below<AntiMozzleScript>();
    script->m_NeededNumb = number;
    script->m_Speed = we.m_Speed;
    script->m_Type = we.m_WaveType;
    script->m_Behaviour = we.m_Behaviour;
    if (auto* body = script->object().Get<Body>()) body->gravity = false;
}
// Who waits stands in a queue to the left. Balls are large, but may be above each other: each goes where it covers no other.
Vector3 ZombieWave::FreePlace(const WaveElement& we) const
{
    constexpr float apart = 1.5f, lowest = 3.9f;
    auto nearest = [&](Vector3 place, float heightCounts) {
        float least = 100;
        for (auto& other : m_Instanciated) {
            auto way = BodyOf(*other) - place;
            least = std::min(least, std::hypot(way.x, way.y * heightCounts));
        }
        return least;
    };
    auto place = we.m_PopPosition;
    // Height counts as 0, so rods never share a column: with one at x = 6, the next goes to 4.5.
    // The 0.1 keeps a neighbour at just 1.5 from counting as too near through rounding.
    if (we.m_WaveType == WaveType::Block) {
        while (nearest(place, 0) < apart - 0.1f) place.x -= apart;
        return place;
    }
    // Tries 5 columns at 4 heights, 3.9 to 9.9, and keeps the place farthest from its nearest
    // neighbour. On a tie the earlier one stays, so with nobody out it is m_PopPosition itself.
    for (int left = 0; left < 5; ++left) for (int up = 0; up < 4; ++up) {
        Vector3 other{we.m_PopPosition.x - apart * float(left), lowest + 2 * float(up), place.z};
        if (nearest(other, 1) > nearest(place, 1)) place = other;
    }
    return place;
}
DESCRIBE(ZombieWaveManager, Component) {}
}
