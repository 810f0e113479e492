#pragma once
#include "engine/base/Events.h"
#include "engine/content/Described.h"
#include "engine/content/Record.h"
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

// The players that the app knows
namespace Tamboro::Profiles {
struct IProfile;
using AnyProfile = std::shared_ptr<IProfile>;
using ProfileHandler = std::function<void(const AnyProfile&)>;
using ProfileEvent = Event<const AnyProfile&>;

// What other rooms keep with a profile: its settings, its classes
struct IProfileMetadata : Record { virtual bool Equals(const IProfileMetadata& other) const = 0; };

// Raised by whoever changed a profile and wants the cloud to know
struct IInternalProfile {
    virtual ~IInternalProfile() = default;
    virtual void InternalUpdate() = 0;
    ProfileEvent onInternalUpdate;
};

// One player. Two profiles with the same id are the same.
struct IProfile : IInternalProfile {
    virtual const std::string& Id() const = 0;
    virtual const std::string& Nickname() const = 0;
    virtual void SetNickname(std::string nickname) = 0;
    virtual std::vector<std::shared_ptr<IProfileMetadata>>& Metadata() = 0;        // the list itself, to be changed
    virtual std::string ToString() const = 0;
    bool Equals(const IProfile& other) const { return Id() == other.Id(); }
};

// As it is stored
class Profile : public Shared, public IProfile {
    DESCRIBED(Profile)
public:
    static constexpr const char *DefaultId = "auto", *DefaultNickName = "";
    explicit Profile(std::string id = DefaultId, std::string nickname = DefaultNickName, std::vector<std::shared_ptr<IProfileMetadata>> entries = {})
        : id(std::move(id)), nickname(std::move(nickname)), data(std::move(entries)) {}
    const std::string& Id() const override { return id; }
    void SetId(std::string newId) { id = std::move(newId); }
    const std::string& Nickname() const override { return nickname; }
    void SetNickname(std::string name) override { nickname = std::move(name); }
    std::vector<std::shared_ptr<IProfileMetadata>>& Metadata() override { return data; }
    void InternalUpdate() override { onInternalUpdate(AnyProfile(shared_from_this(), this)); }
    std::string ToString() const override { return "Profile(" + id + ")"; }       // for logs, which go into reports: no name
private:
    void OnAfterDeserialize() { std::erase(data, nullptr); }           // of classes that this build does not have
    std::string id, nickname;
    std::vector<std::shared_ptr<IProfileMetadata>> data;
};

// A refusal that names the profile
struct ProfileException : std::runtime_error { ProfileException(const IProfile& profile, std::string_view format); };

namespace ProfileExtensions {
    template<class T> std::shared_ptr<T> Get(IProfile& profile)        // its first entry of that class, or null
    {
        for (auto& entry : profile.Metadata()) if (auto found = std::dynamic_pointer_cast<T>(entry)) return found;
        return nullptr;
    }
    template<class T> std::shared_ptr<T> GetOrCreate(IProfile& profile)
    {
        if (auto found = Get<T>(profile)) return found;
        auto made = std::make_shared<T>();
        profile.Metadata().push_back(made);
        return made;
    }
}
}
