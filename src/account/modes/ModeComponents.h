/*
 * Offers a family of conditions that switch their object on or off. The base class runs the check
 * and each kind only supplies ShouldBeActive, so a new condition needs no switching code of its
 * own. Since the result is for the whole object, the conditions on it are always weighed together
 * and never one by one.
 */
#pragma once
#include "account/accessibility/AccessibilityManager.h"
#include "account/installers/LoginAccessMode.h"
#include "account/teacher/TeacherMode.h"
#include "shell/layers/AccountContracts.h"

// An object is there or not by who uses the app, and how. Several on one object agree on whether all must hold.
namespace Veltrix::AccountServices::ModeComponents {
class ModeComponent : public Component {
    DESCRIBED(ModeComponent)
public:
    bool shouldFulfillAllConditions = true;                // else one is enough
    // Any mode component on the same object may call this from its Refresh, even before this one's
    // own Start. An answer must therefore not rely on work done in Start.
    virtual bool ShouldBeActive() = 0;
    // An override of Start has to call Refresh itself, or the object keeps the state it had in the
    // scene.
    void Start() override { Refresh(); }
    virtual void Refresh();
};
class MobileModeComponent : public ModeComponent {
    DESCRIBED(MobileModeComponent)
public:
    bool shouldBeActiveOnMobile = true;
    // The field itself is the answer; the device is not asked.
    bool ShouldBeActive() override { return shouldBeActiveOnMobile; }
};
class OnlineProfileModeComponent : public ModeComponent {
    DESCRIBED(OnlineProfileModeComponent)
public:
    bool shouldDisableWithOnlineProfile = false;
    bool ShouldBeActive() override;
};
class ResetProgressionModeComponent : public ModeComponent {
    DESCRIBED(ResetProgressionModeComponent)
public:
    bool ShouldBeActive() override;
};
class RuntimePlatformModeComponent : public ModeComponent {
    DESCRIBED(RuntimePlatformModeComponent)
public:
    // The enable mask is read first, but a match in the disable mask overrules it.
    std::vector<Platform> enableMask, disableMask;         // none enabled: all are
    bool ShouldBeActive() override;
};
class TeacherGuideModeComponent : public ModeComponent {
    DESCRIBED(TeacherGuideModeComponent)
public:
    bool ShouldBeActive() override;
};
class UserTypeModeComponent : public ModeComponent {
    DESCRIBED(UserTypeModeComponent)
public:
    // The type must be listed to pass, so an empty list keeps the condition false.
    std::vector<Login::Controllers::UserType> enableMask;
    bool ShouldBeActive() override;
};
class LoginAccessModeComponent : public ModeComponent {
    DESCRIBED(LoginAccessModeComponent)
public:
    // Compared by pointer, not by contents.
    std::vector<std::shared_ptr<Installers::LoginAccessMode>> enableMask;
    bool ShouldBeActive() override;
};
class AccessibilityModeComponent : public ModeComponent {
    DESCRIBED(AccessibilityModeComponent)
public:
    bool shouldDisableWithAccessibility = false;
    bool ShouldBeActive() override;
};
class NotForWebGL : public Component {                     // this player is none
    DESCRIBED(NotForWebGL)
};
}
namespace Veltrix::AccountServices::TeacherAccess {
class TeacherModeComponent : public ModeComponents::ModeComponent {
    DESCRIBED(TeacherModeComponent)
public:
    bool shouldDisableWithTeacherMode = false;
    void Created() override;
    // Without a teacher mode the answer is no, even with the flag set. With one, an active mode
    // passes when the flag is off, and an inactive mode when it is on.
    bool ShouldBeActive() override { return mode && mode->Active() != shouldDisableWithTeacherMode; }
private:
    std::shared_ptr<TeacherMode> mode;
};
}
