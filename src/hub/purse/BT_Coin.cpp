/*
 * Lets a finger take a coin off the purse, drag it and drop it on a level, and flies coins back
 * when it isn't spent or leaves change. A taken coin's worth moves from the purse's total to its
 * sum on the way, so the two together stay the same until a level takes it. OnTouchDown books it
 * out, LetGo ends that booking, and CreateAnimCoin_LL books each flying coin anew until EndAction
 * pays it in.
 */
#include "hub/purse/BT_Coin.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_ListPuzzle.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
RESETS(BT_Coin::m_ACoinIsInMouse)
RESETS(BT_CoinAnim::Inst)

void BT_Coin::Show(bool shown) { for (auto* picture : object().AllBelow<SpriteRenderer>(true)) picture->SetOn(shown); }
void BT_Coin::Created()
{
    Show(false);
    m_LocalPos = object().LocalPosition();
    m_GlobalPos = object().Position();
    m_ACoinIsInMouse = 0;
}
void BT_Coin::Start()
{
    if (!m_Purse) m_Purse = BT_Purse::Instance;
    if (!m_ListPuzzle) m_ListPuzzle = BT_ListPuzzle::Inst;
}
void BT_Coin::Destroyed()
{
    // The worth stays in the purse's sum on the way, which Settle pays in; only the count of held
    // coins has to be put right here.
    if (m_CoinIsTaken) m_ACoinIsInMouse -= value;
    Touchable::Destroyed();
}
void BT_Coin::OnTouchDown()
{
    Touchable::OnTouchDown();
    // Tests the digit of this coin's own column: of 230, a 10 can be taken (23 % 10 = 3) but a 1
    // can't (0). The subtraction below therefore borrows from no other column. This needs a value
    // that is a power of ten.
    if (m_CoinIsTaken || !m_Purse || m_Purse->Coins() / value % 10 == 0) return;
    m_CoinIsTaken = true;
    m_ACoinIsInMouse += value;
    m_Purse->SetCoins(m_Purse->Coins() - value);
    BT_Purse::Expect(value);
    m_LocalPos = object().LocalPosition();
    Show(true);
    SoundMgr::PlaySoundOnCam("Sound/INGAME_coin_touch", 1);
}
void BT_Coin::OnTouchOver()
{
    Touchable::OnTouchOver();
    auto* camera = Camera::Main();
    if (!m_CoinIsTaken || !camera) return;
    auto eye = camera->object().Position();
    auto finger = GetMyTouchPosition();
    auto at = camera->ScreenToWorld({finger.x, finger.y, object().Position().z - eye.z});
    object().SetPosition({at.x, at.y, eye.z + 2});
}
void BT_Coin::LetGo()
{
    m_CoinIsTaken = false;
    m_ACoinIsInMouse -= value;
    BT_Purse::Expect(-value);
    Show(false);
    object().SetLocalPosition(m_LocalPos);
}
void BT_Coin::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (!m_CoinIsTaken) return;
    // Read before LetGo sends the coin home, as the change starts from where the finger let go.
    auto dropped = object().Position();
    int change = 0;
    if (!m_ListPuzzle || !m_ListPuzzle->TryBuyPuzzle(change, dropped, value)) return ReturnToPurse();
    LetGo();
    if (change > 0) FlyBack(change, dropped, false);
}
void BT_Coin::ReturnToPurse()
{
    auto dropped = object().Position();
    LetGo();
    FlyBack(value, dropped, true);
}
void BT_Coin::FlyBack(int coins, Vector3 from, bool noDelay) const
{
    // The other branch uses SetCoins, not AddCoin: LetGo has already cancelled the booking, and
    // AddCoin would take this sum from what other coins have on the way.
    if (BT_CoinAnim::Inst) BT_CoinAnim::Inst->CreateAnimCoins(coins, from, noDelay);
    else m_Purse->SetCoins(m_Purse->Coins() + coins);
}
DESCRIBE(BT_Coin, Touchable) { FIELDS(value, m_Purse, m_ListPuzzle) }

// ---- flying back ---------------------------------------------------------------------------------
void BT_CoinAnim::ActionMoveCoin::StartAction()
{
    ActionBase::StartAction();
    if (m_Coin) m_Z = m_Coin->Position().z - 1;
    m_ActMove->StartAction();
}
bool BT_CoinAnim::ActionMoveCoin::Update_LL()
{
    if (paid) return false;
    bool flies = m_ActMove->Update_LL();
    if (m_Coin) m_Coin->SetPosition(WithZ(m_ActMove->GetValue(), m_Z));
    return flies;
}
void BT_CoinAnim::ActionMoveCoin::EndAction()
{
    // A second end must not pay again.
    if (std::exchange(paid, true)) return;
    if (m_Purse) m_Purse->AddCoin(m_Value, true);
    Destroy(m_Coin);
}
void BT_CoinAnim::Start()
{
    Inst = this;
    m_ActionMgr.Start();
}
void BT_CoinAnim::CreateAnimCoins(int value, Vector3 position, bool noDelay)
{
    if (!m_Purse) return;
    auto& chance = Random::Shared();
    for (int p = 0, worth = 1; p < int(Coins.size()); ++p, worth *= 10) {
        // With three pictures, 1234 gives 4 ones, 3 tens and 1234 / 100 = 12 hundreds, so the sum
        // is kept.
        bool last = p + 1 == int(Coins.size());            // what has no digit of its own any more
        for (int n = last ? value / worth : value / worth % 10; n > 0; --n)
            CreateAnimCoin_LL(p, position + Vector3{chance.Float(-0.1f, 0.1f), chance.Float(-0.1f, 0.1f), 0}, m_Purse->GetPursePosition(p), noDelay);
    }
}
void BT_CoinAnim::CreateAnimCoin_LL(int powerOfTen, Vector3 start, Vector3 end, bool noDelay)
{
    auto& chance = Random::Shared();
    auto& picture = Coins[size_t(powerOfTen)];
    if (!picture) throw Failure("the purse has no flying coin for this power of ten");
    CopyPlace place;
    place.position = start;
    place.rotation = Vector3{};
    place.parent = m_Dir.get();
    place.active = true;
    auto* coin = Copy(picture->object(), place);
    int value = int(std::lround(std::pow(10, powerOfTen)));
    auto flight = std::make_shared<ActionSerie>();
    if (!noDelay) flight->AddAction(std::make_shared<ActionWait>(chance.Float(0, 0.5f)));
    auto move = std::make_shared<ActionInterpolateVec>(InterpolateFct::Equations::QuadEaseInOut, Vector2{start.x, start.y}, Vector2{end.x, end.y}, chance.Float(0.3f, 0.7f));
    flight->AddAction(std::make_shared<ActionMoveCoin>(move, coin, value, m_Purse.get()));
    // Booked at take-off, so that the worth isn't lost if the scene is left during the flight;
    // AddCoin in EndAction takes it off again.
    BT_Purse::Expect(value);
    m_ActionMgr.Add(flight);
}
DESCRIBE(BT_CoinAnim, Component) { FIELDS(m_Purse, Coins, m_Dir) }
}
