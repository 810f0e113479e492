/*
 * Builds the menu of puzzle categories or one page of a category's puzzles, and keeps their
 * progress in static state that outlives the scene. Touching a category stores it in
 * SelectedCategory and loads the level menu, whose grid reads it in ShowGrid. Unlock marks a
 * puzzle there as done and leaves its name in JustUnlock for the next grid to celebrate. Refresh
 * throws the old buttons away and builds anew, also when an arrow turns the page.
 */
#include "hub/grid/GridDisplayer.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/drawing/Renderer.h"
#include "hub/list/BT_LaunchPuzzle.h"

namespace Veltrix::Duvorov::Core {
RESETS(GridDisplayer::m_Progression)
RESETS(GridDisplayer::JustUnlock)

void PuzzleProgression::Unlock(std::string s)
{
    GridDisplayer::JustUnlock = s;
    Log::Info("Unlock : " + s);
    m_Level[BT_ShowLevel::SelectedCategory].m_LLevelState[s] = LevelState::Done;
}
SceneObject* GridDisplayer::Button(Vector3 at)
{
    auto* button = Copy(m_BTPrefab, &object());
    button->SetLocalPosition(at);
    return button;
}
void GridDisplayer::Refresh()
{
    // Walks a copy, because taking a child from its parent changes the list of children.
    for (auto* old : std::vector(object().Children())) {
        old->SetParent(nullptr);
        Destroy(old);
    }
    if (m_Grid == 0) ShowGrid(); else ShowList();
}
void GridDisplayer::ShowList()
{
    float y = -1;
    for (auto& picture : Content::InFolder<Picture>("PuzzleCategory")) {
        auto* button = Button({0, y, 0});
        y -= 2.5f;
        // Looking the name up creates its entry; ShowGrid shows nothing for a category without
        // one.
        m_Progression.m_Level[picture->name];
        if (auto* thumbnail = button->Below<ThumbnailScript>(true)) thumbnail->SetPicture(picture, false);
        if (auto* show = button->Below<BT_ShowLevel>(true)) show->m_Category = picture->name;
    }
}
void GridDisplayer::ShowGrid()
{
    auto& category = BT_ShowLevel::SelectedCategory;
    if (!m_Progression.m_Level.Has(category)) return;
    auto& states = m_Progression.m_Level[category].m_LLevelState;
    auto pictures = Content::InFolder<Picture>("Puzzle/" + category);
    bool lastIsDone = false;
    // Goes down each column, while pictures are numbered along the rows: on page 1, column 2, row
    // 1 is picture 6 + 2 + 3 = 11.
    for (int c = 0; c < 3; ++c) for (int r = 0; r < 2; ++r) {
        auto* button = Button({4 * float(c) - 4, 1.5f - 4 * float(r), 0});
        auto i = size_t(ScreenNumber * 6 + c + 3 * r);
        // The flags last from page to page, so a place without a picture must be cleared or it
        // could still count for a combo.
        m_ComboState[c][r] = false;
        button->SetActive(i < pictures.size());
        if (i >= pictures.size()) continue;
        auto& name = pictures[i]->name;
        if (!states.Has(name)) states[name] = c == 0 && r == 0 && ScreenNumber == 0 ? LevelState::Open : LevelState::Close;
        auto& state = states[name];
        // state refers into m_Progression, so a puzzle opened here stays open.
        if (lastIsDone && state != LevelState::Done) state = LevelState::Open;
        lastIsDone = m_ComboState[c][r] = state == LevelState::Done;
        if (name == JustUnlock) {
            if (auto explosion = Content::Load<Template>("RecoNumber/Fx/Explosion")) Copy(explosion, button->Position())->SetLocalScale({0.3f, 0.3f, 0.3f});
            // Cleared so that the explosion comes only once.
            JustUnlock.clear();
        }
        if (auto* thumbnail = button->Below<ThumbnailScript>(true)) thumbnail->SetPicture(pictures[i], state != LevelState::Done);
        if (auto* launch = button->Below<Menus::Puzzle::BT_LaunchPuzzle>(true)) launch->m_PuzzleName = name;
    }
    CheckCombo();
}
void GridDisplayer::CheckCombo()
{
    CheckColumn();
    CheckRow();
}
// Combo marks sit at the middle of their line: rows lie at 1.5 and -2.5, so a column's mark is at
// -0.5.
static void Mark(const char* effect, Vector3 at) { if (auto made = Content::Load<Template>(effect)) Copy(made, at); }
void GridDisplayer::CheckColumn() { for (int c = 0; c < 3; ++c) if (m_ComboState[c][0] && m_ComboState[c][1]) Mark("Puzzle/Fx/ComboVertical", {4 * float(c) - 4, -0.5f, 0}); }
void GridDisplayer::CheckRow() { for (int r = 0; r < 2; ++r) if (m_ComboState[0][r] && m_ComboState[1][r] && m_ComboState[2][r]) Mark("Puzzle/Fx/ComboHorizontal", {0, 1.5f - 4 * float(r), 0}); }

void ThumbnailScript::SetPicture(const std::shared_ptr<Picture>& t2d, bool locked)
{
    m_Locked = locked;
    if (!t2d) return;
    // The longer side becomes 2: a picture of 200 by 100 has a = 2 and c = 0.5, so x is 2 and z is
    // 1.
    float a = float(t2d->Width()) / float(t2d->Height()), c = a > 1 ? 1 / a : 1;
    object().SetLocalScale(Vector3{a * c, 1, c} * 2);      // a surface that lies in x and z
    auto* surface = object().Get<Renderer>();
    if (!surface) return;
    // A material of its own keeps this picture off the other copies of the button.
    surface->material = std::make_shared<Material>();
    surface->material->picture = t2d;
}
void BT::BT_ShowLevel::PointerDown()
{
    // Has to be set before the scene loads, since the new grid reads it as soon as it is created.
    SelectedCategory = m_Category;
    ScLoading::LoadScene("ScMenuLevel");
}
void BT::BT_MenuArrow::PointerDown()
{
    auto* grid = FindFirst<GridDisplayer>();
    // Page 0 is the lower end; on a page past the last picture ShowGrid turns its buttons off.
    if (!grid || grid->ScreenNumber + MoveValue < 0) return;
    grid->ScreenNumber += MoveValue;
    grid->Refresh();
}
namespace BT {
RESETS(BT_ShowLevel::SelectedCategory)
DESCRIBE(BT_ShowLevel, Component) { FIELDS(m_Category) }
DESCRIBE(BT_MenuArrow, Component) { FIELDS(MoveValue) }
}
DESCRIBE(GridDisplayer, Component) { FIELDS(m_BTPrefab, m_Grid, ScreenNumber) }
DESCRIBE(ThumbnailScript, Component) {}
}
