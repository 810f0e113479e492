#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Composites.h"
#include "modes/runner/level/RN_Level.h"
#include "modes/shared/steering/Behaviors.h"

// What lies and stands in a runner level. The character decides what a touch means; these move, burst and go.
namespace Veltrix::Duvorov::Core::Runner {
// Breathes where it lies, and bursts once when it is caught
class RN_Item : public Component, public IConfigurable {
    DESCRIBED(RN_Item)
public:
    ActionMgr actionManager;
    Ref<SceneObject> m_RootB;                              // what breathes
    Ref<SceneObject> m_RdSprt;                             // its picture, of a star a rod's
    Ref<TextLabel> m_Txt;                                  // its height, on a tag
    std::shared_ptr<Template> m_Particle;                  // what flies about when it bursts
    float m_MaxDanceScale = 1.12f, m_GrowScale = 1, m_StartAnimTime = 0, m_AnimDuration = 0.6f;
    bool m_IsAlive = true;                                 // nobody has caught it yet

    virtual void Explose() { actionManager.Add(ComputExplosion()); }
    virtual std::shared_ptr<ActionSerie> ComputExplosion();
    void Breath();
    void Created() override;
    void Frame() override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
protected:
    float Swing(float reach) const;                        // softly there and back
    void SetLabel(const RN_ItmConfig& record, bool shown) const;
    void KeepLabelSize() const;                            // however much the view shows
private:
    void SetPictureAlpha(float alpha) const;
};
template<class Config> class RN_ItemOf : public RN_Item {
public:
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const Config*>(config); }
    std::shared_ptr<IConfig> GetConfig() const override { return std::make_shared<Config>(); }
};
// A star wears the face of the number to press
class RN_Stars : public RN_ItemOf<RN_StarsConfig> {
    DESCRIBED(RN_Stars)
public:
    Ref<Steering::StB_Arrival> m_Arr;                      // of a vehicle that comes to it
    RN_Stars() { m_MaxDanceScale = 1.2f; m_GrowScale = 1.9f; }
    std::shared_ptr<ActionSerie> ComputExplosion() override;
    void Start() override;
    void Frame() override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
};
class RN_Coin : public RN_ItemOf<RN_CoinConfig> {
    DESCRIBED(RN_Coin)
public:
    RN_Coin() { m_MaxDanceScale = -4.4f; m_GrowScale = 3; m_AnimDuration = 1; }
    void Explose() override;
    Action ComputeCoinAnim();                              // toward the purse
    void Rotate();
    void Created() override;
    void Frame() override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
};
class RN_Height : public RN_ItemOf<RN_HeightConfig> {
    DESCRIBED(RN_Height)
public:
    void Frame() override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
};
class RN_Breakable : public RN_ItemOf<RN_BreakableConfig> { DESCRIBED(RN_Breakable) public: RN_Breakable() { m_GrowScale = 1.5f; } };

// ---- what stands: touching it is an impact ------------------------------------------------------------------
class RN_Wall : public Component, public IConfigurable {
    DESCRIBED(RN_Wall)
public:
    Ref<SceneObject> m_Wall;                               // the column
    float m_Height = 1;
    void ComputeWall();
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const RN_WallConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override { return std::make_shared<RN_WallConfig>(); }
};
class RN_Platform : public Component, public IConfigurable {
    DESCRIBED(RN_Platform)
public:
    Ref<SceneObject> m_Platform;                           // the plank
    float m_Length = 2;
    void ComputePlatform();
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const RN_PlatformConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override { return std::make_shared<RN_PlatformConfig>(); }
};
class RN_Windows : public Component, public IConfigurable {
    DESCRIBED(RN_Windows)
public:
    using WindowsType = Runner::WindowsType;
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const RN_WindowsConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>&) override {}
    std::shared_ptr<IConfig> GetConfig() const override { return std::make_shared<RN_WindowsConfig>(); }
};
// A piece of wall that ends the game
class WallPart : public Component { DESCRIBED(WallPart) public: void HitBegan(const Contact&) override; };
}
namespace Veltrix::Duvorov { using namespace Core::Runner; }
