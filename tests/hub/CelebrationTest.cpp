/*
 * Plays the win celebration and fills the goal bubble without loading a scene: the objects are
 * built by hand and hung together here. The celebration tests step through frames and look at
 * which figures are visible and which sounds have begun, with Kill cutting the show short at
 * different moments. The sound record is emptied by reading it, so the order of the reads matters.
 * The bubble test is independent of time and compares the visible labels for a row of goal
 * strings.
 */
#include "creatures/BlockWorldTest.h"
#include "engine/drawing/Text.h"
#include "hub/AnimMozzleWin.h"
#include "hub/BubbleGoalScript.h"

class CelebrationTest : public BlockWorldTest {
protected:
    static AnimMozzleWin* Celebration()
    {
        auto* win = (new SceneObject("Win"))->Add<AnimMozzleWin>();
        for (auto* anchor : {&win->m_NumLeft, &win->m_NumRight}) {
            *anchor = (new SceneObject("Mozzle"))->Add<GUIAnchor>();
            (*anchor)->camera = Camera::Main();
        }
        win->CleatAnim();
        // Called for its effect alone: what the setup has begun to play is dropped, so later
        // counts start from zero.
        Sound::TakeBegun();
        return win;
    }
    // Taking the record empties it, so sounds that a call doesn't ask for are lost to the next
    // call. Ask for one sound per stretch of frames.
    static int Begun(const std::string& sound)
    {
        int count = 0;
        for (auto& path : Sound::TakeBegun()) count += path.ends_with(sound);
        return count;
    }
};
TEST_F(CelebrationTest, TwoMozzlesCheerAndMusicFollows)
{
    auto* win = Celebration();
    win->ComputeEndAction();
    // The first figure's entry is pinned between two frames: still hidden after 150, visible after
    // 150 + 60 = 210.
    Engine::Step(150);
    EXPECT_FALSE(win->m_NumLeft->object().IsActive());
    Engine::Step(60);
    EXPECT_TRUE(win->m_NumLeft->object().IsActive());
    EXPECT_EQ(win->m_NumLeft->m_ViewportPosition, (Vector3{0.22f, 0.25f, 7.5f}));
    EXPECT_EQ(win->m_NumRight->m_ViewportPosition, (Vector3{0.75f, 0.3f, 7.5f}));
    Engine::Step(900);
    EXPECT_FALSE(win->m_NumRight->object().IsActive());
    ASSERT_TRUE(win->m_SndBoucle);
    EXPECT_EQ(win->m_SndBoucle->volume, 0.3f);
    EXPECT_EQ(Begun("boucleGen"), 1);
    win->Kill();
    Engine::Step(2);
    EXPECT_FALSE(win->m_SndBoucle);
    // The previous count emptied the record, so this closing sound can only have begun since then,
    // through Kill or in the two frames after it.
    EXPECT_EQ(Begun("Mozzles Virgule 2 Full"), 1);
}
TEST_F(CelebrationTest, AKillDuringTheFanfareLeavesSilenceAndNoTraces)
{
    auto* win = Celebration();
    win->ComputeEndAction();
    Engine::Step(60);
    win->Kill();
    Engine::Step(10);
    EXPECT_FALSE(win->m_SndEnd || win->m_SndBoucle || AnimMozzleWin::m_HasBeenKilled || AnimMozzleWin::m_EndAnimHasBeenStarted);
    AnimMozzleWin::m_HasBeenKilled = true;                 // as a scene leaves it that ended in the middle
    win->ComputeEndAction();
    // A flag left over in the static member must not stop the next show, so the loop sound has to
    // be there again at the end.
    Engine::Step(1200);
    EXPECT_TRUE(win->m_SndBoucle);
}
TEST_F(CelebrationTest, TheBubbleNamesAGoal)
{
    auto* o = new SceneObject("Bubble");
    for (auto* path : {"Head2", "H1", "H2", "Plus", "Head3", "H1", "H2", "H3", "Plus1", "Plus2"}) {
        // A head hangs on the bubble itself and the names after it on the latest head. H1, H2 and
        // Plus thus go below Head2, the remaining five below Head3.
        auto* head = std::string(path).starts_with("Head") ? o : o->Children().back();
        (new SceneObject(path, head))->Add<TextLabel>();
    }
    auto* bubble = o->Add<BubbleGoalScript>();
    bubble->m_BG = new SceneObject("Ground", o);
    auto shown = [&] {
        std::string text;
        for (auto* label : o->AllBelow<TextLabel>()) if (label->IsOn() && !label->object().Name().starts_with("Head")) text += label->object().Name() + label->text + " ";
        return text;
    };
    // The expected text joins object name and label text, so "H27 " is H2 showing 7. For "2+h5"
    // the part with the h stays dark while its Plus is on. Four parts show no label but keep the
    // ground, and an empty goal hides the ground too.
    std::pair<const char*, const char*> goals[] = {{"7", "H27 "}, {"2+5", "H12 H25 Plus "}, {"2+h5", "H12 Plus "}, {"1+2+3", "H11 H22 H33 Plus1 Plus2 "}, {"1+2+3+4", ""}, {"", ""}};
    for (auto& [goal, seen] : goals) {
        bubble->Init(goal);
        EXPECT_EQ(shown(), seen) << goal;
        EXPECT_EQ(bubble->m_BG->IsActive(), *goal != 0) << goal;
    }
}
