#pragma once
#include "engine/drawing/Renderer.h"
#include "foundation/actions/Tweens.h"
#include "foundation/touch/Touchable.h"
#include "hub/LevelMode.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
class BT_ListPuzzle;
class MenuP;

// The curtain with the levels, and the tab that pulls it: down over the game, up again, or half down to show the purse
class BT_Tirette : public Touchable, public IBT_Tirette {
    DESCRIBED(BT_Tirette)
public:
    static inline Ref<BT_Tirette> Instance;                // the other rooms know it as IBT_Tirette::Instance
    Ref<MenuP> m_Menu;
    Ref<SceneObject> m_Root;                               // slides
    Ref<SpriteRenderer> m_OmbreTirette;                    // its shadow
    Ref<BT_ListPuzzle> m_BTLP;
    Ref<SceneObject> m_BottomScreen, m_CacheInput, m_CacheRunnerWinAlpha;      // comes when the curtain rises; takes all fingers; the runner's win
    Ref<SceneObject> m_PullsDown, m_PullsUp;               // what the tab wears: where the curtain would go
    Ref<SceneObject> m_RootTirette;                        // the tab: makes room for the panel under the curtain
    Callback m_ActOnUp;
    ActionMgr m_ActMgr;
    bool IsFullDown = false;                               // it has finished coming down
    bool lastPauseState = false;

    void SetState(State state);
    void ShowPage(int page);                               // of the levels, at once
    void DelayingTirette();                                // falls soon after the scene has begun
    void MainGoLeft();
    void MainGoRight();
    static float HeightOf(State state);                    // of m_Root
    void Created() override;
    void Start() override;
    void OnTouchUp() override;
    void ManualUpdate() override;
private:
    void ShowPageOfLevel();
    void MoveTab(float to);
    Action Slide(State last);
    void PauseGame();
};
}
