#pragma once
#include "framework/localization/Bundles.h"
#include "framework/types/TypeUtils.h"

// Members that receive a value by key, and those that hold objects whose own members do
namespace Nimbal::Glocalization {
class LocalizedField;
struct ILocalizable { virtual ~ILocalizable() = default; virtual std::vector<LocalizedField*> LocalizedFields() = 0; };

enum class LocalizedFieldMemberType { None, Field, Property };
enum class LocalizableType { BuiltIn, Custom };            // by key; an `ILocalizable` of its own

// What the three sorts of fields share
class LocalizedMember {
public:
    std::string name, key;                                 // of the member; of its value
    LocalizableType LocalizableMode = LocalizableType::BuiltIn;
    bool IsEnumerable = false;                             // a list of ILocalizables

    virtual ~LocalizedMember() = default;
    const std::string& Name() const { return name; }
    const std::string& Key() const { return key; }
    LocalizationType FieldType() const { return found ? found.member->kind : nullptr; }
    Core::FoundMember FieldInfo() const { return memberType == LocalizedFieldMemberType::Field ? found : Core::FoundMember(); }
    Core::FoundMember PropertyInfo() const { return memberType == LocalizedFieldMemberType::Property ? found : Core::FoundMember(); }
    Value GetValue() const;
    void SetValue(const Value& value);
    ILocalizable* LocalizableValue() const;
    std::vector<ILocalizable*> Elements() const;           // of a list; others than localizable ones are left out
protected:
    LocalizedMember() = default;
    LocalizedMember(std::string name, std::string key) : name(std::move(name)), key(std::move(key)) {}
    void Bind(bool directBaseToo);
    void BindNested(const std::string& path = "");
    virtual AnyObject Holder() const = 0;                  // nothing if it has none
    template<class T> static AnyObject HolderOf(T* container) { return container ? Described(*container) : AnyObject{}; }
    bool IsBound() const { return found && Holder().object; }
    LocalizedFieldMemberType memberType = LocalizedFieldMemberType::None;
    Core::FoundMember found;
};

// Of an `ILocalizable`
class LocalizedField : public LocalizedMember {
public:
    LocalizedField() = default;
    explicit LocalizedField(std::string name, std::string key = "") : LocalizedMember(std::move(name), std::move(key)) {}
    LocalizedField(ILocalizable& container, std::string name, std::string key) : LocalizedField(std::move(name), std::move(key)) { InitializeSelf(container); }
    ILocalizable* Container() const { return container; }
    void SetContainer(ILocalizable* to) { container = to; }
    bool IsInitialized() const { return bool(found); }
    void InitializeSelf(ILocalizable& container);
    void InitializeHierarchy(ILocalizable& container, const std::string& path = "");
    std::string ToString() const;
private:
    AnyObject Holder() const override;
    ILocalizable* container = nullptr;
};
// Of a component, as authored for its localizer
class LocalizedComponentField : public LocalizedMember {
    DESCRIBED(LocalizedComponentField)
public:
    LocalizedComponentField() = default;
    LocalizedComponentField(Component* container, std::string name, std::string key = "") : LocalizedMember(std::move(name), std::move(key)), container(container) {}
    Component* Container() const { return container.get(); }
    bool Initialized() const { return memberType != LocalizedFieldMemberType::None; }
    void Initialize();
private:
    AnyObject Holder() const override { return HolderOf(container.get()); }
    Ref<Component> container;
};
// Of any object of class T; giving it one binds the member
template<class T> class LocalizedFieldBase : public LocalizedMember {
public:
    explicit LocalizedFieldBase(std::string name, std::string key = "") : LocalizedMember(std::move(name), std::move(key)) {}
    T* Container() const { return container; }
    void SetContainer(T* to)
    {
        if (to == container) return;
        container = to;
        Bind(false);
        BindNested();
    }
    bool IsInitialized() const { return memberType != LocalizedFieldMemberType::None; }
private:
    AnyObject Holder() const override { return HolderOf(container); }
    T* container = nullptr;
};
}
