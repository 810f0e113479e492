#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Picture.h"

namespace Veltrix::AccountServices::Profiles::Views {
using AvatarPicture = std::shared_ptr<Picture>;
// The pictures of which a child chooses one. Its name is stored with the profile.
struct ProfileAvatarBundle : ::Settings {
    std::vector<AvatarPicture> avatarSprites;
    const std::vector<AvatarPicture>& Avatars() const { return avatarSprites; }
    const AvatarPicture& AvatarDefault() const { return avatarSprites.at(0); }
    const AvatarPicture& GetRandomAvatar() const;          // any of them
    const AvatarPicture& GetAvatarAt(int index) const { return avatarSprites.at(size_t(index)); }
    int GetAvatarIndex(const AvatarPicture& sprite) const; // the first one's for one that isn't here
    int GetAvatarIndex(std::string_view name) const;
    AvatarPicture GetAvatar(std::string_view name) const;  // or null
};
}
