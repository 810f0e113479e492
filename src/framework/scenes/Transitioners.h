#pragma once
#include "engine/drawing/Animator.h"
#include "engine/content/Content.h"
#include "framework/views/View.h"

// Cover the screen around work that nobody should see
namespace Veltrix::Transitions {
struct ITransitioner {
    virtual ~ITransitioner() = default;
    virtual Task<> Intro(CancellationToken token = {}) = 0;            // ends when the screen is covered
    virtual Task<> Outro(CancellationToken token = {}) = 0;            // and when it is free again
};
// Several may need one cover at once: the first intro closes it, the last outro opens it
class CoverHolders {
public:
    bool Closes() { return count++ == 0; }
    bool Opens() { return count == 0 || --count == 0; }
private:
    int count = 0;
};
class MonoTransitioner : public Component, public ITransitioner {
public:
    void IntroTest() { Detach(Intro({})); }
    void OutroTest() { Detach(Outro({})); }
protected:
    CoverHolders holders;
};
class AnimatorTransitioner : public MonoTransitioner {
    DESCRIBED(AnimatorTransitioner)
public:
    Ref<Animator> animator;
    std::string introTrigger, outroTrigger;
    float introDuration = 0.4f, outroDuration = 0.4f;
    Task<> Intro(CancellationToken token) override;
    Task<> Outro(CancellationToken token) override;
};
class ViewTransitioner : public MonoTransitioner {
    DESCRIBED(ViewTransitioner)
public:
    Ref<nimbal::ViewSystem::View> view;
    float introDuration = 0.3f, outroDuration = 0.3f;
    Task<> Intro(CancellationToken token) override;
    Task<> Outro(CancellationToken token) override;
};

// Makes its cover from a template for each transition, one for those that overlap
class SceneTransitioner : public Shared, public ITransitioner {
public:
    struct Settings {
        std::string resourcePath;
        std::shared_ptr<Template> transitionTemplate;      // else the one at the path
        bool unloadAssets = false;
    };
    explicit SceneTransitioner(Settings settings, bool destroysFirst = false) : settings(std::move(settings)), destroysFirst(destroysFirst) {}
    Task<> Intro(CancellationToken token) override;
    Task<> Outro(CancellationToken token) override;
private:
    Settings settings;
    bool destroysFirst;                                    // the cover, before it lets go of assets
    Ref<MonoTransitioner> transitioner;
    int holders = 0;
    bool isClosed = false;
};
class SceneMonoTransitioner : public MonoTransitioner {
    DESCRIBED(SceneMonoTransitioner)
public:
    SceneTransitioner::Settings settings;
    void Created() override { sceneTransitioner = std::make_shared<SceneTransitioner>(settings); }
    Task<> Intro(CancellationToken token) override { return sceneTransitioner->Intro(std::move(token)); }
    Task<> Outro(CancellationToken token) override { return sceneTransitioner->Outro(std::move(token)); }
private:
    std::shared_ptr<SceneTransitioner> sceneTransitioner;
};
// The same as an asset
class ScriptableSceneTransitioner : public ::Settings, public Shared, public ITransitioner {
public:
    SceneTransitioner::Settings settings;
    Task<> Intro(CancellationToken token) override { return Transitioner().Intro(std::move(token)); }
    Task<> Outro(CancellationToken token) override { return Transitioner().Outro(std::move(token)); }
private:
    SceneTransitioner& Transitioner() { return *(sceneTransitioner ? sceneTransitioner : sceneTransitioner = std::make_shared<SceneTransitioner>(settings, true)); }
    std::shared_ptr<SceneTransitioner> sceneTransitioner;
};

// A transition as a scope: the screen is covered from its making until `DisposeAsync`
class AsyncDisposableTransitioner : public Shared, public IDisposable, public ITransitioner {
public:
    AsyncDisposableTransitioner(std::shared_ptr<ITransitioner> transitioner, CancellationToken token) : transitioner(std::move(transitioner)), cancellationToken(std::move(token)) {}
    static Task<std::shared_ptr<AsyncDisposableTransitioner>> Create(std::shared_ptr<ITransitioner> transitioner, CancellationToken token);
    Task<> DisposeAsync();
    void Dispose() override;                               // without an outro
    Task<> Intro(CancellationToken token) override { return transitioner->Intro(std::move(token)); }
    Task<> Outro(CancellationToken token) override { return transitioner->Outro(std::move(token)); }
private:
    std::shared_ptr<ITransitioner> transitioner;
    CancellationToken cancellationToken;
    bool isDisposed = false;
};

namespace TransitionerExtensions {
    inline auto Transition(std::shared_ptr<ITransitioner> transitioner, CancellationToken token = {}) { return AsyncDisposableTransitioner::Create(std::move(transitioner), std::move(token)); }
    // Intro, work, outro. Once the intro has begun the outro comes in every case; then a failure is passed on.
    Task<> Transition(std::shared_ptr<ITransitioner> transitioner, std::function<Task<>(CancellationToken)> work, CancellationToken token = {});
}
// Offers a scene's transitioner to its services
class TransitionerMonoInstaller : public Component, public IInstaller {
    DESCRIBED(TransitionerMonoInstaller)
public:
    Ref<MonoTransitioner> monoTransitioner;
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
}
