#pragma once
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov::Core::Menus::Util {
// Asks something that has two answers, in front of everything else
class Form_Question : public Component {
    DESCRIBED(Form_Question)
public:
    using ReceiveAnswer = std::function<void(int)>;
    Ref<TextLabel> m_Text, m_TextAnswer0, m_TextAnswer1;
    Ref<SceneObject> m_BTOk, m_BTCancel;
    ReceiveAnswer m_ReceiveAnswer;

    static Form_Question* Create();                        // closed
    void OpenQuestion();                                   // nothing else can be touched until it is answered or closed
    void OpenQuestion(const std::string& Text, const std::string& TextAnswer0, const std::string& TextAnswer1, ReceiveAnswer callback);
    void Close(bool destroy);
    void OnClicButtonAnswer(int WhichAnswer);
private:
    bool blocksInput = false;
};
// One of its buttons. It hears the pointer, which reaches it while all that can be touched is blocked.
class FormAnswer : public Component {
    DESCRIBED(FormAnswer)
public:
    Ref<Form_Question> m_Form;
    int m_Answer = 0;
    void PointerUp() override;
};
}
