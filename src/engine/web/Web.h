#pragma once
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Tasks.h"
#include <functional>
#include <string>
#include <utility>
#include <vector>

// In their order; the same name replaces. Names count without letter case.
class WebHeaders {
public:
    std::vector<std::pair<std::string, std::string>> all;
    void Set(std::string_view name, std::string value);
    std::string Get(std::string_view name) const;          // "" if it is absent
    bool Has(std::string_view name) const;
};
struct WebReply {
    int status = 0;
    WebHeaders headers;                                    // entity tags keep their quotation marks
    Bytes body;
    std::string Text() const { return {body.begin(), body.end()}; }
};

// Three failures apart, each with what came of the reply
struct WebError : Failure {
    WebError(const std::string& text, WebReply reply = {}) : Failure(text), reply(std::move(reply)) {}
    WebReply reply;
};
struct NoAnswer : WebError { using WebError::WebError; };  // unreachable, or "Request timeout"
struct ErrorStatus : WebError { using WebError::WebError; };            // 400 and up
struct BadReply : WebError { using WebError::WebError; };

struct WebRequest {
    std::string method = "GET", url;                       // the address goes out byte for byte
    WebHeaders headers;
    Bytes body;                                            // of any method but HEAD
    struct Part { std::string name, value, fileName, type; };          // a file, if it has a file name
    std::vector<Part> parts;                               // multipart, in the order given
    float timeout = 0;                                     // seconds for the whole; 0: none
    bool followsRedirects = true;
    std::function<void(float)> progress;                   // 0 to 1

    static WebRequest Get(std::string url);
    static WebRequest Delete(std::string url);
    static WebRequest Head(std::string url);
    static WebRequest Post(std::string url) { auto r = Get(std::move(url)); r.method = "POST"; return r; }
    static WebRequest Put(std::string url) { auto r = Get(std::move(url)); r.method = "PUT"; return r; }
    WebRequest& Header(std::string_view name, std::string value) { headers.Set(name, std::move(value)); return *this; }
    WebRequest& Text(std::string_view text, std::string contentType);
    WebRequest& Json(std::string_view text) { return Text(text, "application/json"); }
    WebRequest& Form(const std::vector<std::pair<std::string, std::string>>& fields);
};

namespace Web {
    // Requests run side by side; cancelling aborts
    Task<WebReply> Send(WebRequest request, CancellationToken token = {});
    // Somebody else has answered, with 200: a Wi-Fi's login, a school's filter. What was sent hasn't arrived.
    bool IsPage(const WebReply& reply);
    std::string StatusName(int status);                    // "NotFound"
    bool IsReachable();                                    // some network is there
    void Open();
}
