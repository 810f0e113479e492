#pragma once
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"
#include "handwriting/recogniser/KoRecognition.h"

class TextLabel;

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
// A box in which a child writes one digit with a finger. What is recognised takes the place of the strokes.
class BT_Toolbox_Write : public Touchable {
    DESCRIBED(BT_Toolbox_Write)
public:
    struct PntParticle {
        Vector3 m_Pnt;
        Ref<SceneObject> m_Particle;                       // its dot
        float m_Time = 0;
    };
    using Stroke = std::vector<PntParticle>;
    int m_NumPannel = 0;                                   // place in the row; the highest is the leftmost digit
    Ref<TextLabel> m_NumText;
    KoRecognition m_Reco;
    Stroke m_LPntPart;                                     // being drawn
    std::vector<Stroke> m_LLPntParticle;                   // finished ones since the last clear
    Ref<SceneObject> ParticleWrite, ParticleDirectory;     // a dot, and the parent of all
    bool TouchIsDown = false;                              // a finger draws
    int m_NumFound = -1;

    int GetNumFound() const { return m_NumFound; }
    void SetWriteEnable(bool on);                          // off ends what a finger draws
    void Reset();
    void ClearLLPntParticle();
    void ChangeColorLLPntParticle(Colour colour);
    void CreatePnt(float x, float y);
    static Vector3 ScreenToWorldPnt(Vector3 screenPoint);
    void Reco();                                           // shows what the strokes mean, if they mean a digit

    void Start() override;
    void ManualUpdate() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
private:
    void ShowNumber(const std::string& text);
    bool m_WriteEnable = true;
    int m_Finger = -1;                                     // that draws
    Points m_Way;                                          // of the finger that draws
    std::vector<Points> m_Written;                         // of the finished strokes
    std::vector<Points> m_Read, m_Before;                  // the strokes of the digit shown, and of the one over which a stroke goes
    float TimeOfLastUpdate = 0, m_LastTimeTouchDown = 0;
};

// A row of such boxes: once the digits make a number it is spoken, and falls out as balls
class BT_Toolbox_WriteMgr : public Component {
    DESCRIBED(BT_Toolbox_WriteMgr)
public:
    std::vector<Ref<BT_Toolbox_Write>> m_LWriteBox;
    Ref<BT_Toolbox_Write> m_CurrentBox;                    // touched last
    Ref<SceneObject> m_Particle1Base, m_Particle2Base;     // effects at each digit, and at the pad
    int m_LastDorazoZoundID = -1;

    void Init();
    void Reset();
    void SortBox();
    void RefreshBox();                                     // empties the others that hold no digit
    void ComputeValue();
    void SetWriteOption(bool enabled);
    Action ComputeCreateAction(int value);
    void ComputeParticleEffect();
    void TouchOutside();

    void Created() override { Init(); }
    void Start() override { Reset(); }
    void Frame() override { m_ActMgr.Update(); }
    void Disabled() override { Reset(); }
private:
    void CreateNumber(int value);
    ActionMgr m_ActMgr;
};
}
