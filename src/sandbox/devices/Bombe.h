#pragma once
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "foundation/actions/ActionBase.h"
#include "sandbox/accessories/Dragable_Item.h"
#include "sandbox/props/Props.h"

namespace Veltrix::Duvorov::Core::Furniture {
// Swells in quickening beats, bursts, and the level begins anew; a tap in time removes it
class Bombe : public Props {
    DESCRIBED(Bombe)
public:
    float m_Timer = 10;
    Ref<Dragable_Item> m_DgbItm;
    std::shared_ptr<Template> m_ParticlesBase;
    std::unique_ptr<ActionMgr> m_ActMgr;
    Ref<SoundSource> m_MecheSound;
    void Created() override;
    void Frame() override;
    void Destroyed() override { Destroy(); }
    Action GetActionBatement(float t, float f, bool back);
    void BOOOOOM();
    void Destroy();                                        // the fuse goes quiet
};
class Trampoline : public Component {                      // its surface throws things back; here is its sound
    DESCRIBED(Trampoline)
public:
    void HitBegan(const Contact& c) override;
};
class Trash : public Component {                           // takes back creatures
    DESCRIBED(Trash)
public:
    std::shared_ptr<Template> m_Particles;
    void TriggerBegan(const Contact& c) override;
};
class TrashItem : public Component {                       // takes back things to count
    DESCRIBED(TrashItem)
public:
    std::shared_ptr<Template> m_Particles;
    void TriggerBegan(const Contact& c) override;
};
}
namespace Veltrix::Duvorov {
using Core::Furniture::Bombe;
using Core::Furniture::Trash;
using Core::Furniture::TrashItem;
}
