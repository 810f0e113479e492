#pragma once
#include "foundation/sound/SoundMgr.h"
#include "framework/persistence/DataStorage.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::App {
// What is chosen on this device: the game's language and the loudness of its music
class AppPrefManager : public Shared, public MusicPreference, public IInitializable {
public:
    using Language = Localization::TextManager::Language;
    using SubLanguage = Localization::TextManager::SubLanguage;
    static constexpr float musicDefaultVolume = 0.4f;
    static constexpr bool isProd = true;
    static bool IsProdVersion() { return isProd; }         // the game shows no file names of levels

    AppPrefManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> appStorage, std::shared_ptr<Localization::TextManager> textManager)
        : appStorage(std::move(appStorage)), textManager(std::move(textManager)) {}
    ~AppPrefManager() override;
    Language CurrentLanguage{};                            // setting these two stores nothing and tells nobody
    SubLanguage CurrentSubLanguage{};
    Event<> onLanguageChanged;

    void Initialize() override;                            // from now on texts and music ask here
    void Load();
    void Save();
    void SetCurrentLanguage(Language language, SubLanguage subLanguage);           // what a player chose
    void SetCurrentLanguage(std::string name);             // what was stored; "None": the device's
    void SetCurrentSubLanguage(const std::string& name);
    void SetMusicVolume(float volume, bool doSave);
private:
    float StoredVolume();
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> appStorage;
    std::shared_ptr<Localization::TextManager> textManager;
};
}
