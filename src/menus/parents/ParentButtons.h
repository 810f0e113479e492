#pragma once
#include "engine/widgets/Widget.h"
#include "foundation/touch/Touchable.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/AppPrefManager.h"
#include "shell/AppRateManager.h"

// What lies on the pages for grown-ups
namespace Veltrix::Duvorov {
namespace Core::Menus::Interface::ParentZone {
// The knob that sets how loud the music is; silent at its left end
class BT_MusicOnOff : public Touchable {
    DESCRIBED(BT_MusicOnOff)
public:
    float XMin = -0.62f, XMax = 1.8f;                      // where it can go, in its parent
    float XFromMusicVol(float vol) const;
    float MusicVolFromX(float X) const;
    void Created() override;
    void OnDrag() override;
    void OnTouchUp() override;
private:
    std::shared_ptr<App::AppPrefManager> appPrefManager;
};
}
namespace Core::Menus::Interface {
class BT_RateApp : public Touchable {
    DESCRIBED(BT_RateApp)
public:
    void Created() override;
    void OnTouchUp() override;
private:
    std::shared_ptr<App::AppRateManager> appRateManager;
};
// Leads to another app of ours in the store, behind a gate if it has one
class BT_BuyApp : public Touchable {
    DESCRIBED(BT_BuyApp)
public:
    std::shared_ptr<Nimbal::Store::AppConfig> m_AppConf;
    Ref<AgeGatePopUp> m_AgaGate;
    void Buy();
    void Created() override;
    void OnTouchDown() override;
    void OnDrag() override;
    void OnTouchUp() override;
private:
    std::shared_ptr<App::AppRateManager> appRateManager;
    bool m_HasBeenDraged = false;
    Vector3 m_StartPos, m_CurrenPos;                       // in the view
};
// Accepts the terms of use
class BT_Eula_CheckBox : public Component {
    DESCRIBED(BT_Eula_CheckBox)
public:
    Ref<SceneObject> m_CheckedPicture;
    bool m_State = false;
    std::vector<SceneCall> callback;                       // told each change, and the state at the start
    void Start() override { CallAll(callback, this); }
    void PointerDown() override;
};
class BT_CreateAccount : public Touchable {
    DESCRIBED(BT_CreateAccount)
public:
    Ref<SceneObject> m_Login, m_Create;                    // the one gives way to the other
    void OnTouchUp() override;
};
}
namespace Utils::Menu {
// A page of the web; without an address its row is not there
class OpenURL : public Touchable {
    DESCRIBED(OpenURL)
public:
    std::string m_URL;
    static void OpenUrl(const std::string& url, const std::string& title, bool forceNewPage);
    void Created() override;
    void OnTouchDown() override;
};
}
}
