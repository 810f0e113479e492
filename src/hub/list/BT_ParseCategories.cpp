/*
 * Slides the strip of page tabs and turns the page of levels when another tab comes to the middle.
 * A drag, a tap or Move ends in CenterOn, which sets the tab aimed at and starts a glide;
 * ManualUpdate carries the glide on, and UpdateCategorie then changes the page, the background and
 * the picture. m_CatToGo is the tab aimed at and m_CurrentCategorie the page last turned to, so
 * the two differ while the strip is under way.
 */
#include "hub/list/BT_ParseCategories.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"
#include "engine/objects/Scenes.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/list/BT_ShowPicture.h"
#include <algorithm>
#include <limits>

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
RESETS(BT_ParseCategories::Instance)

void BT_ParseCategories::Start()
{
    Instance = this;
    m_InitialPos = object().LocalPosition();
    if (!m_ListPuzzle) return;
    // The page list has not been through its own Start yet, so the remembered page is read here.
    m_ListPuzzle->ReadCurrentCategory();
    m_CurrentCategorie = m_CatToGo = m_ListPuzzle->m_CurrentCategorie;
    if (!Scenes::IsActive("ScQuizz")) CenterOn_Immediate(m_CurrentCategorie);
}

// ---- moving -----------------------------------------------------------------------------------------------
int BT_ParseCategories::FindNearestSprite(Vector3 TP, float) const
{
    int nearest = -1;
    float best = std::numeric_limits<float>::max();
    for (int i = 0; i < int(m_LSprite.size()); ++i) {
        // A missing tab gets the best distance so far and thus cannot win. With no tab at all the
        // answer is -1, which CenterOn and UpdateCategorie ignore.
        float distance = m_LSprite[size_t(i)] ? Distance(m_LSprite[size_t(i)]->object().Position(), TP) : best;
        if (distance < best) { best = distance; nearest = i; }
    }
    return nearest;
}
static Vector3 Middle(const SceneObject& strip) { return strip.Parent() ? strip.Parent()->Position() : Vector3{}; }
int BT_ParseCategories::Nearest() const { return FindNearestSprite(Middle(object()), 0); }
void BT_ParseCategories::CenterOn_Immediate(int which)
{
    if (m_LSprite.size() < 2 || !m_LSprite[0] || !m_LSprite[1]) return;
    float apart = m_LSprite[1]->object().LocalPosition().x - m_LSprite[0]->object().LocalPosition().x;
    auto at = object().LocalPosition();
    m_ActMove = nullptr;
    // Counts on evenly spaced tabs with the first at the strip's origin: 3 apart at scale 1, tab 2
    // puts the strip at -6.
    object().SetLocalPosition({-float(which) * apart * object().LocalScale().x, at.y, at.z});
    m_CatToGo = which;
    ChangeFond(which);
    ShowOnlyText(which);
}
void BT_ParseCategories::CenterOn(int which, float SpeedX)
{
    if (which < 0 || which >= int(m_LSprite.size()) || !m_LSprite[size_t(which)]) return;
    m_CatToGo = which;
    auto at = object().Position();
    // With the strip at 2, the middle at 0 and the tab at 6, the strip goes to -4, which brings
    // the tab to 0.
    float target = at.x + Middle(object()).x - m_LSprite[size_t(which)]->object().Position().x;
    // For a way of -6, a speed of -3 gives 0.25 and is raised to 0.5, while -0.5 gives 1.5 and is
    // cut to 1. Speed 0 would divide by zero, so it takes a small value that ends up as 0.5.
    float seconds = SpeedX != 0 ? (target - at.x) / SpeedX * 0.125f : 0.01f;
    m_ActMove = std::make_shared<ActionInterpolateVec>(InterpolateFct::Equations::QuadEaseOut, Vector2{at.x, at.y}, Vector2{target, at.y}, std::clamp(seconds, 0.5f, 1.0f));    // no creeping after a gentle let-go
    m_ActMove->StartAction();
    ShowOnlyText(which);
}
static bool GameIsSeen()                                   // it keeps its page
{
    using enum IBT_Tirette::State;
    auto& curtain = IBT_Tirette::Instance;
    return curtain && curtain->m_State != Down && curtain->m_State != GoingDown;
}
void BT_ParseCategories::Move(int offset)
{
    if (!CanMove(offset) || GameIsSeen()) return;
    if (m_ListPuzzle) m_ListPuzzle->AbortActMgr();
    // Counts from the tab aimed at, not the page shown, so two quick steps go two tabs on.
    CenterOn(std::clamp(m_CatToGo + offset, 0, int(m_LSprite.size()) - 1), 0);
}
void BT_ParseCategories::RefreshCat(int which)
{
    CenterOn(which, 1000);
    // Set at once, so UpdateCategorie finds nothing to do when the glide arrives; turning the page
    // is left to the caller.
    m_CurrentCategorie = which;
}
void BT_ParseCategories::ManualUpdate()
{
    if (m_ActMove) Glide();
    KeepClearOfButtons();
    PlaceFineBackground();
    if (m_FondSprite && m_FondSprite->picture) ResizeSpriteToScreen(*m_FondSprite);
}
void BT_ParseCategories::KeepClearOfButtons()
{
    auto covers = [](const Ref<SceneObject>& button, const Bounds& tab) {
        auto* drawn = button && button->IsActiveInTree() ? button->Below<Renderer>() : nullptr;
        if (!drawn || !drawn->IsOn()) return false;
        auto box = drawn->WorldBounds();
        return box.min.x < tab.max.x && tab.min.x < box.max.x && box.min.y < tab.max.y && tab.min.y < box.max.y;
    };
    for (int i = 0; i < int(m_LSprite.size()); ++i) {
        auto& tab = m_LSprite[size_t(i)];
        // The tab aimed at stays visible even under a button; the others vanish while an active,
        // drawn button overlaps them. Edges that merely touch do not count.
        if (tab) tab->SetOn(i == m_CatToGo || std::ranges::none_of(m_LButtons, [&](auto& b) { return covers(b, tab->WorldBounds()); }));
    }
}
void BT_ParseCategories::Glide()
{
    bool goesOn = m_ActMove->Update_LL();
    auto at = object().Position();
    object().SetPosition({m_ActMove->GetValue().x, at.y, at.z});
    // The glide works on the world x alone; y and z go back to the local values noted at the
    // start, so the strip cannot drift off its line.
    object().SetLocalPosition({object().LocalPosition().x, m_InitialPos.y, m_InitialPos.z});
    if (!goesOn) {
        m_ActMove = nullptr;
        // The page normally turns in the second half of the glide, once the goal is the nearest
        // tab; this call catches a glide that ends before that.
        UpdateCategorie(Nearest());
    } else if (m_ActMove->GetProgression() > 0.5f && Nearest() == m_CatToGo) UpdateCategorie(m_CatToGo);
}
void BT_ParseCategories::UpdateCategorie(int _cat)
{
    // Glide calls this again in each frame of its second half, so the same page must not be loaded
    // anew.
    if (_cat < 0 || _cat == m_CurrentCategorie) return;
    m_CurrentCategorie = _cat;
    if (auto& list = BT_ListPuzzle::Inst) {
        list->SetCurrentCategory(_cat);
        list->SetCategorie(_cat, true);
    }
    ChangeFond(_cat);
    auto& picture = BT_ShowPicture::Instance;
    if (!picture) return;
    if (picture->IsZoomed && BT_ShowPicture::IsAllPuzzleDone(_cat)) picture->Action(true, false);
    else if (picture->lastState) picture->Action(false, true);
}

