/*
 * Runs a box of tools of which at most one is shown. m_LState is the ring that the wheel steps
 * through, m_DTools leads from a kind to its scene object, and SetCurrentTool keeps the tool, its
 * index and the visible object in step. A level's record reaches FactoryToolBox, which finds the
 * box by name or makes it from a prefab, and then Configure, which rebuilds the ring; GetConfig
 * writes the running state back into a record. Created has to fill m_DTools before InitTools
 * chooses a tool.
 */
#include "sandbox/toolbox/ToolBox.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/Engine.h"
#include "engine/drawing/Renderer.h"
#include "foundation/widgets/Layout.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
using Tool = ToolBox::ToolBoxType;
static std::string NameOf(Tool tool) { return EnumName(KindOf<Tool>(), int(tool)); }
static std::vector<std::string> NamesOf(const ToolBox::Tools& tools)
{
    std::vector<std::string> names;
    for (auto tool : tools) names.push_back(NameOf(tool));
    return names;
}
static void RemoveFirst(ToolBox::Tools& tools, Tool tool) { if (auto at = std::ranges::find(tools, tool); at != tools.end()) tools.erase(at); }

// ---- life -------------------------------------------------------------------------------------------------
void ToolBox::Created()
{
    // Empty has no entry here, so choosing it hides every tool and shows none.
    m_DTools = {{Tool::PipeRod, m_PipeRod}, {Tool::PipeRodDestructor, m_PipeRodDestructor},
        {Tool::Block, m_Block}, {Tool::Ball, m_Ball}, {Tool::Write, m_Write},
        {Tool::PorteOsmose, m_PorteOsmose}, {Tool::Trash, m_Trash}, {Tool::TrashItem, m_TrashItem}, {Tool::Item, m_ItemWarp},
        {Tool::RodFaceU, m_RodFaceU}, {Tool::RodFaceD, m_RodFaceD}, {Tool::RodFaceC, m_RodFaceC}, {Tool::RodFaceM, m_RodFaceM}, {Tool::RodFaceUSpecific, m_RodFaceUSpecific},
        {Tool::RodFaceUWood, m_RodFaceUWood}, {Tool::RodFaceUStone, m_RodFaceUStone}, {Tool::RodFaceUMetal, m_RodFaceUMetal},
        {Tool::BallFaceU, m_BallFaceU}, {Tool::BallFaceUSpecific, m_BallFaceUSpecific}};
    InitTools(Tools(m_DesignersState));
    SetBouchonState(false, false, false, false);
    RefreshForcedValue();
    if (!m_ToolBoxName.empty()) ToolBoxMgr::RegisterToolBox(m_ToolBoxName, this);
}
void ToolBox::Destroyed() { ToolBoxMgr::UnRegisterToolBox(this); }
void ToolBox::RefreshForcedValue()
{
    for (auto* pipe : {m_RodFaceUSpecific.get(), m_BallFaceUSpecific.get()})
        if (auto* fixed = pipe ? pipe->Below<BT_ToolBox_Specific>(true) : nullptr) fixed->Refresh(m_ForcedValue);
}

