/*
 * Describes classes at run time, so that data can reach their members and methods. A Kind is a
 * table of functions for one member type, made at compile time; a Type gathers the members,
 * methods and bases of one class. DESCRIBE puts a registration into a chain before main, and the
 * first lookup makes the Types from it. Access goes through untyped pointers, so the Kind, the
 * offset and the part of the object have to belong together.
 */
#pragma once
// Classes that can be saved, built from files or reached by member names describe
// themselves here once. See DESCRIBE at the end.
#include "engine/objects/Component.h"
#include "engine/base/Numbers.h"
#include "Record.h"
#include "engine/objects/Ref.h"
#include "engine/base/TextMap.h"
#include <cstddef>
#include <cstring>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

class Type;
// Stands for a class before its header is known; filled in when the class describes itself
struct TypeSlot { const Type* type = nullptr; };
// One slot per class in the whole program. Its address is a constant, so a Kind made at compile
// time can point to a class that is only declared so far.
template<class T> inline TypeSlot slotOf;

// ---- how a member is stored --------------------------------------------------
struct AnyRecord { void* object = nullptr; const std::type_info* type = nullptr; };
// Which functions are set depends on the sort, so callers look at the sort, or test assign, key or
// keyAt, before they use them.
struct Kind {
    // The order is also the order of the names in NameOf.
    enum Sort : uint8_t { Bool, Int, Float, Double, Text, Enum, Vector2_, Vector3_, Colour_, List, Map, Optional, Record, Shared, Ref, Asset, Bytes };
    Sort sort;
    uint16_t width = 0;                                    // bytes of a number or enumeration, negative ones allowed if `isSigned`
    bool isSigned = true;
    TypeSlot* target = nullptr;                            // class of a record, reference or asset
    // A function, so the element's Kind is reached only when it is asked for.
    const Kind& (*element)() = nullptr;                        // of a list, map or optional
    const char* (*enumNames)() = nullptr;
    // What make returns has to be given to drop of the same Kind.
    void* (*make)() = nullptr;                             // a value on its own, for `Value`
    void (*drop)(void*) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;  // none for lists and maps: element by element
    // For an optional 0 or 1.
    size_t (*count)(const void*) = nullptr;
    void* (*at)(void*, size_t) = nullptr;                  // element, or the record behind a pointer
    // The old elements are gone afterwards, and so are pointers into them.
    void (*renew)(void*, size_t) = nullptr;                // so many new elements
    void* (*key)(void*, const std::string&) = nullptr;     // map: value of a new or present key
    const std::string& (*keyAt)(const void*, size_t) = nullptr;
    AnyRecord (*record)(const void*) = nullptr;            // shared record as its own class
    std::shared_ptr<void> (*share)(const void*) = nullptr;
    // owner keeps the whole record alive, while asTarget may point to a base part inside it.
    void (*setRecord)(void*, std::shared_ptr<void> owner, void* asTarget) = nullptr;
};

// The compiler spells out the enumerators from -1 to 62 in the name of this function
template<class E, E... v> const char* SpelledOut() { return __PRETTY_FUNCTION__; }
// The numbers 0 to 63 become the values -1 to 62. Enumerators in Types.cpp relies on -1 being
// first.
template<class E, int... i> const char* SpelledOutFrom(std::integer_sequence<int, i...>) { return SpelledOut<E, static_cast<E>(i - 1)...>(); }
template<class E> const char* EnumNamesText() { return SpelledOutFrom<E>(std::make_integer_sequence<int, 64>()); }

// The brackets set numbers and pointers to zero.
template<class T> void* MakeValue() { return new T(); }
template<class T> void DropValue(void* v) { delete static_cast<T*>(v); }
template<class T> void AssignValue(void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }

// Has no general form, so a member type that none of the cases below covers fails to compile.
template<class T> struct KindFor;
// The static object has one address for each type, by which AssignFitting and Value::As tell types
// apart.
template<class T> const Kind& KindOf() { static constexpr Kind kind = KindFor<T>::Make(); return kind; }

