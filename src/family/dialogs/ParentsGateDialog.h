/*
 * Declares the dialog that checks a parent's age, its provider and the functions that request it.
 * The result type ties them together: dialog and provider both name it as their RequestType, and
 * the requests ask by it. The caller gets the enum value as the result of a task.
 */
#pragma once
#include "engine/drawing/Animator.h"
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "menus/dialogs/UserDialog.h"

namespace Tamboro::Family {
enum class ParentsGateDialogResult { AgeVerified, CloseWithoutVerifyingAge };

// Asks for the year of birth, and lets grown-ups through
class ParentsGateDialog : public Veltrix::AccountServices::UserDialog::UserDialog {
    DESCRIBED(ParentsGateDialog)
public:
    Ref<Button> okButton, closeButton, overlayButton;
    Ref<Animator> animator;                                // "inputFieldFocused", "shakeInputField"
    Ref<TextField> inputField;
    const std::type_info& RequestType() const override { return typeid(ParentsGateDialogResult); }
    void Frame() override;
    // Needs no dialog, so it can be called on its own. It takes the text as typed, wide digits
    // included.
    static bool IsGrownUp(const std::string& yearOfBirth);
protected:
    void OnRequestSubscribed(const UserDialogSystem::DialogRequest& request) override;
    void OnRequestDisposed() override;
    // Left empty on purpose of the override: escape gives no answer here, even when there is a
    // cross.
    void OnRequestEscaped() override {}
private:
    void HandleOK();
    void Close();
    void CheckEditStatus();
    void Report(const char* event) const;
    // Holds the subscription to the field's Ended event from OnRequestSubscribed until
    // OnRequestDisposed.
    Slot ended;
};
class ParentsGateDialogProvider : public Veltrix::AccountServices::UserDialog::UserDialogProvider {
public:
    const std::type_info& RequestType() const override { return typeid(ParentsGateDialogResult); }
};

namespace ParentsGateDialogProviderExtension {
    Task<ParentsGateDialogResult> RequestParentsGateDialog(UserDialogSystem::AnyManager manager, CancellationToken token = {});
    Task<ParentsGateDialogResult> RequestCancellableParentsGateDialog(UserDialogSystem::AnyManager manager, CancellationToken token = {});  // with a cross
}
}
