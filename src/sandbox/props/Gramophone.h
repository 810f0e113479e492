/*
 * Declares a prop whose music loop is chosen by its record and toggled by a tap, and a component
 * that pins its object to the ground every frame.
 */
#pragma once
#include "engine/device/Sound.h"
#include "engine/drawing/Particles.h"
#include "sandbox/accessories/Dragable_Item.h"
#include "sandbox/props/Props.h"

namespace Veltrix::Duvorov::Core::Furniture {
struct GramonPhoneConfig : PropsConfig {
    std::optional<std::string> Sound;                      // its record, a music loop
    // Runs after the PropsConfig constructor and so replaces the empty name set there.
    GramonPhoneConfig() { PrefabName = "Gramophone"; }
};
// Plays music; a tap switches it off and on
class Gramophone : public Props {
    DESCRIBED(Gramophone)
public:
    std::string m_MusiqueName;
    // Null until Start has run; PlaySound does nothing before that.
    Ref<SoundSource> m_Sound;
    bool m_IsPlaying = false;
    Ref<Dragable_Item> m_DgbItm;
    Ref<Particles> m_Particles;
    // Narrower than in Props: a plain PropsConfig is refused here.
    bool CanConfig_LL(const IConfig* config) const override { return dynamic_cast<const GramonPhoneConfig*>(config); }
    void Config_LL(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig_LL() const override;
    void PlaySound(bool on);
    void Start() override;
    void Destroyed() override;
};
// A standing stone never leaves the ground
class MenhirScript : public Component { DESCRIBED(MenhirScript) public: void Frame() override; };
}
namespace Veltrix::Duvorov {
using Core::Furniture::GramonPhoneConfig;
using Core::Furniture::Gramophone;
}
