#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// A piece's part of the picture, shown once the piece is filled
class ValueDisplayer : public Component {
    DESCRIBED(ValueDisplayer)
public:
    int m_Value = 0;                                       // 1 to 19 once set
    Ref<SpriteRenderer> m_SpriteRd;
    void SetValue(int value);
    virtual void ComputeValue() {}
    using Cells = std::vector<Vector2>;                    // in the pattern: x to the right, y up
    virtual void ComputeLPnt(const Cells&, const std::vector<Colour>&, Vector2, bool, std::shared_ptr<Picture>, Rect) {}
    virtual void ComputeLPnt(const Cells&, Colour, Vector2, bool, std::shared_ptr<Picture>, Rect) {}
};
// A strip of felt as long as the value, in the colour of the picture's run
class ValueDisplayerColor : public ValueDisplayer {
    DESCRIBED(ValueDisplayerColor)
public:
    std::vector<Colour> m_LColor;                          // for 1 to 10, where the run has no colour
    std::vector<std::shared_ptr<Picture>> m_LFelt;         // by length; they are never stretched
    Colour m_ForcedColor;
    bool m_UseForcedColor = false;
    void ComputeValue() override;
};
// The cells of a patch, cut out of the real picture
class ValueDisplayerArea : public ValueDisplayer {
    DESCRIBED(ValueDisplayerArea)
public:
    Cells m_LPnt;
    std::vector<Colour> m_LColor;
    std::shared_ptr<Picture> m_Texture;
    Rect m_TextureRect;                                    // of the picture in cells
    Ref<MeshRenderer> m_TheMesh;
    std::shared_ptr<Material> m_Material;
    void ComputeLPnt(const Cells& cells, const std::vector<Colour>& colours, Vector2 position, bool upright, std::shared_ptr<Picture> picture, Rect rect) override;
    void ComputeLPnt(const Cells& cells, Colour colour, Vector2 position, bool upright, std::shared_ptr<Picture> picture, Rect rect) override;
private:
    void ComputeVB(Vector2 position, bool upright);
};

// A number that says its name and tells when its animation is over
class AnimDisplayValue : public Component {
    DESCRIBED(AnimDisplayValue)
public:
    Ref<TextLabel> m_Text;
    int m_Value = 0;
    bool m_DisplayAnimDone = false, m_AnimFinished = false;
    float m_StartTime = 0, m_DisplayTime = 0;              // seconds that it stays after its animation
    void SetValue(int value);
    bool AnimIsFinished() const { return m_AnimFinished; }
    void Start() override;
    void Frame() override;
};
// Colours a number as its creature
class FontNbrColorSetter : public Component { DESCRIBED(FontNbrColorSetter) public: void Start() override; };
}
