#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// A port of this machine to which the system's browser comes back. It listens on a thread of its own: the browser wants
// its page while the game stands still behind it.
class LocalPort {
public:
    using Page = std::function<std::string(const std::string& target)>;        // called on the port's thread
    static constexpr const char* GoBack = "You can close this page and go back to the game.";
    static std::string PlainPage(std::string_view text, bool isDone = true);
    // Answers addresses that begin with the path by their page, or by a plain one that sends the player back to the game. Throws where the port is taken.
    LocalPort(int port, std::string path, Page page = {});
    ~LocalPort();
    std::string Next();                                    // path and query of the next visit, or "" as long as none came
private:
    struct Listener;
    std::unique_ptr<Listener> listener;
};
