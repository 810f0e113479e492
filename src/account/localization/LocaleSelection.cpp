/*
 * Picks the language at the start and decides whether the language button shows. The installer
 * turns the device's language into a culture name, looks for it among the offered locales and
 * binds settings with the find as default. The activator later counts the languages the
 * container's manager offers.
 */
#include "account/localization/LocaleSelection.h"
#include "engine/base/Container.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"
#include <algorithm>

namespace Veltrix::AccountServices::Localization {
using namespace Nimbal::Glocalization;

static std::string CultureOfDevice()
{
    switch (LanguageOfDevice()) {
        case DeviceLanguage::Finnish: return "fi";
        case DeviceLanguage::French: return "fr";
        case DeviceLanguage::Norwegian: return "nb";
        // A device language without a case of its own is treated as English.
        default: return "en";
    }
}
template<class F> static GlocaleHold First(const LocaleSettings& settings, F fits)
{
    auto found = std::ranges::find_if(settings.locales, fits);
    return found == settings.locales.end() ? nullptr : *found;
}
// The language by itself, else in the first of its regions
GlocaleHold DefaultLocaleAutoDetectorInstaller::GetStartupLocale(const LocaleSettings& settings)
{
    auto name = CultureOfDevice();
    Log::Info("current system language " + name);
    if (auto exact = First(settings, [&](auto& locale) { return locale->cultureName == name; })) return exact;
    // For "fr" this finds "fr-CA"; the hyphen keeps out longer codes that merely begin alike.
    // Among several regions the order in the settings decides.
    return First(settings, [&](auto& locale) { return locale->cultureName.starts_with(name + "-"); });
}
void DefaultLocaleAutoDetectorInstaller::InstallBindings(Container& container)
{
    auto settings = std::make_shared<LocaleSettings>(*container.Get<LocaleSettings>());
    // Without a match both defaults stay as configured.
    if (auto found = GetStartupLocale(*settings)) settings->defaultLocale = settings->defaultLocaleUI = found;
    container.Rebind(settings);
}
void LocaleSelectionMenuActivator::RefreshActivation()
{
    auto locales = Services().TryGet<LocaleManager>();
    // Without a LocaleManager the button is hidden, as it is with a single language.
    if (menuLauncher) menuLauncher->object().SetActive(locales && locales->AvailableLocales().size() > 1);
}
DESCRIBE(LocaleSelectionMenuActivator, Component) { FIELDS(menuLauncher) }
}
