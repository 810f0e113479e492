#include "framework/localization/Bundles.h"
#include "framework/localization/GlocalizationUtils.h"
#include <algorithm>

namespace Nimbal::Glocalization {
std::string LocalizationBundleEntry::Extension() const
{
    auto& path = localizationBundlePath;
    auto dot = path.rfind('.');
    if (dot == path.npos || dot + 1 == path.size() || path.find('/', dot) != path.npos) throw Failure("the path of a bundle needs an ending: " + path);
    return path.substr(dot + 1);
}
std::string LocalizationBundleEntry::LocalizationBundleResourcePath() const
{
    auto ending = "." + Extension(), path = localizationBundlePath;
    if (auto folder = path.find("/Resources/"); folder != std::string::npos) path.erase(0, folder + 11);
    for (size_t at; (at = path.find(ending)) != std::string::npos;) path.erase(at, ending.size());
    return path;
}
LocalizationType LocalizationBundleEntry::LocalizationType() const { return GlocalizationUtils::GetLocalizationType(localizationTypeName); }

LocalizationModuleManager::LocalizationModuleManager(const std::vector<std::shared_ptr<ILocalizationModuleProvider>>& providers, const std::vector<std::shared_ptr<ILocalizationBundleParser>>& parsers)
{
    for (auto& p : providers) RegisterModuleProvider(p);
    for (auto& p : parsers) RegisterBundleParser(p);
}
void LocalizationModuleManager::OnLocaleSet(GlocaleHold l, GlocaleHold ui) { locale = std::move(l); localeUI = std::move(ui); }

void LocalizationModuleManager::RegisterModuleProvider(std::shared_ptr<ILocalizationModuleProvider> provider)
{
    if (std::ranges::find(moduleProviders, provider) != moduleProviders.end()) throw Failure("The given module provider " + FullNameOf(*provider) + " has already been registered");
    moduleProviders.push_back(std::move(provider));
}
void LocalizationModuleManager::UnregisterModuleProvider(const std::shared_ptr<ILocalizationModuleProvider>& provider)
{
    if (!std::erase(moduleProviders, provider)) throw Failure("The given module provider " + FullNameOf(*provider) + " has not yet been registered");
}
void LocalizationModuleManager::RegisterBundleParser(std::shared_ptr<ILocalizationBundleParser> parser)
{
    if (std::ranges::find(bundleParsers, parser) != bundleParsers.end()) throw Failure("The parser '" + ShortNameOf(*parser) + "' was already registered into the localization system");
    bundleParsers.push_back(std::move(parser));
}
void LocalizationModuleManager::UnregisterBundleParser(const std::shared_ptr<ILocalizationBundleParser>& parser)
{
    if (!std::erase(bundleParsers, parser)) throw Failure("The parser '" + ShortNameOf(*parser) + "' has not yet been registered into the localization system");
}
std::vector<std::shared_ptr<LocalizationModule>> LocalizationModuleManager::ObtainLocalizationModules(const GlocaleHold& of) const
{
    auto all = of->localizationModules;
    for (auto& p : moduleProviders) std::ranges::copy(p->GetLocalizationModules(of), std::back_inserter(all));
    return all;
}

std::shared_ptr<ILocalizationBundle> LocalizationModuleManager::Obtain(const LocalizationModule& module, const LocalizationBundleEntry& entry)
{
    auto path = entry.LocalizationBundleResourcePath();
    if (entry.localizationBundleMode == LocalizationBundleMode::Standard) {
        auto bundle = std::dynamic_pointer_cast<ILocalizationBundle>(Content::Load<::Settings>(path));
        if (!bundle) throw Failure("The bundle with path " + path + " was not found");
        return bundle;
    }
    if (path.empty()) throw Failure("The path for bundle in module " + module.name + " is null or empty");
    for (auto& p : bundleParsers) if (p->ExternalBundleExtension() == entry.Extension() && NameOf(*p->LocalizationType()) == entry.localizationTypeName) return p->Parse(path);
    throw Failure("No compatible parser for external localization bundle: '" + entry.localizationBundlePath + "'");
}
LocalizationModuleManager::Bundles LocalizationModuleManager::LoadLocalizationModules(const GlocaleHold& of)
{
    Bundles all;
    for (auto& module : ObtainLocalizationModules(of)) for (auto& e : module->localizationBundleEntries) {
        Entry entry(module, &e);
        auto held = localizationBundleMap.find(entry);
        if (held == localizationBundleMap.end()) held = localizationBundleMap.emplace(entry, Obtain(*module, e)).first;
        all.push_back(held->second);
    }
    return all;
}
void LocalizationModuleManager::UnloadLocalizationModules(const GlocaleHold& of)
{
    for (auto& module : ObtainLocalizationModules(of)) for (auto& entry : module->localizationBundleEntries) localizationBundleMap.erase(Entry(module, &entry));
}

DESCRIBE(ILocalizationBundle) { INTERFACE }
DESCRIBE(ILocalizationBundleParser) { INTERFACE }
DESCRIBE(LocalizationBundleEntry) { FIELDS(localizationBundleMode, localizationBundlePath, localizationTypeName, localizationBundle, externalLocalizationBundleFormat) }
DESCRIBE(LocalizationModule, ::Settings) { FIELDS(localizationBundleEntries) }
}
