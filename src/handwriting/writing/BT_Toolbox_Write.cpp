/*
 * Turns strokes of a finger into digits, and a row of digits into a number that is spoken and,
 * unless it is 0, created as balls. In a box a press starts a stroke, `ManualUpdate` extends it
 * and the lift gives the finished strokes to the recogniser; a digit that is read replaces them. A
 * stroke is kept twice, as dots to be seen and as plain points to be read. Each stroke finished is
 * reported to the pad, which joins the digits once the last box holds one, stops the writing for a
 * second, creates the number and empties the boxes.
 */
#include "handwriting/writing/BT_Toolbox_Write.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/Voice.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/drawing/Particles.h"
#include "engine/bodies/Physics.h"
#include "engine/base/Random.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Sequences.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
static SceneObject* ActiveCopy(const Ref<SceneObject>& source, Vector3 position, Vector3 rotation = {}, SceneObject* parent = nullptr)
{
    CopyPlace place;
    place.position = position;
    place.rotation = rotation;
    place.parent = parent;
    place.active = true;
    return Copy(source, place);
}

// ---- strokes ----------------------------------------------------------------------------------------------------------
// A fast finger leaves a trail without gaps; points of a slow one would lie so close that they hide where lines cross
static void GoOn(Points& trail, Vector2 to)
{
    constexpr float near = 0.1f, far = 0.2f;
    // A copy, since `push_back` may move the points. The trail must hold at least one.
    auto from = trail.back();
    float d = Distance(from, to);
    // Moves of up to 0.1 add nothing, but as the start stays where it was, they add up until they
    // count. A move of 0.5 gives 3 steps of about 0.17, the last exactly at `to`.
    int steps = d > near ? int(d / far) + 1 : 0;
    for (int i = 1; i <= steps; ++i) trail.push_back((to * float(i) + from * float(steps - i)) / float(steps));
}
static Rect Around(const std::vector<Points>& written)
{
    // Needs at least one stroke, and a point in the first.
    Vector2 low = written.front().front(), high = low;
    for (auto& way : written) for (auto p : way) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
// The recogniser measures in units: it sees every digit equally large, however small a child writes
static std::vector<Points> AsRead(const std::vector<Points>& written)
{
    constexpr float height = 1.6f;
    auto area = Around(written);
    Vector2 low{area.x, area.y};
    // The longer side becomes 1.6 and the proportions stay: 0.8 by 3.2 is scaled by 0.5 to 0.4 by
    // 1.6. The 0.2 limits how far a mere dot is enlarged, and prevents a division by zero.
    float scale = height / std::max({area.width, area.height, 0.2f});
    std::vector<Points> strokes;
    for (auto& way : written) {
        auto& stroke = strokes.emplace_back(Points{(way.front() - low) * scale});
        // Scaled first, spaced afterwards, so that the gaps are measured in the recogniser's units
        // and not in those of the screen.
        for (auto p : way) GoOn(stroke, (p - low) * scale);
    }
    return strokes;
}
// A hasty finger draws the bar of a 5 as quickly as another taps. That one slips, too, but only a little beside the digit
static bool StaysThere(const Points& way, const std::vector<Points>& digit)
{
    constexpr float slip = 0.2f, usual = 2.5f, least = 0.7f;
    // With no digit to compare, the ends may lie 0.5 apart; beside one 3 units tall, 0.6. Only the
    // two ends count, so a closed loop would pass as well: the caller must also ask how long the
    // press was.
    auto area = digit.empty() ? Rect{0, 0, usual, usual} : Around(digit);
    return Distance(way.front(), way.back()) < slip * std::max({area.width, area.height, least});
}

// ---- a box ------------------------------------------------------------------------------------------------------------
void BT_Toolbox_Write::Start()
{
    if (!ParticleWrite) ParticleWrite = Find("Write/ParticleWrite");
    if (!ParticleDirectory) ParticleDirectory = Find("Write/AllParticle");
}
Vector3 BT_Toolbox_Write::ScreenToWorldPnt(Vector3 screenPoint) { return WithZ(Camera::Main()->ScreenToWorld(screenPoint).XY(), 0); }
void BT_Toolbox_Write::CreatePnt(float x, float y)
{
    auto* dot = ActiveCopy(ParticleWrite, {x, y, object().Position().z - 0.1f}, {}, ParticleDirectory.get());
    m_LPntPart.push_back({{x, y, 0}, dot, Now()});
}
static void Erase(BT_Toolbox_Write::Stroke& stroke)
{
    for (auto& point : stroke) Destroy(point.m_Particle);
    stroke.clear();
}
void BT_Toolbox_Write::ClearLLPntParticle()
{
    // Ends a stroke in progress, too: `ManualUpdate` takes the last dot for granted while this is
    // true. `m_Read` and `m_Before` are left alone, as a late bar may still need them.
    TouchIsDown = false;
    Erase(m_LPntPart);
    for (auto& stroke : m_LLPntParticle) Erase(stroke);
    m_LLPntParticle.clear();
    m_Written.clear();
}
void BT_Toolbox_Write::ChangeColorLLPntParticle(Colour colour)
{
    for (auto& stroke : m_LLPntParticle) for (auto& point : stroke)
        if (auto* dot = point.m_Particle ? point.m_Particle->Get<Particles>() : nullptr) dot->startColour = colour;
}
void BT_Toolbox_Write::SetWriteEnable(bool on)
{
    m_WriteEnable = on;
    if (!on) TouchIsDown = false;
}
void BT_Toolbox_Write::ShowNumber(const std::string& text)
{
    if (!m_NumText) return;
    m_NumText->text = text;
    m_NumText->object().SetActive(!text.empty());
}
void BT_Toolbox_Write::Reset()
{
    m_NumFound = -1;
    ClearLLPntParticle();
    ShowNumber("");
    m_Reco.Reset();
}

void BT_Toolbox_Write::OnTouchDown()
{
    if (!m_WriteEnable) return;
    // A stroke that is still a single dot, or whose finger has gone, is given up to the new finger
    // instead.
    if (TouchIsDown && m_LPntPart.size() > 1 && IsFingerDown(m_Finger)) {
        m_ID = m_Finger;                                   // a thumb that joins the writing finger doesn't take over
        return;
    }
    m_Finger = m_ID;
    // Has to be kept before the pad's `m_TouchDown` handler resets a box that shows a digit, for
    // then `m_NumFound` is -1.
    m_Before = m_NumFound >= 0 ? m_Read : std::vector<Points>();
    Touchable::OnTouchDown();
    m_LastTimeTouchDown = Now();
    Erase(m_LPntPart);                                     // a press that never became a stroke
    auto at = ScreenToWorldPnt(GetMyTouchPosition());
    CreatePnt(at.x, at.y);
    m_Way = {at.XY()};
    TouchIsDown = true;
}
void BT_Toolbox_Write::ManualUpdate()
{
    constexpr float EverySeconds = 0.025f, Moved = 0.01f;
    if (TouchIsDown && m_ID != m_Finger) return OnTouchUp();       // a thumb that still rests here doesn't go on with the stroke
    if (!TouchIsDown || Now() - TimeOfLastUpdate < EverySeconds) return;
    auto to = ScreenToWorldPnt(GetMyTouchPosition()).XY();
    // The recogniser gets these finer points, while the dots below follow the wider spacing of
    // `GoOn`.
    if (Distance(m_Way.back(), to) > Moved) m_Way.push_back(to);
    // Begins with the dot that is already there, which is why the copying starts at 1.
    Points trail{m_LPntPart.back().m_Pnt.XY()};
    GoOn(trail, to);
    for (size_t i = 1; i < trail.size(); ++i) CreatePnt(trail[i].x, trail[i].y);
    TimeOfLastUpdate = Now();
}
void BT_Toolbox_Write::OnTouchUp()
{
    constexpr float Tap = 0.15f;
    m_IsHold = false;
    // After a clear, or once writing was switched off, there is no stroke to end and the lift does
    // nothing more.
    if (!std::exchange(TouchIsDown, false)) return;
    // A tap wipes what has been written. How far it may slip is measured by the strokes in the
    // box, or by the digit that this press replaced.
    if (Now() - m_LastTimeTouchDown < Tap && StaysThere(m_Way, m_Written.empty() ? m_Before : m_Written)) {
        ClearLLPntParticle();
        m_Reco.m_NumLetterFound = -1;
    } else if (m_LPntPart.size() > 1) {
        m_LLPntParticle.push_back(std::exchange(m_LPntPart, {}));
        m_Written.push_back(m_Way);
        // Before `m_TouchUp`, because the pad answers that by reading `m_NumFound`.
        Reco();
        m_TouchUp();
    }
}
void BT_Toolbox_Write::Reco()
{
    // A copy, since `ClearLLPntParticle` empties `m_Written` before the strokes are kept in
    // `m_Read`.
    auto strokes = m_Written;
    if (strokes.empty()) return;
    m_Reco.AnalyseLLPnt(AsRead(strokes), 0, 1, 3);
    if (m_Reco.m_NumLetterFound < 0 && !m_Before.empty()) {        // the bar of a 7 comes when the 7 has been read
        strokes.insert(strokes.begin(), m_Before.begin(), m_Before.end());
        m_Reco.AnalyseLLPnt(AsRead(strokes), 0, 1, 3);
    }
    // The strokes stay in the box, so the next one is read together with them.
    if (m_Reco.m_NumLetterFound < 0) return Log::Info("Nothing was found...");
    int digit = m_Reco.m_LetterBk->m_LLetter[size_t(m_Reco.m_NumLetterFound)]->GetNum();
    if (digit < 0 || digit > 9) {
        m_NumFound = -1;
        Log::Info("Not a Number");
        return Log::Info("Nothing was found...");
    }
    ClearLLPntParticle();
    ShowNumber(std::to_string(digit));
    m_NumFound = digit;
    m_Read = strokes;
}

// ---- the pad ------------------------------------------------------------------------------------------------------------
void BT_Toolbox_WriteMgr::Init()
{
    SortBox();
    for (auto& box : m_LWriteBox) {
        // `box` is captured as a copy, so the handler doesn't depend on its place in the list.
        box->m_TouchDown += [this, box] {
            m_CurrentBox = box;
            // `m_CurrentBox` is set first: it spares this box, whose earlier strokes may belong to
            // a digit not yet complete.
            RefreshBox();
            if (box->m_NumFound >= 0) box->Reset();
        };
        box->m_TouchUp += [this] { ComputeValue(); };
    }
    m_ActMgr.Start();
}
// Leftmost digit first, the order in which `ComputeValue` reads them.
void BT_Toolbox_WriteMgr::SortBox() { std::ranges::stable_sort(m_LWriteBox, [](auto& a, auto& b) { return a->m_NumPannel > b->m_NumPannel; }); }
void BT_Toolbox_WriteMgr::Reset()
{
    m_CurrentBox = nullptr;
    for (auto& box : m_LWriteBox) if (box) box->Reset();
    SetWriteOption(true);
    m_ActMgr.Start();
}
void BT_Toolbox_WriteMgr::RefreshBox() { for (auto& box : m_LWriteBox) if (box && box != m_CurrentBox && box->m_NumFound < 0) box->Reset(); }
void BT_Toolbox_WriteMgr::SetWriteOption(bool enabled) { for (auto& box : m_LWriteBox) if (box) box->SetWriteEnable(enabled); }
void BT_Toolbox_WriteMgr::ComputeValue()
{
    // -1 means no digit yet, which keeps it apart from a written 0. Boxes holding 2 and 5 give 2,
    // then 25; an empty box before the first digit is skipped, but one after it means that the
    // number isn't finished. So a 5 written into the last box alone counts at once as 5.
    int value = -1;
    for (auto& box : m_LWriteBox) {                        // a number ends in the last box
        if (!box) continue;
        if (box->m_NumFound >= 0) value = std::max(value, 0) * 10 + box->m_NumFound;
        else if (value >= 0) return;
    }
    if (value < 0) return;
    // No stroke may change the digits during the second before the number is created; `Reset`
    // allows writing again.
    SetWriteOption(false);
    m_ActMgr.Add(ComputeCreateAction(value));
}
Action BT_Toolbox_WriteMgr::ComputeCreateAction(int value) { return InOrder({Wait(1), Then([this, value] { CreateNumber(value); })}); }
void BT_Toolbox_WriteMgr::CreateNumber(int value)
{
    // Before `Reset`, since the effects appear only at boxes that still hold their digit.
    ComputeParticleEffect();
    if (value != 0) {
        auto* ball = Act_CreateBallList::Action(value, WithZ(object().Position().XY(), 0), false);
        auto& dice = Random::Shared();
        float aside = (dice.Float() - 0.5f) * 100;
        if (auto* body = ball ? ball->object().Get<Body>() : nullptr) body->AddForce({aside, -float(dice.Int(100, 300))});
    }
    Reset();
    Voice::Say({std::to_string(value)}, Voice::Option::BASE, value);
    m_LastDorazoZoundID = Voice::m_LastSoundSequenceID;
}
void BT_Toolbox_WriteMgr::ComputeParticleEffect()
{
    for (auto& box : m_LWriteBox)
        if (m_Particle1Base && box && box->m_NumFound >= 0) ActiveCopy(m_Particle1Base, box->object().Position() - Vector3{0, 0, 1});
    if (m_Particle2Base) ActiveCopy(m_Particle2Base, object().Position(), m_Particle2Base->Rotation());
}
void BT_Toolbox_WriteMgr::TouchOutside()
{
    auto* area = object().Get<Collider>();
    if (!area || !Input::ButtonWentDown()) return;
    auto at = Camera::Main()->ScreenToWorld(Input::PointerPosition()).XY();
    if (!area->WorldBounds().Contains(WithZ(at, object().Position().z + 1))) Reset();
}
DESCRIBE(BT_Toolbox_Write, Touchable)
{
    FIELDS(m_NumPannel, m_NumText, ParticleWrite, ParticleDirectory)
    MARKED(NotStored, TouchIsDown, m_NumFound)
    METHOD(ClearLLPntParticle) METHOD(Reset)
}
DESCRIBE(BT_Toolbox_WriteMgr, Component) { FIELDS(m_LWriteBox, m_Particle1Base, m_Particle2Base) METHOD(Reset) }
}
