/*
 * Reads the header and payload of a token: it splits the text at two dots, decodes each part from
 * base64url and parses the JSON in it. The part after the second dot is left unread.
 */
#include "family/login/JWTTokenDecoder.h"
#include "backend/oauth/Secrets.h"
#include "engine/content/Json.h"

namespace Tamboro::Family::Login {
template<class T> static T Read(const std::string& part)
{
    auto bytes = JWTTokenDecoder::Base64UrlDecode(part);
    return FromJson<T>({bytes.begin(), bytes.end()}, JsonForm::Save);
}
void JWTTokenDecoder::Decode(const std::string& accessToken, JWTHeader& header, JWTPayload& payload)
{
    auto first = accessToken.find('.'), second = accessToken.rfind('.');
    // For "a.b.c" first is 1 and second is 3, which gives "a" and "b". No dot or a single one
    // makes both equal; a third dot is found before second.
    if (first == second || accessToken.find('.', first + 1) != second) throw std::invalid_argument("Token must consist from 3 delimited by dot parts");
    header = Read<JWTHeader>(accessToken.substr(0, first));
    payload = Read<JWTPayload>(accessToken.substr(first + 1, second - first - 1));
}
Bytes JWTTokenDecoder::Base64UrlDecode(std::string input)
{
    // Four characters hold three bytes; one left over has only 6 bits, less than a byte.
    if (input.size() % 4 == 1) throw std::invalid_argument("Illegal base64url string!");
    return Nimbal::Backend::OAuth::Base64Url::Decode(input);
}
std::string JWTTokenDecoder::ExtractUserIDFromToken(const std::string& accessToken)
{
    JWTHeader header;
    JWTPayload payload;
    Decode(accessToken, header, payload);
    return payload.sub;
}
DESCRIBE(JWTTokenDecoder::JWTHeader) { FIELDS(kid, typ, alg) }
DESCRIBE(JWTTokenDecoder::JWTPayload) { FIELDS(sub, iss, exp, iat, jti, sid) }
}
