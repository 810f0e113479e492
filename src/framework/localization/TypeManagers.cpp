/*
 * Turns a text resource of key=value lines into a bundle, and binds a type manager for each sort
 * of value. Parse() strips the quoting a spreadsheet export leaves around the text, then reads it
 * line by line and keeps the first value of each key. The installers register the managers with
 * the container, and the text installer adds the parser. The descriptions at the end make bundles,
 * managers and installers known to the type system.
 */
#include "framework/localization/TypeManagers.h"
#include <set>

namespace Nimbal::Glocalization::Plugin {
std::string LocalizationTextBundleDotPropertiesParser::CleanXlsmFileContent(std::string text)
{
    // Takes what lies between the first and the last quote, so a line break after the closing one
    // goes too: for five characters "a=1" the last quote is at 4 and three characters remain. If
    // there is no second quote, max keeps the length at 0 instead of letting it wrap around.
    if (text.starts_with('"')) text = text.substr(1, std::max<size_t>(text.rfind('"'), 1) - 1);
    // A doubled quote stands for one. Stepping past the one that was kept turns four in a row into
    // two, not one.
    for (size_t at = 0; (at = text.find("\"\"", at)) != std::string::npos; ++at) text.erase(at, 1);
    return text;
}
static std::string WithLineBreaks(std::string text)
{
    // Replaces a written backslash and n with a real line break. This happens per value, after the
    // lines are split, so a break inside a text does not end its line.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at) text.replace(at, 2, "\n");
    return text;
}
std::shared_ptr<ILocalizationBundle> LocalizationTextBundleDotPropertiesParser::Parse(const std::string& path)
{
    auto file = Content::Load<TextAsset>(path);
    if (!file) {
        Log::Error("No text found for resource: " + path);
        // Thrown as well as logged, so a missing resource is not taken for an empty bundle.
        throw Failure("there are no texts at " + path);
    }
    auto bundle = std::make_shared<LocalizationTextBundle>();
    bundle->name = file->name;
    std::set<std::string, std::less<>> keys;
    for (auto& line : SplitLines(CleanXlsmFileContent(file->text))) {
        // The marks count only at the very start of a line; with a space in front, the line is
        // read as an entry.
        if (line.starts_with('#') || line.starts_with("//") || line.find_first_not_of(" \t\v\f") == std::string::npos) continue;
        // The first equals sign divides, so a=b=c gives key a and value b=c. Nothing is trimmed:
        // spaces around the sign become part of key and value.
        auto equals = line.find('=');
        if (equals == std::string::npos) { Log::Info("Failed to parse <" + line + ">"); continue; }
        auto key = line.substr(0, equals);
        // The first entry of a key wins; later ones are logged and skipped.
        if (!keys.insert(key).second) { Log::Info("Key already in dictionary : " + key); continue; }
        bundle->AddText(key, WithLineBreaks(line.substr(equals + 1)));
    }
    return bundle;
}

// Makes the manager available as a locale handler, as a manager of an unnamed sort and as the
// manager of T, so each user can ask for the type it knows.
template<class T, class Manager> static void BindManager(Container& container)
{
    container.Make<ILocaleHandler, ILocalizationTypeManager, LocalizationTypeManager<T>>([](Container&) { return std::make_shared<Manager>(); });
}
void LocalizationTextInstaller::InstallBindings(Container& c)
{
    BindManager<std::string, LocalizationTextManager>(c);
    // Texts alone need a parser here; the installers below bind just their manager.
    c.Make<ILocalizationBundleParser>([](Container&) { return std::make_shared<LocalizationTextBundleDotPropertiesParser>(); });
}
void LocalizationSpriteInstaller::InstallBindings(Container& c) { BindManager<SpriteHold, LocalizationSpriteManager>(c); }
void LocalizationAudioClipInstaller::InstallBindings(Container& c) { BindManager<ClipHold, LocalizationAudioClipManager>(c); }
void LocalizationFontInstaller::InstallBindings(Container& c) { BindManager<FontHold, LocalizationFontManager>(c); }
void LocalizationRenderFontInstaller::InstallBindings(Container& c) { BindManager<RenderFontHold, LocalizationRenderFontManager>(c); }

DESCRIBE(LocalizationTextBundleDotPropertiesParser, ILocalizationBundleParser) {}
DESCRIBE(LocalizationBundle, ::Settings, ILocalizationBundle) {}
DESCRIBE(LocalizationPluginMonoInstaller, Component, ILocalizationPlugin) {}
// Describes the whole family of classes for one sort, from the single entry up to its installers.
// Name and Plug are separate because the audio installers are named LocalizationAudio while the
// bundle and manager are named LocalizationAudioClip.
#define SORT(T, Name, Plug)                                                                 \
    DESCRIBE(Localization<T>) { FIELDS(key, resource) }                                       \
    DESCRIBE(LocalizationBundleOf<T>, LocalizationBundle) { FIELDS(localizations) }           \
    DESCRIBE(Name##Bundle, LocalizationBundleOf<T>) {}                                        \
    DESCRIBE(LocalizationTypeManager<T>, ILocalizationTypeManager) {}                         \
    DESCRIBE(Name##Manager, LocalizationTypeManager<T>) {}                                    \
    DESCRIBE(Plug##PluginScriptableInstaller, LocalizationPluginScriptableInstaller) {}       \
    DESCRIBE(Plug##PluginMonoInstaller, LocalizationPluginMonoInstaller) {}
SORT(std::string, LocalizationText, LocalizationText)
SORT(SpriteHold, LocalizationSprite, LocalizationSprite)
SORT(ClipHold, LocalizationAudioClip, LocalizationAudio)
SORT(FontHold, LocalizationFont, LocalizationFont)
SORT(RenderFontHold, LocalizationRenderFont, LocalizationRenderFont)
}
namespace Nimbal::Glocalization {
DESCRIBE(ILocalizationTypeManager) { INTERFACE }
DESCRIBE(ILocalizationPlugin) { INTERFACE }
DESCRIBE(LocalizationPluginScriptableInstaller, ::Settings, ILocalizationPlugin) {}
}
