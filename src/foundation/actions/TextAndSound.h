/*
 * Declares actions that put sound, text and black bars into a sequence. StartAction begins one,
 * Update_LL is called until it returns false, and EndAction releases the sound or the overlay
 * slot. The fields are public, and some, such as the key points of a text, can be changed before
 * the start.
 */
#pragma once
#include "engine/drawing/Canvas.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
// Waits, plays a sound and lasts as long as it
class ActionPlaySound : public ActionBase {
public:
    ActionPlaySound(std::string soundName, float volume, float delay) : m_WaitLength(delay), m_SoundName(std::move(soundName)), m_Volume(volume) {}
    static std::shared_ptr<ActionPlaySound> CreatePlaySoundDefault(std::string soundName) { return std::make_shared<ActionPlaySound>(std::move(soundName), 1.0f, 0.0f); }
    bool IsFinished() const;
    void Stop();
    void StartAction() override;
    bool Update_LL() override;
    // Ending early also cuts the sound off, since Stop destroys the object that plays it.
    void EndAction() override { Stop(); }

    // m_StartTime is read from PhysicsNow and times the delay; m_StartTimeStamp is read from Now
    // when the sound is played and times its length. The two must not be mixed.
    float m_StartTime = 0, m_StartTimeStamp = 0, m_WaitLength;
    std::string m_SoundName;
    float m_Volume;
    bool m_DoAction = false;
    Ref<SoundSource> m_SoundSource;
    bool m_Started = false;
};

struct PosTarget {
    // Time comes before alpha here, though the members stand the other way round: {pos, 0, 1} is
    // time 0 with alpha 1.
    PosTarget(Vector2 p, float time, float alpha) : m_P(p), m_Alpha(alpha), m_Time(time) {}
    PosTarget(Vector2 p, Vector2 zoom, float time, float alpha, float angle, bool onCentre) : m_P(p), m_Alpha(alpha), m_Time(time), m_Zoom(zoom), m_RotAngle(angle), m_RotOnCenter(onCentre) {}
    Vector2 m_P;                                           // pixels from the upper left
    float m_Alpha, m_Time;
    Vector2 m_Zoom{1, 1};
    float m_RotAngle = 0;
    bool m_RotOnCenter = false;
};
// A text over the screen that moves and fades along its key points, letter by letter
class ActionShowText : public ActionBase {
public:
    static constexpr Colour Clear{0, 0, 0, 0};
    ActionShowText(Vector2 pos, int skinSize, const std::string& text, float duration, std::string style = "Basic");
    ActionShowText(Vector2 pos, int skinSize, const std::string& text, float duration, Colour colour, bool letterByLetter, std::string style = "Basic");
    ActionShowText(Vector2 from, Vector2 to, int skinSize, const std::string& text, float duration, std::string style = "Basic");
    ActionShowText(Vector2 pos, int skinSize, float startAlpha, float endAlpha, const std::string& text, float duration, std::string style = "Basic");
    ActionShowText(int skinSize, const std::string& text, bool letterByLetter, std::string style, Rect place, float duration, Colour colour);
    void Create(Vector2 pos, int skinSize, const std::string& text, float duration, Colour colour);
    void SetStartingPos(Vector2 pos);
    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override { drawing.End(); }

    std::string m_Text;
    Vector2 m_Pos;
    Colour m_TextColor = Clear;
    float m_Alpha = 1, m_HowLong = 0, m_StartTime = 0;
    // Constructors without a letterByLetter argument leave this true, so their text is written out
    // letter by letter.
    bool m_LetterByLetter = true;
    float m_NbLetterPerSec = 30;
    int m_SkinSize = 0;
    std::string m_StyleName = "Basic";
    float m_Width = 500, m_Height = 300;
    // At least two points in ascending time, counted in seconds from the start; position and alpha
    // are blended between neighbours.
    std::vector<PosTarget> m_LPosTarget;
private:
    void Place(float elapsed);
    void Draw(Canvas& canvas) const;
    Slot drawing;
};

// Black bars slide in above and below, as in a cinema
class ActionFakeCinemaScreen : public ActionBase {
public:
    enum class State { Invisible, Appearing, Visible, Disappearing };
    void StartDisappearing();
    void ComputeRect();
    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override { drawing.End(); }
    State m_State = State::Invisible;
    // m_ApparitionLength is the time in seconds of one slide, in or out. m_BlackRectHeight moves
    // between 0 and m_BlackRectHeightFinal, which StartAction sets from the screen.
    float m_StartTime = 0, m_ApparitionLength = 1, m_BlackRectHeight = 0, m_BlackRectHeightFinal = 0;
    Rect m_RectTop, m_RectBottom;
private:
    Slot drawing;
};
}
