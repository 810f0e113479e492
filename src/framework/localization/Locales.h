/*
 * Holds the locale data and the manager that works on it. Glocale objects sit in LocaleSettings
 * and are passed around as shared pointers; LocaleManager copies the pointers into its own list,
 * so registering and choosing locales leaves the settings as they were. It tracks a content locale
 * and an interface locale, each with a default, and reports changes of the current pair to
 * ILocaleHandler objects. Setters that take a name or a Culture look up the object first and end
 * in the one taking a GlocaleHold.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/base/Culture.h"
#include "engine/drawing/Picture.h"

// Which languages the app offers, and which are in use
namespace Nimbal::Glocalization {
struct LocalizationModule;

struct Glocale : ::Settings {
    std::string displayName, cultureName;                  // "nb-NO"
    std::shared_ptr<Glocale> baseLocale;                   // fills in what this one lacks
    std::shared_ptr<Picture> flagSmall, flagMedium, flagBig;
    std::vector<std::shared_ptr<LocalizationModule>> localizationModules;

    // nb-NO is shown as such if no display name was entered.
    const std::string& DisplayName() const { return displayName.empty() ? cultureName : displayName; }
    const std::string& CultureName() const { return cultureName; }
    const Culture& CultureInfo() const;
    operator const std::string&() const { return cultureName; }
    operator const Culture&() const { return CultureInfo(); }
private:
    mutable std::optional<Culture> cultureInfo;
};
using GlocaleHold = std::shared_ptr<Glocale>;
struct Locale : ::Settings {};

enum class LocaleManagementPolicy { Manual, ManualCascade, AutoCascade };
struct RemoteLocale {
    std::string name;
    GlocaleHold locale;
    std::string assetBundleName;
    // name just mirrors the locale for the saved data: whatever stood there is replaced by, say,
    // nb-NO, or by "none" if there is no locale.
    void BeforeSaving() { name = locale ? locale->cultureName : "none"; }
};
struct LocaleSettings : ::Settings {
    GlocaleHold defaultLocale, defaultLocaleUI;
    LocaleManagementPolicy localeManagementPolicy = LocaleManagementPolicy::Manual;
    std::vector<GlocaleHold> locales;                      // in menu order
    std::vector<RemoteLocale> remoteLocales;
    std::vector<GlocaleHold> DownloadableLocales() const;
};

// Told the content locale and the interface locale after each change; screens follow the second
struct ILocaleHandler {
    virtual ~ILocaleHandler() = default;
    virtual void OnLocaleSet(GlocaleHold locale, GlocaleHold localeUI) = 0;
};
struct IDefaultLocaleHandler { virtual ~IDefaultLocaleHandler() = default; virtual GlocaleHold DefaultLocale() const = 0; virtual void SetDefaultLocale(GlocaleHold locale) = 0; };
// Optional for a handler. Higher numbers are told earlier, and a handler without it counts as 0.
struct IPrioritizable { virtual ~IPrioritizable() = default; virtual int Priority() const = 0; };
namespace ILocaleHandlerExtensions { int Priority(const ILocaleHandler& handler); }

class LocaleManager : public IInitializable {
public:
    LocaleManager(std::shared_ptr<LocaleSettings> settings, const std::vector<std::shared_ptr<ILocaleHandler>>& handlers);
    // Tells all handlers the current pair, though each was told on registration as well.
    void Initialize() override { Notify(); }
    // Already true when the constructor ends, without waiting for Initialize.
    bool Initialized() const { return currentLocale && currentLocaleUI; }

    // The live list, not a copy: registering or unregistering a locale while looping over it
    // breaks the loop.
    const std::vector<GlocaleHold>& AvailableLocales() const { return locales; }
    void RegisterLocale(GlocaleHold locale);
    void UnregisterLocale(GlocaleHold locale);
    bool IsAvailable(const GlocaleHold& locale) const;
    // By name, unlike the overload above: another object named nb-NO passes here and fails there.
    bool IsAvailable(std::string_view cultureName) const { return bool(GetLocale(cultureName)); }
    bool IsAvailable(const Culture& culture) const { return IsAvailable(culture.Name()); }
    // Null if there is none; Existing is the version that throws.
    GlocaleHold GetLocale(std::string_view cultureName) const;
    GlocaleHold GetLocale(const Culture& culture) const { return GetLocale(culture.Name()); }

    const GlocaleHold& CurrentLocale() const { return currentLocale; }
    const GlocaleHold& CurrentLocaleUI() const { return currentLocaleUI; }
    const GlocaleHold& DefaultLocale() const { return defaultLocale; }
    const GlocaleHold& DefaultLocaleUI() const { return defaultLocaleUI; }
    void SetLocale(GlocaleHold locale);
    void SetLocale(std::string_view cultureName) { SetLocale(Existing(cultureName)); }
    void SetLocale(const Culture& culture) { SetLocale(Existing(culture)); }
    void SetLocaleUI(GlocaleHold locale);
    void SetLocaleUI(std::string_view cultureName);
    void SetLocaleUI(const Culture& culture) { SetLocaleUI(culture.Name()); }
    // Remembered only: nobody is told
    void SetDefaultLocale(GlocaleHold locale);
    void SetDefaultLocale(std::string_view cultureName) { SetDefaultLocale(Existing(cultureName)); }
    void SetDefaultLocale(const Culture& culture) { SetDefaultLocale(Existing(culture)); }
    void SetDefaultLocaleUI(GlocaleHold locale);
    void SetDefaultLocaleUI(std::string_view cultureName) { SetDefaultLocaleUI(Existing(cultureName)); }
    void SetDefaultLocaleUI(const Culture& culture) { SetDefaultLocaleUI(Existing(culture)); }

    // By falling priority, equal ones in the order registered. A new one is told at once.
    void RegisterLocaleHandler(ILocaleHandler& handler);
    void UnregisterLocaleHandler(ILocaleHandler& handler);
    bool IsLocaleHandlerRegistered(const ILocaleHandler& handler) const;
private:
    // Loops over a copy, so handlers may come and go meanwhile; one that joins is told by its
    // registration. The pair is read at each call, so if a handler changes the locale, those after
    // it get the new value.
    void Notify();
    void NeedAvailable(const GlocaleHold& locale) const;
    GlocaleHold Existing(std::string_view cultureName) const;
    GlocaleHold Existing(const Culture& culture) const;
    std::shared_ptr<LocaleSettings> localeSettings;
    std::vector<ILocaleHandler*> localeHandlers;
    std::vector<GlocaleHold> locales;
    GlocaleHold defaultLocale, defaultLocaleUI, currentLocale, currentLocaleUI;
};
}
