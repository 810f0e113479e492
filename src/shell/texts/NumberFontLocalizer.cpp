/*
 * Gives a label the font whose digits suit the chosen language. Languages are first reduced to
 * four groups, and each group has one font, loaded when the component is created.
 */
#include "shell/texts/NumberFontLocalizer.h"
#include "engine/content/Content.h"
#include "shell/AppPrefManager.h"

namespace Veltrix::Duvorov::Localization {
using enum TextManager::Language;

TextManager::Language NumberFontLocalizer::GetFontCorrespondingToLanguage(TextManager::Language language)
{
    switch (language) {
    case French: case Finnish: case Norwegian: return language;
    case Swedish: case Danish: return Norwegian;
    // Languages not named above, German or Spanish for example, share the English group.
    default: return English;
    }
}
void NumberFontLocalizer::Created()
{
    france = Content::Load<Font>("Duvorov-France");
    america = Content::Load<Font>("Duvorov-America");
    norway = Content::Load<Font>("Duvorov-Norway");
    finnish = Content::Load<Font>("Duvorov-Finnish");
    // Must follow the loading, since ApplyFont hands over whatever the font members hold.
    ApplyFont();
}
// Runs by itself only at creation; after a later change of language it has to be called again. An
// object without a label is left alone.
void NumberFontLocalizer::ApplyFont()
{
    auto* label = object().Get<TextLabel>();
    auto preferences = Services().TryGet<App::AppPrefManager>();
    if (!label) return;
    // A new group needs a case here as well as above, or it falls to the American font.
    switch (GetFontCorrespondingToLanguage(preferences ? preferences->CurrentLanguage : English)) {
    case French: label->font = france; break;
    case Norwegian: label->font = norway; break;
    case Finnish: label->font = finnish; break;
    default: label->font = america;
    }
}
DESCRIBE(NumberFontLocalizer, Component) {}
}
