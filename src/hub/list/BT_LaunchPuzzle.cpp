/*
 * Draws one level button of the menu and answers a tap on it. The button keeps just the file name
 * of its level, set by RefreshTexture, and with it looks up status and entry in the page list on
 * each tap. A level that costs nothing more starts; another is refused with a swelling price tag
 * and a spoken price or hint. A refusal runs in the button's own action queue, driven by
 * ManualUpdate, while ComputePayAct hands its action to the caller.
 */
#include "hub/list/BT_LaunchPuzzle.h"
#include "creatures/Voice.h"
#include "engine/Engine.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/widgets/Layout.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_ParseCategories.h"
#include "hub/list/BT_ShowPicture.h"
#include "hub/purse/BT_Coin.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum InterpolateFct::Equations;
using enum LevelStatus::State;
using Nimbal::DorazoZentenceToSpeech::Option;
RESETS(BT_LaunchPuzzle::CurrentLevel)
RESETS(BT_LaunchPuzzle::m_RandomChoiceOfWorldForPuzzleLock)

void BT_LaunchPuzzle::Created() { if (m_PositionAsLevel == Vector3{}) m_PositionAsLevel = object().LocalPosition(); }
void BT_LaunchPuzzle::Start()
{
    if (!m_Tirette) m_Tirette = BT_Tirette::Instance;
    if (!m_ListPuzzle) m_ListPuzzle = BT_ListPuzzle::Inst;
    if (!m_ParseCategorie) m_ParseCategorie = BT_ParseCategories::Instance;
    m_ActMgr.Start();
    // The tag has a touch target of its own, so its touches are passed on and count as taps on the
    // button.
    if (auto* tag = m_PinkRoot ? m_PinkRoot->Below<Touchable>(true) : nullptr) tag->m_TouchDown += [self = Ref<BT_LaunchPuzzle>(this)] { if (self) self->OnTouchDown(); };
}

// ---- what is seen ---------------------------------------------------------------------------------------
void BT_LaunchPuzzle::Reset()
{
    object().SetLocalScale({1, 1, 1});
    if (m_PinkRoot) {
        m_PinkRoot->SetLocalScale({1, 1, 1});
        m_PinkRoot->SetActive(false);
    }
    if (m_TxtPrice) m_TxtPrice->text = "";
    if (m_Coin) m_Coin->SetOn(false);
    if (m_TurnPage) m_TurnPage->SetActive(false);
}
void BT_LaunchPuzzle::RefreshTexture(const std::shared_ptr<Picture>& picture, Colour colour, const std::string&, const std::string& file)
{
    m_PuzzleName = file;
    if (!m_Vignette) return;
    m_Vignette->SetOn(true);
    m_Vignette->picture = picture;
    m_Vignette->pivot = Vector2{0.5f, 0.5f};
    m_Vignette->object().SetLocalScale(Vector3{1, 1, 1} * 0.94921875f);
    m_Vignette->OwnMaterial().colour = colour;
}
// A price below zero shows as 0. The label's first size is measured once, as later calls may find
// it shrunk: from 10, a price of 12 is drawn at 6.8, and a later 7 goes back to 10.
void BT_LaunchPuzzle::ShowPrice(int price)
{
    if (!m_TxtPrice) return;
    if (m_DigitSize == 0) m_DigitSize = m_TxtPrice->characterSize;
    m_TxtPrice->text = std::to_string(std::max(0, price));
    m_TxtPrice->characterSize = m_TxtPrice->text.size() > 1 ? m_DigitSize * 0.68f : m_DigitSize;       // two find room on the tag, too
}
// Changes the status itself, not just the look: Locked becomes Virgin. Tag, price and coin are
// switched on here but not off; that is left to Reset, which has to run before the button shows a
// level without a price.
void BT_LaunchPuzzle::RefreshFromStatus(LevelStatus& s, const LevelPto& entry)
{
    if (s.m_State == Locked) s.m_State = Virgin;
    auto& mode = ILevelMode::Instance;
    bool isRunner = mode && mode->Kind() == LevelStatus::GameType::Runner;
    // The runner marks the level that is loaded, unless its win is being played; the other games
    // mark one that was begun and not finished.
    if (m_TurnPage) m_TurnPage->SetActive(isRunner ? mode->LoadedLevel() == entry.m_Filename && !mode->WinAnimationPlays() : s.m_IsWIP);
    bool shines = s.m_State == Done && !(BT_ShowPicture::Instance && BT_ShowPicture::Instance->IsZoomed);
    if (m_ShinePrefab) {
        m_ShinePrefab->object().SetActive(shines);
        if (shines) m_ShinePrefab->Play(); else m_ShinePrefab->Stop();
    }
    bool costs = s.m_State != Closed && s.m_CurrentPrice > 0;
    if (m_PinkRoot && costs) m_PinkRoot->SetActive(true);
    if (costs) ShowPrice(s.m_CurrentPrice);
    if (m_Coin && costs) m_Coin->SetOn(true);
}

