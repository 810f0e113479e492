/*
 * Tints the arrows, level pictures and backgrounds of the level list in the colour of the page
 * shown. The components poll for it instead of being told: Wear takes the colour from the strip
 * and compares it with what its caller last wore, so that a material is touched only on a change.
 * The arrows also turn the pages through that strip, and are switched off when it can't move their
 * way.
 */
#include "hub/list/PageColours.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/base/Clock.h"
#include "engine/bodies/Physics.h"
#include "engine/objects/Scenes.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ParseCategories.h"

namespace Veltrix::Duvorov::Core {
using namespace Menus::Puzzle;

// The tint of half a colour draws it in full
static void Wear(Renderer* renderer, const Ref<BT_ParseCategories>& strip, Colour& worn, float alpha)
{
    if (!renderer || !strip) return;
    auto colour = strip->GetCurrentColor();
    Colour half{colour.r / 2, colour.g / 2, colour.b / 2, alpha};
    // SetColorCategory starts with an alpha of 0 and asks for 0.15625, so its first call gets past
    // this test and sets the tint.
    if (half == worn) return;
    renderer->OwnMaterial().tint = worn = half;
}
namespace BT {
void BT_LevelMenuArrow::Created()
{
    OriScale = object().LocalScale();
    OriPos = object().LocalPosition();
    Launch();
}
void BT_LevelMenuArrow::Launch() { StartTime = Now(); }
void BT_LevelMenuArrow::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (m_BTCategories) m_BTCategories->Move(m_offset);
    SoundMgr::PlaySoundOnCam("Sound/MENU_Button", 0.4f);
}
void BT_LevelMenuArrow::ManualUpdate()
{
    bool leads = m_BTCategories && m_BTCategories->CanMove(m_offset);
    for (auto* c : object().GetAll<Collider>()) c->SetOn(leads);
    auto* picture = object().Below<Renderer>(true);
    if (picture) picture->SetOn(leads);
    Wear(picture, m_BTCategories, m_CurrentColor, 1);
    if (StartTime >= 0) Nod();
}
void BT_LevelMenuArrow::Nod()
{
    // Counts nods since Launch: at 0.7 s each, the arrow moves for 1.4 s, rests until 3.5 s and
    // starts again. Halfway through a nod q is 0.5 and the way back begins, so the shift peaks at
    // 0.5 * 0.3 = 0.15 towards the side of m_offset.
    float a = (Now() - StartTime) / m_Duration, part = a - std::floor(a);
    if (a <= 2) {
        float q = InterpolateFct::QuadEaseInOut(part, 0, 1, 1);
        object().SetLocalPosition({OriPos.x + (part < 0.5f ? q : 1 - q) * float(m_offset) * 0.3f, OriPos.y, OriPos.z});
    } else if (a > 5) Launch();
}
}
void VignetteAutoColor::Created() { vignetteRenderer = object().Get<Renderer>(); }
void VignetteAutoColor::Frame()
{
    auto& list = BT_ListPuzzle::Inst;
    auto* parent = object().Parent();
    auto* button = parent ? parent->Get<BT_LaunchPuzzle>() : nullptr;
    if (!list || !button || !vignetteRenderer || Scenes::IsActive("ScQuizz")) return;
    auto s = list->GetStatus(button->m_PuzzleName);
    // A level without a status counts as not closed and gets the default colour.
    bool isClosed = s && s->m_State == LevelStatus::State::Closed;
    auto colour = isClosed ? SWF_Ball::getColor(list->m_CurrentCategorie + 1) : Colour{};
    colour.a = 1;
    auto& material = vignetteRenderer->material;
    if (!material || !(material->colour == colour)) vignetteRenderer->OwnMaterial().colour = colour;
}
void SetColorCategory::Frame() { Wear(object().Get<Renderer>(), m_BTCategories, m_CurrentColor, 0.15625f); }

namespace BT { DESCRIBE(BT_LevelMenuArrow, Touchable) { FIELDS(m_BTCategories, m_offset, m_Duration) } }
DESCRIBE(VignetteAutoColor, Component) {}
DESCRIBE(SetColorCategory, Component) { FIELDS(m_BTCategories) }
}
