/*
 * Builds the table of described classes and works on objects and values through it. The first
 * lookup turns the chain of registrations into types, and later ones search them by type, full
 * name or short name. On this rest the walks over base classes, the conversion and comparison of
 * values whose type is known only by their Kind, and access to members and methods by name. At
 * each step up to a base the raw pointer moves by that base's offset, so a member meets the part
 * that declares it.
 */
#include "engine/content/Types.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <charconv>
#include <cstring>
#include <map>
#include <stdexcept>
#include <typeindex>
// The header declares these as extern, so they have to be made here or linking fails.
#define X(T) template const Kind& KindOf<T>();
COMMON_KINDS(X)
#undef X
template void* MakeValue<RefBase>();
template void DropValue<RefBase>(void*);
template void AssignValue<RefBase>(void*, const void*);

// ---- the list of all classes, made at first use ------------------------------------
struct Registry {
    std::vector<std::unique_ptr<Type>> types;             // by full name
    std::map<std::type_index, const Type*> byInfo;
    std::map<std::string, const Type*, std::less<>> byFullName;
    std::map<std::string, std::vector<const Type*>, std::less<>> byShortName;
    Registry() {
        for (auto* r = Registration::first; r; r = r->next) types.push_back(std::make_unique<Type>(*r));
        // The chain's order depends on how static objects were initialized, so sorting gives the
        // same order in every run. Only the pointers move; the types stay where they are.
        std::ranges::sort(types, {}, [](auto& t) { return t->fullName; });
        for (auto& t : types) {
            // Also fills the slot, through which kinds and bases find the class without a search.
            byInfo[t->from.info] = t->from.slot.type = t.get();
            byFullName[t->fullName] = t.get();
            byShortName[t->name].push_back(t.get());
        }
        // A loop of its own, so that every slot is filled before the first description runs. A
        // description must not look up classes through Type: the table is still being made, and
        // entering it again is undefined.
        for (auto& t : types) t->from.describe(*t);
    }
};
// Built once and not renewed. A call before main could miss registrations that haven't run yet.
static const Registry& TheRegistry() { static const Registry all; return all; }

Type::Type(const Registration& r) : from(r) {
    fullName = FullNameOf(r.info);
    name = ShortNameOf(r.info);
}
const Type* Type::Of(const std::type_info& info) { auto f = TheRegistry().byInfo.find(info); return f == TheRegistry().byInfo.end() ? nullptr : f->second; }
// The call makes sure the slots are filled before this one is read. A class without a description
// gives null.
const Type* Type::Of(const TypeSlot& slot) { TheRegistry(); return slot.type; }
const Type* Type::Named(std::string_view fullName) { auto f = TheRegistry().byFullName.find(fullName); return f == TheRegistry().byFullName.end() ? nullptr : f->second; }
const Type* Type::Find(std::string_view name) {
    // A full name wins, even if other classes have the same text as their short name.
    if (auto* t = Named(name)) return t;
    auto f = TheRegistry().byShortName.find(name);
    if (f == TheRegistry().byShortName.end()) return nullptr;
    if (f->second.size() > 1) throw std::runtime_error("several classes are called " + std::string(name) + ": " + f->second[0]->fullName + ", " + f->second[1]->fullName);
    return f->second[0];
}
std::vector<const Type*> Type::All()
{
    std::vector<const Type*> all;
    for (auto& t : TheRegistry().types) all.push_back(t.get());
    return all;
}
// Leaves out the base itself.
std::vector<const Type*> Type::AllThatAre(const Type& base) {
    std::vector<const Type*> found;
    for (auto& t : TheRegistry().types) if (t.get() != &base && t->Is(base)) found.push_back(t.get());
    return found;
}
// Searches the bases depth first and adds up offsets: a base at 16 that has the wanted class at 8
// gives o + 24. A base without a description is skipped, along with what lies above it.
void* Type::Cast(void* o, const Type& to) const {
    if (this == &to) return o;
    for (size_t i = 0; i < from.baseCount; ++i)
        if (auto* b = from.bases[i].slot->type) if (auto* p = b->Cast(static_cast<char*>(o) + from.bases[i].offset, to)) return p;
    return nullptr;
}
// The same part is handed on with each of its members, and m.offset counts from it.
void Type::EachMember(void* o, void* f, void (*call)(void*, const Member&, void*)) const {
    for (auto& m : members) call(f, m, o);
    for (size_t i = 0; i < from.baseCount; ++i) if (auto* b = from.bases[i].slot->type) b->EachMember(static_cast<char*>(o) + from.bases[i].offset, f, call);
}
// Stops at the first hook found. A class's own hook thus replaces the inherited one, and of
// several bases only the first that has a hook is told.
bool Type::Tell(void* o, void (*Type::*hook)(void*)) const {
    if (this->*hook) { (this->*hook)(o); return true; }
    for (size_t i = 0; i < from.baseCount; ++i) if (auto* b = from.bases[i].slot->type) if (b->Tell(static_cast<char*>(o) + from.bases[i].offset, hook)) return true;
    return false;
}
const Type* Type::ArgumentOf(std::string_view templateName) const {
    auto bracket = fullName.find('<');
    if (bracket != fullName.npos && fullName.compare(0, bracket, templateName) == 0) {
        size_t end = ++bracket;
        // Finds the end of the first argument and passes over nested brackets. In "List<Pair<A,
        // B>>" the comma lies at depth 1 and is passed, so the argument is "Pair<A, B>".
        for (int depth = 0; depth > 0 || (fullName[end] != ',' && fullName[end] != '>'); ++end) depth += fullName[end] == '<' ? 1 : fullName[end] == '>' ? -1 : 0;
        // Blanks before the end are cut off, as in "List<Pair<A> >". The result is null if the
        // argument has no description.
        return Named(std::string_view(fullName).substr(bracket, fullName.find_last_not_of(' ', end - 1) + 1 - bracket));
    }
    for (size_t i = 0; i < from.baseCount; ++i) if (auto* b = from.bases[i].slot->type) if (auto* argument = b->ArgumentOf(templateName)) return argument;
    return nullptr;
}

