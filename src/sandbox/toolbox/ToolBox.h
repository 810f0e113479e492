#pragma once
#include "engine/objects/SceneObject.h"
#include "foundation/records/IConfig.h"
#include <array>
#include <deque>
#include <map>

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// The pipes and devices from which the child takes things in a level. It shows one tool at a time; a wheel changes it.
class ToolBox : public Component, public IConfigurable {
    DESCRIBED(ToolBox)
public:
    enum class ToolBoxType : int {
        Empty, PipeRod, Block, Ball, Write, PorteOsmose, Trash, TrashItem, Item, PipeRodDestructor, RodFaceU, RodFaceD, RodFaceC, RodFaceM,
        RodFaceUSpecific, RodFaceUWood, RodFaceUStone, RodFaceUMetal, BallFaceU, BallFaceUSpecific
    };
    using Tools = std::vector<ToolBoxType>;

    std::string m_ToolBoxName;
    int m_ForcedValue = 1;                                 // of the pipes that always give the same
    Ref<SceneObject> m_Roue;
    Ref<SceneObject> m_PipeRod, m_PipeRodDestructor, m_Block, m_Ball, m_Write, m_Bouchons, m_PorteOsmose, m_Trash, m_TrashItem, m_ItemWarp,
        m_RodFaceU, m_RodFaceD, m_RodFaceC, m_RodFaceM, m_RodFaceUSpecific, m_RodFaceUWood, m_RodFaceUStone, m_RodFaceUMetal, m_BallFaceU, m_BallFaceUSpecific;
    Tools m_DesignersState;                                // as the level's designer chose
    std::array<bool, 4> m_BouchonState{};                  // closed pipes
    ToolBoxType m_CurrentTool = ToolBoxType::Empty;
    Tools m_LState;                                        // "Empty" first
    int m_CurrentIndex = 0;
    std::map<ToolBoxType, Ref<SceneObject>> m_DTools;
    bool m_EnableEmpty = true;                             // the wheel stops at "no tool", too

    void InitTools(const Tools& tools);
    void AddTools(const Tools& tools);
    void ClearAllTools();
    void SetCurrentTool(ToolBoxType tool);
    void GetNextTool();
    void SetBouchonState(bool c0, bool c1, bool c2, bool c3);
    void ActiveToolBox(bool visible) { object().SetActive(visible); }
    const std::string& GetName() const { return m_ToolBoxName; }
    bool EnableEmpty() const { return m_EnableEmpty; }
    void SetEnableEmpty(bool on) { m_EnableEmpty = on; }

    bool CanConfig(const IConfig* config) const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void Created() override;
    void Destroyed() override;
private:
    void RefreshBouchons();
    void RefreshRoue();
    void RefreshForcedValue();
};

struct ToolBoxConfig : IConfig {
    Vector3 Scale{1.83f, 1.83f, 1}, GUIAnchor;             // its size; its place on the screen
    std::string ToolBoxName = "ToolBox";
    std::vector<std::string> LTool;                        // names of ToolBoxType
    std::optional<std::string> CurrentTool;
    std::deque<bool> LBouchonState{false, false, false, false};
    bool EnableEmpty = false, MergeTool = false;
    int ForcedValue = -1;                                  // -1: as it is
};

// All toolboxes by name, across scenes; of two with one name the first is found
struct ToolBoxMgr {
    static inline std::map<std::string, Ref<ToolBox>> m_DToolBoxs;
    static ToolBox* GetToolBox(const std::string& name);
    static void RegisterToolBox(const std::string& name, ToolBox* toolbox);
    static void UnRegisterToolBox(const ToolBox* toolbox);
};

class ToolBoxRoue : public Component {
    DESCRIBED(ToolBoxRoue)
public:
    Ref<ToolBox> m_ToolBox;
    void PointerDown() override;
    void Frame() override;
private:
    float turned = 0, shown = 0;                           // degrees
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Toolbox; }
