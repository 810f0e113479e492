/*
 * Runs web requests side by side on one curl multi handle, driven once per frame. Send checks a
 * request with Refused, sets it up with Prepare and puts it into running, which owns it while curl
 * works on it. Frame moves the transfers on, tells progress and hands finished ones to End, which
 * completes the waiting task with a reply or a typed failure. Open has to come before the first
 * Send, since it creates multi. Neither multi nor running has a lock, so all of this belongs on
 * the thread that runs Frame.
 */
#include "engine/web/Web.h"
#include "engine/Engine.h"
#include "engine/web/Url.h"
#include <algorithm>
#include <curl/curl.h>
#include <ifaddrs.h>
#include <map>
#include <net/if.h>

static bool SameName(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, [](char x, char y) { return std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)); });
}
void WebHeaders::Set(std::string_view name, std::string value)
{
    // The entry keeps its place but takes the new spelling of the name.
    for (auto& [n, v] : all) if (SameName(n, name)) { n = name; v = std::move(value); return; }
    all.emplace_back(std::string(name), std::move(value));
}
std::string WebHeaders::Get(std::string_view name) const
{
    // Replies can hold a name several times, as with "Set-Cookie", because OnHeader appends; this
    // finds the first.
    for (auto& [n, v] : all) if (SameName(n, name)) return v;
    return "";
}
bool WebHeaders::Has(std::string_view name) const { return std::ranges::any_of(all, [&](auto& h) { return SameName(h.first, name); }); }

WebRequest WebRequest::Get(std::string url) { WebRequest r; r.url = std::move(url); return r; }
WebRequest WebRequest::Delete(std::string url) { auto r = Get(std::move(url)); r.method = "DELETE"; return r; }
WebRequest WebRequest::Head(std::string url) { auto r = Get(std::move(url)); r.method = "HEAD"; return r; }
WebRequest& WebRequest::Text(std::string_view text, std::string type)
{
    body.assign(text.begin(), text.end());
    headers.Set("Content-Type", std::move(type));
    return *this;
}
WebRequest& WebRequest::Form(const std::vector<std::pair<std::string, std::string>>& fields)
{
    std::string text;
    // The field "a b" with the value "1&2" becomes "a%20b=1%262", so a separator inside a value
    // can't split it.
    for (auto& [name, value] : fields) text += (text.empty() ? "" : "&") + Url::Encode(name) + "=" + Url::Encode(value);
    return Text(text, "application/x-www-form-urlencoded");
}

