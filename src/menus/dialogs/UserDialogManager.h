#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "engine/objects/Component.h"
#include "menus/dialogs/IUserDialogManager.h"
#include <map>
#include <typeindex>

namespace Veltrix::AccountServices::UserDialog {
// Hands each question to the provider for its sort of answer, and knows which are open
class UserDialogManager : public Component, public IUserDialogManager, public IDisposable {
    DESCRIBED(UserDialogManager)
public:
    Task<std::any> Request(const std::type_info& answer, DialogRequest request, CancellationToken token) override { return Ask(&answer, std::move(request), std::move(token)); }
    void DestroyAllRequests() override;
    int RequestCount() const override { return int(requests.size()); }
    void AddProvider(Ref<IUserDialogProvider> provider) override;
    void RemoveProvider(Ref<IUserDialogProvider> provider) override;
    bool HasProvider(Ref<IUserDialogProvider> provider) const override { return provider && providerMap.contains(provider->RequestType()); }
    void Dispose() override;
    void Destroyed() override { Dispose(); }
private:
    Task<std::any> Ask(const std::type_info* answer, DialogRequest request, CancellationToken token);
    std::map<std::type_index, Ref<IUserDialogProvider>> providerMap;
    std::map<int, CancellationSource> requests;
    int last = 0;
    bool disposed = false;
};

// One manager and one spinner (`SpinnerView`) for the whole app, also for services outside of scenes. They stay across scenes.
struct UserDialogSystemInstaller : IInstaller { void InstallBindings(Container& container) override; };
}
