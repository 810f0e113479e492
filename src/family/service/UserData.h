#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What the family service tells of an account
namespace Tamboro::Family {
struct UserAvatar {
    std::string type, id, bitmojiAvatarId, url, contentType;
    int32_t width = 0, height = 0;                         // pixels
    std::string ToString() const;
};
}
namespace Tamboro::Family::Service {
enum class PrimaryUsage { youngstudent, student, teacher, social, business };

struct User {
    std::string uuid, name, username, countryCode;
    std::string primaryUsage;                              // a name of the above
    std::string email;
    std::shared_ptr<UserAvatar> avatar;                    // or none
    bool IsStub() const { return username.starts_with("stub_user_"); }             // an anonymous account
};
struct Feature {
    std::string name, description, quantifier;
    // No weight is not the same as a weight of 0, and the comparison below tells them apart.
    std::optional<int32_t> weight;
    bool operator==(const Feature&) const = default;
};
struct UserData {
    std::shared_ptr<User> user;
    std::vector<Feature> activeFeatures;
};
// Serves two replies: GetEmail needs the user, while for a new anonymous account access_token
// carries the authorization code.
struct AuthenticateData {
    std::string access_token;
    int64_t expires = 0;
    std::shared_ptr<User> user;
};
}
