#pragma once
#include "creatures/displays/RodSprite.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/utilities/Callback.h"

namespace Veltrix::Duvorov {
class GUIAnchor;

// Covers the screen while scenes change, and lives on across the change
class GOLoader : public Component {
    DESCRIBED(GOLoader)
public:
    bool m_IsFadingIn = false, m_IsFadingOut = false;
    static inline bool m_IsLoading = false;                // some screen is covering
    Ref<SceneObject> m_Bouclier;
    float m_ScStartV = 1;
    Callback m_ActFadeIn, m_ActFadeOut;                    // called once each, when the screen is covered and when it is free
    std::shared_ptr<AnimationClip> fadeIn, fadeOut;

    virtual void StartFadeIn();
    virtual void StartFadeOut();
    void Start() override;
    void Frame() override;
protected:
    void FollowCamera();
private:
    void ShowShield(bool on);
    void PlayClip(const std::shared_ptr<AnimationClip>& clip);
    bool ClipPlays() const;
};

// A curtain of rods that rain down and fall away again
class LoadAnimRod : public GOLoader {
    DESCRIBED(LoadAnimRod)
public:
    std::shared_ptr<Template> m_RodPrefab;
    Ref<SceneObject> m_Background;
    std::vector<Ref<GUIAnchor>> m_LGo;
    Ref<Camera> m_Cam;
    Ref<SoundSource> m_EndSound;

    void StartFadeIn() override;
    void StartFadeOut() override;
    void Start() override;
    void Frame() override;
private:
    GUIAnchor* MakeRod();
    Action Darken(float from, float to, float seconds, bool softly);
    ActionMgr m_ActMgr;
};
}
