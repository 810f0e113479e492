/*
 * Lists the teacher's levels as rows of one static LevelTable. A row pairs rods with stands, or
 * balls with nests, and may name a gesture to be shown.
 */
#include "levels/scripts/LevelTable.h"

// A teacher shows a class one gesture at a time
namespace Veltrix::Duvorov::Core::GameDesign {
// What is given adds up to what is asked: balls of 4 and 2 for a nest of 6, a rod of 10 for stands
// of 2, 3 and 5. Keep that when changing a number. Named fields must stay in the order of their
// declaration.
static const LevelTable gestures({
    {.name = "Lvl_TeacherTuto_Eating", .stands = {{7, 4}}, .rods = {{1, 2.4f, 1}, {3.5f, 2.4f, 3}}, .gesture = "eat"},
    {.name = "Lvl_TeacherTuto_Slicing", .stands = {{0, 2}, {2, 3}, {4, 5}}, .rods = {{7, 2.4f, 10}}, .gesture = "slice"},
    {.name = "Lvl_TeacherTuto_Scrolling", .stands = {{11.5f, 1}}, .rods = {{1, 2.4f, 1}}, .gesture = "scroll", .text = "<size=75>On Computer, Use Right Click</size>", .scrolls = {{-2, 10}}},
    {.name = "Lvl_TeacherTuto_BallsMoving", .nests = {{8, 1}}, .balls = {{1, {{2, 7}}}}},
    {.name = "Lvl_TeacherTuto_BallsEating", .gesture = "osmosEat", .nests = {{8, 6}}, .balls = {{4, {{1, 10}}}, {2, {{3, 8}}}}},
    {.name = "Lvl_TeacherTuto_BallsVomiting", .gesture = "osmosVomir", .nests = {{8, 1}, {5, 3}}, .balls = {{4, {{4, 10}}}}},
    {.name = "Lvl_TeacherTuto_BallsSticking", .gesture = "osmosAttacher", .nests = {{7, 13}}, .balls = {{10, {{1, 7}}}, {3, {{3, 10}}}}},
    {.name = "Lvl_TeacherTuto_BallsSlicing", .gesture = "osmosSlice", .nests = {{5, 10}, {8, 3}}, .balls = {{13, {{2.5f, 10}}}}},
});
}