// ---- the finger ------------------------------------------------------------------------------------------
Vector3 BT_ParseCategories::Finger() const
{
    auto* camera = Camera::Main();
    auto at = GetMyTouchPosition();
    // The depth is the distance from camera to strip, so the point lies in the plane of the strip
    // and can be compared with its tabs.
    return camera ? camera->ScreenToWorld({at.x, at.y, std::abs(camera->object().Position().z - object().Position().z)}) : Vector3{};
}
void BT_ParseCategories::OnTouchDown()
{
    Touchable::OnTouchDown();
    m_ActMove = nullptr;                                   // the finger holds it
    m_IsHold = false;
    m_SpeedX = 0;
    m_MouseAtStartDrag = Finger();
    m_CategoriesAtStartDrag = m_CategoriesLastFrame = object().Position();
}
void BT_ParseCategories::OnTouchOver()                     // not the base's, for which every touch holds at once
{
    m_TouchOver();
    float offset = Finger().x - m_MouseAtStartDrag.x;
    // Once set it stays set until the touch ends, so a finger that comes back to where it began
    // still counts as a drag. The strip follows even below this distance.
    if (std::abs(offset) > m_DistTouchOver) m_IsHold = true;
    auto at = object().Position();
    object().SetPosition({m_CategoriesAtStartDrag.x + offset, at.y, at.z});
    float frame = FrameDuration();
    m_SpeedX = frame > 0 ? (object().Position().x - m_CategoriesLastFrame.x) / frame : 0;
    m_CategoriesLastFrame = object().Position();
}
void BT_ParseCategories::OnTouchUp()
{
    // Noted before the base handler runs, so that whatever it does to m_IsHold does not turn a
    // drag into a tap.
    bool wasDrag = m_IsHold;
    Touchable::OnTouchUp();
    if (GameIsSeen()) return CenterOn(m_CatToGo, 0);
    if (!wasDrag) return OnClic();
    auto* camera = Camera::Main();
    auto from = Middle(object());
    if (camera) from.x = camera->object().Position().x;
    // A throw looks ahead by the square of its speed, against the movement: at -30 the strip runs
    // left, and the tab nearest to 10 right of the middle is chosen.
    CenterOn(FindNearestSprite(from + Vector3{m_SpeedX * std::abs(m_SpeedX) / -90, 0, 0}, m_SpeedX), m_SpeedX);
}
void BT_ParseCategories::OnClic()
{
    if (m_ListPuzzle) m_ListPuzzle->AbortActMgr();
    CenterOn(FindNearestSprite(Finger(), 0), 0);
}

