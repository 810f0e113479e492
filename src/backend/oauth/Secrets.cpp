/*
 * Builds random numbers from the secret bytes of Hashes and turns URL-safe base64 back into bytes.
 */
#include "backend/oauth/Secrets.h"
#include "backend/BackendException.h"
#include <cstring>

namespace Nimbal::Backend {
std::string ToText(HttpStatusCode code) { return Web::StatusName(int(code)); }
}
namespace Nimbal::Backend::OAuth {
static uint32_t Draw()
{
    uint32_t v;
    auto bytes = Hashes::Secret(sizeof v);
    std::memcpy(&v, bytes.data(), sizeof v);
    return v;
}
// The mask clears the sign bit, so the result runs from 0 to 2147483647.
int CryptoRandom::Next() { return int(Draw() & 0x7fffffff); }
int CryptoRandom::Next(int min, int max)
{
    if (min > max) throw std::invalid_argument("min is above max");
    // Equal bounds give min without a draw from an empty range. Next(5, 8) adds a number below 3,
    // so 8 itself never comes.
    return min == max ? min : min + Hashes::SecretBelow(max - min);
}
// Divides by 2 to the 32nd, one more than the largest draw, so the result stays below 1.
double CryptoRandom::NextDouble() { return Draw() / 4294967296.0; }

std::string Base64Url::ToBase64(std::string text)
{
    for (char& c : text) c = c == '_' ? '/' : c == '-' ? '+' : c;
    // Fills up to a multiple of four: 6 signs get two more, 8 get none.
    text.append((4 - text.size() % 4) % 4, '=');
    return text;
}
Bytes Base64Url::Decode(const std::string& text)
{
    Bytes bytes;
    if (!Hashes::FromBase64(ToBase64(text), bytes)) throw std::invalid_argument("not base64");
    return bytes;
}
}
void WebRequestExtension::AddExtraHeaders(WebRequest& request, const ExtraHeaders& headers) { for (auto& [name, value] : headers) request.Header(name, value); }
