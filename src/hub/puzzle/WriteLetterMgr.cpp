/*
 * Now and then asks for the number of a freshly filled piece to be written by hand, and rewards it
 * with a bonus. DrawNumber hears of each filled piece and decides by count and chance; if it asks,
 * one queue of actions flies the board from the piece to the middle of the view, waits for the
 * writing and flies it back, and ComputeBonus closes the request. m_Asks stays true for all that
 * time. The queue moves only through LateFrame, and each new puzzle has to be passed to SetPuzzle,
 * which subscribes to its pieces.
 */
#include "hub/puzzle/WriteLetterMgr.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/Voice.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundAmbiance.h"
#include "foundation/sound/SoundMgr.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "handwriting/tracing/KoLetterDrawBk.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using enum InterpolateFct::Equations;
constexpr int LargeEnough = 16;                            // pieces of a puzzle that asks

// Two tunes at once would be noise: the room's own waits
static void PlayWritingMusic()
{
    if (auto* own = FindFirst<SoundAmbiance>()) own->FadeOut(false);
    SoundMgr::PlayMusic("Sound/boucleGen", 1);
}
static void StopWritingMusic()
{
    SoundMgr::StopMusic();
    if (auto* own = FindFirst<SoundAmbiance>()) own->FadeIn();
}

void WriteLetterMgr::Created() { appPrefManager = Services().TryGet<App::AppPrefManager>(); }
void WriteLetterMgr::LateFrame()
{
    m_ActMgr.Update();
    if (m_KLAD && m_Board) m_Board->SetLocalScale({m_KLAD->scaleFactor, m_KLAD->scaleFactor, 1});
}
void WriteLetterMgr::SetPuzzle(Puzzle* pzl)
{
    // A request under way belongs to the puzzle before. Its actions are dropped, so ComputeBonus
    // won't run for it: no bonus is made, and the room's sound has to be brought back here.
    if (std::exchange(m_Asks, false)) {
        m_ActMgr.RemoveAll();
        if (m_KLAD) m_KLAD->object().SetActive(false);
        if (m_Back) m_Back->SetOn(false);
        m_CurrentPiece = nullptr;
        StopWritingMusic();
    }
    m_Count = 0;
    m_Pzl = pzl;
    if (!pzl || int(pzl->LPieces().size()) < LargeEnough) return;
    for (auto& piece : pzl->LPieces()) piece->m_FilledEventTyped.Add(this, [this](PuzzlePiece* filled) { DrawNumber(filled); });
}
void WriteLetterMgr::DrawNumber(PuzzlePiece* piece)
{
    auto& random = Random::Shared();
    ++m_Count;
    if (!m_BonusMgr || !m_KLAD || m_BonusMgr->CountFreePiece(0, true) == 0) return;
    // The longer nothing was asked, the likelier it gets. With m_Range 3 and m_RandStep 2 the draw
    // is 3, 4 or 5: two pieces never suffice, the third passes one time in three and the fifth
    // passes for certain.
    if (m_Count < random.Int(m_Range, m_Range + m_RandStep + 1)) return;
    // The table holds a chance for each value: 0.25 at index 4 lets a 5 through about one time in
    // four, and values beyond the table pass. A refusal leaves m_Count as it is, so the next piece
    // tries again.
    if (piece->Value() <= int(m_NbrRatio.size()) && random.Float() > m_NbrRatio[size_t(piece->Value() - 1)]) return;
    m_Count = 0;
    m_Asks = true;
    Voice::Say({std::to_string(piece->Value())}, Voice::Option::MATH);        // no longer the sum that made it
    if (m_Pzl) m_Pzl->PiecesInputResponsive(false);
    auto written = While([this] {
        // True means keep waiting. A board that the curtain has hidden is inactive, so it is not
        // taken as finished until it is shown again.
        if (!m_KLAD || !m_KLAD->object().IsActiveInTree() || !m_KLAD->IsComplete()) return true;
        m_KLAD->object().SetActive(false);
        return false;
    });
    // The way back is built only when it is due, because it reads m_CurrentPiece, which
    // DrawNumber_LL sets at the end of the way in.
    m_ActMgr.Add(InOrder({ComputeActAppears(piece), written, Later([this] { return ComputeActDisappear(); })}));
}

