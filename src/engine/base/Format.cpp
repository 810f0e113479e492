/*
 * Turns numbers into text and back, and fills numbered places such as {0} or {1:00} in a text.
 * Without a pattern a number goes through Significant, which limits its digits; with one, ToText
 * rounds it to fixed places or writes it in hexadecimal. FormatWith reads the index of a place and
 * lets Shown pick the form by the kind of value held. A place that cannot be filled is copied as
 * it stands, without an error.
 */
#include "engine/base/Format.h"
#include <charconv>
#include <cmath>
#include <cstdio>

static std::string Significant(double v, int digits)
{
    if (std::isnan(v)) return "NaN";
    if (std::isinf(v)) return v < 0 ? "-Infinity" : "Infinity";
    char text[64];
    // Testing for 0 also drops the sign of a negative zero.
    std::snprintf(text, sizeof text, "%.*g", digits, v == 0 ? 0.0 : v);
    std::string s = text;
    if (auto e = s.find('e'); e != s.npos) {               // written out as long as that is readable
        // The value is read back from the rounded text, so that its size fits the digits shown.
        // With 7 digits 0.0000123 first gives "1.23e-05"; its logarithm rounds down to -5, so 11
        // places are printed and the zeros at the end cut, leaving "0.0000123".
        double size = std::fabs(v = std::strtod(text, nullptr));
        if (size >= 1e-5 && size < 1e15) {
            std::snprintf(text, sizeof text, "%.*f", size < 1 ? digits - 1 - int(std::floor(std::log10(size))) : 0, v);
            s = text;
            if (s.find('.') != s.npos) while (s.back() == '0') s.pop_back();
        }
    }
    return s;
}
std::string ToText(float v) { return Significant(double(v), 7); }
std::string ToText(double v) { return Significant(v, 15); }
std::string ToText(double v, std::string_view pattern)
{
    char text[64];
    if (!pattern.empty() && (pattern[0] == 'X' || pattern[0] == 'x')) {
        // "X2" turns 10 into "0A"; a bare "X" asks for at least one digit. The fraction is cut off
        // by the cast.
        int digits = pattern.size() > 1 ? std::atoi(std::string(pattern.substr(1)).c_str()) : 1;
        std::snprintf(text, sizeof text, pattern[0] == 'X' ? "%0*llX" : "%0*llx", digits, static_cast<long long>(v));
        return text;
    }
    auto point = pattern.find('.');
    auto whole = pattern.substr(0, point), part = point == pattern.npos ? std::string_view() : pattern.substr(point + 1);
    int least = 0;
    for (char c : whole) least += c == '0';
    // Rounding to 15 digits first removes binary noise: 1.005 times 100 is 100.49999999999999,
    // which becomes 100.5 and then rounds up to 1.01. Halves go away from zero, as the sign is put
    // back afterwards.
    double scale = std::pow(10, double(part.size())), shifted = std::strtod(Significant(std::fabs(v) * scale, 15).c_str(), nullptr);     // 2.675 is a little less
    double rounded = std::copysign(std::floor(shifted + 0.5) / scale, v);
    // The width counts the zeros before the point, the point, the places and a minus: "00.0" turns
    // 3.14 into "03.1" and -3.14 into "-03.1". A result of -0 is shown without its sign.
    std::snprintf(text, sizeof text, "%0*.*f", least + (part.empty() ? 0 : int(part.size()) + 1) + (rounded < 0), int(part.size()), rounded == 0 ? 0.0 : rounded);
    std::string s = text;
    // Each '#' at the end of the pattern lets one final zero go: "0.##" turns 3 into "3.00", then
    // "3.", and the next step takes the point.
    for (size_t i = part.size(); i > 0 && part[i - 1] == '#' && s.back() == '0'; --i) s.pop_back();
    if (s.ends_with('.')) s.pop_back();
    return s;
}
template<class N> static bool Read(std::string_view text, N& v)
{
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    // from_chars accepts a minus but no plus, so a plus is taken off here.
    if (text.starts_with('+')) text.remove_prefix(1);
    N read;
    auto r = std::from_chars(text.data(), text.data() + text.size(), read);
    // The number must use up the whole text, so "12a" fails; v is then left untouched.
    if (r.ec != std::errc() || r.ptr != text.data() + text.size()) return false;
    v = read;
    return true;
}
bool ReadNumber(std::string_view text, float& v) { return Read(text, v); }
bool ReadNumber(std::string_view text, int& v) { return Read(text, v); }

// A float keeps its own seven digits
Argument::Argument(float v) : variant(ToText(v)) { double d = std::strtod(std::get<std::string>(*this).c_str(), nullptr); if (std::isfinite(v)) *this = Argument(d); }
// A pattern matters to numbers only; texts and truth values ignore it.
static std::string Shown(const Argument& a, std::string_view pattern)
{
    if (auto* s = std::get_if<std::string>(&a)) return *s;
    if (auto* b = std::get_if<bool>(&a)) return *b ? "True" : "False";
    if (auto* n = std::get_if<long>(&a)) return pattern.empty() ? std::to_string(*n) : ToText(double(*n), pattern);
    double d = std::get<double>(a);
    return pattern.empty() ? ToText(d) : ToText(d, pattern);
}
std::string FormatWith(std::string_view text, const std::vector<Argument>& arguments)
{
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // Doubled braces must be tested before places: "{{0}}" comes out as "{0}" and no argument
        // is used.
        if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) { out += c; ++i; continue; }
        auto end = c == '{' ? text.find('}', i) : text.npos;
        if (end == text.npos) { out += c; continue; }
        auto place = text.substr(i + 1, end - i - 1);
        auto colon = place.find(':');
        int n = -1;
        if (Read(place.substr(0, colon), n) && n >= 0 && size_t(n) < arguments.size()) out += Shown(arguments[size_t(n)], colon == place.npos ? std::string_view() : place.substr(colon + 1));
        else out += text.substr(i, end + 1 - i);
        i = end;
    }
    return out;
}
