/*
 * Declares helpers that map a LocalizationType or a type name to manager and bundle types, create
 * managers and parsers, and ask of a type, field or component whether it can be localized. A
 * second group hands out lists of culture names. Three installers put bindings into a Container: a
 * plain one built around given settings, a component that installs itself on creation, and a
 * settings object that carries plugin installers and waits for Install.
 */
#pragma once
#include "framework/localization/Localizers.h"

namespace Nimbal::Glocalization {
// What sorts of localized values there are, and which members can hold them
namespace GlocalizationUtils {
    std::vector<const ::Type*> LocalizablePluginTypes();
    std::vector<const ::Type*> LocalizableManagerTypes();
    std::vector<LocalizationType> LocalizableTypes();
    std::vector<const ::Type*> LocalizableBundleTypes();
    std::vector<const ::Type*> SupportedLocalizationBundleParserTypes();
    std::vector<std::shared_ptr<ILocalizationTypeManager>> InstantiateLocalizationTypeManagers();
    std::vector<std::shared_ptr<ILocalizationBundleParser>> InstantiateLocalizationBundleParsers();
    const ::Type* GetLocalizationManagerType(LocalizationType type);
    const ::Type* GetLocalizationBundleType(LocalizationType type);
    const ::Type* GetLocalizationBundleType(std::string_view typeName);
    LocalizationType GetLocalizationType(std::string_view typeName);

    // Handed out by const reference, unlike the lists above, which come as fresh vectors a caller
    // may filter or reorder.
    const std::vector<const ::Type*>& ExcludedLocalizableComponentTypes();
    const std::vector<std::string>& ExcludedLocalizableFieldAndPropertyNames();
    bool Implements(const ::Type& type, const ::Type& interfaze);
    bool Derives(const ::Type& type, const ::Type& baseType);
    bool IsLocalizable(const Kind& kind);
    bool IsEnumerableLocalizable(const Kind& kind);
    bool IsExcludedField(std::string_view field);
    bool IsExcludedLocalizableComponentType(const ::Type& componentType);
    const std::vector<std::string>& GetLocalizableFields(const ::Type& type);
    std::vector<Component*> GetLocalizableComponents(const SceneObject& localizable);
    std::vector<std::string> GetSupportedExternalBundleFormats(LocalizationType type);
    // Answers with std::type_info, not the ::Type pointer used above, so the two cannot be
    // compared directly.
    const std::type_info& GetSupportedExternalBundleType(const std::string& externalBundleFormat);
    bool HasCircularDependencies(const GlocaleHold& locale, const GlocaleHold& potentialBaseLocale);
}

// The names of all cultures that the platform knows
namespace CultureInfoUtils {
    // These are the lists themselves, open to change: reorder or filter this one and the display
    // names must get the same treatment, since entry 3 there belongs to entry 3 here.
    std::vector<std::string>& AvailableSpecificCultureNames();         // with a region, sorted
    std::vector<std::string>& AvailableNeutralCultureNames();
    std::vector<std::string>& AvailableSpecificCultureDisplayNames();  // of the first list, place by place
    void Initialize();                                     // anew
}

// Settings made earlier win
struct GlocalizationInstaller : IInstaller {
    explicit GlocalizationInstaller(std::shared_ptr<LocaleSettings> settings) : localeSettings(std::move(settings)) {}
    std::shared_ptr<LocaleSettings> localeSettings;
    void InstallBindings(Container& container) override;
};
// With the plugins on the same object
struct GlocalizationMonoInstaller : Component, IInstaller {
    std::shared_ptr<LocaleSettings> localeSettings;
    // Bindings are made in Created, so a component that looks for them through Services() in its
    // own Created has to be created after this one.
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override;
};
struct GlocalizationScriptableInstaller : ::Settings, IInstaller {
    std::shared_ptr<LocaleSettings> settings;
    std::vector<std::shared_ptr<LocalizationPluginScriptableInstaller>> plugins;
    void Install(Container& container) { InstallBindings(container); }
    void InstallBindings(Container& container) override;
};
}
