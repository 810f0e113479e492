/*
 * Runs the feeding game: the dragon shows a wish, judges food in its mouth through the trigger
 * calls, and swallows what fits. The tutor gives the wish, and CreateDragonTutorRequest sizes
 * mouth, spot and trigger area for it. A complete wish ends the hunger, EndRequest adds up its
 * value, PlayRequestNumbAnim shows that sum, and when the show is over StartNewRequest begins the
 * next round. m_CurrentTouchable is the one piece of food being judged. The moods go through
 * DragonIdle, which clears the animator's flags before new ones are set.
 */
#include "modes/preschool/dragon/Dragon.h"
#include "creatures/Voice.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/records/IConfigExtensions.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/sound/SoundMgr.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "handwriting/tracing/KoLetterDrawBk.h"
#include "hub/puzzle/ValueDisplayer.h"
#include "modes/preschool/dragon/DragonParts.h"
#include "modes/preschool/dragon/Feeding.h"
#include "modes/preschool/effects/SceneEffects.h"
#include "modes/preschool/map/BT_MapMain.h"
#include "modes/preschool/rewards/BoxCadeau.h"
#include "modes/preschool/tutor/DragonTutor.h"
#include "modes/preschool/tutor/PreSchoolDirectoryServices.h"
#include "modes/preschool/tutor/ScPreSchool.h"
#include "sandbox/props/Props.h"
#include "shell/AppPrefManager.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void Dragon::Created()
{
    m_PSDS = FindFirst<PreSchoolDirectoryServices>();
    m_ActMgr.Start();
    m_DodoStartTime = Now();
    // The tutor must exist and be active before CreateRequest, which does nothing otherwise.
    m_Tutor = std::make_shared<DragonTutor>(*m_PSDS->m_RwdBk, *this);
    m_Tutor->Active(true);
    CreateRequest();
    m_Tchbl->m_TouchDown += [] { SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.65f); };
    m_Tchbl->m_Staionnary += [this] { if (RequestInProgress()) DragonTouched(); };
    m_Tchbl->m_TouchUp += [this] {
        // Only a touch that really showed ends here, so letting go does not break off another
        // mood.
        if (!m_Animator->GetBool("Toucher") || !RequestInProgress()) return;
        DragonIdle();
        m_Animator->SetBool("BoucheOuverte", false);       // it opens again in the next frames
    };
    ShowLetterArea(false, 0);
    m_GameState = GameState::DragonIsWaiting;
}
void Dragon::Frame()
{
    m_ActMgr.Update();
    UpdateCurrentNumbAnim();
    // Each mood restarts m_DodoStartTime through DragonIdle, so it falls asleep only after
    // m_DodoTimer seconds without one. The Fatigue check keeps the snoring from starting again
    // each frame.
    if (Now() - m_DodoStartTime > m_DodoTimer && !m_Animator->GetBool("Fatigue")) DragonDodo();
    // Once this is set, DragonOpenMouth no longer lets the wish pop up anew.
    if (m_Animator->IsIn("OuvrirBouche1")) m_Animator->SetBool("BoucheOuverte", true);
    // Brings the mouth back after a mood has run out into Idle while a wish is still open.
    if (m_Animator->IsIn("Idle") && !m_Animator->GetBool("Fatigue") && RequestInProgress()) {
        m_Animator->SetBool("BoucheOuverte", false);
        DragonOpenMouth(m_MouthSize);
    }
    if (m_Crying && !m_CurrentTouchable) Release();        // its cause is gone
    if (m_Swallows) m_Animator->SetBool("Avaler", true);   // whatever touched it meanwhile
    EndRequest();
}

