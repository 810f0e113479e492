/*
 * Gives the hub tests a stand for the curtain and helpers that act like fingers. GameBehind takes
 * the place of the real game: it registers itself as the current level mode and records which
 * level it is told to start and whether it is covered. HubRoom loads the scene, gives access to
 * profile and list, and turns world positions into pixels for taps and drags. The helpers step the
 * engine themselves, so each gesture also costs time.
 */
#pragma once
#include "engine/base/Random.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include "hub/purse/BT_Coin.h"
#include "hub/purse/CoinManager.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
// What the curtain hangs before: it notes what it is told
class GameBehind : public Component, public ILevelMode {
    DESCRIBED(GameBehind)
public:
    // Static, so a test can choose the kind before the scene creates the component, and it stays
    // the same when the scene is loaded again.
    static inline LevelStatus::GameType kind = LevelStatus::GameType::Puzzle;
    std::string level;
    bool isCovered = false;
    void Created() override { ILevelMode::Instance = this; }
    LevelStatus::GameType Kind() const override { return kind; }
    std::string LoadedLevel() const override { return level; }
    void StartLevel(const std::string& name) override { level = name; }
    void Covered(bool covered) override { isCovered = covered; }
};

// The shipped curtain over such a game, and a child's fingers
class HubRoom : public EngineTest {
protected:
    // The kind outlives a test, so one that switched to Goose would otherwise pass that on to the
    // next.
    void SetUp() override { EngineTest::SetUp(); GameBehind::kind = LevelStatus::GameType::Puzzle; }
    void Open(int coins)
    {
        Enter();
        // Has to follow Enter, which loads the scene; set at the end, it overrides the stored
        // balance.
        Profile().SetCoins(coins);
        Engine::Step(60);
    }
    static void Enter() { LoadScene("HubRoom"); Engine::Step(60); }
    static Progression::ProfileStatusManager& Profile() { return *ProfileContextManager::Status(); }
    static BT_ListPuzzle& List() { return *BT_ListPuzzle::Inst; }
    static Vector2 Pixels(Vector3 world) { auto p = Camera::Main()->WorldToScreen(world); return {p.x, p.y}; }
    static Vector2 Pixels(const char* object) { return Pixels(::Find(object)->Position()); }
    static void Tap(Vector2 at)
    {
        // The finger rests for three frames and another three follow the lift, so a tap takes six
        // frames in all.
        Input::PressFinger(1, at);
        Engine::Step(3);
        Input::LiftFinger(1);
        Engine::Step(3);
    }
    static void Drag(Vector2 from, Vector2 to)
    {
        Input::PressFinger(1, from);
        Engine::Step(2);
        for (int i = 1; i <= 10; ++i) {
            // Ten equal moves, the last exactly on the target. With two frames before and two
            // after, a drag takes 14 frames.
            Input::MoveFinger(1, from + (to - from) * (float(i) / 10));
            Engine::Step();
        }
        Input::LiftFinger(1);
        Engine::Step(2);
    }
    static void TurnTo(int page)
    {
        BT_ParseCategories::Instance->CenterOn(page, 0);
        Engine::Step(90);
    }
};
}
