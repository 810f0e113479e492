/*
 * Signs requests to the cloud storage and fetches the tokens to sign with. The constructor ties
 * the storage service to a token holder that belongs to one profile; RefreshToken asks the
 * provider for a token and puts it into that holder. Later requests then carry it without the
 * service being set up again.
 */
#include "account/profiles/CloudTransport.h"
#include "framework/app/BuildEnv.h"
#include <algorithm>

namespace Veltrix::AccountServices::Profiles::Synchronization::CloudStorage {
Headers AuthenticableSasProviderService::GetHeaders()
{
    auto headers = SasProviderService::GetHeaders(), signature = Signature();
    // The signature is appended and not merged, so a name that both lists hold is sent on in both
    // entries.
    headers.insert(headers.end(), signature.begin(), signature.end());
    return headers;
}
// The profile is told by the token
std::string ApplicationBundleIdentifierCloudResourcePathProvider::GetRemoteResourcePath(const Tamboro::Profiles::IProfile&, const std::string& resource) const
{
    auto& build = Nimbal::Build::BuildEnv::Instance();
    // A pref of "app" and the resource "save/1" give "app/save/1"; without the pref the path is
    // "/save/1".
    return (build.ContainsPref("BUILD_BUNDLE_ID") ? build.GetPref("BUILD_BUNDLE_ID") : "") + "/" + resource;
}
ProfileCloudStorageService::ProfileCloudStorageService(Tamboro::Profiles::AnyProfile profile, std::shared_ptr<IAuthenticableCloudStorageService> s, std::shared_ptr<IAuthenticator> authenticator,
    std::shared_ptr<Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService> provider)
    : profile(std::move(profile)), service(std::move(s)), authProvider(std::move(provider))
{
    // Two signers are kept apart: the storage is signed with the profile's token, while the
    // authenticator passed in signs the requests for that token, if the provider can be signed at
    // all.
    service->SetAuthenticator(signature);
    if (auto signing = std::dynamic_pointer_cast<IAuthenticable>(authProvider)) signing->SetAuthenticator(std::move(authenticator));
}
// A page that comes in its place couldn't be sent: no server would refuse it, and nobody ask for another token
Task<> ProfileCloudStorageService::RefreshToken(CancellationToken token)
{
    auto received = co_await authProvider->GetAuthorizationToken(profile->Id(), token);
    // Only line breaks at the end are cut: "abc\r\n" becomes "abc". If there is nothing else, npos
    // + 1 wraps to 0 and the whole text goes.
    received.erase(received.find_last_not_of("\r\n") + 1);
    // Throws before the assignment, so the token held until now stays in place.
    if (received.find_first_of("\r\n<") != received.npos) throw Failure("what came is no token of the storage");
    signature->token = received;
}
Task<std::string> ExternalAuthorizationProviderStub::GetAuthorizationToken(std::string userId, CancellationToken)
{
    // If an id is listed twice, the first entry answers.
    auto found = std::ranges::find(entries, userId, &Entry::userId);
    if (found == entries.end()) throw Nimbal::Backend::BackendException(404, "UserId " + userId + " is not known");
    co_return found->authToken;
}
}
