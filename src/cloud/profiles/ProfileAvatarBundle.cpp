/*
 * Finds avatar pictures by pointer, by name or at random; the two index lookups share one helper,
 * and a linear search takes the first match.
 */
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "engine/base/Random.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::AccountServices::Profiles::Views {
const AvatarPicture& ProfileAvatarBundle::GetRandomAvatar() const { return avatarSprites.at(size_t(Random::Shared().Int(0, int(avatarSprites.size())))); }
template<class F> static int IndexOf(const std::vector<AvatarPicture>& all, F fits)
{
    auto found = std::ranges::find_if(all, fits);
    // An answer of 0 may mean the first picture or no match at all; whoever must tell these apart
    // by name needs GetAvatar, which gives null for an unknown one.
    return found == all.end() ? 0 : int(found - all.begin());
}
int ProfileAvatarBundle::GetAvatarIndex(const AvatarPicture& sprite) const { return IndexOf(avatarSprites, [&](auto& a) { return a == sprite; }); }
int ProfileAvatarBundle::GetAvatarIndex(std::string_view name) const { return IndexOf(avatarSprites, [&](auto& a) { return a->name == name; }); }
AvatarPicture ProfileAvatarBundle::GetAvatar(std::string_view name) const
{
    auto found = std::ranges::find(avatarSprites, name, [](auto& a) -> std::string_view { return a->name; });
    return found == avatarSprites.end() ? nullptr : *found;
}
DESCRIBE(ProfileAvatarBundle, ::Settings) { FIELDS(avatarSprites) }
}
