/*
 * Declares who takes part when values are put into objects. LocalizerManager hears of the locale
 * and passes it to localizers and localizables; a Localizer holds the fields of one object and
 * registers while it is enabled. Receivers on the same object are called around its work, which
 * AudioSourceClipLocalizer uses to keep a sound going. Registration stores plain pointers, so
 * whoever registers must unregister before it is destroyed.
 */
#pragma once
#include "framework/localization/LocalizationManager.h"
#include "framework/localization/LocalizedFields.h"
#include "framework/types/AssetCollection.h"

// Bring localized values to the screen, and keep them there when the language changes
namespace Nimbal::Glocalization {
class Localizer;
class LocalizerManager;

// With force a localizer applies the values even if it already shows that locale. LocalizerManager
// passes false throughout.
struct ILocalizer { virtual ~ILocalizer() = default; virtual void Initialize() = 0; virtual void Localize(GlocaleHold locale, LocalizationManager& localizationManager, bool force) = 0; };
// Components beside a localizer hear of its work
struct ILocalizerCallbackReceiver {
    virtual ~ILocalizerCallbackReceiver() = default;
    // Called before the first field is written, so the old values can still be read; its
    // counterpart below follows the last field.
    virtual void OnBeforeLocalize(const GlocaleHold& locale, Localizer& localizer, LocalizationManager& localizationManager) = 0;
    virtual void OnAfterLocalize(const GlocaleHold& locale, Localizer& localizer, LocalizationManager& localizationManager) = 0;
};
struct IComponentLocalizer {
    virtual ~IComponentLocalizer() = default;
    // Serves as the key in LocalizerManager and is read again on Unregister(), so it must give the
    // same type throughout.
    virtual const std::type_info& ComponentType() const = 0;
    virtual void BeforeLocalize(Localizer& localizer, Component& component) = 0;
    virtual void AfterLocalize(Localizer& localizer, Component& component) = 0;
};

class LocalizerManager : public ILocaleHandler, public IInitializable, public IPrioritizable {
public:
    explicit LocalizerManager(std::shared_ptr<LocalizationManager> manager) : localizationManager(std::move(manager)) {}
    int Priority() const override { return -10; }          // after those that load the values
    void OnLocaleSet(GlocaleHold locale, GlocaleHold localeUI) override;
    void Initialize() override;

    // Binds and, once the manager is initialized, also localizes at once, so the caller has
    // nothing more to do. The manager does not own what is registered.
    void Register(ILocalizer& localizer);
    void Unregister(ILocalizer& localizer);
    void Register(ILocalizable& localizable);
    void Unregister(ILocalizable& localizable);
    void Register(std::shared_ptr<IComponentLocalizer> componentLocalizer);
    void Unregister(const std::shared_ptr<IComponentLocalizer>& componentLocalizer);
    void BeforeLocalize(Localizer& localizer, Component& component) const;
    void AfterLocalize(Localizer& localizer, Component& component) const;

