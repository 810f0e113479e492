#pragma once
#include "engine/base/Routine.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Composites.h"
#include "foundation/touch/Touchable.h"
#include "foundation/widgets/Layout.h"

// After the flag: the caught stars are counted into a flask
namespace Veltrix::Duvorov::Core::Runner {
class JaugeScript : public Component {
    DESCRIBED(JaugeScript)
public:
    std::vector<std::shared_ptr<Picture>> m_LSprite;       // from empty to full
    Ref<SpriteRenderer> m_SpriteR;
    float m_Percent = 0;
    void Frame() override;
};
class RunnerWinAnim : public Component {
    DESCRIBED(RunnerWinAnim)
public:
    static inline Ref<RunnerWinAnim> Instance;
    bool isPlaying = false;
    Ref<JaugeScript> m_Jauge;
    int val = 0;                                           // stars still to count
    Ref<SceneObject> m_Star, m_Spot;                       // where each star begins, and where it falls to
    Vector3 OnPos, OffPos;                                 // of the flask, on the screen and above it
    Ref<SceneObject> m_FondAlpha;                          // dims the run
    std::vector<Ref<SceneObject>> m_LGO;                   // the three stars that can be won
    Ref<TextLabel> m_TXTCounter;
    std::vector<Ref<SceneObject>> m_Difficulty;            // a mark for each
    Ref<SceneObject> m_BTReplay, m_TxtTip;
    std::vector<std::shared_ptr<Picture>> m_LTip;          // after an almost perfect run: take the next faster one
    float stardur = 1, oldpercent = 999;                   // how long a won star holds up the others

    void Begin(bool flag);
    void Close();
    void ComeIn();
    void ComeOut();
    void Anim2();
    Action CountOneStar();
    Action MakeStarBounce(int index);
    int getOpenThreshold(float percent);                   // the star that is won there, -1 for none
    void End();
    void ShowMenu();
    void Created() override { Instance = this; }
    void Start() override;
    void Frame() override;
private:
    Routine BeginLater();
    Action MoveGauge(bool comes, float seconds);
    void Show(bool on);
    std::vector<Ref<SceneObject>> flying;
    RoutineHandle wait;
};
// Begins the same level anew
class BT_ReplayRunner : public Touchable {
    DESCRIBED(BT_ReplayRunner)
public:
    bool m_isBlinking = false, MenuWinButton = false;      // the latter: it belongs to the win
    float m_initLScaleX = 1, m_initLScaleY = 1;
    void Created() override;
    void Frame() override;
    void OnTouchDown() override;
};
class BT_Restart : public Touchable { DESCRIBED(BT_Restart) public: void OnTouchDown() override; };
class LoadMenu : public Touchable { DESCRIBED(LoadMenu) public: void OnTouchDown() override; };
}
