/*
 * Runs the tweens: an update turns elapsed time into a value, stores it in m_Result and then fires
 * m_UpdateValue, so listeners can read it with GetValue. ActionInterpolateParts splits a vector or
 * colour into one ActionInterpolate per float and runs them in an ActionParallel. EndAction
 * reports the exact end value, also when called early.
 */
#include "foundation/actions/Tweens.h"
#include "engine/base/Clock.h"

namespace Veltrix::Duvorov {
// A duration of 0 counts as done, which also avoids the division.
static float Share(float start, float duration) { return duration > 0 ? Clamp01((Now() - start) / duration) : 1; }

ActionInterpolate::ActionInterpolate(InterpolateFct::Equations eq, float start, float end, float seconds, Fct update) : m_Duration(seconds), m_StartValue(start), m_EndValue(end), m_InterpolType(eq)
{
    if (update) m_UpdateValue += std::move(update);
}
float ActionInterpolate::GetProgression() const { return Share(m_StartTime, m_Duration); }
void ActionInterpolate::StartAction() { m_StartTime = Now(); }
bool ActionInterpolate::Update_LL()
{
    float elapsed = Now() - m_StartTime;
    if (elapsed >= m_Duration) { EndAction(); return false; }
    // From 10 to 30 over 2 seconds, a linear curve at 0.5 seconds gives 20 * 0.25 = 5, so the
    // result is 15.
    m_Result = m_StartValue + InterpolateFct::Interpol(m_InterpolType, elapsed, 0, m_EndValue - m_StartValue, m_Duration);
    m_UpdateValue();
    return true;
}
void ActionInterpolate::EndAction()
{
    m_Result = m_EndValue;
    m_UpdateValue();
}

template<class V> ActionInterpolateParts<V>::ActionInterpolateParts(InterpolateFct::Equations eq, V start, V end, float seconds, Fct update) : m_Duration(seconds), m_StartValue(start), m_EndValue(end), m_InterpolType(eq)
{
    if (update) m_UpdateValue += std::move(update);
}
template<class V> float ActionInterpolateParts<V>::GetProgression() const { return Share(m_StartTime, m_Duration); }
template<class V> void ActionInterpolateParts<V>::StartAction()
{
    m_DoAction = true;
    m_StartTime = Now();
    m_ActP = std::make_shared<ActionParallel>();
    // 2 for Vector2, 3 for Vector3. The casts below need a V made of floats only.
    constexpr size_t parts = sizeof(V) / sizeof(float);
    for (size_t i = 0; i < parts; ++i) {
        auto part = std::make_shared<ActionInterpolate>(m_InterpolType, reinterpret_cast<float*>(&m_StartValue)[i], reinterpret_cast<float*>(&m_EndValue)[i], m_Duration);
        // p is a raw pointer: a shared one would make the part own itself through its own event
        // and never be freed.
        part->m_UpdateValue += [this, i, p = part.get()] { reinterpret_cast<float*>(&m_Result)[i] = p->GetValue(); };
        m_ActP->AddAction(part);
    }
    m_ActP->StartAction();
}
template<class V> bool ActionInterpolateParts<V>::Update_LL()
{
    // The update in which the parts finish still returns true; the next one comes here, repeats
    // the end value and returns false.
    if (!m_DoAction) { EndAction(); return false; }
    m_DoAction = m_ActP->Update_LL();
    m_UpdateValue();
    return true;
}
template<class V> void ActionInterpolateParts<V>::EndAction()
{
    m_Result = m_EndValue;
    m_UpdateValue();
}
template<class V> void ActionInterpolateParts<V>::Abort()
{
    if (m_ActP) m_ActP->Abort();
    ActionBase::Abort();
}
// The template bodies are in this source file, so another V needs its own line here or it will not
// link.
template class ActionInterpolateParts<Vector2>;
template class ActionInterpolateParts<Vector3>;
template class ActionInterpolateParts<Colour>;
}
