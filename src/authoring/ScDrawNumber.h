#pragma once
#include "engine/base/Events.h"
#include "engine/drawing/Picture.h"
#include "engine/objects/SceneObject.h"
#include "foundation/touch/TouchManager.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"

class TextLabel;
struct Canvas;

namespace Veltrix::Duvorov {
// A developer's screen on which the paths are drawn that children trace, and tried out at once
class ScDrawNumber : public Component {
    DESCRIBED(ScDrawNumber)
public:
    enum class State { Edit, PlayStart, Play, PlayWin };
    static inline Ref<ScDrawNumber> m_Inst;
    static constexpr int sizex = 32, Columns = 4, CurrentFactor = 8;       // of a thumbnail, and how much larger the drawing is
    int sizey = 0;
    std::vector<std::shared_ptr<Picture>> AllDrawings;
    int CurrentDrawing = -1, CurrentLineWritten = 0;
    std::shared_ptr<KoLetterDraw> m_LetterDraw = std::make_shared<KoLetterDraw>();
    Ref<KoLetterAreaDraw> m_ScriptDrawArea;
    State m_State = State::Edit;

    void ClearLines();
    void NextLine() { CurrentLineWritten = (CurrentLineWritten + 1) % 2; }         // a digit has two strokes at most
    void SaveLines() { m_LetterDraw->SaveLPnt(); }
    void StartPlay();

    void Start() override;
    void Frame() override;
    void Disabled() override { drawing.End(); }
private:
    bool ChooseDrawing(Vector2 pixels);
    void Edit(Vector2 pixels);
    void Draw(Canvas& canvas);
    Rect RButtonPannel, RDrawingPannel;                    // pixels from the upper left
    std::shared_ptr<Picture> TexturePnt;
    TouchManager touchManager;
    Slot drawing;
};
class BT_ClearLines : public Component { DESCRIBED(BT_ClearLines) public: void PointerDown() override { ScDrawNumber::m_Inst->ClearLines(); } };
class BT_SaveLines : public Component { DESCRIBED(BT_SaveLines) public: void PointerDown() override { ScDrawNumber::m_Inst->SaveLines(); } };
class BT_NextLine : public Component { DESCRIBED(BT_NextLine) public: void PointerDown() override { ScDrawNumber::m_Inst->NextLine(); } };
class BT_Play : public Component { DESCRIBED(BT_Play) public: void PointerDown() override { ScDrawNumber::m_Inst->StartPlay(); } };
}
