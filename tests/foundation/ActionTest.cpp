/*
 * Checks timing and order in the action system: the easing curves against a table, then series,
 * groups, tweens, sounds and the tutorial hand, run by a manager. The engine is stepped by hand at
 * 60 frames a second, so durations can be counted in frames. Callbacks append to one string, told,
 * which shows both the order and the number of calls. Add begins an action at once, while
 * ToTheEnd, Clear and RemoveAll each end it in a way of their own.
 */
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "foundation/actions/TextAndSound.h"
#include "foundation/actions/TutorialHand.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using enum InterpolateFct::Equations;

// Each curve from 0 to 1 over 1 at 0, 0.2, 0.5, 0.7 and 1, from a table computed apart from the code
static constexpr float Curves[41][5] = {
    {0.00000f, 0.20000f, 0.50000f, 0.70000f, 1.00000f},
    {0.00000f, 0.36000f, 0.75000f, 0.91000f, 1.00000f},
    {0.00000f, 0.04000f, 0.25000f, 0.49000f, 1.00000f},
    {0.00000f, 0.08000f, 0.50000f, 0.82000f, 1.00000f},
    {0.00000f, 0.32000f, 0.50000f, 0.58000f, 1.00000f},
    {0.00000f, 0.75000f, 0.96875f, 0.99219f, 1.00000f},
    {0.00000f, 0.00391f, 0.03125f, 0.12500f, 1.00000f},
    {0.00000f, 0.00781f, 0.50000f, 0.96875f, 1.00000f},
    {0.00000f, 0.46875f, 0.50000f, 0.50781f, 1.00000f},
    {0.00000f, 0.48800f, 0.87500f, 0.97300f, 1.00000f},
    {0.00000f, 0.00800f, 0.12500f, 0.34300f, 1.00000f},
    {0.00000f, 0.03200f, 0.50000f, 0.89200f, 1.00000f},
    {0.00000f, 0.39200f, 0.50000f, 0.53200f, 1.00000f},
    {0.00000f, 0.59040f, 0.93750f, 0.99190f, 1.00000f},
    {0.00000f, 0.00160f, 0.06250f, 0.24010f, 1.00000f},
    {0.00000f, 0.01280f, 0.50000f, 0.93520f, 1.00000f},
    {0.00000f, 0.43520f, 0.50000f, 0.51280f, 1.00000f},
    {0.00000f, 0.67232f, 0.96875f, 0.99757f, 1.00000f},
    {0.00000f, 0.00032f, 0.03125f, 0.16807f, 1.00000f},
    {0.00000f, 0.00512f, 0.50000f, 0.96112f, 1.00000f},
    {0.00000f, 0.46112f, 0.50000f, 0.50512f, 1.00000f},
    {0.00000f, 0.60000f, 0.86603f, 0.95394f, 1.00000f},
    {0.00000f, 0.02020f, 0.13397f, 0.28586f, 1.00000f},
    {0.00000f, 0.04174f, 0.50000f, 0.90000f, 1.00000f},
    {0.00000f, 0.40000f, 0.50000f, 0.54174f, 1.00000f},
    {0.00000f, 0.30902f, 0.70711f, 0.89101f, 1.00000f},
    {0.00000f, 0.04894f, 0.29289f, 0.54601f, 1.00000f},
    {0.00000f, 0.29389f, 0.50000f, 0.59549f, 1.00000f},
    {0.00000f, 0.29389f, 0.50000f, 0.59549f, 1.00000f},
    {0.00000f, 1.12500f, 1.01562f, 1.00391f, 1.00000f},
    {-0.00049f, -0.00195f, -0.01563f, 0.12500f, 1.00000f},
    {0.00008f, -0.00391f, 0.50000f, 0.97606f, 1.00000f},
    {0.00000f, 0.51562f, 0.49976f, 0.50781f, 1.00000f},
    {0.00000f, 0.30250f, 0.76562f, 0.93063f, 1.00000f},
    {0.00000f, 0.06000f, 0.23438f, 0.31937f, 1.00000f},
    {0.00000f, 0.11375f, 0.50000f, 0.95500f, 1.00000f},
    {0.00000f, 0.45500f, 0.50000f, 0.61375f, 1.00000f},
    {0.00000f, 0.70580f, 1.08770f, 1.08020f, 1.00000f},
    {-0.00000f, -0.04645f, -0.08770f, 0.09287f, 1.00000f},
    {-0.00000f, -0.09256f, 0.50000f, 1.07883f, 1.00000f},
    {0.00000f, 0.51451f, 0.50000f, 0.45032f, 1.00000f}};
