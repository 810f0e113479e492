/*
 * Checks the item list of an asset collection, and the lookup of classes and fields through their
 * descriptions. The toy classes serve these tests alone: DESCRIBE gives the bases and fields of
 * each, and the second test asks its questions of the descriptions that Type::Of returns. RedBall
 * has nothing of its own, so whatever is found on it comes from Ball, Toy or IRound.
 */
#include "framework/types/AssetCollection.h"
#include "framework/types/TypeUtils.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Nimbal::Core;
using testing::ElementsAre;

namespace Shelf {
struct IRound { virtual ~IRound() = default; };
struct Toy : Settings { int shown = 0, hidden = 0; };
struct Ball : Toy, IRound {};
struct RedBall : Ball {};
struct Toys : AssetCollection<Toy> {};
DESCRIBE(IRound) { INTERFACE }
DESCRIBE(Toy, Settings) { FIELDS(shown) MARKED(Private, hidden) }
DESCRIBE(Ball, Toy, IRound) {}
DESCRIBE(RedBall, Ball) {}
DESCRIBE(AssetCollection<Toy>, Settings) { FIELDS(items, isReadOnly) }
DESCRIBE(Toys, AssetCollection<Toy>) {}
}
using namespace Shelf;

TEST(TypesTest, ACollectionHoldsEachItemOnceAndIsNeverReallyReadOnly)
{
    Toys toys;
    toys.name = "Shelf";
    toys.isReadOnly = true;
    auto ball = std::make_shared<Ball>(), other = std::make_shared<Ball>();
    ball->name = "Ball";
    toys.Add(ball);
    // Add refuses a duplicate by throwing, so reaching ADD_FAILURE means it was accepted.
    // isReadOnly is already true here and hinders neither Add nor Remove.
    try { toys.Add(ball); ADD_FAILURE(); } catch (const Failure& e) { EXPECT_STREQ(e.what(), "Item Ball is already contained by asset collection Shelf"); }
    EXPECT_FALSE(toys.Remove(other));
    toys.Add(other);
    std::vector<std::shared_ptr<Toy>> copies(3);
    // Two items fill slots 1 and 2 and leave slot 0 null; from 2 on they would need a slot 3,
    // which a vector of three lacks.
    toys.CopyTo(copies, 1);
    EXPECT_THAT(copies, ElementsAre(nullptr, ball, other));
    EXPECT_THROW(toys.CopyTo(copies, 2), Failure);
    EXPECT_TRUE(toys.Remove(ball));
    EXPECT_THAT(toys.items, ElementsAre(other));
}

TEST(TypesTest, ClassesAndMembersAreFound)
{
    auto of = [](const std::type_info& t) -> const Type& { return *Type::Of(t); };
    auto &toy = of(typeid(Toy)), &ball = of(typeid(Ball)), &red = of(typeid(RedBall)), &isRound = of(typeid(IRound));
    EXPECT_THAT(ReflectionUtils::GetAllTypesImplementing(isRound), ElementsAre(&ball, &red));
    EXPECT_THAT(ReflectionUtils::GetAllTypesExtendingGeneric("Nimbal.Core.AssetCollection", [](auto& t) { return t.name == "Toys"; }), ElementsAre(&of(typeid(Toys))));
    EXPECT_THROW(ReflectionUtils::GetAllTypesImplementing(toy), Failure);
    EXPECT_TRUE(TypeUtils::Extends(red, toy));
    EXPECT_FALSE(TypeUtils::Extends(red, red));

    constexpr int Any = Public | NonPublic;
    // hidden is private to Toy, so red finds it only with NonPublic among the flags and with
    // parents set. top ends the climb but is itself still searched: &ball stops short of Toy, &toy
    // takes it in.
    struct { const char* name; int flags; bool parents; const Type* top; bool found; } cases[] = {
        {"shown", Public, false, nullptr, true},           // a class sees what its bases show
        {"shown", Public | DeclaredOnly, false, nullptr, false},
        {"hidden", Any, false, nullptr, false},
        {"hidden", Any, true, nullptr, true},
        {"hidden", Any, true, &ball, false},
        {"hidden", Any, true, &toy, true},
        {"hidden", Public, true, nullptr, false},
        {"nothing", Any, true, nullptr, false}};
    for (auto& c : cases) EXPECT_EQ(bool(TypeUtils::GetField(red, c.name, c.flags, c.parents, c.top)), c.found) << c.name << " " << c.flags << " " << c.parents;
}
