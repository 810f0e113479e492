#pragma once
#include <string>
#include <string_view>
#include <vector>

// A language as spoken somewhere: "fr-BE". Norwegian reads "nb" and "nn", neither is "no".
class Culture {
public:
    Culture() = default;
    static Culture Named(std::string_view name);           // throws std::invalid_argument for an unknown one
    static bool Exists(std::string_view name);
    static std::vector<std::string> All();                 // the known names, in order
    static Culture OfDevice();

    const std::string& Name() const { return name; }       // "fr-BE", "fr"
    std::string Language() const;                          // two letters
    std::string Region() const;                            // "BE", or nothing
    std::string RegionName() const;                        // "Belgique"
    std::string EnglishName() const;
    Culture Parent() const;                                // "fr" of "fr-BE"
    // Lists of names as this culture's readers expect them; equal ones keep their order
    void Sort(std::vector<std::string>& names) const;
    bool operator==(const Culture&) const = default;
private:
    std::string name;
};

// The device's language, with its English name
enum class DeviceLanguage {
    Unknown, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, ChineseSimplified, ChineseTraditional, Croatian, Czech, Danish, Dutch, English, Estonian, Finnish,
    French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian, Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, Serbian,
    Slovak, Slovenian, Spanish, Swedish, Thai, Turkish, Ukrainian, Vietnamese
};
DeviceLanguage LanguageOfDevice();
void SetLanguageOfDevice(std::string_view cultureName);    // tests
