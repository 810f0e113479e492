/*
 * Reads one dictionary per language from text resources, looks up words in the current one and
 * translates between languages and culture names. Initialize does the reading once and then
 * reports keys that one language has and another lacks. Lookups follow AppPrefManager's present
 * language at each call, so a change needs no reloading. An unknown key comes back as its own
 * text.
 */
#include "shell/texts/TextManager.h"
#include "engine/Engine.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "shell/AppPrefManager.h"

namespace Veltrix::Duvorov::Localization {
using Language = TextManager::Language;
using SubLanguage = TextManager::SubLanguage;
RESETS(TextManager::m_LUnknownKey)

static constexpr std::array<const char*, TextManager::NbLanguages> languageToCultureInfo = {
    "en-US", "fr-FR", "nb-NO", "sv-SE", "es-ES", "it-IT", "pt-BR", "da-DK", "de-DE", "zh-CN", "fi-FI", "nl-NL", "tr-TR", "pl-PL", "ja-JP"};
// Holds fewer cultures than the list above, so the way back from a culture is narrower than the
// way there.
static const std::map<std::string, TextManager::LanguagePair> cultureToLanguageMap = {
    {"fr-FR", {Language::French, SubLanguage::None}}, {"nb-NO", {Language::Norwegian, SubLanguage::None}}, {"nn-NO", {Language::Norwegian, SubLanguage::Riksmal}},
    {"fi-FI", {Language::Finnish, SubLanguage::None}}, {"en-US", {Language::English, SubLanguage::None}}};
static constexpr Language LanguagesWithForceSplitLines[] = {Language::Japanese, Language::ChineseSimplified};

// ---- reading ------------------------------------------------------------------------------------------------
void TextManager::Initialize()
{
    // Later calls return at once. The flag is set before the reading, so it does not wait for the
    // reading to succeed.
    if (std::exchange(initialized, true)) return;
    for (size_t i = 0; i < tables.size(); ++i) {
        // The place in this list is the number of the Language, so its order must follow the enum.
        std::string culture = languageToCultureInfo[i];
        tables[i] = {Read("Text/Trad_" + culture), culture, true};
    }
    CheckConsistency();
}
TextManager::Dictionary TextManager::Read(const std::string& resource)
{
    Dictionary texts;
    auto file = Content::Load<TextAsset>(resource);
    // Only logged: the dictionary stays empty and its words then appear as their keys.
    if (!file || file->text.empty()) Log::Error("No text found for resource: " + resource);
    for (auto& line : SplitLines(file ? file->text : "")) {
        if (line.starts_with('#') || line.starts_with("//") || line.find_first_not_of(" \t\v\f") == line.npos) continue;
        // Only the first sign divides, so "A=b=c" gives key "A" and text "b=c". Spaces around it
        // are kept on both sides.
        auto sign = line.find('=');
        if (sign == line.npos) { Log::Error("Failed to parse <" + line + ">"); continue; }
        auto text = line.substr(sign + 1);
        // Turns a written backslash and n into a real line end, since each entry has to fit on one
        // line of the resource.
        for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) text.replace(at, 2, "\n");
        // emplace keeps the first text of a repeated key; the later one is only logged.
        auto [entry, isNew] = texts.emplace(line.substr(0, sign), text);
        if (!isNew) Log::Error("Key already in dictionnary : " + entry->first);
    }
    return texts;
}
// A gap in a translation is told at every start
static void ReportMissing(const TextManager::Dictionary& in, const TextManager::Dictionary& of)
{
    auto name = in.find("LanguageName");
    for (auto& [key, text] : of) if (!in.contains(key)) Log::Error("Dictionary " + (name == in.end() ? "Unknown Dico" : name->second) + " missing key " + key);
}
void TextManager::CheckConsistency() const
{
    auto& first = tables.front().texts;
    for (size_t i = 1; i < tables.size(); ++i) {
        // Each language is compared with English, the first table, both ways: first for keys it
        // lacks, then for keys only it has.
        ReportMissing(tables[i].texts, first);
        ReportMissing(first, tables[i].texts);
    }
}

// ---- texts --------------------------------------------------------------------------------------------------
Language TextManager::CurrentLanguage() const { return appPrefs ? appPrefs->CurrentLanguage : Language::English; }
std::string TextManager::GetParametrisedWord(std::string_view key)
{
    auto& texts = GetDictionary(CurrentLanguage());
    if (auto found = texts.find(key); found != texts.end()) return found->second;
    // emplace tells whether the key is new to the set, so each unknown key is logged once and not
    // at every lookup.
    if (debugText && m_LUnknownKey.emplace(key).second) Log::Write(LogType::Log, "Localization : Key unknown : " + std::string(key));
    return std::string(key);
}
bool TextManager::IsLanguageWithRequiresForceSplitLine() const { return std::ranges::find(LanguagesWithForceSplitLines, CurrentLanguage()) != std::end(LanguagesWithForceSplitLines); }

// ---- cultures -----------------------------------------------------------------------------------------------
Culture TextManager::GetCultureInfoFromLanguagePair(Language language, SubLanguage subLanguage)
{
    // The regional cases come before the table, which knows one culture per language. Switzerland
    // and Belgium share "fr-BE".
    if (language == Language::Norwegian && subLanguage == SubLanguage::Riksmal) return Culture::Named("nn-NO");
    if (language == Language::French && (subLanguage == SubLanguage::Switzerland || subLanguage == SubLanguage::Belgium)) return Culture::Named("fr-BE");
    auto i = size_t(language);
    // A number outside the list gives plain "en"; a negative one turns into a very large size_t
    // and ends there too.
    return Culture::Named(i < languageToCultureInfo.size() ? languageToCultureInfo[i] : "en");
}
Culture TextManager::GetCurrentCultureFromSystemLanguage()
{
    // Goes by the name of the device's language, not its number, so the two enums need not be in
    // the same order. A name unknown to Language gives English.
    auto language = LanguageUtil::StringToLanguage(EnumName(KindOf<DeviceLanguage>(), int(LanguageOfDevice())), Language::English);
    return GetCultureInfoFromLanguagePair(language, SubLanguage::None);
}
TextManager::LanguagePair TextManager::GetLanguageFromCultureInfo(const Culture& culture)
{
    auto found = cultureToLanguageMap.find(culture.Name());
    // The name must match exactly; one that is not in the map, such as "de-DE", gives English.
    return found == cultureToLanguageMap.end() ? LanguagePair{Language::English, SubLanguage::None} : found->second;
}
Language LanguageUtil::StringToLanguage(std::string_view name, Language defaultLanguage) { return Language(EnumValue(KindOf<Language>(), name).value_or(int(defaultLanguage))); }
}
