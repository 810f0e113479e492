#pragma once
#include <array>
#include <compare>
#include <optional>
#include <string>
#include <string_view>

// Two to four numbers; a missing one ranks below any present one
struct Version {
    std::array<int, 4> parts{0, 0, -1, -1};
    static std::optional<Version> Parse(std::string_view text);
    std::string ToText() const;
    auto operator<=>(const Version&) const = default;
};
