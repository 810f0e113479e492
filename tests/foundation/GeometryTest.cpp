/*
 * Compares geometry helpers with fixed answers. The plane helpers go through one table and one
 * loop, splines are checked by their points, and bounds first as plain values and then on
 * colliders in a scene, which is why that part runs on the engine's fixture.
 */
#include "engine/bodies/Physics.h"
#include "engine/objects/SceneObject.h"
#include "foundation/geometry/MathUtil.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Veltrix::Duvorov;
using namespace MathUtil;

// Takes bool, whole and floating results alike and keeps them as double, so that yes and no stand
// in the table as 1 and 0.
struct Case {
    template<class A> Case(const char* what, A is, double expected) : what(what), is(double(is)), expected(expected) {}
    const char* what;
    double is, expected;
};
// Which boundaries belong to a shape and what a degenerate one answers: handwriting and slicing are tuned to it
TEST(GeometryTest, ExactVariants)
{
    // The rows share these outputs. A braced list is evaluated from left to right, so a row that
    // reads at.x sees what the row above it has written, even where that row's answer was no. Such
    // pairs must stay together.
    Vector2 at{7, 7}, other;
    // A square of side 2 around the origin, with edges at -1 and 1. The turned one reaches 1.414
    // from its centre, so from 2.3 its corner comes to 0.886 and overlaps; unturned it would begin
    // at 1.3.
    OBB2D box({0, 0}, 2, 2, 0);
    const Case cases[] = {
        {"beyond a segment's end", DistPntSegment({3, 1}, {0, 0}, {2, 0}), std::sqrt(2)},
        {"above a segment", DistPntSegment({1, 1}, {0, 0}, {2, 0}), 1},
        {"a segment that is a point", DistPntSegment({3, 4}, {0, 0}, {0.000001f, 0}), 5},
        {"segments that share an end", IntersectSegmentSegment(at, {0, 0}, {1, 0}, {1, 0}, {1, 1}) && at == Vector2(1, 0), 1},
        {"segments apart", IntersectSegmentSegment(at, {0, 0}, {1, 0}, {2, -1}, {2, 1}), 0},
        {"and where their lines meet", at.x, 2},
        {"short lines count as parallel", IntersectLineLine(at, {0, 0}, {0.03f, 0}, {0, 0}, {0, 0.03f}), 0},
        {"circles with one centre", IntersectCircleCircle(at, other, {0, 0}, 1, {0, 0}, 2), 0},
        {"circles that touch", IntersectCircleCircle(at, other, {0, 0}, 1, {2, 0}, 1), 1},
        {"and where", at.x, 1},
        {"centres close together", IntersectCircleCircle(at, other, {0, 0}, 1, {0.03f, 0}, 1), 0},
        {"rectangles with a common edge", RectUtil::RctCrossRct({0, 0, 1, 1}, {1, 0, 1, 1}), 0},
        {"a rectangle's right edge", RectUtil::RectContainsPnt({0, 0, 1, 1}, {1, 0.5f}, 0), 0},
        {"a rectangle's left edge", RectUtil::RectContainsPnt({0, 0, 1, 1}, {0, 0.5f}, 0), 1},
        {"the larger gap counts", RectUtil::DistToRect({0, 0, 1, 1}, {3, 2}), 2},
        {"a box holds its corner", box.ContainPnt({1, 1}), 1},
        {"the first of four nearest edges", box.ClosestPoint2({0, 0}).y, -1},
        {"boxes that touch overlap", box.Overlaps(OBB2D({2, 0}, 2, 2, 0)), 1},
        {"a turned box reaches further", box.Overlaps(OBB2D({2.3f, 0}, 2, 2, Pi / 4)), 1},
        {"counter-clockwise", GetAngle({1, 0}, {0, 1}), 90},
        {"clockwise, in radians", GetAngle({0, 1}, {1, 0}, false), -Pi / 2},
        {"a triangle's edge", PntIsInsideTriangle({0.5f, 0}, {0, 0}, {1, 0}, {0, 1}), 1},
        {"on the line, beyond the edge", PntIsInsideTriangle({2, 0}, {0, 0}, {1, 0}, {0, 1}), 0},
        {"no points", ComputeGravityCenter({}).x, 0},
        {"one point", GetLength({{3, 3}}), 0},
        {"limits the wrong way round", Within(5, 10, 0), 0}};
    for (auto& c : cases) EXPECT_NEAR(c.is, c.expected, 1e-5) << c.what;
    // The lowest digit comes first, so a digit's index is its power of ten.
    EXPECT_THAT(GetArrayFromNumber(305), testing::ElementsAre(5, 0, 3));
    EXPECT_THAT(GetArrayFromNumber(10), testing::ElementsAre(0, 1));
}
TEST(GeometryTest, SplinesDoubleTheirInnerPoints)
{
    auto straight = SplineUtil::CreateSpline({0, 0}, {1, 0}, {2.5f, 0}, {1, 0}, 1);
    // The start stands there twice; the rest is 2.5 in three equal steps.
    const float x[] = {0, 0, 0.8333f, 1.6667f, 2.5f};
    ASSERT_EQ(straight.size(), 5u);
    for (size_t i = 0; i < 5; ++i) EXPECT_NEAR(straight[i].x, x[i], 1e-4);
    EXPECT_EQ(SplineUtil::CreateSpline({{4, 4}}, 1).size(), 1u);
    auto bent = SplineUtil::CreateSpline({{0, 0}, {1, 0}, {2, 1}}, 1);
    EXPECT_EQ(std::ranges::count(bent, Vector2(1, 0)), 2);
}
class BoundsTest : public EngineTest {};
TEST_F(BoundsTest, ABoxFitsIntoAnother)
{
    auto box = [](float x, float width) { return Bounds{{x - width / 2, 0, 0}, {x + width / 2, 1, 1}}; };
    // The outer box spans -2 to 2. Content at 1.75 needs 0.5 on each side of its centre but has
    // only 0.25 towards the edge, hence the scale 0.5. At -6 the centre itself lies outside: the
    // answer is false with scale 1, so the scale alone does not tell whether it fits.
    const struct { Bounds content; bool fits; float scale; } cases[] = {{box(0, 1), true, 1}, {box(1.75f, 1), false, 0.5f}, {box(-1.75f, 1), false, 0.5f}, {box(-6, 1), false, 1}};
    for (auto& c : cases) {
        float scale = 0;
        EXPECT_EQ(BoundsExtension::BoundsContainsBounds(box(0, 4), c.content, scale, true, true, true), c.fits);
        EXPECT_FLOAT_EQ(scale, c.scale);
    }
    // The parent has no collider, and its place at 50 must not stretch the result. The children's
    // boxes span -0.5 to 3.5, which makes size 4 and centre 1.5.
    auto* parent = new SceneObject("Parent");
    parent->SetPosition({50, 0, 0});
    for (float x : {0.f, 3.f}) {
        auto* child = new SceneObject("Child", parent);
        child->SetPosition({x, 0, 0});
        child->Add<BoxCollider>();
    }
    auto all = SceneObjectExtension::BoundsCollider(*parent, true);
    EXPECT_FLOAT_EQ(all.Size().x, 4);
    EXPECT_FLOAT_EQ(all.Centre().x, 1.5f);
}
