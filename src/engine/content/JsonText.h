/*
 * Appends JSON to one growing string and takes care of commas, line breaks and escapes. Callers
 * pair each Open with a Close, call Next before a list element and Key before a member's value;
 * Word, Text and Number add the value alone. A single flag, first, serves all levels, because
 * Close clears it: the bracket just closed was an element of the one around it.
 */
#pragma once
#include "engine/base/Unicode.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <string>
#include <type_traits>

// Writes JSON piece by piece. Our own, since numbers must stand in the shortest form that reads back to the same value.
class JsonText {
public:
    std::string text;
    bool indent = false;
    bool point = false;                                    // whole floats as 5.0

    void Word(const char* word) { text += word; }
    void Text(std::string_view s)
    {
        std::string mended;                                // one ill-formed byte would make the whole unreadable
        // mended lives outside the condition because s points into it from here on.
        if (std::ranges::any_of(s, [](char c) { return c < 0; })) s = mended = Unicode::From(Unicode::Characters(s));
        text += '"';
        // Unsigned, so that the bytes of non-ASCII characters, 0x80 and up, pass as they are and
        // are not taken for control characters.
        for (unsigned char c : s) {
            if (c == '"' || c == '\\') { text += '\\'; text += char(c); }
            else if (c >= 0x20) text += char(c);
            else if (c == '\n') text += "\\n";
            else if (c == '\r') text += "\\r";
            else if (c == '\t') text += "\\t";
            else { char code[8]; std::snprintf(code, sizeof code, "\\u%04x", c); text += code; }
        }
        text += '"';
    }
    template<class N> void Number(N v)
    {
        // JSON has no infinity or NaN.
        if constexpr (std::is_floating_point_v<N>) if (!std::isfinite(v)) return Word("null");
        char digits[64];
        auto* end = digits;
        if constexpr (std::is_floating_point_v<N>) {       // 100000, not 1e+05: others may read whole numbers only without an exponent
            // The range also keeps the fixed form within digits: 1e-300 written out would take
            // over 300 characters. Zero is named because it lies below 1e-5.
            auto form = v == 0 || (std::fabs(v) >= N(1e-5) && std::fabs(v) < N(1e15)) ? std::chars_format::fixed : std::chars_format::scientific;
            end = std::to_chars(digits, digits + sizeof digits, v, form).ptr;
        } else end = std::to_chars(digits, digits + sizeof digits, v).ptr;
        text.append(digits, end);
        if constexpr (std::is_floating_point_v<N>) if (point && std::string_view(digits, size_t(end - digits)).find_first_of(".e") == std::string_view::npos) text += ".0";
    }
    void Open(char bracket) { text += bracket; ++depth; first = true; }
    void Next()
    {
        if (!first) text += ',';
        first = false;
        Line();
    }
    void Key(std::string_view key) { Next(); Text(key); text += indent ? ": " : ":"; }
    void Close(char bracket)
    {
        // Lowered first, so that the bracket lines up with the line that opened it. An empty pair
        // stays together as [] or {}.
        --depth;
        if (!first) Line();
        first = false;
        text += bracket;
    }
    int Depth() const { return depth; }
private:
    void Line() { if (indent) { text += '\n'; text.append(size_t(depth) * 4, ' '); } }
    int depth = 0;
    bool first = true;
};
