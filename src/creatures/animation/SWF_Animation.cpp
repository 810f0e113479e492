/*
 * Drives the movies of rods, balls and devices: each loads the movie its object is named after and
 * is set off from its parent's centre. Rods and balls also name ranges of frames, and in each
 * frame their flags, such as ishold or isOpeningMouth, choose a range; the movie jumps only if
 * another one is playing. A held rod loops because running past the end leaves the range without a
 * name. A ten's appearance, kept in forcefinish, blocks other changes until it is over.
 */
#include "creatures/animation/SWF_Animation.h"
#include "creatures/animation/FlashManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
static constexpr float HalfWidth = 1.4849242f, Behind = 0.003535534f;  // from a creature's centre to its movie's corner

std::string SWF_Animation::GetCurrentAnim() const
{
    // End is the first frame outside, so a range from 0 to 0 never matches.
    for (auto& range : m_LAnim) if (range.Start <= CurrentFrame() && CurrentFrame() < range.End) return range.Name;
    return "EMPTY";
}
int SWF_Animation::LoadByName(float units)
{
    auto& name = object().Name();
    if (!Load(name)) Log::Error("there is no movie " + name, this);
    FitWidth(units);
    auto digits = name.find_last_not_of("0123456789");
    // The digits at the end are the value: Block10 gives 10, and a name without them, or made of
    // nothing else, gives 0.
    return digits == name.npos || digits + 1 >= name.size() ? 0 : std::stoi(name.substr(digits + 1));
}
void SWF_Animation::PlayRange(const AnimData& range)
{
    GoTo(range.Start);
    Play();
}
void SWF_Animation::PutAt(Vector3 fromCentre) { if (auto* parent = object().Parent()) object().SetPosition(parent->Position() + fromCentre); }

// ---- rods ------------------------------------------------------------------------------------------------
struct Ranges { int idle, idleEnd, hold, holdEnd, open, openEnd; };
static constexpr Ranges RodRanges[] = {
    {1, 65, 72, 102, 125, 131}, {1, 64, 69, 117, 130, 137}, {1, 28, 32, 74, 78, 95}, {1, 50, 55, 85, 90, 98}, {1, 45, 53, 88, 100, 115},
    {1, 58, 66, 106, 113, 145}, {1, 58, 68, 94, 100, 102}, {1, 58, 59, 67, 100, 103}, {1, 58, 68, 94, 100, 103}, {1, 58, 68, 94, 100, 103}};
enum RodRange { Idle, Hold, GoingToEat, Cheer, Appear };

void SWF_Numb::ManualInit()
{
    num = LoadByName(3);
    // For 1 this is 1.485, the same as HalfWidth, and each further cell adds 0.495.
    float height = (140 * float(num) + 280) * 0.5f / 141.42136f;
    PutAt(rot ? Vector3{height, HalfWidth, Behind} : Vector3{-HalfWidth, height, Behind});
    if (rot) SetTurn(90);
    m_LAnim.clear();
    // Enter finds nothing to play then, and the movie is left as loaded.
    if (num < 1 || num > 10) return;
    auto& r = RodRanges[num - 1];
    // The order is that of RodRange, whose entries are used as indices.
    m_LAnim = {{r.idle, r.idleEnd, "Idle"}, {r.hold, r.holdEnd, "Hold"}, {r.open, r.openEnd, "GoingToEat"}, {150, 172, "Cheer"}};
    if (num == 10) m_LAnim.push_back({177, 200, "Appear"});
}
void SWF_Numb::Start()
{
    ManualInit();
    if (FlashManager::m_Instance) FlashManager::m_Instance->UpdatePriority();
}
void SWF_Numb::Enter(size_t range)
{
    // Frame asks again and again while a flag is set, so a range already playing must not start
    // over.
    if (range >= m_LAnim.size() || GetCurrentAnim() == m_LAnim[range].Name) return;
    PlayRange(m_LAnim[range]);
    UpdatePlugin = true;
    TimerNextIdle = NotSet;
}
void SWF_Numb::Frame()
{
    SWF_Animation::Frame();
    if (num == 1) {                                        // the smallest grows when a tutorial points at it
        // The corner moves out with the scale, so the centre stays: at scale 2 it lies 2.97 away
        // on both axes.
        object().SetLocalPosition({m_Scale * (rot ? HalfWidth : -HalfWidth), m_Scale * HalfWidth, object().LocalPosition().z});
        object().SetLocalScale({m_Scale, m_Scale, 1});
    }
    auto now = GetCurrentAnim();
    if (now == forcefinish) return;
    if (isAppearing && m_LAnim.size() > Appear) {
        Enter(Appear);
        isAppearing = false;
        forcefinish = "Appear";
    } else if (isOpeningMouth) Enter(GoingToEat);
    else if (ishold) Enter(Hold);
    else if (isCheering) Enter(Cheer);
    else if (now != "Idle" && !m_LAnim.empty()) {
        if (TimerNextIdle == NotSet || TimerNextIdle < Now()) {
            Enter(Idle);
            // Set after Enter, which clears it. The time runs from the start of the idle movement,
            // so the stillness is what remains of the 15 to 35 seconds.
            TimerNextIdle = Now() + float(Random::Shared().Int(15, 35));
        } else {                                           // it stands still until its time comes
            Stop();
            UpdatePlugin = false;
        }
    }
}