// ---- a tap ------------------------------------------------------------------------------------------------
void BT_LaunchPuzzle::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (!m_ListPuzzle) return;
    m_ListPuzzle->AbortActMgr();
    // Half-paid levels are refunded even if the tap then leads to nothing, and before the price is
    // read below.
    if (m_ListPuzzle->Refound(m_ListPuzzle->m_CurrentCategorie)) m_ListPuzzle->RefreshCurrentCat();    // the tags show it
    if (BT_Coin::m_ACoinIsInMouse > 0 || (m_ParseCategorie && m_ParseCategorie->IsMoving())) return;
    auto s = m_ListPuzzle->GetStatus(m_PuzzleName);
    auto entry = m_ListPuzzle->GetPto(m_PuzzleName);
    if (!s || !entry || s->m_State == Closed) return;
    if (auto& picture = BT_ShowPicture::Instance; picture && picture->IsZoomed) return picture->Action(false, true);
    if (s->m_State != Locked && s->m_CurrentPrice == 0) {
        // The page list books playing time to this name while the curtain is up, so it is set
        // before StartLevel raises the curtain.
        CurrentLevel = m_PuzzleName;
        Detach(Content::ReleaseUnused());
        return StartLevel();
    }
    // While the shake of an earlier refusal still runs, further taps are ignored and do not use up
    // a turn of price or hint.
    if (m_ActMgr.GetNbAction() == 0) Refuse(*s, *entry);
}
// Shakes the tag, and says the price or what to do about it in turns
void BT_LaunchPuzzle::Refuse(LevelStatus& s, const LevelPto& entry)
{
    m_ActMgr.Add(ComputeActWrong(nullptr, 0.5f, 0.25f));
    if (s.m_State == Locked) { SoundMgr::PlaySoundOnCam("Sound/boung10", 1); return; }
    // The flag is shared by all buttons, so the turns go on from one to the next: false gives the
    // hint, true the price.
    bool saysPrice = std::exchange(m_RandomChoiceOfWorldForPuzzleLock, !m_RandomChoiceOfWorldForPuzzleLock);
    auto* purse = BT_Purse::Instance.get();
    const char* hint = "TRADE COINS FOR THIS PRIZE";
    // With a price of 5 and 3 still to pay, 2 coins fly back and the status asks 5 again. The
    // number has changed, so it is spoken whichever turn it is.
    if (entry.m_Price != s.m_CurrentPrice) {               // begun to pay: the coins come back
        if (auto& coins = BT_CoinAnim::Inst) coins->CreateAnimCoins(entry.m_Price - s.m_CurrentPrice, object().Position(), false);
        s.m_CurrentPrice = entry.m_Price;
        RefreshFromStatus(s, entry);
        saysPrice = true;
    } else if (purse && purse->Coins() < s.m_CurrentPrice) {
        hint = "YOU NEED MORE COINS TO SELECT THIS PRIZE";
        if (auto* reports = ProfileContextManager::Reports()) reports->UseAButton("PuzzleIsExpensive:" + m_PuzzleName);
    } else m_ListPuzzle->CreateActTutoHowToPay(object().Position());
    if (saysPrice) SayPrice(s.m_CurrentPrice); else Hint(hint);
}
void BT_LaunchPuzzle::SayPrice(int price, Option ending) { Voice::Say({std::to_string(price)}, ending); }
void BT_LaunchPuzzle::Hint(const std::string& ending)
{
    auto* speech = ProfileContextManager::Speech();
    if (!speech) return;
    for (auto& path : speech->ClipProvider().GetTutorialVoiceoverResourcePaths()) if (path.ends_with(ending)) return Detach(Voice::SayHint(path));
}
void BT_LaunchPuzzle::StartLevel()
{
    if (auto& mode = ILevelMode::Instance) mode->StartLevel(m_PuzzleName);
    if (m_Tirette) m_Tirette->SetState(IBT_Tirette::State::Up);
    SoundMgr::PlaySoundOnCam("Sound/MENU_Button_Puzzle", 0.4f);
}