// A row's number is the value of Equations, so the table must keep the order of the enum. Not
// every curve begins at exactly 0: row 30 starts at -0.00049.
TEST(EasingTest, EveryCurveRunsAsPublished)
{
    const float at[] = {0, 0.2f, 0.5f, 0.7f, 1};
    for (int curve = 0; curve < 41; ++curve) for (int i = 0; i < 5; ++i) {
        EXPECT_NEAR(InterpolateFct::Interpol(InterpolateFct::Equations(curve), at[i], 0, 1, 1), Curves[curve][i], 2e-5) << "curve " << curve << " at " << at[i];
        // The arguments are time, start, change and duration, so -2 is a change and not an end.
        // For curve 1 at 0.2 the time is 0.8 of 4, the curve gives 0.36 and the result is 3 - 0.72
        // = 2.28. The change also doubles the rounding error, hence the wider tolerance.
        EXPECT_NEAR(InterpolateFct::Interpol(InterpolateFct::Equations(curve), at[i] * 4, 3, -2, 4), 3 - 2 * Curves[curve][i], 5e-5) << "curve " << curve << " at " << at[i];
    }
    // A number past the last curve gives 0, not the start value 7.
    EXPECT_EQ(InterpolateFct::Interpol(InterpolateFct::Equations(41), 0.5f, 7, 1, 1), 0);
}

