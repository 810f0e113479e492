/*
 * Keeps the bundles of the needed locales loaded and answers lookups by key through the registered
 * type managers. A locale arrives in OnLocaleSet(), which runs Load() at once or, before
 * Initialize(), leaves a flag for it to act on, so either order works. Load() works out which
 * locales are needed, drops or adds their bundles, then tells the managers. A bundle reaches its
 * manager by LocalizationType; lookups without a type ask the managers in order of registration.
 */
#include "framework/localization/LocalizationManager.h"
#include <algorithm>

namespace Nimbal::Glocalization {
LocalizationManager::LocalizationManager(std::shared_ptr<LocalizationModuleManager> modules, const LocaleSettings& settings, const std::vector<std::shared_ptr<ILocalizationTypeManager>>& managers)
    : LocaleManagementPolicy(settings.localeManagementPolicy), localizationModuleManager(std::move(modules))
{
    for (auto& m : managers) RegisterLocalizationManagerNonGeneric(m);
}
void LocalizationManager::OnLocaleSet(GlocaleHold l, GlocaleHold ui)
{
    locale = std::move(l);
    localeUI = std::move(ui);
    if (initialized) Load(); else deferredInitialization = true;
}
void LocalizationManager::Initialize()
{
    if (!std::exchange(initialized, true) && deferredInitialization) Load();
}

// The first manager of a type wins: a second one is logged and dropped before anything is stored.
// One that comes after a locale was told hears of it at once instead of waiting for the next
// change.
void LocalizationManager::RegisterLocalizationManagerNonGeneric(std::shared_ptr<ILocalizationTypeManager> manager)
{
    auto type = manager->LocalizationType();
    auto name = NameOf(*type);
    if (localizationTypeManagerMap.contains(type)) return Log::Error("The localization type " + name + " was already registered by manager " + name);
    localizationTypeManagerMap[type] = manager;
    supportedLocalizationTypes.push_back(type);
    localizationTypeManagers.push_back(manager);
    if (Initialized()) manager->OnLocaleSet(locale, localeUI);
}
std::shared_ptr<ILocalizationTypeManager> LocalizationManager::GetLocalizationManager(LocalizationType type) const
{
    if (auto f = localizationTypeManagerMap.find(type); f != localizationTypeManagerMap.end()) return f->second;
    Log::Info(NameOf(*type) + " localization is not supported");
    return nullptr;
}

// ---- what is loaded --------------------------------------------------------------------------------
bool LocalizationManager::IsLocaleLoaded(const GlocaleHold& l) const { return std::ranges::find(loadedLocales, l) != loadedLocales.end(); }
void LocalizationManager::Load()
{
    // Manual needs the interface locale alone; otherwise the list is refilled with what WalkBases
    // hands over, starting from localeUI.
    std::vector<GlocaleHold> needed{localeUI};
    if (LocaleManagementPolicy != LocaleManagementPolicy::Manual) {
        needed.clear();
        WalkBases(localeUI, [&](auto& l) { needed.push_back(l); return false; });
    }
    // With en and fr loaded and de and en needed, fr goes, de comes and en stays untouched. The
    // copy matters: UnloadLocalizations() erases from loadedLocales, which would upset both this
    // loop and the reference passed to it.
    if (LocaleManagementPolicy == LocaleManagementPolicy::AutoCascade)
        for (auto& l : std::vector(loadedLocales)) if (std::ranges::find(needed, l) == needed.end()) UnloadLocalizations(l);
    for (auto& l : needed) if (!IsLocaleLoaded(l)) LoadLocalizations(l);
    // Comes last, so that the managers already hold the new bundles when they hear of the locale.
    for (auto& m : localizationTypeManagers) m->OnLocaleSet(locale, localeUI);
}
// Call it only while IsLocaleLoaded() is false, as Load() does; otherwise the bundles are added
// again and l is listed twice. The locale is listed after its bundles, so an exception on the way
// leaves it unlisted.
void LocalizationManager::LoadLocalizations(const GlocaleHold& l)
{
    for (auto& bundle : localizationModuleManager->LoadLocalizationModules(l)) {
        auto f = localizationTypeManagerMap.find(bundle->LocalizationType());
        if (f != localizationTypeManagerMap.end()) f->second->Add(*bundle, l);
        else Log::Error("The localization type '" + NameOf(*bundle->LocalizationType()) + "' is not supported, consider registering the corresponding localization type manager");
    }
    loadedLocales.push_back(l);
}
void LocalizationManager::UnloadLocalizations(const GlocaleHold& l)
{
    if (!IsLocaleLoaded(l)) return Log::Error("Impossible to unload locale '" + l->cultureName + "' because it is not loaded");
    // No list of loaded bundles is kept here, so the module manager is asked for them again and
    // each is handed to its manager for removal.
    for (auto& bundle : localizationModuleManager->LoadLocalizationModules(l)) {
        auto f = localizationTypeManagerMap.find(bundle->LocalizationType());
        if (f != localizationTypeManagerMap.end()) f->second->Remove(*bundle, l);
        else Log::Error("The localization type '" + NameOf(*bundle->LocalizationType()) + "' is not supported, consider registering the corresponding localization type manager");
    }
    std::erase(loadedLocales, l);
}

// ---- values ------------------------------------------------------------------------------------------
bool LocalizationManager::ContainsKey(const std::string& key, const GlocaleHold& in) const
{
    return std::ranges::any_of(localizationTypeManagers, [&](auto& m) { return m->ContainsKey(key, in); });
}
// An asset value can be there and still point at no object; that counts as absent, like an empty
// Value.
static bool IsAbsent(const Value& v) { return !v || (v.kind->sort == Kind::Asset && !v.kind->record(v.data.get()).object); }
Value LocalizationManager::GetObject(const std::string& key, const GlocaleHold& in) const
{
    Value found;
    // The first manager that has the key decides, even if its value turns out to be absent.
    for (auto& m : localizationTypeManagers) if (m->ContainsKey(key, in)) { found = m->GetObject(key, in); break; }
    if (!IsAbsent(found)) return found;
    Log::Info("Key " + key + " not found in locale " + in->cultureName);
    return {};
}
Value LocalizationManager::GetObject(LocalizationType type, const std::string& key, const GlocaleHold& in) const
{
    if (auto m = GetLocalizationManager(type)) return m->GetObject(key, in);
    Log::Info(NameOf(*type) + " localization is not supported");
    return {};
}
std::vector<std::string> LocalizationManager::GetKeys(const GlocaleHold& in) const
{
    std::vector<std::string> all;
    // Keys are appended manager by manager, so a key that two sorts share appears twice.
    for (auto& m : localizationTypeManagers) try {
        std::ranges::copy(m->GetKeys(in), std::back_inserter(all));
    } catch (const Failure&) {}                            // nothing of this sort was ever loaded for it: it adds none
    return all;
}
// An unsupported type gives an empty list, but a Failure from the manager itself passes through
// here, unlike above.
std::vector<std::string> LocalizationManager::GetKeys(const GlocaleHold& in, LocalizationType type) const
{
    auto m = GetLocalizationManager(type);
    return m ? m->GetKeys(in) : std::vector<std::string>();
}
}
