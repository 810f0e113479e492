/*
 * Passes a link from one process to another through a Unix datagram socket in a folder given by
 * its descriptor. The later start calls HandOver() and waits for a one-byte answer; the open game
 * calls Listen(), polls Next(), which also answers, and ends with Close(). HandOver() has to be
 * tried before Listen(), which takes the name away from whoever holds it.
 */
#include "engine/device/SecondStart.h"
#include "engine/web/Url.h"
#include <cstdio>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

namespace SecondStart {
static constexpr size_t Longest = 8192;                    // of a link
static int ear = -1;
static sockaddr_un here;

static sockaddr* Any(sockaddr_un& at) { return reinterpret_cast<sockaddr*>(&at); }
static sockaddr_un Place(int folder)
{
    sockaddr_un at{};
    at.sun_family = AF_UNIX;
    // The descriptor has to stay open until Close(), which unlinks by this same path.
    std::snprintf(at.sun_path, sizeof at.sun_path, "/proc/self/fd/%d/.open", folder);      // the folder's own path may be too long for a socket
    return at;
}

bool HandOver(int folder, const std::string& link)
{
    int mouth = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    timeval patience{10, 0};                               // the open game may be loading
    setsockopt(mouth, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    setsockopt(mouth, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    auto there = Place(folder), own = there;
    char answer;
    // The first step that fails ends the chain. Without the bind, Next() would have no address to
    // answer.
    bool isHeard = link.size() <= Longest
        && bind(mouth, Any(own), sizeof own.sun_family) == 0           // to any free name, for the answer
        && sendto(mouth, link.data(), link.size(), 0, Any(there), sizeof there) >= 0
        && recv(mouth, &answer, 1, 0) == 1;
    close(mouth);
    return isHeard;
}
void Listen(int folder)
{
    if (ear >= 0) return;
    here = Place(folder);
    ear = socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    unlink(here.sun_path);                                 // left by a game that was killed
    // On Linux, bind() gives the file it creates the mode that the socket has by then.
    fchmod(ear, 0600);                                     // from the first moment
    if (bind(ear, Any(here), sizeof here) != 0) close(std::exchange(ear, -1));
}
std::optional<std::string> Next()
{
    // The extra byte tells a link of exactly 8192 bytes from a longer one, which is cut at 8193.
    char text[Longest + 1];
    sockaddr_un from;
    socklen_t length = sizeof from;
    auto size = recvfrom(ear, text, sizeof text, 0, Any(from), &length);
    if (size < 0) return {};
    // Answered before the link is checked: a start without a usable link has been heard too.
    sendto(ear, "!", 1, 0, Any(from), length);
    std::string link(text, size_t(size));
    return link.size() <= Longest && Url::Parse(link) ? link : "";
}
void Close()
{
    if (ear < 0) return;
    unlink(here.sun_path);
    close(std::exchange(ear, -1));
}
}
