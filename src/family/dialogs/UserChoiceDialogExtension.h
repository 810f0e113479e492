#pragma once
#include "menus/dialogs/UserDialogManager.h"

// The family layer asks its users as the school's does: a dialog for each question, asked for by the type of its answer
namespace Tamboro::Family::UserDialogSystem {
using Veltrix::AccountServices::UserDialog::DialogRequest, Veltrix::AccountServices::UserDialog::IUserDialogManager, Veltrix::AccountServices::UserDialog::UserDialogManager;
using AnyManager = std::shared_ptr<IUserDialogManager>;

// Opens at once, also over others. Cancelling the token closes it; closed without an answer, the task ends as `Cancelled`.
template<class T> Task<T> Request(AnyManager manager, DialogRequest request = {}, CancellationToken token = {})
{
    auto answered = manager->Request(typeid(T), std::move(request), std::move(token));
    std::any answer = co_await answered;
    co_return std::any_cast<T>(answer);
}
// The usual questions: true for the button that agrees
namespace UserChoiceDialogExtension {
    Task<bool> RequestAlert(AnyManager manager, std::string message, std::string ok, CancellationToken token = {});
    Task<bool> RequestAlert(AnyManager manager, std::string title, std::string message, std::string ok, CancellationToken token = {});
    Task<bool> RequestCancellableAlert(AnyManager manager, std::string message, std::string ok, CancellationToken token = {});     // with a cross
    // Without a word for no there is one button
    Task<bool> RequestChoice(AnyManager manager, std::string title, std::string message, std::string ok, std::string cancel, bool progress = false, CancellationToken token = {});
}
}
