/*
 * Turns taps on a pipe into rods, balls or beams that fall out of it. OnTouchDown either creates
 * at once or, in the counting modes, only raises m_CurrentCounter; ManualUpdate creates the
 * counted number when the taps have paused. Create and CreateBrick both set LastClickTime, which
 * the destructor reads to leave fresh pieces alone. TotalValue limits the modes that create at
 * once: UpdateCounter refreshes it from the scene, except on the goose board, where Create adds to
 * it and the destructor subtracts.
 */
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/Voice.h"
#include "creatures/rules/RlDragNDrop.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/toolbox/PipeDisplays.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
constexpr int Tallest = 10;                                // of a rod, and the last number that is counted aloud
static void StopSpeaking(int sentence) { if (auto* speech = ProfileContextManager::Speech(); speech && sentence > 0) speech->AbortSentencePlayback(sentence); }

void BT_Toolbox_Warp::PlayBouchonSound() { SoundMgr::PlaySoundOnCam("Sound/ploinc", 0.4f); }
void BT_Toolbox_Warp::PlayTocSound() { SoundMgr::PlaySoundOnCam("Sound/metalHit5", 0.04f); }
void BT_Toolbox_Warp::PlayVoidPipeSound() { SoundMgr::PlaySoundOnCam("Sound/GamePlay/INGAME_Pipe_Empty", 0.4f); }
void BT_Toolbox_Warp::PlayFinalSound() { SoundMgr::PlaySoundOnCam("Sound/feeClochette", 0.4f); }
// Three taps at power 2 are worth 300.
int BT_Toolbox_Warp::GetFullValue() const { return m_CurrentCounter * PowerOfTen(m_TenPow); }

// ---- taps -------------------------------------------------------------------------------------------------
void BT_Toolbox_Warp::OnTouchDown()
{
    Touchable::OnTouchDown();
    // A closed pipe returns before anything is counted or squeezed.
    if (m_Bouchon && m_Bouchon->IsActiveInTree()) return PlayBouchonSound();
    squeezedAt = Now();
    if (m_Mode == CreateMode::UNIT) {
        // HasRoom only reads TotalValue, so the count has to be refreshed first.
        UpdateCounter();
        if (!HasRoom()) return ShowOverheating();
        Create(1);
        PlayTocSound();
    } else if (m_Mode == CreateMode::SPECIALUNIT) {
        m_LastClickTime = Now();
        // SpeakReaction takes its number from the counter, so the forced value is put there first.
        m_CurrentCounter = m_ForcedValue;
        UpdateCounter();
        if (HasRoom()) {
            SpeakReaction();
            if (Create(m_CurrentCounter)) PlayTocSound();
        } else {
            ShowOverheating();
            PlayVoidPipeSound();
        }
    } else {
        // Each tap starts the wait of one second again.
        m_LastClickTime = Now();
        ++m_CurrentCounter;
        SpeakCount();
    }
}
void BT_Toolbox_Warp::SpeakCount()
{
    if (m_CurrentCounter > Tallest || !m_PlaySoundValue) return;
    Voice::Say({std::to_string(GetFullValue())}, Voice::Option::BASE);
    m_SoundID = Voice::m_LastSoundSequenceID;
}
void BT_Toolbox_Warp::SpeakReaction()
{
    if (m_CurrentCounter > Tallest) return;
    StopSpeaking(m_SoundID);
    auto voice = RlDragNDrop::RandomFileNameVoice(GetFullValue());
    if (!voice.empty()) Detach(Voice::SayHint(voice, 0.4f));
}
void BT_Toolbox_Warp::ManualUpdate()
{
    Squeeze();
    // Taps at 5.0, 5.6 and 6.2 seconds make a 3 just after 7.2. UNIT leaves m_LastClickTime at 0
    // and so stops here.
    if (m_Mode == CreateMode::SPECIALUNIT || m_LastClickTime == 0 || Now() <= m_LastClickTime + 1) return;
    int count = std::exchange(m_CurrentCounter, 0);
    m_LastClickTime = 0;
    // More than ten taps give nothing, but the count has been cleared by then, so the next tap
    // starts at 1.
    if (count > Tallest) return;
    PlayFinalSound();
    if (m_Mode == CreateMode::BRICKMULTI) CreateBrick(count); else Create(count);
}
void BT_Toolbox_Warp::Squeeze()                            // the sleeve answers the finger
{
    constexpr float duration = 0.15f, swelling = 0.35f;
    if (squeezedAt < 0 && swellsAt < 0) return;
    // Half a sine wave swells and returns to rest. After 0.075 seconds it is at its peak, and the
    // sleeve is 1.08 wide and 0.93 high if nothing is falling out.
    float t = std::min((Now() - squeezedAt) / duration, 1.0f), pressed = squeezedAt < 0 ? 0 : std::sin(t * Pi);
    float s = std::min((Now() - swellsAt) / swelling, 1.0f), wide = swellsAt < 0 ? 0 : std::sin(s * Pi);       // what falls out needs room
    if (auto* sleeve = object().Child("Sleeve")) sleeve->SetLocalScale({1 + 0.08f * pressed + 0.1f * wide, 1 - 0.07f * pressed, 1});
    // The limit above yields exactly 1 at the end, so the comparison holds. The sleeve has just
    // been set back to rest, and the motion can stop.
    if (t == 1) squeezedAt = -1;
    if (s == 1) swellsAt = -1;
}

