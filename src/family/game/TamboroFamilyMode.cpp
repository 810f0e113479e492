/*
 * Adapts scenes to the family edition, by removing an object or its components where a family
 * manager exists, and by leading on to a next scene.
 */
#include "family/game/TamboroFamilyMode.h"
#include "family/core/TamboroFamilyManager.h"

namespace Veltrix::Duvorov {
void TamboroFamilyMode::Created()
{
    if (!Tamboro::Family::TamboroFamilyManager::Instance) return;
    // An empty list removes the whole object at once; otherwise just the listed components go, and
    // empty entries are skipped.
    if (components.empty()) return DestroyNow(&object());
    for (auto& c : components) if (c) Destroy(c.get());
}
DESCRIBE(TamboroFamilyMode, Component) { FIELDS(components) }

static Task<> Load(std::string scene)
{
    auto load = LoadScene(scene);
    co_await load->Wait();
}
// The load destroys the transitioner; its cover has to go all the same
void SceneMonoLoader::Start()
{
    // Taken by value, since the load may outlast this component.
    std::string scene = sceneField;
    if (transitioner) Detach(Transitions::TransitionerExtensions::Transition(Container::Hold(transitioner.get()), [scene](CancellationToken) { return Load(scene); }));
    else Detach(Load(scene));
}
DESCRIBE(SceneMonoLoader, Component) { FIELDS(transitioner, sceneField) }
}
