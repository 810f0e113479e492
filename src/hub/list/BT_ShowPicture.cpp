/*
 * Turns a finished page of levels into one framed picture and back. ManualUpdate shows the button
 * and lets it be touched only while IsAllPuzzleDone holds, and a tap makes Action toggle IsZoomed.
 * Action slides the launch buttons between their two stored places while the frame and the medal
 * grow or shrink. What it starts through Run is kept in m_LAction, so that the next toggle can
 * abort it before starting its own.
 */
#include "hub/list/BT_ShowPicture.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core {
using namespace Menus::Puzzle;
using enum InterpolateFct::Equations;
RESETS(BT_ShowPicture::Instance)
static constexpr Vector3 MedalSize{0.92f, 1.045f, 0.5f};

void BT_ShowPicture::Created()
{
    Instance = this;
    // Both start at scale zero, which is also where Action lets them grow from.
    for (auto& o : {m_Cadre, m_Medaille}) if (o) o->SetLocalScale({});
}
bool BT_ShowPicture::IsAllPuzzleDone(int askCat)
{
    auto& list = BT_ListPuzzle::Inst;
    // True as well when there is no list, or when the status list is empty, because all_of finds
    // nothing that contradicts it.
    return !list || std::ranges::all_of(list->GetCurrentCatStatus(askCat), [](auto& s) { return s->m_State == LevelStatus::State::Done; });
}
void BT_ShowPicture::ManualUpdate()
{
    if (Scenes::IsActive("ScQuizz")) return;
    lastShow = IsAllPuzzleDone(-1);
    for (auto* c : object().GetAll<Collider>()) c->SetOn(lastShow);
    auto* picture = object().Below<Renderer>(true);
    if (!picture) return;
    picture->SetOn(lastShow);
    auto colour = m_BTCategories ? m_BTCategories->GetCurrentColor() : Colour{};
    // Half as bright as the page colour, with alpha fixed at 1: (0.8, 0.4, 0.2) becomes (0.4, 0.2,
    // 0.1, 1). The material is touched only when this differs from the last tint.
    Colour half{colour.r / 2, colour.g / 2, colour.b / 2, 1};
    if (half == m_CurrentColor) return;
    picture->OwnMaterial().tint = m_CurrentColor = half;
}
void BT_ShowPicture::OnTouchDown()
{
    Touchable::OnTouchDown();
    Action(!IsZoomed, true);
}

void BT_ShowPicture::Action(bool b, bool doMove)
{
    // The member is emptied before the loop, so nothing an Abort sets off can change the vector
    // being walked.
    for (auto& action : std::exchange(m_LAction, {})) action->Abort();
    IsZoomed = lastState = b;
    SoundMgr::PlaySoundOnCam("Sound/INTRO_Clic", 0.4f);
    auto& list = BT_ListPuzzle::Inst;
    if (!list) return;
    for (auto& slot : list->m_AStar) for (auto& star : slot) if (star) star->SetActive(!b);
    if (doMove && m_Cadre) ScaleMe(*m_Cadre, b ? Vector3{} : Vector3{4.5f, 4.5f, 4.5f}, b ? Vector3{4.5f, 4.5f, 4.5f} : Vector3{}, b ? 1 : 0.3f, QuadEaseOut);
    if (doMove && m_Medaille && !b) ScaleMe(*m_Medaille, MedalSize, {}, 0.3f, QuadEaseOut);
    // The medal waits 1.5 seconds, until the frame (1 second) and the buttons (0.7) have arrived.
    // It then bounces for 1 second, so both sounds come about 2.5 seconds after the tap.
    if (doMove && m_Medaille && b) ScaleMe(*m_Medaille, {}, MedalSize, 1, BounceEaseOut, 1.5f, [] {
        SoundMgr::PlaySoundOnCam("Sound/Mozzle Virgule 2 Lite", 0.4f);
        SoundMgr::PlaySoundOnCam("Sound/MENU_Add_Star", 0.4f);
    });
    if (b) m_LBool.clear();
    for (auto& button : list->m_LBTLaunchPzl) {
        if (!button) continue;
        // An entry is added only for a button that has a tag, so a position in m_LBool is not a
        // slot number.
        if (b && button->m_PinkRoot) {
            m_LBool.push_back(button->m_PinkRoot->IsActive());
            button->m_PinkRoot->SetActive(false);
        }
        if (!doMove) continue;
        auto &level = button->m_PositionAsLevel, &picture = button->m_PositionAsPicture;
        if (b) Goto(button->object(), level, picture, 0.7f, BounceEaseOut);
        else Goto(button->object(), picture, level, 0.7f, QuadEaseInOut);
    }
}
void BT_ShowPicture::Run(Duvorov::Action action)
{
    // Kept for the next toggle to abort. Without a manager nothing would advance the action, so it
    // is aborted at once.
    m_LAction.push_back(action);
    if (auto* actions = NumSceneDirectoryServices::Actions()) actions->Add(action); else action->Abort();
}
void BT_ShowPicture::ScaleMe(SceneObject& o, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations how, float delay, std::function<void()> then)
{
    auto serie = std::make_shared<ActionSerie>();
    if (delay > 0) serie->AddAction(std::make_shared<ActionWait>(delay));
    serie->AddAction(Tween(how, from, to, seconds, [target = Ref<SceneObject>(&o)](Vector3 s) { if (target) target->SetLocalScale(s); }));
    if (then) serie->AddAction(ActionDelegate::AtStart(std::move(then)));
    Run(serie);
}
void BT_ShowPicture::Goto(SceneObject& o, Vector3 from, Vector3 to, float seconds, InterpolateFct::Equations how)
{
    Run(Tween(how, from, to, seconds, [target = Ref<SceneObject>(&o)](Vector3 p) { if (target) target->SetLocalPosition(p); }));
}
// Swells to five times its size and back in one second, then rests for another. The series is
// returned, not passed to Run, so the caller decides when it plays and Action doesn't abort it.
Duvorov::Action BT_ShowPicture::OnAppear()
{
    auto size = object().LocalScale();
    auto serie = std::make_shared<ActionSerie>();
    auto set = [self = Ref<SceneObject>(&object())](Vector3 s) { if (self) self->SetLocalScale(s); };
    serie->AddAction(Tween(SineEaseIn, size, size * 5, 0.5f, set));
    serie->AddAction(Tween(SineEaseOut, size * 5, size, 0.5f, set));
    serie->AddAction(std::make_shared<ActionWait>(1.0f));
    return serie;
}
DESCRIBE(BT_ShowPicture, Touchable) { FIELDS(m_BTCategories, m_Cadre, m_Medaille) }
}
