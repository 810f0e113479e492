/*
 * Tries the scenes that developers open on their own: the parent gate, the configuration screen
 * and the children's screen. Each test loads one scene, steps frames until it stands and reads the
 * widgets; two of them also tap buttons with a simulated finger. The gate's answer is worked out
 * from the instruction's text, as a grown-up would do it.
 */
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/ParentGateController.h"
#include "family/profiles/GameProfileViews.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"

using namespace Tamboro::Family;

// What stands on the developers' screens
struct TestersTest : EngineTest {
    void SetUp() override
    {
        EngineTest::SetUp();
        Content::AddFolder(SourceFolder() / "tools/assets");
    }
    // Finger down and finger up get four frames each, so that press and release are seen in
    // different frames.
    static void Tap(const Ref<Button>& button)
    {
        Input::PressFinger(0, button->Pixels().Centre());
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(4);
    }
    static void Tap(const char* name) { Tap(Find(name)->Get<Button>()); }
};

TEST_F(TestersTest, OneButtonHasTheColourAndTheShape)
{
    LoadScene("ParentGate");
    Engine::Step(60);
    auto* gate = FindFirst<ParentGateView>();
    auto& passed = Find("Passed")->Get<TextWidget>()->text;
    for (int round = 1; round <= 3; ++round) {
        // The instruction is put in small letters and the labels are not, so the labels have to be
        // written small. The text is read at each call, so the test also holds for a new question.
        auto fits = [&](ParentGateButton& b) {
            auto label = [](auto& list, auto same) { return "<b>" + std::ranges::find_if(list, same)->label.Text() + "</b>"; };
            auto colour = label(gate->colors, [&](auto& c) { return c.color == b.Color(); }), shape = label(gate->shapes, [&](auto& s) { return s.shape == b.Shape(); });
            auto words = gate->instruction->text;
            std::ranges::transform(words, words.begin(), [](char c) { return char(std::tolower(c)); });
            return words.find(colour) != std::string::npos && words.find(shape) != std::string::npos;
        };
        EXPECT_EQ(std::ranges::count_if(gate->buttons, [&](auto& b) { return fits(*b); }), 1);
        // The wrong button comes first and must leave the count alone: empty in round 1, still 1
        // in round 2. The right one is searched afterwards, in case the question has changed.
        Tap((*std::ranges::find_if(gate->buttons, [&](auto& b) { return !fits(*b); }))->button);
        EXPECT_EQ(passed, round == 1 ? "" : std::to_string(round - 1));
        Tap((*std::ranges::find_if(gate->buttons, [&](auto& b) { return fits(*b); }))->button);
        Engine::Step(5);
        EXPECT_EQ(passed, std::to_string(round));
        Engine::Step(90);
    }
}
// What testers choose stands before the family layer is made
TEST_F(TestersTest, TheFamilyBeginsAsTestersWant)
{
    LoadScene("TamboroFamilyTestConfiguration");
    Engine::Step(30);
    EXPECT_FALSE(TamboroFamilyManager::Instance);
    Tap("backendDomains");
    Tap("backendDomains");
    Tap("androidBrowserSetting");
    Tap("androidBrowserSetting");
    Tap("startButton");
    Engine::Step(200);
    // Stops the test here, since the next line dereferences the instance.
    ASSERT_TRUE(TamboroFamilyManager::Instance);
    auto& backend = *TamboroFamilyManager::Instance->BackendSettings();
    EXPECT_EQ(backend.backendEnvironment, BackendEnvironment::stage);
    EXPECT_EQ(backend.oauthSettings->androidBrowserSettings, Nimbal::Backend::OAuth::AndroidBrowserSettings::Fullscreen);
    EXPECT_EQ(Scenes::Active()->name, "ScIntroMarket");
}
TEST_F(TestersTest, TheChildrensScreenNeedsNoAccount)
{
    LoadScene("FamilyChildren");
    Engine::Step(60);
    std::string names;
    // One string checks the order and the number of the children together.
    for (auto* child : FindAll<TamboroFamily::Profiles::View::GameProfileButton>()) names += child->Profile().nickname + " ";
    EXPECT_EQ(names, "Mia Emil ");
}
