#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Widget.h"
#include "foundation/touch/TouchManager.h"
#include "hub/ScPuzzleConfig.h"

// The scene in which a designer tries a pattern with other pipes and labels
namespace Veltrix::Duvorov {
namespace Core::PreSchool {
// All patterns of a folder, one below the other; the touched one is chosen
class UIPuzzleSelection : public Component {
    DESCRIBED(UIPuzzleSelection)
public:
    std::string m_Path;
    Ref<Slider> m_Scrollbar;
    std::shared_ptr<Material> m_Mat;
    Ref<SceneObject> m_Selector;                           // lies around the chosen one
    std::vector<Ref<SceneObject>> m_LButton;
    Ref<SceneObject> m_CurrentPuzzle;
    std::shared_ptr<Picture> m_Currenttext;
    void Init();
    SceneObject* CreateGO(const std::shared_ptr<Picture>& picture);
    void RefreshPos();
    void Select(SceneObject* square);
    void Start() override { Init(); }
};
// One pipe's settings
class UItoolBoxConf : public Component {
    DESCRIBED(UItoolBoxConf)
public:
    std::string m_Namee;
    Ref<Toggle> m_IsActive, m_IsRod, m_Random, m_Tap, m_Transfo;
    Ref<Slider> m_ForceValue;
    ToolBoxConfig GetToolBoxConfig() const;
};
}
namespace Core::Menus {
class ScPuzzleSettings : public Component {
    DESCRIBED(ScPuzzleSettings)
public:
    std::shared_ptr<TouchManager> m_TouchMgr = std::make_shared<TouchManager>();
    std::shared_ptr<ScPuzzleConfig> m_Config;
    Ref<PreSchool::UItoolBoxConf> m_Tbx1, m_Tbx2;
    Ref<Slider> m_WrittenNbrs, m_ColoredNbrs, m_FaceNbrs, m_PtValue, m_MaxSize;
    Ref<Toggle> m_IsArea, m_CamFit;
    Ref<PreSchool::UIPuzzleSelection> m_PzlSelec;
    Ref<SceneObject> m_Vortex, m_Firework;
    void LoadPuzzle();                                     // plays it
    void Created() override { m_TouchMgr->ManualStart(); }
    void Frame() override { m_TouchMgr->ManualUpdate(); }
};
}
}