// Sets no assign, so Assign copies such a value element by element. The width has 16 bits, so a
// type of more than 65535 bytes doesn't compile here.
template<class T> constexpr Kind ManyKind(Kind::Sort sort) {
    Kind k{sort, sizeof(T), true};
    k.make = MakeValue<T>; k.drop = DropValue<T>;
    return k;
}
template<class T> constexpr Kind PlainKind(Kind::Sort sort) {
    auto k = ManyKind<T>(sort);
    k.assign = AssignValue<T>;
    return k;
}
// The sign comes from the underlying type and decides which range WriteNumber allows.
template<class T> requires std::is_enum_v<T> struct KindFor<T> { static constexpr Kind Make() { auto k = PlainKind<T>(Kind::Enum); k.isSigned = std::is_signed_v<std::underlying_type_t<T>>; k.enumNames = EnumNamesText<T>; return k; } };
// bool counts as an integral type as well, so it is picked out here.
template<class T> requires std::is_integral_v<T> struct KindFor<T> { static constexpr Kind Make() { auto k = PlainKind<T>(std::is_same_v<T, bool> ? Kind::Bool : Kind::Int); k.isSigned = std::is_signed_v<T>; return k; } };
template<> struct KindFor<float> { static constexpr Kind Make() { return PlainKind<float>(Kind::Float); } };
template<> struct KindFor<double> { static constexpr Kind Make() { return PlainKind<double>(Kind::Double); } };
template<> struct KindFor<std::string> { static constexpr Kind Make() { return PlainKind<std::string>(Kind::Text); } };
template<> struct KindFor<Vector2> { static constexpr Kind Make() { return PlainKind<Vector2>(Kind::Vector2_); } };
template<> struct KindFor<Vector3> { static constexpr Kind Make() { return PlainKind<Vector3>(Kind::Vector3_); } };
template<> struct KindFor<Colour> { static constexpr Kind Make() { return PlainKind<Colour>(Kind::Colour_); } };
// All references are handled as RefBase, whatever their class; only the target tells them apart.
// Ref<T> must therefore be laid out like RefBase.
template<class T> struct KindFor<Ref<T>> { static constexpr Kind Make() { auto k = PlainKind<RefBase>(Kind::Ref); k.target = &slotOf<T>; return k; } };

template<class L> struct ListKind {
    using T = typename L::value_type;
    static constexpr Kind Make() {
        auto k = ManyKind<L>(Kind::List);
        k.element = KindOf<T>;
        k.count = [](const void* l) { return static_cast<const L*>(l)->size(); };
        // Gives the address of the element itself, so a list that packs its elements into bits
        // can't be used.
        k.at = [](void* l, size_t i) -> void* { return &(*static_cast<L*>(l))[i]; };
        // Builds a new list of n fresh elements and drops the old one.
        k.renew = [](void* l, size_t n) { *static_cast<L*>(l) = L(n); };
        return k;
    }
};
// Bytes are one value and not a list, so they are copied and compared as a whole.
template<> struct KindFor<std::vector<uint8_t>> { static constexpr Kind Make() { return PlainKind<std::vector<uint8_t>>(Kind::Bytes); } };
template<class T> struct KindFor<std::vector<T>> : ListKind<std::vector<T>> { static_assert(!std::is_same_v<T, bool>, "its elements have no place of their own: use std::deque<bool>"); };
template<> struct KindFor<std::deque<bool>> : ListKind<std::deque<bool>> {};
template<class T> struct KindFor<TextMap<T>> {
    using M = TextMap<T>;
    static constexpr Kind Make() {
        auto k = ManyKind<M>(Kind::Map);
        k.element = KindOf<T>;
        k.count = [](const void* m) { return static_cast<const M*>(m)->size(); };
        k.at = [](void* m, size_t i) -> void* { return &static_cast<M*>(m)->items[i].second; };
        k.keyAt = [](const void* m, size_t i) -> const std::string& { return static_cast<const M*>(m)->items[i].first; };
        // The count is ignored, because places in a map come with their keys.
        k.renew = [](void* m, size_t) { *static_cast<M*>(m) = M(); };
        // A missing key is added, so this also serves to fill a map.
        k.key = [](void* m, const std::string& key) -> void* { return &(*static_cast<M*>(m))[key]; };
        return k;
    }
};
template<class T> struct KindFor<std::optional<T>> {
    using O = std::optional<T>;
    static constexpr Kind Make() {
        // Copied as a whole, unlike lists and maps, though it has an element too.
        auto k = PlainKind<O>(Kind::Optional);
        k.element = KindOf<T>;
        k.count = [](const void* o) { return size_t(static_cast<const O*>(o)->has_value()); };
        // The index is ignored. There must be a value, so count or renew comes first.
        k.at = [](void* o, size_t) -> void* { return &**static_cast<O*>(o); };
        // Makes a fresh value even if there was one, so nothing of the old one stays.
        k.renew = [](void* o, size_t n) { if (n) static_cast<O*>(o)->emplace(); else static_cast<O*>(o)->reset(); };
        return k;
    }
};
template<class T> struct KindFor<std::shared_ptr<T>> {
    using P = std::shared_ptr<T>;
    static constexpr Kind Make() {
        // Needs the full definition of T, since the compiler must know whether it derives from
        // Asset.
        auto k = PlainKind<P>(std::is_base_of_v<Asset, T> ? Kind::Asset : Kind::Shared);
        // Pointers to const and to plain records share one slot.
        k.target = &slotOf<std::remove_const_t<T>>;
        k.record = [](const void* p) -> AnyRecord {
            auto* r = const_cast<std::remove_const_t<T>*>(static_cast<const P*>(p)->get());
            if (!r) return {};
            // With virtual functions this gives the start of the whole object and its actual
            // class, which Type::Cast needs. Without them only the declared class is known.
            if constexpr (std::is_polymorphic_v<T>) return {dynamic_cast<void*>(r), &typeid(*r)}; else return {r, &typeid(T)};
        };
        // Adds an owner to the same record; nothing is copied.
        k.share = [](const void* p) -> std::shared_ptr<void> { return std::const_pointer_cast<std::remove_const_t<T>>(*static_cast<const P*>(p)); };
        // The new pointer shares the owner's count but points to as, so the whole record is
        // deleted properly even through a base part.
        k.setRecord = [](void* p, std::shared_ptr<void> owner, void* as) { *static_cast<P*>(p) = P(std::move(owner), static_cast<T*>(as)); };
        return k;
    }
};
// Any other class is a nested record and describes itself
template<class T> requires std::is_class_v<T> struct KindFor<T> { static constexpr Kind Make() { auto k = PlainKind<T>(Kind::Record); k.target = &slotOf<T>; return k; } };

