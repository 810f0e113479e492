/*
 * Lists the fields of the account types for the engine's descriptions and writes an avatar out as
 * text.
 */
#include "family/service/UserData.h"
#include "engine/content/Types.h"

namespace Tamboro::Family {
std::string UserAvatar::ToString() const
{
    // The type opens the text and the other fields follow, one to a line, as in " \n width:64".
    // Empty fields are written too.
    auto text = "UserAvatar  type:" + type;
    for (auto& [name, value] : std::vector<std::pair<std::string, std::string>>{{"id", id}, {"bitmojiAvatarId", bitmojiAvatarId}, {"url", url}, {"contentType", contentType},
                                                                                 {"width", std::to_string(width)}, {"height", std::to_string(height)}})
        text += " \n " + name + ":" + value;
    return text;
}
DESCRIBE(UserAvatar) { FIELDS(type, id, bitmojiAvatarId, url, contentType, width, height) }
}
namespace Tamboro::Family::Service {
// A field added to a struct has to be added to its list as well, or the description will not know
// it.
DESCRIBE(User) { FIELDS(uuid, name, username, countryCode, primaryUsage, email, avatar) }
DESCRIBE(Feature) { FIELDS(name, description, quantifier, weight) }
DESCRIBE(UserData) { FIELDS(user, activeFeatures) }
DESCRIBE(AuthenticateData) { FIELDS(access_token, expires, user) }
}
