/*
 * Declares the random numbers and the base64 conversion that the login uses.
 */
#pragma once
#include "engine/base/Hashes.h"
#include "engine/web/Web.h"

namespace Nimbal::Backend::OAuth {
// Numbers that nobody can guess
struct CryptoRandom {
    static int Next();
    static int Next(int max) { return Next(0, max); }      // below max
    // The upper bound is left out, except that equal bounds return that value; min above max
    // throws std::invalid_argument.
    static int Next(int min, int max);
    static double NextDouble();
    // The buffer's present size says how many bytes are drawn, so size it first.
    static void NextBytes(Bytes& buffer) { buffer = Hashes::Secret(buffer.size()); }
};
namespace Base64Url {
    inline std::string Encode(const Bytes& bytes) { return Hashes::Base64Url(bytes); }
    std::string ToBase64(std::string text);                // the usual signs, padded
    // Takes text with or without padding and throws std::invalid_argument if it can't be read.
    Bytes Decode(const std::string& text);
}
}
using ExtraHeaders = std::vector<std::pair<std::string, std::string>>;
namespace WebRequestExtension { void AddExtraHeaders(WebRequest& request, const ExtraHeaders& headers); }