// ---- the board's way from the piece and back -----------------------------------------------------------------------
static SceneObject* View() { auto* camera = Camera::Main(); return camera ? &camera->object() : nullptr; }
// Grows with the view so that the board fills the same part of it: 9 at camera size 7, 18 at 14.
static float FullSize() { auto* camera = Camera::Main(); return 9 * (camera ? camera->size : 7) / 7; }
void WriteLetterMgr::ShowBack(Vector3 at, float size)
{
    if (!m_Back) return;
    m_Back->SetOn(true);
    m_Back->object().SetLocalScale({size, size, size});
    m_Back->object().SetPosition(at);
}
Action WriteLetterMgr::Fly(Vector2 from, Vector2 to, float size, float sizeAtEnd, float turns, float seconds, InterpolateFct::Equations turning)
{
    Ref<Renderer> back = m_Back;
    return Together({
        Tween(QuadEaseIn, from, to, seconds, [back](Vector2 at) { if (back) back->object().SetPosition(WithZ(at, 0)); }),
        Tween(QuadEaseIn, size, sizeAtEnd, seconds, [back](float s) { if (back) back->object().SetLocalScale({s, s, 0}); }),
        Tween(turning, 0.0f, turns, seconds, [back](float angle) { if (back) back->object().SetAngle(angle); })});
}
Action WriteLetterMgr::ComputeActAppears(PuzzlePiece* piece)
{
    auto from = piece->object().Position().XY(), to = View() ? View()->Position().XY() : from;
    return InOrder({
        Then([this, from] {
            ShowBack(WithZ(from, 8), 0);
            SoundMgr::PlaySoundOnCam("Sound/INGAME_Bonus_Writing_appear", 1);
        }),
        Fly(from, to, 0, FullSize() * 0.7f, 720, 0.75f, QuadEaseIn),
        Then([this, asked = Ref(piece)] {
            // The piece is held as a Ref and tested, since it may be gone after the 0.75 seconds
            // of flight.
            if (m_Back) m_Back->SetOn(false);
            if (asked) DrawNumber_LL(asked.get());
            PlayWritingMusic();
        })});
}
Action WriteLetterMgr::ComputeActDisappear()
{
    // Without a current piece the board shrinks where it is.
    auto from = View() ? View()->Position().XY() : Vector2{}, to = m_CurrentPiece ? m_CurrentPiece->object().Position().XY() : from;
    float size = FullSize() * 0.5f;
    return InOrder({
        Then([this, from, size] { ShowBack(WithZ(from, 8), size); }),
        Fly(from, to, size, 0, 360, 0.5f, BounceEaseOut),
        Then([this] {
            if (m_Back) m_Back->SetOn(false);
            ComputeBonus();
        })});
}

// ---- writing --------------------------------------------------------------------------------------------------------
Colour WriteLetterMgr::GetNumberColor(int number) const { return number == 0 ? Colour{0, 0, 0, 1} : SWF_Ball::getColor(number); }
void WriteLetterMgr::DrawNumber_LL(PuzzlePiece* piece)
{
    int value = piece->Value();
    auto letter = KoLetterDrawBk::GetLetter(value, appPrefManager ? appPrefManager->CurrentLanguage : App::AppPrefManager::Language{});
    m_KLAD->object().SetActive(true);
    m_KLAD->SetLetter(letter, value);
    // 10 to 19 are written in black, larger numbers in the colour of their tens: 30 takes that of
    // 3.
    m_KLAD->SetColor(value >= 10 && value < 20 ? Colour{0, 0, 0, 1} : GetNumberColor(value >= 20 ? value / 10 : value));
    m_KLAD->StartTutor();
    m_CurrentPiece = piece;
    // The curtain may have fallen during the flight, when Hide could only note it in m_Hidden.
    if (m_Hidden) m_KLAD->object().SetActive(false);
}
void WriteLetterMgr::Hide(bool hidden)
{
    m_Hidden = hidden;
    // Before the board has arrived there is no current piece and nothing to hide; a completed
    // number is left to the waiting action.
    if (!m_Asks || !m_KLAD || !m_CurrentPiece || m_KLAD->IsComplete()) return;
    m_KLAD->object().SetActive(!hidden);
    if (!hidden && !m_KLAD->PlayerHasFinishedDrawing()) m_KLAD->StartTutor();       // what is written is still cheered
}
void WriteLetterMgr::ComputeBonus()
{
    // Cleared first, even without a puzzle, because CurtainRises gives the pieces back only when
    // nothing is asked.
    m_Asks = false;
    if (!m_Pzl) return;
    if (!m_Hidden) m_Pzl->PiecesInputResponsive(true);     // else once the curtain rises
    if (m_BonusMgr && m_CurrentPiece) m_BonusMgr->CreateBonus(m_CurrentPiece.get(), 2);
    // Not earlier, as the bonus starts from this piece.
    m_CurrentPiece = nullptr;
    StopWritingMusic();
}
DESCRIBE(WriteLetterMgr, Component) { FIELDS(m_BonusMgr, m_KLAD, m_Board, m_Back, m_Range, m_RandStep, m_NbrRatio) }
}
