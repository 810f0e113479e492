#pragma once
#include "framework/views/View.h"

namespace Veltrix::Analytics { struct IAnalytics; }
namespace Tamboro::Family {
class Session;
class TamboroFamilyManager;
struct ScreenLaunchData { virtual ~ScreenLaunchData() = default; };                // what a screen is told when it opens
struct ScreenCompletionDefault { virtual ~ScreenCompletionDefault() = default; };  // and what it answers

// One screen of the family's. Whoever launches it gets one answer.
class ScreenController : public Component {
    DESCRIBED(ScreenController)
public:
    using AnyData = std::shared_ptr<ScreenLaunchData>;
    using AnyCompletion = std::shared_ptr<ScreenCompletionDefault>;
    float delay = 0;                                       // seconds before it shows
    Ref<nimbal::ViewSystem::View> screen;
    Ref<nimbal::ViewSystem::View> spinnerView;             // or none
    Ref<TamboroFamilyManager> Manager;

    // Cancelled before the delay is over, it never shows; later the screen stays. One that is destroyed ends as cancelled.
    Task<AnyCompletion> Launch(Ref<TamboroFamilyManager> manager, AnyData data = nullptr, CancellationToken token = {});
    virtual void Complete(AnyCompletion result = nullptr);
    virtual void Error(std::exception_ptr failure);
    void Destroyed() override;
    std::shared_ptr<Family::Session> Session() const;
    std::shared_ptr<Veltrix::Analytics::IAnalytics> Analytics() const;
protected:
    virtual void LaunchScreen(const AnyData& data) = 0;          // the screen's own beginning
private:
    std::shared_ptr<Completion<AnyCompletion>> Observer;   // who waits for the answer
};
// One that knows its view
template<class TView> class ScreenControllerOf : public ScreenController {
public:
    TView* Screen() const { return dynamic_cast<TView*>(screen.get()); }
};
}