// ---- wishes ---------------------------------------------------------------------------------------------------------
int Dragon::GetCurrentTutorStep() const { return m_Tutor->CurrentStep(); }
bool Dragon::TutorIsActive() const { return m_Tutor->IsActive(); }
bool Dragon::RequestInProgress() const { return RequestDsiplayer && !RequestDsiplayer->IsComplete(); }
void Dragon::DisplayRequest(bool on) { if (RequestDsiplayer) RequestDsiplayer->Display(on); }
void Dragon::CreateRequest() { if (TutorIsActive()) CreateDragonTutorRequest(); }
void Dragon::SetCurrentRequest(int step)
{
    m_Tutor->SetCurrentStep(step);
    CreateDragonTutorRequest();
}
void Dragon::CreateDragonTutorRequest()
{
    // While it is not hungry no wish is made; StartNewRequest sets the hunger when the pause is
    // over.
    if (!m_IsHungry) return;
    if (RequestDsiplayer) Destroy(&RequestDsiplayer->object());
    auto wanted = m_Tutor->GetNextRequest();
    auto kind = m_Tutor->GetCurrnetDisplyType();
    m_MouthSize = GetMouthSize(wanted, kind);
    RequestDsiplayer = DragonRequest::Create(*this, kind, m_CfMatch, wanted);
    // ActiveSpot takes the width of the trigger area from the number of these records, so they
    // come first. With a full rod of 3 the mouth size is 4 and the spot index 3.
    m_CurrentRequest = RequestDsiplayer->GetLConf();
    ActiveSpot(m_MouthSize - 1);
    RequestDsiplayer->object().SetParent(GetSpot(m_MouthSize - 1), SceneObject::Keep::Local);
    RequestDsiplayer->object().SetLocalPosition({});
    DragonOpenMouth(m_MouthSize);
}
// What is complete vanishes; the swallow has begun already
void Dragon::EndRequest()
{
    if (!RequestDsiplayer || !RequestDsiplayer->IsComplete()) return;
    Destroy(&RequestDsiplayer->object());
    RequestDsiplayer = nullptr;
    // FullValue of the wish's records is added up: 2 and 3 give 5. PlayRequestNumbAnim shows it
    // later, when the wish itself is gone.
    m_RequestValue = 0;
    for (auto& record : m_CurrentRequest) m_RequestValue += IConfigExtensions::GetAttribute<int>(*record, "FullValue");
}
void Dragon::StartNewRequest()
{
    m_GameState = GameState::DragonIsWaiting;
    CreateBox();
    // Hunger comes last: until then IsWanted refuses food and no new wish can appear.
    m_ActMgr.Add(InOrder({Wait(m_HungryTime), While([this] { return m_Animator->IsIn("BounceBide"); }), Then([this] {
        m_IsHungry = true;
        CreateRequest();
    })}));
}
void Dragon::CreateBox() { DropGift(m_Tutor->AnswerIsComplete()); }
void Dragon::DropGift(RewardRef gift)
{
    if (!gift) return;
    DragonTaper();
    BoxCadeau::CreateBox(gift, m_PSDS->m_Factory)->object().SetPosition({float(Random::Shared().Int(-3, 6)), 25, 0});
}

