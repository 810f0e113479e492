#pragma once
#include "engine/base/Culture.h"
#include <optional>

namespace Tamboro::Family {
// The language in which the family's texts begin: that of the device, as far as there are texts
struct TamboroFamilySystemLocaleSelector {
    static std::optional<std::string> GetStartupLocale(const std::vector<std::string>& availableLocales);
    static std::string GetCurrentCultureFromLanguage(DeviceLanguage language);
    static std::optional<std::string> Closest(const std::vector<std::string>& locales, const std::string& culture);    // "fr" for "fr-CH", "pt-BR" for "pt"
};
struct LocalizationUtility { static std::string GetApplicationLanguageCode(); };   // "pt-BR"
}
