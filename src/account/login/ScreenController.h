#pragma once
#include "account/login/IScreenFlowController.h"
#include "framework/analytics/Analytics.h"
#include "framework/views/View.h"

namespace Veltrix::AccountServices::Login::Controllers {
// Plays one screen: shows it, and waits until whoever derives from this says that it is done
class ScreenController : public Component, public IScreenFlowController {
    DESCRIBED(ScreenController)
public:
    float delay = 0;                                       // seconds before the screen comes
    Ref<nimbal::ViewSystem::View> screen;
    void Created() override;
    void Destroyed() override { cancellationTokenSource.Cancel(); }
    Task<> Play(CancellationToken cancellationToken) override;
    void Complete();
protected:
    void MarkComplete() { complete = true; }               // the screen stays
    CancellationSource cancellationTokenSource;            // once cancelled, this screen can't be played any more
private:
    std::shared_ptr<Analytics::IAnalytics> analytics;
    bool complete = false;
};
// One that knows the class of its screen
template<class T> class ScreenControllerOf : public ScreenController {
public:
    T* Screen() const { return dynamic_cast<T*>(screen.get()); }
};
}