// ---- feeding --------------------------------------------------------------------------------------------------------
// One part of a chain stands for all of it
static bool IsSame(Touchable* a, Touchable* b)
{
    auto *one = dynamic_cast<BT_Generic_Item*>(a), *other = dynamic_cast<BT_Generic_Item*>(b);
    return a && (a == b || (one && other && one->ChainContains(other)));
}
bool Dragon::WasJustHeld(Touchable& touchable) const
{
    if (!m_TchRt) return false;
    if (IsSame(m_TchRt->GetTouchable(), &touchable)) return true;
    auto* creature = dynamic_cast<BT_Generic_Item*>(&touchable);           // of what several fingers let go at once it keeps only one
    // Each piece of the chain is asked, since a finger may have held any of them. A TouchUpTime of
    // 0 does not count as a release.
    return creature && std::ranges::any_of(creature->GetItmListAndMe(), [&](auto* piece) { return piece->TouchUpTime != 0 && Now() - piece->TouchUpTime < m_TchRt->m_FollowTime; });
}
// This test and the next do more than ask: on success they set m_CurrentTouchable. A number also
// passes shortly after it is let go, another touchable only while held.
bool Dragon::ComputeNumTest(BT_Generic_Item& item)
{
    bool fed = IsHeld(item) || WasJustHeld(item);
    if (fed) m_CurrentTouchable = &item;
    return fed;
}
bool Dragon::ComputeTouchableTest(Touchable& touchable)
{
    if (IsHeld(touchable)) m_CurrentTouchable = &touchable;
    return IsHeld(touchable);
}
bool Dragon::IsWanted(Touchable& touchable) const
{
    auto* creature = dynamic_cast<BT_Generic_Item*>(&touchable);
    // A number is judged as a whole, by the record of its root, whichever piece touched the mouth.
    auto record = creature && creature->GetGenericRoot() ? creature->GetGenericRoot()->GetConfig() : SceneObjectExtension::GetConfig(touchable.object());
    return m_IsHungry && RequestDsiplayer && record && RequestDsiplayer->Match(*record);
}
void Dragon::TriggerEnter(Collider& collider)
{
    auto* touchable = collider.object().Get<Touchable>();
    // One at a time: while something is being judged, others are ignored here and pushed out in
    // TriggerStay.
    if (m_CurrentTouchable || !touchable) return;
    auto* creature = dynamic_cast<BT_Generic_Item*>(touchable);
    bool fed = creature ? ComputeNumTest(*creature) : ComputeTouchableTest(*touchable);
    m_EatEnable = fed && IsWanted(*touchable);
    if (m_EatEnable) DragonOpenMouth(m_MouthSize + 1);
}
void Dragon::TriggerStay(Collider& collider)
{
    auto* touchable = collider.object().Get<Touchable>();
    if (!touchable) return;
    // Taken up in the mouth; or let go just as the end of a long number swung out of it
    if (!m_CurrentTouchable && (IsHeld(*touchable) || (WasJustHeld(*touchable) && IsWanted(*touchable)))) TriggerEnter(collider);
    if (!IsSame(m_CurrentTouchable.get(), touchable)) return Reject(*touchable);
    auto* creature = dynamic_cast<BT_Generic_Item*>(touchable);
    if (creature && (creature->m_IsTaken || creature->m_CellsToCome > 0)) return;  // in the middle of a merge
    bool wanted = IsWanted(*touchable);                    // it may have grown or been cut here
    if (wanted && !m_EatEnable) DragonOpenMouth(m_MouthSize + 1);
    m_EatEnable = wanted;
    if (wanted && !m_EatSound) m_EatSound = SoundMgr::PlaySoundOnCam("Sound/maleGrowl", 0.6f);
    if (!IsHeld(*touchable)) {
        if (wanted) return EatCurrentItem(*touchable);
        Release();                                         // it may take a while until that one is out
        return Reject(*touchable);
    }
    // What gets past this line is held and wrong. The face and the word to the tutor repeat on
    // each such call.
    if (wanted || !RequestInProgress()) return;
    DragonTireLangue();
    m_Tutor->ReceiveWrongInput();
}
void Dragon::TriggerExit(Collider& collider, bool gone)
{
    if (!IsSame(m_CurrentTouchable.get(), collider.object().Get<Touchable>())) return;
    if (gone && !m_Crying) ForgetCurrent(); else Release();            // what is eaten goes as well: that must not open the mouth
}
// ForgetCurrent plus the mouth back to the size of the wish, which also undoes the wider opening
// and the crying face.
void Dragon::Release()
{
    ForgetCurrent();
    if (RequestInProgress()) DragonOpenMouth(m_MouthSize);
}
void Dragon::ForgetCurrent()
{
    m_CurrentTouchable = nullptr;
    End(m_Crying);
    End(m_EatSound);
    m_EatEnable = false;
}
void Dragon::Reject(Touchable& touchable)
{
    auto* creature = dynamic_cast<BT_Generic_Item*>(&touchable);
    if (creature && creature->m_KinematicEndTime != -1 && !creature->m_IsTaken) creature->EndTimedKinematic();         // at rest it would feel nothing
    // Called again on each TriggerStay, so the push up and to the right goes on until the piece is
    // out.
    if (auto* body = touchable.object().Get<Body>()) body->AddForce({20, 20});
}
void Dragon::EatCurrentItem(Touchable& touchable)
{
    End(m_EatSound);
    if (auto* creature = dynamic_cast<BT_Generic_Item*>(&touchable)) EatNumber(*creature); else EatTouchable(touchable);
    // An unfinished wish keeps the mouth open for more. Only EatNumber adds to the wish.
    if (RequestDsiplayer) { if (RequestDsiplayer->IsComplete()) DragonEat(); else DragonOpenMouth(m_MouthSize); }
    m_EatEnable = false;
}
void Dragon::EatNumber(BT_Generic_Item& item)
{
    // Read before the chain is destroyed, and kept because PukeNumber makes the number again from
    // it.
    m_NumConfig = item.GetGenericRoot() ? item.GetGenericRoot()->GetConfig() : item.GetConfig();
    item.DestroyAllChain();
    m_EatEnable = false;
    if (RequestDsiplayer) RequestDsiplayer->Add(*m_NumConfig);
    // Hunger ends at once, so a second piece is refused even before the wish object is gone.
    if (RequestDsiplayer && RequestDsiplayer->IsComplete()) m_IsHungry = false;
    if (m_CurrentAnim) Destroy(&m_CurrentAnim->object());
}
void Dragon::EatTouchable(Touchable& touchable)
{
    Destroy(&touchable.object());
    SoundMgr::PlaySoundOnCam("Sound/rot3", 1);
    m_CurrentTouchable = nullptr;
}
void Dragon::CreateInitialCondition(const Records& records)
{
    RemoveAllNums();
    bool isNear = Menus::ScPreSchool::m_DebugZoom == 0;
    int first = Random::Shared().Int(0, 5), i = 0;
    for (auto& record : records) {                         // near, there is just room for all between its mouth and the button in the corner
        // Steps of 2 modulo 5 visit all five columns before one repeats: first 3 gives x = 2, -1,
        // 1, 3, 0. When not near, x is drawn from -3 to 5.
        record->Position = {float(isNear ? (first + 2 * i++) % 5 - 1 : Random::Shared().Int(-3, 6)), 15, 0};
        m_PSDS->m_Factory->FindOrInstantiate(record);
    }
}
void Dragon::RemoveAllNums()
{
    for (auto* creature : FindAll<BT_Generic_Item>(true)) {
        bool isNew = !creature->TemplateObject().Parent();             // it goes there in its start: two fingers may begin anew in one frame
        if (!isNew && !creature->object().IsBelow(*m_World)) continue;
        for (auto* sign : creature->object().AllBelow<Props>(true)) DestroyNow(&sign->object());       // else a new lesson finds the old one's
        creature->DestroyAllChain();
    }
}
void Dragon::PukeNumber()
{
    auto* made = m_NumConfig ? dynamic_cast<BT_Generic_Item*>(m_PSDS->m_Factory->FindOrInstantiate(m_NumConfig)) : nullptr;
    if (auto* body = made ? made->object().Get<Body>() : nullptr) body->AddForce({(Random::Shared().Float() - 0.5f) * 100, -float(Random::Shared().Int(300, 500))});
}

