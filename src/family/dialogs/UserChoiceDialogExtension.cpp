/*
 * Packs the texts of a simple question into a DialogRequest and asks for a bool. The alerts
 * without a cross end in RequestChoice; the cancellable one builds its own request, since
 * RequestChoice has no parameter for the close button.
 */
#include "family/dialogs/UserChoiceDialogExtension.h"

namespace Tamboro::Family::UserDialogSystem::UserChoiceDialogExtension {
// Two texts are message and button, three are title, message and button. The empty title here
// selects the longer overload.
Task<bool> RequestAlert(AnyManager manager, std::string message, std::string ok, CancellationToken token) { return RequestAlert(std::move(manager), "", std::move(message), std::move(ok), std::move(token)); }
Task<bool> RequestAlert(AnyManager manager, std::string title, std::string message, std::string ok, CancellationToken token)
{
    return RequestChoice(std::move(manager), std::move(title), std::move(message), std::move(ok), "", false, std::move(token));
}
Task<bool> RequestCancellableAlert(AnyManager manager, std::string message, std::string ok, CancellationToken token)
{
    DialogRequest request{"", std::move(message), std::move(ok), ""};
    request.closeButton = true;
    return Request<bool>(std::move(manager), std::move(request), std::move(token));
}
Task<bool> RequestChoice(AnyManager manager, std::string title, std::string message, std::string ok, std::string cancel, bool progress, CancellationToken token)
{
    // The order must follow the members of DialogRequest: four of them are texts, so the compiler
    // would not notice a swap.
    return Request<bool>(std::move(manager), {std::move(title), std::move(message), std::move(ok), std::move(cancel), progress}, std::move(token));
}
}
