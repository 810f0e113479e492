/*
 * Drives two writing pads with simulated fingers, frame by frame, and checks what is read, spoken
 * and counted. TracingTest lets a demonstration run and then sends a finger along the spline
 * points of the glyph; WritingTest writes free strokes into three boxes and asks which digit each
 * box has read. Sound::TakeBegun empties its list, so a test clears it before the part it listens
 * to. Press takes world positions, while Input wants them put through Pixels, and a finger stays
 * down until Lift.
 */
#include "creatures/BlockWorldTest.h"
#include "creatures/Voice.h"
#include "engine/drawing/Animator.h"
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "foundation/geometry/MathUtil.h"
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "handwriting/tracing/KoLetterDrawBk.h"
#include "handwriting/tracing/TutoWrite.h"
#include "handwriting/writing/BT_Toolbox_Write.h"
#include "Drawn.h"

using Veltrix::Duvorov::Core::Menus::Interface::Toolbox::BT_Toolbox_Write;
using enum Localization::TextManager::Language;

// Keeps the last part of each path that contains Duvorov/en: one that ends in /12 adds "12 ". What
// was returned once does not come again, so a call covers the time since the list was last taken.
static std::string Spoken()
{
    std::string all;
    for (auto& path : Sound::TakeBegun()) if (path.find("Duvorov/en") != path.npos) all += path.substr(path.rfind('/') + 1) + " ";
    return all;
}

