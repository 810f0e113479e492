/*
 * Turns a tagged text into lines of pieces, each piece a stretch of one style with its place and
 * width. TextLayout::Of gathers characters in a run; a line break or a valid tag sends the run
 * through the word breaker, which opens new lines where the wrap width asks for them and passes
 * the text on to be added as pieces. All steps share the stack of styles, whose top is the current
 * one, so a run must be laid out before its style changes. Line spacing and the totals come last.
 */
#include "engine/drawing/TextLayout.h"
#include "engine/base/Unicode.h"
#include <algorithm>
#include <charconv>
#include <utility>

struct Style { std::optional<Colour> colour; float size = 1; bool bold = false; };

// Needs digits up to the last character. Six of them get a full alpha shifted in: "#ff8000"
// becomes 0xff8000ff, so red is 255 / 255, green 128 / 255, blue 0 and alpha 1.
static std::optional<Colour> ColourFrom(std::string_view hex)
{
    uint32_t v = 0;
    if ((hex.size() != 7 && hex.size() != 9) || hex[0] != '#' || std::from_chars(hex.data() + 1, hex.data() + hex.size(), v, 16).ptr != hex.data() + hex.size()) return {};
    if (hex.size() == 7) v = v << 8 | 255;
    auto part = [&](int shift) { return float(v >> shift & 255) / 255; };
    return Colour{part(24), part(16), part(8), part(0)};
}
// Reads one tag; what is none stays text
static bool Tag(std::string_view tag, std::vector<Style>& styles, float fontSize)
{
    // A closing tag takes off the newest style, whichever tag opened it. The bottom one stays,
    // because styles.back() is read without a check.
    if (tag == "/color" || tag == "/size" || tag == "/b") { if (styles.size() > 1) styles.pop_back(); return true; }
    Style s = styles.back();
    if (tag == "b") s.bold = true;
    else if (tag.starts_with("color=")) { auto c = ColourFrom(tag.substr(6)); if (!c) return false; s.colour = c; }
    else if (tag.starts_with("size=")) {
        float n = 0;
        if (std::from_chars(tag.data() + 5, tag.data() + tag.size(), n).ec != std::errc()) return false;
        // Kept as a factor: size=20 with a fontSize of 10 gives 2.
        s.size = n / fontSize;
    } else return false;
    styles.push_back(s);
    return true;
}
// Within a word. No line begins with what closes a sentence, a bracket or a syllable, nor with the mark of a letter; none ends with what opens one.
static bool MayEnd(std::string_view word, size_t at)
{
    static constexpr std::string_view opening[] = {"（", "「", "『", "เ", "แ", "โ", "ใ", "ไ"};
    static constexpr std::string_view closing[] = {"。", "、", "，", "！", "？", "：", "」", "』", "）", "…", "ー", "っ", "ゃ", "ゅ", "ょ", "ッ", "ャ", "ュ", "ョ"};
    if ((uint8_t(word[at]) & 0xc0) == 0x80) return false;  // within a character
    auto before = word.substr(0, at), after = word.substr(at);
    if (std::ranges::any_of(opening, [=](auto mark) { return before.ends_with(mark); })) return false;
    if (std::ranges::any_of(closing, [=](auto mark) { return after.starts_with(mark); })) return false;
    return Unicode::Category(Unicode::Characters(after.substr(0, 4))[0])[0] != 'M';
}
// Thai, Chinese, Japanese: no blanks between words, a line may end anywhere
static bool IsAsian(char32_t c) { return (c >= 0xe00 && c < 0x1000) || c >= 0x2e80; }
// A blank begins the next word, a hyphen ends one: "Anna-" and "Lena"
static size_t EndOfWord(std::string_view t)
{
    // Starts at 1 so that a leading blank stays with its word and the caller always gets on by a
    // byte. A hyphen at the very start or after a blank ends nothing: "-5" stays whole.
    for (size_t i = 1; i < t.size(); ++i) if (t[i] == ' ' || (i > 1 && t[i - 1] == '-' && t[i - 2] != ' ')) return i;
    return t.size();
}
TextLayout TextLayout::Of(const std::string& text, const std::shared_ptr<FontFace>& font, bool bold, float fontSize, float lineSpacing, float wrap)
{
    TextLayout l;
    l.lines.emplace_back();
    std::vector<Style> styles{{{}, 1, bold}};
    auto add = [&](std::string_view t) {
        if (t.empty()) return;
        auto& s = styles.back();
        auto& line = l.lines.back();
        auto* last = line.pieces.empty() ? nullptr : &line.pieces.back();
        if (last && last->colour == s.colour && last->size == s.size && last->bold == s.bold) last->text += t;         // in Arabic the next word stands left of it
        else last = &line.pieces.emplace_back(std::string(t), s.colour, s.size, line.width, 0.f, s.bold);
        last->width = Fonts::Width(font, s.bold, last->text) * s.size;
        line.width = last->x + last->width;
        line.height = std::max(line.height, Fonts::LineHeight * s.size);
    };
    auto words = [&](std::string_view t) {                 // broken at blanks, or anywhere where there are none
        if (wrap <= 0) return add(t);
        while (!t.empty()) {
            size_t end = EndOfWord(t);
            auto word = t.substr(0, end);
            float width = Fonts::Width(font, styles.back().bold, word) * styles.back().size;
            // With a wrap of 10, a line of width 6 and a word of width 5 make 11, so the word
            // opens a new line without its leading blanks. On a line of width 0 it stays, or an
            // overlong word would leave an empty line above it.
            if (l.lines.back().width > 0 && l.lines.back().width + width > wrap) { l.lines.emplace_back(); while (word.starts_with(' ')) word.remove_prefix(1); }
            while (Fonts::Width(font, styles.back().bold, word) * styles.back().size > wrap && word.size() > 3) {
                size_t fits = 0;                           // one character at least
                for (size_t next = 1; next <= word.size(); ++next) {
                    if (next < word.size() && !MayEnd(word, next)) continue;
                    // The first permitted break is taken even if it is too wide, so each round
                    // shortens the word and the loop ends.
                    if (fits > 0 && Fonts::Width(font, styles.back().bold, word.substr(0, next)) * styles.back().size > wrap) break;
                    fits = next;
                }
                l.breaksWords |= std::ranges::none_of(Unicode::Characters(word), IsAsian);
                add(word.substr(0, fits));
                word.remove_prefix(fits);
                if (!word.empty()) l.lines.emplace_back();
            }
            add(word);
            t.remove_prefix(end);
        }
    };
    std::string run;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (c == '\r' || c == '\n') {
            words(run);
            run.clear();
            l.lines.emplace_back();
            if (c == '\r' && i + 1 < text.size() && text[i + 1] == '\n') ++i;
        } else if (auto end = c == '<' ? text.find('>', i) : text.npos; end != text.npos && end - i < 24) {
            auto before = std::exchange(run, "");
            auto old = styles;
            // Tag changes the styles at once, but the text before it belongs to the old ones,
            // hence the swap around words(before). After an invalid tag nothing is laid out yet:
            // the "<" joins the run again, and a word around it is still measured whole.
            if (Tag(std::string_view(text).substr(i + 1, end - i - 1), styles, fontSize)) {
                std::swap(styles, old);
                words(before);
                std::swap(styles, old);
                i = end;
            } else run = before + c;
        } else run += c;
    }
    words(run);
    // Each line began with one LineHeight, so empty lines take up room too.
    for (auto& line : l.lines) { line.height *= lineSpacing; l.width = std::max(l.width, line.width); l.height += line.height; }
    return l;
}
