/*
 * Reads and prints versions of two to four numbers, keeping -1 for each part that wasn't given.
 */
#include "engine/base/Version.h"
#include <charconv>

std::optional<Version> Version::Parse(std::string_view text)
{
    Version v;
    v.parts = {-1, -1, -1, -1};
    for (size_t i = 0; i < 4; ++i) {
        auto r = std::from_chars(text.data(), text.data() + text.size(), v.parts[i]);
        if (r.ec != std::errc() || v.parts[i] < 0) return {};
        text.remove_prefix(size_t(r.ptr - text.data()));
        // A single number is refused: "5" ends at i = 0, while "1.2" gives {1, 2, -1, -1}.
        if (text.empty()) return i > 0 ? std::optional(v) : std::nullopt;
        if (text[0] != '.') return {};
        text.remove_prefix(1);
    }
    return {};
}
std::string Version::ToText() const
{
    std::string s;
    for (int p : parts) if (p >= 0) s += (s.empty() ? "" : ".") + std::to_string(p);
    return s;
}
