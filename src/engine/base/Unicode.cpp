/*
 * Works on UTF-8 text by way of ICU. Most functions convert to ICU's UTF-16 string and back, while
 * those that count or cut decode into a vector of code points. Runs splits a line by writing
 * direction and maps the UTF-16 results back to byte places. Pattern keeps only the expression and
 * its case flag, and builds a new matcher for each call.
 */
#include "engine/base/Unicode.h"
#include <algorithm>
#include <memory>
#include <stdexcept>
#include <unicode/locid.h>
#include <unicode/normalizer2.h>
#include <unicode/regex.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

using icu::UnicodeString;
static UnicodeString Icu(std::string_view s) { return UnicodeString::fromUTF8(icu::StringPiece(s.data(), int(s.size()))); }
static std::string Text(const UnicodeString& u) { std::string s; u.toUTF8String(s); return s; }

namespace Unicode {
std::vector<char32_t> Characters(std::string_view text)
{
    std::vector<char32_t> all;
    auto* s = reinterpret_cast<const uint8_t*>(text.data());
    for (int32_t i = 0, n = int32_t(text.size()); i < n;) {
        UChar32 c;
        // Moves i past one character. Ill-formed bytes become U+FFFD, so they count in Length and
        // come out of Cut replaced.
        U8_NEXT_OR_FFFD(s, i, n, c);
        all.push_back(char32_t(c));
    }
    return all;
}
std::string From(char32_t c) { return Text(UnicodeString(UChar32(c))); }
std::string From(const std::vector<char32_t>& characters)
{
    UnicodeString u;
    for (char32_t c : characters) u.append(UChar32(c));
    return Text(u);
}
size_t Length(std::string_view text) { return Characters(text).size(); }
std::string Cut(std::string_view text, size_t from, size_t count)
{
    auto all = Characters(text);
    // Clamped before `count`, so that the subtraction below can't wrap. With "abcde", from 3 and
    // count 10 give "de"; from 9 gives an empty text.
    from = std::min(from, all.size());
    count = std::min(count, all.size() - from);
    return From(std::vector<char32_t>(all.begin() + long(from), all.begin() + long(from + count)));
}
std::u16string ToUtf16(std::string_view text) { auto u = Icu(text); return {u.getBuffer(), size_t(u.length())}; }
// The root locale keeps the result independent of the user's language, such as the Turkish rules
// for i. The length may change: "ß" becomes "SS".
std::string Upper(std::string_view text) { return Text(Icu(text).toUpper(icu::Locale::getRoot())); }
std::string Lower(std::string_view text) { return Text(Icu(text).toLower(icu::Locale::getRoot())); }
static std::string Normal(const icu::Normalizer2* form, std::string_view text)
{
    UErrorCode e = U_ZERO_ERROR;
    return Text(form->normalize(Icu(text), e));
}
// Composes: e followed by U+0301 becomes the single character U+00E9. FormD goes the other way.
std::string FormC(std::string_view text) { UErrorCode e = U_ZERO_ERROR; return Normal(icu::Normalizer2::getNFCInstance(e), text); }
std::string FormD(std::string_view text) { UErrorCode e = U_ZERO_ERROR; return Normal(icu::Normalizer2::getNFDInstance(e), text); }
std::string Category(char32_t c)
{
    // Two letters for each value of ICU's category enum, in its order, so the order must not
    // change: 'A' has type 1, and offset 2 reads "Lu".
    static const char names[] = "CnLuLlLtLmLoMnMeMcNdNlNoZsZlZpCcCfCoCsPdPsPePcPoSmScSkSoPiPf";
    return std::string(names + u_charType(UChar32(c)) * 2, 2);
}
std::vector<Run> Runs(std::string_view line)
{
    auto beginsRightToLeft = [](char c) { return uint8_t(c) >= 0xd6 && uint8_t(c) < 0xe0; };       // the first byte of a letter in such a script
    // Without such a byte the whole line is one left-to-right run and ICU isn't needed; an empty
    // line gives one empty run.
    if (std::ranges::none_of(line, beginsRightToLeft)) return {{line, false}};
    UnicodeString u;
    std::vector<size_t> places;                            // of its units in the line
    auto* s = reinterpret_cast<const uint8_t*>(line.data());
    for (int32_t i = 0, n = int32_t(line.size()); i < n;) {
        auto place = size_t(i);
        UChar32 c;
        U8_NEXT_OR_FFFD(s, i, n, c);
        u.append(c);
        // Gives each new UTF-16 unit the byte place of its character; one beyond U+FFFF adds two
        // units with the same place.
        places.resize(size_t(u.length()), place);
    }
    // The end of the last run needs an entry too. For "a" and a Hebrew letter of two bytes, the
    // places are 0, 1, 3.
    places.push_back(line.size());
    UErrorCode e = U_ZERO_ERROR;
    std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
    // The first strongly directed character sets the base direction, left to right if there is
    // none. ICU keeps a pointer to the buffer, so `u` must outlive `order`.
    ubidi_setPara(order.get(), u.getBuffer(), u.length(), UBIDI_DEFAULT_LTR, nullptr, &e);
    std::vector<Run> all;
    for (int32_t i = 0, n = ubidi_countRuns(order.get(), &e), first = 0, count = 0; i < n; ++i) {
        // Runs come in display order from the left: a Hebrew letter followed by a Latin one yields
        // the Latin run first.
        bool isRightToLeft = ubidi_getVisualRun(order.get(), i, &first, &count) == UBIDI_RTL;
        auto from = places[size_t(first)], to = places[size_t(first + count)];
        all.push_back({line.substr(from, to - from), isRightToLeft});
    }
    return all;
}
bool IsRightToLeft(std::string_view line) { auto u = Icu(line); return ubidi_getBaseDirection(u.getBuffer(), u.length()) == UBIDI_RTL; }
}

