/*
 * Turns described values into JSON or BSON and back, following a value's Kind and, for records,
 * its Type member by member. Writer walks the value and appends to the text it inherits from
 * JsonText; Reader walks the parsed tree beside the same descriptions and fills memory that
 * already exists. Both ask Stands which members a form holds, so a change there alters writing and
 * reading at once. Text passes CheckShape before the parser sees it, and binary input passes
 * BsonCheck. Refused input ends in a JsonError, which can leave the target partly filled.
 */
#include "engine/base/Hashes.h"
#include "engine/content/Json.h"
#include "engine/content/JsonParse.h"
#include "engine/content/JsonText.h"
#include "engine/base/Unicode.h"

// Stands after the class name in "$type": writer and reader agree on it
static const char* const LibraryName = "Game";

// Typed takes whatever is not marked NotStored. Save takes members marked Saved, even Private
// ones, and beyond those only plain fields: a member with a getter needs the Saved mark to get in.
static bool Stands(const Member& m, JsonForm form) {
    if (form == JsonForm::Typed) return !(m.marks & Member::NotStored);
    return (m.marks & Member::Saved) || (!m.get && !(m.marks & (Member::Private | Member::NotStored)));
}

// ---- writing --------------------------------------------------------------------------
class Writer : public JsonText {
public:
    explicit Writer(JsonForm f) : form(f) { point = f == JsonForm::Typed; }
    JsonForm form;
    void Numbers(std::initializer_list<std::pair<const char*, float>> l) { Open('{'); for (auto& [k, v] : l) { Key(k); Number(v); } Close('}'); }

