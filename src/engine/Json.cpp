/*
 * Turns values into JSON text and back by walking their Kind and Type descriptions, so that no
 * class needs code of its own here. Writing appends to one text while it walks the value; reading
 * first parses the whole text into a tree, then walks the same descriptions and looks up a node
 * for each member. Both directions ask Stands which members take part in the chosen form. The
 * typed form names a class where it differs from the declared one; the save form has its own
 * choice of members and mostly writes defaults where something is empty. BSON takes the way of the
 * save form.
 */
#include "engine/Hashes.h"
#include "engine/Json.h"
#include "engine/JsonParse.h"
#include "engine/JsonText.h"

// Stands after the class name in "$type": writer and reader agree on it
static const char* const LibraryName = "Game";

// In the save form the Saved mark wins over everything else, even over Private or a getter. A
// getter without that mark therefore shows up in the typed form but not in a save.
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
        // Type::Of results arrive here unchecked, so this test must come before the first use of
        // `type`.
        if (!type) throw JsonError("a record's class does not describe itself");
        // The hook may still change the object, so it has to run before any member is read.
        if (type->beforeWriting) type->beforeWriting(o);
        Open('{');
        // A class with the full name "A.B" gives "A.B, Game"; the reader cuts at the first comma
        // and looks up "A.B".
        if (alwaysNamed || type != declared) { Key("$type"); Text(type->fullName + ", " + LibraryName); }
        type->Each(o, [&](const Member& m, void* part) {
            if (!Stands(m, form)) return;
            Key(m.name);
            if (!m.get) return Value(*m.kind, static_cast<char*>(part) + m.offset, m.marks);
            // The getter needs somewhere to put its value, and the type is known only to the kind,
            // which therefore makes and drops it. The pointer frees it even if Value throws.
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
        case Kind::Int: case Kind::Enum: Number(ReadNumber(k, p)); break;
        case Kind::Float: Number(*static_cast<const float*>(p)); break;
        case Kind::Double: Number(*static_cast<const double*>(p)); break;
        case Kind::Text: Text(*static_cast<const std::string*>(p)); break;
        case Kind::Vector2_: { auto& v = *static_cast<const Vector2*>(p); Numbers({{"x", v.x}, {"y", v.y}}); break; }
        case Kind::Vector3_: { auto& v = *static_cast<const Vector3*>(p); Numbers({{"x", v.x}, {"y", v.y}, {"z", v.z}}); break; }
        case Kind::Colour_: { auto& v = *static_cast<const Colour*>(p); Numbers({{"r", v.r}, {"g", v.g}, {"b", v.b}, {"a", v.a}}); break; }
        case Kind::Optional:
            // A filled optional is written as its bare element, without a wrapper; the reader
            // relies on that and hands the same node on to the element.
            if (k.count(p)) Value(k.element(), k.at(at, 0), marks);
            else if (form == JsonForm::Save) Empty(k.element());
            else Word("null");
            break;
        case Kind::List:
            // The marks go down to the elements, so MixedClasses on a list member holds for each
            // pointer in the list.
            Open('['); for (size_t i = 0, n = k.count(p); i < n; ++i) { Next(); Value(k.element(), k.at(at, i), marks); } Close(']'); break;
        case Kind::Map:
            Open('{'); for (size_t i = 0, n = k.count(p); i < n; ++i) { Key(k.keyAt(p, i)); Value(k.element(), k.at(at, i), marks); } Close('}'); break;
        case Kind::Record: Record(at, Type::Of(*k.target), Type::Of(*k.target)); break;
        // The typed form writes the object's real class. A save does so only under MixedClasses,
        // and then always with "$type"; otherwise the object is cast to its declared class, so a D
        // held by a pointer to B is saved with just what B describes.
        case Kind::Shared: {
            auto r = k.record(p);
            auto* declared = Type::Of(*k.target);
            if (!r.object) { if (form == JsonForm::Save && !(marks & Member::MixedClasses)) Empty(k); else Word("null"); }
            else if (form == JsonForm::Typed) Record(r.object, Type::Of(*r.type), declared);
            else if (marks & Member::MixedClasses) Record(r.object, Type::Of(*r.type), declared, true);
            else Record(Type::Of(*r.type)->Cast(r.object, *declared), declared, declared);
            break;
        }
        case Kind::Bytes: Text(Hashes::Base64(*static_cast<const Bytes*>(p))); break;
        case Kind::Ref: case Kind::Asset: throw JsonError("references and assets are not stored");
        }
    }
    // The save form knows no "none"
    void Empty(const Kind& k) {
        // A class with a pointer to its own class would otherwise go on forever: its default holds
        // an empty pointer, which asks for another default, and so on.
        if (Depth() > 7) { Word("null"); return; }          // a record that holds its own kind
        std::unique_ptr<void, void (*)(void*)> v(k.make(), k.drop);
        // A freshly made shared pointer is empty itself, and Value would come straight back here
        // with it. So a pointer gets a default object of its declared class instead.
        if (k.sort != Kind::Shared) return Value(k, v.get());
        auto* t = Type::Of(*k.target);
        if (!t || !t->from.makeShared) { Word("null"); return; }
        auto made = t->from.makeShared();
        if (!made) { Word("null"); return; }
        Record(made.get(), t, t);
    }
};
// The top value gets no marks, so a save cuts a pointer at the top down to its declared class.
std::string WriteJson(const Kind& k, const void* v, JsonForm form, bool indent) {
    Writer w(form);
    w.indent = indent;
    w.Value(k, v);
    // A return does not move a member of a local by itself; the explicit move spares a copy of the
    // whole text.
    return std::move(w.text);
}

