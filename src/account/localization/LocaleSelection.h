#pragma once
#include "framework/localization/LocaleSelectionMenu.h"

namespace Veltrix::AccountServices::Localization {
// At the start the screens speak the device's language, if it is offered. Other apps' settings stay as they are.
struct DefaultLocaleAutoDetectorInstaller : IInstaller {
    void InstallBindings(Container& container) override;
    static Nimbal::Glocalization::GlocaleHold GetStartupLocale(const Nimbal::Glocalization::LocaleSettings& settings);
};
// Shows the language button only where there is a choice
class LocaleSelectionMenuActivator : public Component {
    DESCRIBED(LocaleSelectionMenuActivator)
public:
    Ref<Nimbal::Glocalization::LocaleSelectionMenuButton> menuLauncher;
    void Start() override { RefreshActivation(); }
    void RefreshActivation();
};
}
