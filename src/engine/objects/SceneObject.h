#pragma once
#include "Component.h"
#include "engine/base/Numbers.h"
#include <string>
#include <string_view>
#include <vector>

class Scene;

// A thing in a scene: a name, a place below its parent, children, and components that give it behaviour.
// World: x right, y up, z away from the viewer. Rotations in degrees, counter-clockwise, read back as 0 to below 360.
class SceneObject final : public Object {
    DESCRIBED(SceneObject)
public:
    explicit SceneObject(std::string name = "", SceneObject* parent = nullptr, bool active = true);
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string name);
    const std::string& Tag() const { return tag; }
    void SetTag(std::string tag) { this->tag = std::move(tag); }
    int Layer() const { return layer; }                    // see Layers.h
    void SetLayer(int layer, bool withChildren = false);

    // Place
    Vector3 LocalPosition() const { return localPosition; }
    Vector3 LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 p);
    void SetLocalRotation(Vector3 degrees);
    void SetLocalScale(Vector3 s);
    Vector3 Position() const;                              // in the world
    Vector3 Rotation() const;
    Vector3 Scale() const;                                 // product up the chain
    void SetPosition(Vector3 p);
    void SetRotation(Vector3 degrees);
    float Angle() const { return Rotation().z; }
    void SetAngle(float degrees) { SetRotation({0, 0, degrees}); }
    void Move(Vector3 by) { SetPosition(Position() + by); }
    Vector3 ToWorld(Vector3 local) const;                  // points; directions below
    Vector3 ToLocal(Vector3 world) const;
    Vector3 DirectionToWorld(Vector3 local) const;         // turned, not scaled
    Vector3 StretchToWorld(Vector3 local) const;           // turned and scaled
    Vector3 Right() const { return DirectionToWorld({1, 0, 0}); }
    Vector3 Up() const { return DirectionToWorld({0, 1, 0}); }

    // Family
    SceneObject* Parent() const { return parent; }
    const std::vector<SceneObject*>& Children() const { return children; }
    int Index() const;                                     // among its parent's children
    enum class Keep { World, Local };                      // which of its places a new parent leaves as it is
    void SetParent(SceneObject* to, Keep keep = Keep::World);
    void PutFirst();
    void PutLast();
    void PutAt(int index);
    SceneObject& Root();
    bool IsBelow(const SceneObject& o) const;              // itself included
    SceneObject* Child(std::string_view path) const;       // "A/B", inactive ones included
    Scene* InScene() const;                                // that of its topmost parent

    // Activity
    bool IsActive() const { return active; }               // its own flag
    bool IsActiveInTree() const { return activeInTree; }
    void SetActive(bool on);

    // Components
    const std::vector<Component*>& Components() const { return components; }
    template<class T> T* Add() { auto* c = new T; Attach(*c, HooksOf<T>()); Refresh(); return c; }
    template<class T> T* Get() const { for (auto* c : components) if (auto* t = dynamic_cast<T*>(c)) return t; return nullptr; }
    template<class T> T* GetOrAdd() { auto* t = Get<T>(); return t ? t : Add<T>(); }
    template<class T> std::vector<T*> GetAll() const { std::vector<T*> all; for (auto* c : components) if (auto* t = dynamic_cast<T*>(c)) all.push_back(t); return all; }
    // On this object or below it: itself first, depth first; active objects only unless all are asked for
    template<class T> T* Below(bool inactiveToo = false) const {
        T* found = nullptr;
        EachBelow(inactiveToo, [&](const SceneObject& o) { return (found = o.Get<T>()) == nullptr; });
        return found;
    }
    template<class T> std::vector<T*> AllBelow(bool inactiveToo = false) const {
        std::vector<T*> all;
        EachBelow(inactiveToo, [&](const SceneObject& o) { for (auto* c : o.components) if (auto* t = dynamic_cast<T*>(c)) all.push_back(t); return true; });
        return all;
    }
    template<class T> T* Above() const { for (auto* o = this; o; o = o->parent) if (auto* t = o->Get<T>()) return t; return nullptr; }   // itself first
    template<class F> bool EachBelow(bool inactiveToo, F f) const {               // until f answers false
        if (!inactiveToo && !activeInTree) return true;
        if (!f(*this)) return false;
        for (size_t i = 0; i < children.size(); ++i) if (!children[i]->EachBelow(inactiveToo, f)) return false;
        return true;
    }

    void Attach(Component& c, uint32_t hooks = ~0u);       // without its hooks, for makers that set members first;
    void Refresh();                                        // this then tells the whole subtree's hooks what changed
private:
    friend class Component;
    friend struct ObjectCare;
    struct Place;                                          // turned and scaled axes, kept until something above moves
    const Place& WorldPlace() const;
    static Place LocalPlace(Vector3 position, Vector3 rotation, Vector3 scale);
    void PlaceChanged();
    void Unlink();

    std::string name, tag;
    Vector3 localPosition, localRotation, localScale{1, 1, 1};
    mutable std::unique_ptr<Place> place;
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    Scene* scene = nullptr;
    std::shared_ptr<Container> services;                   // its own, if one was given at its copy
    long number = 0;                                       // in order of creation
    unsigned moves = 0;                                    // another number whenever its place in the world changed
    int layer = 0;
    bool active, activeInTree = false, dormant = false, dying = false;
    bool tooLate = false;                                  // made while its scene was being destroyed: it never lives
};

void Destroy(Object* o);                                   // an object or one component; at the end of the frame
void DestroyNow(Object* o);
void DestroyAfter(Object* o, float seconds);
inline void Destroy(const RefBase& o) { Destroy(o.Target()); }
inline void DestroyNow(const RefBase& o) { DestroyNow(o.Target()); }
void KeepAcrossScenes(SceneObject& topmost);

// In the loaded scenes: the oldest active object of that name, else the oldest inactive one. "A/B" is a path, "/A" starts at the top.
SceneObject* Find(std::string_view name);
// All components of a class, derived classes and interfaces included, oldest first; kept ready from the first question on
const std::vector<Component*>& ComponentsThatAre(const std::type_info& type, bool (*is)(Component&));
template<class T> const std::vector<Component*>& ComponentsThatAre() {
    return ComponentsThatAre(typeid(T), [](Component& c) {
        if constexpr (std::is_same_v<T, Component>) return true; else return dynamic_cast<T*>(&c) != nullptr;
    });
}
template<class T> std::vector<T*> FindAll(bool inactiveToo = false) {
    std::vector<T*> all;
    for (auto* c : ComponentsThatAre<T>()) if (inactiveToo || c->object().IsActiveInTree()) all.push_back(dynamic_cast<T*>(c));
    return all;
}
template<class T> T* FindFirst(bool inactiveToo = false) {
    for (auto* c : ComponentsThatAre<T>()) if (inactiveToo || c->object().IsActiveInTree()) return dynamic_cast<T*>(c);
    return nullptr;
}
