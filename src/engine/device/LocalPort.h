#pragma once
#include <memory>
#include <string>

// A port of this machine to which the system's browser comes back. It listens on a thread of its own: the browser wants
// its page while the game stands still behind it.
class LocalPort {
public:
    // Answers addresses that begin with the path by the page, or by a plain one that sends the player back to the game. Throws where the port is taken.
    LocalPort(int port, std::string path, std::string page = "");
    ~LocalPort();
    std::string Next();                                    // path and query of the next visit, or "" as long as none came
private:
    struct Listener;
    std::unique_ptr<Listener> listener;
};
