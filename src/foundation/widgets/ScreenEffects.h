#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// Covers and uncovers a scene; one that holds it opens out of the dark
class Fade : public Component {
    DESCRIBED(Fade)
public:
    enum class FadeType { In, Out };
    using Func = std::function<void()>;
    float m_StartTime = -1, m_Duration = 1;                // -1: idle
    static inline Ref<Fade> Instance;
    FadeType m_FadeType = FadeType::In;
    void StartIn();
    void StartOut(Func callback);                          // called once the whole duration has passed
    void Start() override;
    void Frame() override;
private:
    Func m_Callback;
};
// Lets a sprite or text fade away, then removes it
class FadeOutAlpha : public Component {
    DESCRIBED(FadeOutAlpha)
public:
    float m_Duration = 1;
    void Go();
    void Frame() override;
private:
    float started = -1;
};
// A flip book
class AnimationScript : public Component {
    DESCRIBED(AnimationScript)
public:
    std::vector<std::shared_ptr<Picture>> LTexture;
    float DeltaTime = 1, StartTime = -1;
    bool isLooping = true, AutoPlay = true;
    void Play();
    void Stop() { StartTime = -1; }
    void Start() override { if (AutoPlay) Play(); }
    void Frame() override;
};
// Recolours things without touching others that shared their material
class ShaderColorUpdater : public Component {
    DESCRIBED(ShaderColorUpdater)
public:
    Colour m_Color;
    std::vector<Ref<Renderer>> m_TargetToChange;
    void Start() override;
    void OnManualUpdate();
};
// A layer that moves against the camera: 1 stays on the screen, 0 in the world
class ParalaxScript : public Component {
    DESCRIBED(ParalaxScript)
public:
    float m_DepthCoeff = 1;
    bool m_ComputeDepthAndZ = false;
    void Start() override;
    void Frame() override;
private:
    Vector3 m_OriPos, m_OriCamPos;
};
// Zooms along with another camera
class FrontCam : public Component {
    DESCRIBED(FrontCam)
public:
    Ref<Camera> m_CamToCopy;
    void Created() override { LateFrame(); }
    void LateFrame() override;
};
class CamScreenShooter : public Component {
    DESCRIBED(CamScreenShooter)
public:
    Ref<Camera> m_Cam;
    std::shared_ptr<Picture> m_Txt;
    std::shared_ptr<Picture> TakeScreenShot();             // 512 pixels high
};
}
