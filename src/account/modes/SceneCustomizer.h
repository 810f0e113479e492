/*
 * Describes what may be added to a scene and where it may go. An element carries a template, an
 * anchor number and a wish for its place among siblings; a scene lists objects under anchor
 * numbers. The bundle binds its elements as services, and the scene's component collects them from
 * there, so neither side needs to know the other.
 */
#pragma once
#include "engine/base/Container.h"
#include "engine/content/Content.h"
#include "engine/objects/SceneObject.h"

// Things that the project puts into any scene that has a place for them
namespace Veltrix::AccountServices::SceneCustomizer {
enum class SiblingIndexMode { First, Last, Index };
struct ISceneCustomElement {
    virtual ~ISceneCustomElement() = default;
    virtual std::shared_ptr<Template> Prefab() const = 0;
    virtual int Anchor() const = 0;
    virtual int SiblingIndex() const = 0;
    virtual SiblingIndexMode SiblingMode() const = 0;
};
// Lets other code add an element after the scene's own Start has gone through the bound ones.
struct ISceneCustomizationContainer { virtual ~ISceneCustomizationContainer() = default; virtual void AddCustomElement(const ISceneCustomElement& element) = 0; };

class SceneCustomizationContainer : public Component, public ISceneCustomizationContainer {
    DESCRIBED(SceneCustomizationContainer)
public:
    struct SceneCustomElement : ISceneCustomElement {
        int anchor = 0;
        std::string prefabResource;                        // a path; it goes before the template
        std::shared_ptr<Template> prefab;
        // This default is the largest int, and it is clamped before use. It counts only in the
        // Index mode; First and Last ignore it.
        int siblingIndex = 2147483647;
        SiblingIndexMode siblingIndexMode = SiblingIndexMode::Last;
        // A path is loaded anew on each call, so the template is asked for once per matching
        // container.
        std::shared_ptr<Template> Prefab() const override { return prefabResource.empty() ? prefab : Content::Load<Template>(prefabResource); }
        int Anchor() const override { return anchor; }
        int SiblingIndex() const override { return siblingIndex; }
        SiblingIndexMode SiblingMode() const override { return siblingIndexMode; }
    };
    // Anchors are matched by equality and need not be unique: two entries with anchor 3 both
    // receive an element for 3.
    struct SceneCustomContainer { Ref<SceneObject> transform; int anchor = 0; };

    void Created() override;
    void Start() override;
    void Frame() override;
    void Destroyed() override;
    void AddCustomElement(const ISceneCustomElement& element) override;
    const std::vector<SceneCustomContainer>& Containers() const { return containers; }
    // Call this before Start if the bound elements are to find the new places. Copies already made
    // are not moved.
    void SetContainers(std::vector<SceneCustomContainer> to) { containers = std::move(to); }
private:
    std::vector<SceneCustomContainer> containers;
    std::vector<std::shared_ptr<Container>> copies;        // services of what was added, begun and ended with it
};
class ScriptableSceneCustomElementBundle : public Settings, public IInstaller {
public:
    std::vector<SceneCustomizationContainer::SceneCustomElement> elements;
    // Each element is bound as a copy of its own, so changing the list later does not alter what
    // was bound. It has to run before the scene component's Start, which reads the bindings once.
    void InstallBindings(Container& container) override { for (auto& element : elements) container.Bind<ISceneCustomElement>(std::make_shared<SceneCustomizationContainer::SceneCustomElement>(element)); }
};
}
