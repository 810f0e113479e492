/*
 * Switches, panel buttons, a question form and a busy display for the scene. The switches mostly
 * set other objects active or inactive, and those built on Touchable call its own handler first,
 * so that its drag flag and callbacks keep working. PromiseSpinner wraps an asynchronous
 * operation: it starts the spinner, waits, shows a text for a failure, stops the spinner and
 * passes the failure on.
 */
#include "foundation/widgets/Controls.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov {
RESETS(BT_EnablerSwitcher::Instance)

// ---- switches -----------------------------------------------------------------------------------------
void Checkbox::PointerDown()
{
    // Clears every box below the parent, this one included, so its own value has to be set
    // afterwards.
    if (auto* group = object().Parent()) for (auto* box : group->AllBelow<Checkbox>()) box->m_Value = false;
    m_Value = true;
}
void Checkbox::Frame()
{
    auto* drawn = object().Get<Renderer>();
    auto& picture = m_Value ? m_Checked : m_Unchecked;
    // A sprite carries its picture itself; another renderer gets it through its own material.
    if (auto* sprite = dynamic_cast<SpriteRenderer*>(drawn)) sprite->picture = picture;
    else if (drawn) drawn->OwnMaterial().picture = picture;
}
void MultiToogle::Refresh()
{
    if (m_LToogle.empty() || !m_Toogle) return;
    // With the main toggle set, the listed ones go off. With it off, the first one goes on, unless
    // an empty choice is allowed.
    if (m_Toogle->IsSet()) { for (auto& t : m_LToogle) if (t) t->Set(false); }
    else if (!m_Enableempty && m_LToogle.front()) m_LToogle.front()->Set(true);
}
void BT_EnablerSwitcher::Clic(bool b)
{
    state = b;
    for (auto& o : m_LGo) if (o) o->SetActive(b);
}
void BT_ActiveGO::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (m_GoToActive) m_GoToActive->SetActive(m_Active);
}
void BT_OpenPanel::PointerUp() { if (m_Panel) m_Panel->SetActive(!isDestroyer); }
void BT_OpenPanel::ClosePanel() { if (m_Panel) m_Panel->SetActive(false); }
void HideMap::OnTouchDown()
{
    Touchable::OnTouchDown();
    // Only the drawing is switched off; the map's objects stay active.
    if (auto* map = Find("MAP")) for (auto* drawn : map->AllBelow<MeshRenderer>()) drawn->SetOn(false);
}
void HideDecor::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (auto* quad = Find("QuadDecor")) if (auto* drawn = quad->Get<MeshRenderer>()) drawn->SetOn(false);
    if (auto* scale = Find("Graduation")) scale->SetActive(false);
}
FormQuestion* FormQuestion::Create(const std::string& message)
{
    auto* form = Copy(Content::Load<Template>("Prefab/Form_Question"))->Below<FormQuestion>();
    if (form && form->m_Message) form->m_Message->text = message;
    return form;
}

// ---- busy --------------------------------------------------------------------------------------------------
void Spinner::Active(bool value)
{
    // Set before the calls below, so that a listener already reads the new state.
    m_IsActive = value;
    for (auto& part : {m_BackGround, m_Spinner, m_ButtonCancel}) if (part) part->SetActive(value);
    CallAll(value ? m_CallBackStart : m_CallBackEnd, this);
}
// Turns by the physics step, so its speed does not depend on how many frames are drawn.
void Spinner::PhysicsStep() { if (m_Spinner) m_Spinner->SetRotation({0, 0, m_Spinner->Angle() + 30}); }

Task<> PromiseSpinner::SpinAround(std::function<Task<>()> operation, ToMessage errorToMessage)
{
    // Copied before the wait, because this object may be gone when the operation ends. Nothing
    // after the wait uses its members.
    auto box = m_ErrorMessage;
    auto spinner = m_Spin;
    if (spinner) spinner->Active(true);
    std::exception_ptr failure;
    // The failure is kept rather than passed on at once, so that the spinner is stopped on both
    // paths before the caller sees it.
    try { co_await operation(); } catch (...) { failure = std::current_exception(); }
    // A temporary object without a spinner does the reporting, on the copied box.
    if (failure) PromiseSpinner(box.get(), nullptr).FailCallback(failure, errorToMessage);
    if (spinner) spinner->Active(false);
    if (failure) std::rethrow_exception(failure);
}
void PromiseSpinner::FailCallback(std::exception_ptr failure, const ToMessage& errorToMessage)
{
    auto message = errorToMessage(failure);
    // An empty text means that the failure is not shown; SpinAround still rethrows it.
    if (!message.empty() && m_ErrorMessage) m_ErrorMessage->DisplayMessage(message, 2);
}
DESCRIBE(Checkbox, Component) { FIELDS(m_Checked, m_Unchecked, m_Value) }
DESCRIBE(MultiToogle, Component) { FIELDS(m_Toogle, m_LToogle, m_Enableempty) METHOD(Refresh) }
DESCRIBE(BT_EnablerSwitcher, Component) { FIELDS(m_LGo, state) }
DESCRIBE(BT_ActiveGO, Touchable) { FIELDS(m_GoToActive, m_Active) }
DESCRIBE(BT_OpenPanel, Component) { FIELDS(m_Panel, isDestroyer) METHOD(ClosePanel) }
DESCRIBE(HideMap, Touchable) {}
DESCRIBE(HideDecor, Touchable) {}
DESCRIBE(FormQuestion, Component) { FIELDS(m_Message, m_BTOk, m_BTCancel) }
DESCRIBE(Spinner, Component) { FIELDS(m_BackGround, m_Spinner, m_ButtonCancel, m_CallBackStart, m_CallBackEnd) }
}
