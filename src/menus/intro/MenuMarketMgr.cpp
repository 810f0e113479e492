/*
 * Runs the title screen: the play button loads the puzzle scene, the back key quits, and the title
 * movie plays once before looping over its last part.
 */
#include "menus/intro/MenuMarketMgr.h"
#include "creatures/services/ScLoading.h"
#include "foundation/sound/SoundMgr.h"
#include "framework/app/AppQuitUtility.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Intro {
void MenuMarketMgr::Created() { if (playButton) playButton->m_TouchUp += [me = Ref<MenuMarketMgr>(this)] { if (me) me->OnPlay(); }; }
void MenuMarketMgr::OnPlay() { ScLoading::LoadScene("ScIntroPuzzle"); }
// A press of the back key is left alone while a gate is open or a scene is loading, so it can't
// end the app then.
void MenuMarketMgr::Frame() { if (Input::KeyWentDown(Key::Escape) && !AgeGatePopUp::IsAnyOpen() && !ScLoading::loader) AccountServices::Utilities::Quit::AppQuitUtility::Quit(); }

void InitPanel::Created()
{
    ScUtil::SetAllowedOrientations(ScLoading::ORIENTATIONS_PORTRAITS);
    SoundMgr::PlaySoundOnCam("Sound/MozzleGenerique", 0.4f);
    if (auto* reports = ProfileContextManager::Reports()) reports->EnterMenuPage("ScIntroMarket", true);
}
// With 40 frames and m_NameRests 25, frame 39 jumps back to 25.
void TitleLetters::Frame() { if (m_Name && m_Name->CurrentFrame() == m_Name->FrameCount() - 1) m_Name->GoTo(m_NameRests); }
DESCRIBE(MenuMarketMgr, Component) { FIELDS(playButton) }
DESCRIBE(TitleLetters, Component) { FIELDS(m_Name, m_NameRests) }
DESCRIBE(InitPanel, TitleLetters) {}
}
