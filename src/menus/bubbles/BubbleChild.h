#pragma once
#include "engine/content/Content.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::PreSchool::MenuBubble {
class MenuBubble;

// One game of the menu, on a thread that ties it to another bubble: it can be pulled and springs back, a tap opens it.
// What can't be played yet hides below its cover.
class BubbleChild : public Component {
    DESCRIBED(BubbleChild)
public:
    Ref<Touchable> m_Tch;
    std::shared_ptr<Template> m_LinkPrefab;
    Ref<SceneObject> m_Link;
    Ref<MenuBubble> m_MB;
    Ref<BubbleChild> m_BubbleRoot;                         // none: the middle of all
    std::string m_SceneToLoad;                             // none: it only opens windows
    Ref<SceneObject> m_Cache, m_WinToOpen1, m_WinToOpen2;
    Ref<SceneObject> m_HideWhenOpen, m_ObjectToHide;       // while the one is there, the other is not

    void Active(bool value);                               // a game whose scene is missing stays covered
    bool isBubbleActive() const { return m_IsActive; }
    void Init();                                           // here it comes back to
    virtual void Clicked();
    void Start() override;
    void Frame() override;
private:
    void UpdateLink();
    Vector3 FingerPoint() const;                           // in the world
    void TouchDown();
    void ComputeDecalDrag();
    void Drag();
    void DragUp();
    void SpringBack();
    void DropCover();

    ActionMgr m_ActMgr, m_Pocket;
    Vector3 m_DecalDrag, m_StartPos, m_StartLocalPos, m_StartScl, m_MovementDrag;
    float m_StartPosZ = 0;
    bool m_Dragged = false, m_MovementDetected = false, m_IsActive = true;
};

// The grown-ups' bubble opens behind the parents' gate
class BubbleChildParentsArea : public BubbleChild {
    DESCRIBED(BubbleChildParentsArea)
public:
    void Start() override;
    void Clicked() override;
};
}
