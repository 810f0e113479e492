#pragma once
#include "levels/world/waves/AntiMozzleScript.h"
#include <memory>

namespace Veltrix::Duvorov::Core::GameDesign {
// One creature of a wave: when it comes, where, and what calms it
struct WaveElement {
    float m_Time = 0;                                      // seconds after the launch
    std::vector<int> m_Value;                              // its number comes first
    WaveType m_WaveType = WaveType::Block;
    Vector3 m_PopPosition;
    float m_Speed = 1;
    AntiMozzleBehaviour m_Behaviour = AntiMozzleBehaviour::GoForward;
    WaveElement(float _Time, WaveType _Type, int _Value, Vector3 _PopPosition, float _speed = 1, AntiMozzleBehaviour _behaviour = AntiMozzleBehaviour::GoForward)
        : m_Time(_Time), m_Value{_Value}, m_WaveType(_Type), m_PopPosition(_PopPosition), m_Speed(_speed), m_Behaviour(_behaviour) {}
};

// Grumpy creatures that come one after the other. Whoever builds a level fills the list and launches it in the same frame.
class ZombieWave {
public:
    std::vector<WaveElement> m_LElement;                   // still to come
    float m_StartTime = -1;                                // of the launch, put back while nobody is there to be calmed
    std::vector<Ref<SceneObject>> m_Instanciated;          // who came out and still lives
    void Launch();
    void Update();                                         // once a frame
    void Create(const WaveElement& we);
    bool IsOver() const { return m_StartTime != -1 && m_LElement.empty() && m_Instanciated.empty(); }
private:
    Vector3 FreePlace(const WaveElement& we) const;
};

class ZombieWaveManager : public Component {               // runs the scene's wave
    DESCRIBED(ZombieWaveManager)
public:
    static inline Ref<ZombieWaveManager> Instance;
    std::shared_ptr<ZombieWave> m_Current = std::make_shared<ZombieWave>();
    void Created() override { Instance = this; }
    void Frame() override { m_Current->Update(); }
};
}
