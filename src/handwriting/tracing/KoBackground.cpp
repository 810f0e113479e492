/*
 * Crossfades two cloud sprites without end, through actions that Frame advances.
 */
#include "handwriting/tracing/KoBackground.h"
#include "foundation/actions/Sequences.h"

namespace Veltrix::Duvorov {
static Action FadeCloud(const Ref<SpriteRenderer>& cloud, float from, float to)
{
    return Tween(InterpolateFct::Equations::Linear, from, to, 3, [cloud](float alpha) { if (cloud) cloud->colour.a = alpha; });
}
void KoBackground::Enabled()
{
    m_ActMgr.Start();
    AddCycle();
    m_ActMgr.Update();                                     // faint from the first picture on
}
void KoBackground::AddCycle()
{
    // One cloud rises from 0.15 to full alpha while the other sinks, then they swap. The last step
    // queues the next round, which keeps the cycle going.
    constexpr float Faint = 0.15f;
    auto pass = [](const Ref<SpriteRenderer>& comes, const Ref<SpriteRenderer>& goes) { return Together({FadeCloud(comes, Faint, 1), FadeCloud(goes, 1, Faint)}); };
    m_ActMgr.Add(InOrder({pass(m_Cloud1, m_Cloud2), pass(m_Cloud2, m_Cloud1), Then([this] { AddCycle(); })}));
}
DESCRIBE(KoBackground, Component) { FIELDS(m_Cloud1, m_Cloud2) }
}
