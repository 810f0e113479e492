/*
 * Checks the shelf of things that can be unlocked: which buttons open, how the view rises to it
 * and comes down again, and what a saved state restores. The fixture loads the shelf scene and
 * steps it for half a second before the tests use its static Instance pointers. Height() reads the
 * camera, so the tests tell an open shelf from a closed one by where the view is.
 */
#include "creatures/designs/DesignFactories.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "menus/shelf/BT_Progression.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Core;

class ShelfTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("Shelf");
        Engine::Step(30);
    }
    static ProgressionDisplayer& Shelf() { return *ProgressionDisplayer::Instance; }
    static int Buttons() { return int(FindAll<BT::BT_Inventory_Item>().size()); }
    static float Height() { return Camera::Main()->object().Position().y; }
};
TEST_F(ShelfTest, SomethingNewFliesToTheShelfWhichOpensAndCloses)
{
    float before = Height();
    Find("Next thing")->Get<BT::BT_UnlockNext>()->PointerDown();
    // The button has just opened 0, so unlocking it again reports false. So does 40, as the forty
    // buttons are numbered 0 to 39.
    EXPECT_FALSE(Shelf().Unlock(0));
    EXPECT_FALSE(Shelf().Unlock(40));
    EXPECT_FALSE(Shelf().m_LBTProgression[0]->IsLocked);
    EXPECT_TRUE(Shelf().m_LBTProgression[1]->IsLocked);
    Engine::Step(160);                                     // two seconds of flight, then the view goes up
    EXPECT_FLOAT_EQ(Height(), 33);
    Engine::Step(150);
    EXPECT_FLOAT_EQ(Height(), before);
    EXPECT_FALSE(FindFirst<AnimUnlock>());
}
// The view takes a moment to come down: what happens meanwhile doesn't leave it in the air
TEST_F(ShelfTest, TheViewComesDownToTheWorldWhateverHappensOnItsWay)
{
    auto& shelf = *BT::BT_Progression::Instance;
    float before = Height();
    for (bool again : {true, false}) {
        shelf.Open();
        Engine::Step(30);
        Input::PressKey(Key::Escape);
        Engine::Step(5);
        Input::LiftKey(Key::Escape);
        ASSERT_FALSE(shelf.isOpen);
        if (again) shelf.ShowNew();                        // a new thing arrives
        else shelf.SetViewBelow({0, before + 2, -10}, 9);  // a new lesson needs more room
        Engine::Step(30);
        shelf.Close();
        Engine::Step(30);
        // SetViewBelow changes the view to which the shelf returns, so the second round ends 2
        // higher than the first.
        EXPECT_FLOAT_EQ(Height(), again ? before : before + 2);
    }
    EXPECT_FLOAT_EQ(Camera::Main()->size, 9);
}
TEST_F(ShelfTest, ASavedShelfComesBackWhole)
{
    Shelf().Unlock(2);
    auto saved = Shelf().GetConfig();
    Shelf().Unlock(0);
    FactoryRDesign factory(std::make_shared<Container>());
    // Restoring twice must not double the forty buttons. It also has to lock 0 again, which was
    // opened after the state was saved.
    for (int i = 0; i < 2; ++i) {
        factory.FindOrInstantiate(saved);
        Engine::Step(2);
    }
    EXPECT_EQ(Buttons(), 40);
    EXPECT_TRUE(Shelf().m_LBTProgression[0]->IsLocked);
    EXPECT_FALSE(Shelf().m_LBTProgression[2]->IsLocked);
    EXPECT_TRUE(Shelf().Unlock(0));
    EXPECT_FALSE(Shelf().m_LBTProgression[0]->IsLocked);
}
