/*
 * Turns a failed web request into an exception that keeps the request, the reply and the status
 * together.
 */
#include "family/core/utilities/Failures.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"

DESCRIBE(TamboroBackendException) { FIELDS(fields, error, timestamp, errorCode, errorId) }

namespace Tamboro::Family::Events {
// An error text may begin with the status: "404 Not Found"
WebRequestErrorException::WebRequestErrorException(::WebRequest request, const WebError& error)
    : Failure(error), RawErrorMessage(error.what()), Text(error.reply.Text()), StatusCode(error.reply.status), ResponseHeaders(error.reply.headers), WebRequest(std::move(request)), Method(WebRequest.method)
{
    // "404 Not Found" is read up to the space, and 404 replaces the reply's status. Without a
    // leading number HasResponse is false and that status stays.
    int status = 0;
    HasResponse = ReadNumber(RawErrorMessage.substr(0, RawErrorMessage.find_first_of(" :")), status);
    if (HasResponse) StatusCode = status;
}
}
