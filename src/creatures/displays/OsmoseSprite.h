/*
 * Holds the types that show a whole number as a creature built from digit segments. OsmoseConfig
 * carries the number and its alpha between a record and OsmoseSprite, which keeps a list of
 * OsmoseSpriteBase segments. Each segment keeps its own digit, parts, pictures and colours, so the
 * state of the number sits in the parent and that of the drawing in the segments.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"
#include "foundation/records/NumConfig.h"

namespace Veltrix::Duvorov {
namespace Core::TetriBlock {
struct OsmoseConfig : IConfig {
    OsmoseConfig() { PrefabName = "Osmose"; RootObject = ""; }
    // A fresh record asks for 1, while a fresh OsmoseSprite holds 0.
    int Value = 1;
    float Alpha = 1;
};
}
using Core::TetriBlock::OsmoseConfig;

// One digit of an osmose: the first carries the face, the last the tail
class OsmoseSpriteBase : public Component {
    DESCRIBED(OsmoseSpriteBase)
public:
    // A single digit is first and last at once, so a segment takes a list of parts: HEAD and TAIL
    // can stand together.
    enum class OsmosePart { BODY, HEAD, TAIL };
    using Parts = std::vector<OsmosePart>;
    int m_Value = 0;
    Parts m_LOsmosePart;
    std::shared_ptr<Picture> m_OsmoseBody, m_OsmoseTail, m_OsmoseBouche, m_OsmoseEye, m_OsmoseNageoire;
    Ref<TextLabel> m_TextValue;
    Ref<SceneObject> m_RootBody;
    float m_Alpha = 1;
    std::vector<Colour> m_LColor;
    Ref<SpriteRenderer> m_Eye;

    void SetValue(int val, Parts part);
    // Only keeps the list; nothing is drawn by this call.
    void SetStyle(Parts part) { m_LOsmosePart = std::move(part); }
    void Compute(int value);
    void SetApla(float alpha);
    Colour GetColor(int value) const;
    static void SetColor(const SceneObject& o, Colour colour);         // of all that is drawn below it
    SpriteRenderer* CreateGoSprite(const std::shared_ptr<Picture>& sprite, Vector3 at);
    void AddBodyBase();
    void AddHeadStyle();
    void AddTailStyle();
    void Clean();
};

// A whole number as a little creature, one segment for each digit
class OsmoseSprite : public Component, public IConfigurable {
    DESCRIBED(OsmoseSprite)
public:
    std::shared_ptr<Template> m_OsmoseSpritePrefab;
    Ref<SceneObject> m_RootOsmose;
    int m_Value = 0;
    float m_Alpha = 1;
    std::vector<Ref<OsmoseSpriteBase>> m_LOsmose;          // the highest digit first

    void SetValue(int value);
    void SetAlpha(float alpha);
    void Clean();
    void AddOsmose(int digit, const OsmoseSpriteBase::Parts& part);
    void ComputePos();
    bool CanConfig(const IConfig* conf) const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
};
}
