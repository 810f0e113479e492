#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/actions/Tweens.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
class BT_ListPuzzle;

// The strip above the levels, a tab for each page: drag it, fling it, or tap a tab; it glides on until one hangs in the middle
class BT_ParseCategories : public Touchable {
    DESCRIBED(BT_ParseCategories)
public:
    static inline Ref<BT_ParseCategories> Instance;
    std::vector<Ref<SpriteRenderer>> m_LSprite;            // the tabs, evenly spaced
    std::vector<Ref<SceneObject>> m_LButtons;              // no tab hangs behind one of them
    std::shared_ptr<ActionInterpolateVec> m_ActMove;       // the glide
    int m_CurrentCategorie = 0, m_CatToGo = 0;             // whose page is drawn; where the strip is heading
    Ref<BT_ListPuzzle> m_ListPuzzle;
    Vector3 m_MouseAtStartDrag, m_CategoriesAtStartDrag, m_CategoriesLastFrame, m_InitialPos;
    float m_SpeedX = 0;
    float m_DistTouchOver = 0.25f;                         // a finger that went further drags
    Ref<SpriteRenderer> m_FondSprite;                      // the background behind the game
    Ref<MeshRenderer> m_FondFin, m_FondGrain;              // a finer one, where there is one, and its grain

    void CenterOn(int which, float SpeedX);
    void CenterOn_Immediate(int which);
    void Move(int offset);
    bool CanMove(int offset) const { return m_CatToGo + offset >= 0 && m_CatToGo + offset < int(m_LSprite.size()); }
    bool IsMoving() const { return m_ActMove != nullptr; }
    Colour GetCurrentColor() const;
    void ChangeFond(int which);
    void ShowOnlyText(int x);
    void RefreshCat(int which);
    int FindNearestSprite(Vector3 TP, float speed) const;
    void UpdateCategorie(int _cat);
    static void ResizeSpriteToScreen(SpriteRenderer& sprite);

    void Start() override;
    void OnTouchDown() override;
    void OnTouchOver() override;
    void OnTouchUp() override;
    void OnClic();                                         // a tap: that tab comes to the middle
    void ManualUpdate() override;
private:
    void Glide();
    void PlaceFineBackground();
    void KeepClearOfButtons();
    Vector3 Finger() const;
    int Nearest() const;
    void LoadNeighbours(int which);
    std::vector<std::shared_ptr<Picture>> near;            // backgrounds of the pages beside this one
};
}
