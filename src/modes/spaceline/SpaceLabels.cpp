/*
 * Draws the numbers beside the line and decides how far out each can still be read. Init needs a
 * label that already holds its plain digits; it groups and colours them and derives a size limit
 * from how round the number is. Frame then fits size and opacity to coeff, which the labels share
 * and SpaceManager sets.
 */
#include "modes/spaceline/SpaceLabels.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(SubTextScript::coeff)
constexpr float Smallest = 0.014f;                         // of the camera's size
constexpr Colour Zero{0.62f, 0.6f, 0.675f};                // white ones would vanish: a 10 would read as a 1

std::string SubTextScript::Format(const std::string& digits)
{
    std::string grouped;
    for (size_t i = 0; i < digits.size(); ++i) {
        grouped += digits[i];
        // Counts the digits still to come, so 12345 becomes 12 345.
        if (size_t rest = digits.size() - i - 1; rest > 0 && rest % 3 == 0) grouped += ' ';
    }
    return grouped;
}
std::string SubTextScript::ColorToHex(Colour c)
{
    std::string hex;
    for (float part : {c.r, c.g, c.b, c.a}) hex += ::Format("{0:x2}", int(std::lround(Clamp01(part) * 255)));
    return hex;
}
void SubTextScript::ColorText(float alpha)
{
    if (!tm) return;
    std::string text;
    for (char c : oristring) {
        auto colour = c > '0' && c <= '9' ? SWF_Ball::getColor(c - '0') : Zero;
        text += "<color=#" + ColorToHex(colour.WithAlpha(alpha)) + ">" + c + "</color>";
    }
    tm->text = text;
}
void SubTextScript::Init(float n)
{
    v = n;
    tm = object().Below<TextLabel>();
    if (tm) {
        textAt = tm->object().LocalPosition();
        oristring = tm->text = Format(tm->text);
    }
    ColorText(1);
    // Finds the largest power of ten that divides the number: 100 for 2500, which gives a limit of
    // 0.4. Zero keeps 1e12 and so stays readable longest.
    double grain = 1e12;
    while (grain > 1 && std::fmod(double(v), grain) != 0) grain /= 10;
    m_clampSize = grain == 1 ? 0.014f : grain == 10 ? 0.04f : float(0.004 * grain);
    if (m_Graduation) for (auto* tick : m_Graduation->AllBelow<SpriteRenderer>()) ticks.emplace_back(tick);
    Frame();
}
void SubTextScript::Frame()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    // At a zoom of 106, coeff is 1 and smallest about 1.5: a 10 gets 0.04 * 7 = 0.28 and an
    // opacity of 0.19, while a 100 reaches the full 1.5. The inner max keeps the bounds of clamp
    // in order while m_clampSize is still 0.
    float smallest = camera->size * Smallest, size = std::clamp(std::clamp(coeff, Smallest, std::max(Smallest, m_clampSize)) * 7, 0.0f, smallest), seen = size / smallest;
    if (size == s && seen == r) return;
    s = size;
    r = seen;
    if (tm) {                                              // its letters stay as they are: writing them anew in each frame would cost more than all the rest
        tm->characterSize = s;
        tm->colour.a = r;
        // A label on this very object stays put, as its position is the number's height on the
        // line.
        if (&tm->object() != &object()) tm->object().SetLocalPosition({textAt.x * 10 * s, textAt.y * 10 * s, textAt.z});
    }
    if (m_Graduation) m_Graduation->SetLocalScale({10 * s, 10 * s, 1});
    for (auto& tick : ticks) if (tick) tick->colour.a = r;
}
void GraduationPositionner::Frame()
{
    if (!m_Cam) return;
    auto at = m_Cam->ViewToWorld(m_ViewportPosition), now = object().Position();
    if (at.x != now.x || at.z != now.z) object().SetPosition({at.x, now.y, at.z});
}
DESCRIBE(SubTextScript, Component) { FIELDS(m_Graduation) }
DESCRIBE(GraduationPositionner, Component) { FIELDS(m_ViewportPosition, m_Cam) }
}
