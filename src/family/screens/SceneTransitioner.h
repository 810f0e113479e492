#pragma once
#include "framework/scenes/Transitioners.h"
#include "foundation/touch/IHasBackKey.h"

namespace Tamboro::Family {
// The cover behind which the family's scenes change. Each change has one of its own, which goes with it.
class SceneTransitioner : public Component, public Veltrix::Transitions::ITransitioner, public Veltrix::Duvorov::IHasBackKey {
    DESCRIBED(SceneTransitioner)
public:
    using Work = std::function<Task<>(CancellationToken)>;
    static constexpr const char* ResourcePath = "SceneTransitioner";
    // Covers the screen, does the work and frees the screen, whatever comes of it. Then the caller gets the failure.
    // A cover that is destroyed meanwhile cancels the work.
    static Task<> Start(Work task, CancellationToken cancellationToken = {}, float pause = 0);
    static Task<> Start(std::function<Pause()> operation, float pause);            // waits for what the operation says

    Ref<nimbal::ViewSystem::View> spinnerScreen;
    float pause = 0;                                       // seconds after the work
    void Created() override;
    Task<> Intro(CancellationToken token) override;
    Task<> Outro(CancellationToken token) override;
    bool IsOpen() const override { return true; }          // what it covers hears no back key
private:
    Task<> Run(std::function<Pause()> operation, CancellationToken token);
};
}
