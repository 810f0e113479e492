/*
 * Pins down how records become JSON text and come back, in the two forms Typed and Save, and how
 * members are set by name. The records come from TestRecords.h. Most tests compare whole texts, so
 * the order of members, the look of numbers and the handling of null are all part of what is
 * promised; reading a text and writing it again must give the same text.
 */
#include "engine/Json.h"
#include "engine/JsonTree.h"
#include "engine/TestRecords.h"
#include <gtest/gtest.h>

using namespace TestGame;
using Records = std::vector<std::shared_ptr<Config>>;

template<class T> static std::string Failure_(const char* text, JsonForm form)
{
    // Gives "read" if nothing went wrong, so a text wrongly accepted shows up as a plain mismatch.
    try { FromJson<T>(text, form); return "read"; } catch (const JsonError& e) { return e.what(); }
}
TEST(JsonTest, TypedFormNamesClassesAndReadsBackTheSame)
{
    auto n = std::make_shared<NumberConfig>();
    n->Value = 3; n->Position = {0.1f, 5, -0.17311f}; n->Kind_ = Sort::Ball; n->SubValue = {2, 4};
    // A class's own members come before those of its base, enums are written as numbers and static
    // members are left out. This form writes whole floats as 5.0 and an empty optional as null.
    std::string text = R"([{"$type":"TestGame.NumberConfig, Game","Kind_":1,"Value":3,"Fold":false,"SubValue":[2,4],"PrefabName":null,"Position":{"x":0.1,"y":5.0,"z":-0.17311}},)"
        R"({"$type":"TestGame.MovableConfig, Game","MovPosition":{"x":0.0,"y":0.0,"z":0.0},"PrefabName":null,"Position":{"x":0.0,"y":5.0,"z":0.0}}])";
    EXPECT_EQ(ToJson(Records{n, std::make_shared<MovableConfig>()}, JsonForm::Typed), text);
    EXPECT_EQ(ToJson(FromJson<Records>(text, JsonForm::Typed), JsonForm::Typed), text);
}
TEST(JsonTest, SaveFormKeepsMixedRecordsAndOrder)
{
    Storage s;
    auto n = std::make_shared<NumberConfig>();
    n->Value = 7;
    s.data["z"] = n;
    s.data["a"] = std::make_shared<MovableConfig>();
    auto text = ToJson(s, JsonForm::Save);
    // In this form a whole float is 5 and an empty optional is "". The keys stand in the order
    // they were added, z before a, not sorted.
    EXPECT_EQ(text, R"({"keys":["z","a"],"values":[{"$type":"TestGame.NumberConfig, Game","Kind_":0,"Value":7,"Fold":false,"SubValue":[],"PrefabName":"","Position":{"x":0,"y":0,"z":0}},{"$type":"TestGame.MovableConfig, Game","MovPosition":{"x":0,"y":0,"z":0},"PrefabName":"","Position":{"x":0,"y":5,"z":0}}]})");
    EXPECT_EQ(ToJson(FromJson<Storage>(text, JsonForm::Save), JsonForm::Save), text);
    text.replace(text.find("MovableConfig"), 13, "Gone");
    // One record of an unknown class becomes null here and the rest of the save is still read; the
    // Typed form refuses such a text.
    EXPECT_EQ(FromJson<Storage>(text, JsonForm::Save).data["a"], nullptr);
    Session empty;
    // A null pointer to a plain struct is written as a fresh Token in the Save form but as null in
    // the Typed one.
    EXPECT_EQ(ToJson(empty, JsonForm::Save), R"({"user":"","token":{"access":"","expires":0},"seen":[false,true],"counts":{}})");
    EXPECT_EQ(ToJson(empty, JsonForm::Typed), R"({"user":"","token":null,"seen":[false,true],"counts":{}})");
    // Reading is lenient: the text "3600" becomes a number, the unknown "extra" is skipped, and
    // null empties seen instead of leaving its default of two entries.
    EXPECT_EQ(ToJson(FromJson<Session>(R"({"token":{"expires":"3600","extra":[1]},"seen":null,"counts":{"b":2,"a":1.0}})", JsonForm::Save), JsonForm::Typed),
              R"({"user":"","token":{"access":"","expires":3600},"seen":[],"counts":{"b":2,"a":1}})");
}
TEST(JsonTest, FailuresNameThePlaceAndNeverTheText)
{
    // The message gives the path to the member, or the place in the text where reading stopped:
    // the h of hunter2 is the 14th character. The value itself stays out of it, so it cannot end
    // up in a log.
    struct { std::string got, wanted; } cases[] = {
        {Failure_<Session>(R"({"token":{"expires":"soon"}})", JsonForm::Save), "token.expires: a number was expected"},
        {Failure_<Session>(R"({"password": hunter2})", JsonForm::Save), "not JSON at byte 14"},
        {Failure_<Session>("[]", JsonForm::Save), "the whole: an object was expected"},
        {Failure_<Records>(R"([{"$type":"TestGame.Token, Game"}])", JsonForm::Typed), "[0]: an unknown class, or one that does not fit"},
        {Failure_<Records>(R"([{"$type":"No.Such, Game"}])", JsonForm::Typed), "[0]: an unknown class, or one that does not fit"}};
    for (auto& c : cases) EXPECT_EQ(c.got, c.wanted);
}
TEST(JsonTest, TreeKeepsOrderAndShortFloats)
{
    auto t = JsonTree::Object();
    t.Set("z", 0.1f).Set("a", JsonTree::List({1, true, nullptr, "x\n"}));
    EXPECT_EQ(t.Write(), R"({"z":0.1,"a":[1,true,null,"x\n"]})");
    auto back = JsonTree::Parse(t.Write());
    EXPECT_EQ(back.Write(), t.Write());
    // With true the name is matched whatever its case; the brackets below want it exact and give
    // none.
    EXPECT_EQ(back.Get("Z", true).Number(), 0.1);
    EXPECT_TRUE(back["Z"].IsNone());
}
TEST(TypesTest, MembersAreSetByExactNameWhereTheyFit)
{
    NumberConfig n;
    Config& c = n;
    // Set goes by the real class behind the Config reference. A whole number fits an enum but not
    // a bool, 3.5 is not rounded into an int, and a static member does not count as one.
    struct { const char* member; Value value; Fit answer; } cases[] = {
        {"Value", 3, Fit::Done}, {"Value", "three", Fit::DoesNotFit}, {"Value", 3.5f, Fit::DoesNotFit}, {"value", 3, Fit::NoSuchMember}, {"Kind_", 2, Fit::Done}, {"Kind_", Sort::Blob, Fit::Done},
        {"Position", Vector3{1, 2, 3}, Fit::Done}, {"Position", 1, Fit::DoesNotFit}, {"PrefabName", "Rod", Fit::Done}, {"Fold", 1, Fit::DoesNotFit}, {"SubValue", std::vector<int>{1}, Fit::Done}, {"Shared_", true, Fit::NoSuchMember}};
    for (auto& [member, value, answer] : cases) EXPECT_EQ(Set(c, member, value), answer) << member;
    // The values that did not fit left the first one in place.
    EXPECT_EQ(*Get(c, "Value").As<int>(), 3);
    std::string all;
    for (auto* t : Type::AllThatAre(*Type::Find("TestGame.Config"))) all += t->name + " ";
    // The base itself is not in the list, and the names come without their namespace.
    EXPECT_EQ(all, "MovableConfig NumberConfig ");
}