struct ActionTest : EngineTest {
    ActionMgr manager;
    std::string told;
    // The text is kept as a pointer, so it has to outlive the action, as literals do.
    Action Tell(const char* what) { return ActionDelegate::AtStart([this, what] { told += what; }); }
    int Run()                                              // frames until all is over
    {
        int frames = 0;
        // The engine steps before the manager updates, so each update sees a later time. The limit
        // of 600 ends the run even if an action never does.
        for (; manager.GetNbAction() > 0 && frames < 600; ++frames) { Engine::Step(); manager.Update(); }
        return frames;
    }
};
TEST_F(ActionTest, ASeriesRunsInItsOrder)
{
    manager.Start();
    float value = 0;
    auto tween = std::make_shared<ActionInterpolate>(QuadEaseOut, 0.0f, 10.0f, 0.5f);
    tween->m_UpdateValue += [&] { value = tween->GetValue(); };
    auto both = std::make_shared<ActionParallel>();
    both->AddAction(Tell("c"));
    both->AddAction(Tell("d"));
    auto series = std::make_shared<ActionSerie>();
    // The tween and the wait take half a second each, 30 frames and 30; the tolerance below leaves
    // room for passing from one action to the next.
    for (auto& a : {Tell("a"), Action(tween), Tell("b"), Action(std::make_shared<ActionWait>(0.5f)), Action(both), Tell("e")}) series->AddAction(a);
    manager.Add(series);
    EXPECT_EQ(told, "a");                                  // inside the call
    int frames = Run();
    EXPECT_EQ(told, "abcde");
    EXPECT_EQ(value, 10);
    EXPECT_NEAR(frames, 60, 8);
    told.clear();
    series = std::make_shared<ActionSerie>();
    for (auto& a : {Action(std::make_shared<ActionWait>(9.0f)), Tell("x"), Tell("y")}) series->AddAction(a);
    manager.Add(series);
    manager.ToTheEnd();                                    // callbacks that never began come too
    EXPECT_EQ(told, "xy");
    Run();
    manager.Add(std::make_shared<ActionWait>(9.0f));
    manager.Clear();
    EXPECT_EQ(manager.GetNbAction(), 0);
}
TEST_F(ActionTest, EndsAreToldAsCallersExpect)
{
    auto tween = [&] {
        auto t = std::make_shared<ActionInterpolate>(Linear, 0.0f, 10.0f, 1.0f);
        // The tween is captured as a plain pointer: a shared one, held by the tween's own
        // callback, would keep it alive for ever. Values are told times ten, so 2.5 reads 25.
        t->m_UpdateValue += [this, t = t.get()] { told += std::to_string(int(std::lround(t->GetValue() * 10))) + " "; };
        return t;
    };
    auto group = [](std::initializer_list<Action> all) { auto p = std::make_shared<ActionParallel>(); for (auto& a : all) p->AddAction(a); return p; };
    auto series = [](std::initializer_list<Action> all) { auto s = std::make_shared<ActionSerie>(); for (auto& a : all) s->AddAction(a); return s; };
    auto looping = series({tween()});
    looping->m_IsLooping = true;
    auto together = group({tween()});
    // Time counts and not the number of updates: a tween of 60 frames stands at 25 after 15, at 50
    // after 30 and at its end after 61. The single last frame shows whether the end is told again.
    auto run = [&] { for (int frames : {15, 15, 31, 1}) { Engine::Step(frames); manager.Update(); } };
    auto clear = [&] { manager.Clear(); };
    auto end = [&] { manager.ToTheEnd(); };
    // Both group rows hold the same action, and the second needs it to have run already, so their
    // order matters. The loop's last 2 is one frame of the new round: 10 / 60 is 0.167, which
    // times ten rounds to 2.
    const struct { const char* what; Action action; std::function<void()> then; const char* told; int left; } cases[] = {
        {"a tween tells its end twice", tween(), run, "25 50 100 100 ", 0},
        {"in a group once", together, run, "25 50 100 ", 0},
        {"a group that ran once ends at once", together, run, "", 0},
        {"a loop begins again a frame later", looping, run, "25 50 100 100 2 ", 1},
        {"cleared, a tween jumps to its end", tween(), clear, "100 ", 0},
        {"and a series loses what was to come", series({tween(), Tell("x")}), clear, "", 0},
        {"aborted, all of it comes in order", series({Tell("a "), tween(), group({tween(), Tell("b ")}), Tell("c")}), end, "a 100 100 b c", 0}};
    for (auto& c : cases) {
        // Otherwise the looping action would go on into the next case.
        manager.RemoveAll();
        told.clear();
        manager.Add(c.action);
        c.then();
        EXPECT_EQ(told, c.told) << c.what;
        EXPECT_EQ(manager.GetNbAction(), c.left) << c.what;
    }
}
TEST_F(ActionTest, WhatWasAbortedTakesNothingElseAlong)
{
    auto wait = [] { return std::make_shared<ActionWait>(9.0f); };
    manager.Add(wait());
    manager.ToTheEnd();
    // No update comes between, so an aborted action must not be remembered by its address alone,
    // or the new one in the same place would be removed for it.
    manager.Add(wait());                                   // may lie where the first one lay
    manager.Update();
    EXPECT_EQ(manager.GetNbAction(), 1);
    auto kept = wait();
    { ActionMgr other; other.Add(kept); other.RemoveAll(); }
    // The action outlives its manager, so after RemoveAll it must no longer reach for it.
    kept->Abort();                                         // its manager is gone
    EXPECT_TRUE(kept->IsAborted());
}
TEST_F(ActionTest, SoundsEndWithTheirActionAndMusicFollowsThePreference)
{
    (new SceneObject("Camera"))->Add<Camera>();
    auto sound = std::make_shared<ActionPlaySound>("Test/Beep", 1.0f, 0.3f);
    manager.Add(sound);
    auto clip = Content::Load<Clip>("Test/Beep");
    ASSERT_NE(clip, nullptr);
    EXPECT_NEAR(Run(), (0.3f + clip->Length()) * 60, 4);
    Engine::Step();
    EXPECT_FALSE(sound->m_SoundSource);
    auto missing = std::make_shared<ActionPlaySound>("Test/None", 1.0f, 0.0f);
    manager.Add(missing);
    // Without a clip the action has to end by itself, or a series would stand still at it.
    EXPECT_LE(Run(), 4);

    auto preferences = std::make_shared<MusicPreference>();
    preferences->musicVolume = 0.5f;
    SoundMgr::Initialize(preferences);
    // The volume is the preference times the piece's own: 0.5 times 0.8 is 0.4, and with 1 it
    // becomes 0.5.
    EXPECT_FLOAT_EQ(SoundMgr::PlayMusic("Test/Beep", 0.8f)->volume, 0.4f);
    SoundMgr::ChangeSpecificMusicVolume(1);
    EXPECT_FLOAT_EQ(SoundMgr::m_MusicAudio->volume, 0.5f);
    SoundMgr::StopMusic();
    // A second stop finds no music playing and has to pass quietly.
    SoundMgr::StopMusic();
    Engine::Step();
    EXPECT_TRUE(FindAll<SoundSource>().empty() && FindAll<TimedAutodestroy>(true).empty());
    Ref<SoundSource> effect = SoundMgr::PlaySoundOnCam("Test/Beep", 1);
    // The source outlasts its clip a little: it is still there at 1.1 times the length and gone by
    // about 1.3.
    Engine::Step(int(clip->Length() * 1.1f * 60));
    EXPECT_TRUE(effect);
    Engine::Step(int(clip->Length() * 0.2f * 60) + 3);
    EXPECT_FALSE(effect);
}
TEST_F(ActionTest, TheHandShowsWhatToDo)
{
    auto* hand = Copy(Content::Load<Template>("Prefab/Hand"), Vector3{0, 0, 0});
    auto series = std::make_shared<ActionSerie>();
    series->AddAction(std::make_shared<ActionTutoAD>(hand, true));
    series->AddAction(std::make_shared<ActionWait>(0.6f));
    series->AddAction(std::make_shared<ActionTutoMove>(hand, Vector3{3, 4, 0}, 0.5f));             // one second
    series->AddAction(std::make_shared<ActionTutoClic>(hand));
    series->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, true));
    series->AddAction(std::make_shared<ActionTutoMove>(hand, Vector3{3, 4, 0}, Vector3{0, 4, 0}));
    series->AddAction(std::make_shared<ActionTutoClicDownUp>(hand, false));
    series->AddAction(std::make_shared<ActionTutoAD>(hand, false));
    manager.Add(series);
    EXPECT_NEAR(Run(), 150, 25);
    EXPECT_EQ(hand->Position().XY(), (Vector2{0, 4}));
    // The last action may end before the animation does, so the Animator gets 40 more frames to
    // reach Invisible.
    Engine::Step(40);
    EXPECT_TRUE(hand->Get<Animator>()->IsIn("Invisible"));
}
