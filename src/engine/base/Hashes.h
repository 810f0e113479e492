#pragma once
#include "Files.h"
#include <string>
#include <string_view>

namespace Hashes {
    Bytes Sha256(std::string_view data);
    Bytes Md5(std::string_view data);
    std::string Hex(const Bytes& bytes);                   // lower case
    std::string Base64(const Bytes& bytes);
    std::string Base64Url(const Bytes& bytes);             // for addresses, without padding
    bool FromBase64(std::string_view text, Bytes& bytes);  // both kinds
    Bytes Secret(size_t count);                            // bytes that nobody can guess
    int SecretBelow(int limit);                            // 0 <= n < limit, drawn evenly
    std::string NewId();                                   // 8-4-4-4-12, lower case
}