    // `declared`: the class that the reader will expect without being told
    void Record(void* o, const Type* type, const Type* declared, bool alwaysNamed = false) {
        if (!type) throw JsonError("a record's class does not describe itself");
        // A record that reaches itself through its members would recurse without end; the limit
        // makes that an error before the stack runs out. Depth counts open lists as well as
        // objects.
        if (Depth() > MostJsonDepth) throw JsonError("a record of class " + type->name + " holds itself");
        // Runs before any member is looked at, so that what it prepares gets into the text.
        type->BeforeWriting(o);
        Open('{');
        // Named only where the reader could not tell the class from the declaration, or where
        // alwaysNamed asks for it. The name precedes the members.
        if (alwaysNamed || type != declared) { Key("$type"); Text(type->fullName + ", " + LibraryName); }
        type->Each(o, [&](const Member& m, void* part) {
            if (!Stands(m, form)) return;
            Key(m.name);
            if (!m.get) return Value(*m.kind, static_cast<char*>(part) + m.offset, m.marks);
            // A member with a getter is not read from an address, so its value goes into a
            // temporary of its kind, which is dropped even if writing throws.
            std::unique_ptr<void, void (*)(void*)> v(m.kind->make(), m.kind->drop);
            m.get(part, v.get());
            Value(*m.kind, v.get(), m.marks);
        });
        Close('}');
    }
    void Value(const Kind& k, const void* p, int marks = 0) {
        auto* at = const_cast<void*>(p);
        switch (k.sort) {
        case Kind::Bool: Word(*static_cast<const bool*>(p) ? "true" : "false"); break;
        // 2^63 and above go out as uint64_t, since as int64_t they would turn negative; the rest,
        // negative numbers included, go out as int64_t.
        case Kind::Int: case Kind::Enum: { Whole n = ReadNumber(k, p); if (n > INT64_MAX) Number(uint64_t(n)); else Number(int64_t(n)); break; }
        case Kind::Float: Number(*static_cast<const float*>(p)); break;
        case Kind::Double: Number(*static_cast<const double*>(p)); break;
        case Kind::Text: Text(*static_cast<const std::string*>(p)); break;
        case Kind::Vector2_: { auto& v = *static_cast<const Vector2*>(p); Numbers({{"x", v.x}, {"y", v.y}}); break; }
        case Kind::Vector3_: { auto& v = *static_cast<const Vector3*>(p); Numbers({{"x", v.x}, {"y", v.y}, {"z", v.z}}); break; }
        case Kind::Colour_: { auto& v = *static_cast<const Colour*>(p); Numbers({{"r", v.r}, {"g", v.g}, {"b", v.b}, {"a", v.a}}); break; }
        // In a save an unset optional is written as the empty value of its element. Unless that is
        // null, it reads back as set.
        case Kind::Optional:
            if (k.count(p)) Value(k.element(), k.at(at, 0), marks);
            else if (form == JsonForm::Save) Empty(k.element());
            else Word("null");
            break;
        case Kind::List:
            Open('['); for (size_t i = 0, n = k.count(p); i < n; ++i) { Next(); Value(k.element(), k.at(at, i), marks); } Close(']'); break;
        case Kind::Map:
            Open('{'); for (size_t i = 0, n = k.count(p); i < n; ++i) { Key(k.keyAt(p, i)); Value(k.element(), k.at(at, i), marks); } Close('}'); break;
        case Kind::Record: Record(at, Type::Of(*k.target), Type::Of(*k.target)); break;
        // The order of the branches matters. None comes first, then an UnknownRecord, whose kept
        // text goes out as it stands. Typed names the class where it differs from the declared
        // one, MixedClasses names it every time, and any other save writes the declared class
        // only: members that a derived class adds are left out. The last branch passes no type, so
        // that Record throws.
        case Kind::Shared: {
            auto r = k.record(p);
            auto* declared = Type::Of(*k.target);
            if (!r.object) { if (form == JsonForm::Save && !(marks & Member::MixedClasses)) Empty(k); else Word("null"); }
            else if (*r.type == typeid(UnknownRecord)) Word(static_cast<const UnknownRecord*>(r.object)->text.c_str());
            else if (form == JsonForm::Typed) Record(r.object, Type::Of(*r.type), declared);
            else if (marks & Member::MixedClasses) Record(r.object, Type::Of(*r.type), declared, true);
            else if (auto* is = Type::Of(*r.type); is && declared) Record(is->Cast(r.object, *declared), declared, declared);
            else Record(r.object, nullptr, nullptr);
            break;
        }
        case Kind::Bytes: Text(Hashes::Base64(*static_cast<const Bytes*>(p))); break;
        case Kind::Ref: case Kind::Asset: throw JsonError("references and assets are not stored");
        }
    }
    // The save form knows no "none"
    void Empty(const Kind& k) {
        // For a record whose only empty member is of its own class, the outermost object is depth
        // 1 and each empty one goes a level deeper. At depth 8 the member becomes null, which
        // leaves eight objects inside each other.
        if (Depth() > 7) { Word("null"); return; }          // a record that holds its own kind
        std::unique_ptr<void, void (*)(void*)> v(k.make(), k.drop);
        // A shared value needs a real object made for it: a fresh one that holds none would send
        // Value straight back here.
        if (k.sort != Kind::Shared) return Value(k, v.get());
        auto* t = Type::Of(*k.target);
        if (!t || !t->from.makeShared) { Word("null"); return; }
        auto made = t->from.makeShared();
        if (!made) { Word("null"); return; }
        Record(made.get(), t, t);
    }
};
std::string WriteJson(const Kind& k, const void* v, JsonForm form, bool indent) {
    Writer w(form);
    w.indent = indent;
    w.Value(k, v);
    // The text is a member of a local, which return alone would copy.
    return std::move(w.text);
}

