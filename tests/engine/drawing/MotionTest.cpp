/*
 * Runs a small state machine frame by frame and checks which state it is in, when its clips call
 * methods and what their tracks move. The fixture builds three states on an inactive object, and
 * the tests go on changing them through the shared data before SetActive(true) sets them going.
 * Calls from clips reach Listener by method name and leave their numbers in one string, so order
 * and count are compared together.
 */
#include "engine/drawing/Animator.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Movie.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"
#include "support/EngineTest.h"

struct Listener : Component {
    // The number is noted before Play, so a 9 is on record although it leaves the state whose clip
    // is just calling.
    void Hear(int n) { heard += std::to_string(n); if (n == 9) object().Get<Animator>()->Play("three"); }
    std::string heard;
};
DESCRIBE(Listener, Component) { METHOD(Hear) }

class MotionTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        auto* o = new SceneObject("Dragon", nullptr, false);
        o->Add<Listener>();
        animator = o->Add<Animator>();
        data = animator->states = std::make_shared<AnimatorData>();
        data->triggers = {"go"};
        for (auto name : {"one", "two", "three"}) data->states.emplace_back().name = name;
        for (auto& s : data->states) s.clip.length = 0.5f;
        // Only "one" has a way out here, and it needs "go"; a test adds the others it wants.
        data->states[0].next = {{"two", {{"go", 1, false}}, false}};
    }
    std::string Frames(int n)                              // the state in each
    {
        std::string s;
        for (; n > 0; --n) { Engine::Step(); s += animator->Current() + " "; }
        return s;
    }
    const std::string& Heard() { return animator->object().Get<Listener>()->heard; }
    Ref<Animator> animator;
    std::shared_ptr<AnimatorData> data;
};

TEST_F(MotionTest, ATriggerWaitsAndEveryStateIsSeen)
{
    data->states[1].next = {{"three", {}, false}};         // goes on at once
    animator->Trigger("go");
    animator->object().SetActive(true);
    // The trigger was set while the object was inactive and still counts; GetBool then shows that
    // the change of state used it up.
    EXPECT_EQ(Frames(4), "one two two three ");
    EXPECT_FALSE(animator->GetBool("go"));
    animator->SetInt("worth", 10);
    animator->object().SetActive(false);
    animator->object().SetActive(true);                    // begins anew and keeps its parameters
    EXPECT_EQ(Frames(3), "one one one ");
    EXPECT_EQ(animator->GetInt("worth"), 10);
}
TEST_F(MotionTest, ClipsCallOnceAtTheirTimesEvenAtTheirEnd)
{
    auto& clip = data->states[0].clip;
    clip.calls = {{0, "", "Hear", 1}, {0.25f, "", "Hear", 2}, {0.5f, "", "Hear", 3}};
    data->states[0].next = {{"two", {}, true}};
    animator->object().SetActive(true);
    Engine::Step(60);
    EXPECT_EQ(Heard(), "123");
    EXPECT_EQ(animator->Current(), "two");
    data->states[1].clip = clip;
    data->states[1].clip.loops = true;
    data->states[1].clip.calls = {{0, "", "Hear", 4}};
    animator->Play("two");
    Engine::Step(80);
    // 80 frames are 1.33 s, so the clip of 0.5 s begins at 0, 0.5 and 1 s: three times a 4.
    EXPECT_EQ(Heard(), "123444");
}
TEST_F(MotionTest, ACalledMethodMayEnterAnotherState)
{
    data->states[0].clip.calls = {{0.25f, "", "Hear", 9}};
    animator->object().SetActive(true);
    for (int i = 0; i < 60 && animator->IsIn("one"); ++i) Engine::Step();
    EXPECT_EQ(animator->Current(), "three");
    // The loop stops in the very frame of the call, so "three" must begin at 0 and take over
    // nothing of that frame's time.
    EXPECT_EQ(animator->CurrentTime(), 0);
}
TEST_F(MotionTest, MovesWhatATrackNames)
{
    auto& clip = data->states[0].clip;
    (new SceneObject("Arm", &animator->object()))->SetLocalPosition({0, 3, 0});
    clip.tracks = {{"Arm", "x", {{0, 0}, {0.5f, 4}}, true}, {"", "Animator.speed", {{0, 1}, {0.5f, 1}}, true}};
    animator->object().SetActive(true);
    Engine::Step(15);
    // 15 frames are 0.25 s, half of the clip, and so x is half of 4.
    EXPECT_NEAR(animator->object().Child("Arm")->LocalPosition().x, 2, 0.01);
    SetTimeScale(0);
    Engine::Step(10);
    EXPECT_NEAR(animator->object().Child("Arm")->LocalPosition().x, 2, 0.01);
    SetTimeScale(1);
    Engine::Step(30);
    // 45 frames of running time lie beyond the end at 0.5 s: x stays at its last key, and y, which
    // no track names, keeps its 3.
    EXPECT_EQ(animator->object().Child("Arm")->LocalPosition(), (Vector3{4, 3, 0}));
}