namespace {
// curl holds raw pointers to this object for its callbacks, so it mustn't move or die while its
// handle is in multi. Whoever drops it takes the handle out first.
struct Transfer {
    WebRequest request;
    WebReply reply;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    curl_mime* mime = nullptr;
    float arrived = 0, told = 0;                           // of all that goes and comes
    Completion<WebReply> done;
    ~Transfer()
    {
        // The handle goes first, as it still refers to the header list and the mime parts.
        if (easy) curl_easy_cleanup(easy);
        if (headers) curl_slist_free_all(headers);
        if (mime) curl_mime_free(mime);
    }
};
CURLM* multi = nullptr;
std::map<CURL*, std::shared_ptr<Transfer>> running;

size_t OnBody(char* data, size_t size, size_t count, void* to)
{
    constexpr size_t most = 256 << 20;                     // bytes: a reply without end would take all memory
    auto& body = static_cast<Transfer*>(to)->reply.body;
    // 256 << 20 is 268,435,456 bytes. Returning 0 makes curl stop with CURLE_WRITE_ERROR, which
    // End reports as BadReply.
    if (body.size() + size * count > most) { body = Bytes(); return 0; }           // its failure is copied from hand to hand
    body.insert(body.end(), data, data + size * count);
    return size * count;
}
size_t OnHeader(char* data, size_t size, size_t count, void* to)
{
    auto& reply = static_cast<Transfer*>(to)->reply;
    std::string_view line(data, size * count);
    while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
    // A redirect or an interim 100 brings a status line of its own, and each one starts the reply
    // afresh.
    if (line.starts_with("HTTP/")) { reply.headers.all.clear(); reply.body.clear(); }      // of the last reply only
    else if (auto colon = line.find(':'); colon != line.npos) {
        // Split at the first colon, so a value such as an address in "Location" keeps its own
        // colons.
        auto value = line.substr(colon + 1);
        while (value.starts_with(' ')) value.remove_prefix(1);
        reply.headers.all.emplace_back(std::string(line.substr(0, colon)), std::string(value));
    }
    return size * count;
}
int OnProgress(void* to, curl_off_t downAll, curl_off_t down, curl_off_t upAll, curl_off_t up)
{
    // The totals are 0 until curl knows them. With 30 of 100 bytes down and 20 of 100 up, this
    // gives 50 / 200 = 0.25.
    if (auto all = downAll + upAll; all > 0) static_cast<Transfer*>(to)->arrived = float(double(down + up) / double(all));
    return 0;
}
// Listeners are told between the library's calls: they may cancel, or fail
void TellProgress(Transfer& t)
{
    // The share can fall when a redirect starts over or a total becomes known late; listeners hear
    // of it only when it passes the highest told so far.
    if (!t.request.progress || t.arrived <= t.told) return;
    t.told = t.arrived;
    try { t.request.progress(t.told); } catch (...) { ReportFailure(std::current_exception()); }
}
// Plain http stays on this machine, wherever a redirect points
int OnConnected(void* easy, char* address, char*, int, int)
{
    // curl calls this once connected and before the request goes out, so the check is on the
    // numeric address really reached, not on a host name. SameName is used because curl may give
    // the scheme in capitals.
    char* scheme = nullptr;
    curl_easy_getinfo(static_cast<CURL*>(easy), CURLINFO_SCHEME, &scheme);
    std::string_view at = address;
    return SameName(scheme, "https") || at.starts_with("127.") || at == "::1" ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
}
// The reason why a request may not go out, or "" if it may. Prepare relies on a pass here.
std::string Refused(const WebRequest& r)
{
    auto url = Url::Parse(r.url);
    if (!url || url->host.empty()) return "not a web address";
    if (url->scheme != "https" && !(url->scheme == "http" && url->IsLoopback())) return "only https is spoken";
    // A line break would end the header and begin another one. The name is cut at the break, so
    // the message stays on one line.
    for (auto& [name, value] : r.headers.all) if ((name + value).find_first_of("\r\n") != std::string::npos) return "a line break in the header " + name.substr(0, name.find_first_of("\r\n"));
    return "";
}
void Prepare(Transfer& t)
{
    // A reference on purpose: CURLOPT_POSTFIELDS doesn't copy, so curl reads r.body in place and
    // the body must stay unchanged until the transfer is over.
    auto& r = t.request;
    t.easy = curl_easy_init();
    auto set = [&](auto option, auto value) { curl_easy_setopt(t.easy, option, value); };
    set(CURLOPT_URL, r.url.c_str());
    set(CURLOPT_PATH_AS_IS, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_FOLLOWLOCATION, r.followsRedirects ? 1L : 0L);         // "Authorization" stays with its host
    set(CURLOPT_MAXREDIRS, 10L);
    // Parse can't come back empty here, as Refused has accepted the address. It lets http pass for
    // loopback only, so the scheme tells enough.
    bool loopback = Url::Parse(r.url)->scheme == "http";
    set(CURLOPT_PROTOCOLS_STR, loopback ? "http" : "https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, loopback ? "http,https" : "https");
    // Through a proxy, "localhost" would mean the proxy's machine, and OnConnected would see the
    // proxy's address.
    if (loopback) set(CURLOPT_NOPROXY, "*");
    set(CURLOPT_PREREQFUNCTION, OnConnected);
    set(CURLOPT_PREREQDATA, t.easy);
    // curl takes 0 as no limit, so 0.0004 seconds, cut down to 0 milliseconds, is raised to 1.
    if (r.timeout > 0) set(CURLOPT_TIMEOUT_MS, std::max(1L, long(r.timeout * 1000)));
    set(CURLOPT_WRITEFUNCTION, OnBody);
    set(CURLOPT_WRITEDATA, &t);
    set(CURLOPT_HEADERFUNCTION, OnHeader);
    set(CURLOPT_HEADERDATA, &t);
    set(CURLOPT_XFERINFOFUNCTION, OnProgress);
    set(CURLOPT_XFERINFODATA, &t);
    set(CURLOPT_NOPROGRESS, r.progress ? 0L : 1L);
    // Parts win: if there are any, body isn't sent.
    if (!r.parts.empty()) {
        t.mime = curl_mime_init(t.easy);
        for (auto& p : r.parts) {
            auto* part = curl_mime_addpart(t.mime);
            curl_mime_name(part, p.name.c_str());
            // The size is given, so a value may hold zero bytes.
            curl_mime_data(part, p.value.data(), p.value.size());
            if (!p.fileName.empty()) curl_mime_filename(part, p.fileName.c_str());
            if (!p.type.empty()) curl_mime_type(part, p.type.c_str());
        }
        set(CURLOPT_MIMEPOST, t.mime);
    } else if (!r.body.empty() || r.method == "POST" || r.method == "PUT") {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(r.body.size()));
        set(CURLOPT_POSTFIELDS, r.body.empty() ? "" : reinterpret_cast<const char*>(r.body.data()));
        // A name with nothing after the colon removes the header curl would add by itself, here
        // the form type it assumes for posted data.
        if (!r.headers.Has("Content-Type")) t.headers = curl_slist_append(t.headers, "Content-Type:");
    }
    if (r.method == "POST") set(CURLOPT_FRESH_CONNECT, 1L);            // on one that was used before the library sends it again when it dies
    // Without this curl would wait for a body that a reply to HEAD never has; the method's name
    // alone doesn't tell it.
    if (r.method == "HEAD") set(CURLOPT_NOBODY, 1L);
    // With CURLOPT_POSTFIELDS curl works as for a POST, whatever the method is called.
    // CURLOPT_POSTREDIR keeps it so after a 301 or 302; otherwise a redirected PUT would keep its
    // name but lose its body.
    if (r.method != "POST") {                              // that one goes on as a GET where it is sent elsewhere, the others stay what they are
        set(CURLOPT_CUSTOMREQUEST, r.method.c_str());
        set(CURLOPT_POSTREDIR, long(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
    }
    // Removes the "Expect: 100-continue" curl adds to larger bodies, which can cost a wait with
    // servers that don't answer it.
    t.headers = curl_slist_append(t.headers, "Expect:");
    // In curl's notation "Name;" sends a header with an empty value, while "Name:" would remove
    // it.
    for (auto& [name, value] : r.headers.all) t.headers = curl_slist_append(t.headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    set(CURLOPT_HTTPHEADER, t.headers);
}
void End(Transfer& t, CURLcode code)
{
    long status = 0;
    curl_easy_getinfo(t.easy, CURLINFO_RESPONSE_CODE, &status);
    t.reply.status = int(status);
    // Takes the error by its own type, so that the waiting side can catch NoAnswer, ErrorStatus
    // and BadReply apart.
    auto fail = [&](auto error) { t.done.Fail(std::make_exception_ptr(std::move(error))); };
    // The order decides. A connection lost while receiving is BadReply if a status had come, and
    // NoAnswer if status is still 0. With CURLE_OK, 400 and up fails, as in "404 NotFound"; a 304,
    // or a 302 that isn't followed, counts as success.
    if (code == CURLE_OPERATION_TIMEDOUT) fail(NoAnswer("Request timeout", t.reply));
    else if (code == CURLE_PARTIAL_FILE || (code == CURLE_RECV_ERROR && status) || code == CURLE_WEIRD_SERVER_REPLY || code == CURLE_WRITE_ERROR || code == CURLE_TOO_MANY_REDIRECTS) fail(BadReply(curl_easy_strerror(code), t.reply));
    else if (code == CURLE_UNSUPPORTED_PROTOCOL || code == CURLE_ABORTED_BY_CALLBACK) fail(BadReply("a redirect to plain http", t.reply));
    else if (code != CURLE_OK) fail(NoAnswer(curl_easy_strerror(code), t.reply));
    else if (status >= 400) fail(ErrorStatus(std::to_string(status) + " " + Web::StatusName(int(status)), t.reply));
    else t.done.Set(t.reply);
}
void Frame()
{
    if (running.empty()) return;
    int still = 0, left = 0;
    // Waits for at most 1 millisecond, and less if something arrives.
    if (!Engine::HasWindow()) curl_multi_poll(multi, nullptr, 0, 1, nullptr);      // frames without a screen run ahead of the network
    curl_multi_perform(multi, &still);
    // Goes over a copy, because a listener may cancel or send and so change running. The copy also
    // keeps each transfer alive during its call.
    for (auto& [easy, t] : std::map(running)) TellProgress(*t);
    while (auto* m = curl_multi_info_read(multi, &left)) {
        if (m->msg != CURLMSG_DONE) continue;
        auto f = running.find(m->easy_handle);
        if (f == running.end()) continue;
        // Holds the transfer beyond the erase below, until End is done with it.
        auto t = f->second;
        // Read before the handle is removed, since the message m points to doesn't outlast that.
        auto code = m->data.result;
        running.erase(f);
        curl_multi_remove_handle(multi, t->easy);
        End(*t, code);
    }
}
// The caller has to hold a pointer of its own: a reference to the one in running would die with
// the erase.
void Abort(const std::shared_ptr<Transfer>& t)
{
    // If Frame has already taken the transfer out, nothing is erased and the handle isn't removed
    // twice.
    if (running.erase(t->easy)) curl_multi_remove_handle(multi, t->easy);
    t->done.Cancel();
}
}

namespace Web {
Task<WebReply> Send(WebRequest request, CancellationToken token)
{
    token.ThrowIfCancelled();
    // Refusals throw before any handle exists, so there is nothing to clean up.
    if (auto why = Refused(request); !why.empty()) throw NoAnswer(why);
    auto t = std::make_shared<Transfer>();
    t->request = std::move(request);
    Prepare(*t);
    running[t->easy] = t;
    curl_multi_add_handle(multi, t->easy);
    // Weak, so that a token that lives long doesn't keep the transfer and its reply in memory.
    std::weak_ptr<Transfer> weak = t;
    std::function<void()> abort = [weak] { if (auto t = weak.lock()) Abort(t); };
    token.OnCancel(abort);
    // The wait needs only this. Letting go of t leaves running as the owner, so handle and buffers
    // are freed as soon as the transfer ends, not when the coroutine does.
    auto done = t->done;
    t = nullptr;
    co_return co_await done.Wait();
}
bool IsPage(const WebReply& reply)
{
    auto text = reply.Text();
    // The characters work as a set: the three bytes of a UTF-8 byte order mark and blanks are
    // skipped in whatever order they come. XML begins with "<" too and counts as a page; an empty
    // reply doesn't.
    auto first = text.find_first_not_of("\xEF\xBB\xBF \t\r\n");
    return first != text.npos && text[first] == '<';
}
std::string StatusName(int status)
{
    static const std::map<int, const char*> names{
        {100, "Continue"}, {101, "SwitchingProtocols"}, {200, "OK"}, {201, "Created"}, {202, "Accepted"}, {203, "NonAuthoritativeInformation"}, {204, "NoContent"}, {205, "ResetContent"}, {206, "PartialContent"},
        {300, "MultipleChoices"}, {301, "MovedPermanently"}, {302, "Found"}, {303, "SeeOther"}, {304, "NotModified"}, {305, "UseProxy"}, {306, "Unused"}, {307, "TemporaryRedirect"},
        {400, "BadRequest"}, {401, "Unauthorized"}, {402, "PaymentRequired"}, {403, "Forbidden"}, {404, "NotFound"}, {405, "MethodNotAllowed"}, {406, "NotAcceptable"}, {407, "ProxyAuthenticationRequired"}, {408, "RequestTimeout"}, {409, "Conflict"}, {410, "Gone"}, {411, "LengthRequired"},
        {412, "PreconditionFailed"}, {413, "RequestEntityTooLarge"}, {414, "RequestUriTooLong"}, {415, "UnsupportedMediaType"}, {416, "RequestedRangeNotSatisfiable"}, {417, "ExpectationFailed"}, {422, "UnprocessableEntity"}, {429, "TooManyRequests"},
        {500, "InternalServerError"}, {501, "NotImplemented"}, {502, "BadGateway"}, {503, "ServiceUnavailable"}, {504, "GatewayTimeout"}, {505, "HttpVersionNotSupported"}, {507, "InsufficientStorage"}};
    auto f = names.find(status);
    // A code that isn't in the table comes back as its number: 418 gives "418".
    return f == names.end() ? std::to_string(status) : f->second;
}
bool IsReachable()
{
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    // One interface that is up, has an IPv4 or IPv6 address and isn't loopback is enough. ifa_addr
    // is null for interfaces without an address, so it is tested first. No host is asked, so true
    // doesn't promise that a request gets through.
    bool found = false;
    for (auto* i = all; i; i = i->ifa_next)
        found |= i->ifa_addr && (i->ifa_addr->sa_family == AF_INET || i->ifa_addr->sa_family == AF_INET6) && (i->ifa_flags & IFF_UP) && !(i->ifa_flags & IFF_LOOPBACK);
    freeifaddrs(all);
    return found;
}
void Open()
{
    // curl's global setup has to come before its other calls. Call Open once: another multi would
    // leave the running handles in the old one.
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
    Engine::AddPart(Engine::Place::Input, Frame);
    auto drop = [] {
        // The handles leave multi before clear destroys the transfers, whose destructors clean
        // them up.
        for (auto& [easy, t] : running) curl_multi_remove_handle(multi, easy);
        running.clear();
    };
    Engine::AddPart(Engine::Place::Closing, drop);
}
}
