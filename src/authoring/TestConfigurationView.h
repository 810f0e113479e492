#pragma once
#include "engine/widgets/Widget.h"
#include "family/core/TestSettings.h"

namespace Tamboro::Family::Testing {
// Here testers begin the family edition with another back end, or as on a new tablet. What they choose lasts until the app ends.
class TestConfigurationView : public Component {
    DESCRIBED(TestConfigurationView)
public:
    std::shared_ptr<TestSettings> testSettings;
    Ref<Toggle> clearDataToggle, useTestAnalytics;
    Ref<Button> iosBrowserSetting, androidBrowserSetting, backendDomains, profileSynchronizationModes;     // a tap takes the next option
    Ref<Button> startButton;
    void Start() override;
private:
    template<class E> void Offer(const Ref<Button>& button, E TestSettings::*chosen);
    bool starts = false;
};
// Shows the gate of colours and shapes, again and again
class ParentGateTrial : public Component {
    DESCRIBED(ParentGateTrial)
public:
    Ref<Component> gate;
    Ref<TextWidget> passed;                                // how often
    void Start() override { Detach(Play()); }
private:
    Task<> Play();
};
}
