#pragma once
#include "menus/dialogs/UserDialog.h"

namespace Veltrix::AccountServices::UserDialog::Choice {
// Yes or no. Without a word for no it is an alert, which the back key answers with yes.
class UserChoiceDialog : public UserDialog {
    DESCRIBED(UserChoiceDialog)
public:
    Ref<Button> okButton, cancelButton, closeButton, overlayButton;
    Ref<SceneObject> progress;                             // shown while something goes on
    Ref<WidgetRect> panel, words;                          // as high as it needs; title and message, below the picture
    Ref<ImageWidget> picture;
    const std::type_info& RequestType() const override { return typeid(bool); }
protected:
    void OnRequestSubscribed(const DialogRequest& request) override;
    void OnRequestDisposed() override;
    void OnRequestEscaped() override { Answer(!Cancellable()); }
private:
    void LayOut(const DialogRequest& request);
};
class UserChoiceDialogProvider : public UserDialogProvider {
    DESCRIBED(UserChoiceDialogProvider)
public:
    const std::type_info& RequestType() const override { return typeid(bool); }
};
}
