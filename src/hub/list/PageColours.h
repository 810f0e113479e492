#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/touch/Touchable.h"

// What wears the colour of the page that is shown
namespace Veltrix::Duvorov::Core {
namespace Menus::Puzzle { class BT_ParseCategories; }
namespace BT {
// Turns to the next page, or to the one before, and nods that way now and then
class BT_LevelMenuArrow : public Touchable {
    DESCRIBED(BT_LevelMenuArrow)
public:
    Ref<Menus::Puzzle::BT_ParseCategories> m_BTCategories;
    int m_offset = 1;                                      // -1: to the left
    Vector3 OriScale, OriPos;
    float StartTime = -1, m_Duration = 0.7f;               // of two nods
    Colour m_CurrentColor;
    void Launch();
    void Created() override;
    void OnTouchDown() override;
    void ManualUpdate() override;
private:
    void Nod();
};
}
using BT::BT_LevelMenuArrow;

// Closed levels wear the page's colour
class VignetteAutoColor : public Component {
    DESCRIBED(VignetteAutoColor)
public:
    Ref<Renderer> vignetteRenderer;
    void Created() override;
    void Frame() override;
};
// A breath of it on backgrounds
class SetColorCategory : public Component {
    DESCRIBED(SetColorCategory)
public:
    Ref<Menus::Puzzle::BT_ParseCategories> m_BTCategories;
    Colour m_CurrentColor{0, 0, 0, 0};
    void Frame() override;
};
}
