/*
 * Plays at random with one or two fingers and checks that the sum of all creatures stays the same
 * and that they can still be reached. Play lets things settle, runs Act forty times and compares
 * at intervals; Act draws its points from Somewhere and OnACreature and notes them in history. All
 * chance comes from the one Random, so the same seed repeats the same run as long as the order of
 * the draws is kept.
 */
#pragma once
#include "creatures/BlockWorldTest.h"
#include "creatures/world/SliceManager.h"
#include "creatures/world/WorldParts.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include <cstdlib>

// Whatever children do with their fingers in the world that ships, nothing is won or lost, and all stays within reach. More: MOZZLES_ACTIONS=5000 MOZZLES_SEED=7 build/creatures_tests
class WildHands : public BlockWorldTest {
protected:
    Random random{1};
    std::string history;
    std::vector<Vector2> places;                           // where hands like to go, besides to creatures

    static int Total()
    {
        int sum = 0;
        for (auto* item : Items()) {
            auto* blob = dynamic_cast<BT_Blob_Item*>(item);
            // A blob counts its cells, so 3 by 4 adds 12; the others add their worth. Cutting and
            // joining move value about but leave this sum alone.
            sum += blob ? blob->m_CoeffX * blob->m_CoeffY : item->GetWorth();
        }
        return sum;
    }
    // Creatures that no finger can get hold of, wherever the view goes
    static std::string OutOfReach()
    {
        std::string lost;
        auto reach = FindAll<WorldBorder>().front()->Reach();
        reach.height += 0.6f;                              // a ball of which half looks in at the upper edge can still be taken
        for (auto* item : Items()) {
            auto* ball = dynamic_cast<BT_Ball_Item*>(item);
            auto at = item->object().Position();
            // For all but balls the height is pulled into the reach, so in effect x decides for
            // them.
            if (!ball) at.y = std::clamp(at.y, 0.0f, reach.y + reach.height / 2);          // who stands on a high tower comes down with it
            if (!item->m_TetriFrom && !(ball && ball->m_Follow) && !reach.Contains(at.XY())) lost += std::to_string(item->m_Value) + " at " + ToText(item->object().Position().x) + " " + ToText(item->object().Position().y) + " ";
        }
        return lost;
    }
    static Vector2 OnTheGlass(Vector2 at)
    {
        auto* camera = Camera::Main();
        auto middle = camera->object().Position().XY();
        // Width is the whole width but size is half the height; the margin of 0.1 keeps fingers
        // off the very edge.
        float half = camera->Width() / 2 - 0.1f;
        return {std::clamp(at.x, middle.x - half, middle.x + half), std::clamp(at.y, middle.y - camera->size + 0.1f, middle.y + camera->size - 0.1f)};
    }
    Vector2 Somewhere()
    {
        // The upper bound of Int is not included: Int(0, 4) gives 0 to 3, so three times out of
        // four one of the places is chosen.
        if (!places.empty() && random.Int(0, 4)) return OnTheGlass(places[size_t(random.Int(0, int(places.size())))]);
        return OnTheGlass({Camera::Main()->object().Position().x + random.Float(-6, 6), random.Float(-2, 14)});
    }
    Vector2 OnACreature()
    {
        auto all = Items();
        // With no creatures there is no valid index to draw.
        if (all.empty()) return Somewhere();
        auto at = all[size_t(random.Int(0, int(all.size())))]->object().Position().XY();
        return OnTheGlass(at);
    }
    void Note(const char* what, Vector2 a, Vector2 b = {}) { history += std::string(what) + " " + std::to_string(a.x) + " " + std::to_string(a.y) + " -> " + std::to_string(b.x) + " " + std::to_string(b.y) + "\n"; }
    void Act()
    {
        Vector2 from = !places.empty() && random.Int(0, 4) == 0 ? Somewhere() : OnACreature(), to = random.Int(0, 3) ? OnACreature() : Somewhere();
        // Draws 0 to 5: tap, throw, two fingers and swipe have one chance in six each, and the
        // drag takes both 4 and 5.
        switch (random.Int(0, 6)) {
        case 0:
            Note("tap", from);
            for (int i = random.Int(1, 5); i > 0; --i) { Press(0, from); Lift(0); Engine::Step(3); }
            break;
        case 1: {                                          // a throw
            Note("throw", from, to);
            Press(0, from);
            Move(0, from, to, 4);
            Lift(0);
            break;
        }
        case 2: {                                          // two fingers
            // Half the time both fingers make for the same goal, which brings two creatures
            // together.
            auto other = OnACreature(), goal = random.Int(0, 2) ? to : OnACreature();
            Note("two", from, to);
            Note("and", other, goal);
            Press(0, from);
            Press(1, other);
            for (int i = 1; i <= 12; ++i) {
                // Both fingers are moved before the step, so they travel within the same frame.
                Input::MoveFinger(0, Pixels(from + (to - from) * (float(i) / 12)));
                Input::MoveFinger(1, Pixels(other + (goal - other) * (float(i) / 12)));
                Engine::Step();
            }
            Input::LiftFinger(0);
            // Half the time the second finger stays down 1 to 19 steps longer; otherwise both are
            // lifted in one frame.
            if (random.Int(0, 2)) Engine::Step(random.Int(1, 20));
            Input::LiftFinger(1);
            Engine::Step();
            break;
        }
        case 3: {                                          // a swipe
            float middle = Camera::Main()->object().Position().x;
            // Half the swipes end mirrored about the middle of the view, so they cross it: from 3
            // left of it to 3 right of it, with the height changed by at most 0.5.
            Vector2 start{middle + random.Float(-5, 5), random.Float(0.5f, 9)}, end = random.Int(0, 2) ? Vector2{2 * middle - start.x, start.y + random.Float(-0.5f, 0.5f)} : Somewhere();
            Note("swipe", start, end);
            Press(0, start);
            Move(0, start, end, random.Int(3, 15));
            Lift(0);
            break;
        }
        default:
            Note("drag", from, to);
            Drag(from, to);
        }
        Engine::Step(random.Int(1, 40));
    }
    // Forty actions on what lies there; false if something was won or lost
    bool Play()
    {
        Settle();
        int total = Total();
        auto before = World();
        for (int i = 0; i < 40; ++i) {
            Act();
            // Compares after the actions numbered 0, 4, 8 and so on up to 36.
            if (i % 4) continue;
            Settle(60);
            for (int pause = 0; pause < 5 && !OutOfReach().empty(); ++pause) Settle(60);       // one may ride on a tower that is still falling
            // A good check starts the record afresh, so a failure prints just the actions since
            // the last good state, along with that state. The total is kept from the start, so
            // small losses cannot creep in.
            if (Total() == total && OutOfReach().empty()) { history.clear(); before = World(); continue; }
            ADD_FAILURE() << total << " became " << Total() << ", out of reach: " << OutOfReach() << "\n" << before << "\n" << World() << "\n" << history;
            return false;
        }
        return true;
    }
};
// A variable that is set but holds no number counts as 0, as atoi has it.
inline int Setting(const char* name, int otherwise) { auto* v = std::getenv(name); return v ? std::atoi(v) : otherwise; }
