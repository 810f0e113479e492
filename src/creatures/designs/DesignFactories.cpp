/*
 * Turns configuration records into scene objects: a template is loaded by a path built from a
 * name, copied, and the first configurable found on the copy receives the record. The registry's
 * constructor runs the makers from a static table keyed by place, and each maker registers the
 * factories for its kinds of record.
 */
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

FactoryRDesign::Makers& FactoryRDesign::All() { static Makers all; return all; }
FactoryRDesign::FactoryRDesign(Instantiator instantiator, const Makers& instead)
{
    // The table is a map, so makers run in ascending order of place. A replacement counts only at
    // a place the table already has, and an empty one leaves that place out.
    for (auto& [place, usual] : All()) {
        auto other = instead.find(place);
        if (auto& maker = other == instead.end() ? usual : other->second) maker(*this, instantiator);
    }
}

static const FactoryRDesign::Entry numbers(2, [](FactoryRDesign& registry, const Instantiator&) {
    // The deleter does nothing, because the factory is a shared instance that the registry must
    // not destroy.
    registry.RegisterFactory<NumConfig>(std::shared_ptr<IFactory<IConfigurable>>(&NumFactory::Instance(), [](auto*) {}));
});
}
