/*
 * Sorts login failures into refusals by the server and lost connections, by looking for known
 * exception types with FindFailure.
 */
#include "cloud/LoginFailures.h"
#include "backend/oauth/OAuthManager.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/web/Web.h"

namespace Veltrix::AccountServices::Login::Utilities::LoginAccessControllerExtensions {
bool IsRefusal(const std::exception_ptr& failure)
{
    auto* answer = FindFailure<ErrorStatus>(failure);
    // Another status, such as 500, is no refusal: it doesn't show that the user is unknown.
    return (answer && (answer->reply.status == 400 || answer->reply.status == 401)) || FindFailure<LoginException>(failure);
}
bool IsConnectionLost(const std::exception_ptr& e)
{
    return FindFailure<Nimbal::Backend::BackendNetworkException>(e) || FindFailure<Tamboro::CloudStorage::CloudStorageNetworkException>(e);
}
}