// ---- balls -------------------------------------------------------------------------------------------------
Colour SWF_Ball::ConvertToColor(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 0.5f}; }
Colour SWF_Ball::getColor(int digit)
{
    static const Colour palette[] = {
        ConvertToColor(245, 245, 245), ConvertToColor(110, 85, 148), ConvertToColor(255, 153, 0), ConvertToColor(255, 3, 0), ConvertToColor(122, 148, 0), ConvertToColor(150, 146, 142),
        ConvertToColor(255, 79, 0), ConvertToColor(0, 140, 230), ConvertToColor(255, 103, 182), ConvertToColor(118, 69, 63), ConvertToColor(44, 49, 32)};
    return digit >= 0 && digit <= 10 ? palette[digit] : Colour{0, 0, 0, 1};
}
void SWF_Ball::Start()
{
    m_num = LoadByName(3);
    // Frame picks by index, so the order matters. Hold covers no frame and is never the current
    // name, so a held ball is sent to frame 0 in each frame and stays on it.
    m_LAnim = {{1, 19, "Idle"}, {0, 0, "Hold"}, {22, 25, "GoingToEat"}, {0, 0, "Appear"}, {35, 50, "Idle2"}};
    GoTo(m_LAnim[0].Start);                                // the movie begins with the larger ball that is held
    PutAt({-HalfWidth, HalfWidth, 0});
    auto at = object().Position();
    // PutAt has added the parent's depth, which a fixed one replaces here.
    object().SetPosition({at.x, at.y, Behind});
    if (FlashManager::m_Instance) FlashManager::m_Instance->UpdatePriority();
}
void SWF_Ball::Frame()
{
    SWF_Animation::Frame();
    CurrentAnim = GetCurrentAnim();
    if (!CurrentAnim.empty() && CurrentAnim == forcefinish) return;
    auto& wanted = m_LAnim[isOpeningMouth ? 2 : ishold ? 1 : isHead ? 4 : 0];
    if (CurrentAnim != wanted.Name) PlayRange(wanted);
}

// ---- devices ----------------------------------------------------------------------------------------------
void SWF_Electro::Start()
{
    LoadByName(3);
    PutAt({-HalfWidth, HalfWidth, Behind});
}
void SWF_Porte::Start()
{
    LoadByName(4);
    PutAt({-1.9798989f, 2.4748738f, Behind});
}
void SWF_Porte::Frame()
{
    SWF_Animation::Frame();
    // Done after the movie's own Frame, each time; a lower z is nearer to the viewer.
    for (auto* c : object().Children()) if (c->Name().find('1') != std::string::npos) c->SetLocalPosition({c->LocalPosition().x, c->LocalPosition().y, -5});
}
DESCRIBE(SWF_Animation, Movie) { FIELDS(ishold, isOpeningMouth, isAppearing, isHead, UpdatePlugin) }
DESCRIBE(SWF_Numb, SWF_Animation) { FIELDS(num, rot, m_Scale) }
DESCRIBE(SWF_Ball, SWF_Animation) {}
DESCRIBE(SWF_Electro, SWF_Animation) {}
DESCRIBE(SWF_Porte, SWF_Animation) {}
}
