/*
 * Plays the practice level through the engine's input, with a simulated finger that drags number
 * cards from the deck to the receptor on the table. The fixture loads the scene and taps its way
 * into a level, so a test starts at the first sum. Helpers read the wanted number and the card
 * positions from the live scene, and time passes only through Engine::Step. They must therefore
 * run in order: read positions, drag, then wait for the next sum before asking for the next
 * number.
 */
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "foundation/sound/SoundMgr.h"
#include "modes/practice/Practice.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;

// The shipped card table, played by a finger
class PracticeTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Begin();
    }
    static void Begin()
    {
        LoadScene("ScPractice");
        Engine::Step(30);
        Tap({-4.7f, -6.7f});
        Engine::Step(10);
    }
    // Positions are projected through the current main camera, so the scene has to be loaded
    // before any finger moves.
    static Vector2 Pixels(Vector3 at) { return Camera::Main()->WorldToScreen(at).XY(); }
    static void Tap(Vector3 at) { Drag(at, at); }
    static void Drag(Vector3 from, Vector3 to)
    {
        Input::PressFinger(0, Pixels(from));
        Engine::Step(3);
        // The fifteenth move has the factor 15/15 = 1 and so ends on the target itself. When both
        // ends are equal there is no move at all, which makes a tap.
        for (int i = 1; i <= 15 && !(from == to); ++i) { Input::MoveFinger(0, Pixels(from + (to - from) * (float(i) / 15))); Engine::Step(); }
        Engine::Step(2);
        Input::LiftFinger(0);
        Engine::Step(6);
    }
    static PracticeAddition& Level() { return *Practice::Instance->practiceAddition; }
    static Vector3 SlotAt() { return Practice::Instance->m_table->Child("receptor")->Position(); }
    static int Wanted() { return Practice::Instance->m_table->Child("receptor")->Get<ReceptorCardScript>()->m_NeededNumb; }
    // Returns the origin when the deck holds no card of that value, so a drag from there would
    // take hold of nothing useful.
    static Vector3 CardOf(int value)                       // where a finger takes it: its lowest cell
    {
        for (auto* card : Practice::Instance->m_deck->Children()) if (card->Below<PracticeCard>()->value == value) return card->Position();
        return {};
    }
    static void UntilNextSum()
    {
        // The step number alone is not enough: the substep must have come round too, or the new
        // receptor could not be read yet. Leaving the level also ends the wait, as after the last
        // life. The old step is read on entry, so call this before the step has changed.
        for (int step = Level().step, i = 0; i < 1500 && (Level().step == step || Level().substep != PracticeAddition::substepEnum::step) && Practice::Instance->state == Practice::stateEnum::level; ++i) Engine::Step();
    }
    static void Answer(bool right)
    {
        // A wrong answer is the wanted number plus one: if 4 is wanted, !right adds 1 and the 5 is
        // dragged.
        Drag(CardOf(Wanted() + !right), SlotAt());
        UntilNextSum();
    }
};

TEST_F(PracticeTest, FifteenRightCardsOpenTheNextLevel)
{
    for (int i = 0; i < 15; ++i) {
        ASSERT_EQ(Level().step, i);
        Answer(true);
        EXPECT_EQ(Level().nbCorrectAnswer, i + 1);
    }
    for (int i = 0; i < 600 && Practice::Instance->state == Practice::stateEnum::level; ++i) Engine::Step();
    EXPECT_EQ(Practice::Instance->maxReachedLevel, 2);
    Engine::Step(5);
    EXPECT_TRUE(Find("Level 2")->IsActiveInTree());
    EXPECT_FALSE(Find("Level 3")->IsActiveInTree());
}
TEST_F(PracticeTest, ALevelBeginsAndEndsWithMusicAsLoudAsParentsAllow)
{
    auto parents = std::make_shared<MusicPreference>();
    SoundMgr::Initialize(parents);
    for (float volume : {0.4f, 0.01f, 0.0f}) {
        parents->musicVolume = volume;
        Begin();
        EXPECT_EQ(Find("Sound : Samba7")->Get<SoundSource>()->volume, volume);
        // The opening sound goes away first, so that the next Find can only meet the one played at
        // the end.
        Destroy(Find("Sound : Samba7"));
        Level().step = 15;                                 // all cards are right
        Engine::Step(10);
        EXPECT_EQ(Find("Sound : Samba7")->Get<SoundSource>()->volume, volume);
    }
}
TEST_F(PracticeTest, TwoWrongCardsEndIt)
{
    Answer(false);
    EXPECT_EQ(Level().step, 1);
    EXPECT_EQ(Practice::Instance->m_lifes->Children().size(), 1u);
    // Five right answers take the step from 1 to 6, where the second mistake follows.
    for (int i = 1; i < 6; ++i) Answer(true);              // through the rows of rods
    Answer(false);                                         // of balls: they turn into rods to show it
    for (int i = 0; i < 600 && Practice::Instance->state == Practice::stateEnum::level; ++i) Engine::Step();
    Engine::Step(2);
    EXPECT_EQ(Practice::Instance->state, Practice::stateEnum::hub);
    EXPECT_EQ(Practice::Instance->maxReachedLevel, 1);
}
TEST_F(PracticeTest, WhoLeftInTheMiddleFindsAWorkingTable)
{
    Begin();
    // From here until the next sum there is no receptor, so Wanted() and SlotAt() must not be
    // called in between.
    Drag(CardOf(Wanted() + 1), SlotAt());
    EXPECT_EQ(FindFirst<ReceptorCardScript>(), nullptr);   // it would hold the card that shows the way
    UntilNextSum();
    EXPECT_EQ(Level().step, 1);
}
TEST_F(PracticeTest, ACardBesideThePlaceAndAFingerOnATermChangeNothing)
{
    auto from = CardOf(Wanted());
    Drag(from, from + Vector3{0, -3, 0});
    EXPECT_EQ(CardOf(Wanted()), from);
    auto* term = Practice::Instance->m_table->Child("firstN");
    auto lay = term->Position();
    Drag(lay, SlotAt());
    EXPECT_EQ(term->Position(), lay);
    EXPECT_EQ(Level().result, PracticeAddition::resultEnum::none);
    EXPECT_EQ(Level().step, 0);
}
