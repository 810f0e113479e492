#pragma once
#include "engine/widgets/Widget.h"
#include "framework/views/View.h"

namespace Tamboro::Family { class TamboroFamilyManager; }
// What a parent does with the family's account, below the children
namespace TamboroFamily::Profiles::View {
class TamboroAccountManagementView : public nimbal::ViewSystem::View {
    DESCRIBED(TamboroAccountManagementView)
public:
    Event<> OnLogoutClick, OnDeleteAccountClick;
    void Start() override;
    void InitializeButtons(const std::string& email, int numberOfRegisteredProfiles, bool logoutEnabled, bool deleteAccountEnabled);
private:
    Ref<Button> logoutButton, deleteAccountButton;
    Ref<TextWidget> logoutButtonText, deleteAccountButtonText;
};
class TamboroAccountManagementViewController : public Component {
    DESCRIBED(TamboroAccountManagementViewController)
public:
    void Start() override;
    void Disabled() override;
    void Initialize(int numberOfRegisteredProfiles);
private:
    void ShowButtons();
    Task<> AskForEmail();
    Task<> Logout();
    Task<> AfterLogout();
    Task<bool> TriesAgain();                               // once there is internet, or quits
    Ref<TamboroAccountManagementView> view;
    bool isQuickProfileSelectMenu = false;
    Ref<Tamboro::Family::TamboroFamilyManager> tamboroFamilyManager;
    std::string email;                                     // or the user's name, while the service has not told it
    int children = 0;
    bool isBusy = false, isEmailAsked = false;
};
}
