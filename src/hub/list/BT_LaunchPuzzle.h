#pragma once
#include "engine/drawing/Animator.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Composites.h"
#include "foundation/touch/Touchable.h"
#include "hub/list/BT_ListPuzzle.h"
#include "speech/NumberInfo.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
// A level on the curtain: its picture, its price, whether it is won or in the making. A tap starts it, or tells what is missing.
class BT_LaunchPuzzle : public Touchable {
    DESCRIBED(BT_LaunchPuzzle)
public:
    static inline std::string CurrentLevel;                // being played, for the count of time
    static inline bool m_RandomChoiceOfWorldForPuzzleLock = false;     // price and hint take turns
    Ref<BT_Tirette> m_Tirette;
    Ref<BT_ParseCategories> m_ParseCategorie;
    Ref<BT_ListPuzzle> m_ListPuzzle;
    Ref<SpriteRenderer> m_Vignette, m_Coin;                // the picture; the coin on the price tag
    Ref<SceneObject> m_PinkRoot, m_TurnPage;               // the price tag; the sign of a level in the making
    Ref<TextLabel> m_TxtPrice;
    Ref<PictureSequence> m_ShinePrefab;                    // over a level that is won
    std::shared_ptr<Template> m_CoinPrefab;
    Vector3 m_PositionAsLevel, m_PositionAsPicture;        // on the page, and in the finished picture
    std::string m_PuzzleName;                              // file name of the level
    ActionMgr m_ActMgr;

    void RefreshTexture(const std::shared_ptr<Picture>& picture, Colour colour, const std::string& directory, const std::string& file);
    void RefreshFromStatus(LevelStatus& s, const LevelPto& entry);
    void Reset();
    Action ComputePayAct(int newValue);
    Action ComputeActWrong(Action action, float in, float out);
    Action ComputeActPayCoin();
    void StartLevel();
    static void SayPrice(int price, Nimbal::DorazoZentenceToSpeech::Option ending = Nimbal::DorazoZentenceToSpeech::Option::BASE);    // or what the purse holds
    void Created() override;
    void Start() override;
    void OnTouchDown() override;
    void ManualUpdate() override { m_ActMgr.Update(); }
private:
    void ShowPrice(int price);
    float m_DigitSize = 0;                                 // of a price with one
    void Refuse(LevelStatus& s, const LevelPto& entry);
    void Hint(const std::string& ending);
};
}
