#pragma once
#include "foundation/actions/InterpolateFct.h"
#include "hub/puzzle/BonusMgr.h"
#include "shell/AppPrefManager.h"

namespace Veltrix::Duvorov {
class KoLetterAreaDraw;
namespace Core::PreSchool {
// Now and then asks the child to write the number of the piece it has just filled, and thanks with two stars
class WriteLetterMgr : public Component {
    DESCRIBED(WriteLetterMgr)
public:
    std::shared_ptr<App::AppPrefManager> appPrefManager;
    Ref<Puzzle> m_Pzl;
    Ref<BonusMgr> m_BonusMgr;
    Ref<KoLetterAreaDraw> m_KLAD;                          // there only while the child writes
    Ref<SceneObject> m_Board;                              // what it writes on: grows with the strokes
    Ref<Renderer> m_Back;                                  // the same, on its way from the piece and back
    int m_Range = 5, m_RandStep = 1, m_Count = 0;          // filled pieces from one prompt to the next
    Ref<PuzzlePiece> m_CurrentPiece;
    std::vector<float> m_NbrRatio{0.2f, 0.25f, 0.4f, 0.7f};            // how likely 1, 2, 3 and 4 are asked for
    ActionMgr m_ActMgr;

    void SetPuzzle(Puzzle* pzl);                           // ends a prompt of the last one
    void DrawNumber(PuzzlePiece* piece);
    bool Asks() const { return m_Asks; }
    void Hide(bool hidden);                                // while the curtain is down; then the digit is shown anew
    Action ComputeActAppears(PuzzlePiece* piece);
    Action ComputeActDisappear();
    void DrawNumber_LL(PuzzlePiece* piece);
    Colour GetNumberColor(int number) const;
    void ComputeBonus();
    void Created() override;
    void Start() override { m_ActMgr.Start(); }
    void LateFrame() override;
private:
    void ShowBack(Vector3 at, float size);
    Action Fly(Vector2 from, Vector2 to, float size, float sizeAtEnd, float turns, float seconds, InterpolateFct::Equations turning);
    bool m_Asks = false, m_Hidden = false;
};
}
}
