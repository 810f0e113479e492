/*
 * Chooses the locale to start with by matching the device's language against the available ones.
 * GetStartupLocale first tries the code from the fixed table of languages and, if nothing fits,
 * the name of the device's culture. Both go through Closest, which accepts a relative of the same
 * language.
 */
#include "family/localization/TamboroFamilySystemLocaleSelector.h"
#include "engine/base/Log.h"
#include "family/localization/StringTables.h"
#include <algorithm>
#include <map>

namespace Tamboro::Family {
std::string TamboroFamilySystemLocaleSelector::GetCurrentCultureFromLanguage(DeviceLanguage language)
{
    using enum DeviceLanguage;
    static const std::map<DeviceLanguage, const char*> codes{{Dutch, "nl"}, {French, "fr"}, {German, "de"}, {Italian, "it"}, {Japanese, "ja"}, {Norwegian, "nb"}, {Polish, "pl"},
                                                             {Portuguese, "pt-BR"}, {Spanish, "es"}, {Swedish, "sv"}, {Turkish, "tr"}, {Ukrainian, "uk"}};
    auto code = codes.find(language);
    // A language that the table lacks counts as English.
    return code == codes.end() ? "en" : code->second;
}
std::optional<std::string> TamboroFamilySystemLocaleSelector::Closest(const std::vector<std::string>& locales, const std::string& culture)
{
    auto named = [&](const std::string& name) { return std::ranges::find(locales, name); };
    // From exact to loose: the full name, the bare language, then the first locale of that
    // language. With "en" and "pt-BR" available, "pt-PT" fails as itself and as "pt" and ends at
    // "pt-BR".
    if (named(culture) != locales.end()) return culture;
    auto language = culture.substr(0, culture.find('-'));
    if (named(language) != locales.end()) return language;
    // The hyphen keeps a longer code that merely begins with the same letters from matching.
    auto kin = std::ranges::find_if(locales, [&](auto& l) { return l.starts_with(language + "-"); });
    return kin == locales.end() ? std::nullopt : std::optional(*kin);
}
std::optional<std::string> TamboroFamilySystemLocaleSelector::GetStartupLocale(const std::vector<std::string>& locales)
{
    auto language = LanguageOfDevice();
    auto culture = GetCurrentCultureFromLanguage(language);
    auto found = Closest(locales, culture);
    // For an unknown language the answer stands even if it is empty; the device's culture is asked
    // only when the language was known but had no texts.
    if (found || language == DeviceLanguage::Unknown) return found;
    Log::Info("failed to retrieve locale for culture: " + culture + ", try with Language");
    return Closest(locales, Culture::OfDevice().Name());
}
// The first call may settle the locale; later ones follow SelectLocale.
std::string LocalizationUtility::GetApplicationLanguageCode() { return Localization::StringTables::SelectedLocale(); }
}
