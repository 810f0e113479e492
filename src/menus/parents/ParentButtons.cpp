/*
 * Gives the buttons on the pages for grown-ups their work: music volume, rating, buying apps, the
 * terms box, account creation and web links. Buttons whose service or address is missing hide
 * their whole row when created. The music knob changes the volume during the drag and has it
 * stored on release, while the buy button acts on release, and only if the finger didn't drag.
 */
#include "menus/parents/ParentButtons.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "menus/CameraFit.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
// Switches off the parent, so whatever else stands in the row goes with the button.
static void HideRowOf(const Component& button) { if (auto* row = button.object().Parent()) row->SetActive(false); }

namespace Core::Menus::Interface::ParentZone {
constexpr float Loudest = App::AppPrefManager::musicDefaultVolume * 1.5f;

// The inverse of MusicVolFromX within the range. The default volume is two thirds of Loudest, so
// with XMin -0.62 and XMax 1.8 the knob stands at about 0.99. Volumes above Loudest leave it at
// the right end.
float BT_MusicOnOff::XFromMusicVol(float vol) const { return XMin + std::clamp(vol, 0.0f, Loudest) / Loudest * (XMax - XMin); }
float BT_MusicOnOff::MusicVolFromX(float X) const { return (X - XMin) / (XMax - XMin) * Loudest; }
void BT_MusicOnOff::Created()
{
    appPrefManager = Services().TryGet<App::AppPrefManager>();
    auto at = object().LocalPosition();
    if (appPrefManager) object().SetLocalPosition({XFromMusicVol(appPrefManager->musicVolume), at.y, at.z});
}
void BT_MusicOnOff::OnDrag()
{
    Touchable::OnDrag();
    auto* camera = Camera::Main();
    if (!camera || !appPrefManager) return;
    // From the screen to the world and on into the parent's space, because XMin and XMax are
    // measured there.
    auto global = camera->ScreenToWorld(GetMyTouchPosition()), local = object().Parent()->ToLocal(global), at = object().LocalPosition();
    Log::Info(Format("Global: ({0:0.0}, {1:0.0}, {2:0.0})    Local: ({3:0.0}, {4:0.0}, {5:0.0})", global.x, global.y, global.z, local.x, local.y, local.z));
    float x = std::clamp(local.x, XMin, XMax);
    object().SetLocalPosition({x, at.y, at.z});
    // Passes false so that a drag doesn't store the volume at every step. OnTouchUp passes true.
    appPrefManager->SetMusicVolume(MusicVolFromX(x), false);
    SoundMgr::MusicVolumeHasChanged();
}
void BT_MusicOnOff::OnTouchUp()                            // stored once for each time it is moved
{
    if (appPrefManager) appPrefManager->SetMusicVolume(appPrefManager->musicVolume, true);
    m_IsHold = false;
}
DESCRIBE(BT_MusicOnOff, Touchable) { FIELDS(XMin, XMax) }
}

namespace Core::Menus::Interface {
void BT_RateApp::Created()
{
    appRateManager = Services().TryGet<App::AppRateManager>();
    if (!appRateManager || !appRateManager->CanShowRateApp()) HideRowOf(*this);
}
void BT_RateApp::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (appRateManager) appRateManager->OpenRateDialog();
}
DESCRIBE(BT_RateApp, Touchable) {}

// ---- other apps --------------------------------------------------------------------------------------------------
void BT_BuyApp::Created()
{
    appRateManager = Services().TryGet<App::AppRateManager>();
    // Asked once, at creation: a row hidden here isn't brought back by this button.
    if (!appRateManager || !m_AppConf || !appRateManager->CanBuyApp(*m_AppConf)) HideRowOf(*this);
}
void BT_BuyApp::OnTouchDown()
{
    Touchable::OnTouchDown();
    m_HasBeenDraged = false;
    m_StartPos = PointerInView();
}
void BT_BuyApp::OnDrag()
{
    Touchable::OnDrag();
    m_CurrenPos = PointerInView();
    // Once past the threshold it stays set, even if the finger comes back to where it began, so
    // scrolling the page over this button doesn't open the store.
    m_HasBeenDraged |= Distance(m_CurrenPos, m_StartPos) > 0.005f;
}
void BT_BuyApp::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (m_HasBeenDraged || !m_AppConf) return;
    // The gate may answer when this button is already gone, hence the Ref that is checked before
    // Buy. Without a gate the dialog opens at once.
    if (m_AgaGate) m_AgaGate->Open([me = Ref<BT_BuyApp>(this)] { if (me) me->Buy(); }, "BuyApp" + m_AppConf->GetAppName());
    else Buy();
}
void BT_BuyApp::Buy() { if (appRateManager && m_AppConf) appRateManager->OpenBuyAppDialog(*m_AppConf); }
DESCRIBE(BT_BuyApp, Touchable) { FIELDS(m_AppConf, m_AgaGate) }

// ---- accounts ----------------------------------------------------------------------------------------------------
void BT_Eula_CheckBox::PointerDown()
{
    SoundMgr::PlaySoundOnCam("Sound/INTRO_Clic", 1);
    // Taken from what can be seen: a hidden picture means the box becomes checked. Without a
    // picture the state stays false.
    m_State = m_CheckedPicture && !m_CheckedPicture->IsActiveInTree();
    if (m_CheckedPicture) m_CheckedPicture->SetActive(m_State);
    // Comes last, so that those told find m_State already changed.
    CallAll(callback, this);
}
DESCRIBE(BT_Eula_CheckBox, Component) { FIELDS(m_CheckedPicture, m_State, callback) }
void BT_CreateAccount::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (m_Login) m_Login->SetActive(false);
    if (m_Create) m_Create->SetActive(true);
}
DESCRIBE(BT_CreateAccount, Touchable) { FIELDS(m_Login, m_Create) }
}

namespace Utils::Menu {
void OpenURL::OpenUrl(const std::string& url, const std::string&, bool)
{
    Device::OpenAddress(url);
    // The address itself serves as the button's name in the reports.
    if (auto* reports = ProfileContextManager::Reports()) reports->UseAButton(url);
}
void OpenURL::Created() { if (m_URL.empty()) HideRowOf(*this); }
void OpenURL::OnTouchDown()
{
    Touchable::OnTouchDown();
    OpenUrl(m_URL, "", false);
}
DESCRIBE(OpenURL, Touchable) { FIELDS(m_URL) }
}
}
