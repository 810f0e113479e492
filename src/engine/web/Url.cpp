/*
 * Splits an address into its parts, joins them again and handles percent encoding. Parse leaves
 * path, query and fragment as they were written, and ToText joins them without encoding. Query and
 * AddQuery decode and encode single names and values, so the query field itself stays encoded.
 */
#include "engine/web/Url.h"
#include <charconv>

static std::string Lower(std::string_view s)
{
    std::string l(s);
    for (auto& c : l) c = char(std::tolower(uint8_t(c)));
    return l;
}
std::optional<Url> Url::Parse(std::string_view text)
{
    auto colon = text.find("://");
    if (colon == 0 || colon == text.npos) return {};
    Url u;
    u.scheme = Lower(text.substr(0, colon));
    for (size_t i = 0; i < u.scheme.size(); ++i) if (!std::isalpha(uint8_t(u.scheme[i])) && (i == 0 || (!std::isdigit(uint8_t(u.scheme[i])) && u.scheme[i] != '+' && u.scheme[i] != '-' && u.scheme[i] != '.'))) return {};
    text.remove_prefix(colon + 3);
    // The order counts, as a fragment may hold "?" and a query "/". "Host:8080/a?b=c/d#e?f" gives
    // fragment "e?f", query "b=c/d" and path "/a"; "Host:8080" is left for host and port.
    if (auto hash = text.find('#'); hash != text.npos) { u.fragment = text.substr(hash + 1); text = text.substr(0, hash); }
    if (auto mark = text.find('?'); mark != text.npos) { u.query = text.substr(mark + 1); text = text.substr(0, mark); }
    auto slash = text.find('/');
    if (slash != text.npos) { u.path = text.substr(slash); text = text.substr(0, slash); }
    if (text.find('@') != text.npos) return {};            // names and passwords don't belong there
    // A "]" after the last colon means the colon belongs to an IPv6 address such as "[::1]", not
    // to a port.
    if (auto port = text.rfind(':'); port != text.npos && text.find(']', port) == text.npos) {
        auto digits = text.substr(port + 1);
        // Missing or overflowing digits leave port at 0, which the range check refuses; "80x"
        // stops short of the end.
        if (std::from_chars(digits.data(), digits.data() + digits.size(), u.port).ptr != digits.data() + digits.size() || u.port <= 0 || u.port > 65535) return {};
        text = text.substr(0, port);
    }
    // May be empty: Parse lets that through, and Refused in Web.cpp checks for it.
    u.host = Lower(text);
    return u;
}
std::string Url::ToText() const
{
    return scheme + "://" + host + (port ? ":" + std::to_string(port) : "") + path + (query.empty() ? "" : "?" + query) + (fragment.empty() ? "" : "#" + fragment);
}
std::optional<std::string> Url::Query(std::string_view name) const
{
    for (std::string_view rest = query; !rest.empty();) {
        auto pair = rest.substr(0, rest.find('&'));
        auto equals = pair.find('=');
        if (Decode(pair.substr(0, equals)) == name) return equals == pair.npos ? "" : Decode(pair.substr(equals + 1));
        rest.remove_prefix(std::min(rest.size(), pair.size() + 1));
    }
    return {};
}
void Url::AddQuery(std::string_view name, std::string_view value) { query += (query.empty() ? "" : "&") + Encode(name) + "=" + Encode(value); }
// Digits and dots only, so that a name such as "127.example" doesn't count.
bool Url::IsLoopback() const { return host == "localhost" || host == "[::1]" || (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos); }
std::string Url::Encode(std::string_view part)
{
    std::string s;
    for (unsigned char c : part) {
        if (c < 128 && (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~')) s += char(c);
        else { s += '%'; s += "0123456789ABCDEF"[c >> 4]; s += "0123456789ABCDEF"[c & 15]; }
    }
    return s;
}
std::string Url::Decode(std::string_view part)
{
    std::string s;
    for (size_t i = 0; i < part.size(); ++i) {
        unsigned v = 0;
        // A "%" without two hex digits behind it stays: "100%" remains "100%", while "a%2Bb+c"
        // becomes "a+b c".
        if (part[i] == '%' && i + 2 < part.size() && std::from_chars(part.data() + i + 1, part.data() + i + 3, v, 16).ptr == part.data() + i + 3) { s += char(v); i += 2; }
        else s += part[i] == '+' ? ' ' : part[i];
    }
    return s;
}
