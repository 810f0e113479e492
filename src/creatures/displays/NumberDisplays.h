/*
 * Declares the factories and registries through which a NumConfig becomes a picture; the look is
 * chosen by choosing the registry.
 */
#pragma once
#include "creatures/designs/DesignFactories.h"

namespace Veltrix::Duvorov {
// Still pictures of a number
class FactoryMiniRodDisplay : public IFactory<SceneObject> { public: SceneObject* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override; };
// Like the factory above, it accepts only a NumConfig, so it has to be registered for that type.
class FactoryWriteDispay : public IFactory<SceneObject> { public: SceneObject* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override; };

struct FactoryRDisplayMini : FactoryRegistry<SceneObject> { FactoryRDisplayMini(); };          // the leading digit's rod, small
struct FactoryRDisplayHead : FactoryRegistry<SceneObject> { FactoryRDisplayHead(); };          // the square-headed rod
// The full value as text, blank for zero.
struct FactoryRDisplayWrite : FactoryRegistry<SceneObject> { FactoryRDisplayWrite(); };
struct FactoryRDisplayFullRod : FactoryRegistry<SceneObject> { FactoryRDisplayFullRod(); };
struct FactoryRDisplayOsmose : FactoryRegistry<SceneObject> { FactoryRDisplayOsmose(); };
}
