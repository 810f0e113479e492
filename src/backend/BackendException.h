/*
 * Sorts failed back-end calls into two kinds under one base, so a caller can catch both together
 * or tell a server's refusal from a missing answer. The enum names HTTP status codes, while the
 * exception and the success test work on plain integers. Success is 200 to 299, both included.
 */
#pragma once
#include "engine/base/Log.h"
#include <cstdint>

// How calls to the back end fail: callers choose their message by these
namespace Nimbal::Backend {
struct BackendExceptionBase : Failure { using Failure::Failure; };
struct BackendException : BackendExceptionBase {           // the server answered with an error
    // A plain number and not the enum, so that a code without a name, such as 418, is kept as it
    // came.
    int32_t StatusCode;
    BackendException(int32_t status, const std::string& message, std::exception_ptr inner = nullptr) : BackendExceptionBase(message, std::move(inner)), StatusCode(status) {}
};
// Has no status, as there was no response. OAuthenticator::Renew passes this kind on, but turns
// other failures of the refresh into false.
struct BackendNetworkException : BackendExceptionBase { using BackendExceptionBase::BackendExceptionBase; };       // nobody answered

// Some codes have two names, such as Moved and MovedPermanently for 301. They are equal, so a
// switch can't have a case for both.
enum class HttpStatusCode : int32_t {
    Continue = 100, SwitchingProtocols = 101, OK = 200, Created = 201, Accepted = 202, NonAuthoritativeInformation = 203, NoContent = 204, ResetContent = 205, PartialContent = 206,
    MultipleChoices = 300, Ambiguous = 300, MovedPermanently = 301, Moved = 301, Found = 302, Redirect = 302, SeeOther = 303, RedirectMethod = 303, NotModified = 304, UseProxy = 305, Unused = 306,
    TemporaryRedirect = 307, RedirectKeepVerb = 307, BadRequest = 400, Unauthorized = 401, PaymentRequired = 402, Forbidden = 403, NotFound = 404, MethodNotAllowed = 405, NotAcceptable = 406,
    ProxyAuthenticationRequired = 407, RequestTimeout = 408, Conflict = 409, Gone = 410, LengthRequired = 411, PreconditionFailed = 412, RequestEntityTooLarge = 413, RequestUriTooLong = 414,
    UnsupportedMediaType = 415, RequestedRangeNotSatisfiable = 416, ExpectationFailed = 417, UnprocessableEntity = 422, TooManyRequests = 429, InternalServerError = 500, NotImplemented = 501,
    BadGateway = 502, ServiceUnavailable = 503, GatewayTimeout = 504, HttpVersionNotSupported = 505, InsufficientStorage = 507
};
std::string ToText(HttpStatusCode code);                   // "NotFound", or the number of an unknown one
}
namespace Veltrix::Net::Http {
namespace HttpStatusCodeExtensions { constexpr bool IsSuccessStatusCode(int32_t code) { return code >= 200 && code <= 299; } }
}
