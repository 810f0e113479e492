#pragma once
#include "engine/content/Json.h"
#include "engine/web/Web.h"
#include "family/login/IAuthenticatorProvider.h"
#include "family/service/ITamboroFamilyService.h"

namespace Tamboro::Family::Service {
// What all clients of the family service share: whoever is logged in signs, and an answer takes 10 seconds at most
class FamilyClient : public Shared {
protected:
    static constexpr float Timeout = 10;
    // Listens to the provider, and doesn't hold it: the login holds the profiles, these their client
    FamilyClient(std::shared_ptr<Login::IAuthenticatorProvider> authenticatorProvider, std::string xTamboroTracking);
    WebRequest Request(std::string method, std::string url) const;
    WebRequest Signed(std::string method, std::string url) const;      // fails while nobody is logged in
    void EndListening() { listening.End(); }
private:
    std::string xTamboroTracking;
    std::shared_ptr<Login::IAuthenticator> authenticator;
    Slot listening;
};
std::string JoinUrl(std::string endPoint, const std::vector<std::string>& parts);      // which are encoded here
// Goes to this server only, wherever it would redirect to: the request holds secrets
Task<WebReply> SendSecret(WebRequest request, CancellationToken cancellation);
// The same for one that is signed. A token lasts for an hour, a tablet lies aside for longer: what is refused goes once more with a new one.
Task<WebReply> SendSigned(WebRequest request, CancellationToken cancellation);
// Nonsense is a BadReply. Its text stays out of the message, since it may hold secrets or a child's name.
BadReply Unreadable(const WebReply& reply, const std::string& what);
template<class T> T Read(const WebReply& reply)
{
    try { return FromJson<T>(reply.Text(), JsonForm::Typed); }
    catch (const JsonError& e) { throw Unreadable(reply, ShortNameOf(typeid(T)) + ": " + e.what()); }
}
AnyToken ReadToken(const WebReply& reply);
}
