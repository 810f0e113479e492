/*
 * Carries scene objects to text and back. On the way out SerializeScene gathers them, Serialize
 * replaces the registered list with them, and Write turns the records from Dump into text. On the
 * way in Populate reads the records and lets the registry find or make an object for each.
 */
#include "foundation/records/ConfigSerializor.h"
#include "engine/objects/SceneObject.h"
#include "foundation/records/MovablePropsConfig.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void ConfigSerializor::RegisterConfigurable(const Configurables& all)
{
    for (auto* c : all) if (std::ranges::find(registered, c, &Ref<IConfigurable>::get) == registered.end()) registered.emplace_back(c);
}
void ConfigSerializor::RegisterConfigurable(const SceneObject& o) { RegisterConfigurable(o.AllBelow<IConfigurable>()); }
Configurables ConfigSerializor::GetSceneConfigurable(const std::vector<std::string>& only, const std::vector<std::string>& skip)
{
    auto all = FindAll<IConfigurable>();
    std::erase_if(all, [&](auto* c) {
        auto name = FullNameOf(*c);
        // An empty only sets no limit, and skip wins over only.
        return (!only.empty() && !std::ranges::count(only, name)) || std::ranges::count(skip, name);
    });
    return all;
}

Configs ConfigSerializor::Dump()
{
    Configs all;
    // References that have become empty are passed over, as are objects held by another.
    for (auto& c : registered) if (c && !c->IsHeldByAnother()) all.push_back(c->GetConfig());
    return all;
}
std::string ConfigSerializor::Write() { return serializer.Serialize(Dump()); }
std::string ConfigSerializor::Serialize(const Configurables& all)
{
    Clear();
    RegisterConfigurable(all);
    return Write();
}
std::string ConfigSerializor::SerializeScene(const std::vector<std::string>& namesToSkip) { return Serialize(GetSceneConfigurable({}, namesToSkip)); }

Configurables ConfigSerializor::Populate(const Configs& records)
{
    Configurables made;
    // A null result keeps its place, so made[i] belongs to records[i].
    for (auto& record : records) made.push_back(registry->FindOrInstantiate(record));
    return made;
}
std::optional<Configurables> ConfigSerializor::Populate(const std::string& text)
{
    auto records = serializer.Deserialize<std::optional<Configs>>(text);
    // A stored null ends here, unlike an empty list, which gives an empty result.
    if (!records) return {};
    return Populate(*records);
}
namespace Utils::Save::Configurable { DESCRIBE(MovablePropsConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, MovPosition) } }
}
