/*
 * Leafs through a stack of cards. Init puts the first active card in the middle and the rest
 * behind it at m_Right. Next and Prec both go through Step, which finishes the move under way and
 * then queues one that sends the current card to one side and fetches the front card from the
 * other. The stacks and m_Current change while that move plays, not when it is queued. PannelSwipe
 * turns a drag into at most one step per touch, for the arrows and the swipe area alike.
 */
#include "menus/parents/AddPannel.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Tweens.h"
#include "menus/CameraFit.h"

namespace Veltrix::Duvorov::Core {
using enum InterpolateFct::Equations;
constexpr float RightAngle = 310, LeftAngle = 50;          // of cards that lie behind, about the x axis

// Falls off quickly: about 0.27 for place 0, 0.10 for place 1, 0.04 for place 2.
static float AlphaBehind(size_t place) { return 2 / std::exp(float(place) + 2); }
static void SetAlpha(const Ref<SpriteRenderer>& picture, float alpha) { if (picture) picture->colour.a = alpha; }
static SpriteRenderer* PictureOf(BT_AddPannel& panel) { return panel.m_Root ? panel.m_Root->Get<SpriteRenderer>() : nullptr; }

void BT_AddPannel::Frame()
{
    auto* picture = PictureOf(*this);
    // Words vanish at a picture alpha of 0.3 and below, so even the nearest card behind, at 0.27,
    // shows none. At 0.65 they are half visible, at 1 fully. A card without a picture keeps its
    // words.
    float legible = picture ? std::max(0.0f, (picture->colour.a - 0.3f) / 0.7f) : 1;
    for (auto* words : object().AllBelow<TextLabel>()) words->colour.a = legible;
}
DESCRIBE(BT_AddPannel, Component) { FIELDS(m_Root) }

// ---- the stack ---------------------------------------------------------------------------------------------------
void AddPannel::Start()
{
    Init();
    m_ActMgr.Start();
}
void AddPannel::ShowArrows(bool on) { for (auto& arrow : {m_BTLeft, m_BTRight}) if (arrow) arrow->SetActive(on && !m_LBtAdd.empty()); }
void AddPannel::Init()
{
    m_LBtAddLeft.clear();
    m_LBtAddRight.clear();
    m_Current = nullptr;
    // Goes before ShowArrows, which hides the arrows when no card is left.
    std::erase_if(m_LBtAdd, [](auto& panel) { return !panel || !panel->object().IsActiveInTree(); });
    ShowArrows(true);
    for (size_t k = 0; k < m_LBtAdd.size(); ++k) {
        auto& panel = *m_LBtAdd[k];
        auto& anchor = k == 0 ? *m_Center : *m_Right;
        // The second card sits exactly at m_Right, the third one unit lower and one further back,
        // and so on. ShiftStacks moves cards by the same unit.
        float behind = k == 0 ? 0 : float(k) - 1;
        panel.object().SetPosition(anchor.Position() + Vector3{0, -behind, behind});
        panel.object().SetRotation(anchor.Rotation());
        if (auto* picture = PictureOf(panel)) picture->colour = {1, 1, 1, k == 0 ? 1 : AlphaBehind(k - 1)};
        if (k == 0) m_Current = &panel; else m_LBtAddRight.emplace_back(&panel);
    }
}
void AddPannel::Next() { Step(m_LBtAddRight, *m_Left, -1); }
void AddPannel::Prec() { Step(m_LBtAddLeft, *m_Right, 1); }
void AddPannel::Step(Stack& from, SceneObject& to, int v)
{
    // Must come before the stacks are read: the running move changes them and m_Current as it
    // plays, so a quick second tap would otherwise start from the old order.
    m_ActMgr.ToTheEnd();
    // At either end of the stack there is nothing to fetch, and the current card stays.
    if (from.empty() || !m_Current) return;
    auto& leaving = *m_Current;
    auto step = std::make_shared<ActionParallel>();
    step->AddAction(ComputeAction(leaving, to, v));
    step->AddAction(ComputeAction(*from.front(), *m_Center, 0));
    // Lasts 0.35 s against 0.25 s for the move, whose own fade goes to 1. Where both reach the
    // same picture, this one has the last word and leaves it at 0.27.
    if (leaving.m_Root) step->AddAction(ComputeColorAct(*leaving.m_Root, {1, 1, 1, 1}, {1, 1, 1, AlphaBehind(0)}));
    m_ActMgr.Add(step);
}

// ---- moves -------------------------------------------------------------------------------------------------------
Action AddPannel::ComputeAction(SceneObject& go, Vector3 p, float yRot, float alpha)
{
    auto turned = go.Rotation();
    // yRot is the angle about the x axis. From 0 to 310 the turn runs from 360 down to 310, and
    // from 310 to 0 it runs up to 360: 50 degrees each time instead of 310.
    float a = turned.x < 1 && yRot > 180 ? 360 : turned.x, b = a > 180 && yRot < 180 ? 360 : yRot;    // never the long way round
    auto move = std::make_shared<ActionParallel>();
    move->AddAction(Tween(QuadEaseIn, go.Position(), p, 0.25f, [o = Ref<SceneObject>(&go)](Vector3 at) { if (o) o->SetPosition(at); }));
    move->AddAction(Tween(QuadEaseIn, a, b, 0.25f, [o = Ref<SceneObject>(&go), turned](float x) { if (o) o->SetRotation({x, turned.y, turned.z}); }));
    if (auto* picture = go.Below<SpriteRenderer>())
        move->AddAction(Tween(QuadEaseIn, picture->colour.a, alpha, 0.25f, [o = Ref<SpriteRenderer>(picture)](float now) { SetAlpha(o, now); }));
    return move;
}
Action AddPannel::ComputeColorAct(SceneObject& go, Colour from, Colour to)
{
    return Tween(QuadEaseIn, from, to, 0.35f, [o = Ref<SpriteRenderer>(go.Get<SpriteRenderer>())](Colour now) { if (o) o->colour = now; });
}
// Those of its own stack come nearer, the others make room
Action AddPannel::ShiftStacks(BT_AddPannel& leaving)
{
    auto shift = std::make_shared<ActionParallel>();
    // Takes the card out of its stack first, so the loops below don't move it along with the
    // others.
    bool fromRight = std::erase(m_LBtAddRight, &leaving) > 0, fromLeft = std::erase(m_LBtAddLeft, &leaving) > 0;
    // The card leaving the middle is in neither stack, so for it nothing shifts.
    if (!fromRight && !fromLeft) return shift;
    auto move = [&](Stack& stack, Vector3 by, float angle) {
        for (size_t i = 0; i < stack.size(); ++i) if (stack[i]) shift->AddAction(ComputeAction(stack[i]->object(), stack[i]->object().Position() + by, angle, AlphaBehind(i)));
    };
    move(m_LBtAddRight, fromRight ? Vector3{0, 1, -1} : Vector3{0, -1, 1}, RightAngle);
    move(m_LBtAddLeft, fromLeft ? Vector3{0, -1, -1} : Vector3{0, 1, 1}, LeftAngle);
    return shift;
}
Action AddPannel::ComputeAction(BT_AddPannel& bt, SceneObject& toGo, int v)
{
    auto serie = std::make_shared<ActionSerie>();
    // Wrapped in a function so that the shift is worked out when the series plays, not while Step
    // is still building it.
    serie->AddAction(std::make_shared<ActionInsertAction>([this, &bt] { return ShiftStacks(bt); }));
    serie->AddAction(ComputeAction(bt.object(), toGo.Position(), toGo.Rotation().x, 1));
    // Follows the move in the series: until then the travelling card is in neither stack. It goes
    // in at the front because the nearest card comes first.
    serie->AddAction(ActionDelegate::AtStart([this, &bt, v] {
        if (v == 0) m_Current = &bt;
        else { auto& stack = v < 0 ? m_LBtAddLeft : m_LBtAddRight; stack.emplace(stack.begin(), &bt); }
    }));
    return serie;
}
DESCRIBE(AddPannel, Component) { FIELDS(m_LBtAdd, m_Center, m_Left, m_Right, m_BTLeft, m_BTRight) }

// ---- fingers -----------------------------------------------------------------------------------------------------
static void Step(AddPannel* pannel, int sens) { if (pannel) sens >= 1 ? pannel->Next() : pannel->Prec(); }

void PannelSwipe::Begin()
{
    m_UpdateDrag = true;
    m_startDragPos = m_currenDragPos = PointerInView();
    m_NextDone = false;
}
int PannelSwipe::Update()
{
    using enum TouchManager::TouchState;
    auto state = TouchManager::CurrentState;
    if (state == ClickUp || state == None) m_UpdateDrag = false;
    // Stays 0 after a swipe has been reported, until Begin is called for the next touch.
    if (!m_UpdateDrag || state != Drag) return 0;
    m_currenDragPos = PointerInView();
    // Smaller movements count as a trembling finger, which leaves a tap a tap.
    if (Distance(m_currenDragPos, m_startDragPos) <= 0.005f) return 0;
    // From y 0.40 to 0.42 gives 1 and leads to Next, down to 0.38 gives -1 and leads to Prec. A
    // purely sideways drag counts as up.
    int way = m_currenDragPos.y >= m_startDragPos.y ? 1 : -1;
    m_startDragPos = m_currenDragPos;
    m_NextDone = true;
    m_UpdateDrag = false;
    return way;
}

void BT_AddNextPrec::Next() { Step(m_Ctrl.get(), m_Sens); }
void BT_AddNextPrec::OnTouchDown()
{
    Touchable::OnTouchDown();
    swipe.Begin();
}
void BT_AddNextPrec::OnTouchUp()
{
    Touchable::OnTouchUp();
    // A swipe has already turned a card during this touch. Without the check, lifting the finger
    // would turn a second one.
    if (m_AllowClick && !swipe.m_NextDone) Next();
}
void BT_AddNextPrec::Frame()
{
    Touchable::Frame();
    if (int way = swipe.Update()) Step(m_Ctrl.get(), way);
}
DESCRIBE(BT_AddNextPrec, Touchable) { FIELDS(m_Ctrl, m_Sens, m_AllowClick) }

void AddPanel_Drag::Next() { Step(m_Ctrl.get(), m_Sens); }
// The touch begins on m_Tch, but the drag is followed in Frame of this component.
void AddPanel_Drag::Created() { if (m_Tch) m_Tch->m_TouchDown += [this] { swipe.Begin(); }; }
void AddPanel_Drag::Frame() { if (int way = swipe.Update()) Step(m_Ctrl.get(), way); }
DESCRIBE(AddPanel_Drag, Component) { FIELDS(m_Ctrl, m_Tch, m_Sens) }
}