// ---- the mouth ------------------------------------------------------------------------------------------------------
int Dragon::GetMouthSize(const Records& records, NumDisplayType kind) const
{
    // Only full rods set the size by value: the highest Value plus one, so 2 and 5 give 6, and no
    // records give 1.
    if (kind != NumDisplayType::FULLROD) return 3;
    int highest = 0;
    for (auto& record : records) highest = std::max(highest, IConfigExtensions::GetAttribute<int>(*record, "Value"));
    return highest + 1;
}
// A full rod of 10 already needs 11, and TriggerEnter asks for one more; the clamp keeps it at 11.
void Dragon::SetMouthSize(int size) { m_Animator->SetInt("TailleBouche", std::clamp(size, 0, 11)); }
// An index beyond the list uses the last spot. The list must hold at least one.
SceneObject* Dragon::GetSpot(int i) const { return m_LMouthSpot[size_t(std::clamp(i, 0, int(m_LMouthSpot.size()) - 1))].get(); }
void Dragon::ActiveSpot(int i)
{
    float wishes = float(m_CurrentRequest.size());
    m_DGMouth->object().SetActive(true);
    m_MouthCollider->SetOn(true);
    m_MouthCollider->size = {wishes, float(i), 4};
    auto& mouth = m_MouthCollider->object();
    mouth.SetParent(GetSpot(i), SceneObject::Keep::Local);
    mouth.SetLocalPosition({wishes / 2 - 0.5f, 0, 0});
    // The scale cancels the count in the collider's size: whatever the number of wishes, the area
    // is MouthWidth wide in the spot's units. The count must not be 0.
    mouth.SetLocalScale({MouthWidth / wishes, 1, 1});      // small hands let go anywhere in the mouth
}
void Dragon::UnActiveSpots()
{
    m_DGMouth->object().SetActive(false);
    m_MouthCollider->SetOn(false);
}
void Dragon::DragonOpenMouth(int size)
{
    // DragonIdle hides the wish and clears the flags, so it has to come before the lines that set
    // them.
    DragonIdle();
    SetMouthSize(size);
    m_Animator->SetBool("Nourrir", true);
    m_Animator->SetBool("envie", true);
    DisplayRequest(true);
    if (m_Animator->GetBool("BoucheOuverte") || !RequestDsiplayer) return;
    // The wish can be destroyed within the 0.6 seconds; the Ref lets the tween see that.
    Ref<SceneObject> wish = &RequestDsiplayer->object();
    wish->SetLocalScale({});
    m_ActMgr.Add(Tween(InterpolateFct::Equations::BounceEaseOut, 0.0f, 1.0f, 0.6f, [wish](float s) { if (wish) wish->SetLocalScale({s, s, s}); }));
}