// ---- values --------------------------------------------------------------------------
std::string NameOf(const Kind& k) {
    // Must stay in the order of Kind::Sort, which is the index.
    static const char* names[] = {"bool", "int", "float", "double", "text", "enumeration", "Vector2", "Vector3", "Colour", "list", "map", "optional", "record", "record", "reference", "asset", "bytes"};
    if (k.target && Type::Of(*k.target)) return Type::Of(*k.target)->name;
    return names[k.sort];
}
// The Kind makes an empty value and also gives the function that deletes it; the contents are then
// copied in.
Value::Value(const Kind& k, const void* from) : kind(&k), data(k.make(), k.drop) { Assign(k, data.get(), from); }
// to must hold a constructed value and must not be from itself, since renewing a list or map would
// wipe the source.
void Assign(const Kind& k, void* to, const void* from) {
    if (k.assign) return k.assign(to, from);
    size_t n = k.count(from);
    k.renew(to, n);
    // A map gets its places by key, a list by index. The const_cast is only there to use at; the
    // source is just read.
    for (size_t i = 0; i < n; ++i) Assign(k.element(), k.key ? k.key(to, k.keyAt(from, i)) : k.at(to, i), k.at(const_cast<void*>(from), i));
}
// Widens with or without sign into 128 bits, so that the largest unsigned 64-bit number stays
// positive.
Whole ReadNumber(const Kind& k, const void* p) {
    switch (k.width) {
    case 1: return k.isSigned ? Whole(*static_cast<const int8_t*>(p)) : Whole(*static_cast<const uint8_t*>(p));
    case 2: return k.isSigned ? Whole(*static_cast<const int16_t*>(p)) : Whole(*static_cast<const uint16_t*>(p));
    case 4: return k.isSigned ? Whole(*static_cast<const int32_t*>(p)) : Whole(*static_cast<const uint32_t*>(p));
    default: return k.isSigned ? Whole(*static_cast<const int64_t*>(p)) : Whole(*static_cast<const uint64_t*>(p));
    }
}
bool WriteNumber(const Kind& k, void* p, Whole v) {
    // For one signed byte there are 256 values and the least is -128, so -128 to 127 pass.
    Whole values = Whole(1) << k.width * 8, least = k.isSigned ? -values / 2 : 0;
    if (v < least || v >= least + values) return false;
    // Copies the first bytes of v, which are the low ones on a little-endian machine.
    std::memcpy(p, &v, k.width);
    return true;
}

