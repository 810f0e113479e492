#include "handwriting/tracing/KoBackground.h"
#include "foundation/actions/Tweens.h"

namespace Veltrix::Duvorov {
static Action FadeCloud(const Ref<SpriteRenderer>& cloud, float from, float to)
{
    auto fade = std::make_shared<ActionInterpolate>(InterpolateFct::Equations::Linear, from, to, 3.0f);
    fade->m_UpdateValue += [cloud, f = fade.get()] { if (cloud) cloud->colour.a = f->GetValue(); };
    return fade;
}
void KoBackground::Enabled()
{
    m_ActMgr.Start();
    AddCycle();
    m_ActMgr.Update();                                     // faint from the first picture on
}
void KoBackground::AddCycle()
{
    constexpr float Faint = 0.15f;
    auto cycle = std::make_shared<ActionSerie>();
    for (bool first : {true, false}) {
        auto phase = std::make_shared<ActionParallel>();
        phase->AddAction(FadeCloud(first ? m_Cloud1 : m_Cloud2, Faint, 1));
        phase->AddAction(FadeCloud(first ? m_Cloud2 : m_Cloud1, 1, Faint));
        cycle->AddAction(phase);
    }
    cycle->AddAction(ActionDelegate::AtStart([this] { AddCycle(); }));
    m_ActMgr.Add(cycle);
}
DESCRIBE(KoBackground, Component) { FIELDS(m_Cloud1, m_Cloud2) }
}