// ---- how much the scene holds --------------------------------------------------------------------------------
std::vector<BT_Generic_Item*> BT_Toolbox_Warp::UpdateCounter()
{
    auto all = FindAll<BT_Generic_Item>();
    if (IGooseBoard::Instance) return all;                 // there it counts what it has given
    TotalValue = 0;
    // The plain value is added, without its power of ten: a rod of 3 tens counts as 3.
    for (auto* item : all) TotalValue += item->m_Value;
    return all;
}
// The limit is tested before creating, not after: with a maximum of 40, a total of 39 still lets a
// 5 out.
bool BT_Toolbox_Warp::HasRoom() const { return TotalValue - (Neighbours::AddedOnBoard ? Neighbours::AddedOnBoard() : 0) < m_MaxTotalValue; }
void BT_Toolbox_Warp::ShowOverheating()
{
    if (auto steam = Content::Load<Template>("Prefab/ParticleWarpHot")) Copy(steam, object().Position() - Vector3{0, 2, 0}, {90, 0, 0});
}

// ---- what falls out -------------------------------------------------------------------------------------------
Vector3 BT_Toolbox_Warp::SpawnPoint() const
{
    auto at = (m_SpawnPos ? *m_SpawnPos : object()).Position();
    return {at.x, at.y - 1, 0};
}
// Rods that reach up to it would grow into it: the next one is thrown off them, towards the middle
float BT_Toolbox_Warp::SidewaysPush(const BT_Generic_Item& made) const
{
    auto chance = Random::Shared().Float();
    auto from = SpawnPoint();
    auto* camera = Camera::Main();
    bool isFull = std::ranges::any_of(FindAll<BT_TetriBlock_Item>(), [&](auto* rod) {
        if (rod == &made || !rod->m_ColliderPhysic) return false;
        auto box = rod->m_ColliderPhysic->WorldBounds();
        // The rod must lie within half a unit of the outlet's middle and reach near enough to it.
        // With the outlet at 10 and a new rod of 3, any top above 3 is in the way.
        return box.min.x < from.x + 0.5f && from.x - 0.5f < box.max.x && box.max.y > from.y - 4 - float(made.m_Value);
    });
    // With a free way the push is small and goes to either side: a chance of 0.5 gives 0, one of
    // 0.75 gives 25.
    if (!isFull || !camera) return (chance - 0.5f) * 100;
    // The middle is where the camera is. A chance of 0.5 pushes with 275, to the left if the
    // camera is left of the outlet.
    return (200 + chance * 150) * (camera->object().Position().x < from.x ? -1.0f : 1.0f);
}
BT_Generic_Item* BT_Toolbox_Warp::Create(int value)
{
    int worth = value * PowerOfTen(m_TenPow);
    // At power 3 a ball of 9 is worth 9000 and passes, while a 10 would be worth 10000 and is
    // refused. An unset m_ForcedValue of -1 ends here too.
    if (value < 1 || value > Tallest || (m_Type == WarpType::Ball && worth > 9999)) {          // no creature shows that
        PlayVoidPipeSound();
        return nullptr;
    }
    if (IGooseBoard::Instance) TotalValue += value;
    // One moment serves both the destructor's pause and the swelling of the sleeve.
    LastClickTime = swellsAt = Now();
    BT_Generic_Item* made;
    if (m_Type == WarpType::Ball) {
        auto* ball = NumFactory::Instance().Create<BT_Ball_Item>(worth, SpawnPoint(), true);
        // Unless flame balls are wanted, the ball is unfolded, and what UnFold returns is the
        // creature used from here on.
        made = m_Compressed ? ball : ball->UnFold();
    } else made = NumFactory::Instance().Create_Teriblock_LLL(value, m_TenPow, SpawnPoint());
    made->TouchUpTime = Now();                             // it comes from what a finger did
    if (auto* body = made->object().Get<Body>()) body->AddForce({SidewaysPush(*made), -float(Random::Shared().Int(300, 600))});
    m_NumCreated = made;
    return made;
}
void BT_Toolbox_Warp::CreateBrick(int value)
{
    LastClickTime = Now();
    auto at = SpawnPoint();
    // A wooden beam of 3 is looked up as "WoodRod_03_Movable". If there is no such template,
    // nothing falls out.
    if (auto beam = Content::Load<Template>(Format("Accessoires/{0}Rod_{1:00}_Movable", BrickKey(), value))) Copy(beam, {at.x, at.y, 5});
    if (auto* face = object().Below<ToolBoxBlocInfo>(true)) face->UnActiveHead();
}

// ---- kinds of pipes ----------------------------------------------------------------------------------------------
void BT_Toolbox_Bloc::Start() { for (size_t p = 0; p < m_GOTenPow.size(); ++p) if (m_GOTenPow[p]) m_GOTenPow[p]->SetActive(int(p) == m_TenPow); }
void BT_Toolbox_Bloc::Refresh(int value)
{
    m_ForcedValue = m_CurrentCounter = value;
    // The class name is needed: a virtual call would reach the Start of a derived pipe, which
    // calls Refresh again without end.
    BT_Toolbox_Bloc::Start();
    if (auto* face = object().Below<ToolBoxBlocInfo>(true)) face->SetHead(value);
}

// Only what sets a pipe up is listed, not its running counts and times.
DESCRIBE(BT_Toolbox_Warp, Touchable) { FIELDS(m_MaxTotalValue, m_ForcedValue, m_Compressed, m_Type, m_Mode, m_TenPow, m_Bouchon, m_SpawnPos, m_PlaySoundValue) }
DESCRIBE(BT_Toolbox_Bloc, BT_Toolbox_Warp) { FIELDS(m_GOTenPow) }
DESCRIBE(BT_ToolBox_Specific, BT_Toolbox_Bloc) { FIELDS(m_TlbInfo) }
DESCRIBE(BT_ToolBox_Brick, BT_Toolbox_Bloc) { FIELDS(m_BrickKey) }
}
