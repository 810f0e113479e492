#pragma once
#include "account/profiles/ProfileViewData.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/ProfileManager.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "engine/base/Culture.h"

// What the school keeps with a profile. None of these saves or sends it.
namespace Veltrix::AccountServices::Profiles {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::IProfile;
using Tamboro::Profiles::IProfileMetadata;
using Nimbal::Backend::UserBackend::GroupInfo;
using AnyGroup = std::shared_ptr<GroupInfo>;

// Follows the child from tablet to tablet
struct ProfileSettings : Tamboro::Profiles::Synchronization::Metadata::IProfileCloudMetadata {
    std::string cultureName, avatar;                       // empty: not chosen yet
    std::string version;                                   // kept as it was read
    ::Culture Culture() const { return ::Culture::Named(cultureName); }
    void SetCulture(const ::Culture& culture) { cultureName = culture.Name(); }
    const std::string& GetVersion() const { return version; }
    bool Equals(const IProfileMetadata& other) const override;
};
// The classes, as the account server last told them
struct ProfileGroupMetadata : IProfileMetadata {
    std::vector<AnyGroup> groups;
    const std::vector<AnyGroup>& Groups() const { return groups; }
    void SetGroups(std::vector<AnyGroup> all) { groups = std::move(all); }
    void AddGroup(AnyGroup group) { groups.push_back(std::move(group)); }
    bool Equals(const IProfileMetadata& other) const override { return this == &other; }
};
namespace ProfileExtensions {
    constexpr const char *NoAvatar = "none", *LocalGroup = "local";
    std::string GetCultureName(IProfile& profile);
    void SetCultureName(IProfile& profile, std::string name);
    Culture GetCulture(IProfile& profile);                 // fails for an unknown one
    void SetCulture(IProfile& profile, const Culture& culture);
    std::string GetAvatar(IProfile& profile);
    void SetAvatar(IProfile& profile, std::string name);
    inline bool HasAvatar(IProfile& profile) { auto a = GetAvatar(profile); return !a.empty() && a != NoAvatar; }
    // One that nobody here has, while there are any: children who can't read find their game by it
    Views::AvatarPicture FreeAvatar(const Tamboro::Profiles::IProfileManager& profiles, const Views::ProfileAvatarBundle& bundle);
    std::string GetVersion(IProfile& profile);
    const std::vector<AnyGroup>& GetGroups(IProfile& profile);
    void SetGroups(IProfile& profile, std::vector<AnyGroup> groups);
    void AddGroup(IProfile& profile, AnyGroup group);
    void AddLocalGroup(IProfile& profile);                 // marks one that is on this device only
    std::vector<Views::ProfileViewData::Group> GetGroupViewDatas(IProfile& profile);
    bool IsOnline(IProfile& profile);
    Views::ProfileViewData ToViewData(IProfile& profile, const Views::ProfileAvatarBundle& bundle, bool interactable);
    inline bool ContainsProfile(const Tamboro::Profiles::IProfileManager& manager, std::string_view id) { return manager.Get(id) != nullptr; }
}
}