// ---- tools ------------------------------------------------------------------------------------------------
void ToolBox::InitTools(const Tools& tools)
{
    // Empty opens the ring and repeats are dropped: {Block, Ball, Block} becomes {Empty, Block,
    // Ball}.
    m_LState = {Tool::Empty};
    for (auto tool : tools) if (std::ranges::find(m_LState, tool) == m_LState.end()) m_LState.push_back(tool);
    SetCurrentTool(m_EnableEmpty || tools.empty() ? Tool::Empty : tools.front());
    RefreshRoue();
}
void ToolBox::AddTools(const Tools& tools)
{
    m_LState.insert(m_LState.end(), tools.begin(), tools.end());
    // The box goes back to Empty even if m_EnableEmpty is off; the next turn of the wheel then
    // brings a tool.
    SetCurrentTool(Tool::Empty);
    RefreshRoue();
}
void ToolBox::ClearAllTools()
{
    // Just these four kinds leave the ring, one entry of each; others, such as Trash, stay in it.
    for (auto tool : {Tool::PipeRod, Tool::Block, Tool::Ball, Tool::Write}) RemoveFirst(m_LState, tool);
    SetCurrentTool(Tool::Empty);
    RefreshRoue();
}
void ToolBox::SetCurrentTool(ToolBoxType tool)
{
    // A tool that is not in the ring changes nothing: the one shown now stays.
    if (auto at = std::ranges::find(m_LState, tool); at != m_LState.end()) {
        for (auto& [type, shown] : m_DTools) if (shown) shown->SetActive(false);
        m_CurrentTool = tool;
        m_CurrentIndex = int(at - m_LState.begin());
        if (auto shown = m_DTools.find(tool); shown != m_DTools.end() && shown->second) shown->second->SetActive(true);
    }
    RefreshBouchons();
}
void ToolBox::GetNextTool()
{
    // InitTools must have run before, since an empty ring would make this a remainder by 0.
    int count = int(m_LState.size()), next = (m_CurrentIndex + 1) % count;
    // Skips Empty when it is not wanted: in {Empty, Block, Ball} at index 2, (2 + 1) % 3 gives 0,
    // which becomes 1, so Ball is followed by Block.
    if (next == 0 && !m_EnableEmpty && count >= 2) next = 1;
    SetCurrentTool(m_LState[size_t(next)]);
}
void ToolBox::SetBouchonState(bool c0, bool c1, bool c2, bool c3)
{
    m_BouchonState = {c0, c1, c2, c3};
    RefreshBouchons();
}
void ToolBox::RefreshBouchons()
{
    if (!m_Bouchons) return;
    m_Bouchons->SetActive(m_CurrentTool == Tool::Block || m_CurrentTool == Tool::Ball);
    // The caps are children found by name, Bouchon_0 to Bouchon_3; a prefab may lack some of them.
    for (size_t i = 0; i < 4; ++i) if (auto* cap = m_Bouchons->Child("Bouchon_" + std::to_string(i))) cap->SetActive(m_BouchonState[i]);
}
// There only while it has something to change
void ToolBox::RefreshRoue()
{
    if (!m_Roue) return;
    // Empty is counted in the size. If the wheel may stop there, {Empty, Block} is enough to turn;
    // if not, it takes two real tools, so three entries.
    bool turns = m_LState.size() > (m_EnableEmpty ? 1 : 2);
    for (auto* drawn : m_Roue->AllBelow<Renderer>(true)) drawn->SetOn(turns);
    // The collider goes with the picture, or an invisible wheel would still take taps.
    if (auto* touched = m_Roue->Get<Collider>()) touched->SetOn(turns);
}
void ToolBoxRoue::PointerDown()
{
    if (!m_ToolBox) return;
    m_ToolBox->GetNextTool();
    // The target is never wrapped at 360, so the wheel keeps turning the same way and quick taps
    // add up.
    turned -= 60;
}
void ToolBoxRoue::Frame()
{
    if (shown == turned) return;
    // Each frame closes a fifth of the gap: from 0 towards -60 it goes to -12, then -21.6. Below
    // half a degree it jumps to the target, which lets the test above end the movement.
    shown = std::fabs(turned - shown) < 0.5f ? turned : shown + (turned - shown) * 0.2f;
    object().SetLocalRotation({0, 0, shown});
}

// ---- records ----------------------------------------------------------------------------------------------
bool ToolBox::CanConfig(const IConfig* config) const { return dynamic_cast<const ToolBoxConfig*>(config); }
void ToolBox::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<ToolBoxConfig>(config);
    if (!record) return;
    m_ToolBoxName = record->ToolBoxName;
    auto rootName = record->RootObject.value_or("");
    // The parent comes before scale and position, because a local scale is relative to it. If no
    // root of that name is found, the parent stays as it was.
    if (auto* root = rootName.empty() ? nullptr : Find(rootName)) object().SetParent(root);
    object().SetLocalScale(record->Scale);
    object().SetPosition(record->Position);
    if (auto* anchor = object().Get<Duvorov::GUIAnchor>()) {
        anchor->m_ViewportPosition = record->GUIAnchor;
        anchor->m_CamName = rootName;
    }
    m_EnableEmpty = record->EnableEmpty;
    auto closed = record->LBouchonState;
    // A record may bring fewer than four values; the rest become false, so {true} closes only the
    // first pipe and the reads below stay in range.
    closed.resize(4);
    SetBouchonState(closed[0], closed[1], closed[2], closed[3]);

    m_DesignersState.clear();
    // Names that are no ToolBoxType are passed over.
    for (auto& name : record->LTool) if (auto tool = EnumValue(KindOf<Tool>(), name)) m_DesignersState.push_back(Tool(*tool));
    // GetConfig writes the ring with Empty in front. Left in, it would be tools.front() in
    // InitTools, and the box would open without a tool.
    if (!m_EnableEmpty) RemoveFirst(m_DesignersState, Tool::Empty);
    InitTools(Tools(m_DesignersState));
    // An absent, unknown or Empty name keeps the choice of InitTools, and so does a tool outside
    // the ring.
    if (auto tool = EnumValue(KindOf<Tool>(), record->CurrentTool.value_or("")); tool && Tool(*tool) != Tool::Empty) SetCurrentTool(Tool(*tool));
    if (record->ForcedValue == -1) return;
    m_ForcedValue = record->ForcedValue;
    RefreshForcedValue();
}
std::shared_ptr<IConfig> ToolBox::GetConfig() const
{
    auto record = std::make_shared<ToolBoxConfig>();
    record->Scale = object().LocalScale();
    record->Position = object().Position();
    if (auto* anchor = object().Get<Duvorov::GUIAnchor>()) record->GUIAnchor = anchor->m_ViewportPosition;
    if (auto* parent = object().Parent()) record->RootObject = parent->Name();
    record->PrefabName = "ToolBox";
    record->ToolBoxName = m_ToolBoxName;
    record->LBouchonState.assign(m_BouchonState.begin(), m_BouchonState.end());
    // The running ring is written, not m_DesignersState, so tools from AddTools are in the record
    // as well.
    record->LTool = NamesOf(m_LState);
    record->EnableEmpty = m_EnableEmpty;
    record->CurrentTool = NameOf(m_CurrentTool);
    record->ForcedValue = m_ForcedValue;
    return record;
}

