#pragma once

// What the profiles' installer says of the lists for grown-ups
namespace Veltrix::AccountServices::Profiles {
namespace Views {
enum class ProfileImportMode { Single, Multiple };         // one pupil for each tap, or all that are ticked
struct ProfileImportSettings {
    ProfileImportMode importMode = ProfileImportMode::Single;
    std::string importPath = "classes";                    // of the page with the classes, on the account web site
};
}
namespace Controller {
struct ProfileManagementControllerSettings { bool localProfilesEnabled = false; };     // whether profiles can be made that no cloud keeps
}
}
