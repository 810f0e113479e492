#include "engine/base/Unicode.h"
#include <stdexcept>
#include <memory>
#include <unicode/locid.h>
#include <unicode/normalizer2.h>
#include <unicode/regex.h>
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
    from = std::min(from, all.size());
    count = std::min(count, all.size() - from);
    return From(std::vector<char32_t>(all.begin() + long(from), all.begin() + long(from + count)));
}
std::u16string ToUtf16(std::string_view text) { auto u = Icu(text); return {u.getBuffer(), size_t(u.length())}; }
std::string FromUtf16(std::u16string_view text) { return Text(UnicodeString(text.data(), int32_t(text.size()))); }
std::string Upper(std::string_view text) { return Text(Icu(text).toUpper(icu::Locale::getRoot())); }
std::string Lower(std::string_view text) { return Text(Icu(text).toLower(icu::Locale::getRoot())); }
bool SameLetters(std::string_view a, std::string_view b) { return Icu(a).caseCompare(Icu(b), 0) == 0; }
static std::string Normal(const icu::Normalizer2* form, std::string_view text)
{
    UErrorCode e = U_ZERO_ERROR;
    return Text(form->normalize(Icu(text), e));
}
std::string FormC(std::string_view text) { UErrorCode e = U_ZERO_ERROR; return Normal(icu::Normalizer2::getNFCInstance(e), text); }
std::string FormD(std::string_view text) { UErrorCode e = U_ZERO_ERROR; return Normal(icu::Normalizer2::getNFDInstance(e), text); }
std::string Category(char32_t c)
{
    static const char names[] = "CnLuLlLtLmLoMnMeMcNdNlNoZsZlZpCcCfCoCsPdPsPePcPoSmScSkSoPiPf";
    return std::string(names + u_charType(UChar32(c)) * 2, 2);
}
}

static std::unique_ptr<icu::RegexMatcher> Matcher(const std::string& expression, bool anyCase, const UnicodeString& text)
{
    UErrorCode e = U_ZERO_ERROR;
    auto m = std::make_unique<icu::RegexMatcher>(Icu(expression), text, anyCase ? UREGEX_CASE_INSENSITIVE : 0, e);
    if (U_FAILURE(e)) throw std::invalid_argument("not a regular expression: " + expression);
    return m;
}
Pattern::Pattern(std::string e, bool any) : expression(std::move(e)), anyCase(any) { Matcher(expression, anyCase, {}); }
bool Pattern::Matches(std::string_view whole) const { auto u = Icu(whole); UErrorCode e = U_ZERO_ERROR; return Matcher(expression, anyCase, u)->matches(e); }
bool Pattern::IsIn(std::string_view text) const { auto u = Icu(text); return Matcher(expression, anyCase, u)->find(); }
std::vector<std::string> Pattern::Groups(std::string_view text) const
{
    auto u = Icu(text);
    auto m = Matcher(expression, anyCase, u);
    std::vector<std::string> all;
    UErrorCode e = U_ZERO_ERROR;
    if (m->find()) for (int i = 0; i <= m->groupCount(); ++i) all.push_back(Text(m->group(i, e)));
    return all;
}
std::string Pattern::Replace(std::string_view text, std::string_view by) const
{
    auto u = Icu(text);
    UErrorCode e = U_ZERO_ERROR;
    return Text(Matcher(expression, anyCase, u)->replaceAll(Icu(by), e));
}
