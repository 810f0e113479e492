/*
 * Registers three places of the world map, whose scripts set the same camera size and then put
 * their things at distances from x, where the place begins.
 */
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "levels/LevelGenerator.h"

// What lies at places of the world map when a child comes for the first time
namespace Veltrix::Duvorov::Core::GameDesign {
static void ViewOfARoom() { if (auto* camera = Camera::Main()) camera->size = 7; }

static const LevelGenerator::Entry home("Lvl_World_Test00", [](LevelGenerator& levels, float x) {
    ViewOfARoom();
    levels.m_NSDS = FindFirst<NumSceneDirectoryServices>();
    struct Rod { int value; float x; };
    // All hang with their middle at 5, so even the longest, 9, ends at 0.5 and clears the ground.
    for (auto rod : {Rod{1, -3}, {2, -4}, {3, -5.5f}, {7, 3}, {9, 5}}) levels.CreateNum(NumType::BLOC, rod.value, {x + rod.x, 5, 0});
    struct Brick { int picture; float x, y; };
    // The picture number is filled up to two digits: 1 loads brique_01_Movable, 14 loads
    // brique_14_Movable.
    for (auto brick : {Brick{1, -60, 6}, {2, -62, 6}, {3, -62, 10}, {4, -66, 6}, {14, -66, 10}})
        Copy(Content::Load<Template>(Format("Prefab/Item/brique_{0:00}_Movable", brick.picture)), {x + brick.x, brick.y, 0});
});
static const LevelGenerator::Entry trampoline("Lvl_World_Trampoline", [](LevelGenerator&, float x) {
    ViewOfARoom();
    Copy(Content::Load<Template>("Prefab/Block/10/Block3"), {x, 5, 0});
});
static const LevelGenerator::Entry pyramid("Lvl_Pyramid_1_1", [](LevelGenerator& levels, float x) {
    ViewOfARoom();
    // The stand asks for 3 ones and the rod beside it is a 3, so it fits without cutting or
    // joining.
    levels.CreateReceptor({x + 1, levels.rY, 0}, 3, 0);
    levels.CreateNum(NumType::BLOC, 3, {x - 3, levels.rY, 0});
});
}
