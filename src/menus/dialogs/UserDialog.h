#pragma once
#include "engine/content/Content.h"
#include "framework/views/View.h"
#include "menus/dialogs/IUserDialogManager.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Veltrix::AccountServices::UserDialog {
struct IUserDialog {
    virtual ~IUserDialog() = default;
    virtual bool IsWaitingForUser() const = 0;
    virtual bool Cancellable() const = 0;
};
// Lives for one question: goes as soon as it is answered, or as nobody wants to know any more
class UserDialog : public nimbal::ViewSystem::View, public IUserDialog, public Duvorov::IHasBackKey {
    DESCRIBED(UserDialog)
public:
    Ref<TextWidget> title, message;
    virtual const std::type_info& RequestType() const = 0; // of its answers
    bool IsWaitingForUser() const override { return isWaitingForUser; }
    bool Cancellable() const override { return cancellable; }
    bool IsOpen() const override { return isWaitingForUser; }
    Task<std::any> DisplayRequest(DialogRequest request, CancellationToken token);
    void Start() override;
    void LateFrame() override;
    void Destroyed() override { End(); }
protected:
    virtual void OnRequestSubscribed(const DialogRequest& request) = 0;
    virtual void OnRequestDisposed() = 0;
    virtual void OnRequestEscaped() = 0;
    void Answer(std::any with);
private:
    void End();
    void Leave();
    Completion<std::any> answer;
    bool isWaitingForUser = false, cancellable = false;
};

// Makes a dialog from its template for each question
class UserDialogProvider : public Component, public IUserDialogProvider {
    DESCRIBED(UserDialogProvider)
public:
    std::shared_ptr<Template> userDialogPrefab;
    Task<std::any> Request(DialogRequest request, CancellationToken token) override;
    void Created() override;
    void Destroyed() override;
private:
    std::shared_ptr<IUserDialogManager> manager;           // above it, else its scene's
};
}