// ---- moods ----------------------------------------------------------------------------------------------------------
void Dragon::DragonIdle()
{
    End(m_Ronflement);
    // BoucheOuverte is not cleared here but in Feel: DragonOpenMouth calls this with the mouth
    // open and must still know it.
    for (auto* mood : {"Nourrir", "Fatigue", "Chatouiller", "ChatouillerQueue", "Avaler", "envie", "Toucher"}) m_Animator->SetBool(mood, false);
    m_DodoStartTime = Now();
    DisplayRequest(false);
}
void Dragon::Feel(const char* mood)
{
    DragonIdle();
    m_Animator->SetBool(mood, true);
    m_Animator->SetBool("BoucheOuverte", false);
}
void Dragon::DragonDodo()
{
    // Comes before the snoring, since DragonIdle inside it ends m_Ronflement.
    Feel("Fatigue");
    m_Ronflement = SoundMgr::PlaySoundOnCam("Sound/ronflement", 1, true);
}
void Dragon::DragonTouched() { Feel("Toucher"); }
void Dragon::DragonChatouille() { Feel("Chatouiller"); }
void Dragon::DragonChatouilleQueue() { Feel("ChatouillerQueue"); }
void Dragon::DragonTireLangue()
{
    // Called over and over while the wrong piece is held; the check keeps it to one looping cry.
    if (!m_Crying) m_Crying = SoundMgr::PlaySoundOnCam("Sound/cryingMan", 0.7f, true);
    Feel("Nourrir");
}
void Dragon::DragonTaper()
{
    DragonIdle();
    m_Animator->Trigger("Taper");
}
void Dragon::DragonEat()
{
    // No trigger area until ActiveSpot sets up the next wish, so nothing more is eaten meanwhile.
    UnActiveSpots();
    SoundMgr::PlaySoundOnCam("Sound/yeah", 0.65f);
    Feel("Avaler");
    m_Animator->SetBool("Nourrir", true);
    m_Animator->SetBool("envie", true);
    float r = Random::Shared().Float();
    // Out of a hundred about 5 give 0, 55 give 1 and 40 give 2.
    m_Animator->SetInt("RandomContent", r < 0.05f ? 0 : r < 0.6f ? 1 : 2);
    // DragonIdle clears Avaler, so Frame sets it again for as long as this holds;
    // PlayRequestNumbAnim ends it.
    m_Swallows = true;
}