// ---- reading ------------------------------------------------------------------------
static void CheckShape(const std::string& text, int mostMembers) {
    int depth = 0, members[MostJsonDepth + 1]{};           // of each open object
    bool quoted = false;
    // Looks at quotes, brackets and colons only; the parser judges the rest. A colon outside
    // quotes counts for the innermost open bracket: {"a":{"b":1},"c":2} ends with members[1] at 2
    // and members[2] at 1. Stray closing brackets can take depth below zero, hence the tests
    // before the array is used.
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // Within quotes a backslash skips the character after it, so an escaped quote does not end
        // the string.
        if (c == '"') quoted = !quoted;
        else if (quoted) i += c == '\\';
        else if (c == ']' || c == '}') --depth;
        else if (c == '[' || c == '{') {
            // Has to throw before the array is touched: its last slot is MostJsonDepth.
            if (++depth > MostJsonDepth) throw JsonError("nested too deeply at byte " + std::to_string(i + 1));
            if (depth >= 0) members[depth] = 0;
        } else if (c == ':' && depth >= 0 && ++members[depth] > mostMembers) throw JsonError("too many members at byte " + std::to_string(i + 1));
    }
}
template<class J> static J Parse(const std::string& text) {
    // The ordered kind searches its members for every new one, so 20000 in one object already mean
    // some 200 million comparisons. The sorted kind gets no real limit.
    CheckShape(text, std::is_same_v<J, ParsedJson> ? 20000 : INT_MAX);         // those that keep their order take time by their square
    // Text is mended only after a failure, and parsed again only if mending changed it, so the
    // retry cannot go on for ever. The byte reported then counts in the mended text. A number such
    // as 1e999 raises another exception and reaches the second handler.
    try { return J::parse(text); }
    catch (const typename J::parse_error& e) {             // its own message repeats the text
        if (auto mended = Unicode::From(Unicode::Characters(text)); mended != text) return Parse<J>(mended);   // ill-formed bytes read as the replacement character
        throw JsonError("not JSON at byte " + std::to_string(e.byte));
    }
    catch (const typename J::exception&) { throw JsonError("not JSON: a number out of range"); }
}
ParsedJson ParseJson(const std::string& text) { return Parse<ParsedJson>(text); }
nlohmann::json ParseCatalogue(const std::string& text) { return Parse<nlohmann::json>(text); }
class Reader {
public:
    JsonForm form;
    std::string place;
    int depth = 0;                                         // of records
    [[noreturn]] void Fail(const std::string& what) { throw JsonError((place.empty() ? "the whole" : place) + ": " + what); }
    // Builds paths such as doors[2].position for Fail. A throw skips the shortening, which does
    // not matter because it ends the whole read.
    template<class F> void At(const std::string& step, F f) { size_t n = place.size(); place += step; f(); place.resize(n); }

