/*
 * Copies trees of scene objects in two passes. Twin and Fill make the objects and components and
 * note who is whose twin; Members then copies the fields and points references at those twins, so
 * it must run after the whole tree exists. Copy does this for one object and applies the wanted
 * place, while Content::Fill does it for all top objects of a template with a single Copier.
 */
#include "engine/content/Content.h"
#include "engine/content/Copier.h"
#include "engine/objects/ObjectCare.h"
#include "engine/objects/Scenes.h"

SceneObject* Copier::Twin(const SceneObject& from, std::string name, SceneObject* parent)
{
    bool dormant = parent && ObjectCare::IsDormant(*parent);
    auto* to = dormant ? ObjectCare::NewDormant(std::move(name), parent) : new SceneObject(std::move(name), parent, from.IsActive());
    ObjectCare::SetActiveFlag(*to, from.IsActive());
    Fill(from, *to);
    return to;
}
void Copier::Fill(const SceneObject& from, SceneObject& to)
{
    // Noted before anything can fail, so Copy can find and destroy a half-made twin.
    twins[&from] = &to;
    to.SetLocalPosition(from.LocalPosition());
    to.SetLocalRotation(from.LocalRotation());
    to.SetLocalScale(from.LocalScale());
    to.SetTag(from.Tag());
    to.SetLayer(from.Layer());
    for (auto* c : from.Components()) {
        auto* type = Type::Of(typeid(*c));
        // The component's real class is asked, so a class derived from a described one needs a
        // description of its own.
        if (!type || !type->from.makeObject) throw ContentError(from.Name() + ": " + ShortNameOf(*c) + " does not describe itself and cannot be copied");
        auto* twin = static_cast<Component*>(type->from.makeObject());
        ObjectCare::SetOnFlag(*twin, c->IsOn());
        to.Attach(*twin, type->from.hooks);
        twins[c] = twin;
        pairs.push_back({c, twin, type});
    }
    // The copy may be made below its own original. Counting beforehand and skipping the copy keeps
    // it from copying itself without end, and the index stays valid when the list of children
    // grows.
    for (size_t i = 0, n = from.Children().size(); i < n; ++i) if (auto* child = from.Children()[i]; child != &to) Twin(*child, child->Name(), &to);
}
SceneObject* Copier::TwinOf(const SceneObject& from) const
{
    auto f = twins.find(&from);
    return f == twins.end() ? nullptr : static_cast<SceneObject*>(f->second);
}
void Copier::Members()
{
    for (auto& [from, to, type] : pairs) {
        // Gives the start of the whole object whichever base the pointer has; member places are
        // counted from there.
        auto* a = static_cast<char*>(dynamic_cast<void*>(const_cast<Component*>(from)));
        auto* b = static_cast<char*>(dynamic_cast<void*>(to));
        type->Each(a, [&](const Member& m, void* part) {
            if (m.get) return;                             // the field behind a property is a member too, or the class has none
            // A part 16 bytes into the object and a field 8 bytes into the part give 24, which
            // holds for the twin as well because both are of one class.
            size_t at = size_t(static_cast<char*>(part) - a) + m.offset;
            // Assign brings over the original's references, and only then can Turn redirect them
            // in the twin.
            Assign(*m.kind, b + at, a + at);
            Turn(*m.kind, b + at);
        });
    }
}
// References into the original point into the copy; records are copied, each once, and assets shared
void Copier::Turn(const Kind& k, void* p)
{
    switch (k.sort) {
    case Kind::Ref:
        // A target outside the copied tree has no twin, so the reference goes on pointing at it.
        if (auto& r = *static_cast<RefBase*>(p); r) if (auto f = twins.find(r.Target()); f != twins.end()) r = RefBase(f->second);
        break;
    case Kind::List: case Kind::Map: case Kind::Optional:
        for (size_t i = 0, n = k.count(p); i < n; ++i) Turn(k.element(), k.at(p, i));
        break;
    case Kind::Record: TurnRecord(p, Type::Of(*k.target)); break;
    case Kind::Shared: {
        auto r = k.record(p);
        auto* t = r.object ? Type::Of(*r.type) : nullptr;
        // What cannot be made anew stays shared between original and copy.
        if (!t || !t->from.makeShared) break;
        // Two fields holding one record get the same copy. It is stored before its own members are
        // turned, so records that point at each other in a ring come to an end. The reference
        // stays valid while that adds more records.
        auto& copy = records[r.object];
        if (!copy) {
            copy = t->from.makeShared();
            if (!copy) break;
            auto *a = static_cast<char*>(r.object), *b = static_cast<char*>(copy.get());
            t->Each(a, [&](const Member& m, void* part) {
                if (m.get) return;
                size_t at = size_t(static_cast<char*>(part) - a) + m.offset;
                Assign(*m.kind, b + at, a + at);
            });
            TurnRecord(b, t);
        }
        // The copy may be of a derived class, so the pointer is cast to the class the field
        // declares.
        k.setRecord(p, copy, t->Cast(copy.get(), *Type::Of(*k.target)));
        break;
    }
    default: break;
    }
}
void Copier::TurnRecord(void* record, const Type* type)
{
    if (type) type->Each(record, [&](const Member& m, void* part) { if (!m.get) Turn(*m.kind, static_cast<char*>(part) + m.offset); });
}
// This Copier knows no twins, so references keep their targets and only records are replaced. If a
// shared record is still the same object afterwards, it could not be copied, and that is an error.
void OwnRecords(const Kind& kind, void* value)
{
    auto* original = kind.record ? kind.record(value).object : nullptr;
    Copier().Turn(kind, value);
    if (original && kind.sort == Kind::Shared && kind.record(value).object == original) throw std::invalid_argument("a record's class does not describe itself and cannot be copied");
}

