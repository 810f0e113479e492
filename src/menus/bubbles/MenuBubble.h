#pragma once
#include "engine/drawing/Text.h"
#include "menus/bubbles/BubbleChild.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Core::PreSchool::MenuBubble {
// The menu: all games as bubbles around a ball of wool. The first puzzle that a child plays opens the other games.
class MenuBubble : public Component {
    DESCRIBED(MenuBubble)
public:
    std::vector<Ref<BubbleChild>> m_LBubble;
    Ref<BubbleChild> m_BblPuzzle, m_BblBiggerZ, m_BblProfil, m_BblParents, m_BblRunner, m_BblGoose;
    Ref<TextLabel> m_PlayerName;
    Ref<SceneObject> m_EditText, m_EditIcone;              // invite to change the name
    void Refresh();
    void ResetPlayerName();
    void Start() override;
    void Frame() override { m_ActMgr.Update(); }
private:
    std::shared_ptr<Localization::TextManager> textManager;
    std::shared_ptr<ProfileStatusManager> mProfileStatusManager;
    ActionMgr m_ActMgr;
};
}
