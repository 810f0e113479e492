/*
 * Binds toggles and buttons to a shared TestSettings object, then opens the intro scene with it.
 * Start resets the settings before anything is shown, and each tap or toggle writes straight into
 * them. The start button works once and hands the scene load to SceneTransitioner. ParentGateTrial
 * is separate: a loop that launches the gate, waits for it and counts.
 */
#include "authoring/TestConfigurationView.h"
#include "engine/content/Types.h"
#include "engine/objects/Scenes.h"
#include "family/dialogs/ParentGateController.h"
#include "family/screens/SceneTransitioner.h"
#include <algorithm>

namespace Tamboro::Family::Testing {
// One template serves every enum setting: `chosen` says which field of TestSettings the button
// changes, and the names come from the enum's description.
template<class E> void TestConfigurationView::Offer(const Ref<Button>& button, E TestSettings::*chosen)
{
    auto show = [this, chosen, label = Ref(button->object().Below<TextWidget>())] { label->text = EnumName(KindOf<E>(), int(testSettings.get()->*chosen)); };
    show();
    button->Clicked.Add(this, [this, chosen, show] {
        auto names = EnumNames(KindOf<E>());
        auto& value = testSettings.get()->*chosen;
        // Steps to the following name and wraps round: with A, B, C, a tap on C gives A. The
        // current value must be among the names.
        auto next = std::ranges::find(names, EnumName(KindOf<E>(), int(value))) + 1;
        value = E(*EnumValue(KindOf<E>(), next == names.end() ? names.front() : *next));
        show();
    });
}
void TestConfigurationView::Start()
{
    // Must come before Offer, which writes the current values on the buttons at once.
    testSettings->Reset();
    clearDataToggle->Changed.Add(this, [this](bool on) { testSettings->freshStart = on; });
    useTestAnalytics->Changed.Add(this, [this](bool on) { testSettings->useTestAnalytics = on; });
    Offer(iosBrowserSetting, &TestSettings::iosBrowserSettings);
    Offer(androidBrowserSetting, &TestSettings::androidBrowserSettings);
    Offer(backendDomains, &TestSettings::backendEnvironment);
    Offer(profileSynchronizationModes, &TestSettings::profileSystemInstallationSyncMode);
    startButton->Clicked.Add(this, [this] {
        // `starts` is not set back, so a second tap can't load the scene twice.
        if (std::exchange(starts, true)) return;
        // Holds the settings themselves and not the view, so it doesn't depend on the view while
        // scenes change.
        std::function<Pause()> open = [settings = testSettings] {
            settings->TestEnvironment = true;
            auto load = LoadScene("TamboroFamilyIntro");
            Pause loaded = Pause::Time(0);
            loaded.sort = Pause::Sort::Task;
            loaded.done = [load, settings] { return load->Done(); };
            return loaded;
        };
        Detach(SceneTransitioner::Start(open, 0));
    });
}
DESCRIBE(TestConfigurationView, Component)
{
    FIELDS(testSettings, clearDataToggle, useTestAnalytics, iosBrowserSetting, androidBrowserSetting, backendDomains, profileSynchronizationModes, startButton)
}

Task<> ParentGateTrial::Play()
{
    for (int times = 1; gate; ++times) {
        ScreenController::AnyData data = std::make_shared<ParentGateScreenLaunchData>(true);
        // Waits until the gate is through, so the count rises only afterwards. A gate of another
        // type throws std::bad_cast and ends the loop.
        co_await dynamic_cast<ParentGateController&>(*gate).Launch(nullptr, data, Token());
        passed->text = std::to_string(times);
        co_await Seconds(1, Token());
    }
}
DESCRIBE(ParentGateTrial, Component) { FIELDS(gate, passed) }
}
