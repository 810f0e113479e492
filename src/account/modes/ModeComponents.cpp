/*
 * Decides whether scene objects are active by asking the conditions attached to them. Refresh
 * collects the mode components of its object, combines their answers and switches the whole object
 * on or off. The answers come from services, the device kind and each component's own fields.
 * Components ask again at Start, and the teacher mode one also whenever that mode changes.
 */
#include "account/modes/ModeComponents.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/statusmenu/DialogControllers.h"

namespace Veltrix::AccountServices::ModeComponents {
void ModeComponent::Refresh()
{
    auto all = object().GetAll<ModeComponent>();
    auto agrees = [](ModeComponent* mode) { return mode->ShouldBeActive(); };
    // The flag of the component being refreshed decides for all of them. With one answer true and
    // one false, "all" switches the object off and "any" leaves it on; differing flags would make
    // the result depend on who refreshed last.
    object().SetActive(shouldFulfillAllConditions ? std::all_of(all.begin(), all.end(), agrees) : std::any_of(all.begin(), all.end(), agrees));
}
DESCRIBE(ModeComponent, Component) { FIELDS(shouldFulfillAllConditions) }
DESCRIBE(MobileModeComponent, ModeComponent) { FIELDS(shouldBeActiveOnMobile) }

bool OnlineProfileModeComponent::ShouldBeActive()
{
    auto profile = Services().TryGet<Tamboro::Profiles::IProfile>();
    // Without a profile the answer is no, whatever the flag says. With one, the flag turns the
    // test round: online passes when it is off, offline passes when it is on.
    return profile && Profiles::ProfileExtensions::IsOnline(*profile) != shouldDisableWithOnlineProfile;
}
DESCRIBE(OnlineProfileModeComponent, ModeComponent) { FIELDS(shouldDisableWithOnlineProfile) }

bool ResetProgressionModeComponent::ShouldBeActive() { return Services().IsBound<Commands::IResetProgressionCommand>(); }
DESCRIBE(ResetProgressionModeComponent, ModeComponent) {}

bool RuntimePlatformModeComponent::ShouldBeActive()
{
    auto holds = [](const std::vector<Platform>& mask) { return std::find(mask.begin(), mask.end(), Device::Kind()) != mask.end(); };
    // The disable mask wins: a platform in both masks is refused, and so is a disabled one when
    // the enable mask is empty.
    return (enableMask.empty() || holds(enableMask)) && !holds(disableMask);
}
DESCRIBE(RuntimePlatformModeComponent, ModeComponent) { FIELDS(enableMask, disableMask) }

bool TeacherGuideModeComponent::ShouldBeActive()
{
    auto settings = Services().TryGet<TeacherWeb::Settings>();
    return settings && settings->enableTeacherGuide;
}
DESCRIBE(TeacherGuideModeComponent, ModeComponent) {}

// An empty mask matches no user type, unlike the platform mask above, where empty means all.
bool UserTypeModeComponent::ShouldBeActive() { return std::find(enableMask.begin(), enableMask.end(), Services().Get<Login::IUserTypeManager>()->UserType()) != enableMask.end(); }
DESCRIBE(UserTypeModeComponent, ModeComponent) { FIELDS(enableMask) }

// These are shared pointers, so the mask must hold the very object that is bound; another mode
// with equal contents does not match.
bool LoginAccessModeComponent::ShouldBeActive() { return std::find(enableMask.begin(), enableMask.end(), Services().Get<Installers::LoginAccessMode>()) != enableMask.end(); }
DESCRIBE(LoginAccessModeComponent, ModeComponent) { FIELDS(enableMask) }

bool AccessibilityModeComponent::ShouldBeActive()
{
    auto manager = Services().TryGet<::Veltrix::Accessibility::AccessibilityManager>();
    // Three things must hold together: a manager is there, it does not use the stub, and the flag
    // is off.
    return manager && !manager->UseStub() && !shouldDisableWithAccessibility;
}
DESCRIBE(AccessibilityModeComponent, ModeComponent) { FIELDS(shouldDisableWithAccessibility) }
DESCRIBE(NotForWebGL, Component) {}
}
namespace Veltrix::AccountServices::TeacherAccess {
void TeacherModeComponent::Created()
{
    // Fetched in Created and not in Start, because the Start of another mode component on the
    // object may already ask this one for its answer.
    mode = Services().TryGet<TeacherMode>();               // only the school has it
    if (mode) mode->onTeacherModeChanged.Add(this, [this](bool) { Refresh(); });
}
DESCRIBE(TeacherModeComponent, ModeComponents::ModeComponent) { FIELDS(shouldDisableWithTeacherMode) }
}
