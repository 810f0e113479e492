/*
 * Gives the tests of the block world a loaded scene, fingers to play with and a text of what lies
 * in it. The finger helpers take places in the world, turn them into pixels through the main
 * camera and let frames pass, so a test reads as a run of touches. After them it calls Settle,
 * which waits for the actions to end, and compares World with the expected text. BlockWorldTest
 * starts in an empty scene, EmptiedWorldTest in the full one after its items are destroyed.
 */
#pragma once
#include "creatures/NumFactory.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "shell/ProfileContextManager.h"
#include "creatures/world/WorldContent.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/device/Sound.h"
#include "engine/objects/Scenes.h"
#include "support/EngineTest.h"
#include <algorithm>

using namespace Veltrix::Duvorov;

// An empty block world with fingers
class BlockWorldTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("EmptyWorld");
        Engine::Step(60);                                  // until it speaks
    }
    static Vector2 Pixels(Vector2 world) { return Camera::Main()->WorldToScreen(WithZ(world, 0)).XY(); }
    static void Press(int finger, Vector2 at) { Input::PressFinger(finger, Pixels(at)); Engine::Step(); }
    // Starts at the first step after from and ends exactly on to: from 0 to 4 in 20 frames goes
    // 0.2, 0.4, up to 4. The pixels are worked out anew in each frame, so a moving camera is
    // allowed for.
    static void Move(int finger, Vector2 from, Vector2 to, int frames = 20)
    {
        for (int i = 1; i <= frames; ++i) {
            Input::MoveFinger(finger, Pixels(from + (to - from) * (float(i) / float(frames))));
            Engine::Step();
        }
    }
    static void Lift(int finger) { Input::LiftFinger(finger); Engine::Step(); }
    static void Drag(Vector2 from, Vector2 to)
    {
        Press(0, from);
        Move(0, from, to);
        Engine::Step(5);
        Lift(0);
    }
    static bool Busy() { return NumSceneDirectoryServices::Actions()->GetNbAction() > 0; }
    // Waits until no action is left, at most 1200 frames so that an endless one can't hang the
    // test, and then lets the given frames pass.
    static void Settle(int frames = 90)
    {
        for (int i = 0; i < 1200 && Busy(); ++i) Engine::Step();
        Engine::Step(frames);
    }
    // The most numbers that are heard at once while so many frames pass
    static int MostSaid(int frames)
    {
        int most = 0;
        for (int i = 0; i < frames; ++i) {
            Engine::Step();
            // Counted frame by frame: two numbers that speak one after the other make 1, not 2.
            most = std::max(most, int(std::ranges::count_if(FindAll<SoundSource>(), [](auto* s) { return s->IsPlaying() && s->clip->path.find("/BASE/") != std::string::npos; })));
        }
        return most;
    }
    static std::vector<BT_Generic_Item*> Items()
    {
        auto all = WorldContent::All<BT_Generic_Item>();
        std::erase_if(all, [](auto* i) { return i->m_IsTaken; });
        return all;
    }
    // "3 7x10 2+5": each stack from its top, values of higher places with their worth; balls as the whole number in brackets
    static std::string World()
    {
        std::vector<std::string> all;
        for (auto* item : Items()) {
            if (auto* ball = dynamic_cast<BT_Ball_Item*>(item)) { if (!ball->m_Follow) all.push_back("(" + std::to_string(ball->GetFullValue()) + ")"); continue; }
            if (auto* blob = dynamic_cast<BT_Blob_Item*>(item)) { all.push_back(std::to_string(blob->m_CoeffX) + "*" + std::to_string(blob->m_CoeffY)); continue; }
            // Not the top of its stack: the top lists it on its way down, and here it would be
            // told twice.
            if (item->m_TetriFrom) continue;
            std::string text;
            for (auto* rod : item->GetItmRecursivlyDOWN()) text += (text.empty() ? "" : "+") + std::to_string(rod->m_Value);
            if (item->m_TenPow) text += "x" + std::to_string(PowerOfTen(item->m_TenPow));
            all.push_back(text);
        }
        // Sorted as text, so the order in which items are found doesn't matter; "10" comes before
        // "2".
        std::ranges::sort(all);
        std::string text;
        for (auto& a : all) text += (text.empty() ? "" : " ") + a;
        return text;
    }
};

// The block world that ships, without its creatures
class EmptiedWorldTest : public BlockWorldTest {
protected:
    void SetUp() override
    {
        // Calls the base of the base, so that EmptyWorld isn't loaded first.
        EngineTest::SetUp();
        LoadScene("BlockWorld");
        Engine::Step(60);
        for (auto* item : Items()) item->Destroy(false);
        Engine::Step(2);
    }
};