    // Numbers written as texts count too, such as "12.5". from_chars also accepts "inf" and "nan",
    // which isfinite turns away.
    double Number(const ParsedJson& j) {
        if (j.is_number()) return j.get<double>();
        double d;
        if (Written(j, d) && std::isfinite(d)) return d;
        Fail("a number was expected");
    }
    // The number must fill the whole text: "12a", " 12" and "" give false.
    template<class N> static bool Written(const ParsedJson& j, N& n) {     // as a text
        if (!j.is_string()) return false;
        auto& s = j.get_ref<const std::string&>();
        auto r = std::from_chars(s.data(), s.data() + s.size(), n);
        return r.ec == std::errc() && r.ptr == s.data() + s.size();
    }
    float Single(const ParsedJson& j) {
        // 1e39 is a finite double but lies beyond the largest float, about 3.4e38, so the test
        // comes after narrowing.
        auto f = float(Number(j));
        if (!std::isfinite(f)) Fail("the number is too large");
        return f;
    }
    Whole WholeNumber(const ParsedJson& j) {
        // Unsigned comes first because is_number_integer is true for it as well, and int64_t would
        // wrap from 2^63 on.
        if (j.is_number_unsigned()) return j.get<uint64_t>();
        if (int64_t n; Written(j, n)) return n;
        if (j.is_number_integer()) return j.get<int64_t>();
        // Takes 3.0 or "1e3" as whole numbers. Up to 9e15, just below 2^53, a double holds each
        // whole number exactly; beyond that it may already have been rounded.
        double d = Number(j);
        if (d != std::floor(d) || std::fabs(d) > 9e15) Fail("a whole number was expected");
        return Whole(d);
    }
    void Members(void* o, const Type* type, const ParsedJson& j) {
        ++depth;
        // Led by the class, not by the text: members that the class lacks are passed over without
        // an error, and those that the text lacks keep their value unless FillMissing makes a
        // record.
        type->Each(o, [&](const Member& m, void* part) {
            if (!Stands(m, form)) return;
            auto f = j.find(m.name);
            if (f == j.end()) { if (!m.get) FillMissing(*m.kind, static_cast<char*>(part) + m.offset, m.marks); return; }
            At(std::string(place.empty() ? "" : ".") + m.name, [&] {
                if (!m.set) return Value(*m.kind, static_cast<char*>(part) + m.offset, *f, m.marks);
                std::unique_ptr<void, void (*)(void*)> v(m.kind->make(), m.kind->drop);
                // The temporary starts from the present value, so parts that the text lacks
                // survive the set below: {"x":5} changes only x of a vector.
                m.get(part, v.get());
                Value(*m.kind, v.get(), *f, m.marks);
                m.set(part, v.get());
            });
        });
        // Runs once all members are in. Nested records have finished theirs by then.
        type->AfterReading(o);
        --depth;
    }
    // The save form knows no "none": a record that the text lacks comes back with empty values
    void FillMissing(const Kind& k, void* p, int marks) {
        // An object that is already there is kept. The depth test ends the chain for a class that
        // holds its own kind, since filling one record fills the missing ones inside it.
        if (form != JsonForm::Save || k.sort != Kind::Shared || (marks & Member::MixedClasses) || depth > 7 || k.record(p).object) return;
        // Makes one object as a trial and drops it: where none can be made, Value would fail,
        // whereas a missing member is no error. The empty object then leaves the new record with
        // its constructor's values.
        if (auto* t = Type::Of(*k.target); t && t->from.makeShared && t->from.makeShared()) Value(k, p, ParsedJson::object(), marks);
    }
    void Value(const Kind& k, void* p, const ParsedJson& j, int marks = 0) {
        // A shared value is emptied first because FillMissing leaves an existing object alone. In
        // a save it may then get a fresh record; in Typed it stays none.
        if (j.is_null()) {                                 // none where there can be none; else what the constructor set
            if (k.sort == Kind::Optional || k.sort == Kind::List || k.sort == Kind::Map) k.renew(p, 0);
            else if (k.sort == Kind::Text) static_cast<std::string*>(p)->clear();
            else if (k.sort == Kind::Shared) { k.setRecord(p, nullptr, nullptr); FillMissing(k, p, marks); }
            return;
        }
        switch (k.sort) {
        case Kind::Bool: if (!j.is_boolean()) Fail("true or false was expected"); *static_cast<bool*>(p) = j.get<bool>(); break;
        case Kind::Int: case Kind::Enum: if (!WriteNumber(k, p, WholeNumber(j))) Fail("the number is too large"); break;
        case Kind::Float: *static_cast<float*>(p) = Single(j); break;
        case Kind::Double: *static_cast<double*>(p) = Number(j); break;
        case Kind::Text: if (!j.is_string()) Fail("a text was expected"); *static_cast<std::string*>(p) = j.get<std::string>(); break;
        case Kind::Vector2_: Parts(j, {{"x", &static_cast<Vector2*>(p)->x}, {"y", &static_cast<Vector2*>(p)->y}}); break;
        case Kind::Vector3_: { auto& v = *static_cast<Vector3*>(p); Parts(j, {{"x", &v.x}, {"y", &v.y}, {"z", &v.z}}); break; }
        case Kind::Colour_: { auto& v = *static_cast<Colour*>(p); Parts(j, {{"r", &v.r}, {"g", &v.g}, {"b", &v.b}, {"a", &v.a}}); break; }
        case Kind::Optional: k.renew(p, 1); Value(k.element(), k.at(p, 0), j, marks); break;
        case Kind::List:
            if (!j.is_array()) Fail("a list was expected");
            // Sized once before the loop, so that no element has to move while it is being read.
            k.renew(p, j.size());
            for (size_t i = 0; i < j.size(); ++i) At("[" + std::to_string(i) + "]", [&] { Value(k.element(), k.at(p, i), j[i], marks); });
            break;
        case Kind::Map:
            if (!j.is_object()) Fail("an object was expected");
            k.renew(p, 0);
            // The place gives the entry's number, not its key, as keys are part of the text that
            // errors must not repeat.
            for (auto& [key, v] : j.items()) At("[entry " + std::to_string(k.count(p) + 1) + "]", [&] { Value(k.element(), k.key(p, key), v, marks); });
            break;
        case Kind::Record: if (!j.is_object()) Fail("an object was expected"); Members(p, Type::Of(*k.target), j); break;
        case Kind::Shared: {
            if (!j.is_object()) Fail("an object was expected");
            auto* declared = Type::Of(*k.target);
            auto* type = declared;
            // Elsewhere "$type" is ignored and the declared class is used. The name ends at the
            // first comma: "A.B, Game" gives "A.B", and without a comma the whole text counts.
            if (auto t = j.find("$type"); t != j.end() && t->is_string() && (form == JsonForm::Typed || marks & Member::MixedClasses)) {
                auto& full = t->get_ref<const std::string&>();
                type = Type::Named(std::string_view(full).substr(0, full.find(',')));
                // The text may choose only a class that is known, fits the declared one and can be
                // made. A save keeps going without it, Typed fails.
                if (!type || !declared || !type->Is(*declared) || !type->from.makeShared) {
                    if (form == JsonForm::Save) return KeepUnknown(k, p, j);
                    Fail("an unknown class, or one that does not fit");
                }
            }
            // Filled in place, so members that the text lacks keep what the constructor gave them.
            if (auto r = k.record(p); r.object && Type::Of(*r.type) == type) return Members(r.object, type, j);   // the one that the constructor made
            auto made = type && type->from.makeShared ? type->from.makeShared() : nullptr;
            if (!made) Fail("the class is not named");
            // Stored only after it is filled: a failure inside leaves the old pointer in place.
            // Members needs the address as the real class, setRecord the one as the declared
            // class, and the cast must come before made is moved away.
            Members(made.get(), type, j);
            void* as = type->Cast(made.get(), *declared);
            k.setRecord(p, std::move(made), as);
            break;
        }
        case Kind::Bytes: if (!j.is_string() || !Hashes::FromBase64(j.get_ref<const std::string&>(), *static_cast<Bytes*>(p))) Fail("base64 was expected"); break;
        case Kind::Ref: case Kind::Asset: Fail("references and assets are not stored");
        }
    }
    void KeepUnknown(const Kind& k, void* p, const ParsedJson& j) {
        // An UnknownRecord fits only where plain Record is declared. A pointer to any other class
        // becomes none, and that record's data is lost at the next save.
        if (k.target != &slotOf<Record>) return k.setRecord(p, nullptr, nullptr);
        auto kept = std::make_shared<UnknownRecord>();
        kept->text = j.dump();
        k.setRecord(p, kept, static_cast<Record*>(kept.get()));
    }
    void Parts(const ParsedJson& j, std::initializer_list<std::pair<const char*, float*>> parts) {
        if (!j.is_object()) Fail("an object was expected");
        // An absent or null part keeps its value.
        for (auto& [name, f] : parts) if (auto v = j.find(name); v != j.end() && !v->is_null()) *f = Single(*v);
    }
};
void ReadJson(const Kind& k, void* v, const std::string& text, JsonForm form) {
    // Blank text counts as nothing to read: the value stays as it is.
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) return;
    auto tree = ParseJson(text);
    if (form == JsonForm::Save && !tree.is_object()) throw JsonError("the whole: an object was expected");
    Reader{form, {}}.Value(k, v, tree);
}

