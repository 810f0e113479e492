/*
 * Pins down the arithmetic that other code leans on: rounding, angles, repeating ranges, equality
 * of vectors and colours, a text hash and the numbers drawn from a seed.
 */
#include "engine/base/Random.h"
#include <gtest/gtest.h>

TEST(NumbersTest, RoundAndTurnAsTheirNamesSay)
{
    // Halves go to the even neighbour, so 0.5 gives 0 and 2.5 gives 2. Angle360(-1e-9f) must be 0,
    // since adding 360 would round to 360 itself. PingPong has period 6 here: 7 counts as 1.
    struct { float got, wanted; } cases[] = {
        {float(Round(0.5f)), 0}, {float(Round(1.5f)), 2}, {float(Round(2.5f)), 2}, {float(Round(-1.5f)), -2}, {float(Truncate(-1.7f)), -1}, {float(Truncate(1.7f)), 1},
        {Angle360(310), 310}, {Angle360(-90), 270}, {Angle360(-1e-9f), 0}, {Angle360(720), 0}, {DeltaAngle(350, 10), 20}, {DeltaAngle(10, 350), -20}, {LerpAngle(350, 10, 0.5f), 360},
        {Repeat(-1, 3), 2}, {Repeat(7, 3), 1}, {PingPong(-1, 3), 1}, {PingPong(4, 3), 2}, {PingPong(7, 3), 1}};
    for (auto& c : cases) EXPECT_FLOAT_EQ(c.got, c.wanted) << &c - cases;
    EXPECT_EQ((Vector3{1, 2, 3}), (Vector3{1.000005f, 2, 3}));
    EXPECT_FALSE((Vector3{1, 2, 3}) == (Vector3{1.00002f, 2, 3}));
    // Vectors are equal within a small tolerance, colours only exactly.
    EXPECT_FALSE((Colour{1, 1, 1, 1}) == (Colour{1, 1, 1, 0.9999999f}));
    EXPECT_EQ(Hash32("foobar"), 0xbf9cf968u);
}
TEST(NumbersTest, ChanceIsTheSameEverywhereAndKeepsItsRange)
{
    Random r(7);
    std::vector<int> drawn;
    for (int i = 0; i < 5; ++i) drawn.push_back(r.Int(0, 1000));
    EXPECT_EQ(drawn, (std::vector<int>{900, 582, 452, 249, 467}));
    EXPECT_EQ(r.Int(5, 5), 5);
    // The upper end is excluded; an empty or reversed range gives the lower end.
    EXPECT_EQ(r.Int(5, -3), 5);
    EXPECT_EQ(r.Int(INT32_MIN, INT32_MIN + 1), INT32_MIN);
    bool seen[3]{};
    for (int i = 0; i < 200; ++i) {
        int n = r.Int(-1, 2);
        // ASSERT, since n + 1 is an index into three places.
        ASSERT_TRUE(n >= -1 && n < 2);
        seen[n + 1] = true;
        float f = r.Float(2, 3);
        ASSERT_TRUE(f >= 2 && f <= 3);
    }
    EXPECT_TRUE(seen[0] && seen[1] && seen[2]);
}
