/*
 * Keeps the language, the sub-language and the music volume, and stores them as texts in the app
 * storage. Initialize loads the stored values first and only then hands this object to the sound
 * and to the texts, so both find real values when they ask. A player's choice goes through the
 * setter with two enum values, which saves and raises onLanguageChanged.
 */
#include "shell/AppPrefManager.h"
#include "engine/content/Types.h"
#include <cmath>

namespace Veltrix::Duvorov::App {
static constexpr const char *LanguageKey = "CurrentLanguage", *SubLanguageKey = "CurrentSubLanguage", *VolumeKey = "MusicVolume", *FollowDevice = "None";

// The text manager was given a plain pointer to this object, so it has to be taken back before the
// object is gone.
AppPrefManager::~AppPrefManager() { textManager->Initialize(nullptr); }
void AppPrefManager::Initialize()
{
    Load();
    // The pointer made here shares ownership with shared_from_this but points at the
    // MusicPreference part, so this object must already be held by a shared_ptr.
    SoundMgr::Initialize(std::shared_ptr<MusicPreference>(shared_from_this(), this));  // may end an earlier one, which lets go of the texts
    // Has to follow the sound call: the destructor of an earlier manager that ends there sets
    // null, which would replace this pointer if both use the same text manager.
    textManager->Initialize(this);
}

// ---- stored as texts ----------------------------------------------------------------------------------------
void AppPrefManager::Load()
{
    SetCurrentLanguage(appStorage->GetString(LanguageKey, FollowDevice));
    SetCurrentSubLanguage(appStorage->GetString(SubLanguageKey, FollowDevice));
    musicVolume = StoredVolume();
}
float AppPrefManager::StoredVolume()
{
    auto text = appStorage->GetString(VolumeKey, ToText(musicDefaultVolume));
    float volume = 0;
    // A text that reads as infinity or NaN is turned away like one that is no number, and the
    // default of 0.4 is used.
    if (ReadNumber(text, volume) && std::isfinite(volume)) return volume;
    Log::Error("The stored music volume is no number: " + text);
    return musicDefaultVolume;
}
void AppPrefManager::Save()
{
    appStorage->SetString(LanguageKey, EnumName(KindOf<Language>(), int(CurrentLanguage)));
    appStorage->SetString(SubLanguageKey, EnumName(KindOf<SubLanguage>(), int(CurrentSubLanguage)));
    appStorage->SetString(VolumeKey, ToText(musicVolume));
}

// ---- choices ------------------------------------------------------------------------------------------------
void AppPrefManager::SetCurrentLanguage(Language language, SubLanguage subLanguage)
{
    // Choosing the same pair again neither writes to the storage nor raises the event.
    if (language == CurrentLanguage && subLanguage == CurrentSubLanguage) return;
    CurrentLanguage = language;
    CurrentSubLanguage = subLanguage;
    Save();
    onLanguageChanged();
}
void AppPrefManager::SetCurrentLanguage(std::string name)
{
    // The placeholder is replaced by the device's language name before the lookup, so both sources
    // pass the same test for a known and present language.
    if (name == FollowDevice) name = EnumName(KindOf<DeviceLanguage>(), int(LanguageOfDevice()));
    auto known = EnumValue(KindOf<Language>(), name);
    if (known && textManager->IsPresent(Language(*known))) CurrentLanguage = Language(*known);
    else SetCurrentLanguage(Language::English, SubLanguage::None);
}
// An absent entry and an unknown name both end as SubLanguage::None.
void AppPrefManager::SetCurrentSubLanguage(const std::string& name) { CurrentSubLanguage = SubLanguage(EnumValue(KindOf<SubLanguage>(), name).value_or(int(SubLanguage::None))); }
void AppPrefManager::SetMusicVolume(float volume, bool doSave)
{
    musicVolume = volume;
    if (doSave) Save();
}
}
