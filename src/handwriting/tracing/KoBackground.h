#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
// Two clouds behind the pad that breathe in turn
class KoBackground : public Component {
    DESCRIBED(KoBackground)
public:
    Ref<SpriteRenderer> m_Cloud1, m_Cloud2;
    void Enabled() override;
    void Frame() override { m_ActMgr.Update(); }
private:
    void AddCycle();
    ActionMgr m_ActMgr;
};
}
