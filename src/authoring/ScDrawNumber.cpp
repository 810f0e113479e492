/*
 * Shows a grid of thumbnails, takes clicks as stroke points on an enlarged copy of the chosen
 * drawing, and plays the strokes back for tracing. Start lays out the two panels, which hit tests
 * and drawing share. Frame moves m_State from PlayStart to Play and hands clicks to Edit or
 * ChooseDrawing. Draw runs from the overlay added in Start and reads the same letter that the
 * clicks fill.
 */
#include "authoring/ScDrawNumber.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov {
RESETS(ScDrawNumber::m_Inst)

void ScDrawNumber::Start()
{
    m_Inst = this;
    touchManager.ManualStart();
    AllDrawings = Content::InFolder<Picture>("RecoNumber/Drawing");
    if (AllDrawings.empty()) return;
    // Multiplying before dividing keeps the proportions in whole numbers: a picture 64 wide and 96
    // high gives 96 * 32 / 64 = 48.
    sizey = AllDrawings[0]->Height() * sizex / AllDrawings[0]->Width();
    // Rounds up, so that a partly filled row counts: 10 drawings give (10 + 3) / 4 = 3 rows.
    int rows = (int(AllDrawings.size()) + Columns - 1) / Columns;
    RButtonPannel = {0, 0, float(Columns * sizex), float(sizey * rows)};
    RDrawingPannel = {float(Columns * sizex), 0, float(sizex * CurrentFactor), float(sizey * CurrentFactor)};
    TexturePnt = Content::Load<Picture>("RecoNumber/etoile");
    drawing = Drawing::AddOverlay(0, [this](Canvas& canvas) { Draw(canvas); });
}
void ScDrawNumber::ClearLines()
{
    m_LetterDraw->ClearLStroke();
    CurrentLineWritten = 0;
}
void ScDrawNumber::StartPlay()
{
    if (m_LetterDraw->GetNbSplinePnt() == 0) return;       // nothing to follow yet
    m_State = State::PlayStart;
    m_ScriptDrawArea->SetLetter(m_LetterDraw, KoLetterAreaDraw::NoValue);
    m_ScriptDrawArea->StartTutor();
}
void ScDrawNumber::Frame()
{
    touchManager.ManualUpdate();
    if (m_State == State::PlayStart || m_State == State::Play) m_ScriptDrawArea->ManualUpdate();
    // Asked after ManualUpdate, so the end of the animation counts in the same frame. Until then
    // clicks do nothing.
    if (m_State == State::PlayStart && m_ScriptDrawArea->IsAnimTutorFinished()) m_State = State::Play;
    if (!Input::ButtonWentDown()) return;
    auto at = Input::PointerPosition();
    // The pointer counts from the bottom, the panels from the top.
    at.y = float(Screen::Height()) - at.y;
    if (m_State == State::Edit) Edit(at);
    else if (m_State == State::Play && ChooseDrawing(at)) m_State = State::Edit;
}
bool ScDrawNumber::ChooseDrawing(Vector2 at)
{
    if (!RButtonPannel.Contains(at)) return false;
    // With sizey 48, a click at (70, 50) is column 2, row 1: 2 + 4 * 1 = drawing 6.
    int index = int(at.x) / sizex + Columns * (int(at.y) / sizey);
    // The last row may have empty places.
    if (index >= int(AllDrawings.size())) return false;
    CurrentDrawing = index;
    // A new letter, so that strokes of the previous drawing don't mix with this one's.
    m_LetterDraw = std::make_shared<KoLetterDraw>();
    m_LetterDraw->m_Name = AllDrawings[size_t(index)]->name;
    if (auto* title = Find("DrawingName")) if (auto* label = title->Get<TextLabel>()) label->text = m_LetterDraw->m_Name;
    if (Content::Exists("RecoNumber/Lines/" + m_LetterDraw->m_Name)) m_LetterDraw->LoadLPnt();
    return true;
}
void ScDrawNumber::Edit(Vector2 at)
{
    // The thumbnails come first: a click that changes the drawing must not also add a point.
    if (ChooseDrawing(at) || CurrentDrawing < 0 || !RDrawingPannel.Contains(at)) return;
    // Points are stored relative to the panel, and Draw adds its x again. Its y is 0 and needs no
    // shift.
    m_LetterDraw->AddPnt(at.x - RDrawingPannel.x, at.y, CurrentLineWritten);
}
static void Show(Canvas& canvas, Picture& picture, Rect r)
{
    Vector2 corners[4] = {{r.x, r.y}, {r.x + r.width, r.y}, {r.x + r.width, r.y + r.height}, {r.x, r.y + r.height}};
    canvas.Quad(picture, corners, {0, 0, 1, 1}, {1, 1, 1, 1});
}
void ScDrawNumber::Draw(Canvas& canvas)
{
    for (int i = 0; i < int(AllDrawings.size()); ++i)
        Show(canvas, *AllDrawings[size_t(i)], {float(i % Columns * sizex), float(i / Columns * sizey), float(sizex), float(sizey)});
    if (CurrentDrawing < 0) return;
    Show(canvas, *AllDrawings[size_t(CurrentDrawing)], RDrawingPannel);
    if (m_State != State::Edit || !TexturePnt) return;
    // Half of 32 is taken off to centre the mark on its point.
    for (auto& stroke : m_LetterDraw->m_LStroke)
        for (auto p : stroke.m_LPntFrame) Show(canvas, *TexturePnt, {RDrawingPannel.x + p.x - 16, p.y - 16, 32, 32});
}
DESCRIBE(ScDrawNumber, Component) { FIELDS(m_ScriptDrawArea) MARKED(NotStored, CurrentDrawing, CurrentLineWritten, m_State) }
DESCRIBE(BT_ClearLines, Component) {}
DESCRIBE(BT_SaveLines, Component) {}
DESCRIBE(BT_NextLine, Component) {}
DESCRIBE(BT_Play, Component) {}
}