std::vector<uint8_t> WriteBson(const Kind& k, const void* v) {
    // Goes through the Save text and parses it again, so the binary form has the same members and
    // obeys the same limits on depth and members.
    try { return ParsedJson::to_bson(ParseJson(WriteJson(k, v, JsonForm::Save))); }
    catch (const ParsedJson::exception&) { throw JsonError("this has no binary form: it holds records only, and whole numbers below 2^63"); }
}
// Goes through the bytes without keeping anything and ends where they are nested too deeply: the library calls itself for each level
struct BsonCheck : nlohmann::json_sax<ParsedJson> {
    int depth = 0;
    bool null() override { return true; }
    bool boolean(bool) override { return true; }
    bool number_integer(int64_t) override { return true; }
    bool number_unsigned(uint64_t) override { return true; }
    bool number_float(double, const std::string&) override { return true; }
    bool string(std::string&) override { return true; }
    bool binary(ParsedJson::binary_t&) override { return true; }
    bool key(std::string&) override { return true; }
    // Returning false makes sax_parse stop and report failure, here on entering level 257.
    bool start_object(size_t) override { return ++depth <= MostJsonDepth; }
    bool start_array(size_t) override { return ++depth <= MostJsonDepth; }
    bool end_object() override { return --depth >= 0; }
    bool end_array() override { return --depth >= 0; }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }
};
void ReadBson(const Kind& k, void* v, const std::vector<uint8_t>& bytes) {
    BsonCheck check;
    // The bytes are gone through twice: from_bson builds its tree only from input that has passed
    // the check.
    if (!ParsedJson::sax_parse(bytes, &check, ParsedJson::input_format_t::bson)) throw JsonError("not BSON");
    auto tree = ParsedJson::from_bson(bytes);
    Reader{JsonForm::Save, {}}.Value(k, v, tree);
}
