/*
 * Checks how FtpManager chooses between its local and its web address, and how it lists and
 * fetches files. An echo server tells the manager its outside address, and a small FTP server on a
 * thread of its own answers the transfers. What the manager has found out is static, so the first
 * test resets it before each case, and the second sets it beforehand to skip the question and go
 * to the web address.
 */
#include "authoring/FtpManager.h"
#include "engine/web/Web.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace Veltrix::Duvorov;

// Answers one login, then lists or hands over files
class FileServer {
public:
    // Members are initialised in the order they are declared. The ports come first, so their zeros
    // do not wipe out what Listen wrote, and the thread comes last, so it starts with both sockets
    // open. It serves one connection at a time until accept fails.
    FileServer() : control(Listen(port)), data(Listen(dataPort)), thread([this] { for (int c; (c = accept(control, nullptr, nullptr)) >= 0; close(c)) Talk(c); }) {}
    ~FileServer()
    {
        // Shutting the socket down wakes the accept the thread is blocked in, which ends its loop.
        // The sockets are closed after the join, when the thread no longer uses them.
        shutdown(control, SHUT_RDWR);
        thread.join();
        close(control);
        close(data);
    }
    int port = 0, dataPort = 0;
private:
    static int Listen(int& port)
    {
        int s = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in at{};
        at.sin_family = AF_INET;
        at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof at;
        // Port 0 lets the system pick a free one, and getsockname below reads which it was.
        bind(s, reinterpret_cast<sockaddr*>(&at), size);
        listen(s, 4);
        getsockname(s, reinterpret_cast<sockaddr*>(&at), &size);
        port = ntohs(at.sin_port);
        return s;
    }
    void Talk(int c) const
    {
        // Without MSG_NOSIGNAL, writing to a client that has hung up would end the whole test
        // process with a signal.
        auto say = [c](const std::string& text) { return send(c, (text + "\r\n").data(), text.size() + 2, MSG_NOSIGNAL) > 0; };
        auto hand = [&](const std::string& bytes) {
            say("150 here it comes");
            int to = accept(data, nullptr, nullptr);
            send(to, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            // Closing the data connection is what marks the end of the file; the 226 on the
            // control connection follows it.
            close(to);
            say("226 done");
        };
        std::string line;
        say("220 hello");
        for (char sign; recv(c, &sign, 1, 0) == 1;) {
            // Commands end in CR LF: the CR is dropped and the LF completes the line.
            if (sign == '\r') continue;
            if (sign != '\n') { line += sign; continue; }
            auto said = std::exchange(line, "");
            if (said == "USER dev") say("331 password?");
            else if (said == "PASS secret") say("230 welcome");
            else if (said.starts_with("PASS")) say("530 no");
            else if (said == "PWD") say("257 \"/\"");
            else if (said.starts_with("CWD") || said.starts_with("TYPE")) say("250 fine");
            else if (said == "EPSV") say("229 (|||" + std::to_string(dataPort) + "|)");
            else if (said == "NLST") hand("a 1.png\r\nweb/Runner/b.png\r\n../../c.png\r\n..\r\n");
            else if (said == "RETR b.png") hand("pixels\n");
            else say("502 unknown");
        }
    }
    int control, data;
    std::thread thread;
};

class FtpManagerTest : public EngineTest {
protected:
    static FtpManager& Make(const std::string& echo, const std::string& web)
    {
        auto* m = (new SceneObject("Server"))->Add<FtpManager>();
        m->m_FtpLocal = "10.0.0.9";
        m->m_FtpWeb = web;
        m->m_EchoAddress = echo;
        m->m_User = "dev";
        m->m_PassWord = "secret";
        // Waits at most 600 frames. Where the static flag is already set, no frame passes.
        for (int i = 0; i < 600 && !FtpManager::IsLocalComputed(); ++i) Engine::Step();
        return *m;
    }
};
TEST_F(FtpManagerTest, FindsOutWhereItIs)
{
    TestServer echo;
    struct { const char* reply; const char* web; const char* path; } cases[] = {
        {"<body>Current IP Address:  127.0.0.1 </body>", "127.0.0.1", "ftp://10.0.0.9/web/Runner/"},
        {"<body>Current IP Address: 203.0.113.7</body>", "127.0.0.1", "ftp://127.0.0.1/web/Runner/"},
        {"busy: later", "127.0.0.1", "ftp://10.0.0.9/web/Runner/"}};       // an odd answer ends it too
    for (auto& c : cases) {
        ResetStatics();
        echo.On("GET", "/", TestServer::Answer{.body = c.reply, .headers = {}});
        auto& m = Make(echo.Address() + "/", c.web);
        EXPECT_TRUE(FtpManager::IsLocalComputed()) << c.reply;
        EXPECT_EQ(m.ComputePath("web/Runner/"), c.path) << c.reply;
    }
    // The answer is kept in statics, so a second manager sends no further request.
    auto asked = echo.Requests().size();
    Make(echo.Address() + "/", "127.0.0.1");               // once in a run
    Engine::Step(10);
    EXPECT_EQ(echo.Requests().size(), asked);
}
TEST_F(FtpManagerTest, ListsAndFetchesWithPlainNames)
{
    FileServer server;
    FtpManager::m_IsLocalComputed = true;
    FtpManager::m_IsLocal = false;
    auto& m = Make("", "127.0.0.1:" + std::to_string(server.port));
    // Of the four listed names the folders are cut off, and the bare \"..\" is dropped because no
    // file name is left.
    EXPECT_EQ(m.GetFileList("web/Runner/"), (std::vector<std::string>{"a 1.png", "b.png", "c.png"}));
    EXPECT_EQ(m.DownLoadData("web/Runner/b.png"), "pixels\n");
    // An unknown file is answered with 502 and a wrong password with 530, and they surface as
    // different exceptions.
    EXPECT_THROW(m.DownLoadData("web/Runner/none.png"), WebError);
    m.m_PassWord = "wrong";
    EXPECT_THROW(m.GetFileList("web/Runner/"), ErrorStatus);
}
