#pragma once
#include "engine/base/TextMap.h"
#include "engine/web/Web.h"
#include <cstdint>

// What the family service answers with a failed request; not a failure itself
struct TamboroBackendException {
    TextMap<std::string> fields;
    std::string error;
    int64_t timestamp = 0;
    int32_t errorCode = 0;
    std::string errorId;
};
namespace Tamboro::Family::Events {
// A usage event that was not delivered
class WebRequestErrorException : public Failure {
public:
    WebRequestErrorException(::WebRequest request, const WebError& error);
    const std::string RawErrorMessage;
    bool HasResponse = false;
    const std::string Text;
    int64_t StatusCode;
    const WebHeaders ResponseHeaders;
    const ::WebRequest WebRequest;
    const std::string Method;
};
}
