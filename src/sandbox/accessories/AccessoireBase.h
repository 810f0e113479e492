#pragma once
#include "creatures/items/InertiaCalculator.h"
#include "engine/bodies/Physics.h"
#include "foundation/records/IConfig.h"
#include "sandbox/accessories/Dragable_Item.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
struct AccessoireBaseConfig : IConfig { AccessoireBaseConfig() { PrefabName = ""; RootObject = ""; } };

// Something small that a child picks up by its handle, throws and drops. Its object carries handle and body, first the
// solid collider, then a touch box that is in no list; the drawing stands in a child, since turning sets the scale.
class AccessoireBase : public Component, public IConfigurable {
    DESCRIBED(AccessoireBase)
public:
    std::vector<Ref<Collider>> m_LCollider;                // switched on and off together
    Ref<Dragable_Item> m_DgbItm;
    Ref<SceneObject> m_Renders;
    InertiaCalculator m_InertiaCalculator;
    bool m_IsOrientable = false;                           // faces the way it moves
    Vector3 m_PrecPos;
    bool m_Inverted = false;                               // faces left
    bool m_BlockOnWall = true;
    Ref<BoxCollider> m_ColliderStone;                      // by which planks carry and stop it

    bool CanConfig(const IConfig* config) const override { return CanConfig_LL(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override { Configure_LL(config); }
    std::shared_ptr<IConfig> GetConfig() const override { return GetConfig_LL(); }
    virtual void Init();                                   // listens to its handle
    virtual Vector3 AdaptPositionToMouse(Vector3 position) { return position; }
    virtual bool CanConfig_LL(const IConfig* config) const;
    virtual void Configure_LL(const std::shared_ptr<IConfig>& config);
    virtual std::shared_ptr<IConfig> GetConfig_LL() const;
    void SetPhysics(bool kinematic, bool colliders);
    void CreateBlockOnWall();
    void Update_ChangeOrientation();

    void Created() override;
    void Start() override;
    void Frame() override;
protected:
    void Describe(AccessoireBaseConfig& record) const;
private:
    void PanAtTheEdge() const;
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Accessoire; }