// The matcher refers to `text` without copying it, so callers keep the string in a variable while
// they use the matcher.
static std::unique_ptr<icu::RegexMatcher> Matcher(const std::string& expression, bool anyCase, const UnicodeString& text)
{
    UErrorCode e = U_ZERO_ERROR;
    auto m = std::make_unique<icu::RegexMatcher>(Icu(expression), text, anyCase ? UREGEX_CASE_INSENSITIVE : 0, e);
    if (U_FAILURE(e)) throw std::invalid_argument("not a regular expression: " + expression);
    return m;
}
// Builds a matcher and drops it, so that a bad expression throws here and not at first use.
Pattern::Pattern(std::string e, bool any) : expression(std::move(e)), anyCase(any) { Matcher(expression, anyCase, {}); }
bool Pattern::Matches(std::string_view whole) const { auto u = Icu(whole); UErrorCode e = U_ZERO_ERROR; return Matcher(expression, anyCase, u)->matches(e); }
bool Pattern::IsIn(std::string_view text) const { auto u = Icu(text); return Matcher(expression, anyCase, u)->find(); }
std::vector<std::string> Pattern::Groups(std::string_view text) const
{
    auto u = Icu(text);
    auto m = Matcher(expression, anyCase, u);
    std::vector<std::string> all;
    UErrorCode e = U_ZERO_ERROR;
    // Only the first match counts. Entry 0 is the whole match: "(a)(b)" on "xab" gives "ab", "a",
    // "b". No match gives an empty list.
    if (m->find()) for (int i = 0; i <= m->groupCount(); ++i) all.push_back(Text(m->group(i, e)));
    return all;
}
std::string Pattern::Replace(std::string_view text, std::string_view by) const
{
    auto u = Icu(text);
    UErrorCode e = U_ZERO_ERROR;
    // Replaces each match; in `by`, $1 stands for the first group and a backslash makes the next
    // character literal.
    return Text(Matcher(expression, anyCase, u)->replaceAll(Icu(by), e));
}
