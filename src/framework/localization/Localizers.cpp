/*
 * Writes localized values into objects and repeats that whenever the interface locale changes.
 * LocalizerManager keeps the registered localizers and localizables, and on a change goes through
 * the localizers first, then the localizables. Each Localizer skips a locale it already shows;
 * otherwise it calls its receivers, has the manager fill each field, and calls the receivers
 * again. Until Initialize() has run, registrations and locale changes just set a flag, and
 * Initialize() then does one update for all of them.
 */
#include "framework/localization/Localizers.h"
#include <algorithm>

namespace Nimbal::Glocalization {
template<class T> static bool Holds(const std::vector<T*>& all, const T* one) { return std::ranges::find(all, one) != all.end(); }

void LocalizerManager::OnLocaleSet(GlocaleHold l, GlocaleHold ui)
{
    // Compared before the move overwrites localeUI. A change of the other locale alone updates
    // nothing.
    bool changes = ui != localeUI;
    locale = std::move(l);
    localeUI = std::move(ui);
    if (!initialized) deferredInitialization = true;
    else if (changes) {
        UpdateLocalizers(localeUI);
        UpdateLocalizables(localeUI);
    }
}
void LocalizerManager::Initialize()
{
    if (std::exchange(initialized, true) || !deferredInitialization) return;
    UpdateLocalizers(localeUI);
    UpdateLocalizables(localeUI);
}

void LocalizerManager::Register(ILocalizer& localizer)
{
    // An object that is both goes into localizables alone, so an update meets it once;
    // UpdateLocalizables() calls its localizer side as well.
    if (auto* localizable = dynamic_cast<ILocalizable*>(&localizer)) return Register(*localizable);
    localizer.Initialize();
    localizers.push_back(&localizer);
    // Not forced, so a Localizer switched off and on in the same locale does nothing. One that
    // showed en when it was switched off and returns under fr is brought up to date here.
    if (initialized) UpdateLocalizer(localeUI, localizer, false); else deferredInitialization = true;
}
void LocalizerManager::Unregister(ILocalizer& localizer)
{
    if (auto* localizable = dynamic_cast<ILocalizable*>(&localizer)) return Unregister(*localizable);
    std::erase(localizers, &localizer);
}
void LocalizerManager::Register(ILocalizable& localizable)
{
    localizables.push_back(&localizable);
    // The fields have to be bound before Localize() can write to them.
    Initialize(localizable);
    if (initialized) Localize(localizable); else deferredInitialization = true;
}
void LocalizerManager::Unregister(ILocalizable& localizable) { std::erase(localizables, &localizable); }
void LocalizerManager::Initialize(ILocalizable& localizable) { for (auto* f : localizable.LocalizedFields()) f->InitializeHierarchy(localizable); }

void LocalizerManager::Register(std::shared_ptr<IComponentLocalizer> c) { componentLocalizerMap[c->ComponentType()].push_back(std::move(c)); }
void LocalizerManager::Unregister(const std::shared_ptr<IComponentLocalizer>& c)
{
    auto f = componentLocalizerMap.find(c->ComponentType());
    if (f == componentLocalizerMap.end()) return;
    std::erase(f->second, c);
    // An emptied list is taken out, so the map holds only types that still have a localizer.
    if (f->second.empty()) componentLocalizerMap.erase(f);
}
void LocalizerManager::BeforeLocalize(Localizer& localizer, Component& component) const
{
    // Matches the exact runtime class: a localizer registered for a base class is not called for a
    // derived component.
    if (auto f = componentLocalizerMap.find(typeid(component)); f != componentLocalizerMap.end()) for (auto& c : f->second) c->BeforeLocalize(localizer, component);
}
void LocalizerManager::AfterLocalize(Localizer& localizer, Component& component) const
{
    if (auto f = componentLocalizerMap.find(typeid(component)); f != componentLocalizerMap.end()) for (auto& c : f->second) c->AfterLocalize(localizer, component);
}

// One that leaves while the others are told is left out
void LocalizerManager::UpdateLocalizers(const GlocaleHold& to) { for (auto* l : std::vector(localizers)) if (Holds(localizers, l)) UpdateLocalizer(to, *l, false); }
void LocalizerManager::UpdateLocalizables(const GlocaleHold& to)
{
    // Writing a value can make objects register or unregister, hence the copy. An old pointer is
    // just compared by Holds() before it is used, so one that has left is not touched. A newcomer
    // is not in the copy, but Register() has already localized it.
    for (auto* l : std::vector(localizables)) if (Holds(localizables, l)) {
        Localize(to, *l);
        if (auto* localizer = dynamic_cast<ILocalizer*>(l)) UpdateLocalizer(to, *localizer, false);
    }
}
void LocalizerManager::Localize(const GlocaleHold& to, ILocalizable& localizable) { for (auto* f : localizable.LocalizedFields()) Localize(to, *f); }
// Nested objects and list elements lead back here field by field, until a plain member receives
// its value. Each plain member has its own try, so one that fails is logged and the rest are still
// written.
void LocalizerManager::Localize(const GlocaleHold& to, LocalizedMember& field)
{
    if (field.LocalizableMode == LocalizableType::Custom) {
        if (auto* value = field.LocalizableValue()) Localize(to, *value);
    } else if (field.IsEnumerable) for (auto* element : field.Elements()) Localize(to, *element);
    else try {
        // FieldType() is null for a member that was never found; this stops it before GetObject()
        // would dereference it.
        if (!field.FieldType()) throw Failure("there is no member " + field.name + " for " + field.key);
        field.SetValue(GetObject(field.FieldType(), field.key, to));
    } catch (const std::exception& e) { Log::Error(e.what()); }
}

// ---- on an object ------------------------------------------------------------------------------------
void Localizer::Created()
{
    // Gathered once, when the object is created; a receiver added later is not called.
    for (auto* c : object().Components()) if (auto* r = dynamic_cast<ILocalizerCallbackReceiver*>(c)) receivers.push_back(r);
    // Without a manager the fields stay unbound, Enabled() registers nothing and Start() warns.
    if (auto manager = Services().TryGet<LocalizerManager>()) Initialize(std::move(manager));
}
void Localizer::Initialize() { for (auto& f : localizedFields) f.Initialize(); }
void Localizer::Localize(GlocaleHold to, LocalizationManager& manager, bool force)
{
    if (to == locale && !force) return;
    // Set before the callbacks, so a receiver that asks for Locale() already sees the new one.
    locale = to;
    // A receiver may have been destroyed since Created(), so each Ref is tested before use, here
    // and after the fields.
    for (auto& r : receivers) if (r) r->OnBeforeLocalize(to, *this, manager);
    for (auto& f : localizedFields) localizerManager->Localize(to, f);
    for (auto& r : receivers) if (r) r->OnAfterLocalize(to, *this, manager);
}
void Localizer::Localize(const GlocaleHold& to, ILocalizable& localizable)
{
    LocalizerManager::Initialize(localizable);
    localizerManager->Localize(to, localizable);
}
void Localizer::AddField(Component& component, std::string fieldName, std::string key)
{
    if (&component.object() != &object())
        return Log::Error("The component " + ShortNameOf(component) + " is not contained by the same game object " + object().Name() + " as Localizable component", this);
    // Binds the member but writes no value yet. That comes with the next Localize() that is forced
    // or brings another locale.
    localizedFields.emplace_back(&component, std::move(fieldName), std::move(key)).Initialize();
}
void Localizer::RemoveField(const Component& component, std::string_view fieldName)
{
    auto f = std::ranges::find_if(localizedFields, [&](auto& f) { return f.Container() == &component && f.name == fieldName; });
    if (f != localizedFields.end()) localizedFields.erase(f);
}

void AudioSourceClipLocalizer::OnBeforeLocalize(const GlocaleHold&, Localizer& localizer, LocalizationManager&)
{
    // The source is looked for once, at the first call: the container of the first field that
    // takes a clip. If that is no SoundSource, both callbacks do nothing from then on.
    if (!std::exchange(initialized, true)) {
        auto& all = localizer.LocalizedFields();
        auto f = std::ranges::find(all, &KindOf<std::shared_ptr<Clip>>(), &LocalizedComponentField::FieldType);
        if (f != all.end()) audioSource = dynamic_cast<SoundSource*>(f->Container());
    }
    if (!audioSource) return;
    // Noted before the fields are written, because afterwards the old clip is no longer in the
    // source.
    was = audioSource->clip;
    wasPlaying = audioSource->IsPlaying() || audioSource->playsWhenActive;
}
void AudioSourceClipLocalizer::OnAfterLocalize(const GlocaleHold&, Localizer&, LocalizationManager&)
{
    // A new clip is started, and so is a source that stopped. If the clip is the same and still
    // plays, it runs on without starting over.
    if (audioSource && wasPlaying && (!audioSource->IsPlaying() || audioSource->clip != was)) audioSource->Play();
}
void AudioClipMemoryTest::PlayWeak()
{
    // An index outside the list makes at() throw; a negative i turns into a huge size_t and ends
    // the same way.
    audioSource->clip = testAsset->weak.at(size_t(i)).Resource();
    audioSource->Play();
}
void AudioClipMemoryTest::PlayStrong()
{
    audioSource->clip = testAsset->strong.at(size_t(j));
    audioSource->Play();
}
void AudioClipMemoryTest::Clean() { Detach(Content::ReleaseUnused()); }

// Just the fields are described; manager, receivers and last locale are set again at run time.
DESCRIBE(Localizer, Component) { FIELDS(localizedFields) }
DESCRIBE(AudioSourceClipLocalizer, Component) {}
DESCRIBE(AudioClipWeakReference) { FIELDS(resourcePath) }
DESCRIBE(TestAsset, ::Settings) { FIELDS(weak, strong) }
DESCRIBE(AudioClipMemoryTest, Component) { FIELDS(audioSource, testAsset, i, j) METHOD(PlayWeak) METHOD(PlayStrong) METHOD(Clean) }
}
