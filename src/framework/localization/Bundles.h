#pragma once
#include "engine/content/Content.h"
#include "engine/content/Types.h"
#include "framework/localization/Locales.h"
#include <list>
#include <map>
#include <unordered_map>

// Values by key: texts, pictures, sounds and fonts of one locale, grouped in bundles of one sort each
namespace Nimbal::Glocalization {
// A sort of localized values, e.g. KindOf<std::string>()
using LocalizationType = const Kind*;

struct ILocalization {
    virtual ~ILocalization() = default;
    virtual const std::string& Key() const = 0;
    virtual Value Object() const = 0;
    virtual LocalizationType Type() const = 0;
};
struct ILocalizationBundle {
    virtual ~ILocalizationBundle() = default;
    virtual Glocalization::LocalizationType LocalizationType() const = 0;
    virtual std::vector<std::shared_ptr<ILocalization>> All() const = 0;      // in order
    virtual const std::string& Name() const = 0;
};
// Makes a bundle of a file that is none yet
struct ILocalizationBundleParser {
    virtual ~ILocalizationBundleParser() = default;
    virtual Glocalization::LocalizationType LocalizationType() const = 0;
    virtual const std::type_info& ExternalBundleType() const = 0;
    virtual std::string ExternalBundleExtension() const = 0;                  // "txt"
    virtual std::string ExternalBundleFormat() const = 0;
    virtual std::shared_ptr<ILocalizationBundle> Parse(const std::string& bundlePath) = 0;
};

enum class LocalizationBundleMode { Standard, External };
struct LocalizationBundleEntry {
    LocalizationBundleMode localizationBundleMode = LocalizationBundleMode::Standard;
    std::string localizationBundlePath;                    // with its ending; a part up to "/Resources/" does not count
    std::string localizationTypeName;                      // "text", "Picture", "Clip", "Font" or "WidgetFont"
    std::shared_ptr<::Settings> localizationBundle;
    std::string externalLocalizationBundleFormat;
    std::string Extension() const;                         // without its dot; a path without one fails
    std::string LocalizationBundleResourcePath() const;
    Glocalization::LocalizationType LocalizationType() const;
};
struct LocalizationModule : ::Settings { std::vector<LocalizationBundleEntry> localizationBundleEntries; };
struct ILocalizationModuleProvider { virtual ~ILocalizationModuleProvider() = default; virtual std::vector<std::shared_ptr<LocalizationModule>> GetLocalizationModules(const GlocaleHold& locale) = 0; };

// Turns a locale's modules into bundles, each once
class LocalizationModuleManager : public ILocaleHandler {
public:
    using Bundles = std::vector<std::shared_ptr<ILocalizationBundle>>;
    LocalizationModuleManager(const std::vector<std::shared_ptr<ILocalizationModuleProvider>>& providers, const std::vector<std::shared_ptr<ILocalizationBundleParser>>& parsers);
    void OnLocaleSet(GlocaleHold locale, GlocaleHold localeUI) override;
    void RegisterModuleProvider(std::shared_ptr<ILocalizationModuleProvider> provider);
    void UnregisterModuleProvider(const std::shared_ptr<ILocalizationModuleProvider>& provider);
    void RegisterBundleParser(std::shared_ptr<ILocalizationBundleParser> parser);
    void UnregisterBundleParser(const std::shared_ptr<ILocalizationBundleParser>& parser);
    std::vector<std::shared_ptr<LocalizationModule>> ObtainLocalizationModules(const GlocaleHold& locale) const;
    std::vector<std::shared_ptr<LocalizationModule>> ObtainLocalizationModules() const { return ObtainLocalizationModules(localeUI); }
    Bundles LoadLocalizationModules(const GlocaleHold& locale);
    Bundles LoadLocalizationModules() { return LoadLocalizationModules(localeUI); }
    void UnloadLocalizationModules(const GlocaleHold& locale);
    void UnloadLocalizationModules() { UnloadLocalizationModules(locale); }
private:
    std::shared_ptr<ILocalizationBundle> Obtain(const LocalizationModule& module, const LocalizationBundleEntry& entry);
    GlocaleHold locale, localeUI;
    // Each entry is held with its module: a provider may make modules anew at every call
    using Entry = std::shared_ptr<const LocalizationBundleEntry>;
    std::map<Entry, std::shared_ptr<ILocalizationBundle>> localizationBundleMap;
    std::vector<std::shared_ptr<ILocalizationBundleParser>> bundleParsers;
    std::vector<std::shared_ptr<ILocalizationModuleProvider>> moduleProviders;
};

// One value under its key
template<class T> class Localization : public ILocalization {
public:
    std::string key;
    T resource{};
    Localization() = default;
    Localization(std::string key, T resource) : key(std::move(key)), resource(std::move(resource)) {}
    const std::string& Key() const override { return key; }
    const T& Resource() const { return resource; }
    Value Object() const override { return Value(resource); }
    LocalizationType Type() const override { return &KindOf<T>(); }
};

namespace Internal {
struct ILocalizationRepository {
    virtual ~ILocalizationRepository() = default;
    virtual LocalizationType GetLocalizationType() const = 0;
    virtual bool ContainsKey(const std::string& key) const = 0;
    virtual void Add(const std::shared_ptr<ILocalization>& localization) = 0;          // of this sort, else it fails
    virtual void Remove(const std::string& key) = 0;
    virtual void Remove(const ILocalization& localization) = 0;                        // whatever is held under its key
    virtual std::shared_ptr<ILocalization> GetLocalizationNonGeneric(const std::string& key) const = 0;
    virtual std::vector<std::string> Keys() const = 0;
};
// The values of one sort for one locale, in the order added
template<class T> class LocalizationRepository : public ILocalizationRepository {
public:
    using Entry = std::shared_ptr<Localization<T>>;
    LocalizationType GetLocalizationType() const override { return &KindOf<T>(); }
    bool ContainsKey(const std::string& key) const override { return localizationMap.contains(key); }
    std::shared_ptr<ILocalization> GetLocalizationNonGeneric(const std::string& key) const override { return GetLocalization(key); }
    Entry GetLocalization(const std::string& key) const { auto f = localizationMap.find(key); return f == localizationMap.end() ? nullptr : *f->second; }
    const T* Get(const std::string& key) const { auto l = GetLocalization(key); return l ? &l->resource : nullptr; }
    void Add(Entry localization)
    {
        if (ContainsKey(localization->key)) throw Failure("the key " + localization->key + " is there already");
        localizationList.push_back(localization);
        localizationMap[localization->key] = std::prev(localizationList.end());
    }
    void Add(const std::shared_ptr<ILocalization>& localization) override
    {
        auto fits = std::dynamic_pointer_cast<Localization<T>>(localization);
        if (!fits) throw OtherSort();
        Add(std::move(fits));
    }
    void Remove(const std::string& key) override
    {
        auto f = localizationMap.find(key);
        if (f == localizationMap.end()) return;
        localizationList.erase(f->second);
        localizationMap.erase(f);
    }
    void Remove(const ILocalization& localization) override
    {
        if (localization.Type() != GetLocalizationType()) throw OtherSort();
        Remove(std::string(localization.Key()));
    }
    std::vector<std::string> Keys() const override { std::vector<std::string> keys; for (auto& l : localizationList) keys.push_back(l->key); return keys; }
    const std::list<Entry>& All() const { return localizationList; }
private:
    static Failure OtherSort() { return Failure("values of another sort have a repository of their own"); }
    std::list<Entry> localizationList;
    std::unordered_map<std::string, typename std::list<Entry>::iterator> localizationMap;
};
}
}
