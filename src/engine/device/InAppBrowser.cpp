#include "engine/device/Device.h"
#include "engine/base/Log.h"
#include "engine/web/Url.h"
#include <arpa/inet.h>
#include <atomic>
#include <cerrno>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// A port of this machine to which the system's browser comes back. Asking it never waits.
class LocalPort {
public:
    explicit LocalPort(int port) : listening(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
    {
        sockaddr_in at{};
        at.sin_family = AF_INET;
        at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        at.sin_port = htons(uint16_t(port));
        int yes = 1;
        setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        if (bind(listening, reinterpret_cast<sockaddr*>(&at), sizeof at) == 0 && listen(listening, 8) == 0) return;
        close(listening);
        throw Failure("port " + std::to_string(port) + " of this device is taken");
    }
    LocalPort(const LocalPort&) = delete;
    ~LocalPort()
    {
        for (auto& v : visits) close(v.socket);
        close(listening);
    }
    // The path and query of a request that begins so, or "" as long as none came
    std::string Visited(std::string_view begins)
    {
        for (int s; (s = accept4(listening, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) visits.push_back({s, ""});
        std::string found;
        std::erase_if(visits, [&](Visit& v) {
            if (!Hear(v)) return false;
            auto target = v.heard.starts_with("GET ") ? v.heard.substr(4, v.heard.find(' ', 4) - 4) : "";
            bool ours = !target.empty() && target.starts_with(begins);
            Answer(v.socket, ours);
            if (ours) found = target;
            return true;
        });
        return found;
    }
private:
    struct Visit { int socket; std::string heard; };
    static bool Hear(Visit& v)                             // until its headers have ended, or nothing more comes
    {
        char part[4096];
        ssize_t n;
        while ((n = recv(v.socket, part, sizeof part, 0)) > 0 && v.heard.size() < 65536) v.heard.append(part, size_t(n));
        return v.heard.find("\r\n\r\n") != v.heard.npos || n >= 0 || errno != EAGAIN;
    }
    static void Answer(int socket, bool ours)
    {
        std::string page = ours ? "<!doctype html><title>✓</title><body style='font:2em sans-serif;text-align:center;padding:2em'><p style='font-size:5em;margin:0;color:#4a4'>✓<p>You can close this page and go back to the game." : "";
        auto reply = std::string(ours ? "HTTP/1.1 200 OK" : "HTTP/1.1 404 Not Found") + "\r\nContent-Type: text/html; charset=utf-8\r\nConnection: close\r\nContent-Length: " + std::to_string(page.size()) + "\r\n\r\n" + page;
        send(socket, reply.data(), reply.size(), MSG_NOSIGNAL);
        close(socket);
    }
    int listening;
    std::vector<Visit> visits;
};

static void Open(std::string address) { if (!Device::OpenAddress(std::move(address))) throw Failure("this device opens no browser"); }
static Task<std::string> VisitFromPort(std::string address, Url back, CancellationToken token)
{
    LocalPort port(back.port);
    std::string target;
    std::atomic<bool> visited = false;
    // On a thread of its own: the browser wants its page while the game stands still behind it
    std::jthread listening([&](std::stop_token ending) {
        while (!visited && !ending.stop_requested()) {
            target = port.Visited(back.path);
            visited = !target.empty();
            if (!visited) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    });
    Open(std::move(address));
    auto isVisited = [&] { return visited.load(); };
    co_await Until(isVisited, token);
    co_return "http://" + back.host + ":" + std::to_string(back.port) + target;
}
static Task<std::string> VisitFromLink(std::string address, std::string begins, CancellationToken token)
{
    Completion<std::string> answer;
    std::function<void(const std::string&)> heard = [answer, begins](const std::string& link) mutable { if (link.starts_with(begins)) answer.Set(link); };
    auto listening = Device::LinkOpened().Add(heard);
    std::string link;
    try {
        Open(std::move(address));
        link = co_await answer.Wait(token);
    } catch (...) { listening.End(); throw; }
    listening.End();
    co_return link;
}
Task<std::string> InAppBrowser::Visit(std::string address, std::string begins, CancellationToken token)
{
    auto back = Url::Parse(begins);
    return back && back->scheme == "http" && back->IsLoopback() && back->port ? VisitFromPort(std::move(address), *back, token) : VisitFromLink(std::move(address), begins, token);
}
