#pragma once
#include "backend/userbackend/GroupService.h"
#include "engine/content/Content.h"
#include "framework/views/View.h"

// How profiles are shown
namespace Veltrix::AccountServices::Profiles::Views {
struct ProfileViewData {
    struct Group {
        std::string id, name, code;
        Group() = default;
        Group(std::string id, std::string name, std::string code) : id(std::move(id)), name(std::move(name)), code(std::move(code)) {}
        Group(const Nimbal::Backend::UserBackend::GroupInfo& g) : id(g.id), name(g.name), code(g.code) {}
        bool operator==(const Group&) const = default;
    };
    std::string id, name;
    std::shared_ptr<Picture> avatar;                       // none: the child has not chosen yet
    bool selected = false, interactable = false;
    std::vector<Group> groups;
    std::string trouble{};                                 // why classes may be missing
    const std::string& FullName() const { return name; }
};
// Shows one profile. The views of a scene or a row are told of every change.
struct IProfileView : virtual nimbal::ViewSystem::IView {
    virtual const ProfileViewData& Profile() const = 0;
    virtual void SetProfile(ProfileViewData profile) = 0;
};
}
