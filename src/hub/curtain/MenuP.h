#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/TouchManager.h"
#include "hub/purse/BT_Purse.h"

namespace Veltrix::Duvorov {
namespace Core::PreSchool { class Coin; }
namespace Core::Menus::Puzzle {
class BT_Tirette;

// Sends every won coin into the purse: the curtain sinks until the purse is seen, the last coin says how many there are,
// and the curtain rises again
class MenuP : public Component {
    DESCRIBED(MenuP)
public:
    Ref<BT_Tirette> zipper;
    Ref<BT_Purse> purse;
    Ref<SceneObject> m_Whole;                              // the curtain with all that hangs on it
    ActionMgr actionManager;
    float timeStamp = 0, timer = 2;                        // of the last coin; how long the purse stays in view after it
    void AddCoin(PreSchool::Coin& coin);
    Action ComputeAddCoin(PreSchool::Coin& coin);
    void Start() override;
    void Frame() override;
};
// A scene's own finder of touched things, where the app has none
class MenuPuzzle : public Component {
    DESCRIBED(MenuPuzzle)
public:
    std::shared_ptr<TouchManager> touchManager = std::make_shared<TouchManager>();
    void Start() override { touchManager->ManualStart(); }
    void Frame() override { touchManager->ManualUpdate(); }
};
// Says how many coins there are
class BT_PinkButton : public Touchable {
    DESCRIBED(BT_PinkButton)
public:
    Ref<BT_Purse> m_Purse;
    void OnTouchDown() override;
};
// Draws the middle of a background again, over what hangs at its sides, unless a panel is open
class CameraCacheMenu : public Component {
    DESCRIBED(CameraCacheMenu)
public:
    Ref<SpriteRenderer> m_Fond;
    std::vector<Ref<SceneObject>> m_Panneau;
    void Frame() override;
};
}
}
