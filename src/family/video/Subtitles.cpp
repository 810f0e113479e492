/*
 * Reads subtitle texts into timed blocks and shows the one that fits the film's time. Both parsers
 * cut the text with Lines and read times with Timing, and GetForTime then hands out the blocks
 * from the front, dropping those that are over. SubtitleDisplayer puts the current block into a
 * text widget, and SubtitlesBackgroundBox watches a text widget frame by frame and fits a box to
 * it. A new text must be loaded before it can be shown, and blocks once dropped come back only by
 * loading again.
 */
#include "family/video/Subtitles.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "engine/content/Types.h"
#include <algorithm>
#include <cmath>

namespace Tamboro::Family::Video {
// One shared block for silence. SubtitleDisplayer knows it by its address, so hand out this one
// and do not change it.
const std::shared_ptr<VTTSubtitleBlock>& VTTSubtitleBlock::Blank()
{
    static const auto blank = std::make_shared<VTTSubtitleBlock>(0, 0, "");
    return blank;
}
const std::shared_ptr<SRTSubtitleBlock>& SRTSubtitleBlock::Blank()
{
    static const auto blank = std::make_shared<SRTSubtitleBlock>(0, 0, 0, "");
    return blank;
}

// ---- reading ----------------------------------------------------------------------------------------------
static std::vector<std::string> Lines(const std::string& text)
{
    std::vector<std::string> lines{""};
    if (text.empty()) return {};
    for (size_t i = 0; i < text.size(); ++i) {
        bool ends = text[i] == '\n' || text[i] == '\r';
        // A "\r\n" counts as one line end; taken as two it would make an empty line, which closes
        // a block.
        if (text[i] == '\r' && i + 1 < text.size() && text[i + 1] == '\n') ++i;
        if (ends) lines.emplace_back(); else lines.back() += text[i];
    }
    return lines;
}
// "1.02:03:04.5": days, hours, minutes, seconds
static std::optional<double> Seconds(const std::string& text)
{
    static const Pattern span(R"(^\s*(?:(\d{1,8})\.)?(\d{1,2}):(\d{1,2}):(\d{1,2})(\.\d{1,7})?\s*$)");
    auto parts = span.Groups(text);
    // The whole match and five groups; anything else means the text is no time.
    if (parts.size() != 6) return {};
    auto number = [&parts](size_t i) { return parts[i].empty() ? 0.0 : std::stod(parts[i]); };
    // Hours stop at 23 because days have their own place: "24:00:00" is refused, "1.00:00:00" is
    // read.
    if (number(2) > 23 || number(3) > 59 || number(4) > 59) return {};
    // For "1.02:03:04.5" this is 26 hours, then 1563 minutes, then 93784.5 seconds.
    return ((number(1) * 24 + number(2)) * 60 + number(3)) * 60 + number(4) + number(5);
}
struct Times { double from, to; };
static std::optional<Times> Timing(const std::string& line, const std::function<std::string(std::string)>& prepare)
{
    std::vector<std::string> pieces;
    // Cuts the line at each "-->" and leaves out empty pieces. Going on while from equals the size
    // is harmless, as the piece is then empty.
    for (size_t from = 0, to; from <= line.size(); from = to + 3) {
        to = std::min(line.find("-->", from), line.size());
        if (to > from) pieces.push_back(line.substr(from, to - from));
    }
    // A timing has exactly two sides. This is also how headings and plain text are told from
    // timings.
    if (pieces.size() != 2) return {};
    auto from = Seconds(prepare(pieces[0])), to = Seconds(prepare(pieces[1]));
    if (!from || !to) return {};
    return Times{*from, *to};
}
std::vector<VTTParser::AnyBlock> VTTParser::LoadText(const std::string& text) const
{
    // Seconds wants hours, which this format may omit. Without spaces "00:01.000" has 9 signs and
    // becomes "00:00:01.000"; one that has 12 already stays as it is.
    auto withHours = [](std::string time) {
        std::erase(time, ' ');
        return time.size() <= 11 ? "00:" + time : time;
    };
    std::vector<AnyBlock> all;
    std::optional<Times> times;
    std::string words;
    auto lines = Lines(text);
    for (size_t i = 0; i < lines.size(); ++i) {
        // Without times the parser looks for a timing line and passes over the rest, such as the
        // heading. With times set, lines are words until an empty one.
        if (!times) {
            times = Timing(lines[i], withHours);
            continue;
        }
        words += lines[i];
        // The last line closes its block even without an empty line after it, or the final words
        // would be lost.
        if (!lines[i].empty() && i + 1 < lines.size()) continue;
        all.push_back(std::make_shared<VTTSubtitleBlock>(times->from, times->to, std::exchange(words, "")));
        times.reset();
    }
    return all;
}
std::vector<SRTParser::AnyBlock> SRTParser::LoadText(const std::string& text) const
{
    // At most nine digits, so that std::stoi below cannot overflow.
    static const Pattern whole(R"(^\s*[+-]?\d{1,9}\s*$)");
    enum class eReadState { Index, Time, Text } state = eReadState::Index;
    std::vector<AnyBlock> all;
    Times times{};
    std::string words;
    int index = 0;
    auto lines = Lines(text);
    for (size_t i = 0; i < lines.size(); ++i) {
        auto line = lines[i];
        if (state == eReadState::Index) {
            if (!whole.IsIn(line)) continue;
            index = std::stoi(line);
            state = eReadState::Time;
        } else if (state == eReadState::Time) {
            // This format writes "00:00:01,500", while Seconds wants a point before the fraction.
            // The line is a copy, so the list stays as it was.
            std::ranges::replace(line, ',', '.');
            // A line that is no timing is passed over, and the state stays at Time with the index
            // kept.
            if (auto read = Timing(line, [](std::string time) { return time; })) { times = *read; state = eReadState::Text; }
        } else {
            words += line;
            if (!line.empty() && i + 1 < lines.size()) continue;
            all.push_back(std::make_shared<SRTSubtitleBlock>(index, times.from, times.to, std::exchange(words, "")));
            state = eReadState::Index;
        }
    }
    return all;
}
// If the asset is not found, that is logged and the blocks loaded before stay.
template<class TBlock> void SubtitleParser<TBlock>::LoadFromResoucesPath(const std::string& path)
{
    if (auto asset = Content::Load<TextAsset>(path)) LoadFromTextAsset(*asset);
    else Log::Failure(std::make_exception_ptr(Failure("Failed to load subtitle file:" + path)));
}
// Tells three cases apart: a block to show, Blank before the next one begins, and nullptr when
// none are left. With blocks at 1 to 2 and 3 to 4 seconds, time 2.5 drops the first and gives
// Blank. A call drops at most one block.
template<class TBlock> std::shared_ptr<TBlock> SubtitleParser<TBlock>::GetForTime(double time)
{
    if (!subtitles.empty() && time >= subtitles.front()->To) subtitles.erase(subtitles.begin());
    if (subtitles.empty()) return nullptr;
    return time < subtitles.front()->From ? TBlock::Blank() : subtitles.front();
}
// The template's longer methods are defined in this file, so a new kind of block needs its own
// line here to link.
template class SubtitleParser<VTTSubtitleBlock>;
template class SubtitleParser<SRTSubtitleBlock>;

// ---- showing ----------------------------------------------------------------------------------------------
void SubtitleDisplayer::Created()
{
    if (!textField) return;
    textField->object().SetActive(false);
    textField->text.clear();
}
void SubtitleDisplayer::LoadFromString(const std::string& vttFileContent)
{
    parser = std::make_unique<VTTParser>();
    parser->LoadFromString(vttFileContent);
}
void SubtitleDisplayer::LoadFromResoucesPath(const std::string& resourceFileName)
{
    parser = std::make_unique<VTTParser>();
    parser->LoadFromResoucesPath(resourceFileName);
}
void SubtitleDisplayer::UpdateForTime(double elapsed)
{
    if (!parser || !textField) return;
    auto now = parser->GetForTime(elapsed);
    if (!now) return textField->object().SetActive(false);
    // Compares the blocks themselves, not their words. Holding the current one keeps it alive
    // after the parser drops it, so a new block cannot turn up at the same address.
    if (now == currentSubtitle) return;
    currentSubtitle = now;
    textField->text = now->Text;
    textField->object().SetActive(now != VTTSubtitleBlock::Blank());
}
DESCRIBE(SubtitleDisplayer, Component) { FIELDS(textField) }

// The width set in the layout becomes the upper limit for the text; without a rectangle the
// default stays.
void SubtitlesBackgroundBox::Created() { if (auto* r = textbox ? textbox->object().Get<WidgetRect>() : nullptr) initialWidth = r->Area().width; }
void SubtitlesBackgroundBox::Frame()
{
    if (!textbox) return;
    if (image) image->SetOn(textbox->object().IsActiveInTree());
    // Measuring is done only when the words have changed, not in each frame.
    if (textbox->text == textLastFrame) return;
    Resize();
    textLastFrame = textbox->text;
}
void SubtitlesBackgroundBox::Resize()
{
    int lines = textbox->Lines();
    // A single line gets a box as narrow as its words; several lines take the full width.
    float width = lines == 1 ? std::min(initialWidth, textbox->PreferredWidth()) : initialWidth;
    if (!textbox->object().IsActiveInTree() || !rectTransform) return;
    // Turns the chosen size back into the canvas's own units. Size 37 at scale 2 gives 18, so two
    // lines with ratio 1 and padding 10 make a height of 46.
    float size = std::trunc(textbox->ChosenSize() / (canvas ? canvas->scaleFactor : 1));
    rectTransform->SetSize({width + horizontalPadding, fontSizeRatio * size * float(lines) + verticalPadding});
}
DESCRIBE(SubtitlesBackgroundBox, Component) { FIELDS(textbox, rectTransform, canvas, image, fontSizeRatio, horizontalPadding, verticalPadding) }
}
