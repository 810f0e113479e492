/*
 * Listens on a loopback TCP port and speaks just enough HTTP to answer a browser's visit and
 * remember its target. The Listener's thread polls about every 10 ms: it accepts connections,
 * collects each request, answers it and queues the target, which the owner fetches through Next().
 * The two threads share that queue under the lock, while the open visits belong to the port's
 * thread until it has been joined.
 */
#include "engine/device/LocalPort.h"
#include "engine/base/Log.h"
#include <arpa/inet.h>
#include <cerrno>
#include <deque>
#include <mutex>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

std::string LocalPort::PlainPage(std::string_view text, bool isDone)
{
    std::string sign = isDone ? "✓" : "✗", colour = isDone ? "#4a4" : "#c63";
    return "<!doctype html><meta name='viewport' content='width=device-width'><title>" + sign + "</title><body style='font:2em sans-serif;text-align:center;padding:2em'><p style='font-size:5em;margin:0;color:" + colour + "'>" + sign + "<p>" + std::string(text);
}

struct LocalPort::Listener {
    struct Visit { int socket; std::string heard; };
    std::string path;
    Page page;
    int listening;
    std::vector<Visit> visits;
    std::mutex lock;
    std::deque<std::string> targets;                       // not asked for yet
    std::jthread thread;                                   // last: it ends before the rest goes

    Listener(int port, std::string path, Page page)
        : path(std::move(path)), page(std::move(page)), listening(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))
    {
        sockaddr_in at{};
        at.sin_family = AF_INET;
        at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        at.sin_port = htons(uint16_t(port));
        int yes = 1;
        setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        // A destructor doesn't run for a constructor that throws, so the socket is closed here by
        // hand.
        if (bind(listening, reinterpret_cast<sockaddr*>(&at), sizeof at) != 0 || listen(listening, 8) != 0) {
            close(listening);
            throw Failure("port " + std::to_string(port) + " of this device is taken");
        }
        // Started last, as Serve() needs the other members and a socket that already listens.
        thread = std::jthread([this](std::stop_token ending) {
            while (!ending.stop_requested()) {
                Serve();
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        });
    }
    ~Listener()
    {
        // Serve() may still be using the sockets, so they are closed only after the join.
        thread.request_stop();
        thread.join();
        for (auto& v : visits) close(v.socket);
        close(listening);
    }
    void Serve()
    {
        // Neither kind of socket blocks: the loop ends once nobody waits, and a slow visitor
        // doesn't hold up the others.
        for (int s; (s = accept4(listening, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) visits.push_back({s, ""});
        std::erase_if(visits, [&](Visit& v) {
            if (!Hear(v)) return false;
            // In "GET /back?x=1 HTTP/1.1" the second space is at 13, so 13 - 4 = 9 characters are
            // kept. Other methods give "" and so a 404.
            auto target = v.heard.starts_with("GET ") ? v.heard.substr(4, v.heard.find(' ', 4) - 4) : "";
            bool ours = !target.empty() && target.starts_with(path);
            Answer(v.socket, ours ? PageFor(target) : "");
            if (ours) {
                // Locked for the push alone: the page is made and sent without the lock, so Next()
                // doesn't wait for either.
                std::scoped_lock held(lock);
                targets.push_back(target);
            }
            return true;
        });
    }
    static bool Hear(Visit& v)                             // until its headers have ended, or nothing more comes
    {
        char part[4096];
        ssize_t n;
        while ((n = recv(v.socket, part, sizeof part, 0)) > 0 && v.heard.size() < 65536) v.heard.append(part, size_t(n));
        // EAGAIN alone means that more may come in a later round. At 0 the browser has closed its
        // side, and above 0 the size limit has ended the loop.
        return v.heard.find("\r\n\r\n") != v.heard.npos || n >= 0 || errno != EAGAIN;
    }
    std::string PageFor(const std::string& target) const
    {
        auto chosen = page ? page(target) : "";
        return chosen.empty() ? PlainPage(GoBack) : chosen;
    }
    static void Answer(int socket, const std::string& body)
    {
        // An empty body stands for 404. PageFor() falls back to the plain page, so a target of
        // ours doesn't end up here empty.
        auto reply = std::string(!body.empty() ? "HTTP/1.1 200 OK" : "HTTP/1.1 404 Not Found") + "\r\nContent-Type: text/html; charset=utf-8\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        // Without the flag, a browser that has already gone would raise SIGPIPE, which by default
        // ends the whole game.
        send(socket, reply.data(), reply.size(), MSG_NOSIGNAL);
        close(socket);
    }
};

LocalPort::LocalPort(int port, std::string path, Page page) : listener(std::make_unique<Listener>(port, std::move(path), std::move(page))) {}
LocalPort::~LocalPort() = default;
std::string LocalPort::Next()
{
    std::scoped_lock held(listener->lock);
    if (listener->targets.empty()) return "";
    auto target = std::move(listener->targets.front());
    listener->targets.pop_front();
    return target;
}
