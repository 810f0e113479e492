#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov {
// One scale of the sky: tiles above each other, which fade as the view zooms out of its range
class SubSpaceManager : public Component {
    DESCRIBED(SubSpaceManager)
public:
    int m_Key = 1;                                         // 1, 10, 100 ...
    std::vector<std::shared_ptr<Template>> m_ListGO;       // its floor, its tile
    std::vector<Ref<SceneObject>> m_ListInstance;
    float m_Min = 0, m_Max = 1;                            // with the larger number first it comes instead
    float coeffAlpha = 0, percent = 0, valalpha = -1;
    void Start() override;
    void Frame() override;
private:
    void Lay(const std::shared_ptr<Template>& tile, Vector3 at);
    std::vector<Ref<Renderer>> pictures;
};
// A thing on the line that stays as large as it is on the screen, up to a height from which it can't be seen
class SpacePointDisplayer : public Component {
    DESCRIBED(SpacePointDisplayer)
public:
    float m_Alpha = 1, m_Scale = 1;
    std::vector<Ref<SpriteRenderer>> r;
    Ref<TextLabel> tm;
    float m_ForcedOri = 0, m_OrthoSizeOri = 1, m_FadeMin = 0, m_FadeMax = 1;
    Vector3 m_ScaleOri;
    void Created() override;
    void Frame() override;
};
}
