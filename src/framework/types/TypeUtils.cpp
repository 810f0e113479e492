/*
 * Answers questions about described types: what they extend or implement, which member bears a
 * name, and which types fit a condition. Everything walks up the chain given by BaseOf, which
 * follows one class per step and leaves interfaces out. A found member carries the type that
 * declares it, so it can be read or set on an object of a derived type.
 */
#include "framework/types/TypeUtils.h"
#include "engine/base/Log.h"

namespace Nimbal::Core {
// The offset counts from the declaring type, so the object is cast to that type before it is
// added.
void* FoundMember::Place(AnyObject o) const { return static_cast<char*>(o.type->Cast(o.object, *owner)) + member->offset; }
Value FoundMember::Get(AnyObject o) const { return GetMember(*member, o.type->Cast(o.object, *owner)); }
bool FoundMember::Set(AnyObject o, const Value& value) const
{
    // An empty value sets the member to a freshly made one of its kind. That object must live
    // until SetMember returns, and the deleter then drops it.
    std::unique_ptr<void, void (*)(void*)> none(member->kind->make(), member->kind->drop);
    return SetMember(*member, o.type->Cast(o.object, *owner), value ? value : Value(*member->kind, none.get())) == Fit::Done;
}

const Type* TypeUtils::BaseOf(const Type& type)
{
    // The first base that is not an interface counts as the base class. Bases without a type are
    // skipped.
    for (size_t i = 0; i < type.from.baseCount; ++i) if (auto* b = Type::Of(*type.from.bases[i].slot); b && !b->isInterface) return b;
    return nullptr;
}
bool TypeUtils::Implements(const Type& type, const Type& interfaze) { return interfaze.isInterface && &type != &interfaze && type.Is(interfaze); }
bool TypeUtils::Extends(const Type& type, const Type& baseType)
{
    // Starts at the base, so a type does not extend itself. An interface as baseType always gives
    // false, as BaseOf never returns one.
    for (auto* b = BaseOf(type); b; b = BaseOf(*b)) if (b == &baseType) return true;
    return false;
}
bool TypeUtils::ExtendsGeneric(const Type& type, std::string_view generic)
{
    // Compares the name up to the first '<', so a base called List<int> matches "List". A name
    // without '<' is compared whole.
    for (auto* b = BaseOf(type); b; b = BaseOf(*b)) if (std::string_view(b->fullName).substr(0, b->fullName.find('<')) == generic) return true;
    return false;
}
// A class sees the public members of its bases, but not their private ones
static FoundMember Seen(const Type& t, std::string_view name, int flags, bool property, bool inherited)
{
    // Once the search has moved to a base, NonPublic is masked out and only public members match.
    int allowed = inherited ? flags & Public : flags;
    // A member with a getter counts as a property, one without as a field.
    for (auto& m : t.members)
        if (name == m.name && bool(m.get) == property && (m.marks & Member::Private ? allowed & NonPublic : allowed & Public)) return {&m, &t};
    auto* base = flags & DeclaredOnly ? nullptr : TypeUtils::BaseOf(t);
    return base ? Seen(*base, name, flags, property, true) : FoundMember();
}
static FoundMember Search(const Type& from, std::string_view name, int flags, bool includeParents, const Type* topParent, bool property)
{
    // Starts Seen afresh at each class, so private members of bases are found too when
    // includeParents is set. Unless DeclaredOnly is given, Seen has by then tried the public
    // members of all bases, so a public one high up wins over a private one in the direct parent.
    for (auto* t = &from; t; t = TypeUtils::BaseOf(*t)) {
        if (auto f = Seen(*t, name, flags, property, false)) return f;
        // Tested after the search, so topParent itself is still searched.
        if (!includeParents || t == topParent) break;
    }
    return {};
}
FoundMember TypeUtils::GetField(const Type& t, std::string_view name, int flags, bool includeParents, const Type* topParent) { return Search(t, name, flags, includeParents, topParent, false); }
FoundMember TypeUtils::GetProperty(const Type& t, std::string_view name, int flags, bool includeParents, const Type* topParent) { return Search(t, name, flags, includeParents, topParent, true); }

static std::vector<const Type*> Classes(const ReflectionUtils::Filter& filter, const std::function<bool(const Type&)>& fits)
{
    std::vector<const Type*> all;
    // An empty filter lets every fitting class through; interfaces are left out in any case.
    for (auto* t : Type::All()) if (!t->isInterface && fits(*t) && (!filter || filter(*t))) all.push_back(t);
    return all;
}
std::vector<const Type*> ReflectionUtils::GetAllTypesImplementing(const Type& required, const Filter& filter)
{
    // Throws instead of returning an empty list, which would look the same as an interface that
    // nobody implements.
    if (!required.isInterface) throw Failure("The given type '" + required.name + "' is not an interface. (requiredInterface)");
    return Classes(filter, [&](auto& t) { return TypeUtils::Implements(t, required); });
}
std::vector<const Type*> ReflectionUtils::GetAllTypesExtendingGeneric(std::string_view generic, const Filter& filter)
{
    return Classes(filter, [&](auto& t) { return TypeUtils::ExtendsGeneric(t, generic); });
}
}
