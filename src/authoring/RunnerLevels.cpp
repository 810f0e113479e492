/*
 * Shows the levels of the bank as a grid of buttons, loads the touched one, and adds pictures from
 * the file server to the bank. Panel, buttons and download share the one bank from the services. A
 * download doesn't touch the panel, so its new levels get buttons only when the list is built
 * again, by the refresh button or by the one that opens and closes the panel.
 */
#include "authoring/RunnerLevels.h"
#include "authoring/FtpManager.h"
#include "engine/base/Log.h"
#include "engine/base/Routine.h"
#include "engine/bodies/Physics.h"
#include "engine/web/Web.h"
#include "foundation/widgets/Layout.h"

namespace Veltrix::Duvorov::Core::Runner {
// ---- the panel --------------------------------------------------------------------------------------------------
void RN_LevelSelector::Created()
{
    runnerLevelBank = Services().Get<RunnerLevelBank>();
    Computebuttons();
}
void RN_LevelSelector::Open(bool value)
{
    // This toggles whatever the value is, so calls must alternate between open and close. Opening
    // twice would let the runner go on behind the panel.
    if (m_Perso) m_Perso->TogglePause();
    object().SetActive(value);
}
void RN_LevelSelector::Computebuttons()
{
    if (!runnerLevelBank) return;                          // the panel has not been open yet
    // The list is emptied before the old buttons are destroyed, so it holds none of them while the
    // new ones are made.
    for (auto& old : std::exchange(m_LBt, {})) if (old) Destroy(&old->object());
    for (int k = 1; k <= runnerLevelBank->GetNbrLevel(); ++k) {
        auto* made = Copy(m_PrefabBT, Vector3{});
        auto* button = made->Get<RN_BTLevel>();
        button->m_Perso = m_Perso;
        button->m_Selector = this;
        button->m_LvlGen = m_LvlGen;
        button->m_Namee = runnerLevelBank->GetName(k - 1);
        auto slash = button->m_Namee.rfind('/');
        // Shows only the last part of the name, with its slash: "a/b" reads "/b". m_Namee keeps
        // the full name, by which the bank is asked.
        button->SetName(slash == std::string::npos ? button->m_Namee : button->m_Namee.substr(slash));
        made->Add<BoxCollider>()->trigger = true;
        made->SetParent(&object());
        made->SetLocalScale({1, 1, 1});
        auto* anchor = made->GetOrAdd<GUIAnchor>();
        anchor->camera = m_Maincam;
        // Fifteen buttons to a column. Number 1 lies at 0.38 across and 0.15 up, number 15 in the
        // same column at 0.1 because 15 % 15 is 0, and number 16 starts the next column at 0.72.
        anchor->m_ViewportPosition = {std::ceil(float(k) / 15) / 3 + 0.05f, float(k % 15) / 20 + 0.1f, 1};
        m_LBt.push_back(button);
    }
}
void RN_BTLevel::Created() { runnerLevelBank = Services().Get<RunnerLevelBank>(); }
void RN_BTLevel::OnTouchDown()
{
    Touchable::OnTouchDown();
    // The panel closes first, which toggles the pause, and the runner restarts only when the new
    // level is loaded.
    m_Selector->Open(false);
    m_LvlGen->Load(runnerLevelBank->GetLevel(m_Namee));
    m_Perso->Restart();
}
void RN_BTCloseSelector::OnTouchDown()
{
    Touchable::OnTouchDown();
    m_Seclector->Computebuttons();
    m_Seclector->Open(m_Open);
}
void RN_BTRefreshSelector::OnTouchUp()
{
    Touchable::OnTouchUp();
    m_Seclector->Computebuttons();
}

// ---- from the file server -----------------------------------------------------------------------------------------
void StartDownloadFtpFiles::OnTouchDown()
{
    Touchable::OnTouchDown();
    // Until the address test is done it isn't known which server address holds. Such a touch is
    // ignored and may be repeated.
    if (FtpAlreadyDownload || !FtpManager::Inst || !FtpManager::IsLocalComputed()) return;
    DownloadFtpFiles();
    // Set after the listing, so an exception from there leaves the button usable.
    FtpAlreadyDownload = true;
}
void StartDownloadFtpFiles::DownloadFtpFiles()
{
    m_LNameOnFtp = FtpManager::Inst->GetFileList(RunnerLevelBank::ftpFolder);
    // One routine for each picture; other files in the folder are passed over.
    for (auto& name : m_LNameOnFtp) if (name.find(".png") != std::string::npos) Begin(Download(name));
}
Routine StartDownloadFtpFiles::Download(std::string name)
{
    co_yield Pause::Frame();
    std::string data;
    // After a failed fetch the data stays empty and goes through the same picture test below, so
    // one bad file doesn't stop the others.
    try { data = FtpManager::Inst->DownLoadData(RunnerLevelBank::ftpFolder + name); } catch (const WebError&) {}
    Log::Info("file: " + std::string(RunnerLevelBank::ftpFolder) + name);
    if (auto image = Picture::FromPng(Bytes(data.begin(), data.end()))) Services().Get<RunnerLevelBank>()->AddLevel(name, image);
    else Log::Warning(name + " is no picture");
}
DESCRIBE(RN_LevelSelector, Component) { FIELDS(m_LvlGen, m_PrefabBT, m_Perso, m_Maincam) }
DESCRIBE(RN_BTLevel, Touchable) { FIELDS(m_Text) }
DESCRIBE(RN_BTCloseSelector, Touchable) { FIELDS(m_Seclector, m_Open) }
DESCRIBE(RN_BTRefreshSelector, Touchable) { FIELDS(m_Seclector) }
DESCRIBE(StartDownloadFtpFiles, Touchable) {}
}
