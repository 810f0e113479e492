/*
 * Searches breadth-first for the fewest taps, merges and cuts that turn the output of two pipes
 * into a rod of a wanted value. A search state is the multiset of rods present, and the recipe
 * that first reached it is kept with it. The steps can then be played one by one or merely
 * counted.
 */
#pragma once
#include "creatures/BlockWorldTest.h"
#include "hub/puzzle/ScPuzzle.h"
#include "engine/base/Format.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include <map>
#include <set>

using Core::Menus::ScPuzzle;
using Core::PreSchool::PuzzlePiece;

// How to make a number of the rods that two pipes give
struct Recipe {
    struct Step { enum Kind { Tap, Merge, Cut } kind; int a, b; };     // a pipe's value; two rods; a rod and what is cut off
    std::vector<Step> steps;
    bool cuts = false;
    // The shortest with at most six touches; none of the rods on the way is above `largest`
    static std::optional<Recipe> For(int wanted, int pipe1, int pipe2, int largest, bool mayCut = true)
    {
        using Rods = std::multiset<int>;
        std::map<Rods, Recipe> seen{{Rods{}, {}}};
        std::vector<Rods> now{Rods{}};
        // Each round looks at the states that many touches away, so the first hit is a shortest
        // one: with pipes 1 and 2, a 3 takes three touches, tap 1, tap 2 and merge.
        for (int touches = 0; touches <= 6; ++touches) {
            std::vector<Rods> next;
            for (auto& rods : now) {
                auto recipe = seen[rods];
                if (rods.contains(wanted)) return recipe;
                auto reach = [&](Rods made, Step step) {
                    // At most three rods may exist at once. A state already seen was reached with
                    // no more touches, so its recipe must not be replaced.
                    if (made.size() > 3 || seen.contains(made)) return;
                    auto longer = recipe;
                    longer.steps.push_back(step);
                    longer.cuts |= step.kind == Step::Cut;
                    seen[made] = longer;
                    next.push_back(made);
                };
                for (int pipe : {pipe1, pipe2}) { auto made = rods; made.insert(pipe); reach(made, {Step::Tap, pipe, 0}); }
                for (auto a = rods.begin(); a != rods.end(); ++a)
                    for (auto b = std::next(a); b != rods.end(); ++b) {
                        if (*a + *b > largest) continue;
                        auto made = rods;
                        made.erase(made.find(*a)); made.erase(made.find(*b)); made.insert(*a + *b);
                        reach(made, {Step::Merge, *a, *b});
                    }
                // Equal rods give equal cuts, so the set tries each value once. Going up to half
                // is enough: a 5 gives 1 + 4 and 2 + 3.
                if (mayCut) for (int a : std::set<int>(rods.begin(), rods.end()))
                    for (int off = 1; off <= a / 2; ++off) {
                        auto made = rods;
                        made.erase(made.find(a)); made.insert(off); made.insert(a - off);
                        reach(made, {Step::Cut, a, off});
                    }
            }
            now = std::move(next);
        }
        return std::nullopt;
    }
};
