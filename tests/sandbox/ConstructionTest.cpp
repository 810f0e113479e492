#include "engine/content/Content.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "sandbox/construction/ConstructionLoader.h"
#include "sandbox/devices/AccessoireStone.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Veltrix::Duvorov::Core::BT;

// The shipped castle, built with the beams of its plan
class ConstructionTest : public EngineTest {
protected:
    static SceneObject* Put(int size, bool upright, float x, float y)
    {
        auto* beam = Copy(Content::Load<Template>("Accessoires/StoneRod_" + std::string(size < 10 ? "0" : "") + std::to_string(size) + "_Movable"), Vector3{x + 3, y + 0.01f, 5});
        beam->Below<AccessoireStone>()->m_IsVertical = upright;
        return beam;
    }
    static bool WinShows() { auto* win = Find("Win"); return win && win->Get<Renderer>()->IsOn() && win->Get<Collider>()->IsOn(); }
};
TEST_F(ConstructionTest, TheLastBeamBringsTheButton)
{
    LoadScene("ScChateau");
    Engine::Step(60);
    for (float side : {-1.0f, 1.0f}) {
        for (float x : {4.5f, 5.5f}) Put(6, true, side * x, 3);
        for (float y : {0.5f, 1.5f, 2.5f}) Put(3, false, side * 2.5f, y);
    }
    Put(8, false, 0, 3.5f);
    for (float side : {-1.0f, 1.0f}) { Put(2, true, side * 1.5f, 5); Put(1, true, side * 3, 4.5f); }
    Put(4, false, 0, 6.5f);
    for (float side : {-1.0f, 1.0f}) Put(3, false, side * 5, 6.5f);
    for (float x : {-6.0f, -4.0f, -1.5f, 1.5f, 4.0f, 6.0f}) Put(1, true, x, 7.5f);
    Engine::Step(120);
    EXPECT_FALSE(WinShows());
    auto* last = Put(1, true, 0, 7.5f);
    Engine::Step(120);
    EXPECT_TRUE(WinShows());

    auto* castle = Find("Castle")->Get<Core::ConstructionLoader>();
    EXPECT_FALSE(castle->IsPositionFilledByStone({2.5f, 7, 0}));
    DestroyNow(last);
    Engine::Step(2);
    EXPECT_TRUE(castle->IsPositionFilledByStone({2.5f, 7, 0}));        // open again
    EXPECT_FALSE(castle->IsConstructionDone());

    Find("Win")->Get<BT_ConstructionWin>()->PointerDown();
    Engine::Step(2);
    EXPECT_EQ(Find("Win"), nullptr);
    EXPECT_TRUE(Find("World")->IsActiveInTree());
    EXPECT_FALSE(Find("Plan")->IsActiveInTree());
    BT_SwitchPlayContruct::Instance->PointerDown();
    EXPECT_TRUE(Find("Plan")->IsActiveInTree());
}
