/*
 * Holds which locales are offered and in use, and spreads changes to handlers. The constructor
 * checks the defaults, takes over the settings' locales, makes the defaults current and then adds
 * the handlers, which are told at once. SetLocale and SetLocaleUI demand an offered locale, stop
 * if it is already current, store it and call Notify. Lookups go by culture name, whereas
 * membership of a locale object goes by identity.
 */
#include "framework/localization/Bundles.h"
#include "framework/localization/Locales.h"
#include <algorithm>

namespace Nimbal::Glocalization {
const Culture& Glocale::CultureInfo() const
{
    // Looked up on first use and kept, so cultureName has to be final by then.
    if (!cultureInfo) cultureInfo = Culture::Named(cultureName);
    return *cultureInfo;
}
std::vector<GlocaleHold> LocaleSettings::DownloadableLocales() const
{
    std::vector<GlocaleHold> all;
    // A remote entry with no locale gives a null in the list.
    for (auto& r : remoteLocales) all.push_back(r.locale);
    return all;
}
int ILocaleHandlerExtensions::Priority(const ILocaleHandler& handler)
{
    // A cross-cast: the handler's class may add IPrioritizable beside ILocaleHandler. Without it
    // the priority is 0, so a handler with a negative one is told after the plain handlers.
    auto* p = dynamic_cast<const IPrioritizable*>(&handler);
    return p ? p->Priority() : 0;
}

LocaleManager::LocaleManager(std::shared_ptr<LocaleSettings> settings, const std::vector<std::shared_ptr<ILocaleHandler>>& handlers) : localeSettings(std::move(settings))
{
    if (!localeSettings->defaultLocale) throw Failure("Invalid locale settings: default locale must be defined");
    if (!localeSettings->defaultLocaleUI) throw Failure("Invalid locale settings: default locale UI must be defined");
    for (auto& l : localeSettings->locales) RegisterLocale(l);
    // Must come before the handlers are added, because RegisterLocaleHandler reports the current
    // pair only when both are set.
    defaultLocale = currentLocale = localeSettings->defaultLocale;
    defaultLocaleUI = currentLocaleUI = localeSettings->defaultLocaleUI;
    // Just the plain pointer is kept, not the shared one, so a handler needs another owner until
    // it is unregistered.
    for (auto& h : handlers) RegisterLocaleHandler(*h);
}
// One that leaves while the others are told is left out
void LocaleManager::Notify() { for (auto* h : std::vector(localeHandlers)) if (IsLocaleHandlerRegistered(*h)) h->OnLocaleSet(currentLocale, currentLocaleUI); }

// ---- what is offered ---------------------------------------------------------------------------
void LocaleManager::RegisterLocale(GlocaleHold locale)
{
    // Compares pointers: a second object named nb-NO is accepted, but GetLocale goes on returning
    // the first.
    if (IsAvailable(locale)) throw Failure("The given locale " + locale->cultureName + " was already added");
    locales.push_back(std::move(locale));
}
void LocaleManager::UnregisterLocale(GlocaleHold locale)
{
    auto refuse = [&](const char* why) { throw Failure("The given locale " + locale->cultureName + why); };
    if (!IsAvailable(locale)) refuse(" cannot be removed: not found");
    // Refused, like the next case, so that the locales in use stay among those offered.
    if (locale == currentLocale) refuse(" is the current locale, it cannot be removed");
    if (locale == currentLocaleUI) refuse(" is the current UI locale, it cannot be removed");
    std::erase(locales, locale);
}
bool LocaleManager::IsAvailable(const GlocaleHold& locale) const { return std::ranges::find(locales, locale) != locales.end(); }
GlocaleHold LocaleManager::GetLocale(std::string_view cultureName) const
{
    // Exact match, case included: nb-no does not find nb-NO.
    auto found = std::ranges::find(locales, cultureName, [](auto& l) -> std::string_view { return l->cultureName; });
    return found == locales.end() ? nullptr : *found;
}

// ---- what is in use -----------------------------------------------------------------------------
static Failure NotAvailable(std::string_view name) { return Failure("The given locale (" + std::string(name) + ") is not available in the current settings"); }
void LocaleManager::NeedAvailable(const GlocaleHold& locale) const { if (!IsAvailable(locale)) throw NotAvailable(locale ? locale->cultureName : ""); }
GlocaleHold LocaleManager::Existing(std::string_view name) const
{
    if (auto l = GetLocale(name)) return l;
    throw Failure("The given locale name (" + std::string(name) + ") does not correspond to any existing locale");
}
GlocaleHold LocaleManager::Existing(const Culture& culture) const
{
    if (auto l = GetLocale(culture)) return l;
    throw Failure("The given culture info (" + culture.Name() + ") does not correspond to any existing locale");
}
void LocaleManager::SetLocale(GlocaleHold locale)
{
    NeedAvailable(locale);
    if (locale == currentLocale) return;
    // Stored first, since Notify passes the members on.
    currentLocale = std::move(locale);
    Notify();
}
void LocaleManager::SetLocaleUI(GlocaleHold locale)
{
    NeedAvailable(locale);
    if (locale == currentLocaleUI) return;
    currentLocaleUI = std::move(locale);
    Notify();
}
void LocaleManager::SetLocaleUI(std::string_view name)
{
    auto locale = GetLocale(name);
    if (!locale) throw NotAvailable(name);
    SetLocaleUI(std::move(locale));
}
void LocaleManager::SetDefaultLocale(GlocaleHold locale) { NeedAvailable(locale); defaultLocale = std::move(locale); }
void LocaleManager::SetDefaultLocaleUI(GlocaleHold locale) { NeedAvailable(locale); defaultLocaleUI = std::move(locale); }

// ---- who is told -----------------------------------------------------------------------------------
void LocaleManager::RegisterLocaleHandler(ILocaleHandler& handler)
{
    if (IsLocaleHandlerRegistered(handler)) throw Failure("Locale Handler '" + FullNameOf(handler) + "' is already registered");
    int priority = ILocaleHandlerExtensions::Priority(handler);
    // Stops at the first handler of lower priority. With 10, 5, 0 in the list, a new 5 goes before
    // the 0 and after the older 5. Priorities are asked afresh each time, so a handler's must not
    // change while it is registered.
    auto place = std::ranges::find_if(localeHandlers, [&](auto* h) { return ILocaleHandlerExtensions::Priority(*h) < priority; });
    localeHandlers.insert(place, &handler);
    // Told after it is in the list, so it may unregister itself from within the call.
    if (Initialized()) handler.OnLocaleSet(currentLocale, currentLocaleUI);
}
void LocaleManager::UnregisterLocaleHandler(ILocaleHandler& handler)
{
    if (!IsLocaleHandlerRegistered(handler)) throw Failure("Impossible to unregister locale handler '" + FullNameOf(handler) + "' because it is not registered");
    std::erase(localeHandlers, &handler);
}
bool LocaleManager::IsLocaleHandlerRegistered(const ILocaleHandler& handler) const { return std::ranges::find(localeHandlers, &handler) != localeHandlers.end(); }

// cultureInfo is left out: it can be had again from cultureName.
DESCRIBE(Glocale, ::Settings) { FIELDS(displayName, cultureName, baseLocale, flagSmall, flagMedium, flagBig, localizationModules) }
DESCRIBE(Locale, ::Settings) {}
DESCRIBE(RemoteLocale) { FIELDS(name, locale, assetBundleName) BEFORE_WRITING(BeforeSaving) }
DESCRIBE(LocaleSettings, ::Settings) { FIELDS(defaultLocale, defaultLocaleUI, localeManagementPolicy, locales, remoteLocales) }
}
