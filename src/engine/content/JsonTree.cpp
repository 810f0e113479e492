/*
 * Holds JSON as a tree of values, with conversions from text through ParseJson and back through
 * JsonText. A node uses only the fields that its sort calls for, and whole serves both Int and
 * Bool. Getters do not throw on a wrong sort: they return the caller's fallback, or a shared empty
 * node, so lookups can be chained through absent members. References from Get and At point into
 * the tree and may not outlive a Set or Add on the same node.
 */
#include "engine/content/JsonTree.h"
#include "engine/content/Json.h"
#include "engine/content/JsonParse.h"
#include "engine/content/JsonText.h"
#include <algorithm>
#include <charconv>

// The double that looks like the float: 0.1 stays 0.1
JsonTree::JsonTree(float v) : sort(Sort::Float)
{
    // Widened directly, 0.1f would become 0.10000000149011612; its shortest text, "0.1", reads
    // back as the double 0.1.
    char text[32];
    auto end = std::to_chars(text, text + sizeof text, v).ptr;
    std::from_chars(text, end, number);
}
JsonTree JsonTree::List(std::vector<JsonTree> elements)
{
    JsonTree t;
    t.sort = Sort::List;
    t.elements = std::move(elements);
    return t;
}
JsonTree JsonTree::Object(std::vector<std::pair<std::string, JsonTree>> members)
{
    JsonTree t;
    t.sort = Sort::Object;
    t.members = std::move(members);
    return t;
}

static JsonTree From(const ParsedJson& j)
{
    switch (j.type()) {
    case ParsedJson::value_t::boolean: return j.get<bool>();
    // The parser files whole numbers without a minus sign as unsigned. Those above INT64_MAX
    // become doubles and lose their last digits; the rest fit Int.
    case ParsedJson::value_t::number_unsigned:
        if (j.get<uint64_t>() > uint64_t(INT64_MAX)) return j.get<double>();
        return j.get<int64_t>();
    case ParsedJson::value_t::number_integer: return j.get<int64_t>();
    case ParsedJson::value_t::number_float: return j.get<double>();
    case ParsedJson::value_t::string: return j.get<std::string>();
    case ParsedJson::value_t::array: {
        // Starts as a list, not as none, so that an empty array stays one.
        auto list = JsonTree::List();
        for (auto& e : j) list.Add(From(e));
        return list;
    }
    case ParsedJson::value_t::object: {
        // Gathered directly, without the search for an equal name that Set makes each time.
        std::vector<std::pair<std::string, JsonTree>> members;
        for (auto& [key, v] : j.items()) members.emplace_back(key, From(v));
        return JsonTree::Object(std::move(members));
    }
    default: return {};
    }
}
JsonTree JsonTree::Parse(const std::string& text)
{
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) return {};
    return From(ParseJson(text));
}

static void Write(const JsonTree& t, JsonText& out, bool leaveOutNone)
{
    switch (t.Is()) {
    case JsonTree::Sort::None: out.Word("null"); break;
    case JsonTree::Sort::Bool: out.Word(t.Bool() ? "true" : "false"); break;
    case JsonTree::Sort::Int: out.Number(t.Int()); break;
    case JsonTree::Sort::Float: out.Number(t.Number()); break;
    case JsonTree::Sort::Text: out.Text(t.Text()); break;
    case JsonTree::Sort::List:
        out.Open('[');
        for (auto& e : t.Elements()) { out.Next(); Write(e, out, leaveOutNone); }
        out.Close(']');
        break;
    case JsonTree::Sort::Object:
        out.Open('{');
        // Only members are left out. A none within a list is still written as null, since dropping
        // it would shift the elements after it.
        for (auto& [key, v] : t.Members()) if (!leaveOutNone || !v.IsNone()) { out.Key(key); Write(v, out, leaveOutNone); }
        out.Close('}');
        break;
    }
}
std::string JsonTree::Write(bool indent, bool leaveOutNone) const
{
    JsonText out;
    out.indent = indent;
    ::Write(*this, out, leaveOutNone);
    return std::move(out.text);
}

bool JsonTree::Bool(bool other) const { return sort == Sort::Bool ? whole != 0 : other; }
int64_t JsonTree::Int(int64_t other) const
{
    if (sort == Sort::Int) return whole;
    // Cuts towards zero: 2.9 gives 2 and -2.9 gives -2. The bound keeps the cast within int64_t,
    // and NaN fails it too.
    if (sort == Sort::Float && std::abs(number) < 9e15) return int64_t(number);
    int64_t v;
    // The whole text must be a whole number: "12" gives 12, but "12.5" and "" give other.
    if (sort == Sort::Text) if (auto r = std::from_chars(text.data(), text.data() + text.size(), v); r.ec == std::errc() && r.ptr == text.data() + text.size()) return v;
    return other;
}
double JsonTree::Number(double other) const
{
    if (sort == Sort::Int) return double(whole);
    if (sort == Sort::Float) return number;
    double v;
    if (sort == Sort::Text) if (auto r = std::from_chars(text.data(), text.data() + text.size(), v); r.ec == std::errc() && r.ptr == text.data() + text.size()) return v;
    return other;
}
std::string JsonTree::Text(std::string other) const { return sort == Sort::Text ? text : other; }
// Numbers, lists and objects come out as compact JSON, so the double 5.0 gives "5".
std::string JsonTree::AsText() const { return sort == Sort::Bool ? whole ? "True" : "False" : sort == Sort::None ? "" : sort == Sort::Text ? text : Write(); }

const JsonTree& JsonTree::Get(std::string_view member, bool anyCase) const
{
    static const JsonTree none;
    // The casts matter: tolower is undefined for negative characters.
    auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    // With anyCase an earlier near match beats a later exact one: in {"ID":1,"id":2}, "id" finds
    // 1.
    for (auto& [key, v] : members) if (key == member || (anyCase && std::ranges::equal(key, member, same))) return v;
    return none;
}
bool JsonTree::Has(std::string_view member) const
{
    // A member that holds null counts as present, which Get alone cannot tell from an absent one.
    for (auto& [key, v] : members) if (key == member) return true;
    return false;
}
JsonTree& JsonTree::Set(std::string_view member, JsonTree value)
{
    if (IsNone()) sort = Sort::Object;
    // A member that exists keeps its place among the others; a new one goes to the end.
    for (auto& [key, v] : members) if (key == member) { v = std::move(value); return *this; }
    members.emplace_back(std::string(member), std::move(value));
    return *this;
}
JsonTree& JsonTree::Add(JsonTree element)
{
    if (IsNone()) sort = Sort::List;
    elements.push_back(std::move(element));
    return *this;
}
const JsonTree& JsonTree::At(size_t i) const
{
    static const JsonTree none;
    // Looks among list elements only, whereas Size counts the members of an object.
    return i < elements.size() ? elements[i] : none;
}
