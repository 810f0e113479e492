#pragma once
#include "engine/base/Tasks.h"
#include <any>

// Questions to whoever holds the tablet
namespace Veltrix::AccountServices::UserDialog {
struct DialogRequest {
    std::string title, message, ok, cancel;                // without a cancel text it is an alert: one button, answered with yes
    bool progress = false;                                 // something goes on meanwhile; whoever asks closes it through the token
    std::string picture{};                                 // path of one above the words
    bool closeButton = false;                              // an alert can be closed as well: answered with no
};
// Shows one kind of dialog, told apart by the type of its answer
struct IUserDialogProvider {
    virtual ~IUserDialogProvider() = default;
    virtual const std::type_info& RequestType() const = 0;
    virtual Task<std::any> Request(DialogRequest request, CancellationToken token) = 0;
};
struct IUserDialogManager {
    virtual ~IUserDialogManager() = default;
    // Each call opens a dialog. Cancelling the token closes it; closed without an answer, the task ends as cancelled.
    virtual Task<std::any> Request(const std::type_info& answer, DialogRequest request, CancellationToken token) = 0;
    virtual void DestroyAllRequests() = 0;
    virtual int RequestCount() const = 0;                  // open dialogs: the back key is theirs
    virtual void AddProvider(Ref<IUserDialogProvider> provider) = 0;
    virtual void RemoveProvider(Ref<IUserDialogProvider> provider) = 0;
    virtual bool HasProvider(Ref<IUserDialogProvider> provider) const = 0;
};
namespace UserChoiceDialogExtension {
    Task<bool> RequestChoice(std::shared_ptr<IUserDialogManager> manager, DialogRequest request, CancellationToken token = {});
}
}
