#pragma once
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Puzzle;
// An arrow beside a puzzle that is larger than the screen: brings the hidden part into view
class FlechePuzzle : public Touchable {
    DESCRIBED(FlechePuzzle)
public:
    Ref<FlechePuzzle> m_Opposite;
    Vector2 m_Direction, m_Step{1, 1};
    Ref<Puzzle> m_Puzzle;
    Vector2 m_PzlStartPos;
    ActionMgr m_ActMgr;
    void SetPzl(Puzzle* pzl);
    Action ComputeScrollAction();
    void OnTouchDown() override;
    void Start() override { m_ActMgr.Start(); }
    void ManualUpdate() override { m_ActMgr.Update(); }
};
}
