/*
 * Loads the prefabs from the content and checks that they have the parts and values other code
 * relies on. The first test opens the block and ball templates by folder and compares the item
 * inside with its path; the second makes sure that effects, world parts and materials can be read
 * at all.
 */
#include "creatures/items/BT_Generic_Item.h"
#include "engine/drawing/Movie.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
class TemplatesTest : public EngineTest {};

TEST_F(TemplatesTest, EveryCreatureIsMadeOfWhatTheRulesLookFor)
{
    int creatures = 0;
    for (std::string folder : {"Prefab/Block/", "Prefab/Ball/"})
        for (std::string worth : {"1", "10", "100", "1000"})
            for (auto& path : Content::PathsIn(folder + worth)) {
                // Left out of both the checks and the count of 80.
                if (path.ends_with("FakeBlock1")) continue;
                auto t = Content::Load<Template>(path);
                ASSERT_TRUE(t) << path;
                auto* item = t->root->Below<BT_Generic_Item>(true);
                ASSERT_TRUE(item) << path;
                // The folder gives the worth of one unit: under "100" an item must have m_TenPow
                // 2, as 10 to the power of 2 is 100.
                EXPECT_EQ(std::pow(10, item->m_TenPow), std::stoi(worth)) << path;
                EXPECT_TRUE(path.ends_with(std::to_string(item->m_Value))) << path;
                EXPECT_TRUE(item->object().Child("Shadow") && item->object().Get<Collider>() && item->object().Get<Body>()) << path;
                auto* movie = item->object().Below<Movie>(true);
                // The name of the movie's object doubles as the content path of its pictures.
                EXPECT_TRUE(movie && Content::Load<MovieData>(movie->object().Name())) << path;
                ++creatures;
            }
    // Without a fixed count, folders that come back empty would pass, since the loops would check
    // nothing.
    EXPECT_EQ(creatures, 80);
}
TEST_F(TemplatesTest, EffectsRead)
{
    for (std::string folder : {"Prefab/FX", "Prefab/Blob", "Prefab/Block/1", "Prefab/Ball", "Prefab/World", "Slice", "2D/Particules"})
        for (auto& path : Content::PathsIn(folder)) EXPECT_TRUE(path.ends_with("States") || Content::Load<Template>(path)) << path;
    for (auto* path : {"Prefab/Fire", "Prefab/FXNoEat", "Prefab/FXSnapPlusPrefab", "Osmose/Ball_Fire_Controller", "Prefab/Hand", "Scenes/BlockWorld"}) EXPECT_TRUE(Content::Load<Template>(path)) << path;
    for (auto& path : Content::PathsIn("NoEat/Materials")) EXPECT_TRUE(Content::Load<Material>(path)) << path;
}
