#include "creatures/designs/DesignFactories.h"
#include "creatures/NumFactory.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov {
SceneObject* Instantiate(const std::string& path, const Instantiator& instantiator)
{
    CopyPlace place;
    place.services = instantiator;
    auto prefab = Content::Load<Template>(path);
    if (!prefab) throw ContentError("there is no template " + path);
    return Copy(prefab, place);
}
static IConfigurable* Configured(SceneObject& made, const std::shared_ptr<IConfig>& config)
{
    auto* first = SceneObjectExtension::GetConfigurable(made);
    if (first) first->Configure(config);
    return first;
}
SceneObject* FactoryPrefabGo::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    auto* made = Instantiate("Prefab/" + (name.empty() ? config->PrefabName.value_or("") : name), instantiator);
    Configured(*made, config);
    return made;
}
IConfigurable* FactoryPrefab::FindOrInstantiate(const std::shared_ptr<IConfig>& config) { return Configured(*Instantiate("Prefab/" + config->PrefabName.value_or(""), nullptr), config); }
IConfigurable* FactoryAccessories::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    auto name = config->PrefabName.value_or("");
    auto* made = Instantiate(folder + "/" + name, instantiator);
    made->SetName(name);
    return Configured(*made, config);
}

std::map<int, FactoryRDesign::Maker>& FactoryRDesign::Makers() { static std::map<int, Maker> all; return all; }
FactoryRDesign::FactoryRDesign(Instantiator instantiator) { for (auto& [place, maker] : Makers()) maker(*this, instantiator); }

static const FactoryRDesign::Entry numbers(2, [](FactoryRDesign& registry, const Instantiator&) {
    registry.RegisterFactory<NumConfig>(std::shared_ptr<IFactory<IConfigurable>>(&NumFactory::Instance(), [](auto*) {}));
});
}
