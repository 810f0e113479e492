#pragma once
#include "engine/content/Described.h"
#include <cstddef>
#include <type_traits>
#include <utility>

// References to objects read null once these are destroyed. Their memory stays as long as anybody holds it:
// the scene until the end of the frame, and every running task of the object.
class Object;
struct Life { int refs = 1; int holds = 1; bool alive = true; Object* object; };
class Object {
public:
    Object() : life(new Life{.object = this}) {}
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() { life->alive = false; life->object = nullptr; if (--life->refs == 0) delete life; }
    Life* const life;
};
inline void KeepMemory(Object& o) { ++o.life->holds; }
inline void DropMemory(Object& o) { if (--o.life->holds == 0) delete &o; }

class RefBase {
public:
    RefBase() = default;
    explicit RefBase(const Object* o) : life(o ? o->life : nullptr) { if (life) ++life->refs; }
    RefBase(const RefBase& o) : life(o.life) { if (life) ++life->refs; }
    RefBase(RefBase&& o) noexcept : life(std::exchange(o.life, nullptr)) {}
    ~RefBase() { if (life && --life->refs == 0) delete life; }
    RefBase& operator=(RefBase o) noexcept { std::swap(life, o.life); return *this; }
    Object* Target() const { return life && life->alive ? life->object : nullptr; }
    explicit operator bool() const { return Target(); }
private:
    Life* life = nullptr;
};

// Every field, list, callback or static that points at a scene object or component is one of these.
// T may also be an interface that a component implements.
template<class T> class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* o) : RefBase(ToObject(o)) {}
    template<class D> requires(!std::is_same_v<D, T> && std::is_convertible_v<D*, T*>) Ref(const Ref<D>& o) : Ref(o.get()) {}
    T* get() const {
        auto* o = Target();
        if constexpr (std::is_base_of_v<Object, T>) return static_cast<T*>(o); else return dynamic_cast<T*>(o);
    }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Target() == b.Target(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Target(); }
private:
    static const Object* ToObject(T* o) {
        if constexpr (std::is_base_of_v<Object, T>) return o; else return dynamic_cast<const Object*>(o);
    }
};
