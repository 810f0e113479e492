/*
 * Declares a screen cover made of two rows of creatures, and a component that fits an object to a
 * camera's view. The transitioner keeps one list per row, both indexed by column, and its private
 * routines are split by level: one for the whole wall, one for a column, one for a single
 * creature. Fitting runs once on creation and, if asked, again late in each frame.
 */
#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/device/Sound.h"
#include "framework/scenes/Transitioners.h"

// Creatures grow from below and hang from above until they meet: the pairs of ten close the screen
namespace Veltrix::Transitions::MozzleWall {
class MozzleTransitioner : public MonoTransitioner {
    DESCRIBED(MozzleTransitioner)
public:
    // Value 1 belongs to index 0, so a lookup has to subtract one.
    std::vector<std::shared_ptr<Picture>> mozzleTextures;  // of the values from 1 on
    Ref<Camera> cam;
    std::shared_ptr<Template> mozzlePrefab;
    Ref<SceneObject> root;
    std::shared_ptr<Clip> mozzleTogetherSound;
    float mozzleTogetherSoundVolume = 0.1f, mozzleReacSoundVolume = 0.05f;
    std::shared_ptr<Curve> introEase, outroEase;

    Task<> Intro(CancellationToken token) override;
    Task<> Outro(CancellationToken token) override;
    void Frame() override;
    void PlaySound();
    void PlaySound(int value, Vector3 position);
    static void PlaySound(const std::string& path, Vector3 position, float volume);

    struct Mozzle { Ref<SceneObject> object; int value = 0; };
    // Hands out the live list, not a copy, so a caller sees later changes to it.
    const std::vector<Mozzle>& Up() const { return mozzlesUp; }
    const std::vector<Mozzle>& Down() const { return mozzlesDown; }
private:
    void CreateList();
    SceneObject* CreateMozzles(int value);
    void ComputeStartPos();
    Vector3 Place(size_t column, bool up, bool shown) const;
    Routine StartFadeIn();
    Routine StartFadeOut();
    Routine Columns(bool isIntro);
    Routine ColumnAnimation(size_t column, float time, bool isIntro);
    Routine MozzleAnimation(Ref<SceneObject> object, Vector3 start, Vector3 end, float duration, std::shared_ptr<Curve> ease);
    std::vector<Mozzle> mozzlesUp, mozzlesDown;            // by column
    RoutineHandle closing;
};

// Fills a camera's view with its object
class FillScreen : public Component {
    DESCRIBED(FillScreen)
public:
    Ref<Camera> m_Cam;
    bool m_UseMainCam = true, m_FillAtRuntime = false, m_KeepRatio = false;
    std::shared_ptr<Material> m_Mat;
    float m_Factor = 1;
    void Fill();
    void Created() override { Fill(); }
    // Without m_FillAtRuntime only the fill at creation happens, and a camera that changes
    // afterwards needs a call to Fill.
    void LateFrame() override { if (m_FillAtRuntime) Fill(); }
};
}
