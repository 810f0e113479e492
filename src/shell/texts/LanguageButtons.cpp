/*
 * Lets the player choose a language or region by touch and shows which one is chosen. A tap writes
 * to AppPrefManager, and the buttons take their look from there instead of telling each other.
 * LanguageButton and LanguageRegionButton read it again at each physics step, while
 * ChooseLanguageButton recolours its whole row when pressed. The first two also start loading the
 * matching voice.
 */
#include "shell/texts/LanguageButtons.h"
#include "engine/content/Content.h"
#include "shell/AppPrefManager.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov::Localization {
using enum TextManager::SubLanguage;
using Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer;
static constexpr Colour White, Black{0, 0, 0, 1};

// Texts follow in the same frame, the voice as soon as it is loaded
static void Choose(Container& services, TextManager::Language language, TextManager::SubLanguage subLanguage)
{
    services.Get<App::AppPrefManager>()->SetCurrentLanguage(language, subLanguage);
    // The loading is detached, so the tap does not wait for it; without a speech player only the
    // texts change.
    if (auto speech = services.TryGet<IDorazoZentenceToSpeechPlayer>()) Detach(speech->InitializeLanguage(TextManager::GetCultureInfoFromLanguagePair(language, subLanguage)));
}
static void Press(SceneObject& button) { button.SetLocalScale({0.7f, 0.7f, 0.7f}); }
// Each step closes a fifth of the gap to full size: 0.7, 0.76, 0.808 and so on. At 1 the scale is
// left alone.
static void Recover(SceneObject& button) { if (auto s = button.LocalScale(); s.x < 1) button.SetLocalScale(s * 0.8f + Vector3{0.2f, 0.2f, 0.2f}); }

// ---- languages ----------------------------------------------------------------------------------------------
void LanguageButton::Created()
{
    ShowLanguage();
    RefreshRegions();
}
void LanguageButton::ShowLanguage()
{
    auto texts = Services().Get<TextManager>();
    // A language without texts keeps the name and flag it was set up with.
    if (!texts->IsPresent(m_Language)) return;
    auto& dictionary = texts->GetDictionary(m_Language);
    if (auto name = dictionary.find("LanguageName"); m_Name && name != dictionary.end()) m_Name->text = name->second;
    if (m_Flag && m_AutoFlag) m_Flag->picture = Content::Load<Picture>("Std/Flag/Flag_" + texts->GetExtension(m_Language));
}
void LanguageButton::RefreshRegions()
{
    auto preferences = Services().Get<App::AppPrefManager>();
    bool isChosen = preferences->CurrentLanguage == m_Language;
    if (m_Name) m_Name->colour = isChosen ? White : Black;
    if (m_Chosen) m_Chosen->SetActive(isChosen);
    for (auto& region : m_LRegion) if (region) region->object().SetActive(isChosen);
    // Leaving here keeps m_SubLanguage as it was, so a French button remembers its last region
    // while another language is chosen, and a tap brings that region back.
    if (!isChosen || m_Language != TextManager::Language::French) return;
    m_SubLanguage = preferences->CurrentSubLanguage;
    // Matches the order of m_LRegion; what is neither None nor Belgium falls to the third.
    size_t chosen = m_SubLanguage == Belgium ? 1 : m_SubLanguage == None ? 0 : 2;
    for (size_t i = 0; i < m_LRegion.size(); ++i) if (m_LRegion[i]) m_LRegion[i]->colour = i == chosen ? White : Black;
}
void LanguageButton::PhysicsStep()
{
    Recover(object());
    // Done at each step because the choice can change through another button, which does not tell
    // this one.
    RefreshRegions();
}
void LanguageButton::OnTouchDown()
{
    Touchable::OnTouchDown();
    Choose(Services(), m_Language, m_SubLanguage);
    Press(object());
}

// ---- regions ------------------------------------------------------------------------------------------------
void LanguageRegionButton::PhysicsStep()
{
    Recover(object());
    if (m_Chosen) m_Chosen->SetActive(Services().Get<App::AppPrefManager>()->CurrentSubLanguage == m_SubLanguage);
}
void LanguageRegionButton::OnTouchDown()
{
    Touchable::OnTouchDown();
    // Keeps the language and changes only its region.
    Choose(Services(), Services().Get<App::AppPrefManager>()->CurrentLanguage, m_SubLanguage);
    Press(object());
}

// ---- names --------------------------------------------------------------------------------------------------
void ChooseLanguageButton::Colorize()
{
    auto preferences = Services().Get<App::AppPrefManager>();
    // Both parts must match, so two names of one language with different regions are not lit
    // together.
    bool isChosen = preferences->CurrentLanguage == m_Language && preferences->CurrentSubLanguage == m_SubLanguage;
    if (auto* label = object().Get<TextLabel>()) label->colour = isChosen ? Colour{0.6f, 0.6f, 0.8f, 1} : Colour{0.8f, 0.3f, 0.4f, 1};
}
void ChooseLanguageButton::PointerDown()
{
    // Changes the preference only; unlike the other buttons, this one does not start loading a
    // voice.
    Services().Get<App::AppPrefManager>()->SetCurrentLanguage(m_Language, m_SubLanguage);
    auto* row = object().Parent();
    if (!row) return Colorize();
    // The names do not watch the preference themselves, so the one chosen before must be
    // recoloured here too.
    for (auto* name : row->Children()) if (auto* button = name->Get<ChooseLanguageButton>()) button->Colorize();
}
DESCRIBE(LanguageButton, Touchable) { FIELDS(m_Language, m_SubLanguage, m_Flag, m_Name, m_AutoFlag, m_Chosen, m_LRegion) }
DESCRIBE(LanguageRegionButton, Touchable) { FIELDS(m_SubLanguage, m_Chosen) }
DESCRIBE(ChooseLanguageButton, Component) { FIELDS(m_Language, m_SubLanguage) }
}
