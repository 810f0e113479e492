/*
 * Runs three timed actions: a delayed sound, a text overlay and black bars. Each notes the time in
 * StartAction, works out its state from the time passed in Update_LL, and returns false there when
 * it is over. The text and the bars draw through an overlay callback that reads the members, until
 * EndAction ends their slot. The delay of the sound and the slides of the bars go by PhysicsNow,
 * the text and the length of the sound by Now.
 */
#include "foundation/actions/TextAndSound.h"
#include "engine/base/Clock.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Screen.h"
#include "engine/base/Unicode.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
// ---- a sound -------------------------------------------------------------------------------------------
void ActionPlaySound::StartAction()
{
    ActionBase::StartAction();
    m_StartTime = PhysicsNow();
    m_DoAction = true;
    m_Started = false;
}
bool ActionPlaySound::IsFinished() const
{
    // Without a source the answer depends on m_Started: false while the delay runs, true once
    // playing was tried, so a sound that gave no source ends the action instead of holding it for
    // ever.
    if (!m_SoundSource) return m_Started;
    return m_SoundSource->clip->Length() <= Now() - m_StartTimeStamp;
}
bool ActionPlaySound::Update_LL()
{
    if (!m_Started && !m_SoundSource && PhysicsNow() > m_StartTime + m_WaitLength) {
        m_SoundSource = SoundMgr::PlaySoundOnCam(m_SoundName, m_Volume, false);
        m_StartTimeStamp = Now();
        m_Started = true;
    } else if (IsFinished()) m_DoAction = false;
    if (m_DoAction) return true;
    EndAction();
    return false;
}
void ActionPlaySound::Stop() { if (m_SoundSource) Destroy(&m_SoundSource->object()); }

// ---- a text -----------------------------------------------------------------------------------------------
void ActionShowText::Create(Vector2 pos, int skinSize, const std::string& text, float duration, Colour colour)
{
    m_Pos = pos;
    m_Text = text;
    m_HowLong = duration;
    m_Alpha = 1;
    m_TextColor = colour;
    m_SkinSize = skinSize;
    // Two key points, the least that Place needs, both at the same spot: the text stands still
    // until a constructor moves or fades them.
    m_LPosTarget = {{pos, 0, 1}, {pos, duration, 1}};
}
ActionShowText::ActionShowText(Vector2 pos, int skinSize, const std::string& text, float duration, std::string style) : m_StyleName(std::move(style)) { Create(pos, skinSize, text, duration, Clear); }
ActionShowText::ActionShowText(Vector2 pos, int skinSize, const std::string& text, float duration, Colour colour, bool letterByLetter, std::string style)
    : m_LetterByLetter(letterByLetter), m_StyleName(std::move(style)) { Create(pos, skinSize, text, duration, colour); }
