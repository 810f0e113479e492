/*
 * Plays the first lessons by touch: the mole must show a gesture until the child has made it, and
 * then the next one, from joining through cutting to scrolling. A second test presses a column
 * whose two buttons take turns.
 */
#include "creatures/BlockWorldTest.h"
#include "levels/tutorials/TutoFirst.h"

using namespace Core::Tuto;

class FirstStepsTest : public BlockWorldTest {
protected:
    // No mole counts as no gesture, but once it is there, the named child must exist.
    static bool Shows(const char* gesture) { auto* o = Find("TrouTaupe(Clone)"); return o && o->Child(std::string("Mole/Stage/") + gesture)->IsActiveInTree(); }
};
TEST_F(FirstStepsTest, TheMoleShowsWhatTheChildHasNotDoneYet)
{
    for (int i : {-1, 1, 3}) NumFactory::Instance().Create(2, NumType::BLOC, {float(i), 1, 0}, false);
    Engine::Step(30);
    (new SceneObject("Tutorial"))->Add<TutoFirst>();
    Engine::Step(120);
    EXPECT_TRUE(Shows("eat"));
    Drag({3, 1}, {1, 1});
    Settle(90);
    EXPECT_FALSE(Shows("eat"));
    Drag({-1, 1}, {1, 1});
    Settle(60 * 6);
    EXPECT_FALSE(Shows("slice"));
    Engine::Step(60 * 3);
    EXPECT_TRUE(Shows("slice"));
    // Both drags ended at x = 1, so the three 2s make a rod of 6 there, and this stroke crosses it
    // at half its height.
    Drag({-0.8f, 3}, {2.8f, 3});
    Settle(60);
    EXPECT_FALSE(Shows("slice"));
    float before = Items().front()->object().Position().x;
    Engine::Step(60 * 7);
    EXPECT_TRUE(Shows("scroll"));
    EXPECT_GT(Items().front()->object().Position().x, before + 1);
    EXPECT_EQ(Find("Max")->Position().x, 20);
}
TEST_F(FirstStepsTest, EachPressOnTheColumnHandsOverToTheOtherButton)
{
    auto* column = new SceneObject("Column");
    auto* closed = (new SceneObject("Closed", column))->Add<Tuto_ColClosed>();
    auto* opened = (new SceneObject("Opened", column))->Add<Tuto_ColOpened>();
    closed->Other = opened;
    opened->Other = closed;
    auto *first = closed->object().Add<BoxCollider>(), *second = opened->object().Add<BoxCollider>();
    second->SetOn(false);
    Engine::Step();
    // Both colliders lie at the same place, so the one that is on decides who gets the press; it
    // must turn itself off and the other on.
    for (bool isOpened : {true, false, true}) {
        Press(0, {});
        Lift(0);
        EXPECT_EQ(second->IsOn(), isOpened);
        EXPECT_EQ(first->IsOn(), !isOpened);
    }
}
