#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Ticks of 100 ns
struct TimeSpan {
    int64_t ticks = 0;
    static TimeSpan Seconds(double s) { return {int64_t(s * 1e7)}; }
    static std::optional<TimeSpan> Parse(std::string_view text);
    double TotalSeconds() const { return double(ticks) / 1e7; }
    std::string ToText() const;                            // "[d.]hh:mm:ss[.fffffff]"
    auto operator<=>(const TimeSpan&) const = default;
};

// From year 1 ("never") to 9999. What is read without a zone is UTC.
class DateTime {
public:
    int64_t ticks = 0;                                     // since year 1
    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime UtcNow();
    static DateTime Now();                                 // local
    static DateTime FromUnixMilliseconds(int64_t ms);
    static std::optional<DateTime> Parse(std::string_view text);       // all forms below but the display's, and the web's

    struct Parts { int year, month, day, hour, minute, second, fraction, weekday; };
    Parts Split() const;
    int64_t UnixMilliseconds() const;
    std::string ToText() const;                            // "MM/dd/yyyy HH:mm:ss"
    std::string DateText() const;                          // "MM/dd/yyyy"
    std::string IsoText() const;                           // up to 3 decimals, "Z"
    std::string FullIsoText() const;                       // exactly 7 decimals, "Z"
    std::string WebText() const;                           // "Wed, 21 Oct 2015 07:28:00 GMT"
    std::string DisplayText() const;                       // as the device's readers write it, in local time
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
    friend DateTime operator+(DateTime a, TimeSpan b);
    auto operator<=>(const DateTime&) const = default;
};