// ---- reading ------------------------------------------------------------------------
ParsedJson ParseJson(const std::string& text) {
    // parse_error derives from exception, so its handler has to stand first. A number like 1e999
    // is well formed and ends in the second one.
    try { return ParsedJson::parse(text); }
    catch (const ParsedJson::parse_error& e) { throw JsonError("not JSON at byte " + std::to_string(e.byte)); }   // its own message repeats the text
    catch (const ParsedJson::exception&) { throw JsonError("not JSON: a number out of range"); }
}
// Reads into the existing value in place. When something fails halfway, what was read before stays
// as read.
class Reader {
public:
    JsonForm form;
    std::string place;
    [[noreturn]] void Fail(const std::string& what) { throw JsonError((place.empty() ? "the whole" : place) + ": " + what); }
    // Keeps the path for error messages: "items", then "[2]", then ".name" make "items[2].name". A
    // throw skips the cut back, but by then Fail has already built its message.
    template<class F> void At(const std::string& step, F f) { size_t n = place.size(); place += step; f(); place.resize(n); }

    // Also takes a number written as a string, if all of it is used: "12.5" passes, "12px" stops
    // at the p and fails, and so does an empty string.
    double Number(const ParsedJson& j) {
        if (j.is_number()) return j.get<double>();
        if (j.is_string()) {
            auto& s = j.get_ref<const std::string&>();
            double d = 0;
            auto r = std::from_chars(s.data(), s.data() + s.size(), d);
            if (r.ec == std::errc() && r.ptr == s.data() + s.size()) return d;
        }
        Fail("a number was expected");
    }
    // The description leads, not the text: unknown keys are passed over, and a member without a
    // key keeps its value. afterReading runs once all members are in.
    void Members(void* o, const Type* type, const ParsedJson& j) {
        type->Each(o, [&](const Member& m, void* part) {
            if (!Stands(m, form)) return;
            auto f = j.find(m.name);
            if (f == j.end()) return;
            At(std::string(place.empty() ? "" : ".") + m.name, [&] {
                if (!m.set) return Value(*m.kind, static_cast<char*>(part) + m.offset, *f, m.marks);
                std::unique_ptr<void, void (*)(void*)> v(m.kind->make(), m.kind->drop);
                // Starting from the present value lets {"x": 3} change one part of a vector and
                // keep the others. The setter runs once, with the finished value, and not at all
                // if reading fails.
                m.get(part, v.get());
                Value(*m.kind, v.get(), *f, m.marks);
                m.set(part, v.get());
            });
        });
        if (type->afterReading) type->afterReading(o);
    }
    void Value(const Kind& k, void* p, const ParsedJson& j, int marks = 0) {
        if (j.is_null()) {                                 // none where there can be none; else what the constructor set
            if (k.sort == Kind::Optional || k.sort == Kind::List || k.sort == Kind::Map) k.renew(p, 0);
            else if (k.sort == Kind::Text) static_cast<std::string*>(p)->clear();
            else if (k.sort == Kind::Shared) k.setRecord(p, nullptr, nullptr);
            return;
        }
        switch (k.sort) {
        case Kind::Bool: if (!j.is_boolean()) Fail("true or false was expected"); *static_cast<bool*>(p) = j.get<bool>(); break;
        case Kind::Int: case Kind::Enum: {
            int64_t n;
            // Integers skip the way through double, which is exact only up to 2^53. An unsigned
            // number above INT64_MAX would turn negative, hence the test before the conversion.
            if (j.is_number_integer()) { if (j.is_number_unsigned() && j.get<uint64_t>() > uint64_t(INT64_MAX)) Fail("the number is too large"); n = j.get<int64_t>(); }
            else { double d = Number(j); if (d != std::floor(d) || std::fabs(d) > 9e15) Fail("a whole number was expected"); n = int64_t(d); }
            if (!WriteNumber(k, p, n)) Fail("the number is too large");
            break;
        }
        case Kind::Float: *static_cast<float*>(p) = float(Number(j)); break;
        case Kind::Double: *static_cast<double*>(p) = Number(j); break;
        case Kind::Text: if (!j.is_string()) Fail("a text was expected"); *static_cast<std::string*>(p) = j.get<std::string>(); break;
        case Kind::Vector2_: Parts(j, {{"x", &static_cast<Vector2*>(p)->x}, {"y", &static_cast<Vector2*>(p)->y}}); break;
        case Kind::Vector3_: { auto& v = *static_cast<Vector3*>(p); Parts(j, {{"x", &v.x}, {"y", &v.y}, {"z", &v.z}}); break; }
        case Kind::Colour_: { auto& v = *static_cast<Colour*>(p); Parts(j, {{"r", &v.r}, {"g", &v.g}, {"b", &v.b}, {"a", &v.a}}); break; }
        case Kind::Optional: k.renew(p, 1); Value(k.element(), k.at(p, 0), j, marks); break;
        case Kind::List:
            if (!j.is_array()) Fail("a list was expected");
            k.renew(p, j.size());
            for (size_t i = 0; i < j.size(); ++i) At("[" + std::to_string(i) + "]", [&] { Value(k.element(), k.at(p, i), j[i], marks); });
            break;
        case Kind::Map:
            if (!j.is_object()) Fail("an object was expected");
            // Emptied first, so that entries missing from the text do not survive.
            k.renew(p, 0);
            for (auto& [key, v] : j.items()) At("." + key, [&] { Value(k.element(), k.key(p, key), v, marks); });
            break;
        case Kind::Record: if (!j.is_object()) Fail("an object was expected"); Members(p, Type::Of(*k.target), j); break;
        case Kind::Shared: {
            if (!j.is_object()) Fail("an object was expected");
            auto* declared = Type::Of(*k.target);
            auto* type = declared;
            if (auto t = j.find("$type"); t != j.end() && t->is_string() && (form == JsonForm::Typed || marks & Member::MixedClasses)) {
                auto& full = t->get_ref<const std::string&>();
                type = Type::Find(std::string_view(full).substr(0, full.find(',')));
                // A class must be known, fit the pointer and be constructible. A save that names
                // another one loads on with an empty pointer; the typed form fails.
                if (!type || !declared || !type->Is(*declared) || !type->from.makeShared) {
                    if (form == JsonForm::Save) return k.setRecord(p, nullptr, nullptr);
                    Fail("an unknown class, or one that does not fit");
                }
            }
            // Filling the object already there keeps its unmentioned members, and others who hold
            // it see the new values.
            if (auto r = k.record(p); r.object && Type::Of(*r.type) == type) return Members(r.object, type, j);   // the one that the constructor made
            auto made = type && type->from.makeShared ? type->from.makeShared() : nullptr;
            if (!made) Fail("the class is not named");
            // Filled before it is handed over, so a failure leaves the pointer as it was.
            Members(made.get(), type, j);
            // Computed before the call below, because there `made` is moved from and the order of
            // arguments is not fixed.
            void* as = type->Cast(made.get(), *declared);
            k.setRecord(p, std::move(made), as);
            break;
        }
        case Kind::Bytes: if (!j.is_string() || !Hashes::FromBase64(j.get_ref<const std::string&>(), *static_cast<Bytes*>(p))) Fail("base64 was expected"); break;
        case Kind::Ref: case Kind::Asset: Fail("references and assets are not stored");
        }
    }
    void Parts(const ParsedJson& j, std::initializer_list<std::pair<const char*, float*>> parts) {
        if (!j.is_object()) Fail("an object was expected");
        for (auto& [name, f] : parts) if (auto v = j.find(name); v != j.end()) *f = float(Number(*v));
    }
};
void ReadJson(const Kind& k, void* v, const std::string& text, JsonForm form) {
    // Blank text counts as nothing stored: the value stays untouched and no error is raised.
    if (text.find_first_not_of(" \t\r\n") == std::string::npos) return;
    auto tree = ParseJson(text);
    if (form == JsonForm::Save && !tree.is_object()) throw JsonError("the whole: an object was expected");
    Reader{form, {}}.Value(k, v, tree);
}

// Blank text, a null or a class outside `base` gives nullptr, while broken JSON or an unknown
// class throws. typeid asks for the real class, since the pointer only knows Record.
std::shared_ptr<Record> RecordFromJson(const std::string& text, const Type& base) {
    std::shared_ptr<Record> made;
    ReadJson(KindOf<std::shared_ptr<Record>>(), &made, text, JsonForm::Typed);
    return made && Type::Of(typeid(*made))->Is(base) ? made : nullptr;
}

// BSON has an object at its top, so k must be a kind that is written as one, such as a record, not
// a list.
std::vector<uint8_t> WriteBson(const Kind& k, const void* v) { return ParsedJson::to_bson(ParseJson(WriteJson(k, v, JsonForm::Save))); }
void ReadBson(const Kind& k, void* v, const std::vector<uint8_t>& bytes) {
    ParsedJson tree;
    // Only the decoding stands in the try, so errors from Value keep their own message and place.
    try { tree = ParsedJson::from_bson(bytes); } catch (const ParsedJson::exception&) { throw JsonError("not BSON"); }
    Reader{JsonForm::Save, {}}.Value(k, v, tree);
}
