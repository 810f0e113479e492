#pragma once
#include "backend/BackendException.h"
#include "framework/persistence/Serializers.h"
#include "framework/web/Authenticator.h"

namespace Nimbal::Backend::UserBackend {
using Authenticator::IAuthenticable;
using Authenticator::IAuthenticator;

// What every call to the school's server shares: its address, signature, time limit, and how it fails
class BackendService : public Shared, public IAuthenticable {
public:
    std::string EndPoint() const { return endPoint; }
    std::shared_ptr<IAuthenticator> Authenticator() const override { return authenticator; }
    void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { authenticator = std::move(a); }
    static std::exception_ptr ParseBackendException(std::exception_ptr failure);
protected:
    using Serializer = std::shared_ptr<Persistence::ITextSerializor>;
    BackendService(std::string endPoint, Serializer serializer, int timeout = 10) : serializer(std::move(serializer)), timeout(timeout), endPoint(std::move(endPoint)) {}
    virtual WebHeaders AuthorizationHeaders();
    std::string BuildEndpoint(const std::vector<std::string>& parts) const;
    virtual WebRequest BuildRequest(const std::string& url, const std::string& method);
    virtual Task<WebReply> SendRequest(WebRequest request, CancellationToken cancellationToken);
    // Signs and sends what "api/v2/..." asks for; answers the reply's text. Parts that vary are encoded by the caller.
    Task<std::string> Ask(std::string method, std::vector<std::string> parts, std::string json, CancellationToken cancellationToken);
    // None of an empty reply. A server's notice in place of a record reads as one in which nothing stands.
    template<class T> std::shared_ptr<T> Deserialize(const std::string& text)
    {
        auto record = text.empty() ? nullptr : serializer->Deserialize<std::shared_ptr<T>>(text);
        if (record && *record == T()) throw JsonError("what came is no " + ShortNameOf(typeid(T)));
        return record;
    }
    Serializer serializer;
    int timeout;                                           // seconds
private:
    std::string endPoint;
    std::shared_ptr<IAuthenticator> authenticator;
};
namespace UrlUtility { std::string Join(const std::vector<std::string>& parts); }
namespace AuthenticatorUtility {
    // Why it can't sign now, or nothing
    std::exception_ptr WhyNot(const IAuthenticator* authenticator);
    inline bool CanAuthenticate(const IAuthenticator* authenticator, std::exception_ptr& exception) { return !(exception = WhyNot(authenticator)); }
    inline bool CanAuthenticate(const IAuthenticable& service, std::exception_ptr& exception) { return CanAuthenticate(service.Authenticator().get(), exception); }
    void AssertAuthenticationReady(const IAuthenticable& service);
}
}
