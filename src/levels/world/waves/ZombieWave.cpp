#include "levels/world/waves/ZombieWave.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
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
    auto at = we.m_PopPosition;
    if (we.m_Behaviour == AntiMozzleBehaviour::GoForwardAndStop) at.x -= 1.5f * float(FreePlace(we));
    auto* creature = Copy(Content::Load<Template>("Receptor/ReceptorFight"), at);
    m_Instanciated.emplace_back(creature);
    auto* script = creature->Below<AntiMozzleScript>();
    script->m_NeededNumb = number;
    script->m_Speed = we.m_Speed;
    script->m_Type = we.m_WaveType;
    script->m_Behaviour = we.m_Behaviour;
    if (auto* body = script->object().Get<Body>()) body->gravity = false;
}
// Who waits stands in a queue to the left. Balls are wide, but may be above each other.
int ZombieWave::FreePlace(const WaveElement& we) const
{
    auto isTaken = [&](Vector3 place) {
        return std::ranges::any_of(m_Instanciated, [&](auto& creature) {
            bool bothBalls = we.m_WaveType == WaveType::Ball && creature->template Below<AntiMozzleScript>(true)->m_Type == WaveType::Ball;
            auto apart = BodyOf(*creature) - place;
            return bothBalls ? apart.XY().Length() < 3.6f : std::fabs(apart.x) < 1.4f;
        });
    };
    int place = 0;
    while (place < 10 && isTaken(we.m_PopPosition - Vector3{1.5f * float(place), 0, 0})) ++place;
    return place;
}
DESCRIBE(ZombieWaveManager, Component) {}
}
