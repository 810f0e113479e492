/*
 * Declares the two halves of a carried thing: a root that answers for records and a touchable part
 * that does the moving. Created, Configure and GetConfig all go through m_Movable, so the prefab
 * has to set it.
 */
#pragma once
#include "creatures/items/InertiaCalculator.h"
#include "engine/objects/SceneObject.h"
#include "foundation/records/MovablePropsConfig.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Furniture {
class MovableItem;

// A thing to count: a fixed root, and the part that the child carries about
class MovableProps : public Component, public IConfigurable {
    DESCRIBED(MovableProps)
public:
    Ref<MovableItem> m_Movable;
    int m_ZOffset = 0;                                     // depth at which the part stays
    // Empty, or not found, leaves the parent unchanged.
    std::string m_RootObjectName;
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const MovablePropsConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void Created() override;
};
class MovableItem : public Touchable {
    DESCRIBED(MovableItem)
public:
    Ref<MovableProps> m_MvPps;
    // True between touch down and touch up; ManualUpdate does nothing otherwise.
    bool _isHold = false;
    Vector3 _holdOffset;
    // Path of the current hold, cleared on release.
    InertiaCalculator m_InertiaCalculator;
    Ref<SceneObject> m_Render;
    // Overwritten with the root's m_ZOffset in Created.
    int m_Zoffset = 0;
    void OnTouchDown() override;
    void OnTouchUp() override;
    void ManualUpdate() override;
    void Start() override;
private:
    void SetColliders(bool on);
};
}
namespace Veltrix::Duvorov {
using Core::Furniture::MovableItem;
using Core::Furniture::MovableProps;
}