// "... with E = A::B; E ...v = {(A::B)-1, A::B::One, (A::B)2}]"
static std::vector<std::string> Enumerators(const Kind& k) {
    std::string text = k.enumNames();
    std::vector<std::string> all;
    // The last brace opens the list of values; earlier text names the function and the type.
    size_t at = text.rfind('{') + 1;
    while (at < text.size()) {
        size_t end = text.find_first_of(",}", at);
        auto one = text.substr(at, end - at);
        // A value without an enumerator is spelled as a cast in brackets and becomes "". It keeps
        // its place, because the place tells the value: index 0 is -1, index 1 is 0.
        all.push_back(one[0] == '(' ? "" : one.substr(one.rfind(':') + 1));
        // Steps over ", " between values; after the last one it steps over "}]" and reaches the
        // end of the text.
        at = end + 2;
    }
    return all;
}
std::optional<int64_t> EnumValue(const Kind& k, std::string_view name, bool anyCase, bool orNumber) {
    auto names = Enumerators(k);
    for (size_t i = 0; i < names.size(); ++i)
        if (!names[i].empty() && (names[i] == name || (anyCase && std::ranges::equal(names[i], name, {}, ::tolower, ::tolower)))) return int64_t(i) - 1;
    int64_t n;
    // The whole text must be a number, so "12a" is refused. Names are tried first.
    if (orNumber) if (auto r = std::from_chars(name.data(), name.data() + name.size(), n); r.ec == std::errc() && r.ptr == name.data() + name.size()) return n;
    return {};
}
std::vector<std::string> EnumNames(const Kind& k) {
    auto names = Enumerators(k);
    // Without the gaps an index no longer tells the value.
    std::erase(names, "");
    return names;
}
// Value 3 is at index 4. A value out of range or without a name gives "".
std::string EnumName(const Kind& k, int64_t v) { auto names = Enumerators(k); return v >= -1 && size_t(v + 1) < names.size() ? names[size_t(v + 1)] : ""; }

// Takes a value of the same kind as it is, and otherwise tries a few conversions. On false, to may
// have been changed already, as with an optional that was renewed; SetMember therefore converts
// into a value of its own first.
bool AssignFitting(const Kind& k, void* to, const Value& v) {
    if (!v) return false;
    // There is one Kind object for each type, so comparing addresses compares types.
    if (v.kind == &k) { Assign(k, to, v.data.get()); return true; }
    if (k.sort == Kind::Optional) { k.renew(to, 1); return AssignFitting(k.element(), k.at(to, 0), v); }
    // Whole numbers go into other widths, enumerations, floats and doubles, the first two with a
    // check of the range. A float doesn't turn into a whole number.
    if (v.kind->sort == Kind::Int) {
        Whole n = ReadNumber(*v.kind, v.data.get());
        if (k.sort == Kind::Int || k.sort == Kind::Enum) return WriteNumber(k, to, n);
        if (k.sort == Kind::Float) { *static_cast<float*>(to) = float(n); return true; }
        if (k.sort == Kind::Double) { *static_cast<double*>(to) = double(n); return true; }
        return false;
    }
    if (k.sort != v.kind->sort || !k.target) return false;
    auto* wanted = Type::Of(*k.target);
    if (k.sort == Kind::Ref) {
        auto& ref = *static_cast<const RefBase*>(v.data.get());
        auto* o = ref.Target();
        // What counts is the class of the object referred to, not the class the reference was
        // declared with. An empty reference fits any class.
        if (o && !(wanted && Type::Of(typeid(*o)) && Type::Of(typeid(*o))->Is(*wanted))) return false;
        *static_cast<RefBase*>(to) = ref;
        return true;
    }
    if (k.sort == Kind::Shared || k.sort == Kind::Asset) {
        auto r = v.kind->record(v.data.get());
        auto* is = r.object ? Type::Of(*r.type) : nullptr;
        // As with references, the record's actual class decides and an empty one fits. The cast
        // finds the part to point to.
        void* as = r.object ? (wanted && is ? is->Cast(r.object, *wanted) : nullptr) : nullptr;
        if (r.object && !as) return false;
        // Shares the record with v and doesn't copy it.
        k.setRecord(to, v.kind->share(v.data.get()), as);
        return true;
    }
    return false;
}
bool operator==(const Value& a, const Value& b) {
    // Two empty values are equal; an empty one and a full one are not.
    if (!a.kind || !b.kind) return a.kind == b.kind;
    return a.kind == b.kind && Same(*a.kind, a.data.get(), b.data.get());
}
// Compares by the Kind's rules; both addresses must hold values of that kind.
bool Same(const Kind& k, const void* a, const void* b) {
    switch (k.sort) {
    case Kind::Bool: case Kind::Int: case Kind::Enum: return std::memcmp(a, b, k.width) == 0;
    case Kind::Float: return *static_cast<const float*>(a) == *static_cast<const float*>(b);
    case Kind::Double: return *static_cast<const double*>(a) == *static_cast<const double*>(b);
    case Kind::Text: return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    case Kind::Vector2_: return *static_cast<const Vector2*>(a) == *static_cast<const Vector2*>(b);
    case Kind::Vector3_: return *static_cast<const Vector3*>(a) == *static_cast<const Vector3*>(b);
    case Kind::Colour_: return *static_cast<const Colour*>(a) == *static_cast<const Colour*>(b);
    case Kind::Ref: return static_cast<const RefBase*>(a)->Target() == static_cast<const RefBase*>(b)->Target();
    // Equal means the same record, not equal contents.
    case Kind::Shared: case Kind::Asset: return k.record(a).object == k.record(b).object;
    case Kind::List: case Kind::Map: case Kind::Optional: {
        size_t n = k.count(a);
        if (n != k.count(b)) return false;
        // Compares by position, so maps with the same entries in another order differ.
        for (size_t i = 0; i < n; ++i) if ((k.keyAt && k.keyAt(a, i) != k.keyAt(b, i)) || !Same(k.element(), k.at(const_cast<void*>(a), i), k.at(const_cast<void*>(b), i))) return false;
        return true;
    }
    case Kind::Record: {
        auto* type = Type::Of(*k.target);
        bool same = type;
        if (type) type->Each(const_cast<void*>(a), [&](const Member& m, void* part) {
            // The distance from the start of the record holds for b as well: a base part at 16 and
            // a member at 8 give 24 in both.
            size_t at = size_t(static_cast<char*>(part) - static_cast<const char*>(a)) + m.offset;
            // Properties are left out, since they have no stored bytes. Each can't be stopped, so
            // after the first difference the rest is just passed over.
            if (same && !m.get) same = Same(*m.kind, static_cast<const char*>(a) + at, static_cast<const char*>(b) + at);
        });
        return same;
    }
    case Kind::Bytes: return *static_cast<const std::vector<uint8_t>*>(a) == *static_cast<const std::vector<uint8_t>*>(b);
    }
    return false;
}