// Made once in the engine, so that 400 descriptions need not make them again
#define COMMON_KINDS(X) X(bool) X(int) X(int64_t) X(float) X(double) X(std::string) X(Vector2) X(Vector3) X(Colour) \
    X(std::vector<int>) X(std::vector<float>) X(std::vector<std::string>) X(std::vector<Vector3>) X(std::vector<Colour>) X(std::optional<std::string>)
// Types.cpp makes its definitions from the same list, so a type added there is covered on both
// sides.
#define X(T) extern template const Kind& KindOf<T>();
COMMON_KINDS(X)
#undef X
extern template void* MakeValue<RefBase>();
extern template void DropValue<RefBase>(void*);
extern template void AssignValue<RefBase>(void*, const void*);

// ---- a value of any kind ---------------------------------------------------------
class Value {
public:
    Value() = default;
    // Converts without a cast, so callers can pass a plain number or text. Value itself is left
    // out, or a Value could be wrapped in another.
    template<class T> requires(!std::is_same_v<T, Value>) Value(const T& v) : Value(KindOf<T>(), &v) {}
    // A literal is stored as std::string, since a bare pointer to characters has no Kind.
    Value(const char* text) : Value(std::string(text)) {}
    Value(const Kind& kind, const void* from);
    const Kind* kind = nullptr;
    std::shared_ptr<void> data;
    explicit operator bool() const { return kind; }
    // Asks for the exact type and converts nothing: a Value made from 3 gives null for float.
    template<class T> const T* As() const { return kind == &KindOf<T>() ? static_cast<const T*>(data.get()) : nullptr; }
    friend bool operator==(const Value& a, const Value& b);
};

// ---- descriptions ------------------------------------------------------------------
struct Member {
    // Single bits, so that marks can be combined.
    enum Mark { None = 0, Private = 1, Saved = 2, NotStored = 4, MixedClasses = 8 };
    const char* name;
    const Kind* kind;
    // Counts from the part of the object that declares the member, not from the start of a derived
    // object. For properties it is 0 and unused.
    size_t offset;
    int marks;
    void (*get)(const void* object, void* value) = nullptr;     // properties only
    void (*set)(void* object, const void* value) = nullptr;
};
// argument is null for a method that takes none; otherwise call expects a value of exactly that
// Kind.
struct Method { const char* name; const Kind* argument; void (*call)(void* object, const void* argument); };
// The offset is where the base begins within the derived object, in bytes.
struct Base { TypeSlot* slot; ptrdiff_t offset; };

