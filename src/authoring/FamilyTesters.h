#pragma once
#include "engine/widgets/Widget.h"
#include "family/core/DeepLinkManager.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/profiles/ProfileManagerStorer.h"

// Links by which testers steer the family edition. Any page can open such a link, so players' builds know none of them.
namespace Tamboro::Family::DeepLink::Listeners::QA {
struct QADeepLinkListener : Shared, IDeepLinkListener {            // "QA=": tells who is logged in, and where
    Task<> OnLaunchWithDeepLink(std::string url) override { OnDeepLinkActivated(url); co_return; }
    void OnDeepLinkActivated(const std::string& url) override;
};
struct SendDiagnosticsListener : Shared, IDeepLinkListener {       // "send-diagnostics"
    Task<> OnLaunchWithDeepLink(std::string url) override;
    void OnDeepLinkActivated(const std::string& url) override { Detach(OnLaunchWithDeepLink(url)); }
};
// "DeleteDeviceSecret=": session and shared accounts are as after an older version, and the app ends
struct DeleteDeviceSecretListener : Shared, IDeepLinkListener {
    Task<> OnLaunchWithDeepLink(std::string url) override { OnDeepLinkActivated(url); co_return; }
    void OnDeepLinkActivated(const std::string& url) override;
    static Task<> DeleteDeviceSecret();
};
}
namespace Tamboro::Family {
// Hangs on the family layer's root, and listens there to those links. While it is active a box at the upper edge tells who is logged in.
class QAGUI : public Component {
    DESCRIBED(QAGUI)
public:
    static inline Ref<QAGUI> instance;
    static bool Active() { return TamboroFamilyManager::Instance && TamboroFamilyManager::Instance->isTestersOverlayShown; }
    static void SetActive(bool on) { TamboroFamilyManager::Instance->isTestersOverlayShown = on; }
    Ref<WidgetRect> box;
    Ref<TextWidget> text;
    void Start() override;
    void Frame() override;
};
}
namespace TamboroFamily::Profiles::Test {
// Shows the children's screen without an account: who is on the list below has been added already
class ProfileManagementTestInstaller : public Component {
    DESCRIBED(ProfileManagementTestInstaller)
public:
    struct ProfileStub { bool enabled = true; std::string id, nickname; };
    std::vector<ProfileStub> profiles;
    bool testPersistence = false, clearPersistence = false;            // keep the tablet's list from start to start; begin anew
    void Created() override;
private:
    std::shared_ptr<ProfileManagerStorer> storer;
};
}
