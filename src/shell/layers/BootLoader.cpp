/*
 * Copies its prefab unless a living copy of the same name is already listed, and removes its own
 * object either way.
 */
#include "shell/layers/BootLoader.h"
#include "engine/Engine.h"
#include "engine/objects/Scenes.h"

namespace Veltrix::Duvorov {
RESETS(BootLoader::uniqueInstances)

bool BootLoader::InstanceExist(const Template& prefab)
{
    // Copies that ended with their scene are dropped first, so they can be made again.
    std::erase_if(uniqueInstances, [](auto& made) { return !made; });
    return std::ranges::any_of(uniqueInstances, [&](auto& made) { return made->Name() == prefab.name; });
}
void BootLoader::Created()
{
    Destroy(&object());
    if (!prefab || InstanceExist(*prefab)) return;
    CopyPlace place;
    if (m_KeepAlive) place.services = Scenes::AppServices();           // its scene's would end before it
    // InstanceExist compares names, so the copy must carry exactly the prefab's.
    place.prepare = [&](SceneObject& copy) { copy.SetName(prefab->name); };
    auto* made = Copy(prefab, place);
    if (m_KeepAlive) KeepAcrossScenes(*made);
    uniqueInstances.emplace_back(made);
}
DESCRIBE(BootLoader, Component) { FIELDS(prefab, m_KeepAlive) }
}