SceneObject* Copy(CopySource source, const CopyPlace& place)
{
    if (!source.object) throw std::invalid_argument("a copy of nothing was asked for; what content was last asked for in vain: \"" + LastMissed() + "\"");
    Copier copier;
    SceneObject* copy = nullptr;
    // If Twin throws, copy is still null, so the clean-up looks the unfinished object up through
    // the Copier.
    try {
        copy = copier.Twin(*source.object, source.object->Name() + "(Clone)", place.parent);
        copier.Members();
    } catch (...) { DestroyNow(copier.TwinOf(*source.object)); throw; }    // half a copy must not live
    if (place.position) copy->SetPosition(*place.position);
    if (place.rotation) copy->SetRotation(*place.rotation);
    if (place.active) ObjectCare::SetActiveFlag(*copy, *place.active);
    if (place.services) ObjectCare::SetServices(*copy, place.services);
    if (place.prepare) place.prepare(*copy);
    // Comes last, so that place, services and prepare are settled before the first hook.
    copy->Refresh();
    return copy;
}
SceneObject* Copy(CopySource source, SceneObject* parent)
{
    CopyPlace place;
    place.parent = parent;
    return Copy(source, place);
}
SceneObject* Copy(CopySource source, Vector3 position, Vector3 rotation, SceneObject* parent)
{
    CopyPlace place;
    place.position = position;
    place.rotation = rotation;
    place.parent = parent;
    return Copy(source, place);
}
std::string WithoutClone(std::string name)
{
    // Searches from the start each time: "Box(Clone)(Clone)" becomes "Box".
    for (size_t at; (at = name.find("(Clone)")) != std::string::npos;) name.erase(at, 7);
    return name;
}

void Content::Fill(Scene& scene, const Template& file)
{
    // One Copier for all top objects, so references from one tree into another also end in the
    // copies.
    Copier copier;
    std::vector<SceneObject*> tops;
    for (auto* child : file.root->Children()) {
        auto* o = copier.Twin(*child, child->Name(), nullptr);
        ObjectCare::PutInScene(*o, &scene);
        tops.push_back(o);
    }
    copier.Members();
    // Woken only when every tree has its members, so no object wakes beside one that is still
    // unfilled.
    ObjectCare::WakeTogether(tops);
}
