#include "framework/localization/GlocalizationUtils.h"
#include "engine/widgets/Widget.h"
#include <algorithm>

namespace Nimbal::Glocalization {
using namespace Core;
using Types = std::vector<const ::Type*>;

static Types ByName(Types types)
{
    std::ranges::stable_sort(types, {}, &::Type::name);
    return types;
}
template<class I> static Types Makers()                    // classes that can be made and implement I; not their generic bases
{
    return ByName(ReflectionUtils::GetAllTypesImplementing(*::Type::Of(typeid(I)), [](auto& t) { return t.name.find('<') == t.name.npos && t.from.makeShared(); }));
}
template<class I> static std::shared_ptr<I> New(const ::Type& type)
{
    auto made = type.from.makeShared();
    return {made, static_cast<I*>(type.Cast(made.get(), *::Type::Of(typeid(I))))};
}
template<class I> static std::vector<std::shared_ptr<I>> NewOfEach(const Types& types)
{
    std::vector<std::shared_ptr<I>> all;
    for (auto* t : types) all.push_back(New<I>(*t));
    return all;
}

Types GlocalizationUtils::LocalizablePluginTypes()
{
    static const auto types = ByName(ReflectionUtils::GetAllTypesImplementing(*::Type::Of(typeid(ILocalizationPlugin)), [](auto& t) { return t.from.makeObject && TypeUtils::Extends(t, *::Type::Of(typeid(Plugin::LocalizationPluginMonoInstaller))); }));
    return types;
}
Types GlocalizationUtils::LocalizableManagerTypes() { static const auto types = Makers<ILocalizationTypeManager>(); return types; }
Types GlocalizationUtils::LocalizableBundleTypes() { static const auto types = Makers<ILocalizationBundle>(); return types; }
Types GlocalizationUtils::SupportedLocalizationBundleParserTypes() { static const auto types = Makers<ILocalizationBundleParser>(); return types; }
std::vector<std::shared_ptr<ILocalizationTypeManager>> GlocalizationUtils::InstantiateLocalizationTypeManagers() { return NewOfEach<ILocalizationTypeManager>(LocalizableManagerTypes()); }
std::vector<std::shared_ptr<ILocalizationBundleParser>> GlocalizationUtils::InstantiateLocalizationBundleParsers() { return NewOfEach<ILocalizationBundleParser>(SupportedLocalizationBundleParserTypes()); }
std::vector<LocalizationType> GlocalizationUtils::LocalizableTypes()
{
    static const auto types = [] {
        std::vector<LocalizationType> all;
        for (auto& m : InstantiateLocalizationTypeManagers()) all.push_back(m->LocalizationType());
        std::ranges::stable_sort(all, {}, [](auto* k) { return NameOf(*k); });
        return all;
    }();
    return types;
}
const ::Type* GlocalizationUtils::GetLocalizationManagerType(LocalizationType type)
{
    for (auto* t : LocalizableManagerTypes()) if (New<ILocalizationTypeManager>(*t)->LocalizationType() == type) return t;
    return nullptr;
}
const ::Type* GlocalizationUtils::GetLocalizationBundleType(LocalizationType type)
{
    for (auto* t : LocalizableBundleTypes()) if (New<ILocalizationBundle>(*t)->LocalizationType() == type) return t;
    return nullptr;
}
const ::Type* GlocalizationUtils::GetLocalizationBundleType(std::string_view name) { return GetLocalizationBundleType(GetLocalizationType(name)); }
LocalizationType GlocalizationUtils::GetLocalizationType(std::string_view name)
{
    for (auto* t : LocalizableTypes()) if (NameOf(*t) == name) return t;
    return nullptr;
}

// ---- members ---------------------------------------------------------------------------------------------
const Types& GlocalizationUtils::ExcludedLocalizableComponentTypes() { static const Types types{::Type::Of(typeid(WidgetRect)), ::Type::Of(typeid(Localizer))}; return types; }
const std::vector<std::string>& GlocalizationUtils::ExcludedLocalizableFieldAndPropertyNames() { static const std::vector<std::string> names{"name", "tag", "sortingLayerName"}; return names; }
bool GlocalizationUtils::Implements(const ::Type& type, const ::Type& interfaze) { return TypeUtils::Implements(type, interfaze); }
bool GlocalizationUtils::Derives(const ::Type& type, const ::Type& baseType) { return TypeUtils::Extends(type, baseType); }
static bool HoldsLocalizable(const Kind& kind)
{
    auto* target = kind.target ? ::Type::Of(*kind.target) : nullptr;
    return target && TypeUtils::Implements(*target, *::Type::Of(typeid(ILocalizable)));
}
bool GlocalizationUtils::IsLocalizable(const Kind& kind) { return HoldsLocalizable(kind) || std::ranges::count(LocalizableTypes(), &kind); }
bool GlocalizationUtils::IsEnumerableLocalizable(const Kind& kind) { return kind.sort == Kind::List && HoldsLocalizable(kind.element()); }
bool GlocalizationUtils::IsExcludedField(std::string_view field) { return std::ranges::count(ExcludedLocalizableFieldAndPropertyNames(), field) > 0; }
bool GlocalizationUtils::IsExcludedLocalizableComponentType(const ::Type& type) { return std::ranges::count(ExcludedLocalizableComponentTypes(), &type) > 0; }

const std::vector<std::string>& GlocalizationUtils::GetLocalizableFields(const ::Type& type)
{
    static std::map<const ::Type*, std::vector<std::string>> known;
    if (!type.Is(*::Type::Of(typeid(Component))) && !Implements(type, *::Type::Of(typeid(ILocalizable)))) throw Failure("The given type " + type.name + " is not of type Component nor ILocalizable");
    if (auto f = known.find(&type); f != known.end()) return f->second;
    std::vector<std::string> names;
    auto collect = [&](bool properties) {
        for (auto* t = &type; t; t = TypeUtils::BaseOf(*t)) for (auto& m : t->members) {
            std::string name = m.name;
            bool seen = t == &type || !(m.marks & Member::Private);
            if (seen && bool(m.get) == properties && !IsExcludedField(name) && (properties || name.find("m_") == name.npos) && IsLocalizable(*m.kind) && !std::ranges::count(names, name)) names.push_back(name);
        }
    };
    collect(false);
    collect(true);
    return known[&type] = names;
}
std::vector<Component*> GlocalizationUtils::GetLocalizableComponents(const SceneObject& o)
{
    std::vector<Component*> all;
    for (auto* c : o.Components()) if (auto* t = ::Type::Of(typeid(*c)); t && !GetLocalizableFields(*t).empty()) all.push_back(c);
    return all;
}

// ---- files of others -----------------------------------------------------------------------------------------
std::vector<std::string> GlocalizationUtils::GetSupportedExternalBundleFormats(LocalizationType type)
{
    std::vector<std::string> formats;
    for (auto& p : InstantiateLocalizationBundleParsers()) if (p->LocalizationType() == type) formats.push_back(p->ExternalBundleFormat());
    return formats;
}
const std::type_info& GlocalizationUtils::GetSupportedExternalBundleType(const std::string& format)
{
    for (auto& p : InstantiateLocalizationBundleParsers()) if (p->ExternalBundleFormat() == format) return p->ExternalBundleType();
    Log::Error("External bundle format '" + format + "' is not supported");
    throw Failure("there is no key \"" + format + "\"");
}
bool GlocalizationUtils::HasCircularDependencies(const GlocaleHold& locale, const GlocaleHold& base) { return WalkBases(base, [&](auto& l) { return l == locale; }); }

struct CultureNames {
    std::vector<std::string> specific, neutral, shown;
    CultureNames()
    {
        for (auto& name : Culture::All()) (Culture::Named(name).Region().empty() ? neutral : specific).push_back(name);
        std::ranges::sort(specific);
        for (auto& name : specific) shown.push_back(Culture::Named(name).EnglishName());
    }
};
static CultureNames& Cultures() { static CultureNames names; return names; }
std::vector<std::string>& CultureInfoUtils::AvailableSpecificCultureNames() { return Cultures().specific; }
std::vector<std::string>& CultureInfoUtils::AvailableNeutralCultureNames() { return Cultures().neutral; }
std::vector<std::string>& CultureInfoUtils::AvailableSpecificCultureDisplayNames() { return Cultures().shown; }
void CultureInfoUtils::Initialize() { Cultures() = CultureNames(); }

// ---- into a container ------------------------------------------------------------------------------------------
void GlocalizationInstaller::InstallBindings(Container& container)
{
    if (!container.IsBound<LocaleSettings>() && localeSettings) container.Bind(localeSettings);
    container.Make([](Container& c) { return std::make_shared<LocaleManager>(c.Get<LocaleSettings>(), c.All<ILocaleHandler>()); }, Made::AtOnce);
    container.Make<ILocaleHandler, LocalizationModuleManager>([](Container& c) { return std::make_shared<LocalizationModuleManager>(c.All<ILocalizationModuleProvider>(), c.All<ILocalizationBundleParser>()); }, Made::AtOnce);
    container.Make<ILocaleHandler, LocalizationManager>([](Container& c) { return std::make_shared<LocalizationManager>(c.Get<LocalizationModuleManager>(), *c.Get<LocaleSettings>(), c.All<ILocalizationTypeManager>()); }, Made::AtOnce);
    container.Make<ILocaleHandler, LocalizerManager>([](Container& c) { return std::make_shared<LocalizerManager>(c.Get<LocalizationManager>()); }, Made::AtOnce);
}
void GlocalizationMonoInstaller::InstallBindings(Container& container)
{
    if (container.IsBound<LocaleManager>()) return;        // the app's
    GlocalizationInstaller(localeSettings).InstallBindings(container);
    for (auto* c : object().Components()) if (auto* plugin = dynamic_cast<ILocalizationPlugin*>(c)) plugin->Install(container);
}
void GlocalizationScriptableInstaller::InstallBindings(Container& container)
{
    GlocalizationInstaller(settings).InstallBindings(container);
    for (auto& p : plugins) p->Install(container);
}
DESCRIBE(GlocalizationMonoInstaller, Component, IInstaller) { FIELDS(localeSettings) }
DESCRIBE(GlocalizationScriptableInstaller, ::Settings, IInstaller) { FIELDS(settings, plugins) }
}
