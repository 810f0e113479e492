/*
 * Passes each question to the provider registered for its answer type and keeps a cancellation
 * source for each open one. That source is linked to the caller's token, so the caller can end a
 * single question and DestroyAllRequests can end them all. The installer makes the manager and the
 * spinner from templates that stay across scenes, and RequestChoice wraps the untyped answer as a
 * bool.
 */
#include "menus/dialogs/UserDialogManager.h"
#include "engine/content/Content.h"
#include "engine/content/Types.h"
#include "engine/objects/Scenes.h"
#include "framework/views/Spinners.h"

namespace Veltrix::AccountServices::UserDialog {
static std::string NameOf(const std::type_info& answer) { return answer == typeid(bool) ? "Boolean" : ShortNameOf(answer); }

void UserDialogManager::AddProvider(Ref<IUserDialogProvider> provider)
{
    auto& type = provider->RequestType();
    // emplace leaves an existing entry alone, so the first provider keeps its place when the
    // second is refused.
    if (!providerMap.emplace(type, provider).second) throw std::invalid_argument("The user dialog request type " + NameOf(type) + " has already a provider");
}
void UserDialogManager::RemoveProvider(Ref<IUserDialogProvider> provider)
{
    auto& type = provider->RequestType();
    auto found = providerMap.find(type);
    if (found == providerMap.end()) throw std::invalid_argument("The user dialog request type " + NameOf(type) + " does not have a provider to remove");
    if (found->second == provider) providerMap.erase(found);           // a second one was refused: when it goes, the first one stays
}
Task<std::any> UserDialogManager::Ask(const std::type_info* answer, DialogRequest request, CancellationToken token)
{
    auto found = providerMap.find(*answer);
    if (found == providerMap.end() || !found->second) throw std::invalid_argument("Impossible to create a user dialog request for type " + NameOf(*answer));
    // Nothing is shown for a question that nobody waits for any more; to the caller it looks like
    // a dialog closed without an answer.
    if (disposed || token.IsCancelled()) throw Cancelled();
    std::vector<CancellationToken> ends{token};
    auto source = CancellationSource::Linked(ends);
    Slot open;                                             // counted until it is answered or closed
    // Released with this coroutine, whether it ends with an answer or an exception, and then takes
    // the number off the list. The emplace below uses the same number, as last has just been
    // raised.
    open = Subscription([this, number = ++last] { requests.erase(number); });
    requests.emplace(last, source);
    // Takes the question off the count as soon as it is cancelled, without waiting for the task to
    // end. Erasing the number a second time does nothing.
    source.Token().OnCancel([self = Ref(this), number = last] { if (self) self->requests.erase(number); });
    auto answered = found->second->Request(std::move(request), source.Token());
    std::any result = co_await answered;
    co_return result;
}
void UserDialogManager::DestroyAllRequests()
{
    // Each Cancel erases its number from requests through the callback set in Ask. Looping over a
    // map that was moved out keeps the iterators valid.
    auto open = std::exchange(requests, {});
    for (auto& [number, source] : open) source.Cancel();
}
void UserDialogManager::Dispose()
{
    // Set before the cancelling, so that a question asked in response to it is refused. A second
    // call, as from Destroyed, finds no requests left.
    disposed = true;
    DestroyAllRequests();
}

template<class T> static std::shared_ptr<T> MakeKept(Container& container, const char* path)
{
    CopyPlace place;
    // Places the copy in this container, so that its components look for their services there and
    // not in a scene's.
    place.services = std::static_pointer_cast<Container>(container.shared_from_this());
    auto* made = Copy(Content::Load<Template>(path), place);
    KeepAcrossScenes(*made);
    return Container::Hold(made->Get<T>());
}
void UserDialogSystemInstaller::InstallBindings(Container& container)
{
    container.Make<IUserDialogManager>([](Container& c) { return MakeKept<UserDialogManager>(c, "Prefab/Account/Dialogs"); });
    container.Make([](Container& c) { return MakeKept<Views::Spinners::SpinnerView>(c, "Prefab/Menu/Spinner"); });
}
DESCRIBE(UserDialogManager, Component) {}

namespace UserChoiceDialogExtension {
Task<bool> RequestChoice(std::shared_ptr<IUserDialogManager> manager, DialogRequest request, CancellationToken token)
{
    auto answered = manager->Request(typeid(bool), std::move(request), std::move(token));
    std::any answer = co_await answered;
    // Relies on the provider for bool to answer with exactly a bool; any other type would throw
    // here.
    co_return std::any_cast<bool>(answer);
}
}
}
