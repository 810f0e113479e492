/*
 * Declares a rod picture that can be built from a record and turned back into one, and a touch
 * square that hides such a picture when tapped. RodConfig is the record for both directions.
 * RodSquareLoading only points at a RodSprite and works through its public methods.
 */
#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/records/NumConfig.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
namespace Core::TetriBlock {
struct RodConfig : IConfig {
    RodConfig() { PrefabName = "Rod"; RootObject = ""; }
    // RodSprite raises a Value below 1 to 1 and holds TenPow within 0 to 3.
    int Value = 1, TenPow = 0;
    float Alpha = 1;
    bool SquareHead = false;
};
}
using Core::TetriBlock::RodConfig;

// A still picture of a rod
class RodSprite : public Component, public IConfigurable {
    DESCRIBED(RodSprite)
public:
    // Chooses between the first two picture lists below, and with them how the power sign is
    // placed.
    bool m_SquareHead = false;
    float m_Alpha = 1;
    int m_TenPow = 0, m_Value = 1;
    std::vector<std::shared_ptr<Picture>> m_LRodSprite, m_LRodSprite2, m_LPowSprite;           // square-headed, plain, powers 1 to 3
    Ref<SpriteRenderer> m_RodSpriteRenderer, m_Rod10SpriteRenderer, m_PowSpriteRenderer;
    std::vector<Colour> m_LColor;

    int Value() const { return m_Value; }
    void SetValue(int val);
    void SetPow(int val);
    void SetAlpha(float alpha);
    void SetSquareHead(bool on);
    void ComputeFlammePos();
    void ComputePowColor();
    void Start() override;

    bool CanConfig(const IConfig* conf) const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
private:
    // Set in SetValue and not cleared again; Start reads it.
    bool isSet = false;                                    // someone has chosen its value
};

// A square of the loading curtain: tapped, it vanishes and speaks
class RodSquareLoading : public Touchable {
    DESCRIBED(RodSquareLoading)
public:
    Ref<RodSprite> m_RdSprt;
    void OnTouchDown() override;
};
}
