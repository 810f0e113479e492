/*
 * Converts between calendar dates, Unix time, texts and one number, the ticks of 100 ns since year
 * 1. Checked is the gate for dates given in parts, and Split is the way back that the fixed text
 * formats build on. Arithmetic and conversions from Unix time clamp to the range from 0 to Last,
 * while parsing answers bad input with an empty optional. A value doesn't know its zone: the
 * formats that write "Z" or "GMT" and the Unix conversions take it as UTC.
 */
#include "engine/base/DateTime.h"
#include "engine/base/Culture.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <memory>
#include <unicode/datefmt.h>
#include <unicode/unistr.h>

// Last is the final tick of the year 9999, one before the day count would reach the year 10000.
constexpr int64_t Second = 10'000'000, Day = 86400 * Second, UnixEpoch = 719162 * Day, Last = 3652059 * Day - 1;
static const char* const months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
static const char* const weekdays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};

template<class... A> static std::string Print(const char* format, A... a)
{
    char text[96];
    std::snprintf(text, sizeof text, format, a...);
    return text;
}

// The span is clamped first so that the sum can't overflow; the second clamp keeps the date in
// range. One second before year 1 stays at tick 0.
DateTime operator+(DateTime a, TimeSpan b) { return {std::clamp<int64_t>(a.ticks + std::clamp(b.ticks, -Last, Last), 0, Last)}; }
static std::optional<DateTime> Checked(int year, int month, int day, int hour, int minute, int second)
{
    using namespace std::chrono;
    year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    // ok() turns away dates such as February 30. The day has its own test because chrono stores it
    // in a byte, where 257 could turn into 1. The hour 24 and the leap second 60 are refused.
    if (year < 1 || year > 9999 || day > 31 || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return {};
    return DateTime{UnixEpoch + sys_days(date).time_since_epoch().count() * Day + (hour * 3600 + minute * 60 + second) * Second};
}
// Parts that make no date give tick 0, the "never" value, without any other sign to the caller.
DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second) { return Checked(year, month, day, hour, minute, second).value_or(DateTime{}); }
DateTime DateTime::UtcNow()
{
    auto now = std::chrono::system_clock::now().time_since_epoch();
    return {UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100};
}
static int64_t LocalOffset(DateTime utc)                   // in ticks
{
    std::time_t t = (utc.ticks - UnixEpoch) / Second;
    std::tm local{};
    localtime_r(&t, &local);
    // Seconds east of UTC at that very moment, summer time included.
    return local.tm_gmtoff * Second;
}
// The offset is added to the ticks themselves, so the result must not go into UnixMilliseconds or
// DisplayText, which expect UTC.
DateTime DateTime::Now() { auto utc = UtcNow(); return {utc.ticks + LocalOffset(utc)}; }
// The inner clamp comes before the multiplication, which could overflow on a huge input.
DateTime DateTime::FromUnixMilliseconds(int64_t ms) { return {std::clamp<int64_t>(UnixEpoch + std::clamp<int64_t>(ms, -Last / 10000, Last / 10000) * 10000, 0, Last)}; }
// Rounds down, where plain division rounds towards zero: one tick before 1970 gives 0 - 1 = -1.
int64_t DateTime::UnixMilliseconds() const { return (ticks - UnixEpoch) / 10000 - ((ticks - UnixEpoch) % 10000 < 0); }
DateTime::Parts DateTime::Split() const
{
    using namespace std::chrono;
    // Chrono counts days from 1970, so the days from year 1 until then are taken off.
    sys_days date{days(ticks / Day - UnixEpoch / Day)};
    year_month_day d(date);
    int64_t rest = ticks % Day;
    int s = int(rest / Second);
    // With s = 26880 this gives 26880 / 3600 = 7 hours, 448 % 60 = 28 minutes and 0 seconds. The
    // fraction stays in ticks, and weekday counts from Sunday as 0, as the table of names does.
    return {int(d.year()), int(unsigned(d.month())), int(unsigned(d.day())), s / 3600, s / 60 % 60, s % 60, int(rest % Second), int(weekday(date).c_encoding())};
}
std::string DateTime::ToText() const { auto p = Split(); return Print("%02d/%02d/%04d %02d:%02d:%02d", p.month, p.day, p.year, p.hour, p.minute, p.second); }
std::string DateTime::DateText() const { auto p = Split(); return Print("%02d/%02d/%04d", p.month, p.day, p.year); }
std::string DateTime::IsoText() const
{
    auto p = Split();
    auto s = Print("%04d-%02d-%02dT%02d:%02d:%02d", p.year, p.month, p.day, p.hour, p.minute, p.second);
    // Finer digits are cut off, not rounded. 250 ms prints ".250" and is trimmed to ".25"; as ms
    // isn't 0, the trimming stops at a digit before it reaches the point.
    if (int ms = p.fraction / 10000) { s += Print(".%03d", ms); while (s.back() == '0') s.pop_back(); }
    return s + "Z";
}
std::string DateTime::FullIsoText() const { auto p = Split(); return Print("%04d-%02d-%02dT%02d:%02d:%02d.%07dZ", p.year, p.month, p.day, p.hour, p.minute, p.second, p.fraction); }
std::string DateTime::WebText() const { auto p = Split(); return Print("%s, %02d %s %04d %02d:%02d:%02d GMT", weekdays[p.weekday], p.day, months[p.month - 1], p.year, p.hour, p.minute, p.second); }
std::string DateTime::DisplayText() const
{
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateTimeInstance(icu::DateFormat::kShort, icu::DateFormat::kShort, icu::Locale::createCanonical(Culture::OfDevice().Name().c_str())));
    icu::UnicodeString u;
    std::string s;
    // ICU takes milliseconds since 1970 in UTC and moves them to the local zone itself.
    if (format) format->format(double(UnixMilliseconds()), u).toUTF8String(s);
    return s;
}

