/*
 * Reads and writes what a profile carries besides its nickname: language, picture and classes. The
 * accessors go through Settings or Classes, which fetch the metadata object from the profile, and
 * the setters change that object in place. ToViewData, IsOnline and FreeAvatar build on these
 * accessors.
 */
#include "account/profiles/ProfileExtensions.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/base/Random.h"
#include "engine/content/Types.h"
#include <algorithm>

namespace Veltrix::AccountServices::Profiles {
using Tamboro::Profiles::ProfileExtensions::GetOrCreate;

// The exact type is compared first, which makes the static_cast valid. The version is left out, so
// two settings that differ only there count as equal.
bool ProfileSettings::Equals(const IProfileMetadata& other) const
{
    auto* o = typeid(other) == typeid(*this) ? static_cast<const ProfileSettings*>(&other) : nullptr;
    return o && o->cultureName == cultureName && o->avatar == avatar;
}
namespace ProfileExtensions {
// The reference leads into the metadata that the profile holds, so it must not be kept longer than
// the profile.
static ProfileSettings& Settings(IProfile& profile) { return *GetOrCreate<ProfileSettings>(profile); }
static ProfileGroupMetadata& Classes(IProfile& profile) { return *GetOrCreate<ProfileGroupMetadata>(profile); }

std::string GetCultureName(IProfile& profile) { return Settings(profile).cultureName; }
void SetCultureName(IProfile& profile, std::string name) { Settings(profile).cultureName = std::move(name); }
Culture GetCulture(IProfile& profile) { return Settings(profile).Culture(); }
void SetCulture(IProfile& profile, const Culture& culture) { Settings(profile).SetCulture(culture); }
std::string GetAvatar(IProfile& profile) { return Settings(profile).avatar; }
void SetAvatar(IProfile& profile, std::string name) { Settings(profile).avatar = std::move(name); }
Views::AvatarPicture FreeAvatar(const Tamboro::Profiles::IProfileManager& profiles, const Views::ProfileAvatarBundle& bundle)
{
    // A copy, from which the picture of each known profile is struck: of a, b and c, with a and c
    // in use, only b stays. If none stays, any picture of the bundle is taken, and two profiles
    // then share one.
    auto free = bundle.Avatars();
    for (auto& profile : profiles.Profiles()) std::erase_if(free, [name = GetAvatar(*profile)](auto& a) { return a->name == name; });
    return free.empty() ? bundle.GetRandomAvatar() : free[size_t(Random::Shared().Int(0, int(free.size())))];
}
std::string GetVersion(IProfile& profile) { return Settings(profile).version; }
// Refers to the stored list itself: SetGroups or AddGroup on the same profile may invalidate
// iterators into it.
const std::vector<AnyGroup>& GetGroups(IProfile& profile) { return Classes(profile).groups; }
void SetGroups(IProfile& profile, std::vector<AnyGroup> groups) { Classes(profile).SetGroups(std::move(groups)); }
void AddGroup(IProfile& profile, AnyGroup group) { Classes(profile).AddGroup(std::move(group)); }
// The id is what IsOnline looks for; the translated label is only a name. Nothing checks for an
// earlier one, so a second call adds a second group.
void AddLocalGroup(IProfile& profile)
{
    auto name = Localization::LegacyLocalizationManager::Get("Veltrix.Profiles.LocalClassLabel");
    AddGroup(profile, std::make_shared<GroupInfo>(GroupInfo{LocalGroup, name, "", {}}));
}
std::vector<Views::ProfileViewData::Group> GetGroupViewDatas(IProfile& profile)
{
    std::vector<Views::ProfileViewData::Group> all;
    for (auto& g : GetGroups(profile)) all.emplace_back(*g);
    return all;
}
// A profile without any groups counts as online, since none_of holds for an empty list.
bool IsOnline(IProfile& profile) { return std::ranges::none_of(GetGroups(profile), [](auto& g) { return g->id == LocalGroup; }); }
Views::ProfileViewData ToViewData(IProfile& profile, const Views::ProfileAvatarBundle& bundle, bool interactable)
{
    return {profile.Id(), profile.Nickname(), bundle.GetAvatar(GetAvatar(profile)), false, interactable, GetGroupViewDatas(profile)};
}
}
DESCRIBE(ProfileSettings, Tamboro::Profiles::Synchronization::Metadata::IProfileCloudMetadata) { FIELDS(cultureName, avatar, version) }
DESCRIBE(ProfileGroupMetadata, IProfileMetadata) { FIELDS(groups) }
}