// What the compiler knows of a class; one per description, linked before main
struct Registration {
    const std::type_info& info;
    TypeSlot& slot;
    // Adds the members and methods to the Type, once, while the registry is being made.
    void (*describe)(Type&);
    // Null for components and other objects, which can't stand as shared records.
    std::shared_ptr<void> (*makeShared)();
    // Set for components only. TemplateReader uses that to tell what can be attached.
    Object* (*makeObject)();
    uint32_t hooks;                             // of a component, see HookBits
    const Base* bases;
    size_t baseCount;
    const Registration* next;
    // Has its null before any constructor runs, so registrations from different files can join in
    // any order.
    static inline const Registration* first = nullptr;
    Registration(const Registration&) = delete;             // else the compiler may register a copy
    // Puts itself at the front of the chain by its own address, so a registration has to be a
    // static object.
    Registration(const std::type_info& i, TypeSlot& s, void (*d)(Type&), std::shared_ptr<void> (*m)(), Object* (*o)(), uint32_t h, const Base* b, size_t n)
        : info(i), slot(s), describe(d), makeShared(m), makeObject(o), hooks(h), bases(b), baseCount(n), next(first) { first = this; }
};

enum class Fit { Done, NoSuchMember, DoesNotFit };
// Made by the registry, one for each described class, and kept to the end of the program; pointers
// to it stay valid and can be compared.
class Type {
public:
    explicit Type(const Registration&);
    // Refers to the static registration, which the Type doesn't own.
    const Registration& from;
    std::string fullName, name;                 // "Room.Part.Class", "Class"
    std::vector<Member> members;
    std::vector<Method> methods;
    int startOrder = 0;
    bool isInterface = false;                   // has operations only
    void (*beforeWriting)(void*) = nullptr;
    void (*afterReading)(void*) = nullptr;

    static const Type* Of(const std::type_info& info);
    static const Type* Of(const TypeSlot& slot);
    static const Type* Named(std::string_view fullName);            // as texts from outside name it
    static const Type* Find(std::string_view name);                 // full, or short if only one class bears it; throws if several do
    static std::vector<const Type*> All();                          // by full name
    static std::vector<const Type*> AllThatAre(const Type& base);   // by full name
    // Cast returns null for "no", so it needs some address that isn't null. The character only
    // lends its address, which is moved but not read.
    bool Is(const Type& base) const { char c; return this == &base || Cast(&c, base); }
    void* Cast(void* object, const Type& base) const;               // null if it is none
    const Type* ArgumentOf(std::string_view templateName) const;    // of a base "Room.List<Room.Item>", asked for "Room.List": that of Room.Item, or null
    // The object must be given from its start as this class, because inherited hooks are found by
    // offset.
    void BeforeWriting(void* object) const { Tell(object, &Type::beforeWriting); }
    void AfterReading(void* object) const { Tell(object, &Type::afterReading); }
    // Own members before inherited ones; `f` gets the part of the object that has the member
    template<class F> void Each(void* object, F f) const { EachMember(object, &f, [](void* f, const Member& m, void* o) { (*static_cast<F*>(f))(m, o); }); }
    // The walk behind Each, kept free of templates. f is the address of the caller's function
    // object and is handed back to call unchanged.
    void EachMember(void* object, void* f, void (*call)(void*, const Member&, void*)) const;
    bool Tell(void* object, void (*Type::*hook)(void*)) const;      // its own, else an inherited one

    void Add(const char* name, const Kind& kind, size_t offset, int marks) { members.push_back({name, &kind, offset, marks}); }
    // For properties; the offset is 0, as they are reached through their functions.
    void Add(const char* name, const Kind& kind, void (*get)(const void*, void*), void (*set)(void*, const void*), int marks) { members.push_back({name, &kind, 0, marks, get, set}); }
};
std::string NameOf(const Kind& kind);
// to must already hold a constructed value of this kind.
void Assign(const Kind& kind, void* to, const void* from);
std::optional<int64_t> EnumValue(const Kind& kind, std::string_view name, bool anyCase = false, bool orNumber = false);
std::string EnumName(const Kind& kind, int64_t value);
std::vector<std::string> EnumNames(const Kind& kind);       // in order of their values
bool Same(const Kind& kind, const void* a, const void* b);
using Whole = __int128;                                     // holds every whole number, of 64 bits with or without sign
// p must hold a number or enumeration of the Kind's width.
Whole ReadNumber(const Kind& kind, const void* p);
bool WriteNumber(const Kind& kind, void* p, Whole v);       // false, and nothing written, if it is too large
bool AssignFitting(const Kind& kind, void* to, const Value& value);
// Gives a copied value records of its own; assets and references stay shared
void OwnRecords(const Kind& kind, void* value);
// The plain copy still shares records behind pointers with the original, until OwnRecords has gone
// through it.
template<class T> T CopyOf(const T& record) { T copy = record; OwnRecords(KindOf<T>(), &copy); return copy; }

