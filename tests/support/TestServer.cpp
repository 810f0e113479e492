/*
 * Answers HTTP requests of a test over loopback. Start binds the socket and runs Serve on a
 * thread; Serve gives each accepted connection a thread in Talk, which reads requests one after
 * another, records them, looks up an answer and sends it. The table and the recorded requests are
 * shared with the test's thread and are touched under the lock. Stop sets a flag that the waiting
 * loops look at every few milliseconds, then joins the threads.
 */
#include "support/TestServer.h"
#include <arpa/inet.h>
#include <cstring>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

std::string TestServer::Request::Header(const std::string& name) const
{
    // The name matches in either case and must end at the colon. For "content-length: 5" the
    // search starts at 14, skips colon and blank, and returns "5"; a header without a value gives
    // "".
    for (auto& h : headers) if (h.size() > name.size() && h[name.size()] == ':' && strncasecmp(h.c_str(), name.c_str(), name.size()) == 0) return h.substr(h.find_first_not_of(": ", name.size()) == h.npos ? h.size() : h.find_first_not_of(": ", name.size()));
    return "";
}
TestServer::TestServer() { Start(); }
TestServer::~TestServer() { Stop(); }
void TestServer::Start()
{
    stops = false;
    listening = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    int yes = 1;
    setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // Port 0 at first lets the system choose. The chosen one is kept below, so a later Start comes
    // back under the same address.
    at.sin_port = htons(uint16_t(port));
    if (bind(listening, reinterpret_cast<sockaddr*>(&at), sizeof at) != 0 || listen(listening, 16) != 0) throw std::runtime_error("the test server can't listen");
    socklen_t size = sizeof at;
    getsockname(listening, reinterpret_cast<sockaddr*>(&at), &size);
    port = ntohs(at.sin_port);
    thread = std::thread([this] { Serve(); });
}
void TestServer::Stop()
{
    // A second call, such as the destructor's after an explicit Stop, finds the flag set and does
    // nothing.
    if (stops.exchange(true)) return;
    // Serve adds to talks, so it must have ended before the list is walked.
    thread.join();
    for (auto& t : talks) t.join();
    talks.clear();
    close(listening);
}
std::string TestServer::Address() const { return "http://127.0.0.1:" + std::to_string(port); }
void TestServer::On(std::string method, std::string target, Answer answer) { On(std::move(method), std::move(target), [answer](const Request&) { return answer; }); }
void TestServer::On(std::string method, std::string target, std::function<Answer(const Request&)> f)
{
    std::lock_guard guard(lock);
    table[{std::move(method), std::move(target)}] = std::move(f);
}
std::vector<TestServer::Request> TestServer::Requests() const { std::lock_guard guard(lock); return requests; }
void TestServer::Clear() { std::lock_guard guard(lock); requests.clear(); }
void TestServer::Serve()
{
    while (!stops) {
        pollfd p{listening, POLLIN, 0};
        if (poll(&p, 1, 10) <= 0) continue;
        int connection = accept4(listening, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection >= 0) talks.emplace_back([this, connection] { Talk(connection); close(connection); });
    }
}
void TestServer::Talk(int connection)
{
    std::string in;
    char part[16384];
    auto more = [&] {
        while (!stops) {
            pollfd p{connection, POLLIN, 0};
            int ready = poll(&p, 1, 20);
            if (ready < 0) return false;
            if (ready == 0) continue;
            ssize_t n = recv(connection, part, sizeof part, 0);
            if (n <= 0) return false;
            in.append(part, size_t(n));
            return true;
        }
        return false;
    };
    for (;;) {
        size_t end;
        while ((end = in.find("\r\n\r\n")) == in.npos) if (!more()) return;
        Request r;
        size_t at = in.find("\r\n");
        auto line = in.substr(0, at);
        auto space = line.find(' ');
        r.method = line.substr(0, space);
        r.target = line.substr(space + 1, line.rfind(' ') - space - 1);
        // Each round takes the line after the break at "at". The last header's break is the one at
        // "end", which ends the loop.
        while (at < end) { size_t next = in.find("\r\n", at + 2); r.headers.push_back(in.substr(at + 2, next - at - 2)); at = next; }
        size_t length = size_t(std::atol(r.Header("Content-Length").c_str()));
        while (in.size() < end + 4 + length) if (!more()) return;
        r.body = in.substr(end + 4, length);
        // Bytes beyond this request stay in the buffer as the start of the next one.
        in.erase(0, end + 4 + length);
        // Copied out under the lock and called without it, so that a handler may call On or
        // Requests itself.
        std::function<Answer(const Request&)> f;
        {
            std::lock_guard guard(lock);
            requests.push_back(r);
            auto found = table.find({r.method, r.target});
            if (found == table.end()) found = table.find({r.method, r.target.substr(0, r.target.find('?'))});
            if (found != table.end()) f = found->second;
        }
        Answer a = f ? f(r) : Answer{404, "nothing here", {}, 0, -1};
        for (float waited = 0; waited < a.delay && !stops; waited += 0.005f) usleep(5000);
        std::string out = "HTTP/1.1 " + std::to_string(a.status) + " Answer\r\nContent-Length: " + std::to_string(a.body.size()) + "\r\n";
        for (auto& h : a.headers) out += h + "\r\n";
        // A HEAD reply tells the body's length but leaves the body out.
        out += "\r\n" + (r.method == "HEAD" ? "" : a.body);
        // Counted from the status line on, so a small number cuts within the headers.
        if (a.cutAfter >= 0) out.resize(std::min(out.size(), size_t(a.cutAfter)));
        send(connection, out.data(), out.size(), MSG_NOSIGNAL);
        if (a.cutAfter >= 0) return;
    }
}
