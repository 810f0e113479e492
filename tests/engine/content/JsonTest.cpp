/*
 * These tests pin down how described records become JSON, BSON and JsonTree values and come back,
 * and how members are reached by name. Most write a record, compare the exact text, read it again
 * and write it once more, so a loss on either side shows. JsonForm::Typed and JsonForm::Save
 * differ in how they treat nulls, floats and unknown classes, and each test names the form it
 * means. The later tests use the type descriptions directly to set, get, compare and copy.
 */
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/content/TestRecords.h"
#include <gtest/gtest.h>

using namespace TestGame;
using Records = std::vector<std::shared_ptr<Config>>;

// A successful read returns "read", so a case that should fail but does not shows up as a plain
// mismatch in the table. Exceptions other than JsonError are let through.
template<class T> static std::string Failure_(const char* text, JsonForm form)
{
    try { FromJson<T>(text, form); return "read"; } catch (const JsonError& e) { return e.what(); }
}
TEST(JsonTest, TypedFormNamesClassesAndReadsBackTheSame)
{
    auto n = std::make_shared<NumberConfig>();
    n->Value = 3; n->Position = {0.1f, 5, -0.17311f}; n->Kind_ = Sort::Ball; n->SubValue = {2, 4};
    // In the typed form an unset text is null and a whole float keeps its ".0", while the save
    // form below writes "" and 5. The enumerator Ball is written as its number, 1.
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
    // "z" goes in before "a" so that a container sorting its keys would be noticed.
    s.data["z"] = n;
    s.data["a"] = std::make_shared<MovableConfig>();
    auto text = ToJson(s, JsonForm::Save);
    EXPECT_EQ(text, R"({"keys":["z","a"],"values":[{"$type":"TestGame.NumberConfig, Game","Kind_":0,"Value":7,"Fold":false,"SubValue":[],"PrefabName":"","Position":{"x":0,"y":0,"z":0}},{"$type":"TestGame.MovableConfig, Game","MovPosition":{"x":0,"y":0,"z":0},"PrefabName":"","Position":{"x":0,"y":5,"z":0}}]})");
    EXPECT_EQ(ToJson(FromJson<Storage>(text, JsonForm::Save), JsonForm::Save), text);
    // 13 is the length of "MovableConfig". The save form must carry the whole record through
    // unread, whereas the typed form refuses an unknown class, as the failures below show.
    text.replace(text.find("MovableConfig"), 13, "Gone");
    EXPECT_EQ(ToJson(FromJson<Storage>(text, JsonForm::Save), JsonForm::Save), text);      // a class that only another build knows
    Session empty;
    EXPECT_EQ(ToJson(empty, JsonForm::Save), R"({"user":"","token":{"access":"","expires":0},"seen":[false,true],"counts":{}})");
    EXPECT_EQ(ToJson(empty, JsonForm::Typed), R"({"user":"","token":null,"seen":[false,true],"counts":{}})");
    // Reading a save is lenient: the text "3600" becomes a number, the unknown member extra is
    // skipped, 1.0 fits an integer, and a null list becomes empty instead of keeping its default
    // of two entries.
    EXPECT_EQ(ToJson(FromJson<Session>(R"({"token":{"expires":"3600","extra":[1]},"seen":null,"counts":{"b":2,"a":1.0}})", JsonForm::Save), JsonForm::Typed),
              R"({"user":"","token":{"access":"","expires":3600},"seen":[],"counts":{"b":2,"a":1}})");
}
TEST(JsonTest, FailuresNameThePlaceAndNeverTheText)
{
    std::string wide = "{";
    // Each member takes 6 bytes after the opening brace, so the 20001st begins at offset 1 + 20000
    // * 6 = 120001. The fault at byte 120005 therefore lies in that last member, and it is met
    // before the missing closing brace.
    for (int i = 0; i <= 20000; ++i) wide += "\"a\":0,";
    // Messages may name members of the class but not keys or values from the input: the key
    // "hunter2" is given as "entry 2". Numbers are checked against the member that receives them,
    // so 256 is too large for amount and -1 does not fit the unsigned id. A class name must be
    // known, complete with its namespace, and fit the list it stands in.
    struct { std::string got, wanted; } cases[] = {
        {Failure_<Session>(wide.c_str(), JsonForm::Save), "too many members at byte 120005"},
        {Failure_<Session>(R"({"token":{"expires":"soon"}})", JsonForm::Save), "token.expires: a number was expected"},
        {Failure_<Session>(R"({"password": hunter2})", JsonForm::Save), "not JSON at byte 14"},
        {Failure_<Session>("[]", JsonForm::Save), "the whole: an object was expected"},
        {Failure_<Session>(R"({"counts":{"a":1,"hunter2":"x"}})", JsonForm::Save), "counts[entry 2]: a number was expected"},
        {Failure_<Node>(R"({"weight":1e40})", JsonForm::Save), "weight: the number is too large"},
        {Failure_<Node>(R"({"weight":"inf"})", JsonForm::Save), "weight: a number was expected"},
        {Failure_<Node>(R"({"token":{"expires":3000000000}})", JsonForm::Save), "token.expires: the number is too large"},
        {Failure_<Node>(R"({"amount":256})", JsonForm::Save), "amount: the number is too large"},
        {Failure_<Node>(R"({"id":-1})", JsonForm::Save), "id: the number is too large"},
        {Failure_<Session>(std::string(200000, '[').c_str(), JsonForm::Typed), "nested too deeply at byte 257"},
        {Failure_<Records>(R"([{"$type":"TestGame.Token, Game"}])", JsonForm::Typed), "[0]: an unknown class, or one that does not fit"},
        {Failure_<Records>(R"([{"$type":"NumberConfig, Game"}])", JsonForm::Typed), "[0]: an unknown class, or one that does not fit"},
        {Failure_<Records>(R"([{"$type":"No.Such, Game"}])", JsonForm::Typed), "[0]: an unknown class, or one that does not fit"}};
    for (auto& c : cases) EXPECT_EQ(c.got, c.wanted);
}
TEST(JsonTest, AMissingRecordComesBackEmptyInTheSaveForm)
{
    // A record that is absent and one that is null are treated alike. The save form makes an empty
    // record of both, so its readers can use token without asking; the typed form leaves the
    // pointer null.
    for (auto* text : {"{}", R"({"token":null})"}) {
        auto saved = FromJson<Session>(text, JsonForm::Save);
        ASSERT_TRUE(saved.token) << text;
        EXPECT_EQ(saved.token->access, "");
        EXPECT_FALSE(FromJson<Session>(text, JsonForm::Typed).token) << text;
    }
}
TEST(JsonTest, EveryValueReadsBack)
{
    LargeStorage s;
    s.data["a"] = std::make_shared<MovableConfig>();       // kept by the hooks of its base
    EXPECT_TRUE(FromJson<LargeStorage>(ToJson(s, JsonForm::Save), JsonForm::Save).data["a"]);

    Node n;
    // The largest 64-bit number would lose digits if it passed through a double on the way.
    n.id = UINT64_MAX;
    n.amount = Small(200);
    n.weight = 100000;
    n.token.access = "Zo\xe9 \"7\"\n";                     // an ill-formed byte must not make the whole unreadable
    auto text = ToJson(n, JsonForm::Typed);
    EXPECT_EQ(text, "{\"next\":null,\"all\":[],\"token\":{\"access\":\"Zo\uFFFD \\\"7\\\"\\n\",\"expires\":0},\"id\":18446744073709551615,\"amount\":200,\"weight\":100000.0}");
    // The bad byte was replaced while writing, so from here on text and record agree.
    EXPECT_EQ(ToJson(FromJson<Node>(text, JsonForm::Typed), JsonForm::Typed), text);

    auto self = std::make_shared<Node>();
    self->next = self;
    // A record that holds itself has no end in JSON, so writing must throw instead of recursing
    // for ever.
    EXPECT_THROW(ToJson(*self, JsonForm::Typed), JsonError);
    // Breaks the ring; otherwise the node would keep itself alive.
    self->next = nullptr;
}
TEST(JsonTest, BsonHoldsPlainRecords)
{
    Token t{"key", 7}, back;
    auto bytes = WriteBson(KindOf<Token>(), &t);
    ReadBson(KindOf<Token>(), &back, bytes);
    EXPECT_EQ(back.access + std::to_string(back.expires), "key7");
    std::vector<int> list{1};
    // A list cannot stand at the top here, only a record can.
    EXPECT_THROW(WriteBson(KindOf<std::vector<int>>(), &list), JsonError);
    // Half of the bytes must give an error, not a half-filled record taken for a whole one.
    bytes.resize(bytes.size() / 2);
    EXPECT_THROW(ReadBson(KindOf<Token>(), &back, bytes), JsonError);
    std::vector<uint8_t> deep;                             // lists in lists, each of one element
    for (int i = 0; i < 200000; ++i) deep.insert(deep.end(), {0xff, 0xff, 0xff, 0x7f, 4, 'a', 0});
    // With 200000 levels the reader has to stop at a limit of its own, before the stack runs out.
    EXPECT_THROW(ReadBson(KindOf<Token>(), &back, deep), JsonError);
}
TEST(JsonTest, TreeKeepsOrderAndShortFloats)
{
    auto t = JsonTree::Object();
    t.Set("z", 0.1f).Set("a", JsonTree::List({1, true, nullptr, "x\n"}));
    EXPECT_EQ(t.Write(), R"({"z":0.1,"a":[1,true,null,"x\n"]})");
    auto back = JsonTree::Parse(t.Write());
    EXPECT_EQ(back.Write(), t.Write());
    // 0.1f widened to a double would be 0.10000000149, so the shortest text of the float is kept
    // and reads back as 0.1. The flag makes Get ignore letter case; the index operator stays exact
    // and answers with none.
    EXPECT_EQ(back.Get("Z", true).Number(), 0.1);
    EXPECT_TRUE(back["Z"].IsNone());
    // The brackets are balanced, so only the depth can be the reason for the error.
    EXPECT_THROW(JsonTree::Parse(std::string(200000, '[') + std::string(200000, ']')), JsonError);
}
TEST(TypesTest, MembersAreSetByExactNameWhereTheyFit)
{
    NumberConfig n;
    Config& c = n;
    // Values are not converted: 3.5f does not fit an int, nor 1 a bool. Only an enum also takes
    // its number. The cases run in order on one record, and the refused ones must leave Value at
    // the 3 set first.
    struct { const char* member; Value value; Fit answer; } cases[] = {
        {"Value", 3, Fit::Done}, {"Value", "three", Fit::DoesNotFit}, {"Value", 3.5f, Fit::DoesNotFit}, {"value", 3, Fit::NoSuchMember}, {"Kind_", 2, Fit::Done}, {"Kind_", Sort::Blob, Fit::Done},
        {"Position", Vector3{1, 2, 3}, Fit::Done}, {"Position", 1, Fit::DoesNotFit}, {"PrefabName", "Rod", Fit::Done}, {"Fold", 1, Fit::DoesNotFit}, {"SubValue", std::vector<int>{1}, Fit::Done}, {"Shared_", true, Fit::NoSuchMember}};
    for (auto& [member, value, answer] : cases) EXPECT_EQ(Set(c, member, value), answer) << member;
    EXPECT_EQ(*Get(c, "Value").As<int>(), 3);
    std::string all;
    for (auto* t : Type::AllThatAre(*Type::Find("TestGame.Config"))) all += t->name + " ";
    // Derived classes come in the order of their full names, which puts A.Twin and B.Twin first.
    // Config itself is not among them.
    EXPECT_EQ(all, "Twin Twin MovableConfig NumberConfig ");
}
TEST(TypesTest, ValuesAreTheSameWhenAllTheyHoldIs)
{
    auto map = [](const char* key, int v) { TextMap<int> m; m[key] = v; return m; };
    auto a = std::make_shared<Node>(), b = std::make_shared<Node>();
    // Maps and plain records are compared by what they hold, shared records by identity: a and b
    // are equal in content but two objects. 1 and 1.f differ because their types do.
    struct { Value a, b; bool same; } cases[] = {
        {map("x", 1), map("x", 1), true}, {map("x", 1), map("y", 1), false}, {map("x", 1), map("x", 2), false},
        {Token{"a", 1}, Token{"a", 1}, true}, {Token{"a", 1}, Token{"b", 1}, false}, {Token{"a", 1}, Token{"a", 2}, false},
        {a, a, true}, {a, b, false}, {1, 1.f, false}};
    for (auto& c : cases) EXPECT_EQ(c.a == c.b, c.same) << &c - cases;
}
TEST(TypesTest, PrivateMembersOnRequest)
{
    Storage s;
    EXPECT_EQ(Set(s, "keys", std::vector<std::string>{"a"}), Fit::NoSuchMember);
    EXPECT_EQ(Set(s, "keys", std::vector<std::string>{"a"}, true), Fit::Done);
    // Without the flag a private member looks just like one that does not exist.
    EXPECT_FALSE(Get(s, "keys"));
    EXPECT_EQ(Get(s, "keys", true), (std::vector<std::string>{"a"}));
}
TEST(TypesTest, CopiesAreDeepAndKeepTheirShape)
{
    auto a = std::make_shared<Node>();
    a->next = std::make_shared<Node>();
    a->next->next = a;                                     // a ring
    // The same node stands in the list twice and is also next. The copy must make one new node for
    // all three places, which also lets the ring end.
    a->all = {a->next, a->next};
    a->next->token.access = "x";
    auto b = CopyOf(a);
    EXPECT_NE(b, a);
    EXPECT_NE(b->next, a->next);
    EXPECT_EQ(b->next->next, b);
    EXPECT_EQ(b->all, (std::vector{b->next, b->next}));
    EXPECT_EQ(b->next->token.access, "x");
    // Both rings are opened by hand, or their shared pointers would never free them.
    for (auto& n : {a, b}) { n->next->next = nullptr; }
    struct Undescribed : Record {};
    // The pointer is to Record, but the class of the object itself decides, and that one has no
    // description to copy by.
    EXPECT_THROW(CopyOf(std::shared_ptr<Record>(std::make_shared<Undescribed>())), std::invalid_argument);
}
TEST(TypesTest, NamesOfEnumeratorsAndArguments)
{
    auto& k = KindOf<Sort>();
    EXPECT_EQ(EnumNames(k), (std::vector<std::string>{"Rod", "Ball", "Blob"}));
    EXPECT_EQ(EnumValue(k, "Blob"), 2);
    EXPECT_FALSE(EnumValue(k, "blob"));
    // The third argument ignores letter case, the fourth accepts a number written as text. Both
    // are off by default, so "blob" and "1" are refused above and below.
    EXPECT_EQ(EnumValue(k, "blob", true), 2);
    EXPECT_FALSE(EnumValue(k, "1"));
    EXPECT_EQ(EnumValue(k, "1", false, true), 1);
    EXPECT_EQ(Type::Find("TokenShelf")->ArgumentOf("TestGame.Shelf"), Type::Of(typeid(Token)));
    // The name of the base must match as a whole; a mere beginning of it finds nothing.
    EXPECT_EQ(Type::Find("TokenShelf")->ArgumentOf("TestGame.Shel"), nullptr);
}
