#pragma once
#include "engine/content/Types.h"
#include <functional>

// Finds classes by what they are, and members by name
namespace Nimbal::Core {
enum BindingFlags { Public = 1, NonPublic = 2, DeclaredOnly = 4 };

// A member and the class that declares it
struct FoundMember {
    const Member* member = nullptr;
    const Type* owner = nullptr;
    explicit operator bool() const { return member; }
    void* Place(AnyObject o) const;                        // of a field
    Value Get(AnyObject o) const;
    bool Set(AnyObject o, const Value& value) const;       // false if it doesn't fit; no value clears the member
};

namespace TypeUtils {
    const Type* BaseOf(const Type& type);                  // the class it is derived from
    bool Implements(const Type& type, const Type& interfaze);
    bool Extends(const Type& type, const Type& baseType);  // itself does not count
    bool ExtendsGeneric(const Type& type, std::string_view baseGenericType);      // full name without arguments: "Room.List"
    FoundMember GetField(const Type& t, std::string_view name, int flags, bool includeParents = false, const Type* topParent = nullptr);
    FoundMember GetProperty(const Type& t, std::string_view name, int flags, bool includeParents = false, const Type* topParent = nullptr);
}
namespace ReflectionUtils {
    using Filter = std::function<bool(const Type&)>;
    std::vector<const Type*> GetAllTypesImplementing(const Type& requiredInterface, const Filter& filter = nullptr);
    std::vector<const Type*> GetAllTypesExtendingGeneric(std::string_view genericType, const Filter& filter = nullptr);
}
}
