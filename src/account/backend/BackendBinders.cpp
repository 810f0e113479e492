/*
 * Keeps the login page's extra parameters in line with user type and interface language, and plays
 * a login from a prepared token.
 */
#include "account/backend/BackendBinders.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::AccountServices::Backend {
using Login::Controllers::UserType;

static void SetParameter(OAuthSettings& settings, const char* key, std::string value)
{
    auto& all = settings.additionalAuthorizationParameters;
    // An existing key gets the new value in place, so repeated changes of type or locale do not
    // pile up entries.
    auto found = std::ranges::find(all, key, &OAuthSettings::AdditionalAuthorizationParameter::key);
    if (found == all.end()) all.push_back({key, std::move(value)});
    else found->value = std::move(value);
}
void OAuthUserTypeParameterBinder::OnUserType(UserType userType)
{
    bool known = userType == UserType::Student || userType == UserType::Teacher || userType == UserType::Parent;
    if (!known) throw std::invalid_argument("unknown value");
    // A student gives "profile"; a teacher or a parent gives "user". Other values have thrown
    // above, before the settings are touched.
    SetParameter(*oAuthSettings, userTypeParameter, userType == UserType::Student ? "profile" : "user");
}
void OAuthLocaleParameterBinder::OnLocaleSet(Nimbal::Glocalization::GlocaleHold, Nimbal::Glocalization::GlocaleHold localeUI) { SetParameter(*oAuthSettings, localeParameterName, localeUI->CultureInfo().Language()); }

void OAuthManagerStub::Authenticate()
{
    if (error || !token) return;
    // Works on a copy, so that the new issue time does not alter the prepared token.
    current = std::make_shared<Nimbal::Backend::OAuth::AuthorizationToken>(*token);
    current->SetIssuedAt(DateTime::Now());                 // or it would have expired
    AuthorizationTokenReady(current);
}
void OAuthManagerStub::RevokeToken() { throw Nimbal::Backend::OAuth::OAuthException("not implemented"); }
DESCRIBE(OAuthManagerStub) { FIELDS(token, settings, error) }
}
