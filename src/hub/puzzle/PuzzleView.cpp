/*
 * Fits the camera, floor, walls, arrows and pipes to the size of the current picture. Setup first
 * places the puzzle, then sizes the camera; the later steps read that camera size, so they cannot
 * come before it.
 */
#include "engine/drawing/Camera.h"
#include "hub/puzzle/FlechePuzzle.h"
#include "hub/puzzle/ScPuzzle.h"

// View, stage and walls fit the picture
namespace Veltrix::Duvorov::Core::Menus {
// Half the height of a view that holds the picture with a margin of 1.5. A picture of 20 by 12 at
// aspect 1.6 needs max(12.5, 12) / 2 + 1.5 = 7.75.
float ScPuzzle::SizeFor(float least) const
{
    auto picture = m_Pzl->ComputeBoundPuzzle().Size();
    return std::max(least, std::max(picture.x / m_Cam->Aspect(), picture.y) * 0.5f + 1.5f);
}
void ScPuzzle::Setup()
{
    if (!m_Cam) return;
    ComputePuzzleStartPos();
    FitToPuzzle(maxCamSize);
    AdjustFloorPositionToCameraZoom();
    // Sized to the whole picture, without the limit on the camera. ComputeActionWin later reads
    // this scale as the size to grow to.
    if (float s = SizeFor(5); m_Wineffect) m_Wineffect->object().SetLocalScale({s, s, s});
    ComputeWallPos();
    SetupFleche();
    HangPipes();
    if (!m_CamFit) return;
    auto at = m_Pzl->object().Position();
    m_Pzl->object().SetPosition({at.x, m_Cam->object().Position().y - m_Pzl->ComputeBoundPuzzle().Size().y * 0.5f, at.z});
}
// They come out below the raised curtain, side by side on a narrow screen too, and leave the picture free
void ScPuzzle::HangPipes()
{
    constexpr float Wide = 1.36f, Long = 1.96f, Hidden = 0.58f, Usual = 1.83f;        // a sleeve, and what of it the curtain covers; its scale
    if (!m_BTLP) return;
    float view = m_Cam->Width(), hem = 0.083f * m_Cam->Height();
    auto picture = m_Pzl->ComputeBoundPuzzle().Size();
    float size = std::min(0.135f * view / Wide, m_Cam->size / MIN_ZOOM);
    // If the picture leaves too little room beside it, the sleeve must fit between the hem and the
    // picture's top. With camera size 8, a view 16 high and a picture 12 high, that would be (8 -
    // 6 - 1.33) / 1.96, about 0.34, so the lower bound of 0.5 applies.
    if (picture.x / 2 + 0.5f > 0.28f * view - Wide * size / 2) size = std::min(size, std::max(0.5f, (m_Cam->size - picture.y / 2 - hem) / Long));
    for (auto& pipe : {m_Tlbx, m_Tlbx2}) {
        auto* anchor = pipe ? pipe->object().Get<GUIAnchor>() : nullptr;
        if (!anchor) continue;
        anchor->m_ViewportPosition.y = 1 - (hem - Hidden * size) / m_Cam->Height();
        pipe->object().SetLocalScale({Usual * size, Usual * size, 1});
    }
}
void ScPuzzle::ComputePuzzleStartPos()
{
    auto& o = m_Pzl->object();
    // Puts the lower edge of the picture at y 2, wherever the object's origin lies: at y 5 with
    // the edge at 4.5, it moves to 2.5.
    o.SetPosition({0, o.Position().y - m_Pzl->ComputeBoundPuzzle().min.y + 2, 0});
}
void ScPuzzle::FitToPuzzle(float maxSize)
{
    auto picture = m_Pzl->ComputeBoundPuzzle();
    float size = SizeFor(MIN_ZOOM);
    // A limit of 0 or less means none. With one, the picture may be larger than the view.
    if (maxSize > 0) size = std::min(size, maxSize);
    bool fits = picture.Size().x / m_Cam->Aspect() < 2 * size;
    m_Cam->size = size;
    // Height equal to size puts the bottom of the view at y 0. A picture too wide is shown from
    // its left edge, with one unit to spare.
    m_Cam->object().SetPosition({fits ? picture.Centre().x : size - 1 + picture.min.x, size, -10});
}
void ScPuzzle::AdjustFloorPositionToCameraZoom()
{
    if (!m_floorCollider) return;
    auto& floor = m_floorCollider->object();
    auto at = floor.LocalPosition();
    // The zoom is clamped, so the floor stays between its two heights.
    floor.SetLocalPosition({at.x, Lerp(initialFloorY, MAX_FLOOR_Y, Clamp01((m_Cam->size - MIN_ZOOM) / (MAX_ZOOM - MIN_ZOOM))), at.z});
}
void ScPuzzle::ComputeWallPos()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    for (auto& [wall, edge, beyond] : {std::tuple{m_WallLeft.get(), 0.0f, -2.5f}, std::tuple{m_WallRight.get(), 1.0f, 2.5f}}) {
        if (!wall) continue;
        auto at = wall->Position();
        wall->SetPosition({camera->ViewToWorld({edge, 0, 0}).x + beyond, at.y, at.z});
    }
}
void ScPuzzle::SetupFleche()
{
    // One step is the view's height less 2, so neighbouring views overlap: size 7 moves by 12 of
    // 14 units. Down and left start hidden because the view begins at the lower left.
    float step = (m_Cam->size - 1) * 2, all = m_Cam->size * 2;
    auto picture = m_Pzl->ComputeBoundPuzzle().Size();
    const std::pair<PreSchool::FlechePuzzle*, bool> arrows[] = {
        {m_FlecheUP.get(), picture.y + 2 >= all}, {m_FlecheRIGHT.get(), picture.x / m_Cam->Aspect() >= all}, {m_FlecheDOWN.get(), false}, {m_FlecheLEFT.get(), false}};
    for (auto& [arrow, shown] : arrows) {
        if (!arrow) continue;
        arrow->SetPzl(m_Pzl.get());
        arrow->m_Step = {step, step};
        arrow->object().SetActive(shown);
    }
}
}
