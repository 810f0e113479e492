#pragma once
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8, cut by character and never by byte. Ill-formed bytes read as the replacement character.
namespace Unicode {
    std::vector<char32_t> Characters(std::string_view text);
    std::string From(char32_t character);
    std::string From(const std::vector<char32_t>& characters);
    size_t Length(std::string_view text);                  // in characters
    std::string Cut(std::string_view text, size_t from, size_t count = std::string::npos);
    std::u16string ToUtf16(std::string_view text);         // some rules count or sum its units

    std::string Upper(std::string_view text);              // without culture
    std::string Lower(std::string_view text);
    std::string FormC(std::string_view text);              // composed
    std::string FormD(std::string_view text);              // letters and marks apart
    std::string Category(char32_t character);              // "Lu", "Mn", "Nd" ...

    // Arabic and Hebrew are written from right to left, numbers and other words in them aren't
    struct Run { std::string_view text; bool isRightToLeft; };
    std::vector<Run> Runs(std::string_view line);          // as they stand there from left to right
    bool IsRightToLeft(std::string_view line);             // by its first letter
}

// A regular expression
class Pattern {
public:
    explicit Pattern(std::string expression, bool anyCase = false);    // throws std::invalid_argument
    bool Matches(std::string_view whole) const;
    bool IsIn(std::string_view text) const;
    std::vector<std::string> Groups(std::string_view text) const;      // of the first match, the whole one first; none without a match
    std::string Replace(std::string_view text, std::string_view by) const;
private:
    std::string expression;
    bool anyCase;
};
