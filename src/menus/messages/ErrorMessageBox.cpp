/*
 * Shows a message by queueing three actions in m_ActMgr: slide down, wait, slide back up. Frame
 * has to keep updating m_ActMgr, or nothing moves.
 */
#include "menus/messages/ErrorMessageBox.h"
#include "foundation/actions/Tweens.h"

namespace Veltrix::Duvorov::Core::Menus::Intro {
constexpr float Above = 3;                                 // where it waits, out of sight

void ErrorMessageBox::Created()
{
    textManager = Services().TryGet<Localization::TextManager>();
    m_ActMgr.Start();
}
Action ErrorMessageBox::Slide(float from, float to)
{
    return Tween(InterpolateFct::Equations::QuadEaseIn, from, to, 0.25f, [this](float y) { if (m_Root) m_Root->SetLocalPosition({0, y, 0}); });
}
void ErrorMessageBox::DisplayMessage(const std::string& message, float timer)
{
    IsShowing = true;
    // Finishes what an earlier message still had queued, so that two series don't move m_Root at
    // once. With a timer of 2 the new one takes 0.25 + 2 + 0.25 seconds.
    m_ActMgr.ToTheEnd();
    if (m_Text && textManager) m_Text->text = textManager->Get(message);
    auto show = std::make_shared<ActionSerie>();
    show->AddAction(Slide(Above, 0));
    show->AddAction(std::make_shared<ActionWait>(timer));
    show->AddAction(Slide(0, Above));
    m_ActMgr.Add(show);
    if (m_background) m_background->SetActive(true);
}
void ErrorMessageBox::Hide()
{
    IsShowing = false;
    // The slide back up goes with the queue, so the root is put there by hand.
    m_ActMgr.Clear();
    if (m_Root) m_Root->SetLocalPosition({0, Above, 0});
}
DESCRIBE(ErrorMessageBox, Component, IErrorMessageBox) { FIELDS(m_Root, m_background, m_Text) METHOD(Hide) }
}