// ---- the price tag ------------------------------------------------------------------------------------------
Action BT_LaunchPuzzle::ComputeActWrong(Action action, float in, float out)
{
    // Without a tag there is nothing to swell, and the action passed in is dropped as well.
    if (!m_PinkRoot) return InOrder({});
    auto scale = [tag = m_PinkRoot](float s) { if (tag) tag->SetLocalScale(Vector3{1, 1, 1} * s); };
    std::vector<Action> steps{Tween(BounceEaseOut, m_PinkRoot->LocalScale().x, 2, in, scale)};         // from the last coin, it may still be swollen
    if (action) steps.push_back(action);
    steps.push_back(Tween(QuadEaseOut, 2, 1, out, scale));
    return InOrder(steps);
}
// The number changes while the tag is at its largest. ComputeActPayCoin makes its coin as soon as
// it is called, so it is wrapped in Later; called here directly, the coin would hang there before
// the tag has grown.
Action BT_LaunchPuzzle::ComputePayAct(int newValue)
{
    auto shown = Then([self = Ref<BT_LaunchPuzzle>(this), newValue] { if (self) self->ShowPrice(newValue); });
    return ComputeActWrong(Together({shown, Later([this] { return ComputeActPayCoin(); })}), 0.15f, 0.15f);
}
Action BT_LaunchPuzzle::ComputeActPayCoin()
{
    if (!m_Coin || !m_CoinPrefab) return InOrder({});
    auto from = m_Coin->object().Position();
    float size = m_Coin->object().Scale().x;
    Ref<SceneObject> coin = Copy(m_CoinPrefab, from);
    if (auto* body = coin->Get<Body>()) { body->gravity = false; body->kinematic = true; }
    if (auto* sync = coin->Get<CamOrthoSync>()) sync->SetOn(false);
    for (auto* c : coin->AllBelow<Collider>(true)) c->SetOn(false);        // a picture only
    coin->SetLayer(LayerNamed("Front"), true);
    coin->SetLocalScale({size, size, 0});
    // From size 1 at height 3 the coin grows to 2 and rises to 4 in half a second, with one full
    // turn in the first quarter; then it is destroyed.
    return InOrder({
        Together({
            Tween(QuadEaseIn, size, 2 * size, 0.5f, [coin](float s) { if (coin) coin->SetLocalScale({s, s, 0}); }),
            Tween(BounceEaseOut, from.y, from.y + size, 0.5f, [coin, from](float y) { if (coin) coin->SetPosition({from.x, y, from.z - 0.5f}); }),
            Tween(QuadEaseIn, 0, 360, 0.25f, [coin](float a) { if (coin) coin->SetLocalRotation({0, a, 0}); })}),
        Then([coin] { DestroyNow(coin); })});
}
DESCRIBE(BT_LaunchPuzzle, Touchable)
{
    FIELDS(m_Tirette, m_ParseCategorie, m_ListPuzzle, m_Vignette, m_Coin, m_PinkRoot, m_TurnPage, m_TxtPrice, m_ShinePrefab, m_CoinPrefab, m_PositionAsLevel, m_PositionAsPicture)
}
}
