/*
 * Pops the menu up and decides from the player's progress which bubbles can be used. Start fetches
 * the services, lets the bubbles record their places, starts the growing and ends with Refresh,
 * which can be called again whenever the profile has changed. Without a profile manager Refresh
 * changes nothing, and the bubbles keep their initial active state.
 */
#include "menus/bubbles/MenuBubble.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::PreSchool::MenuBubble {
void MenuBubble::Start()
{
    textManager = Services().TryGet<Localization::TextManager>();
    if (ProfileContextManager::Instance) mProfileStatusManager = ProfileContextManager::Instance->ProfileStatusManager;
    // Has to come before the scale goes to zero: the bubbles record world positions, which would
    // all collapse into one point if they hang below this object.
    for (auto& bubble : m_LBubble) if (bubble) bubble->Init();
    object().SetLocalScale({});
    m_ActMgr.Start();
    m_ActMgr.Add(Tween(InterpolateFct::Equations::BounceEaseOut, 0.0f, 1.0f, 0.5f, [this](float size) { object().SetLocalScale({size, size, size}); }));
    SoundMgr::PlaySoundOnCam("Sound/GamePlay/INTNUM_rebondcopain_01", 1);
    Refresh();
}
void MenuBubble::Refresh()
{
    if (!mProfileStatusManager) return;
    bool open = mProfileStatusManager->CurrentSlot_IsOpen(), hasPlayed = mProfileStatusManager->HasPlayedPuzzle();
    for (auto& invitation : {m_EditText, m_EditIcone}) if (invitation) invitation->SetActive(open);
    for (auto& bubble : {m_BblBiggerZ, m_BblGoose, m_BblRunner}) if (bubble) bubble->Active(hasPlayed);
    for (auto& bubble : {m_BblPuzzle, m_BblParents}) if (bubble) bubble->Active(open);
    if (m_BblProfil) {
        auto* layer = ProfileContextManager::AppContextService();
        // A slot that isn't open yet leaves this bubble as the way in. Open but without a puzzle
        // played, it is off; after the first puzzle it is back, unless the app around manages the
        // profiles. When off it is hidden altogether instead of staying under a cover.
        m_BblProfil->Active((hasPlayed || !open) && !(layer && layer->ManagesProfiles()));
        if (!m_BblProfil->isBubbleActive()) m_BblProfil->object().SetActive(false);
    }
    if (open) ResetPlayerName();
    else if (m_PlayerName && textManager) m_PlayerName->text = textManager->Get("Profile.Name");
}
void MenuBubble::ResetPlayerName() { if (m_PlayerName && mProfileStatusManager) m_PlayerName->text = mProfileStatusManager->PlayerName(); }
DESCRIBE(MenuBubble, Component) { FIELDS(m_LBubble, m_BblPuzzle, m_BblBiggerZ, m_BblProfil, m_BblParents, m_BblRunner, m_BblGoose, m_PlayerName, m_EditText, m_EditIcone) METHOD(Refresh) }
}
