/*
 * Lets a designer pick a picture and pipe settings and starts the puzzle scene with them. The
 * selection builds one touchable square for each picture and remembers the chosen one. On
 * LoadPuzzle the settings screen collects the sliders, toggles and both pipes into a new
 * configuration. It hands that over through static fields of ScPuzzle, which must be filled before
 * the scene is loaded.
 */
#include "authoring/PuzzleSettings.h"
#include "creatures/services/ScLoading.h"
#include "hub/puzzle/ScPuzzle.h"

namespace Veltrix::Duvorov {
namespace Core::PreSchool {
void UIPuzzleSelection::Init()
{
    for (auto& picture : Content::InFolder<Picture>(m_Path)) m_LButton.emplace_back(CreateGO(picture));
    if (m_Scrollbar) m_Scrollbar->Changed.Add(this, [this](float) { RefreshPos(); });
    RefreshPos();
    // The first picture is chosen from the start. With an empty folder none is, and LoadPuzzle
    // then does nothing.
    if (!m_LButton.empty()) Select(m_LButton[0].get());
}
SceneObject* UIPuzzleSelection::CreateGO(const std::shared_ptr<Picture>& picture)
{
    auto* square = new SceneObject(picture->name, &object());
    square->SetLocalScale({2, 2, 0});
    auto* shown = square->Add<MeshRenderer>();
    shown->mesh = Mesh::Square();
    // Each square needs a material of its own, since the next line puts its picture into it. With
    // a shared one all squares would show the last picture.
    shown->material = m_Mat ? m_Mat->CopyOf() : std::make_shared<Material>();
    shown->material->picture = picture;
    square->Add<BoxCollider>()->trigger = true;
    square->Add<Touchable>()->m_TouchDown += [this, s = Ref(square)] { if (s) Select(s.get()); };
    return square;
}
void UIPuzzleSelection::RefreshPos()
{
    auto at = object().Position();
    // Squares are 2 high and lie 2 apart, so the full list is count * 2 long. With 10 pictures and
    // the slider at 0.5 everything moves up by 10, and the square with index 5 lies at the height
    // of this object.
    float count = float(m_LButton.size()), scrolled = m_Scrollbar ? m_Scrollbar->Value() * count * 2 : 0;
    for (size_t i = 0; i < m_LButton.size(); ++i) if (m_LButton[i]) m_LButton[i]->SetPosition({at.x, at.y - 2 * float(i) + scrolled, at.z});
}
void UIPuzzleSelection::Select(SceneObject* square)
{
    m_CurrentPuzzle = square;
    m_Currenttext = square->Get<MeshRenderer>()->material->picture;
    if (!m_Selector) return;
    // As a child of the square the selector moves along when the list scrolls, and a local scale
    // of 1 gives it the square's size.
    m_Selector->SetParent(square, SceneObject::Keep::Local);
    m_Selector->SetLocalPosition({0, 0, -1});
    m_Selector->SetLocalScale({1, 1, 1});
}

static bool IsSet(const Ref<Toggle>& toggle) { return toggle && toggle->IsSet(); }
ToolBoxConfig UItoolBoxConf::GetToolBoxConfig() const
{
    ToolBoxConfig config;
    config.ToolBoxName = m_Namee;
    if (m_ForceValue) config.ForcedValue = Truncate(m_ForceValue->Value());
    // A pipe that is off still passes on its name and forced value, but has no tool.
    if (!IsSet(m_IsActive)) return config;
    bool rods = IsSet(m_IsRod);
    // Tap wins over Transfo, and Transfo over the choice of rod or ball. With Tap and rod set it
    // is "RodFaceU", with Transfo and rod "PorteOsmose", with rod alone "RodFaceUSpecific".
    config.LTool.emplace_back(IsSet(m_Tap) ? (rods ? "RodFaceU" : "BallFaceU") : IsSet(m_Transfo) ? "PorteOsmose" : rods ? "RodFaceUSpecific" : "BallFaceUSpecific");
    return config;
}
DESCRIBE(UIPuzzleSelection, Component) { FIELDS(m_Path, m_Scrollbar, m_Mat, m_Selector) }
DESCRIBE(UItoolBoxConf, Component) { FIELDS(m_Namee, m_IsActive, m_IsRod, m_Random, m_Tap, m_Transfo, m_ForceValue) }
}
namespace Core::Menus {
void ScPuzzleSettings::LoadPuzzle()
{
    if (!m_PzlSelec || !m_PzlSelec->m_Currenttext) return;
    // A slider that isn't connected counts as 0.
    auto value = [](const Ref<Slider>& slider) { return slider ? slider->Value() : 0; };
    m_Config = std::make_shared<ScPuzzleConfig>();
    if (m_Tbx1) m_Config->Tlbx = m_Tbx1->GetToolBoxConfig();
    if (m_Tbx2) m_Config->Tlbx2 = m_Tbx2->GetToolBoxConfig();
    // The sliders give percentages and the configuration takes shares: 25 becomes 0.25.
    m_Config->WrittenNmbr = value(m_WrittenNbrs) / 100;
    m_Config->FaceNmbr = value(m_FaceNbrs) / 100;
    m_Config->PtNmbr = value(m_PtValue) / 100;
    m_Config->ColoredNmbr = value(m_ColoredNbrs) / 100;
    m_Config->Area = m_IsArea && m_IsArea->IsSet();
    m_Config->MaxSize = m_IsArea ? value(m_MaxSize) : std::min(value(m_MaxSize), 9.0f);
    m_Config->CamFit = m_CamFit && m_CamFit->IsSet();
    ScPuzzle::m_PuzzleConf = m_Config;
    ScPuzzle::m_PuzzleToCompute = m_PzlSelec->m_Currenttext;
    // Cleared, so that no finished puzzle from an earlier visit stays beside the new picture.
    ScPuzzle::m_PuzzleReal = nullptr;
    ScPuzzle::PuzzleName = m_PzlSelec->m_Currenttext->name;
    ScPuzzle::m_EditorMode = true;
    ScLoading::LoadScene("ScPuzzle");
}
DESCRIBE(ScPuzzleSettings, Component)
{
    FIELDS(m_Tbx1, m_Tbx2, m_WrittenNbrs, m_ColoredNbrs, m_FaceNbrs, m_PtValue, m_MaxSize, m_IsArea, m_CamFit, m_PzlSelec, m_Vortex, m_Firework)
    METHOD(LoadPuzzle)
}
}
}
