#pragma once
#include "engine/base/Container.h"
#include "engine/objects/Component.h"

namespace Tamboro::Family {
class TamboroFamilyManager;
// Keeps what needs the internet waiting, behind a popup that asks to try again
class InternetGate : public Shared, public IDisposable {
public:
    using Action = std::function<void()>;
    explicit InternetGate(Ref<TamboroFamilyManager> manager) : manager(manager) {}
    void EnsureInternetReachable(Action onInternetReachable, bool cancelable);     // at once where it is
    // Disposing the answer closes the popup; neither action runs then. The second one runs when a parent closes a cancelable one.
    std::shared_ptr<IDisposable> ShowNoConnectionPopup(Action onReconnected, bool cancelable, Action onClosed = nullptr);
    void Dispose() override { ending.Cancel(); }
private:
    Task<> Wait(Action onReconnected, bool cancelable, Action onClosed, CancellationToken token);
    Ref<TamboroFamilyManager> manager;
    CancellationSource ending;                             // of all popups
};
}