// The pointer must be the start of an object of exactly this type, since offsets are added to it.
struct AnyObject { void* object; const Type* type; };
template<class T> AnyObject Described(T& o) {
    // Takes the actual class, so a member of a derived class can be reached through a reference to
    // its base.
    if constexpr (std::is_polymorphic_v<T>) return {dynamic_cast<void*>(const_cast<std::remove_const_t<T>*>(&o)), Type::Of(typeid(o))};
    else return {const_cast<std::remove_const_t<T>*>(&o), Type::Of(typeid(T))};
}
// `part` is the part of an object that has the member
Fit SetMember(const Member& member, void* part, const Value& value);
Value GetMember(const Member& member, void* part);
Fit SetMember(AnyObject o, std::string_view name, const Value& value, bool privateToo = false);
Value GetMember(AnyObject o, std::string_view name, bool privateToo = false);
// False if there is no such method or the argument doesn't fit it.
bool CallMethod(AnyObject o, std::string_view name, const Value& argument = {});
template<class T> Fit Set(T& object, std::string_view name, const Value& value, bool privateToo = false) { return SetMember(Described(object), name, value, privateToo); }
template<class T> Value Get(T& object, std::string_view name, bool privateToo = false) { return GetMember(Described(object), name, privateToo); }
template<class T> bool Call(T& object, std::string_view name, const Value& argument = {}) { return CallMethod(Described(object), name, argument); }

template<class T, class B> ptrdiff_t BaseOffset() {
    // A made-up address, which is not read. It can't be null, because casting null gives null and
    // the difference would be lost. With an alignment of 16 it is 1024, and a base at 16 gives
    // 1040 - 1024 = 16. It doesn't work for virtual bases, whose place is looked up in the object.
    T* t = reinterpret_cast<T*>(alignof(std::max_align_t) * 64);
    return reinterpret_cast<char*>(static_cast<B*>(t)) - reinterpret_cast<char*>(t);
}
template<class T, class... B> struct Describes {
    // An abstract class can be described too, but nothing can be made of it, so the result is
    // null.
    static std::shared_ptr<void> Shared() { if constexpr (!std::is_abstract_v<T>) return std::make_shared<T>(); else return nullptr; }
    static Object* New() { if constexpr (!std::is_abstract_v<T>) return new T; else return nullptr; }
    static Registration Make(void (*describe)(Type&)) {
        // One place more than there are bases, since an array can't be empty. It is static because
        // the registration keeps a pointer to it.
        static const Base bases[sizeof...(B) + 1] = {{&slotOf<B>, BaseOffset<T, B>()}...};
        // A component is made with new and has hooks, another object can't be made from here, and
        // a plain class is made as a shared record. The result is built directly in its final
        // place, so the address in the chain is right.
        if constexpr (std::is_base_of_v<Component, T>) return {typeid(T), slotOf<T>, describe, nullptr, New, HooksOf<T>(), bases, sizeof...(B)};
        else if constexpr (std::is_base_of_v<Object, T>) return {typeid(T), slotOf<T>, describe, nullptr, nullptr, 0, bases, sizeof...(B)};
        else return {typeid(T), slotOf<T>, describe, Shared, nullptr, 0, bases, sizeof...(B)};
    }
};

