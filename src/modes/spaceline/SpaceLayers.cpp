/*
 * Draws the sky in layers of different scale, and the things on the line that keep their size on
 * the screen. SubSpaceManager lays its tiles once in Start and later changes only their opacity;
 * SpacePointDisplayer stores its first scale in Created and derives the later ones from it. Both
 * follow m_ZoomCoeff of SpaceManager.
 */
#include "modes/spaceline/SpaceLayers.h"
#include "engine/base/Format.h"
#include "engine/drawing/Camera.h"
#include "modes/spaceline/SpaceManager.h"

namespace Veltrix::Duvorov {
constexpr float TileUnits = 7, TileHeight = 53.76f;

void SubSpaceManager::Start()
{
    auto* space = SpaceManager::Instance.get();
    for (auto* part : {"Floor", "Warp"}) m_ListGO.push_back(Content::Load<Template>(Format("Zoom/Sub_{0}_{1}", m_Key, part)));
    auto at = object().Position();
    auto &floor = m_ListGO[0], &warp = m_ListGO[1];
    // Raised by half its scaled height, so that it stands on the base; layers with a key above 10
    // get no floor.
    if (m_Key <= 10 && floor) Lay(floor, at + Vector3{0, floor->root->LocalScale().y * float(m_Key) * TileUnits * 0.5f, -1});
    if (!warp || !space) return;
    float h = warp->root->LocalScale().y * float(m_Key) * TileUnits;
    // Enough tiles to reach the top: a MaxScroll of 10000 and a key of 100 give 10000 / 5376,
    // rounded up to 2.
    int n = Ceil(space->MaxScroll / (float(m_Key) * TileHeight));
    for (int b = 0; b < n; ++b) Lay(warp, at + Vector3{0, h * (0.5f + float(b)), 0});
}
void SubSpaceManager::Lay(const std::shared_ptr<Template>& tile, Vector3 at)
{
    auto* made = Copy(tile, at);
    auto scale = made->LocalScale();
    made->SetLocalScale(scale * (TileUnits * float(m_Key)));
    made->SetParent(&object());
    m_ListInstance.emplace_back(made);
    for (auto* picture : made->AllBelow<Renderer>()) {
        if (picture->material) continue;                   // one that brings its own stays as it is
        picture->OwnMaterial().shading = Shading::tinted;
        pictures.emplace_back(picture);
    }
}
void SubSpaceManager::Frame()
{
    auto* space = SpaceManager::Instance.get();
    if (!space) return;
    // With m_Min 50 and m_Max 250, a zoom of 150 gives 0.5 and so an alpha of 0.25. The two must
    // differ.
    percent = (space->m_ZoomCoeff - m_Min) / (m_Max - m_Min);
    coeffAlpha = std::clamp(percent * 0.5f, 0.0f, 0.5f);
    float alpha = 0.5f - coeffAlpha;
    // valalpha starts at -1, so the first frame writes the tint.
    if (alpha == valalpha) return;
    valalpha = alpha;
    for (auto& picture : pictures) if (picture) picture->OwnMaterial().tint = {0.5f, 0.5f, 0.5f, valalpha};
}
void SpacePointDisplayer::Created()
{
    auto* camera = Camera::Main();
    m_ScaleOri = object().LocalScale();
    m_OrthoSizeOri = m_ForcedOri != 0 ? m_ForcedOri : camera ? camera->size : 1;
    for (auto* picture : object().AllBelow<SpriteRenderer>(true)) r.emplace_back(picture);
    tm = object().Below<TextLabel>(true);
}
void SpacePointDisplayer::Frame()
{
    auto *camera = Camera::Main();
    auto* space = SpaceManager::Instance.get();
    if (!camera || !space) return;
    // Growing with the camera keeps the size on the screen; a then shrinks and fades it, to half
    // at a zoom of 15000 when the range is 0 to 30000.
    float a = Clamp01(1 - (space->m_ZoomCoeff - m_FadeMin) / (m_FadeMax - m_FadeMin)), f = camera->size / m_OrthoSizeOri * a;
    m_Alpha = m_Scale = a;
    for (auto& picture : r) if (picture) picture->colour.a = a;
    if (tm) tm->colour = {0, 0, 0, a};
    object().SetLocalScale({m_ScaleOri.x * f, m_ScaleOri.y * f, m_ScaleOri.z});
}
DESCRIBE(SubSpaceManager, Component) { FIELDS(m_Key, m_Min, m_Max) }
DESCRIBE(SpacePointDisplayer, Component) { FIELDS(m_ForcedOri, m_FadeMin, m_FadeMax) }
}