// ---- by name ------------------------------------------------------------------------------------------------
RESETS(ToolBoxMgr::m_DToolBoxs)
ToolBox* ToolBoxMgr::GetToolBox(const std::string& name)
{
    auto found = m_DToolBoxs.find(name);
    return found == m_DToolBoxs.end() ? nullptr : found->second.get();
}
// A taken name keeps its first box; a name whose reference has become empty goes to the new one.
void ToolBoxMgr::RegisterToolBox(const std::string& name, ToolBox* toolbox) { if (!GetToolBox(name)) m_DToolBoxs[name] = toolbox; }
// Goes by the box and not by its name, because one box can stand under two names: that of its
// prefab, from Created, and that of its record, from the factory.
void ToolBoxMgr::UnRegisterToolBox(const ToolBox* toolbox) { std::erase_if(m_DToolBoxs, [&](auto& entry) { return !entry.second || entry.second == toolbox; }); }

class FactoryToolBox : public IFactory<IConfigurable> {
public:
    explicit FactoryToolBox(Instantiator instantiator) : instantiator(std::move(instantiator)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto record = std::dynamic_pointer_cast<ToolBoxConfig>(config);
        auto* toolbox = ToolBoxMgr::GetToolBox(record->ToolBoxName);
        if (!toolbox) {
            toolbox = Instantiate("Prefab/" + record->PrefabName.value_or(""), instantiator)->Get<ToolBox>();
            // Without this entry the next record of the same name would not find the box and would
            // make another.
            ToolBoxMgr::RegisterToolBox(record->ToolBoxName, toolbox);
        }
        // Runs for a box that was found, too, so a second record of one name sets up the existing
        // box anew.
        toolbox->Configure(config);
        return toolbox;
    }
private:
    Instantiator instantiator;
};
// Built during static initialisation; it hands over the function that ties ToolBoxConfig to this
// factory.
static const FactoryRDesign::Entry toolboxes(4, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<ToolBoxConfig>(std::make_shared<FactoryToolBox>(services));
});

DESCRIBE(ToolBoxConfig, IConfig)
{
    FIELDS(PrefabName, RootObject, Position, Scale, GUIAnchor, ToolBoxName, LTool, CurrentTool, LBouchonState, EnableEmpty, MergeTool, ForcedValue)
}
DESCRIBE(ToolBox, Component, IConfigurable)
{
    FIELDS(m_ToolBoxName, m_ForcedValue, m_Roue, m_PipeRod, m_PipeRodDestructor, m_Block, m_Ball, m_Write, m_Bouchons, m_PorteOsmose, m_Trash, m_TrashItem, m_ItemWarp)
    FIELDS(m_RodFaceU, m_RodFaceD, m_RodFaceC, m_RodFaceM, m_RodFaceUSpecific, m_RodFaceUWood, m_RodFaceUStone, m_RodFaceUMetal)
    FIELDS(m_BallFaceU, m_BallFaceUSpecific)
    FIELDS(m_DesignersState, m_EnableEmpty)
}
DESCRIBE(ToolBoxRoue, Component) { FIELDS(m_ToolBox) }
}
