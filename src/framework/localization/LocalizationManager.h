/*
 * Offers localized values by key, either as an untyped Value or as a T through the templates. The
 * templates turn T into the address of its Kind with KindOf<T>(), and that address selects the
 * manager of the sort. Loading follows from OnLocaleSet() and Initialize(), while the load and
 * unload calls are also open to callers.
 */
#pragma once
#include "framework/localization/TypeManagers.h"

namespace Nimbal::Glocalization {
// Loads what the interface locale needs and answers for all sorts of values
class LocalizationManager : public ILocaleHandler, public IInitializable {
public:
    LocalizationManager(std::shared_ptr<LocalizationModuleManager> modules, const LocaleSettings& settings, const std::vector<std::shared_ptr<ILocalizationTypeManager>>& managers);
    // The member bears the name of its type, hence the namespace in front. Name lookup before a ::
    // passes over data members, so LocaleManagementPolicy::Manual still finds the type inside the
    // class. A changed value takes effect at the next Load().
    Glocalization::LocaleManagementPolicy LocaleManagementPolicy;
    void OnLocaleSet(GlocaleHold locale, GlocaleHold localeUI) override;
    void Initialize() override;
    // Not the same as the flag initialized, which says that Initialize() has run. Registration
    // asks this one to decide whether there is a locale to pass on.
    bool Initialized() const { return bool(locale); }      // a locale was told

    void RegisterLocalizationManagerNonGeneric(std::shared_ptr<ILocalizationTypeManager> manager);
    template<class T> void RegisterLocalizationManager(std::shared_ptr<Plugin::LocalizationTypeManager<T>> manager) { RegisterLocalizationManagerNonGeneric(std::move(manager)); }
    const std::vector<LocalizationType>& SupportedLocalizationTypes() const { return supportedLocalizationTypes; }
    std::shared_ptr<ILocalizationTypeManager> GetLocalizationManager(LocalizationType type) const;      // null for one that is not supported
    // Null in two cases: nothing is registered for the kind of T, or what is registered is not a
    // LocalizationTypeManager<T>.
    template<class T> std::shared_ptr<Plugin::LocalizationTypeManager<T>> GetLocalizationManager() const { return std::dynamic_pointer_cast<Plugin::LocalizationTypeManager<T>>(GetLocalizationManager(&KindOf<T>())); }

    bool IsLocaleLoaded(const GlocaleHold& locale) const;
    void LoadLocalizations(const GlocaleHold& locale);
    void UnloadLocalizations(const GlocaleHold& locale);

    bool ContainsKey(const std::string& key, const GlocaleHold& locale) const;
    Value GetObject(const std::string& key, const GlocaleHold& locale) const;                          // of the first sort that has it; none is no failure
    Value GetObject(LocalizationType type, const std::string& key, const GlocaleHold& locale) const;   // a missing key fails
    std::vector<std::string> GetKeys(const GlocaleHold& locale) const;
    std::vector<std::string> GetKeys(const GlocaleHold& locale, LocalizationType type) const;
    // Without a manager for T the result is a default T, such as an empty string; with one, a
    // missing key is left to the manager.
    template<class T> T Get(const std::string& key) const { auto m = GetLocalizationManager<T>(); return m ? m->Get(key) : T(); }
    template<class T> T Get(const std::string& key, const GlocaleHold& locale) const { auto m = GetLocalizationManager<T>(); return m ? m->Get(key, locale) : T(); }
    template<class T> std::vector<std::string> GetKeys(const GlocaleHold& locale) const { return GetKeys(locale, &KindOf<T>()); }
private:
    void Load();
    GlocaleHold locale, localeUI;
    std::shared_ptr<LocalizationModuleManager> localizationModuleManager;
    std::vector<GlocaleHold> loadedLocales;
    std::vector<LocalizationType> supportedLocalizationTypes;
    // Serves lookups by type; the vector below keeps the order of registration, which lookups
    // without a type follow. Registration fills both together.
    std::map<LocalizationType, std::shared_ptr<ILocalizationTypeManager>> localizationTypeManagerMap;
    std::vector<std::shared_ptr<ILocalizationTypeManager>> localizationTypeManagers;
    // The second flag notes a locale that came before Initialize(); once the first is true, the
    // second is no longer read.
    bool initialized = false, deferredInitialization = false;
};
}
