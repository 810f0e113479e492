/*
 * Puts up a question with two buttons and passes the number of the chosen one to a callback.
 * Create gives an inactive form, one of the OpenQuestion calls shows it, and a FormAnswer button
 * ends it through OnClicButtonAnswer.
 */
#include "menus/messages/Form_Question.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "foundation/touch/TouchManager.h"

namespace Veltrix::Duvorov::Core::Menus::Util {
Form_Question* Form_Question::Create()
{
    auto* form = Copy(Content::Load<Template>("Prefab/Form_Question"))->Below<Form_Question>();
    if (auto* camera = Camera::Main()) form->object().SetPosition(camera->object().Position() + Vector3{0, 0, 1});
    form->object().SetActive(false);
    return form;
}
void Form_Question::OpenQuestion()
{
    object().SetActive(true);
    blocksInput = TouchManager::m_BlockInput = true;
}
void Form_Question::OpenQuestion(const std::string& Text, const std::string& TextAnswer0, const std::string& TextAnswer1, ReceiveAnswer callback)
{
    if (m_Text) m_Text->text = Text;
    if (m_TextAnswer0) m_TextAnswer0->text = TextAnswer0;
    if (m_TextAnswer1) m_TextAnswer1->text = TextAnswer1;
    m_ReceiveAnswer = std::move(callback);
    object().SetActive(true);
}
void Form_Question::OnClicButtonAnswer(int WhichAnswer)
{
    // Lifts the block only if this form set it: the overload with texts doesn't block, so a block
    // set elsewhere survives its answer.
    if (std::exchange(blocksInput, false)) TouchManager::m_BlockInput = false;
    object().SetActive(false);
    // Called through a copy, because a callback that opens the next question replaces
    // m_ReceiveAnswer while it is still running.
    if (auto tell = m_ReceiveAnswer) tell(WhichAnswer);    // who may ask the next question at once
}
// Ends the question without an answer: the callback isn't told.
void Form_Question::Close(bool destroy)
{
    blocksInput = TouchManager::m_BlockInput = false;
    object().SetActive(false);
    if (destroy) Destroy(&object());
}
DESCRIBE(Form_Question, Component) { FIELDS(m_Text, m_TextAnswer0, m_TextAnswer1, m_BTOk, m_BTCancel) METHOD(OnClicButtonAnswer) }

void FormAnswer::PointerUp() { if (m_Form) m_Form->OnClicButtonAnswer(m_Answer); }
DESCRIBE(FormAnswer, Component) { FIELDS(m_Form, m_Answer) }
}
