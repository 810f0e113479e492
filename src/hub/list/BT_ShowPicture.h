#pragma once
#include "foundation/actions/ActionBase.h"
#include "foundation/actions/InterpolateFct.h"
#include "foundation/touch/Touchable.h"
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov::Core {
namespace Menus::Puzzle { class BT_ParseCategories; }

// Comes when all levels of a page are won, and pushes their pictures together into one framed quilt
class BT_ShowPicture : public Touchable {
    DESCRIBED(BT_ShowPicture)
public:
    static inline Ref<BT_ShowPicture> Instance;
    bool IsZoomed = false, lastState = false, lastShow = false;
    Ref<Menus::Puzzle::BT_ParseCategories> m_BTCategories;
    Ref<SceneObject> m_Cadre, m_Medaille;                  // the frame and the medal
    std::deque<bool> m_LBool;                              // which price tags were shown
    std::vector<Duvorov::Action> m_LAction;                // of the last change
    Colour m_CurrentColor;

    static bool IsAllPuzzleDone(int askCat);
    void Action(bool b, bool doMove);
    Duvorov::Action OnAppear();
    void ScaleMe(SceneObject& o, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations how, float delay = 0, std::function<void()> then = nullptr);
    void Goto(SceneObject& o, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations how);
    void Created() override;
    void OnTouchDown() override;
    void ManualUpdate() override;
private:
    void Run(Duvorov::Action action);
};
}
