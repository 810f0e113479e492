#pragma once
#include "engine/drawing/Animator.h"
#include "engine/objects/SceneObject.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core::PreSchool {
struct FlecheAnimConfig : IConfig {
    FlecheAnimConfig() { PrefabName = "FlecheAnim"; RootObject = ""; }
    bool IsRight = false;
};
// An arrow that appears, flies to the screen arrow of its side, and opens one more screen there
class FlecheAnim : public Component, public IConfigurable {
    DESCRIBED(FlecheAnim)
public:
    Ref<Animator> m_Anim;
    Ref<SceneObject> m_Fleche;                             // what flies
    bool m_IsRight = false;
    ActionMgr m_ActMgr;
    Ref<SceneObject> m_ArrowToGo;
    bool m_ActionComputed = false;                         // it is on its way

    void ComputeActionToGo();
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const FlecheAnimConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void Start() override;
    void Frame() override;
};

// Shakes another object, the view for one: that hangs on it for as long as it shakes
class Shaker : public Component {
    DESCRIBED(Shaker)
public:
    Ref<Animator> m_Animator;
    Ref<SceneObject> m_ShakedObject;
    bool m_IsShaking = false;
    void Skake(SceneObject& o);
    void Reset();
    void Frame() override;
};
}
