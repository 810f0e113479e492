/*
 * Fills a label or text widget with the text for a key and breaks it into lines of limited length.
 * Created shows the first text, and Frame then compares the chosen language with the one last
 * shown and refreshes on a difference. SetText records that language for both classes. The derived
 * class also puts a player name in the text and refreshes when the name changes.
 */
#include "shell/texts/AutoMultiligual.h"
#include "engine/base/Unicode.h"
#include "engine/widgets/Widget.h"
#include "shell/AppPrefManager.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Localization {
void AutoMultiligual::Created()
{
    textManager = Services().TryGet<TextManager>();
    appPrefManager = Services().TryGet<App::AppPrefManager>();
    if (m_UseTextMgr && textManager) Refresh();
}
void AutoMultiligual::Frame() { if (m_UseTextMgr && textManager && HasChanged()) Refresh(); }
void AutoMultiligual::Refresh() { SetText(textManager->Get(Key)); }
bool AutoMultiligual::HasChanged() const { return Chosen() != shown; }
// Without preferences this is the same default pair each time, so the language never counts as
// changed once a text is shown.
TextManager::LanguagePair AutoMultiligual::Chosen() const { return appPrefManager ? TextManager::LanguagePair{appPrefManager->CurrentLanguage, appPrefManager->CurrentSubLanguage} : TextManager::LanguagePair{}; }

void AutoMultiligual::SetText(const std::string& text)
{
    // Recorded even if the text came from a direct call; otherwise Frame would refresh again and
    // again.
    shown = Chosen();
    auto broken = BreakLines(text, NbrMaxCharPerLine, textManager && textManager->IsLanguageWithRequiresForceSplitLine());
    if (auto* label = object().Get<TextLabel>()) label->text = broken;
    else if (auto* widget = object().Get<TextWidget>()) widget->text = broken;
}

static bool IsBlank(char32_t c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t' || c == 0x3000; }
static std::vector<size_t> WordLengths(const std::vector<char32_t>& text)
{
    // Holds one entry more than there are blanks, and two blanks in a row give a 0 between them:
    // "ab  c" becomes 2, 0, 1.
    std::vector<size_t> words{0};
    for (auto c : text) IsBlank(c) ? words.push_back(0) : void(++words.back());
    return words;
}
// A line ends at the blank after which the next word would not fit. Where words have no blanks, it ends anywhere; such signs
// are twice as wide.
std::string AutoMultiligual::BreakLines(std::string_view text, int mostCharacters, bool anywhere)
{
    auto characters = Unicode::Characters(text);
    auto words = WordLengths(characters);
    // A limit of 20 gives 10 wide signs. Below 1, no line is ended for its length.
    int most = anywhere ? mostCharacters / 2 : mostCharacters, inLine = 0;
    size_t nextWord = 1;
    std::vector<char32_t> broken;
    auto endLine = [&] { broken.push_back('\n'); inLine = 0; };
    for (auto c : characters) {
        // The blank takes a place too, hence >=. With a limit of 7, "one two" stays whole, as 3 +
        // 3 is below 7; with 6 it breaks. A word longer than the limit is not split.
        bool isFull = most >= 1 && !anywhere && IsBlank(c) && int(words[nextWord]) + inLine >= most;
        // The line end replaces the blank, so the next line does not start with one.
        if (c == '\n' || isFull) endLine();
        else { broken.push_back(c); ++inLine; }
        if (anywhere && most >= 1 && inLine >= most) endLine();
        // Stepped after the test above, so at each blank nextWord points at the word behind it and
        // stays within words.
        if (IsBlank(c)) ++nextWord;
    }
    return Unicode::From(broken);
}
DESCRIBE(AutoMultiligual, Component) { FIELDS(Key, NbrMaxCharPerLine, m_UseTextMgr) }

// ---- with a name --------------------------------------------------------------------------------------------
std::string AutoMultilingualEx::GetSpecialText(SpecialText kind)
{
    auto* status = ProfileContextManager::Status();
    if (!status) return "";
    if (kind == SpecialText::CurrentPlayer) return status->PlayerName();
    auto* first = kind == SpecialText::FirstPlayer ? status->GetSlotPlayerName(0) : nullptr;
    return first ? *first : "";
}
void AutoMultilingualEx::Refresh()
{
    // Remembered before the text is set, so that HasChanged compares with the name really shown.
    shownName = GetSpecialText(m_SpecialText);
    SetText(textManager->Get(Key, shownName));
}
bool AutoMultilingualEx::HasChanged() const { return AutoMultiligual::HasChanged() || GetSpecialText(m_SpecialText) != shownName; }
DESCRIBE(AutoMultilingualEx, AutoMultiligual) { FIELDS(m_SpecialText) }
}
