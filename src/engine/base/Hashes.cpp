/*
 * Computes digests, writes bytes as text and draws random values, with OpenSSL doing the digests
 * and the randomness. SecretBelow and NewId take their bytes from Secret, so they throw as it does
 * when none can be had. FromBase64 reports bad input by returning false instead.
 */
#include "engine/base/Hashes.h"
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace Hashes {
static Bytes Digest(const EVP_MD* kind, std::string_view data)
{
    // The buffer fits the longest digest there is and is cut to the real length afterwards: 32
    // bytes for SHA-256, 16 for MD5.
    Bytes out(EVP_MAX_MD_SIZE);
    unsigned length = 0;
    if (!EVP_Digest(data.data(), data.size(), out.data(), &length, kind, nullptr)) throw std::runtime_error("no digest");
    out.resize(length);
    return out;
}
Bytes Sha256(std::string_view data) { return Digest(EVP_sha256(), data); }
Bytes Md5(std::string_view data) { return Digest(EVP_md5(), data); }
std::string Hex(const Bytes& bytes)
{
    std::string s;
    for (auto b : bytes) { s += "0123456789abcdef"[b >> 4]; s += "0123456789abcdef"[b & 15]; }
    return s;
}
static const char plain[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
std::string Base64(const Bytes& b)
{
    std::string s;
    for (size_t i = 0; i < b.size(); i += 3) {
        // Three bytes make 24 bits, read as four letters of 6 bits each. Missing bytes count as 0
        // and their letters become '=': the single byte 77 gives "TQ==".
        uint32_t v = uint32_t(b[i]) << 16 | (i + 1 < b.size() ? uint32_t(b[i + 1]) << 8 : 0) | (i + 2 < b.size() ? b[i + 2] : 0u);
        s += plain[v >> 18];
        s += plain[v >> 12 & 63];
        s += i + 1 < b.size() ? plain[v >> 6 & 63] : '=';
        s += i + 2 < b.size() ? plain[v & 63] : '=';
    }
    return s;
}
std::string Base64Url(const Bytes& bytes)
{
    auto s = Base64(bytes);
    while (s.ends_with('=')) s.pop_back();
    for (auto& c : s) c = c == '+' ? '-' : c == '/' ? '_' : c;
    return s;
}
bool FromBase64(std::string_view text, Bytes& bytes)
{
    while (text.ends_with('=')) text.remove_suffix(1);
    bytes.clear();
    uint32_t v = 0;
    int bits = 0;
    for (char c : text) {
        c = c == '-' ? '+' : c == '_' ? '/' : c;
        auto at = std::string_view(plain, 64).find(c);
        if (at == std::string_view::npos) return false;
        v = v << 6 | uint32_t(at);
        // The variable bits counts those not yet handed out. Older bits run off the top of v,
        // which is harmless as it is unsigned.
        if ((bits += 6) >= 8) bytes.push_back(uint8_t(v >> (bits -= 8)));
    }
    // Two or three letters in the last group leave 4 or 2 bits over; a single one leaves 6 and
    // cannot make a byte, so it is refused. On false, bytes may hold a part of the result.
    return bits < 6;
}
Bytes Secret(size_t count)
{
    Bytes b(count);
    if (RAND_bytes(b.data(), int(count)) != 1) throw std::runtime_error("no secure random bytes");
    return b;
}
int SecretBelow(int limit)
{
    if (limit <= 1) return 0;
    // This is 2^32 modulo the range. For 10 it is 6: the values 0 to 5 are drawn again, and the
    // 4294967290 others fall evenly on ten results.
    uint32_t range = uint32_t(limit), unfair = uint32_t(-range) % range;    // as many as do not divide evenly
    for (;;) {
        auto b = Secret(4);
        uint32_t v = uint32_t(b[0]) << 24 | uint32_t(b[1]) << 16 | uint32_t(b[2]) << 8 | b[3];
        if (v >= unfair) return int(v % range);
    }
}
std::string NewId()
{
    auto b = Secret(16);
    // These two steps mark the id as a random UUID: the third group starts with 4, the fourth with
    // 8, 9, a or b.
    b[6] = uint8_t((b[6] & 15) | 64);
    b[8] = uint8_t((b[8] & 63) | 128);
    auto part = [s = Hex(b)](size_t from, size_t count) { return s.substr(from, count); };
    return part(0, 8) + "-" + part(8, 4) + "-" + part(12, 4) + "-" + part(16, 4) + "-" + part(20, 12);
}
}
