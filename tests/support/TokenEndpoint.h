#pragma once
#include "support/TestServer.h"
#include <map>
#include <mutex>
#include <set>

// An account server's tokens, with a memory: a code counts once, for its own redirect address and verifier; a refresh token is dead once it was used
class TokenEndpoint {
public:
    explicit TokenEndpoint(TestServer& server);            // answers POST /token
    // What the login page would lead back with, for the address that opened it
    std::string CodeFor(const std::string& loginPage);
    int refreshes = 0;
    bool renews = true;                                    // else a refresh leaves the refresh token out
private:
    struct Login { std::string redirect, challenge; };
    TestServer::Answer Serve(const TestServer::Request& request);
    TestServer::Answer Grant(bool withRefreshToken);
    std::mutex lock;
    std::map<std::string, Login> codes;
    std::set<std::string> alive;                           // refresh tokens
    int given = 0;
};
