/*
 * Copies the bound custom elements into the containers of a scene whose anchors match. Start takes
 * the elements that are bound by then; later ones can be handed to AddCustomElement directly. Each
 * copy has its own service container, which this component ticks every frame and disposes of when
 * it is destroyed.
 */
#include "account/modes/SceneCustomizer.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::SceneCustomizer {
void SceneCustomizationContainer::Created() { Services().Bind<ISceneCustomizationContainer>(this); }
void SceneCustomizationContainer::Start() { for (auto& element : Services().All<ISceneCustomElement>()) AddCustomElement(*element); }
void SceneCustomizationContainer::AddCustomElement(const ISceneCustomElement& element)
{
    for (auto& container : containers) {
        // The loop goes on after a match, so an element is copied into each container with its
        // anchor. If none has it, nothing is added and nothing is reported.
        if (container.anchor != element.Anchor()) continue;
        CopyPlace place;
        place.parent = container.transform.get();
        place.services = std::make_shared<Container>(object().Name(), std::vector{std::static_pointer_cast<Container>(Services().shared_from_this())});       // installers may come along
        auto* added = Copy(element.Prefab(), place);
        switch (element.SiblingMode()) {
        case SiblingIndexMode::First: added->PutFirst(); break;
        case SiblingIndexMode::Last: added->PutLast(); break;
        case SiblingIndexMode::Index: added->PutAt(std::clamp(element.SiblingIndex(), 0, int(object().Children().size()))); break;
        default: throw std::out_of_range("There is no such place among siblings");
        }
        copies.push_back(place.services);
        // Comes after Copy, since the copied object may bring installers for this container, and
        // after the container was stored, so that Frame and Destroyed reach it.
        place.services->Initialize(Container::Failing::IsLogged);
    }
}
void SceneCustomizationContainer::Frame() { for (auto& services : copies) services->Tick(); }
// The list is emptied before the first Dispose, so a second call finds nothing left to dispose of.
void SceneCustomizationContainer::Destroyed() { for (auto& services : std::exchange(copies, {})) services->Dispose(); }
DESCRIBE(SceneCustomizationContainer::SceneCustomElement) { FIELDS(anchor, prefabResource, prefab, siblingIndex, siblingIndexMode) }
DESCRIBE(SceneCustomizationContainer::SceneCustomContainer) { FIELDS(transform, anchor) }
DESCRIBE(SceneCustomizationContainer, Component) { FIELDS(containers) }
DESCRIBE(ScriptableSceneCustomElementBundle, Settings) { FIELDS(elements) }
}
