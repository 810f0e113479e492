/*
 * Declares the scale and its marks; the scale creates and moves them, and each mark then refreshes
 * its own labels every frame.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"

// A number line that stands upright a little ahead of the runner
namespace Veltrix::Duvorov::Core::Runner {
class RN_GraduationPart : public Component {
    DESCRIBED(RN_GraduationPart)
public:
    int m_Height = 0;
    // The first of m_TxtMesh, or null without labels. Only this one gets text; scale and colour go
    // to them all.
    Ref<TextLabel> m_TextMesh;
    bool m_WasShowingPerso = false;
    std::vector<Ref<TextLabel>> m_TxtMesh;
    bool m_TextIsRed = false;
    // Last scale and colour applied, which SetScale compares with to skip needless writes.
    float m_TextScale = 1;
    void SetScale(float f, bool IsRed);
    void Start() override;
    void Frame() override;
private:
    static constexpr Colour black{0.18f, 0.165f, 0.23f}, red{0.784f, 0.063f, 0.18f};
};
class RN_Graduation : public Component {
    DESCRIBED(RN_Graduation)
public:
    std::shared_ptr<Template> m_GraduationPrefab10, m_GraduationPrefab5, m_GraduationPrefab1;
    std::vector<Ref<SceneObject>> m_LGraduation;           // from -100 to 100
    Ref<SceneObject> m_Perso;
    void Created() override;
    void Frame() override;
};
}
