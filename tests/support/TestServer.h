#pragma once
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small web server inside the test, on a loopback port of its own. It answers from a table and keeps what it was sent, byte for byte.
class TestServer {
public:
    struct Answer {
        int status = 200;
        std::string body;
        std::vector<std::string> headers{};                // "ETag: \"5\""
        float delay = 0;                                   // seconds
        int cutAfter = -1;                                 // bytes of the reply, then the connection ends
    };
    struct Request {
        std::string method, target, body;
        std::vector<std::string> headers;                  // as sent, in order
        std::string Header(const std::string& name) const;
    };
    TestServer();
    ~TestServer();
    std::string Address() const;                           // "http://127.0.0.1:45123"
    void On(std::string method, std::string target, Answer answer);    // a target without "?" answers whatever the query
    void On(std::string method, std::string target, std::function<Answer(const Request&)> f);
    std::vector<Request> Requests() const;
    void Clear();                                          // forgets requests, keeps the table
    void Stop();                                           // from now on nobody answers
    void Start();                                          // on the same port
private:
    void Serve();
    void Talk(int connection);
    int listening = -1, port = 0;
    std::atomic<bool> stops{false};
    std::thread thread;
    std::vector<std::thread> talks;
    mutable std::mutex lock;
    std::map<std::pair<std::string, std::string>, std::function<Answer(const Request&)>> table;
    std::vector<Request> requests;
};