// ".1234567", as ticks
static int64_t Fraction(std::string_view& rest)
{
    if (!rest.starts_with('.')) return 0;
    rest.remove_prefix(1);
    int64_t ticks = 0, worth = Second / 10;
    // ".25" gives 2 * 1000000 + 5 * 100000 = 2500000. After seven digits worth is 0, so further
    // digits are consumed but add nothing.
    while (!rest.empty() && std::isdigit(uint8_t(rest[0]))) { ticks += (rest[0] - '0') * worth; worth /= 10; rest.remove_prefix(1); }
    return ticks;
}
std::optional<DateTime> DateTime::Parse(std::string_view text)
{
    std::string s(text);
    int a, b, c, h = 0, m = 0, sec = 0, used = 0;
    char month[4] = "";
    std::optional<DateTime> t;
    // The web form; its weekday is skipped unchecked. sscanf returns 6 even if " GMT" doesn't
    // follow, but used then stays 0 and the size test fails.
    if (std::sscanf(s.c_str(), "%*3[A-Za-z], %d %3s %d %d:%d:%d GMT%n", &a, month, &b, &h, &m, &sec, &used) == 6 && used == int(s.size())) {
        for (int i = 0; i < 12; ++i) if (std::string_view(months[i]) == month) return Checked(b, i + 1, a, h, m, sec);
        return {};
    }
    // Month first, then day. The time after it is optional and may have neither fraction nor zone.
    if (std::sscanf(s.c_str(), "%2d/%2d/%4d%n", &a, &b, &c, &used) == 3) {
        auto rest = s.substr(size_t(used));
        if (rest.empty()) return Checked(c, a, b, 0, 0, 0);
        if (std::sscanf(rest.c_str(), " %2d:%2d:%2d%n", &h, &m, &sec, &used) != 3 || used != int(rest.size())) return {};
        return Checked(c, a, b, h, m, sec);
    }
    // Ten characters means full width: "2024-1-5" ends at 8 and is refused.
    if (std::sscanf(s.c_str(), "%4d-%2d-%2d%n", &a, &b, &c, &used) != 3 || used != 10) return {};
    std::string_view rest = std::string_view(s).substr(10);
    if (rest.empty()) return Checked(a, b, c, 0, 0, 0);
    // rest points into s and runs to its end, so sscanf finds the terminating zero. Here used
    // counts from behind the separator, hence the + 1 below.
    if ((rest[0] != 'T' && rest[0] != ' ') || std::sscanf(rest.data() + 1, "%2d:%2d:%2d%n", &h, &m, &sec, &used) != 3) return {};
    rest.remove_prefix(size_t(used) + 1);
    t = Checked(a, b, c, h, m, sec);
    if (!t) return {};
    t->ticks += Fraction(rest);
    if (rest.empty() || rest == "Z" || rest == "z") return t;
    char sign;
    if (std::sscanf(rest.data(), "%c%2d:%2d%n", &sign, &h, &m, &used) != 3 || used != int(rest.size()) || (sign != '+' && sign != '-')) return {};
    // Local time minus its offset is UTC: "12:00:00+02:00" becomes 10:00:00.
    t->ticks = std::clamp<int64_t>(t->ticks - (sign == '+' ? 1 : -1) * (h * 3600 + m * 60) * Second, 0, Last);
    return t;
}
std::string TimeSpan::ToText() const
{
    // Works on the absolute value, so the sign appears once in front: minus 36 hours gives
    // "-1.12:00:00".
    int64_t t = std::abs(ticks), days = t / Day, rest = t % Second;
    int s = int(t % Day / Second);
    auto text = std::string(ticks < 0 ? "-" : "") + (days ? std::to_string(days) + "." : "") + Print("%02d:%02d:%02d", s / 3600, s / 60 % 60, s % 60);
    return rest ? text + Print(".%07d", int(rest)) : text;
}
std::optional<TimeSpan> TimeSpan::Parse(std::string_view text)
{
    bool minus = text.starts_with('-');
    if (minus) text.remove_prefix(1);
    std::string s(text);
    int d = 0, h, m, sec, used = 0;
    if (std::sscanf(s.c_str(), "%d.%2d:%2d:%2d%n", &d, &h, &m, &sec, &used) != 4) {
        // For "12:30:00" the first attempt has already put 12 into d.
        d = 0;
        if (std::sscanf(s.c_str(), "%2d:%2d:%2d%n", &h, &m, &sec, &used) != 3) return {};
    }
    std::string_view rest = std::string_view(s).substr(size_t(used));
    auto fraction = Fraction(rest);
    // The limit on d keeps the multiplication below from overflowing. Hours stop at 23, so a full
    // day must be written "1.00:00:00".
    if (!rest.empty() || d < 0 || d > Last / Day || h < 0 || m < 0 || sec < 0 || h > 23 || m > 59 || sec > 59) return {};
    int64_t t = d * Day + (h * 3600 + m * 60 + sec) * Second + fraction;
    return TimeSpan{minus ? -t : t};
}
