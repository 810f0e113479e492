#pragma once
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/widgets/Controls.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Intro {
// A note that comes down from above for some seconds and says what went wrong
class ErrorMessageBox : public Component, public IErrorMessageBox {
    DESCRIBED(ErrorMessageBox)
public:
    Ref<SceneObject> m_Root, m_background;                 // what slides; what is there from the first message on
    Ref<TextLabel> m_Text;
    bool IsShowing = false;                                // until it is hidden, also after it has left by itself
    void DisplayMessage(const std::string& message, float timer) override;         // the text's key; seconds
    void Hide();
    void Created() override;
    void Frame() override { m_ActMgr.Update(); }
private:
    Action Slide(float from, float to);
    std::shared_ptr<Localization::TextManager> textManager;
    ActionMgr m_ActMgr;
};
}
