/*
 * Passes contacts and touches on to the dragon. The mouth forwards only contacts that CountsAsFed
 * accepts. Tail and belly start a laugh and ask the dragon for a mood; LateFrame ends the laugh
 * once the animator's flag for that mood is down.
 */
#include "modes/preschool/dragon/DragonParts.h"
#include "foundation/sound/SoundMgr.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/dragon/Feeding.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void DragonMouth::TriggerBegan(const Contact& c) { if (m_Dragon && CountsAsFed(c)) m_Dragon->TriggerEnter(*c.other); }
void DragonMouth::TriggerLasts(const Contact& c) { if (m_Dragon && CountsAsFed(c)) m_Dragon->TriggerStay(*c.other); }
void DragonMouth::TriggerEnded(const Contact& c) { if (m_Dragon && CountsAsFed(c)) m_Dragon->TriggerExit(*c.other, c.ending == Contact::Ending::Gone); }

// ---- tickling -------------------------------------------------------------------------------------------------------
static void TouchSound() { SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.65f); }
// Dragging calls this again and again; the check keeps a second laugh from starting over the
// first.
void DragonTicklish::Laugh() { if (!m_Rire) m_Rire = SoundMgr::PlaySoundOnCam("Sound/rireDragon", 1, true); }
void DragonTicklish::LateFrame() { if (m_Rire && !m_Animator->GetBool(Mood())) Destroy(&m_Rire->object()); }

void DragonQueue::Created()
{
    auto tickle = [this] {
        Laugh();
        m_Dragon->DragonChatouilleQueue();
    };
    // Both handlers hold their own copy of tickle, since the local one is gone when Created
    // returns.
    m_Tchbl->m_TouchDown += [tickle] { TouchSound(); tickle(); };
    m_Tchbl->m_Dragged += tickle;
}
void DragonVentre::Created()
{
    m_Tchbl->m_TouchDown += TouchSound;
    m_Tchbl->m_Dragged += [this] {
        if (!m_Dragon->RequestInProgress()) return;
        Laugh();
        m_Dragon->DragonChatouille();
    };
    m_Tchbl->m_Staionnary += [this] { if (m_Dragon->RequestInProgress()) m_Dragon->DragonTouched(); };
    m_Tchbl->m_TouchUp += [this] {
        // The tickled mood is ended here only while something is still wanted, so a wish met
        // during the tickling keeps the mood that followed it. The flag "Toucher" leads back to
        // idle in either case.
        if ((m_Dragon->RequestInProgress() && m_Animator->GetBool(Mood())) || m_Animator->GetBool("Toucher")) m_Dragon->DragonIdle();
    };
}
DESCRIBE(DragonMouth, Component) { FIELDS(m_Dragon) }
DESCRIBE(DragonTicklish, Component) { FIELDS(m_Dragon, m_Tchbl, m_Animator) }
DESCRIBE(DragonQueue, DragonTicklish) {}
DESCRIBE(DragonVentre, DragonTicklish) {}
}
