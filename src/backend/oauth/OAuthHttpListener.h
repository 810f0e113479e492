#pragma once
#include "engine/base/Events.h"
#include "engine/device/LocalPort.h"
#include "backend/oauth/OAuthManager.h"

namespace Nimbal::Backend::OAuth {
// Receives the code on a port of this machine. The login itself doesn't need it: its browser hears such a port, too.
class OAuthHttpListener : public Shared, public IDisposable {
public:
    Event<const std::string&, const std::string&> AuthCodeReceived;    // code, state; on the main thread
    ~OAuthHttpListener() override { Destroy(); }
    void Initialize(const std::string& redirectUri, const std::string& htmlPage);
    void GetAuthCodeAsync();                               // waits for one request
    bool ListeningThreadIsWorking() const { return waits; }
    virtual void OnAuthCodeReceived(const std::string& code, const std::string& state) { AuthCodeReceived(code, state); }
    void Destroy();
    void Dispose() override { Destroy(); }
private:
    Task<> WaitForCode(CancellationToken token);
    std::unique_ptr<LocalPort> http;
    CancellationSource listening;
    bool waits = false;
};
}
// Lists of the ports on which a Windows machine listens
namespace Nimbal::Backend::OAuth::Utils {
struct Port {
    int32_t port_number = 0;
    std::string process_name, protocol, state;
    int32_t pid = 0;
    std::string name() const { return process_name + " (" + protocol + " port " + std::to_string(port_number) + ")"; }
};
namespace OSUtils {
    std::vector<Port> ParseNetstatOutput(const std::string& output, const std::vector<std::string>& filters = {});
    std::string LookupProcess(int32_t pid);                // its name, or "-"
}
}
namespace Extensions { bool ContainsAll(std::string_view text, const std::vector<std::string>& values); }
