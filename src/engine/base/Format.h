#pragma once
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Numbers always use the point, whatever the culture
std::string ToText(float v);                               // at most 7 significant digits, no trailing zeros
std::string ToText(double v);
// "0.00", "00", "000", "X2", "x2"
std::string ToText(double v, std::string_view pattern);
bool ReadNumber(std::string_view text, float& v);          // the whole text, with a point
bool ReadNumber(std::string_view text, int& v);

struct Argument : std::variant<std::string, long, double, bool> {
    using variant::variant;
    Argument(const char* text) : variant(std::string(text)) {}
    Argument(std::string_view text) : variant(std::string(text)) {}
    Argument(int v) : variant(long(v)) {}
    Argument(size_t v) : variant(long(v)) {}
    Argument(float v);
};
// Format("{0} of {1:00}", ...): surplus arguments are fine, doubled braces stand for one
std::string FormatWith(std::string_view text, const std::vector<Argument>& arguments);
template<class... A> std::string Format(std::string_view text, A&&... arguments) { return FormatWith(text, {Argument(std::forward<A>(arguments))...}); }
