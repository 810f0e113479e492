#pragma once
#include "engine/base/Events.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::App {
// What is chosen on this device: the language
class AppPrefManager {
public:
    Localization::TextManager::Language CurrentLanguage{};
    Localization::TextManager::SubLanguage CurrentSubLanguage{};
    Event<> onLanguageChanged;
    void SetCurrentLanguage(Localization::TextManager::Language language, Localization::TextManager::SubLanguage subLanguage)
    {
        if (language == CurrentLanguage && subLanguage == CurrentSubLanguage) return;
        CurrentLanguage = language;
        CurrentSubLanguage = subLanguage;
        onLanguageChanged();
    }
};
}