// ---- colours and backgrounds ------------------------------------------------------------------------------
Colour BT_ParseCategories::GetCurrentColor() const
{
    auto& mode = ILevelMode::Instance;
    if (IGooseBoard::Instance || (mode && mode->Kind() != LevelStatus::GameType::Puzzle)) return SWF_Ball::getColor(m_CatToGo + 1);
    auto tab = m_CatToGo >= 0 && m_CatToGo < int(m_LSprite.size()) ? m_LSprite[size_t(m_CatToGo)] : nullptr;
    return tab ? tab->colour : Colour{};
}
void BT_ParseCategories::ShowOnlyText(int x)
{
    for (int i = 0; i < int(m_LSprite.size()); ++i) {
        auto& tab = m_LSprite[size_t(i)];
        auto* name = tab ? tab->object().Below<TextLabel>(true) : nullptr;
        if (!name) continue;
        name->SetOn(i == x);
        if (i == x) name->colour = tab->colour;
    }
}
void BT_ParseCategories::PlaceFineBackground()
{
    auto* camera = Camera::Main();
    if (!m_FondFin || !camera) return;
    float o = camera->size, a = camera->Aspect();
    auto eye = camera->object().Position();
    m_FondFin->object().SetLocalScale({o * a * 2, o * 2, 1});
    if (m_FondGrain) m_FondGrain->object().SetLocalScale({1 / a, 1, 1});
    m_FondFin->object().SetPosition({eye.x, eye.y, 39});
}
// Page 0 gives Fond/01 and page 7 Fond/08, while page 8 borrows Fond/07.
static std::string Background(int page) { return Format("Fond/{0:00}", page == 8 ? 7 : page + 1); }        // there is no ninth
void BT_ParseCategories::LoadNeighbours(int which)
{
    near.clear();
    for (int page : {which + 1, which - 1}) {
        auto picture = page >= 0 && page < int(m_LSprite.size()) ? Content::Load<Picture>(Background(page)) : nullptr;
        if (!picture) continue;
        near.push_back(picture);
        DrawAhead(picture, float(Screen::Height()) * float(picture->Width()) / float(picture->Height()));
    }
}
void BT_ParseCategories::ChangeFond(int which)
{
    if (!m_FondSprite) return;
    auto path = Background(which);
    auto fine = Content::Load<Picture>(path + "F");
    if (m_FondFin) m_FondFin->SetOn(fine != nullptr);
    // With both renderers there, exactly one is on: the fine one if its picture exists, else the
    // plain one.
    m_FondSprite->SetOn(!fine || !m_FondFin);
    if (fine && m_FondFin) {
        PlaceFineBackground();
        m_FondFin->OwnMaterial().picture = fine;
        return;
    }
    m_FondSprite->picture = Content::Load<Picture>(path);
    if (m_FondSprite->picture) ResizeSpriteToScreen(*m_FondSprite);
    LoadNeighbours(which);
}
void BT_ParseCategories::ResizeSpriteToScreen(SpriteRenderer& sprite)
{
    auto* camera = Camera::Main();
    if (!camera || !sprite.picture) return;
    auto size = sprite.picture->WorldSize();
    // A picture of 16 by 8 on a square screen shows half its width, from 0.25 to 0.75,
    // undistorted. On a screen wider than the picture all of it is used and stretched sideways to
    // fill.
    float width = std::min(1.0f, float(Screen::Width()) / float(Screen::Height()) * size.y / size.x);      // a narrow screen shows its middle
    sprite.part = {(1 - width) / 2, 0, width, 1};
    auto eye = camera->object().LocalPosition();
    float height = camera->size * 2;
    sprite.object().SetLocalPosition({eye.x, eye.y, 50});
    sprite.object().SetLocalScale({height / float(Screen::Height()) * float(Screen::Width()) / (size.x * width), height / size.y, 1});
}
DESCRIBE(BT_ParseCategories, Touchable)
{
    // The order -30 lies before the page list's -20, so Start here may count on what the list does
    // in Created, but not on its Start.
    FIELDS(m_LSprite, m_LButtons, m_ListPuzzle, m_DistTouchOver, m_FondSprite, m_FondFin, m_FondGrain)
    START_ORDER(-30)
}
}