// ---- the pad on which a digit is learnt --------------------------------------------------------------------------------------
class TracingTest : public BlockWorldTest {
protected:
    void SetUp() override
    {
        BlockWorldTest::SetUp();
        pad = Copy(Content::Load<Template>("Prefab/TracingPad"), {0, 6, 0})->Get<KoLetterAreaDraw>();
    }
    // Leaves the pad ready for the child: the demonstration has had up to 1200 frames to run, and
    // its sounds are thrown away, so that Spoken later reports only what the tracing set off.
    void Begin(int number, int value)
    {
        pad->SetLetter(KoLetterDrawBk::GetLetter(number, English), value);
        pad->StartTutor();
        for (int i = 0; i < 1200 && !pad->IsAnimTutorFinished(); ++i) Engine::Step();
        Sound::TakeBegun();
    }
    int Last() const { return pad->m_CurrentLetter->GetNbSplinePnt() - 1; }
    Vector2 PointAt(int i) const
    {
        Colour colour;
        auto p = pad->m_CurrentLetter->GetSplinePnt(i, colour);
        return pad->PntInfoToWorld(p.x, p.y).XY() + Vector2{0, 6};
    }
    void Trace(const std::vector<int>& points)             // by a finger that is told of every second frame
    {
        Input::PressFinger(0, Pixels(PointAt(points[0])));
        Engine::Step(2);
        for (int i : points) { Input::MoveFinger(0, Pixels(PointAt(i))); Engine::Step(2); }
        Lift(0);
    }
    void TraceAll()
    {
        std::vector<int> all;
        for (int i = 0; i <= Last(); ++i) all.push_back(i);
        Trace(all);
        for (int i = 0; i < 600 && !pad->IsComplete(); ++i) Engine::Step();
    }
    // A copy, so that a test can hold the counts from before a drawing against those after it.
    static std::vector<int> Drawn() { return ProfileContextManager::Status()->profileStatus->m_KMap.Get<Core::Progression::KnowledgeArrayI>("HasDrawnNumber")->m_Data; }
    KoLetterAreaDraw* pad = nullptr;
};
TEST_F(TracingTest, GlyphsAreThoseOfTheSchools)
{
    struct { int number; Localization::TextManager::Language language; const char* name; } cases[] = {{4, French, "4ter"}, {4, German, "4bis"}, {9, Danish, "9bis"}, {7, Finnish, "7"}, {7, Japanese, "7bis"}};
    for (auto& c : cases) EXPECT_EQ(KoLetterDrawBk::GetLetter(c.number, c.language)->m_Name, c.name);

    // From left to right: where each digit's first stroke begins, seen from where it begins alone
    struct { int number; std::vector<float> shifts; bool blackTen; } wholes[] = {{13, {-75, 100}, true}, {20, {-100, 100}, false}, {215, {-300, -100, 100}, true}, {1000, {-500, -300, -100, 100}, false}};
    for (auto& w : wholes) {
        auto whole = KoLetterDrawBk::GetLetter(w.number, English);
        auto digits = std::to_string(w.number);
        EXPECT_EQ(whole->m_Name, digits);
        int stroke = 0;
        for (size_t i = 0; i < digits.size(); ++i) {
            auto digit = KoLetterDrawBk::GetLetter(digits[i] - '0', English);
            // stroke is the index in the whole number at which this digit begins, and moves on by
            // the digit's own stroke count. In 215 the 5 begins 100 to the right of a lone 5, and
            // the 2 begins 300 to the left of a lone 2.
            EXPECT_EQ(whole->GetStroke(stroke).m_LPntFrame[0].x - digit->GetStroke(0).m_LPntFrame[0].x, w.shifts[i]) << w.number;
            // Zeros are black wherever they stand; with blackTen the tens digit is too: the 1 in
            // 215, but not the 2 in 20.
            bool isBlack = digits[i] == '0' || (w.blackTen && i + 2 == digits.size());
            EXPECT_EQ(whole->GetStrokeColor(stroke) == (Colour{0, 0, 0, 1}), isBlack) << w.number;
            stroke += digit->GetNbStroke();
        }
        EXPECT_EQ(stroke, whole->GetNbStroke());
    }
}
TEST_F(TracingTest, AFingerAlongTheGlyphFinishesAndTheNumberIsSpoken)
{
    EXPECT_TRUE(pad->PlayerHasFinishedDrawing());
    // counted is the slot that goes up by one: 3 for a 4, 11 for a 12. The 0 is spoken but counted
    // nowhere, and a glyph without a value is silent and goes to slot 20.
    struct { int number, value; const char* said; int counted; } cases[] = {{4, 4, "4 WIN ", 3}, {0, 0, "0 WIN ", -1}, {5, KoLetterAreaDraw::NoValue, "", 20}, {12, 12, "12 WIN ", 11}};
    for (auto& c : cases) {
        auto before = Drawn();
        Begin(c.number, c.value);
        EXPECT_FALSE(pad->PlayerHasFinishedDrawing());
        TraceAll();
        EXPECT_TRUE(pad->IsComplete() && pad->PlayerHasFinishedDrawing()) << c.number;
        Engine::Step(60);
        EXPECT_EQ(Spoken(), c.said);
        if (c.counted >= 0) ++before[size_t(c.counted)];
        EXPECT_EQ(Drawn(), before) << c.number;
    }
    EXPECT_EQ(pad->object().GetAll<Core::Tuto::TutoWrite>().size(), 1u);
}
TEST_F(TracingTest, AFingerThatSkipsABendStallsThere)
{
    Begin(4, 4);
    Trace({0, 4, 8, Last() / 2});                          // a 4 goes down to the left, and from its 16th point on to the right
    int reached = pad->m_Finger_CurrentPoint;
    EXPECT_GT(reached, 6);
    EXPECT_LT(reached, 16);
    // Starting further on gains nothing: the finger has to come back to the point where it
    // stalled.
    Trace({Last() / 2, Last()});
    EXPECT_EQ(pad->m_Finger_CurrentPoint, reached);
    Trace({reached, Last() / 2});                          // taken up again where it was left
    EXPECT_EQ(pad->CurrentState(), KoLetterAreaDraw::State::Finger);
    Begin(4, 4);                                           // begun anew in the middle
    EXPECT_EQ(pad->m_Finger_CurrentPoint, 0);
    TraceAll();
    EXPECT_TRUE(pad->IsComplete());
}
TEST_F(TracingTest, ANewDigitBeginsInSilence)
{
    Begin(1, 1);
    std::vector<int> all;
    for (int i = 0; i <= Last(); ++i) all.push_back(i);
    Trace(all);
    Engine::Step(5);
    EXPECT_EQ(pad->CurrentState(), KoLetterAreaDraw::State::Explosion);
    pad->SetLetter(KoLetterDrawBk::GetLetter(2, English), 2);
    pad->StartTutor();
    // Clears what began up to here, so the empty list below speaks for the 200 frames alone. A
    // sound of the finished 1 that had begun earlier would not be in it, hence the look at the
    // sources that still play.
    Sound::TakeBegun();
    Engine::Step(200);
    EXPECT_EQ(Sound::TakeBegun(), std::vector<std::string>());
    for (auto* s : FindAll<SoundSource>()) EXPECT_FALSE(s->IsPlaying() && s->clip->name == "MOZZLE_REACTION_YEAH_02");
}
TEST_F(TracingTest, ThePenSoundsOnAsASlowFingerGoesOn)
{
    Begin(4, 4);
    Press(0, PointAt(0));
    int begun = 0;
    auto heard = [&] { for (auto& path : Sound::TakeBegun()) begun += path.find("Loop_finger") != path.npos; };
    // Six frames between movements must not break the loop, or it would begin again on the way;
    // the 20 frames of rest further down are long enough to end it.
    for (int i = 0; i < 15; ++i) { Input::MoveFinger(0, Pixels(PointAt(i))); Engine::Step(6); heard(); }
    EXPECT_EQ(begun, 1);
    Engine::Step(20);                                      // a rest
    Input::MoveFinger(0, Pixels(PointAt(16)));
    Engine::Step(2);
    heard();
    EXPECT_EQ(begun, 2);
    Lift(0);
}
TEST_F(TracingTest, OnlyWhatTheChildDrawsInItsTurnCounts)
{
    // Begin will not do here, as it steps through the whole demonstration before a finger could be
    // put down.
    pad->SetLetter(KoLetterDrawBk::GetLetter(1, Norwegian), 1);        // a straight line down
    pad->StartTutor();
    Press(0, PointAt(0));
    Input::MoveFinger(0, Pixels(PointAt(Last())));         // goes ahead during the demonstration, and rests at the end
    for (int i = 0; i < 600 && !pad->IsAnimTutorFinished(); ++i) Engine::Step();
    Input::MoveFinger(0, Pixels(PointAt(Last()) + Vector2{0.1f, 0}));
    Engine::Step(3);
    EXPECT_EQ(pad->m_Finger_CurrentPoint, 0);

    Press(1, PointAt(0));                                  // the other hand takes over, and gives back
    Lift(1);
    int reached = pad->m_Finger_CurrentPoint;
    Input::MoveFinger(0, Pixels(PointAt(Last())));
    Engine::Step(3);
    EXPECT_EQ(pad->m_Finger_CurrentPoint, reached);
    Lift(0);
}
TEST_F(TracingTest, AHandHelpsWhoeverHesitates)
{
    auto& hand = *pad->m_HandTuto->Get<Animator>();
    Begin(4, 4);
    // The hand comes somewhere between 100 and 160 frames after the demonstration. The later wait
    // of 200 with a resting finger is longer than that, so it is the finger that keeps the hand
    // away.
    Engine::Step(100);
    EXPECT_TRUE(hand.IsIn("Invisible"));
    Engine::Step(60);
    EXPECT_TRUE(hand.IsIn("Down"));
    auto shown = pad->m_HandTuto->Position();
    Engine::Step(30);
    EXPECT_GT(Distance(pad->m_HandTuto->Position().XY(), shown.XY()), 0.5f);
    Press(0, {0, 9});
    Engine::Step(40);
    EXPECT_TRUE(hand.IsIn("Invisible"));
    Engine::Step(200);                                     // as long as a finger rests there
    EXPECT_TRUE(hand.IsIn("Invisible"));
    Lift(0);
    Engine::Step(150);
    EXPECT_FALSE(hand.IsIn("Invisible"));
}

