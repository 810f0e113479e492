/*
 * Shows a number as a creature with one segment per digit. The row clears its old segments, copies
 * a template for each digit and tells it which parts to wear; the segment then builds its sprites
 * anew, colours them by digit and sets their alpha. Configure leads into the same SetValue, and
 * GetConfig returns value and alpha in a record that Configure accepts.
 */
#include "creatures/displays/OsmoseSprite.h"
#include "foundation/scene/SceneObjectExtension.h"
#include <algorithm>

namespace Veltrix::Duvorov {
// ---- a segment --------------------------------------------------------------------------------------------
void OsmoseSpriteBase::SetValue(int val, Parts part)
{
    // Compute walks through the parts, so they have to be set before it runs.
    SetStyle(std::move(part));
    m_Value = val;
    Compute(val);
}
void OsmoseSpriteBase::Clean() { if (m_RootBody) SceneObjectExtension::ClearAllChild(*m_RootBody); }
// A negative value turns into a huge size_t, so one comparison covers both ends and yields the
// default colour.
Colour OsmoseSpriteBase::GetColor(int value) const { return size_t(value) < m_LColor.size() ? m_LColor[size_t(value)] : Colour(); }
SpriteRenderer* OsmoseSpriteBase::CreateGoSprite(const std::shared_ptr<Picture>& sprite, Vector3 at)
{
    auto* o = new SceneObject(sprite ? sprite->name : "", m_RootBody.get());
    o->SetLocalPosition(at);
    auto* drawn = o->Add<SpriteRenderer>();
    drawn->picture = sprite;
    return drawn;
}
void OsmoseSpriteBase::AddBodyBase() { CreateGoSprite(m_OsmoseBody, {}); }
void OsmoseSpriteBase::AddHeadStyle()
{
    CreateGoSprite(m_OsmoseBouche, {-0.75f, -0.21f, -0.1f});
    m_Eye = CreateGoSprite(m_OsmoseEye, {-0.7f, 0.2f, -0.1f});         // on the cheek, so it comes later
}
void OsmoseSpriteBase::AddTailStyle() { CreateGoSprite(m_OsmoseTail, {1.1f, 0, 0.1f}); }
void OsmoseSpriteBase::SetColor(const SceneObject& o, Colour colour) { for (auto* drawn : o.AllBelow<SpriteRenderer>(true)) drawn->colour = colour; }
void OsmoseSpriteBase::Compute(int value)
{
    // 12 is drawn as 9 and -3 as 0, while m_Value keeps the number that was given.
    int digit = std::clamp(value, 0, 9);
    Clean();
    AddBodyBase();
    if (m_TextValue) m_TextValue->text = std::to_string(digit);
    for (auto part : m_LOsmosePart) {
        if (part == OsmosePart::HEAD) AddHeadStyle();
        if (part == OsmosePart::TAIL) AddTailStyle();
    }
    // The order matters: this paints every sprite, the eye included, and overwrites alpha. So the
    // eye gets its own colour back afterwards, and SetApla comes last.
    SetColor(*m_RootBody, GetColor(digit));
    if (m_Eye) m_Eye->colour = {};
    SetApla(m_Alpha);
}
void OsmoseSpriteBase::SetApla(float alpha)
{
    m_Alpha = alpha;
    for (auto* drawn : m_RootBody->AllBelow<SpriteRenderer>(true)) drawn->colour.a = alpha;
    // The label stays black whatever the colour of the digit.
    if (m_TextValue) m_TextValue->colour = {0, 0, 0, alpha};
}

// ---- the row -------------------------------------------------------------------------------------------------
void OsmoseSprite::Clean()
{
    m_LOsmose.clear();
    if (m_RootOsmose) SceneObjectExtension::ClearAllChild(*m_RootOsmose);
}
void OsmoseSprite::SetValue(int value)
{
    using enum OsmoseSpriteBase::OsmosePart;
    // The sign is dropped: -25 shows as 25, and GetConfig answers 25 too.
    m_Value = std::abs(value);
    Clean();
    auto digits = std::to_string(m_Value);
    for (size_t k = 0; k < digits.size(); ++k) {
        OsmoseSpriteBase::Parts parts{BODY};
        // In 305 the 3 wears the head, the 0 only a body and the 5 the tail; a single digit wears
        // both ends.
        if (k == 0) parts.push_back(HEAD);
        if (k + 1 == digits.size()) parts.push_back(TAIL);
        AddOsmose(digits[k] - '0', parts);
    }
    ComputePos();
    // Fresh copies don't know the row's alpha, so it is handed to them again after each rebuild.
    SetAlpha(m_Alpha);
}
void OsmoseSprite::AddOsmose(int digit, const OsmoseSpriteBase::Parts& parts)
{
    // The template has to carry an OsmoseSpriteBase, as the result is used without a check.
    auto* segment = Copy(m_OsmoseSpritePrefab, m_RootOsmose.get())->Get<OsmoseSpriteBase>();
    m_LOsmose.emplace_back(segment);
    segment->SetValue(digit, parts);
}
void OsmoseSprite::ComputePos() { for (size_t k = 0; k < m_LOsmose.size(); ++k) m_LOsmose[k]->object().SetLocalPosition({0.8f * float(k), 0, 0}); }
void OsmoseSprite::SetAlpha(float alpha)
{
    m_Alpha = alpha;
    for (auto& segment : m_LOsmose) if (segment) segment->SetApla(alpha);
}
bool OsmoseSprite::CanConfig(const IConfig* conf) const { return dynamic_cast<const NumConfig*>(conf) || dynamic_cast<const OsmoseConfig*>(conf); }
void OsmoseSprite::Configure(const std::shared_ptr<IConfig>& config)
{
    // A NumConfig leaves the alpha as it was, and a record of neither kind changes nothing.
    if (auto number = std::dynamic_pointer_cast<NumConfig>(config)) SetValue(number->FullValue);
    if (auto osmose = std::dynamic_pointer_cast<OsmoseConfig>(config)) {
        SetValue(osmose->Value);
        SetAlpha(osmose->Alpha);
    }
}
std::shared_ptr<IConfig> OsmoseSprite::GetConfig() const
{
    // Only value and alpha are filled in; the record's other fields keep their defaults.
    auto record = std::make_shared<OsmoseConfig>();
    record->Value = m_Value;
    record->Alpha = m_Alpha;
    return record;
}
DESCRIBE(OsmoseSpriteBase, Component) { FIELDS(m_Value, m_OsmoseBody, m_OsmoseTail, m_OsmoseBouche, m_OsmoseEye, m_OsmoseNageoire, m_TextValue, m_RootBody, m_Alpha, m_LColor) }
DESCRIBE(OsmoseSprite, Component, IConfigurable) { FIELDS(m_OsmoseSpritePrefab, m_RootOsmose, m_Value, m_Alpha) }
namespace Core::TetriBlock { DESCRIBE(OsmoseConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, Value, Alpha) } }
}
