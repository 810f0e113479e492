/*
 * Holds localized values of a type T in one repository per locale and looks them up along a chain
 * of locales. Bundles carry the entries: Add puts those of a bundle into the repository of a
 * locale, and Remove takes them out again. A lookup goes through Find, which walks from the asked
 * locale along baseLocale until a repository answers. OnLocaleSet must run before the lookups that
 * name no locale, as both remembered locales are null until then. The plugin types at the end run
 * an installer on a container and then insist on a bound manager for their T.
 */
#pragma once
#include "engine/device/Sound.h"
#include "engine/drawing/Text.h"
#include "framework/localization/Bundles.h"

// For each sort of localized values: its bundles, and a manager that finds a value in a locale or in those it stands on
namespace Nimbal::Glocalization {
// Lets callers use a manager without knowing T: values come out as Value, and bundles go in as
// ILocalizationBundle. LocalizationType tells which sort of bundle fits.
struct ILocalizationTypeManager : ILocaleHandler {
    virtual Glocalization::LocalizationType LocalizationType() const = 0;
    virtual const ::Type& LocalizationBundleType() const = 0;
    virtual Value GetObject(const std::string& key) const = 0;
    virtual Value GetObject(const std::string& key, const GlocaleHold& locale) const = 0;
    virtual bool ContainsKey(const std::string& key) const = 0;
    virtual bool ContainsKey(const std::string& key, const GlocaleHold& locale) const = 0;
    virtual std::vector<std::string> GetKeys(const GlocaleHold& locale) const = 0;
    virtual void Add(const ILocalizationBundle& bundle, const GlocaleHold& locale) = 0;
    virtual void Remove(const ILocalizationBundle& bundle, const GlocaleHold& locale) = 0;
};
// Calls f for a locale and each one below it until f says yes. A circle ends at the first one met again.
template<class F> bool WalkBases(const GlocaleHold& from, F f) {
    // Remembers the locales already asked, by address. With a standing on b and b on a again, f is
    // called for a and b, then a is found here and the answer is false. A null start gives false
    // without a call of f.
    std::vector<const Glocale*> seen;
    for (auto l = from; l && std::find(seen.begin(), seen.end(), l.get()) == seen.end(); l = l->baseLocale) {
        if (f(l)) return true;
        seen.push_back(l.get());
    }
    return false;
}

namespace Plugin {
struct LocalizationBundle : ::Settings, ILocalizationBundle { const std::string& Name() const override { return name; } };
template<class T> struct LocalizationBundleOf : LocalizationBundle {
    std::vector<std::shared_ptr<Localization<T>>> localizations;
    // The address of the type serves as its identity. The manager of the same T answers with the
    // same KindOf<T>(), so a bundle and its manager can be matched by comparing the two.
    Glocalization::LocalizationType LocalizationType() const override { return &KindOf<T>(); }
    const std::vector<std::shared_ptr<Localization<T>>>& Localizations() const { return localizations; }
    // Builds a new vector at each call, but the pointers in it share the entries of localizations,
    // so a change to an entry is seen through both.
    std::vector<std::shared_ptr<ILocalization>> All() const override { return {localizations.begin(), localizations.end()}; }
};

template<class T> class LocalizationTypeManager : public ILocalizationTypeManager {
public:
    using Repository = Internal::LocalizationRepository<T>;
    Glocalization::LocalizationType LocalizationType() const override { return &KindOf<T>(); }
    void OnLocaleSet(GlocaleHold l, GlocaleHold ui) override
    {
        // Must compare before localeUI is overwritten below. ObtainRepository makes an empty
        // repository if the locale has none yet, and the pointer stays good when Add brings in
        // other locales later, since a std::map doesn't move its elements on insertion.
        if (ui != localeUI) localeRepository = &ObtainRepository(ui);
        locale = std::move(l);
        localeUI = std::move(ui);
    }
    bool ContainsKey(const std::string& key) const override { return ContainsKey(key, locale); }
    // Tests the pointer and not the value behind it, so a text that is found but empty still
    // counts as present.
    bool ContainsKey(const std::string& key, const GlocaleHold& in) const override { return Find(key, in); }
    T Get(const std::string& key) const { return Get(key, localeUI); }
    T Get(const std::string& key, const GlocaleHold& in) const
    {
        // Copies the value out, so the caller's result doesn't depend on the repository
        // afterwards. A miss in the whole chain throws; there is no default value.
        if (auto* found = Find(key, in)) return *found;
        throw Failure("The key " + key + " was not found for locale " + (in ? in->name : "") + ".");
    }
    Value GetObject(const std::string& key) const override { return GetObject(key, localeUI); }
    Value GetObject(const std::string& key, const GlocaleHold& in) const override { return Value(Get(key, in)); }
    void Add(const ILocalizationBundle& bundle, const GlocaleHold& to) override
    {
        // Creates the repository at the first bundle for this locale, so nobody has to register a
        // locale beforehand.
        auto& repository = ObtainRepository(to);
        for (auto& l : bundle.All()) {                     // the first value of a key stays
            // Asked anew for each entry, so a key that stands twice within one bundle is caught as
            // well. If "title" is already "Play" and this bundle says "Start", "Play" stays, the
            // clash is logged and the other entries still go in.
            if (repository.ContainsKey(l->Key())) Log::Error("The key " + l->Key() + " of " + bundle.Name() + " stands in another bundle too");
            else repository.Add(l);
        }
    }
    void Remove(const ILocalizationBundle& bundle, const GlocaleHold& from) override
    {
        // Looks without creating: a locale that never had a repository is an error here, not an
        // empty success.
        auto* repository = GetRepository(from);
        if (!repository) throw Failure("Impossible to remove Localization Bundle " + bundle.Name() + ": no repository found for " + from->cultureName + " locale");
        for (auto& l : bundle.All()) repository->Remove(*l);
    }
    const Repository* GetRepository() const { return GetRepository(localeUI); }
    const Repository* GetRepository(const GlocaleHold& of) const { auto f = localeRepositoryMap.find(of); return f == localeRepositoryMap.end() ? nullptr : &f->second; }
    // The const overload does the search. Casting its answer back is allowed because this overload
    // runs only on a manager that isn't const, and so its map isn't either.
    Repository* GetRepository(const GlocaleHold& of) { return const_cast<Repository*>(std::as_const(*this).GetRepository(of)); }
    Repository& ObtainRepository(const GlocaleHold& of) { return localeRepositoryMap[of]; }
    std::vector<std::string> GetKeys(const GlocaleHold& in) const override
    {
        std::vector<std::string> keys;
        // Says yes at the first locale that has a repository, so the keys come from that one alone
        // and aren't merged with those of the locales below it.
        auto take = [&](const GlocaleHold& l) { auto* r = Held(l); if (r) keys = r->Keys(); return r != nullptr; };
        if (!WalkBases(in, take)) throw Failure(FullNameOf(*this) + "Impossible to get keys: no repository found for " + in->cultureName + " locale");
        return keys;
    }
private:
    // Spares the map search for the locale in use. Either way the answer may be null, which both
    // callers treat as "go on to the next locale".
    const Repository* Held(const GlocaleHold& of) const { return of == localeUI ? localeRepository : GetRepository(of); }
    const T* Find(const std::string& key, const GlocaleHold& in) const
    {
        const T* found = nullptr;
        // found is set anew at each step, so it is null again if the last locale asked has
        // nothing. If a regional locale lacks the key and its base has it, the first step leaves
        // null and the second ends the walk with the base's value.
        WalkBases(in, [&](const GlocaleHold& l) { auto* r = Held(l); found = r ? r->Get(key) : nullptr; return found != nullptr; });
        return found;
    }
    GlocaleHold locale, localeUI;
    // Leads into localeRepositoryMap, which owns the repository. It is null until OnLocaleSet
    // brings a locale that differs from the first, null one.
    Repository* localeRepository = nullptr;                // of localeUI
    std::map<GlocaleHold, Repository> localeRepositoryMap;
};

// ---- what there is: texts, pictures, sounds, and the two sorts of fonts ----------------------------
using SpriteHold = std::shared_ptr<Picture>;
using ClipHold = std::shared_ptr<Clip>;
using FontHold = std::shared_ptr<Font>;
using RenderFontHold = std::shared_ptr<WidgetFont>;
using LocalizationText = Localization<std::string>;
using LocalizationSprite = Localization<SpriteHold>;
using LocalizationAudioClip = Localization<ClipHold>;
using LocalizationFont = Localization<FontHold>;
using LocalizationRenderFont = Localization<RenderFontHold>;

struct LocalizationTextBundle : LocalizationBundleOf<std::string> {
    // Appends without looking for the key. Doubles are sorted out only when a manager's Add takes
    // the bundle in, where the earlier one wins.
    void AddText(std::string key, std::string text) { localizations.push_back(std::make_shared<LocalizationText>(std::move(key), std::move(text))); }
    bool ContainsKey(std::string_view key) const { return std::any_of(localizations.begin(), localizations.end(), [&](auto& l) { return l->key == key; }); }
};
struct LocalizationSpriteBundle : LocalizationBundleOf<SpriteHold> {};
struct LocalizationAudioClipBundle : LocalizationBundleOf<ClipHold> {};
struct LocalizationFontBundle : LocalizationBundleOf<FontHold> {};
struct LocalizationRenderFontBundle : LocalizationBundleOf<RenderFontHold> {};

// Ties a value type to the one bundle class that carries it. ::Type must know Bundle, since the
// answer of Of is dereferenced at once.
template<class T, class Bundle> struct ManagerOf : LocalizationTypeManager<T> { const ::Type& LocalizationBundleType() const override { return *::Type::Of(typeid(Bundle)); } };
struct LocalizationTextManager : ManagerOf<std::string, LocalizationTextBundle> {};
struct LocalizationSpriteManager : ManagerOf<SpriteHold, LocalizationSpriteBundle> {};
struct LocalizationAudioClipManager : ManagerOf<ClipHold, LocalizationAudioClipBundle> {};
struct LocalizationFontManager : ManagerOf<FontHold, LocalizationFontBundle> {};
struct LocalizationRenderFontManager : ManagerOf<RenderFontHold, LocalizationRenderFontBundle> {};

// Texts as lines of "key=value"; also the export of a spreadsheet with the whole file in one quoted cell
struct LocalizationTextBundleDotPropertiesParser : ILocalizationBundleParser {
    // The same identity as LocalizationTextManager gives, so a parsed bundle belongs to the
    // manager of texts.
    Glocalization::LocalizationType LocalizationType() const override { return &KindOf<std::string>(); }
    const std::type_info& ExternalBundleType() const override { return typeid(TextAsset); }
    std::string ExternalBundleExtension() const override { return "txt"; }
    std::string ExternalBundleFormat() const override { return "DotProperties"; }
    std::shared_ptr<ILocalizationBundle> Parse(const std::string& bundlePath) override;
    static std::string CleanXlsmFileContent(std::string text);
};

// Each installer has to leave a LocalizationTypeManager of its value type bound in the container,
// or InstallPlugin throws.
struct LocalizationTextInstaller : IInstaller { void InstallBindings(Container& container) override; };
struct LocalizationSpriteInstaller : IInstaller { void InstallBindings(Container& container) override; };
struct LocalizationAudioClipInstaller : IInstaller { void InstallBindings(Container& container) override; };
struct LocalizationFontInstaller : IInstaller { void InstallBindings(Container& container) override; };
struct LocalizationRenderFontInstaller : IInstaller { void InstallBindings(Container& container) override; };
}

// Brings one sort of values into a container
struct ILocalizationPlugin { virtual ~ILocalizationPlugin() = default; virtual void Install(Container& container) = 0; };
// As an asset
struct LocalizationPluginScriptableInstaller : ::Settings, ILocalizationPlugin {};

namespace Plugin {
template<class T, class Installer> void InstallPlugin(Container& container)
{
    Installer().InstallBindings(container);
    // Checked after the installer has run, so a forgotten binding shows at installation and not at
    // the first lookup. What was bound before the throw isn't taken back here.
    if (!container.IsBound<LocalizationTypeManager<T>>(false)) throw Failure(FullNameOf(typeid(Installer)) + " binds no manager of " + NameOf(KindOf<T>()));
}
template<class T, class Installer> struct PluginAsset : LocalizationPluginScriptableInstaller { void Install(Container& c) override { InstallPlugin<T, Installer>(c); } };
// As a component, installed by the component that installs the rest
struct LocalizationPluginMonoInstaller : Component, ILocalizationPlugin {};
// Goes through the same InstallPlugin as PluginAsset, so both ways of installing keep the same
// check.
template<class T, class Installer> struct PluginComponent : LocalizationPluginMonoInstaller { void Install(Container& c) override { InstallPlugin<T, Installer>(c); } };

// The value type and the installer must be paired by hand in these lines. A wrong pair still
// compiles; it fails in InstallPlugin, unless a manager of that type was bound earlier.
struct LocalizationTextPluginScriptableInstaller : PluginAsset<std::string, LocalizationTextInstaller> {};
struct LocalizationSpritePluginScriptableInstaller : PluginAsset<SpriteHold, LocalizationSpriteInstaller> {};
struct LocalizationAudioPluginScriptableInstaller : PluginAsset<ClipHold, LocalizationAudioClipInstaller> {};
struct LocalizationFontPluginScriptableInstaller : PluginAsset<FontHold, LocalizationFontInstaller> {};
struct LocalizationRenderFontPluginScriptableInstaller : PluginAsset<RenderFontHold, LocalizationRenderFontInstaller> {};
struct LocalizationTextPluginMonoInstaller : PluginComponent<std::string, LocalizationTextInstaller> {};
struct LocalizationSpritePluginMonoInstaller : PluginComponent<SpriteHold, LocalizationSpriteInstaller> {};
struct LocalizationAudioPluginMonoInstaller : PluginComponent<ClipHold, LocalizationAudioClipInstaller> {};
struct LocalizationFontPluginMonoInstaller : PluginComponent<FontHold, LocalizationFontInstaller> {};
struct LocalizationRenderFontPluginMonoInstaller : PluginComponent<RenderFontHold, LocalizationRenderFontInstaller> {};
}
}