// ---- members by name ------------------------------------------------------------------
static std::pair<const Member*, void*> FindMember(AnyObject o, std::string_view name, bool privateToo) {
    std::pair<const Member*, void*> found{};
    // The first match wins, and own members come first. A private member that may not be used is
    // passed over, so an inherited one of the same name can still be found.
    if (o.type) o.type->Each(o.object, [&](const Member& m, void* part) { if (!found.first && (privateToo || !(m.marks & Member::Private)) && name == m.name) found = {&m, part}; });
    return found;
}
Fit SetMember(const Member& m, void* part, const Value& v) {
    // The conversion goes into a temporary, so a value that doesn't fit leaves the member
    // untouched and a setter gets exactly its own kind.
    std::unique_ptr<void, void (*)(void*)> value(m.kind->make(), m.kind->drop);
    if (!AssignFitting(*m.kind, value.get(), v)) return Fit::DoesNotFit;
    if (m.set) m.set(part, value.get()); else Assign(*m.kind, static_cast<char*>(part) + m.offset, value.get());
    return Fit::Done;
}
Value GetMember(const Member& m, void* part) {
    if (!m.get) return Value(*m.kind, static_cast<char*>(part) + m.offset);
    // The getter needs a constructed value to write to; the result is a copy of it.
    std::unique_ptr<void, void (*)(void*)> value(m.kind->make(), m.kind->drop);
    m.get(part, value.get());
    return Value(*m.kind, value.get());
}
Fit SetMember(AnyObject o, std::string_view name, const Value& v, bool privateToo) {
    auto [m, part] = FindMember(o, name, privateToo);
    return m ? SetMember(*m, part, v) : Fit::NoSuchMember;
}
Value GetMember(AnyObject o, std::string_view name, bool privateToo) {
    auto [m, part] = FindMember(o, name, privateToo);
    return m ? GetMember(*m, part) : Value();
}
bool CallMethod(AnyObject o, std::string_view name, const Value& argument) {
    if (!o.type) return false;
    // Once the class itself has a method of this name, that one decides, and its bases aren't
    // tried even if the argument doesn't fit.
    for (auto& m : o.type->methods) if (name == m.name) {
        // An argument given to a method that takes none is ignored.
        if (!m.argument) { m.call(o.object, nullptr); return true; }
        std::unique_ptr<void, void (*)(void*)> value(m.argument->make(), m.argument->drop);
        if (!AssignFitting(*m.argument, value.get(), argument)) return false;
        m.call(o.object, value.get());
        return true;
    }
    // The object is moved to the base's part, since the method's call casts it to that class.
    for (size_t i = 0; i < o.type->from.baseCount; ++i) { auto& b = o.type->from.bases[i]; if (b.slot->type && CallMethod({static_cast<char*>(o.object) + b.offset, b.slot->type}, name, argument)) return true; }
    return false;
}

// Empty, but needed: they give both classes a Type and a slot, without which nothing could be cast
// to them.
DESCRIBE(Record) {}
DESCRIBE(Asset) {}
