/*
 * Shows a rod with up to three renderers: the rod, an extra picture for values above ten, and a
 * sign for the power of ten. Configure passes a record through the setters, which store their
 * value first and then touch the renderers that exist. SetValue also refreshes the sign, whose
 * height and colour depend on the value. Start draws from the stored fields when no value was set
 * before.
 */
#include "creatures/displays/RodSprite.h"
#include "creatures/rules/RlDragNDrop.h"
#include "engine/objects/SceneObject.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void RodSprite::Start()
{
    // SetValue raises this flag, so a rod configured before its start is not drawn again here.
    if (isSet) return;
    SetPow(m_TenPow);
    SetValue(m_Value);
    SetAlpha(m_Alpha);
}
void RodSprite::SetValue(int val)
{
    isSet = true;
    // At least 1, because m_Value - 1 becomes an unsigned index below.
    m_Value = std::max(1, val);
    if (!m_Rod10SpriteRenderer) return;
    m_Rod10SpriteRenderer->object().SetActive(val > 10);
    auto& pictures = m_SquareHead ? m_LRodSprite : m_LRodSprite2;
    // Values past the end of the list wrap round: with ten pictures, 12 gives index 11 % 10 = 1,
    // the second picture.
    if (m_RodSpriteRenderer && !pictures.empty()) m_RodSpriteRenderer->picture = pictures[size_t(m_Value - 1) % pictures.size()];
    ComputeFlammePos();
    ComputePowColor();
}
// A plain rod of value 4 puts the sign at 4 * 0.5 + 0.2 = 2.2; with a square head the height
// doesn't depend on the value.
void RodSprite::ComputeFlammePos() { if (m_PowSpriteRenderer) m_PowSpriteRenderer->object().SetLocalPosition({0, m_SquareHead ? 0.7f : float(m_Value) * 0.5f + 0.2f, 0}); }
void RodSprite::ComputePowColor()
{
    // The table sets the tint only; the sign keeps its present alpha.
    if (m_PowSpriteRenderer && !m_LColor.empty()) m_PowSpriteRenderer->colour = m_LColor[size_t(m_Value - 1) % m_LColor.size()].WithAlpha(m_PowSpriteRenderer->colour.a);
}
void RodSprite::SetPow(int val)
{
    m_TenPow = std::clamp(val, 0, 3);
    // Power 2 takes entry 1; power 0, or a power without a picture, clears the sign.
    if (m_PowSpriteRenderer) m_PowSpriteRenderer->picture = m_TenPow > 0 && m_TenPow <= int(m_LPowSprite.size()) ? m_LPowSprite[size_t(m_TenPow) - 1] : nullptr;
}
void RodSprite::SetAlpha(float alpha)
{
    m_Alpha = Clamp01(alpha);
    if (!m_RodSpriteRenderer) return;
    m_RodSpriteRenderer->colour.a = m_Alpha;
    if (m_Rod10SpriteRenderer) m_Rod10SpriteRenderer->colour = m_RodSpriteRenderer->colour;
    if (m_PowSpriteRenderer) m_PowSpriteRenderer->colour.a = 1;
}
void RodSprite::SetSquareHead(bool on)
{
    m_SquareHead = on;
    // The picture list and the height of the sign both depend on the head, so the same value is
    // drawn again.
    SetValue(m_Value);
}

bool RodSprite::CanConfig(const IConfig* conf) const { return dynamic_cast<const NumConfig*>(conf) || dynamic_cast<const RodConfig*>(conf); }
void RodSprite::Configure(const std::shared_ptr<IConfig>& config)
{
    if (auto number = std::dynamic_pointer_cast<NumConfig>(config)) {
        SetValue(number->Value);
        SetPow(number->TenPower);
    } else if (auto rod = std::dynamic_pointer_cast<RodConfig>(config)) {
        SetValue(rod->Value);
        SetPow(rod->TenPow);
        SetAlpha(rod->Alpha);
        SetSquareHead(rod->SquareHead);
    } else return;
    object().SetPosition(config->Position);
}
std::shared_ptr<IConfig> RodSprite::GetConfig() const
{
    auto record = std::make_shared<RodConfig>();
    record->Value = m_Value;
    record->TenPow = m_TenPow;
    record->Alpha = m_Alpha;
    return record;
}
void RodSquareLoading::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (!m_RdSprt) return;
    m_RdSprt->SetAlpha(0);
    auto reaction = RlDragNDrop::RandomFileName(m_RdSprt->Value(), true);
    if (!reaction.empty()) SoundMgr::PlaySoundOnCam(reaction, 0.4f);
}
DESCRIBE(RodSprite, Component, IConfigurable) { FIELDS(m_SquareHead, m_Alpha, m_TenPow, m_Value, m_LRodSprite, m_LRodSprite2, m_LPowSprite, m_RodSpriteRenderer, m_Rod10SpriteRenderer, m_PowSpriteRenderer, m_LColor) }
DESCRIBE(RodSquareLoading, Touchable) { FIELDS(m_RdSprt) }
namespace Core::TetriBlock { DESCRIBE(RodConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, Value, TenPow, Alpha, SquareHead) } }
}
