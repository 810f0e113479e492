/*
 * Plays wild hands on random worlds, each round with fresh rods, balls and a blob, until its
 * actions are used up or Play returns false.
 */
#include "WildHands.h"

class ConservationTest : public WildHands {};
TEST_F(ConservationTest, NothingIsWonOrLost)
{
    // The same seed gives the same worlds, so a failing run can be repeated.
    random.Seed(uint64_t(Setting("MOZZLES_SEED", 1)));
    LoadScene("BlockWorld");
    Engine::Step(60);
    if (auto* home = Find("Home")) home->SetActive(false);      // wild taps would leave the world by it
    auto& factory = NumFactory::Instance();
    // Counts down by 40 a round: the default 400 makes ten worlds.
    for (int actions = Setting("MOZZLES_ACTIONS", 400); actions > 0; actions -= 40) {
        for (auto* item : Items()) item->Destroy(false);
        Camera::Main()->object().SetPosition({0, 6.095f, -50});
        for (int i = 0; i < 7; ++i) factory.Create_Teriblock_LLL(random.Int(1, 11), random.Int(0, 5) ? 0 : 1, {float(i) * 1.5f - 4.5f, 5, 0});
        for (int i = 0; i < 3; ++i) factory.Create(random.Int(1, 400), NumType::BALL, {random.Float(-4, 3), random.Float(4, 11), 0}, false);
        SliceManager::CreateBlob(random.Int(2, 5), random.Int(2, 5), {0, 9, 2});
        if (!Play()) return;
    }
}