    void UpdateLocalizers(const GlocaleHold& locale);
    void UpdateLocalizables(const GlocaleHold& locale);
    // Uses the interface locale last told, the same one that updates on a change use.
    void Localize(ILocalizable& localizable) { Localize(localeUI, localizable); }
    void Localize(const GlocaleHold& locale, ILocalizable& localizable);
    // One member; a value that is missing is logged and leaves it as it was
    void Localize(const GlocaleHold& locale, LocalizedMember& field);
    // Looks up by the kind of the member, so one key can stand for a text in one field and a
    // sprite in another.
    Value GetObject(LocalizationType type, const std::string& key, const GlocaleHold& locale) const { return localizationManager->GetObject(type, key, locale); }
    // Just binds members and needs no locale, so it is static and Localizer can call it directly.
    static void Initialize(ILocalizable& localizable);
private:
    void UpdateLocalizer(const GlocaleHold& locale, ILocalizer& localizer, bool force) { localizer.Localize(locale, *localizationManager, force); }
    std::shared_ptr<LocalizationManager> localizationManager;
    GlocaleHold locale, localeUI;
    // Keyed by type_index because a type_info itself can be neither copied nor ordered with <.
    std::map<std::type_index, std::vector<std::shared_ptr<IComponentLocalizer>>> componentLocalizerMap;
    // Not owned, and kept in order of registration, which is also the order of updates.
    std::vector<ILocalizer*> localizers;
    std::vector<ILocalizable*> localizables;
    bool initialized = false, deferredInitialization = false;
};

// Names which members of its object's components receive which keys
class Localizer : public Component, public ILocalizer {
    DESCRIBED(Localizer)
public:
    void Created() override;
    void Start() override { if (!localizerManager) Log::Warning(object().Name() + " has no localization: its scene installs none", this); }
    // Relies on Created() having fetched the manager. Being registered only while enabled, a
    // localizer misses changes when it is off and catches up here.
    void Enabled() override { if (localizerManager) localizerManager->Register(*this); }
    void Disabled() override { if (localizerManager) localizerManager->Unregister(*this); }
    void Initialize(std::shared_ptr<LocalizerManager> manager) { localizerManager = std::move(manager); Initialize(); }
    void Initialize() override;
    void Localize(GlocaleHold locale, LocalizationManager& localizationManager, bool force) override;
    // Applies the locale this localizer last showed, which is not set before its first Localize()
    // or SetLocale().
    void Localize(ILocalizable& localizable) { Localize(locale, localizable); }
    void Localize(const GlocaleHold& locale, ILocalizable& localizable);

    const GlocaleHold& Locale() const { return locale; }
    // Marks a locale as applied without writing a value: an unforced Localize() to the same one is
    // skipped afterwards.
    void SetLocale(GlocaleHold to) { locale = std::move(to); }
    std::vector<LocalizedComponentField>& LocalizedFields() { return localizedFields; }
    // An index out of range throws. The reference holds only until AddField() or RemoveField()
    // changes the vector.
    LocalizedComponentField& GetField(size_t index) { return localizedFields.at(index); }
    void AddField(Component& component, std::string fieldName, std::string key = "");
    void RemoveField(const Component& component, std::string_view fieldName);
private:
    std::shared_ptr<LocalizerManager> localizerManager;
    std::vector<LocalizedComponentField> localizedFields;
    GlocaleHold locale;                                    // last applied
    // Refs rather than plain pointers, since a receiver can be destroyed before the localizer.
    std::vector<Ref<ILocalizerCallbackReceiver>> receivers;
};

// A sound that plays goes on in the new language
class AudioSourceClipLocalizer : public Component, public ILocalizerCallbackReceiver {
    DESCRIBED(AudioSourceClipLocalizer)
public:
    void OnBeforeLocalize(const GlocaleHold& locale, Localizer& localizer, LocalizationManager& localizationManager) override;
    void OnAfterLocalize(const GlocaleHold& locale, Localizer& localizer, LocalizationManager& localizationManager) override;
private:
    Ref<SoundSource> audioSource;
    // Holding the old clip keeps it alive, so its address cannot be reused by a new one and the
    // comparison afterwards is reliable. It stays in memory until the next change of locale.
    std::shared_ptr<Clip> was;
    bool initialized = false, wasPlaying = false;
};
// For developers: what a clip holds in memory, named and held directly
struct AudioClipWeakReference : WeakObjectReference<Clip> {};
// Loading this asset brings in the clips in strong, while weak holds just paths that are resolved
// on request.
struct TestAsset : ::Settings { std::vector<AudioClipWeakReference> weak; std::vector<std::shared_ptr<Clip>> strong; };
class AudioClipMemoryTest : public Component {
    DESCRIBED(AudioClipMemoryTest)
public:
    Ref<SoundSource> audioSource;
    std::shared_ptr<TestAsset> testAsset;
    // Positions in the two lists of testAsset: i for weak, j for strong.
    int i = 0, j = 0;
    void PlayWeak();
    void PlayStrong();
    void Clean();
};
}