// ---- the sum --------------------------------------------------------------------------------------------------------
void Dragon::PlayRequestNumbAnim()
{
    m_Swallows = false;
    PlayNumbAnim(m_RequestValue);
}
void Dragon::PlayNumbAnim(int value)
{
    // This state makes UpdateCurrentNumbAnim watch the show and start the next round at its end.
    m_GameState = GameState::DragonWin;
    if (m_WinDragonChoice == WinDragonChoice::DrawLetter) {
        ShowLetterArea(true, value);
        Voice::Say({std::to_string(value)}, Voice::Option::WIN);
        return;
    }
    if (m_CurrentAnim) Destroy(&m_CurrentAnim->object());
    m_CurrentAnim = Copy(m_PrefabAnimNum, Camera::Main()->object().Position() + Vector3{0, 0, 10})->Get<AnimDisplayValue>();
    m_CurrentAnim->SetValue(value);
}
void Dragon::ShowLetterArea(bool show, int value)
{
    if (!m_LetterDrawArea) return;
    m_LetterDrawArea->object().SetActive(show);
    if (!show) return;
    auto preferences = Services().TryGet<App::AppPrefManager>();
    m_LetterDrawArea->SetLetter(KoLetterDrawBk::GetLetter(value, preferences ? preferences->CurrentLanguage : App::AppPrefManager::Language{}), KoLetterAreaDraw::NoValue);
    m_LetterDrawArea->StartTutor();
}
void Dragon::UpdateCurrentNumbAnim()
{
    if (m_GameState != GameState::DragonWin) return;
    if (m_WinDragonChoice == WinDragonChoice::DrawLetter) {
        if (m_LetterDrawArea) m_LetterDrawArea->ManualUpdate();
        // With no drawing area there is nothing to wait for, and the round goes on; the same holds
        // for a missing number below.
        if (m_LetterDrawArea && !m_LetterDrawArea->PlayerHasFinishedDrawing()) return;
        ShowLetterArea(false, 0);
    } else {
        if (m_CurrentAnim && !m_CurrentAnim->AnimIsFinished()) return;
        if (m_CurrentAnim) Destroy(&m_CurrentAnim->object());
        m_CurrentAnim = nullptr;
        m_NumConfig = nullptr;
    }
    // Sets the state back to waiting, so this runs once per win.
    StartNewRequest();
}
void Dragon::ShakeCam()
{
    if (m_Shaker && m_Cam) m_Shaker->Skake(*m_Cam);
    // Picks boung10, boung11 or boung12.
    SoundMgr::PlaySoundOnCam("Sound/boung" + std::to_string(Random::Shared().Int(10, 13)), 1);
}
void Dragon::PlayRot() { SoundMgr::PlaySoundOnCam("Sound/rot", 1); }

DESCRIBE(Dragon, Component)
{
    FIELDS(m_MainMap, m_TchRt, m_World, m_GueuleSpot, m_Shaker, m_Cam, m_Tchbl, m_Animator, m_PrefabAnimNum, m_LetterDrawArea, m_WinDragonChoice, m_HungryTime, m_DodoTimer)
    FIELDS(m_LMouthSpot, m_MouthCollider, m_DGMouth)
    METHOD(DragonIdle) METHOD(PlayRequestNumbAnim) METHOD(PukeNumber) METHOD(ShakeCam) METHOD(PlayRot) METHOD(PlayNumbAnim) METHOD(SetCurrentRequest)
}
}
