#pragma once
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
// Leads to another scene, as the back key does. One that grown-ups shall use may want several quick taps.
class BT_Home : public Touchable {
    DESCRIBED(BT_Home)
public:
    std::string m_SceneToLaunch = "ScIntro";
    bool UseSceneLoadingAnim = true;                       // else the next scene is there at once
    int NbCLicToOpen = 1, m_NbClic = 0;
    float m_LastTimeClic = 0;
    Ref<SceneObject> m_SubWindow1, m_SubWindow2, m_SubWindow3;         // while one of them is open, the back key is its
    void OnTouchDown() override;
    void Frame() override;
private:
    void Launch(const std::string& scene) const;
};
}
