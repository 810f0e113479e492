/*
 * Counts quick taps and opens a scene when there are enough of them. The back key goes through the
 * same count, unless an age gate or one of the sub windows is open.
 */
#include "menus/BT_Home.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Clock.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
void BT_Home::Launch(const std::string& scene) const
{
    if (UseSceneLoadingAnim) ScLoading::LoadScene(scene);
    else ::LoadScene(scene);
}
void BT_Home::OnTouchDown()
{
    ++m_NbClic;
    m_LastTimeClic = Now();
    Touchable::OnTouchDown();
    if (m_NbClic >= NbCLicToOpen) Launch(m_SceneToLaunch);
}
void BT_Home::Frame()
{
    Touchable::Frame();
    // More than a second without a tap starts the count anew.
    if (Now() - m_LastTimeClic > 1) m_NbClic = 0;
    if (!Input::KeyWentDown(Key::Escape) || AgeGatePopUp::IsAnyOpen()) return;
    for (auto& window : {m_SubWindow1, m_SubWindow2, m_SubWindow3}) if (window && window->IsActiveInTree()) return;
    // From a button that leads to "ScIntro", the back key goes elsewhere, and at once, without the
    // count.
    if (m_SceneToLaunch == "ScIntro") Launch("ScIntroMarket");
    else OnTouchDown();
}
DESCRIBE(BT_Home, Touchable) { FIELDS(m_SceneToLaunch, UseSceneLoadingAnim, NbCLicToOpen, m_SubWindow1, m_SubWindow2, m_SubWindow3) }
}
