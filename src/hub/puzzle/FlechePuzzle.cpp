/*
 * Slides a puzzle larger than the screen when its arrow is touched. SetPzl has to come first,
 * since it stores the start position that limits the slide; a touch without a puzzle or main
 * camera queues nothing. OnTouchDown queues what ComputeScrollAction builds and wakes the opposite
 * arrow.
 */
#include "hub/puzzle/FlechePuzzle.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "hub/puzzle/Puzzle.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void FlechePuzzle::SetPzl(Puzzle* pzl)
{
    m_Puzzle = pzl;
    if (pzl) m_PzlStartPos = pzl->object().Position().XY();
}
void FlechePuzzle::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (!m_Puzzle || !Camera::Main()) return;
    m_ActMgr.Add(ComputeScrollAction());
    if (m_Opposite) m_Opposite->object().SetActive(true);
}
Action FlechePuzzle::ComputeScrollAction()
{
    auto& camera = *Camera::Main();
    auto from = m_Puzzle->object().Position().XY();
    auto bounds = m_Puzzle->ComputeBoundPuzzle();
    Vector3 edge{m_Direction.x >= 0 ? bounds.max.x : bounds.min.x, m_Direction.y >= 0 ? bounds.max.y : bounds.min.y, 0};
    auto seen = camera.WorldToView(edge), local = camera.object().ToLocal(edge), eye = camera.object().Position();
    // Shortens the step to what is left, with a margin of 5: far 8 and eye 10 leave 3, so a step
    // of 6 in direction 1 becomes 3.
    auto step = [](float far, float eye, float step, float direction) {
        float rest = std::fabs(far) - eye + 5;
        return rest < step * direction ? std::fabs(rest) : step;
    };
    bool hiddenX = seen.x < 0 || seen.x > 1, hiddenY = seen.y < 0 || seen.y > 1;
    Vector2 to = from;
    if (hiddenX) to.x -= m_Direction.x * step(local.x, eye.x, m_Step.x, m_Direction.x);
    if (hiddenY) to.y -= m_Direction.y * step(local.y, eye.y, m_Step.y, m_Direction.y);
    // Keeps the puzzle no further right or up than SetPzl found it: with a start of 0, a target of
    // 2 becomes 0.
    to = {std::min(to.x, m_PzlStartPos.x), std::min(to.y, m_PzlStartPos.y)};

    auto scroll = std::make_shared<ActionSerie>();
    scroll->AddAction(Tween(InterpolateFct::Equations::ExpoEaseIn, from, to, 0.25f, [pzl = m_Puzzle](Vector2 at) { if (pzl) pzl->object().SetPosition(WithZ(at, 0)); }));
    if ((hiddenX && m_Direction.x != 0) || (hiddenY && m_Direction.y != 0)) scroll->AddAction(Then([this] { object().SetActive(false); }));
    return scroll;
}
DESCRIBE(FlechePuzzle, Touchable) { FIELDS(m_Opposite, m_Direction, m_Step) }
}
