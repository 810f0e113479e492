#include "creatures/items/InertiaCalculator.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov {
void InertiaCalculator::Add(Vector3 position)
{
    auto* camera = Camera::Main();                         // a finger that rests at the edge moves the view, but throws nothing
    m_LastPos.push_back(camera ? position - camera->object().Position() : position);
    if (m_LastPos.size() > 4) m_LastPos.erase(m_LastPos.begin());
}
Vector3 InertiaCalculator::GetAverageSpeed() const
{
    int n = int(m_LastPos.size());
    if (n < 3) return {};
    return (m_LastPos[size_t(n) - 2] - m_LastPos[0]) / float(n - 2);
}
}
