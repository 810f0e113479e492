#pragma once
#include "engine/bodies/Physics.h"
#include "engine/drawing/Particles.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/geometry/MathUtil.h"
#include "hub/puzzle/ValueDisplayer.h"

namespace Veltrix::Duvorov {
class BT_Generic_Item;
class RodSprite;

namespace Core::PreSchool {
// One place of a picture puzzle: a frame as long as its number, which it shows. The child fills it with a rod of that number.
class PuzzlePiece : public Component {
    DESCRIBED(PuzzlePiece)
public:
    enum class DisplayType : int { None, Value, ValueColor, Face, Area, PtValue, Fish, PtFace };

    int m_Value = 1;
    DisplayType m_DisplayType = DisplayType::None;         // how the number is shown
    Ref<Renderer> m_Up, m_Down, m_Mid1, m_Mid2;            // the frame: above, below, left, right
    std::shared_ptr<Material> m_MidMat;                    // of its long sides
    Ref<Renderer> m_Circle;                                // behind the number
    Ref<BoxCollider> m_Collider;
    Ref<TextLabel> m_TextValue;
    Vector3 m_TextAt{0, 0.06f, -0.01f};                    // from the middle: digits have no room below them
    Ref<RodSprite> m_RodSprt;
    std::vector<Colour> m_NumsColor;                       // of the numbers 1 to 10
    Ref<SceneObject> m_GoParticle;                         // holds the sparkle that says "here"
    Ref<Particles> m_Particle;
    Ref<ValueDisplayer> m_ResultDisplay;
    bool m_IsFilled = false;
    Event<> m_FilledEvent;
    Event<PuzzlePiece*> m_FilledEventTyped;
    ActionMgr m_ActMgr;
    Vector3 m_TxtStartScl, m_CircleStartScl, m_RodStartScl;

    int Value() const { return m_Value; }
    bool IsFilled() const { return m_IsFilled; }
    DisplayType GetDisplayType() const { return m_DisplayType; }
    void SetDisplayType(DisplayType type) { m_DisplayType = type; }    // shown from the next drawing on
    bool ShowsLength() const { return m_DisplayType == DisplayType::None || m_DisplayType == DisplayType::PtValue || m_DisplayType == DisplayType::PtFace; }
    void SetValue(int value);
    void ComputeRender(int value);
    void Filled(bool filledEvent = true, bool filledEventType = true) { Filled_LL(filledEvent, filledEventType); }
    void Filled_LL(bool filledEvent, bool filledEventType);
    bool NumFit(BT_Generic_Item* item) const;              // lies over it
    float GetRotation() const { return object().Angle(); }
    void PlayParticle();
    void ParticleStop();
    void DrawCross(Vector3) const {}                       // a designer's help
    void ShowBase(bool shown);
    void StBaseAlpha(float alpha);

    virtual void Init();
    virtual void ComputeCollider(int value);
    virtual void Match() {}
    virtual bool ContainPoint(Vector3 point) const { return GetOBB(1).ContainPnt(point.XY()); }
    virtual float GetDistance(Vector3 point) const { return GetOBB(1).GetDstFromPoint(point.XY()); }      // to its outline
    virtual OBB2D GetOBB(float factor) const;
    virtual void Link();                                   // the rod in hand aims at it
    virtual void UnLink();

    void Start() override;
    void Frame() override { m_ActMgr.Update(); }
protected:
    std::vector<Renderer*> Bars() const { return {m_Up.get(), m_Down.get(), m_Mid1.get(), m_Mid2.get()}; }
private:
    void ShowNumber(int value);
    void ShowCircle(bool shown) { if (m_Circle) m_Circle->object().SetActive(shown); }
    void ShowRod(bool shown);
    void RefreshParticle(int value);
    void SwellTo(float from, float to, float seconds);
};

// Of a picture that is cut into straight runs of one colour
class PuzzlePieceColor : public PuzzlePiece {
    DESCRIBED(PuzzlePieceColor)
public:
    Colour m_Color{0, 0, 0, 0};
    void Init() override;
};

// Of a picture that is cut into patches, which reveal a drawing
class PuzzlePieceArea : public PuzzlePiece {
    DESCRIBED(PuzzlePieceArea)
public:
    std::vector<Vector2> m_LPnt;                           // its cells in the pattern
    std::shared_ptr<Picture> m_Texture;
    Rect m_TextureRect;
    Vector3 m_OBBCenter;                                   // in its own space: the puzzle moves
    float m_OBBWidth = 0, m_OBBHeight = 0, m_OBBAngle = 0;            // radians

    void SetTexture(std::shared_ptr<Picture> picture, Rect rect) { m_Texture = std::move(picture); m_TextureRect = rect; }
    void SetListPnt(std::vector<Vector2> cells, Colour colour, Vector2 position, bool upright);
    void Init() override;
    void ComputeCollider(int value) override;
    void Match() override { Filled_LL(true, true); }
    bool ContainPoint(Vector3 point) const override;
    float GetDistance(Vector3 point) const override { return Distance(object().Position().XY(), point.XY()); }
    OBB2D GetOBB(float factor) const override;
private:
    bool m_Listens = false;
};
}
}
