/*
 * Offers values that change over time as actions, for sequences to run. A tween is built, given
 * listeners through m_UpdateValue or the update argument, then started and updated until it
 * returns false. The Tween functions cover the simple case: they build the tween and pass each new
 * value to a function.
 */
#pragma once
#include "engine/base/Numbers.h"
#include "foundation/actions/Composites.h"
#include "foundation/actions/InterpolateFct.h"

namespace Veltrix::Duvorov {
// Moves a number from a start to an end along an easing curve and reports each new value.
// The end value may be reported more than once.
class ActionInterpolate : public ActionBase {
public:
    using Fct = VoidDelegate;
    ActionInterpolate(InterpolateFct::Equations eq, float start, float end, float seconds, Fct update = nullptr);
    // 0 until the first update, not the start value.
    float GetValue() const { return m_Result; }
    float GetProgression() const;
    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override;

    float m_Result = 0, m_Duration, m_StartTime = 0, m_StartValue, m_EndValue;
    InterpolateFct::Equations m_InterpolType;
    Event<> m_UpdateValue;
};

// The same for each part of a vector or colour
template<class V> class ActionInterpolateParts : public ActionBase {
public:
    using Fct = VoidDelegate;
    ActionInterpolateParts(InterpolateFct::Equations eq, V start, V end, float seconds, Fct update = nullptr);
    V GetValue() const { return m_Result; }
    float GetProgression() const;
    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override;
    void Abort() override;

    V m_Result{};
    bool m_DoAction = false;
    float m_Duration;
    V m_StartValue, m_EndValue;
    InterpolateFct::Equations m_InterpolType;
    Event<> m_UpdateValue;
    float m_StartTime = 0;
    std::shared_ptr<ActionParallel> m_ActP;
};
struct ActionInterpolateVec : ActionInterpolateParts<Vector2> { using ActionInterpolateParts::ActionInterpolateParts; };
struct ActionInterpolateVec3 : ActionInterpolateParts<Vector3> { using ActionInterpolateParts::ActionInterpolateParts; };
struct ActionInterpolateColor : ActionInterpolateParts<Colour> {
    // Opaque black until the first update, where the other types begin with V{}.
    ActionInterpolateColor(InterpolateFct::Equations eq, Colour start, Colour end, float seconds, Fct update = nullptr) : ActionInterpolateParts(eq, start, end, seconds, std::move(update)) { m_Result = {0, 0, 0, 1}; }
};

// A tween that hands over each new value
inline Action Tween(InterpolateFct::Equations curve, float from, float to, float seconds, std::function<void(float)> use)
{
    auto tween = std::make_shared<ActionInterpolate>(curve, from, to, seconds);
    // The raw pointer is enough, as the tween owns the event that holds this function; a shared
    // one would be a cycle and leak the tween.
    tween->m_UpdateValue += [value = tween.get(), use = std::move(use)] { use(value->GetValue()); };
    return tween;
}
// Plain numbers are kept out, so whole numbers such as 0 and 1 go to the float version above.
// type_identity_t keeps V from being deduced from the last argument, which lets a lambda be
// passed.
template<class V> requires(!std::is_arithmetic_v<V>)
Action Tween(InterpolateFct::Equations curve, V from, V to, float seconds, std::type_identity_t<std::function<void(V)>> use)
{
    auto tween = std::make_shared<ActionInterpolateParts<V>>(curve, from, to, seconds);
    tween->m_UpdateValue += [value = tween.get(), use = std::move(use)] { use(value->GetValue()); };
    return tween;
}
}
