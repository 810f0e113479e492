/*
 * Exercises records whose members are reached by name. Members are set, read and merged by name,
 * records are matched against a request by rules that name the members to compare, and lists of
 * records go to JSON text and back. Mistakes in names or types show up as logged warnings, bad
 * JSON as exceptions.
 */
#include "foundation/records/ConfigRequester.h"
#include "foundation/records/ConfigSerializor.h"
#include "foundation/records/IConfigExtensions.h"
#include "foundation/records/MovablePropsConfig.h"
#include "foundation/records/NumConfig.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;

struct RecordsTest : EngineTest {
    // Makes a new record on each call, so a match between two of them rests on their values and
    // not on their being the same object.
    static std::shared_ptr<NumConfig> Number(int full)
    {
        auto n = std::make_shared<NumConfig>();
        n->FullValue = full;
        return n;
    }
};
TEST_F(RecordsTest, MembersAreSetByName)
{
    auto n = Number(0);
    // The unknown name and the value of the wrong type cost one warning each and do not keep the
    // other members from being set.
    IConfigExtensions::SetAttributes(n, {{"Value", 3}, {"NoSuch", 1}, {"TenPower", "two"}, {"Position", Vector3{1, 2, 3}}});
    EXPECT_EQ(n->Value, 3);
    EXPECT_EQ(n->Position, (Vector3{1, 2, 3}));
    auto warnings = Take(LogType::Warning);
    ASSERT_EQ(warnings.size(), 2u);
    EXPECT_EQ(warnings[0], "Config Veltrix.Duvorov.Utils.Save.NumConfig : does not contain property -> NoSuch");
    EXPECT_EQ(warnings[1], "Config NumConfig : TenPower property type is int, cannot convert into text");
    n->PrefabName = "Rod";
    EXPECT_EQ(IConfigExtensions::GetAttribute<std::string>(*n, "PrefabName"), "Rod");
    auto other = std::make_shared<MovablePropsConfig>();
    IConfigExtensions::Merge(other, *n, {"Position"});
    EXPECT_EQ(other->Position, n->Position);
    EXPECT_EQ(IConfigExtensions::GetAttribute<int>(*n, "Value"), 3);
    // Asking for a member as another type gives that type's zero and no warning, as the count of
    // six below confirms.
    EXPECT_EQ(IConfigExtensions::GetAttribute<int>(*n, "Position"), 0);
    IConfigExtensions::Merge(other, *n);                   // all: what the other lacks is told
    EXPECT_EQ(other->PrefabName, "Rod");
    // NumConfig has six members the other lacks: NumT, Value, TenPower, Fold, SubValue and
    // FullValue. Take has removed the two earlier warnings, so they do not count here.
    EXPECT_EQ(Take(LogType::Warning).size(), 6u);
}
TEST_F(RecordsTest, ARequestIsFulfilledOneByOne)
{
    auto matcher = std::make_shared<ConfigMatcher>();
    // Without a rule for the two types even equal records do not match.
    EXPECT_FALSE(matcher->Match(Number(7).get(), Number(7).get()));
    matcher->AddMatchingRule<NumConfig, NumConfig>({"FullValue"});
    matcher->AddMatchingRule<NumConfig, NumConfig>({"Value"});         // the first one stays
    matcher->AddMatchingRule<NumConfig, MovablePropsConfig>({"RootObject"});
    MovablePropsConfig movable;
    EXPECT_FALSE(matcher->Match(&movable, Number(7).get()));           // neither has a root: nothing is equal
    ConfigRequester request(matcher, {Number(7), Number(7), Number(2)});
    // These records have the same Value, so the second rule would have accepted this one; the
    // refusal shows that FullValue decides.
    EXPECT_FALSE(request.Add(*Number(3)));
    EXPECT_TRUE(request.Add(*Number(7)));
    // One 7 is already ticked off. This pair takes the other 7 and the 2, which completes the
    // request, and a further 7 finds no open entry.
    EXPECT_TRUE(request.Add(ConfigRequester::Configs{Number(7), Number(2)}));
    EXPECT_TRUE(request.RequestComplete());
    EXPECT_FALSE(request.Add(*Number(7)));
}
TEST_F(RecordsTest, RecordListsReadBackTheSame)
{
    auto movable = std::make_shared<MovablePropsConfig>();
    movable->MovPosition = {1, 2, 3};
    auto n = Number(12);
    n->NumT = NumType::BALL;
    n->SubValue = {1, 2};
    Nimbal::Persistence::JsonSerializor json;
    auto text = json.Serialize(Configs{movable, n});
    // The part of the type name behind the comma is cut from the text itself, so the test asks
    // only that both records carry the same one.
    auto library = text.substr(text.find(", "), text.find("\",") - text.find(", "));
    EXPECT_EQ(text, R"([{"$type":"Veltrix.Duvorov.Utils.Save.Configurable.MovablePropsConfig)" + library +
        R"(","PrefabName":null,"RootObject":null,"Position":{"x":0.0,"y":5.0,"z":0.0},"MovPosition":{"x":1.0,"y":2.0,"z":3.0}},{"$type":"Veltrix.Duvorov.Utils.Save.NumConfig)" + library +
        R"(","PrefabName":null,"RootObject":null,"Position":{"x":0.0,"y":0.0,"z":0.0},"NumT":1,"Value":0,"TenPower":0,"Fold":false,"SubValue":[1,2],"FullValue":12}])");
    // Reading and writing once more shows a member that is written but not read back.
    EXPECT_EQ(json.Serialize(json.Deserialize<Configs>(text)), text);
    ConfigSerializor scene(std::make_shared<FactoryRegistry<IConfigurable>>());
    // "null" gives no list, whereas "[]" gives an empty one; callers have to tell the two apart.
    EXPECT_FALSE(scene.Populate(std::string("null")).has_value());
    EXPECT_TRUE(scene.Populate(std::string("[]"))->empty());
    EXPECT_EQ(scene.Populate(text)->size(), 2u);           // no factory: two times nothing
    for (auto* bad : {R"([{"password":1}])", R"([{"$type":"Veltrix.Duvorov.SoundMgr, x"}])", R"([{"$type":"Veltrix.Duvorov.ActionMgr, x"}])"}) EXPECT_THROW(scene.Populate(std::string(bad)), JsonError) << bad;
    // What is logged about an entry that failed must not repeat its content.
    for (auto& error : Take(LogType::Error)) EXPECT_EQ(error.find("password"), std::string::npos);
}
