/*
 * Waits on a port of this machine for one request that carries a login code and, apart from that,
 * parses netstat listings into ports. Initialize opens the port, GetAuthCodeAsync starts the
 * detached WaitForCode, and that closes the port before it fires AuthCodeReceived, so a further
 * login needs Initialize again. Destroy ends the wait at any point and may be called repeatedly.
 */
#include "backend/oauth/OAuthHttpListener.h"
#include "backend/oauth/DeepLinkListener.h"
#include "engine/web/Url.h"
#include <algorithm>
#include <iterator>
#include <sstream>

namespace Nimbal::Backend::OAuth {
void OAuthHttpListener::Initialize(const std::string& redirectUri, const std::string& htmlPage)
{
    if (http) throw Failure("OAuthHttpListener already Initialized");
    // For a redirect address that ends in :8080/cb the prefix ends in /cb/, and LocalPort gets
    // port 8080 and the path /cb.
    auto prefix = redirectUri.ends_with('/') ? redirectUri : redirectUri + "/";
    auto url = Url::Parse(prefix);
    if (!url || !url->IsLoopback() || !url->port) throw Failure("no port of this machine: " + prefix);
    Log::Info("Initializing with " + prefix);
    LocalPort::Page page = [htmlPage](auto&) { return htmlPage; };
    http = std::make_unique<LocalPort>(url->port, url->path.substr(0, url->path.size() - 1), page);       // browsers come with and without the last "/"
}
void OAuthHttpListener::GetAuthCodeAsync()
{
    if (waits) throw LoginException("Authentication has already been started !");
    if (!http) throw Failure("OAuthHttpListener is not initialized");
    waits = true;
    listening = CancellationSource();
    Detach(WaitForCode(listening.Token()));
}
Task<> OAuthHttpListener::WaitForCode(CancellationToken token)
{
    std::string target;
    // Polled until Next yields a request. http is tested as well because Destroy may have taken
    // the port away.
    auto visited = [&] { return http && !(target = http->Next()).empty(); };
    co_await Until(visited, token);
    waits = false;
    http = nullptr;
    // target begins with the path; the host in front only makes it a whole address to parse.
    auto url = "http://localhost" + target, code = DeepLinkListener::GetParameterValueFromUrl(url, "code");
    OnAuthCodeReceived(code, DeepLinkListener::GetParameterValueFromUrl(url, "state"));
    if (code.empty()) throw Failure("Received authorization code was empty");
}
void OAuthHttpListener::Destroy()
{
    if (std::exchange(waits, false)) Log::Info("Destroying thread");
    listening.Cancel();
    if (http) {
        Log::Info("Stopping HttpListener");
        Log::Info("Closing HttpListener");
        http = nullptr;
    }
    Log::Info("oauthHttpListener destroyed");
}
}

bool Extensions::ContainsAll(std::string_view text, const std::vector<std::string>& values)
{
    // An empty list gives true, so ParseNetstatOutput without filters drops no line here.
    return std::ranges::all_of(values, [&](auto& v) { return text.find(v) != text.npos; });
}
namespace Nimbal::Backend::OAuth::Utils {
std::vector<Port> OSUtils::ParseNetstatOutput(const std::string& output, const std::vector<std::string>& filters)
{
    std::vector<Port> ports;
    std::istringstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        if (!Extensions::ContainsAll(line, filters)) continue;
        std::istringstream words(line);
        std::vector<std::string> w{std::istream_iterator<std::string>(words), {}};       // protocol, local and remote address, state but for UDP, process
        bool udp = !w.empty() && w[0] == "UDP";
        // "TCP [::1]:8080 [::]:0 LISTENING 42" has five words and gives TCPv6, 8080, LISTENING and
        // 42. A UDP line has no state, so its process is w[3]. Headings fail on their first word.
        if (w.size() < (udp ? 4 : 5) || (!udp && w[0] != "TCP")) continue;
        // The last colon counts, as IPv6 addresses contain others.
        auto colon = w[1].rfind(':');
        Port p;
        p.protocol = w[0] + (w[1].find('[') == w[1].npos ? "v4" : "v6");
        p.port_number = colon == w[1].npos ? 0 : std::atoi(w[1].c_str() + colon + 1);
        p.state = udp ? "" : w[3];
        p.pid = std::atoi(w[udp ? 3 : 4].c_str());
        p.process_name = LookupProcess(p.pid);
        ports.push_back(p);
    }
    return ports;
}
std::string OSUtils::LookupProcess(int32_t pid)
{
    try {
        auto name = Files::ReadText("/proc/" + std::to_string(pid) + "/comm");
        return name.substr(0, name.find('\n'));
    } catch (const std::exception&) { return "-"; }
}
}
