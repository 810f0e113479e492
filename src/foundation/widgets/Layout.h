#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"
#include "engine/widgets/Widget.h"

namespace Veltrix::Duvorov {
// Keeps an object at a place of the screen
class GUIAnchor : public Component {
    DESCRIBED(GUIAnchor)
public:
    Vector3 m_ViewportPosition;                            // 0 to 1 from the lower left; z: in front of the camera
    std::string m_CamName;
    bool useSafeArea = false;
    Ref<Camera> camera;
    Vector3 m_TmpVal;                                      // the world point last computed
    void RefreshPos();
    void Frame() override;
};
// Keeps an object's size on the screen while the camera zooms, and can shrink it until the screen shows all of it
class CamOrthoSync : public Component {
    DESCRIBED(CamOrthoSync)
public:
    float m_ForcedOri = 0;                                 // reference size of the camera; 0: that at the start
    Vector3 m_ScaleOri, m_ForceScaleOri;                   // the scale at that size; zero: its own at the start
    float m_OrthoSizeOri = 1;
    bool m_Scale = true, m_X = true, m_Y = true, m_Z = false;          // the axes
    bool m_AdapToScreen = false, m_RecursBounds = true, m_Colliderbounds = true;
    Ref<SceneObject> m_GOTOBounds;                         // what has to fit; null: itself
    void UpdateScale();
    void AdaptToScreen();
    void Start() override;
    void Frame() override;
};
class CamOrthoSyncParticle : public Component {
    DESCRIBED(CamOrthoSyncParticle)
public:
    float m_ForcedOri = 0, m_Size1Ori = 0, m_OrthoSizeOri = 1;
    void Start() override;
    void Frame() override;
};
class AutoOnTextSide : public Component { DESCRIBED(AutoOnTextSide) public: Ref<Renderer> m_TextOnSide; float Ecart = 0.1f; void Frame() override; };

// Texts that shrink as they grow longer
class AdaptFontSize : public Component {
    DESCRIBED(AdaptFontSize)
public:
    float m_Min = 0, m_Max = 1, m_SizeOri = 1, m_Coef = 1;
    int m_NbrBase = 0;
    void Frame() override;
private:
    std::string last;
};
class AdaptFontSize2 : public Component {
    DESCRIBED(AdaptFontSize2)
public:
    int m_NbrBase = 0;                                     // letters that fit at full size
    void ComputeSizeOri(const TextLabel* tm);
    void Start() override;
    void Frame() override;
private:
    float m_SizeOri = 1;
    std::string last;
};

class FixInputFieldCaret : public Component { DESCRIBED(FixInputFieldCaret) public: float m_YPos = 0; void LateFrame() override; };
// Leaves only ASCII letters, digits and blanks in a text field
class InputFieldASCIIFilter : public Component { DESCRIBED(InputFieldASCIIFilter) public: void getCleanedString(); void Start() override; };
class UITextSlider : public Component { DESCRIBED(UITextSlider) public: Ref<Slider> m_Slider; Ref<TextWidget> m_Text; std::string m_Sufix; void Refresh(); };
class TweakableValue : public Component {
    DESCRIBED(TweakableValue)
public:
    std::vector<float> m_ValueList;
    int currentindex = 0;
    void SetValue(float v);
    float GetValue();
    void Frame() override;
};
}
