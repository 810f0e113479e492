#pragma once
#include "engine/base/Files.h"
#include <cstdint>
#include <string>

namespace Tamboro::Family::Login {
// Reads what a token tells of itself; nobody checks its signature here
struct JWTTokenDecoder {
    struct JWTHeader { std::string kid, typ, alg; };
    struct JWTPayload {
        std::string sub, iss;                              // user id, issuer
        int64_t exp = 0, iat = 0;                          // seconds since 1970
        std::string jti, sid;
    };
    // Fail on what is no such token; the failure never repeats its text
    static void Decode(const std::string& accessToken, JWTHeader& header, JWTPayload& payload);
    static Bytes Base64UrlDecode(std::string input);
    static std::string ExtractUserIDFromToken(const std::string& accessToken);     // "" if it names nobody
};
}
