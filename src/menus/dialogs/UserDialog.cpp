/*
 * Carries one question from its request to its answer and makes the dialog for it. The provider
 * copies the template, checks the answer type and passes on the dialog's task, which waits until
 * Answer sets a result or End cancels it. Answer, a cancelled token and the destruction of the
 * object all lead to End, which does its work only once.
 */
#include "menus/dialogs/UserDialog.h"
#include "engine/base/Container.h"
#include "engine/content/Types.h"
#include "engine/device/Input.h"
#include "engine/objects/SceneObject.h"
#include "menus/dialogs/UserDialogManager.h"
#include <algorithm>

namespace Veltrix::AccountServices::UserDialog {
Task<std::any> UserDialog::DisplayRequest(DialogRequest request, CancellationToken token)
{
    isWaitingForUser = true;
    cancellable = !request.cancel.empty();
    if (title) title->text = request.title;
    if (message) message->text = request.message;
    OnRequestSubscribed(request);
    token.OnCancel([self = Ref(this)] { if (self) self->Leave(); });
    std::any result = co_await answer.Wait();
    co_return result;
}
void UserDialog::Start()
{
    Initialize(false);
    // Stays hidden if no question has arrived by now or it has already been withdrawn.
    SetVisible(isWaitingForUser);
}
void UserDialog::Answer(std::any with)
{
    // The result has to be set before Leave, which cancels whatever is still unanswered.
    answer.Set(std::move(with));
    Leave();
}
void UserDialog::Leave()
{
    if (!isWaitingForUser) return;
    End();
    SetVisible(false);
    // Half a second leaves time for the hiding animation. The check at the top keeps a second call
    // from scheduling this again.
    DestroyAfter(&object(), 0.5f);
}
void UserDialog::End()
{
    if (!std::exchange(isWaitingForUser, false)) return;
    // Also reached when the object is destroyed with its question still open, so that whoever
    // waits for the answer doesn't wait for ever.
    answer.Cancel();                                       // unless there is one
    OnRequestDisposed();
}
// After all others have asked for the key in this frame: to them the dialog was still open. Of several the front one has it.
void UserDialog::LateFrame()
{
    if (!isWaitingForUser || !Input::KeyWentDown(Key::Escape)) return;
    auto all = FindAll<UserDialog>();
    // Searched from the back, as the last open one in the list counts as the front. This dialog is
    // open itself, which the dereference below relies on.
    auto front = std::find_if(all.rbegin(), all.rend(), [](auto* d) { return d->IsOpen(); });
    if (*front == this) OnRequestEscaped();
}
using nimbal::ViewSystem::View;
DESCRIBE(UserDialog, View) { FIELDS(title, message) }

// ---- where dialogs come from -------------------------------------------------------------------------------
void UserDialogProvider::Created()
{
    manager = Container::Hold(object().Above<UserDialogManager>());
    if (!manager) manager = Services().Get<IUserDialogManager>();
    manager->AddProvider(this);
}
void UserDialogProvider::Destroyed() { if (manager && manager->HasProvider(this)) manager->RemoveProvider(this); }
Task<std::any> UserDialogProvider::Request(DialogRequest request, CancellationToken token)
{
    auto* made = Copy(userDialogPrefab, &object());
    auto* dialog = made->Get<UserDialog>();
    if (!dialog || dialog->RequestType() != RequestType()) {
        // The copy is already in the scene, so it has to go before the throw, or a dialog without
        // a question would stay behind.
        Destroy(made);
        throw std::logic_error(userDialogPrefab->name + " is no dialog that answers with " + ShortNameOf(RequestType()));
    }
    return dialog->DisplayRequest(std::move(request), std::move(token));
}
DESCRIBE(UserDialogProvider, Component) { FIELDS(userDialogPrefab) }
}
