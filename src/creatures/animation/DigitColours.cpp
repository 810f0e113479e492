/*
 * Wraps each digit of a number in a colour tag for rich text.
 */
#include "creatures/animation/DigitColours.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/base/Format.h"

namespace Veltrix::Duvorov {
std::string CustomizedColorText(int n)
{
    auto digits = std::to_string(n);
    std::string text;
    for (size_t i = 0; i < digits.size(); ++i) {
        int digit = digits[i] - '0';
        // A last digit of 0 stays black like the others: 123 ends in ff0300, 120 is black
        // throughout.
        Colour c = i + 1 == digits.size() && digit != 0 ? SWF_Ball::getColor(digit) : Colour{0, 0, 0, 1};
        auto byte = [](float v) { return double(Round(v * 255)); };
        text += Format("<color=#{0:x2}{1:x2}{2:x2}ff>{3}</color>", byte(c.r), byte(c.g), byte(c.b), digits.substr(i, 1));
    }
    return text;
}
}
