/*
 * Runs an action at once when the internet is reachable, or else asks the user to retry until it
 * is. ShowNoConnectionPopup starts a detached Wait, which shows the popup, checks the connection
 * and asks again; a request linked to both the gate and the manager can end it from outside.
 */
#include "family/core/InternetGate.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
using namespace UserDialogSystem::UserChoiceDialogExtension;

struct Popup : IDisposable {
    explicit Popup(CancellationSource request) : request(std::move(request)) {}
    void Dispose() override { request.Cancel(); }
    CancellationSource request;
};
void InternetGate::EnsureInternetReachable(Action onInternetReachable, bool cancelable)
{
    if (manager->IsInternetReachable()) onInternetReachable();
    else ShowNoConnectionPopup(std::move(onInternetReachable), cancelable);
}
std::shared_ptr<IDisposable> InternetGate::ShowNoConnectionPopup(Action onReconnected, bool cancelable, Action onClosed)
{
    auto request = CancellationSource::Linked({ending.Token(), manager->Token()});
    Detach(Wait(std::move(onReconnected), cancelable, std::move(onClosed), request.Token()));
    return std::make_shared<Popup>(request);
}
// Takes its arguments by value, since it runs on after ShowNoConnectionPopup has returned.
Task<> InternetGate::Wait(Action onReconnected, bool cancelable, Action onClosed, CancellationToken token)
{
    do {
        Log::Info("ShowNoConnectionPopup");
        auto message = manager->LocalizeText("not_connected_to_internet"), retry = manager->LocalizeText("retry");
        auto dialogs = manager->UserDialogManager();
        auto popup = cancelable ? RequestCancellableAlert(dialogs, message, retry, token) : RequestAlert(dialogs, message, retry, token);
        bool tryAgain = co_await popup;
        // Without cancelable the answer doesn't matter: a false one also goes on to the check
        // below, and a new popup follows while there is no connection.
        if (cancelable && !tryAgain) {
            if (onClosed) onClosed();
            co_return;
        }
        Log::Info("RetryConnecting");
    } while (!manager->IsInternetReachable());
    if (onReconnected) onReconnected();
}
}