ActionShowText::ActionShowText(Vector2 from, Vector2 to, int skinSize, const std::string& text, float duration, std::string style) : ActionShowText(from, skinSize, text, duration, std::move(style)) { m_LPosTarget[1].m_P = to; }
ActionShowText::ActionShowText(Vector2 pos, int skinSize, float startAlpha, float endAlpha, const std::string& text, float duration, std::string style) : ActionShowText(pos, skinSize, text, duration, std::move(style))
{
    m_Alpha = m_LPosTarget[0].m_Alpha = startAlpha;
    m_LPosTarget[1].m_Alpha = endAlpha;
}
ActionShowText::ActionShowText(int skinSize, const std::string& text, bool letterByLetter, std::string style, Rect place, float duration, Colour colour)
    : ActionShowText({place.x, place.y}, skinSize, text, duration, colour, letterByLetter, std::move(style))
{
    m_Width = place.width;
    m_Height = place.height;
}
void ActionShowText::SetStartingPos(Vector2 pos)
{
    m_LPosTarget[0] = {pos, 0, 1};
    m_Pos = pos;
}
void ActionShowText::StartAction()
{
    ActionBase::StartAction();
    m_StartTime = Now();
    drawing = Drawing::AddOverlay(10, [this](Canvas& canvas) { Draw(canvas); });
}
bool ActionShowText::Update_LL()
{
    float elapsed = Now() - m_StartTime;
    if (elapsed >= m_HowLong) return false;
    Place(elapsed);
    return true;
}
void ActionShowText::Place(float elapsed)
{
    size_t i = 0;
    // Finds the last inner key point already passed. The loop stops short of the final one so that
    // i + 1 stays in range, and it expects ascending times. With times 0, 1 and 3 and 2 seconds
    // elapsed, i becomes 1 and f is (2 - 1) / (3 - 1) = 0.5.
    for (size_t k = 1; k + 1 < m_LPosTarget.size(); ++k) if (m_LPosTarget[k].m_Time < elapsed) i = k;
    auto &from = m_LPosTarget[i], &to = m_LPosTarget[i + 1];
    float f = to.m_Time > from.m_Time ? Clamp01((elapsed - from.m_Time) / (to.m_Time - from.m_Time)) : 1;
    m_Pos = from.m_P * (1 - f) + to.m_P * f;
    m_Alpha = from.m_Alpha * (1 - f) + to.m_Alpha * f;
}
void ActionShowText::Draw(Canvas& canvas) const
{
    float elapsed = Now() - m_StartTime;
    // Update_LL does not end the slot, so an expired text is kept off the screen here until
    // EndAction runs.
    if (elapsed >= m_HowLong) return;
    auto text = m_LetterByLetter ? Unicode::Cut(m_Text, 0, size_t(m_NbLetterPerSec * elapsed)) : m_Text;
    // Measured on the whole text, not the cut one, so the left edge stays put while letters are
    // added.
    auto size = canvas.TextSize(m_Text, float(m_SkinSize));
    canvas.Text(text, m_Pos - size / 2, float(m_SkinSize), m_TextColor.WithAlpha(m_Alpha));
}

// ---- black bars ---------------------------------------------------------------------------------------------
void ActionFakeCinemaScreen::StartAction()
{
    ActionBase::StartAction();
    m_StartTime = PhysicsNow();
    m_State = State::Appearing;
    m_BlackRectHeight = 0;
    // An eighth of the screen, 135 pixels on a height of 1080. It is fixed here, while ComputeRect
    // reads the screen size anew each time, so after a resize the bars follow the edges but keep
    // this height.
    m_BlackRectHeightFinal = float(Screen::Height() / 8);
    ComputeRect();
    drawing = Drawing::AddOverlay(9, [this](Canvas& canvas) {
        if (m_State != State::Invisible) for (auto& bar : {m_RectTop, m_RectBottom}) canvas.Box(bar, {0, 0, 0, 1});
    });
}
void ActionFakeCinemaScreen::StartDisappearing()
{
    // The visible state has no time limit: without this call Update_LL goes on returning true.
    m_StartTime = PhysicsNow();
    m_State = State::Disappearing;
}
void ActionFakeCinemaScreen::ComputeRect()
{
    float width = float(Screen::Width());
    m_RectTop = {0, 0, width, m_BlackRectHeight};
    m_RectBottom = {0, float(Screen::Height()) - m_BlackRectHeight, width, m_BlackRectHeight};
}
bool ActionFakeCinemaScreen::Update_LL()
{
    float share = (PhysicsNow() - m_StartTime) / m_ApparitionLength;
    if (m_State == State::Appearing) {
        m_BlackRectHeight = std::min(share, 1.0f) * m_BlackRectHeightFinal;
        if (share > 1) m_State = State::Visible;
    } else if (m_State == State::Disappearing) {
        // Without the cap a late update would make the height negative.
        m_BlackRectHeight = (1 - std::min(share, 1.0f)) * m_BlackRectHeightFinal;
        if (share > 1) m_State = State::Invisible;
    }
    ComputeRect();
    return m_State != State::Invisible;
}
}
