/*
 * Declares the class code screen and the avatar screen, with a view and a controller for both. The
 * views know the widgets and raise events; the controllers hold the services, listen from Start on
 * and decide when the screen is complete. Waits in the controllers hang on the cancellation source
 * of ScreenController, which is cancelled on destruction.
 */
#pragma once
#include "account/inputcode/CodeInput.h"
#include "account/login/ScreenController.h"
#include "account/profiles/ProfileEditor.h"
#include "framework/localization/Locales.h"
#include "menus/dialogs/IUserDialogManager.h"
#include "shell/layers/AccountContracts.h"

// What a pupil's account may lack: a class, and a picture
namespace Veltrix::AccountServices::Login::Views {
using nimbal::ViewSystem::View;

class JoinClassMenuView : public View {
    DESCRIBED(JoinClassMenuView)
public:
    Event<const std::string&> OnJoin;
    Event<> OnLater;
    // Clears the input, if visible, and lifts the overlay; the controller calls it once a refusal
    // has been read.
    void ReInitializeView();
    // Leaves the overlay in place, so presses stay blocked while the dialog is open.
    void StopRing() { if (ring) ring->SetActive(false); }
    void Start() override;
private:
    Ref<View> overlay;                                     // holds further presses until the answer has been read
    Ref<SceneObject> ring;                                 // turns in it until the answer is there
    Ref<Utilities::InputCodeComponent::Scripts::CodeInputView> codeInputView;
    Ref<Button> laterButton;                               // goes on without a class
};
class AvatarSelectionMenuView : public Profiles::Views::ProfileView, public Nimbal::Glocalization::ILocaleHandler {
    DESCRIBED(AvatarSelectionMenuView)
public:
    // May be null; the controller checks for it before use.
    Profiles::Views::ProfileEditorView* EditorView() const { return profileEditor.get(); }
    void Refresh() override;
    // Both locales are ignored: Translate looks the text up anew.
    void OnLocaleSet(Nimbal::Glocalization::GlocaleHold, Nimbal::Glocalization::GlocaleHold) override { Translate(); }
    void Start() override;
    // Has to undo the registration made in Start, or the manager would keep a handler that is
    // gone.
    void Destroyed() override { if (localeManager) localeManager->UnregisterLocaleHandler(*this); }
private:
    void Translate();
    Ref<TextWidget> welcomeMessage;
    Ref<Profiles::Views::ProfileEditorView> profileEditor;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
};
}
namespace Veltrix::AccountServices::Login::Controllers {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;

class JoinClassMenuController : public ScreenControllerOf<Views::JoinClassMenuView> {
    DESCRIBED(JoinClassMenuController)
public:
    // Thrown by Find for an unknown code, and told apart from backend failures in Refuse.
    struct InvalidClassCodeException : Failure { using Failure::Failure; };        // says the code
    void Start() override;
    // Completes the screen on success and handles refusals itself; a cancel is passed on to the
    // caller.
    Task<> ClassCodeValidation(std::string code);
private:
    using Group = std::shared_ptr<Nimbal::Backend::UserBackend::GroupInfo>;
    Task<> Join(std::string code);
    Task<Group> Find(std::string code, AnyProfile profile);
    // Takes the failure as a pointer, so it can outlive the catch block it came from.
    Task<> Refuse(std::exception_ptr failure, std::string code);
    std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
    std::shared_ptr<ISyncProfileManager> profileManager;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
    std::shared_ptr<IUserTypeManager> userTypeManager;
};
class AvatarSelectionMenuController : public ScreenControllerOf<Views::AvatarSelectionMenuView> {
    DESCRIBED(AvatarSelectionMenuController)
public:
    void Start() override;
    Task<> Play(CancellationToken cancellationToken) override;
private:
    Task<> OnAvatarSelectionValidate(Profiles::Views::ProfileViewData chosen);
    std::shared_ptr<ISyncProfileManager> profileManager;
    std::shared_ptr<Profiles::Views::ProfileAvatarBundle> profileAvatarBundle;
    // Null without a view or without an editor in it.
    Ref<Profiles::Views::ProfileEditorView> editor;
};
}
