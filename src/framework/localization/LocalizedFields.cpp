/*
 * Ties a member name to a real field or property through type descriptions, then reads, writes or
 * descends into it. Bind() finds the member and sorts it into a plain value, a nested ILocalizable
 * or a list of them. BindNested() then goes on into nested objects, whose own fields bind in the
 * same way through InitializeHierarchy(). Values can be read and written only once the member is
 * found and its holder is still there.
 */
#include "framework/localization/LocalizedFields.h"
#include "framework/localization/GlocalizationUtils.h"

namespace Nimbal::Glocalization {
using namespace Core;
// The static makes the lookup run once, at the first call. The result is dereferenced unchecked,
// so ILocalizable must have its description by then.
static const Type& Localizable() { static const Type& t = *Type::Of(typeid(ILocalizable)); return t; }

// The ILocalizable that stands at a place of that kind
static ILocalizable* LocalizableAt(const Kind& k, void* p)
{
    // A Ref has a typed target, so a dynamic_cast will do. The other kinds offer just a void
    // pointer and have to be cast through their described type.
    if (k.sort == Kind::Ref) return dynamic_cast<ILocalizable*>(static_cast<const RefBase*>(p)->Target());
    AnyObject o{};
    // A record lies at p itself, whereas a shared or asset handle leads to an object elsewhere,
    // with the type that record() reports for it. An empty handle leaves o empty and gives null.
    if (k.sort == Kind::Record) o = {p, Type::Of(*k.target)};
    else if (k.sort == Kind::Shared || k.sort == Kind::Asset) if (auto r = k.record(p); r.object) o = {r.object, Type::Of(*r.type)};
    return o.object && o.type ? static_cast<ILocalizable*>(o.type->Cast(o.object, Localizable())) : nullptr;
}

// Without a holder the earlier binding stays as it was. Otherwise everything is reset first, so a
// name that is not found ends with memberType None and an empty found.
void LocalizedMember::Bind(bool directBaseToo)
{
    auto* type = Holder().type;
    if (!type) return;
    auto* top = directBaseToo ? TypeUtils::BaseOf(*type) : nullptr;
    memberType = LocalizedFieldMemberType::None;
    LocalizableMode = LocalizableType::BuiltIn;
    IsEnumerable = false;
    // A field is preferred to a property of the same name.
    if ((found = TypeUtils::GetField(*type, name, Public | NonPublic, top, top))) memberType = LocalizedFieldMemberType::Field;
    else if ((found = TypeUtils::GetProperty(*type, name, Public | NonPublic, top, top))) memberType = LocalizedFieldMemberType::Property;
    else return;
    auto* target = found.member->kind->target ? Type::Of(*found.member->kind->target) : nullptr;
    LocalizableMode = target && TypeUtils::Implements(*target, Localizable()) ? LocalizableType::Custom : LocalizableType::BuiltIn;
    // Set only for BuiltIn, so a member is never both a nested object and a list.
    IsEnumerable = LocalizableMode == LocalizableType::BuiltIn && GlocalizationUtils::IsEnumerableLocalizable(*found.member->kind);
}
// The object that has the member may have been destroyed since
Value LocalizedMember::GetValue() const
{
    if (!IsBound()) throw Failure("Impossible to get a value: the field was not properly initialized");
    return found.Get(Holder());
}
void LocalizedMember::SetValue(const Value& value)
{
    if (!IsBound()) throw Failure("Impossible to set a value: the field was not properly initialized");
    // Set() reports a value of the wrong kind by returning false; the exception carries key and
    // member name to whoever logs it.
    if (!found.Set(Holder(), value)) throw Failure("the value of " + key + " does not fit into " + name);
}
// Where the member itself lies. A property hands out a copy; what it points at is the same.
static std::pair<void*, std::shared_ptr<void>> PlaceOf(const FoundMember& found, AnyObject holder)
{
    // A field gives its own address and no owner. A property gives the address of the copy
    // together with its owner, so the copy lives as long as the caller keeps the pair; a non-null
    // owner therefore also marks a property.
    if (!found.member->get) return {found.Place(holder), nullptr};
    auto v = found.Get(holder);
    return {v.data.get(), v.data};
}
ILocalizable* LocalizedMember::LocalizableValue() const
{
    if (!IsBound()) return nullptr;
    auto [place, held] = PlaceOf(found, Holder());
    // A record from a property exists only in the copy, which ends with this call, so a pointer to
    // it would dangle. Handles are fine, since the object they point at lies elsewhere.
    return held && found.member->kind->sort == Kind::Record ? nullptr : LocalizableAt(*found.member->kind, place);
}
std::vector<ILocalizable*> LocalizedMember::Elements() const
{
    std::vector<ILocalizable*> all;
    if (!IsBound() || !IsEnumerable) return all;
    auto [place, held] = PlaceOf(found, Holder());
    auto& k = *found.member->kind;
    if (held && k.element().sort == Kind::Record) return all;
    // Empty and other elements are skipped, so positions may shift: a list of three with an empty
    // second one gives two results.
    for (size_t i = 0; i < k.count(place); ++i) if (auto* l = LocalizableAt(k.element(), k.at(place, i))) all.push_back(l);
    return all;
}
// The path serves the failure message alone, and an empty one stays empty all the way down. The
// descent ends at plain or empty members, so the objects must not contain each other in a circle.
void LocalizedMember::BindNested(const std::string& path)
{
    auto below = path.empty() ? "" : path + name + ".";
    for (auto* element : Elements()) {
        int i = 0;
        for (auto* field : element->LocalizedFields()) field->InitializeHierarchy(*element, below.empty() ? "" : below + field->name + ".[" + std::to_string(i++) + "].");
    }
    if (LocalizableMode != LocalizableType::Custom) return;
    if (auto* value = LocalizableValue()) for (auto* field : value->LocalizedFields()) field->InitializeHierarchy(*value, below.empty() ? "" : below + field->name);
}

AnyObject LocalizedField::Holder() const { return HolderOf(container); }
void LocalizedField::InitializeSelf(ILocalizable& c)
{
    // Must come before Bind(), which reaches the object through Holder().
    container = &c;
    Bind(true);
}
void LocalizedField::InitializeHierarchy(ILocalizable& c, const std::string& path)
{
    // A field that is already bound keeps its container, and only the nested objects are gone
    // through again. The second check catches a name that Bind() could not find.
    if (!IsInitialized()) InitializeSelf(c);
    if (!IsInitialized()) throw Failure(path.empty() ? "The field with name " + name + " cannot be found in Localizable object " + FullNameOf(c) : "The field path is invalid: " + path);
    BindNested(path);
}
std::string LocalizedField::ToString() const { return name + " " + FullNameOf(*this); }
void LocalizedComponentField::Initialize()
{
    if (!container) return;
    Bind(false);
    BindNested();
}
DESCRIBE(ILocalizable) { INTERFACE }
// The binding itself is not described; Initialize() works it out again from these three.
DESCRIBE(LocalizedComponentField) { FIELDS(container, name, key) }
}
