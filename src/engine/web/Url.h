#pragma once
#include <optional>
#include <string>
#include <string_view>

// An address in its parts, as they stand in it
struct Url {
    std::string scheme, host, path, query, fragment;       // scheme and host in lower case; the query without "?"
    int port = 0;                                          // 0: the scheme's own
    static std::optional<Url> Parse(std::string_view text);
    std::string ToText() const;
    std::optional<std::string> Query(std::string_view name) const;     // decoded; names count exactly
    void AddQuery(std::string_view name, std::string_view value);      // encoded here
    bool IsLoopback() const;

    static std::string Encode(std::string_view part);      // percent signs for all but letters, digits, "-", "_", "." and "~"
    static std::string Decode(std::string_view part);
};
