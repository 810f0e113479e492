#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Animator.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/TouchManager.h"
#include "modes/preschool/dragon/DragonRequest.h"

namespace Veltrix::Duvorov { class KoLetterAreaDraw; }
namespace Veltrix::Duvorov::Core::Menus::Interface::Map { class BT_MapMain; }
namespace Veltrix::Duvorov::Core::PreSchool {
class AnimDisplayValue;
class DragonMouth;
class DragonTutor;
struct Reward;
class PreSchoolDirectoryServices;
class Shaker;

// Asks for numbers and eats what a child puts into its mouth; then it shows their sum and, after a rest, asks again.
// Its moods are states of its animator. "Avaler", the swallow, ends by calling PlayRequestNumbAnim: without that it never asks again.
class Dragon : public Component {
    DESCRIBED(Dragon)
public:
    using Records = IConfigRequester::Configs;
    enum class GameState : int { DragonIsWaiting, DragonWin };             // asks or rests; shows the sum
    enum class WinDragonChoice : int { AnimDisplayNumber, DrawLetter };    // the sum is shown, or traced by the child

    Ref<Menus::Interface::Map::BT_MapMain> m_MainMap;      // whose places the tutor opens
    Ref<TouchableRetention> m_TchRt;                       // a creature let go a moment ago still counts as fed
    Ref<SceneObject> m_World;                              // holds every creature
    Ref<SceneObject> m_GueuleSpot;
    Ref<Shaker> m_Shaker;
    Ref<SceneObject> m_Cam;
    Ref<Touchable> m_Tchbl;                                // the body
    Ref<Animator> m_Animator;
    std::shared_ptr<Template> m_PrefabAnimNum;             // the large number
    Ref<KoLetterAreaDraw> m_LetterDrawArea;
    WinDragonChoice m_WinDragonChoice = WinDragonChoice::AnimDisplayNumber;
    GameState m_GameState = GameState::DragonIsWaiting;
    Ref<AnimDisplayValue> m_CurrentAnim;
    std::shared_ptr<IConfig> m_NumConfig;                  // what it ate last
    Ref<PreSchoolDirectoryServices> m_PSDS;
    bool m_EatEnable = false;                              // what is in the mouth may be eaten
    bool m_IsHungry = true;
    float m_HungryTime = 10;                               // rest between the sum and the next wish
    ActionMgr m_ActMgr;
    Ref<Touchable> m_CurrentTouchable;                     // is being fed
    float m_DodoStartTime = 0, m_DodoTimer = 60;           // left alone for so long, it falls asleep
    Ref<SoundSource> m_Ronflement, m_Crying, m_EatSound;
    std::shared_ptr<DragonCfMatcher> m_CfMatch = std::make_shared<DragonCfMatcher>();
    Records m_CurrentRequest;
    Ref<DragonRequest> RequestDsiplayer;
    int m_RequestValue = 88;                               // sum of the last wish that was met
    std::shared_ptr<DragonTutor> m_Tutor;
    int m_MouthSize = 1;
    std::vector<Ref<SceneObject>> m_LMouthSpot;            // for mouth sizes from 1 on
    Ref<BoxCollider> m_MouthCollider;
    Ref<DragonMouth> m_DGMouth;

    // Wishes
    void CreateRequest();
    void CreateDragonTutorRequest();
    void SetCurrentRequest(int step);                      // of the tutor
    int GetCurrentTutorStep() const;
    bool TutorIsActive() const;
    void DisplayRequest(bool on);
    bool RequestInProgress() const;                        // something is still wanted
    void StartNewRequest();                                // after a rest
    void CreateBox();
    void DropGift(std::shared_ptr<Reward> gift);

    // Feeding
    void TriggerEnter(Collider& collider);
    void TriggerStay(Collider& collider);
    void TriggerExit(Collider& collider, bool gone);       // gone: removed or switched off where it lay
    bool ComputeNumTest(BT_Generic_Item& item);
    bool ComputeTouchableTest(Touchable& touchable);
    void EatCurrentItem(Touchable& touchable);
    void EatNumber(BT_Generic_Item& item);
    void EatTouchable(Touchable& touchable);
    void Reject(Touchable& touchable);
    void CreateInitialCondition(const Records& records);   // instead of all creatures
    void RemoveAllNums();
    void PukeNumber();

    // The mouth
    int GetMouthSize(const Records& records, NumDisplayType kind) const;
    void SetMouthSize(int size);
    void ActiveSpot(int i);
    void UnActiveSpots();
    SceneObject* GetSpot(int i) const;
    void DragonOpenMouth(int size);

    // Moods
    void DragonIdle();
    void DragonDodo();                                     // falls asleep
    void DragonTouched();
    void DragonTaper();                                    // stamps: a gift comes
    void DragonEat();
    void DragonTireLangue();                               // that one isn't wanted
    void DragonChatouille();
    void DragonChatouilleQueue();

    // The sum
    void PlayRequestNumbAnim();
    void PlayNumbAnim(int value);
    void ShowLetterArea(bool show, int value);
    void ShakeCam();
    void PlayRot();

    void Created() override;
    void Frame() override;
private:
    bool IsWanted(Touchable& touchable) const;
    bool WasJustHeld(Touchable& touchable) const;
    void ForgetCurrent();
    void Release();                                        // and wants something else again
    void EndRequest();
    void UpdateCurrentNumbAnim();
    void Feel(const char* mood);
    bool m_Swallows = false;                               // until the sum is shown
};
}