// ---- the pad on which a child writes freely --------------------------------------------------------------------------------------
class WritingTest : public BlockWorldTest {
protected:
    // Passes over BlockWorldTest::SetUp to that of EngineTest, then loads its own scene, in which
    // Box and Pad look up their objects by name.
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Writing");
        Engine::Step(60);
    }
    static BT_Toolbox_Write& Box(int i) { return *Find("Write/Box " + std::to_string(i))->Get<BT_Toolbox_Write>(); }
    static Core::Menus::Interface::Toolbox::BT_Toolbox_WriteMgr& Pad() { return *Find("Write")->Get<Core::Menus::Interface::Toolbox::BT_Toolbox_WriteMgr>(); }
    static Vector2 Middle(int i) { return Box(i).object().Position().XY(); }
    // Glyph points count y downwards and have (128, 158) at the middle of the box; 200 of their
    // units make 2.3 on the pad. A point at (128, 58) thus lands 1.15 above the middle. The finger
    // stays down afterwards, and the caller lifts it.
    static void Begin(int box, const std::vector<Vector2>& points)
    {
        auto at = [&](Vector2 p) { return Pixels(Middle(box) + Vector2{p.x - 128, 158 - p.y} * (2.3f / 200)); };
        Input::PressFinger(0, at(points[0]));
        Engine::Step(2);
        for (auto p : points) { Input::MoveFinger(0, at(p)); Engine::Step(2); }
        Engine::Step(3);
    }
    // As a child does who needs so many seconds for a unit, and is told of every movement
    static void WriteSlowly(int box, const std::vector<Vector2>& way, float unitsASecond)
    {
        Press(0, Middle(box) + way[0]);
        float left = 0;
        for (size_t i = 1; i < way.size(); ++i) {
            float step = Distance(way[i - 1], way[i]);
            // left is how far into this piece the finger is; what overshoots is carried into the
            // next, so corners do not slow it. At 3 units a second a piece of 0.12 gets points at
            // 0, 0.05 and 0.1, and the next begins at 0.03. Pieces of no length are skipped before
            // the division. The speed must be above zero, or the loop never ends.
            for (; left < step; left += unitsASecond / 60) { Input::MoveFinger(0, Pixels(Middle(box) + way[i - 1] + (way[i] - way[i - 1]) * (left / step))); Engine::Step(); }
            left -= step;
        }
        Lift(0);
    }
    static void Write(int box, int digit)
    {
        auto letter = KoLetterDrawBk::GetLetter(digit, English);
        for (auto& s : letter->m_LStroke) { Begin(box, s.m_LPntSpline); Lift(0); }
    }
    // How many were read as another digit, and which
    static int WriteAllForms(float height, float seconds, Random& random, std::string& wrong)
    {
        int misread = 0;
        for (std::string glyph : {"0", "1", "1bis", "2quad", "3", "4bis", "4ter", "5", "6", "7", "7bis", "8", "9", "9bis"}) {
            auto strokes = Drawn::Ways(glyph, height, random, 0.5f);
            float length = 0;
            for (auto& s : strokes) length += MathUtil::GetLength(s);
            // The speed is chosen so that all strokes together take the given seconds, lifting
            // aside.
            for (auto& s : strokes) WriteSlowly(1, s, length / seconds);
            int found = Box(1).GetNumFound();
            // The first character of a glyph's name is its digit, so 7bis has to read as 7. A
            // glyph in which nothing is found counts as misread too.
            if (found != glyph[0] - '0') { ++misread; wrong += " " + glyph + " is " + std::to_string(found); }
            Pad().Reset();
        }
        return misread;
    }
    // From box 2 down to box 0, as the number is read: hundreds, tens, ones. A dot stands for a
    // box without a digit.
    static std::string Digits() { std::string all; for (int i : {2, 1, 0}) all += Box(i).GetNumFound() < 0 ? "." : std::to_string(Box(i).GetNumFound()); return all; }
    static size_t Dots() { return Find("Write/AllParticle")->Children().size(); }
};
TEST_F(WritingTest, DigitsUpToTheLastBoxAreSpokenAndDropAsBalls)
{
    Write(1, 1);
    Engine::Step(120);
    EXPECT_EQ(Digits(), ".1.");
    EXPECT_EQ(World(), "");
    Sound::TakeBegun();
    Write(0, 2);
    EXPECT_EQ(Digits(), ".12");
    Write(2, 3);                                           // too late: the number is being made
    Engine::Step(100);
    EXPECT_EQ(Digits(), "...");
    EXPECT_EQ(World(), "(12)");
    EXPECT_EQ(Spoken(), "12 ");

    Write(0, 0);
    // The lone 0 was written first but is spoken only once the sum is under way, and so cuts off
    // the 3 and the 10. It drops no ball.
    Voice::Say({"7", "PLUS", "3", "10"}, Voice::Option::WIN);         // it ends the sum before it
    Engine::Step(240);
    EXPECT_EQ(Spoken(), "7 LIAISON PLUS 0 ");
    EXPECT_EQ(World(), "(12)");
}
TEST_F(WritingTest, SlowAndHastyHandsAreRead)
{
    Random random(5);
    for (float seconds : {0.4f, 1.f, 2.f, 3.f, 5.f, 7.f, 9.f}) {
        std::string wrong;
        int misread = 0;
        for (int i = 0; i < 3; ++i) misread += WriteAllForms(2.2f, seconds, random, wrong);
        EXPECT_LE(misread, 2) << "of 42, " << seconds << " s:" << wrong;
    }
}
TEST_F(WritingTest, SmallDigitsAreReadAsWellAsLargeOnes)
{
    Random random(6);
    for (float height : {0.7f, 1.1f, 1.7f, 2.5f}) {
        std::string wrong;
        int misread = 0;
        for (float seconds : {1.f, 2.f, 5.f}) misread += WriteAllForms(height, seconds, random, wrong);
        EXPECT_LE(misread, 2) << "of 42, " << height << " high:" << wrong;
    }
}
TEST_F(WritingTest, AThumbAtTheEdgeDoesNotDisturb)
{
    // Wildness 0 takes away every bend and shake, so the shared generator has no influence on the
    // shape.
    auto eight = Drawn::Ways("8", 2.2f, Random::Shared(), 0)[0];
    auto half = eight.begin() + int(eight.size() / 2);
    for (bool thumbFirst : {true, false}) {
        if (thumbFirst) Press(1, Middle(1) + Vector2{-0.9f, -1});
        Press(0, Middle(1) + eight[0]);
        for (auto p = eight.begin(); p != eight.end(); ++p) {
            if (p == half && !thumbFirst) Press(1, Middle(1) + Vector2{-0.9f, -1});
            Input::MoveFinger(0, Pixels(Middle(1) + *p));
            Engine::Step(3);
        }
        Lift(0);
        Engine::Step(2);
        EXPECT_EQ(Digits(), ".8.") << thumbFirst;          // while the thumb still lies there
        Lift(1);
        Pad().Reset();
    }
}
TEST_F(WritingTest, WhateverElseIsTouchedMeanwhileNothingBreaks)
{
    auto four = KoLetterDrawBk::GetLetter(4, English)->m_LStroke[0].m_LPntSpline;
    Begin(1, four);
    EXPECT_GT(Dots(), 10u);
    Press(1, Middle(2));                                   // another box takes over: these strokes go
    Engine::Step(5);
    Lift(1);
    Engine::Step(20);
    Lift(0);
    EXPECT_EQ(Dots(), 0u);

    Begin(1, four);                                        // the pad is emptied under the finger
    Pad().Reset();
    // The finger is still down during these frames and must not leave new dots on the emptied pad.
    Engine::Step(20);
    Lift(0);
    EXPECT_EQ(Dots(), 0u);

    Write(1, 7);
    EXPECT_EQ(Digits(), ".7.");
    Press(0, Middle(1));                                   // a tap takes the digit away, though the finger slips
    Move(0, Middle(1), Middle(1) - Vector2{0, 0.4f}, 5);
    Lift(0);
    Engine::Step();
    EXPECT_EQ(Digits() + std::to_string(Dots()), "...0");
}