// Two steps are needed, because ## would otherwise join the word __COUNTER__ and not its number.
#define JOIN2(a, b) a##b
#define JOIN(a, b) JOIN2(a, b)
// Takes the class and then its described bases; the block that follows becomes the body of
// DescribeMembers. A base that isn't listed here isn't known to Cast or Each, so its members can't
// be reached.
#define DESCRIBE(T, ...)                                                                                             \
    void DescribeMembers(Of<T>, Type&);                                                                             \
    static const Registration JOIN(registration, __COUNTER__) =                                                         \
        Describes<T __VA_OPT__(, ) __VA_ARGS__>::Make([](Type& type) { DescribeMembers(Of<T>(), type); });           \
    void DescribeMembers([[maybe_unused]] Of<T> of, [[maybe_unused]] Type& type)

// Uses the names type and of, so it works only in the body of a description. The member's type
// chooses the Kind.
#define FIELD_MARKED(field, marks) type.Add(#field, KindOf<decltype(decltype(of)::Class::field)>(), offsetof(decltype(of)::Class, field), marks);
#define FIELD(field) FIELD_MARKED(field, 0)

// One step for each of up to 256 arguments
#define EXPAND(...) EXPAND4(EXPAND4(EXPAND4(EXPAND4(__VA_ARGS__))))
// Each level repeats the next one four times, so the innermost runs 4 * 4 * 4 * 4 = 256 times.
#define EXPAND4(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) __VA_ARGS__
// Kept apart from EACH_AGAIN, so that the call comes together only in the next pass. Within one
// pass the preprocessor doesn't expand a macro inside itself.
#define PARENS ()
// Without arguments it leaves nothing.
#define EACH(macro, ...) __VA_OPT__(EXPAND(EACH_NEXT(macro, __VA_ARGS__)))
// Handles one argument and sets up the call for the rest. FIELDS(a, b) gives FIELD(a) and
// EACH_AGAIN PARENS (FIELD, b), which the next pass turns into FIELD(b).
#define EACH_NEXT(macro, a, ...) macro(a) __VA_OPT__(EACH_AGAIN PARENS (macro, __VA_ARGS__))
#define EACH_AGAIN() EACH_NEXT
#define FIELDS(...) EACH(FIELD, __VA_ARGS__)

// The property bears the getter's name. The getter may return a reference, since V is the plain
// type and gets a copy, and it needn't be const, as the const is cast away.
#define PROPERTY(getter, setter)                                                                                     \
    {                                                                                                                 \
        using C = decltype(of)::Class;                                                                                \
        using V = std::decay_t<decltype(std::declval<C&>().getter())>;                                                \
        type.Add(#getter, KindOf<V>(), [](const void* o, void* v) { *static_cast<V*>(v) = const_cast<C*>(static_cast<const C*>(o))->getter(); }, \
            [](void* o, const void* v) { static_cast<C*>(o)->setter(*static_cast<const V*>(v)); }, 0);                 \
    }
// Called by data with nothing or one value
#define METHOD(method) type.methods.push_back(MakeMethodOf<decltype(of)::Class, &decltype(of)::Class::method>(#method, &decltype(of)::Class::method));
// The method is passed twice: as an argument, from which its signature is deduced, and as M, so
// that the lambda captures nothing and fits a plain function pointer. D may be a base of C. Const
// methods don't match.
template<class C, auto M, class R, class D> Method MakeMethodOf(const char* name, R (D::*)()) {
    return {name, nullptr, [](void* o, const void*) { (void)(static_cast<C*>(o)->*M)(); }};
}
// A parameter taken by const reference is described by its plain type. The method's result is
// dropped.
template<class C, auto M, class R, class D, class A> Method MakeMethodOf(const char* name, R (D::*)(A)) {
    using V = std::decay_t<A>;
    return {name, &KindOf<V>(), [](void* o, const void* a) { (void)(static_cast<C*>(o)->*M)(*static_cast<const V*>(a)); }};
}
// The braces keep mark local, so a description can use this several times, and let marks be
// written by their short names.
#define MARKED(marks, ...) { using enum Member::Mark; constexpr int mark = (marks); EACH(FIELD_WITH_MARK, __VA_ARGS__) }
#define FIELD_WITH_MARK(field) FIELD_MARKED(field, mark)
// A class has room for one such hook; a second use replaces the first. The cast is right because
// Tell moves the pointer to the part that has the hook.
#define BEFORE_WRITING(method) type.beforeWriting = [](void* o) { static_cast<decltype(of)::Class*>(o)->method(); };
#define AFTER_READING(method) type.afterReading = [](void* o) { static_cast<decltype(of)::Class*>(o)->method(); };
#define START_ORDER(n) type.startOrder = n;
#define INTERFACE type.isInterface = true;
