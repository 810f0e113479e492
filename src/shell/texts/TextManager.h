#pragma once
#include "engine/base/Culture.h"
#include "engine/base/Format.h"
#include <array>
#include <map>
#include <set>
#include <string>
#include <string_view>

namespace Veltrix::Duvorov {
namespace App { class AppPrefManager; }
namespace Localization {

// The game's own texts in its 15 languages, and the culture in which each of these is spoken
class TextManager {
public:
    // Stored by name
    enum class Language { English, French, Norwegian, Swedish, Spanish, Italian, Portuguese, Danish, German, ChineseSimplified, Finnish, Dutch, Turkish, Polish, Japanese };
    enum class SubLanguage { None, Switzerland, Belgium, Riksmal };
    struct LanguagePair { TextManager::Language language; TextManager::SubLanguage subLanguage; bool operator==(const LanguagePair&) const = default; };
    using Dictionary = std::map<std::string, std::string, std::less<>>;
    static constexpr int NbLanguages = int(Language::Japanese) + 1;

    TextManager() { Initialize(); }
    void Initialize();                                     // reads all texts, once
    void Initialize(const App::AppPrefManager* appPrefManager) { appPrefs = appPrefManager; }

    // In the chosen language: the text of a key, its places "{0}", "{1}" filled; a missing key is its own text
    template<class... A> std::string Get(std::string_view key, A&&... arguments) { return Format(GetParametrisedWord(key), std::forward<A>(arguments)...); }
    std::string GetParametrisedWord(std::string_view key);
    const Dictionary& GetDictionary(Language language) const { return Of(language).texts; }
    const std::string& GetExtension(Language language) const { return Of(language).extension; }
    bool IsPresent(Language language) const { return Of(language).isLoaded; }
    bool IsLanguageWithRequiresForceSplitLine() const;     // its lines are broken anywhere, not between words

    static Culture GetCultureInfoFromLanguagePair(Language language, SubLanguage subLanguage);
    static Culture GetCurrentCultureFromSystemLanguage();
    static LanguagePair GetLanguageFromCultureInfo(const Culture& culture);

    static Dictionary Read(const std::string& resource);   // lines "key=text"; "#" and "//" begin a comment
    bool debugText = true;                                 // missing keys are reported, each once in a run
    static inline std::set<std::string, std::less<>> m_LUnknownKey;
private:
    struct Table { Dictionary texts; std::string extension; bool isLoaded = false; };
    const Table& Of(Language language) const { return tables.at(size_t(language)); }
    Language CurrentLanguage() const;
    void CheckConsistency() const;
    std::array<Table, NbLanguages> tables;
    const App::AppPrefManager* appPrefs = nullptr;
    bool initialized = false;
};

struct LanguageUtil { static TextManager::Language StringToLanguage(std::string_view name, TextManager::Language defaultLanguage); };
}
}
