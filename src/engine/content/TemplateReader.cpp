/*
 * Turns parsed JSON into scene objects, components and records. Objects lead on to their children
 * and components, and a member's Kind decides how its JSON is read and written into raw memory.
 * Numbers may be sums and texts may have placeholders, both worked out from the same parameters.
 * References are only queued on the way, because their targets may come later in the file, and are
 * looked up at the end. The current place grows with each step down, so that errors can name it.
 */
#include "engine/content/TemplateReader.h"
#include "engine/content/Copier.h"
#include "engine/objects/Layers.h"
#include "engine/objects/ObjectCare.h"
#include <algorithm>

double TemplateReader::Number(const ParsedJson& j) const
{
    if (j.is_number()) return j.get<double>();
    if (j.is_string()) if (auto& s = j.get_ref<const std::string&>(); s.starts_with('=')) {
        double v = 0;
        // The error from Sum doesn't know the place in the file, so it is thrown again with the
        // place in front.
        try { v = Sum(s.substr(1), parameters); } catch (const ContentError& e) { Fail(e.what()); }
        // Sums such as "=1/0" come back as infinity; they stop here and don't reach a member.
        if (std::isfinite(v)) return v;
        Fail("the sum \"" + s.substr(1) + "\" has no value");
    }
    Fail("a number was expected");
}
std::string TemplateReader::Text(const ParsedJson& j) const
{
    if (!j.is_string()) Fail("a text was expected");
    return Filled(j.get<std::string>(), parameters);
}
bool TemplateReader::Truth(const ParsedJson& j) const
{
    // A text is read as a sum, so "=lives" is true unless lives is 0, while the text "true" fails
    // as no number.
    if (j.is_string()) return Number(j) != 0;
    if (!j.is_boolean()) Fail("true or false was expected");
    return j.get<bool>();
}
const Type* TemplateReader::Class(const std::string& name) const
{
    // Find throws when several classes bear the short name; that becomes an error with a place. An
    // unknown name comes back as null, and the callers deal with it.
    try { return Type::Find(name); } catch (const std::runtime_error& e) { Fail(e.what()); }
}
Vector3 TemplateReader::Three(const ParsedJson& j) const
{
    if (!j.is_array() || j.size() != 3) Fail("three numbers were expected");
    return {float(Number(j[0])), float(Number(j[1])), float(Number(j[2]))};
}

void TemplateReader::Object(SceneObject& o, const ParsedJson& j)
{
    if (!j.is_object()) Fail("an object was expected");
    for (auto& [key, v] : j.items()) At("." + key, [&] {
        // Accepted but not applied here. Child has already used the name and the template before
        // it calls Object.
        if (key == "name" || key == "template" || key == "parameters" || key == "installer" || key == "contract" || key == "parentContract") return;
        else if (key == "position") o.SetLocalPosition(Three(v));
        else if (key == "rotation") o.SetLocalRotation(Three(v));
        else if (key == "scale") o.SetLocalScale(Three(v));
        else if (key == "active") ObjectCare::SetActiveFlag(o, Truth(v));
        else if (key == "layer") o.SetLayer(LayerNamed(Text(v)));
        else if (key == "tag") o.SetTag(Text(v));
        else if (key == "components") {
            std::map<const Type*, int> seen;               // the second of a class overrides the second
            for (auto& c : v) OneComponent(o, c, seen);
        }
        else if (key == "children") {
            // A copy, so children added during the loop don't enter it: two new entries with one
            // name make two objects.
            auto inherited = o.Children();                 // each is overridden once; what else is listed is new
            for (auto& c : v) Child(o, c, inherited);
        }
        else Fail("an object has no such member");
    });
}
void TemplateReader::Child(SceneObject& parent, const ParsedJson& j, std::vector<SceneObject*>& inherited)
{
    if (!j.is_object()) Fail("an object was expected");
    auto name = j.contains("name") ? Text(j["name"]) : "";
    At("/" + name, [&] {
        SceneObject* child = nullptr;
        // A template is looked at first, so such an entry makes a new child even when an inherited
        // one has its name.
        if (j.contains("template")) {
            auto path = Text(j["template"]);
            auto t = Content::Load<Template>(path);
            if (!t) Fail("there is no template " + path);
            Copier copier;
            child = copier.Twin(*t->root, name.empty() ? t->name : name, &parent);
            copier.Members();
        } else if (auto present = std::ranges::find(inherited, name, [](auto* o) { return o->Name(); }); present != inherited.end() && !name.empty()) {
            child = *present;
            // Taken off the list, so that a further entry of this name gets the next inherited
            // child of that name, or a new one.
            inherited.erase(present);
        } else child = ObjectCare::NewDormant(name, &parent);
        // Comes last, so the entry's own values go over those from the template or the inherited
        // child.
        Object(*child, j);
    });
}
void TemplateReader::OneComponent(SceneObject& o, const ParsedJson& j, std::map<const Type*, int>& seen)
{
    if (!j.is_object() || !j.contains("is")) Fail("a component says what it \"is\"");
    auto is = Text(j["is"]);
    static const Type& component = *Type::Of(typeid(Component));
    // May be a full or a short class name.
    auto* type = Class(is);
    if (!type || !type->Is(component) || !type->from.makeObject) Fail("there is no component class \"" + is + "\"");
    // The number of earlier entries of this class in the list, 0 for the first.
    int nth = seen[type]++;
    Component* c = nullptr;
    // Only the exact class counts, not derived ones. For the second entry nth is 1: the first
    // match lowers it to 0 and the second match is taken. After that it is negative and matches no
    // more.
    for (auto* present : o.Components()) if (Type::Of(typeid(*present)) == type && nth-- == 0) c = present;
    if (!c) {
        // The cast holds because the class was checked to be a Component above.
        c = static_cast<Component*>(type->from.makeObject());
        o.Attach(*c, type->from.hooks);
    }
    At(" " + is, [&] {
        if (j.contains("on")) ObjectCare::SetOnFlag(*c, Truth(j["on"]));
        // The dynamic_cast gives the start of the whole object, from which the offsets in its Type
        // are counted.
        Members(dynamic_cast<void*>(c), type, j, {"is", "on"});
    });
}
// "is" is passed over here, since SharedRecord has already chosen the class by it.
void TemplateReader::Record(void* record, const Type* type, const ParsedJson& j) { Members(record, type, j, {"is"}); }
void TemplateReader::Settings(void* settings, const Type* type, const ParsedJson& j) { Members(settings, type, j, {"is", "parameters"}); }

// Keys in known belong to the caller and are skipped; another key must name a stored member.
void TemplateReader::Members(void* object, const Type* type, const ParsedJson& j, std::initializer_list<std::string_view> known)
{
    for (auto& [key, v] : j.items()) {
        if (std::ranges::find(known, key) != known.end()) continue;
        const Member* found = nullptr;
        void* part = nullptr;
        // Own members come before inherited ones and the first match stays, so a derived class
        // hides a base member of the same name. Properties have a setter and are left out, so a
        // file can't set them.
        type->Each(object, [&](const Member& m, void* p) { if (!found && !m.set && key == m.name) { found = &m; part = p; } });
        if (!found) Fail(type->name + " has no member \"" + key + "\"");
        // part is the base or the object itself that declares the member, and the offset counts
        // from there.
        At("." + key, [&] { Value(*found->kind, static_cast<char*>(part) + found->offset, v); });
    }
}
void TemplateReader::Value(const Kind& k, void* p, const ParsedJson& j)
{
    switch (k.sort) {
    case Kind::Bool: *static_cast<bool*>(p) = Truth(j); break;
    case Kind::Enum:
        // A plain text is an enumerator's name. A number, or a text that begins with =, goes on to
        // the case for whole numbers.
        if (j.is_string() && !j.get_ref<const std::string&>().starts_with('=')) {
            auto n = EnumValue(k, Text(j));
            if (!n || !WriteNumber(k, p, *n)) Fail("unknown name \"" + Text(j) + "\"");
            break;
        }
        [[fallthrough]];
    // Rounds to the nearest, halves away from zero: 2.5 becomes 3. A value outside the member's
    // width is refused, such as 300 for one byte.
    case Kind::Int: if (!WriteNumber(k, p, std::llround(Number(j)))) Fail("the number is too large"); break;
    case Kind::Float: *static_cast<float*>(p) = float(Number(j)); break;
    case Kind::Double: *static_cast<double*>(p) = Number(j); break;
    case Kind::Text: *static_cast<std::string*>(p) = Text(j); break;
    case Kind::Vector2_:
        if (!j.is_array() || j.size() != 2) Fail("two numbers were expected");
        *static_cast<Vector2*>(p) = {float(Number(j[0])), float(Number(j[1]))};
        break;
    case Kind::Vector3_: *static_cast<Vector3*>(p) = Three(j); break;
    case Kind::Colour_:
        // A fourth number that is left out becomes 1.
        if (!j.is_array() || j.size() < 3 || j.size() > 4) Fail("three or four numbers were expected");
        *static_cast<Colour*>(p) = {float(Number(j[0])), float(Number(j[1])), float(Number(j[2])), j.size() > 3 ? float(Number(j[3])) : 1};
        break;
    // An optional is first given a fresh value, which is then read like a plain member.
    case Kind::Optional: k.renew(p, 1); Value(k.element(), k.at(p, 0), j); break;
    case Kind::List:
        if (!j.is_array()) Fail("a list was expected");
        // Replaces what an inherited object had; lists aren't merged. All elements exist before
        // the first is read, so queued references into them keep their addresses.
        k.renew(p, j.size());
        for (size_t i = 0; i < j.size(); ++i) At("[" + std::to_string(i) + "]", [&] { Value(k.element(), k.at(p, i), j[i]); });
        break;
    case Kind::Map:
        if (!j.is_object()) Fail("an object was expected");
        k.renew(p, 0);
        for (auto& [key, v] : j.items()) k.key(p, key);    // all places first: references are filled in later and must not move
        for (auto& [key, v] : j.items()) At("." + key, [&] { Value(k.element(), k.key(p, key), v); });
        break;
    case Kind::Record: {
        auto* t = Type::Of(*k.target);
        if (!t) Fail("its class is not described");
        if (!j.is_object()) Fail("an object was expected");
        // Written in place, so members the file doesn't name keep their values.
        Record(p, t, j);
        break;
    }
    // For shared records, assets and references, null leaves the member as it was.
    case Kind::Shared: if (!j.is_null()) SharedRecord(k, p, j); break;
    case Kind::Asset: if (!j.is_null()) AssetAt(k, p, Text(j)); break;
    case Kind::Bytes: Fail("bytes can't stand in a content file");
    case Kind::Ref: if (!j.is_null()) Reference(k, p, Text(j)); break;
    }
}
void TemplateReader::SharedRecord(const Kind& k, void* p, const ParsedJson& j)
{
    if (!j.is_object()) Fail("an object was expected");
    auto* declared = Type::Of(*k.target);
    // "is" may name a derived class; otherwise the member's declared class is made.
    auto* t = j.contains("is") ? Class(Text(j["is"])) : declared;
    if (!t || !declared || !t->Is(*declared) || !t->from.makeShared) Fail("a record of an unknown class");
    auto made = t->from.makeShared();
    // Filled before it is stored, so a failure leaves the member alone. References queued
    // meanwhile point into the new record, which doesn't move when its owner is handed over.
    Record(made.get(), t, j);
    // The member points to the part that is its declared class, while made owns the whole record.
    void* as = t->Cast(made.get(), *declared);
    k.setRecord(p, std::move(made), as);
}
void TemplateReader::AssetAt(const Kind& k, void* p, const std::string& path)
{
    auto* t = Type::Of(*k.target);
    auto a = t ? Content::Load(path, t->from.info) : nullptr;
    // The asset's actual class decides whether it fits the member, not the class that was asked
    // for.
    auto* is = a ? Type::Of(typeid(*a)) : nullptr;
    void* as = is ? is->Cast(dynamic_cast<void*>(a.get()), *t) : nullptr;
    if (!as) Fail("there is no " + (t ? t->name : "asset") + " " + path);
    k.setRecord(p, a, as);
}
void TemplateReader::Reference(const Kind& k, void* p, const std::string& text)
{
    if (!text.starts_with('@')) Fail("a reference begins with @");
    // Runs in Finish, when the place has moved on, so the place of this reference is kept along
    // with it. The memory at p must not move or go before then.
    later.push_back([this, &k, p, text, at = place] {
        place = at;
        auto path = std::string_view(text).substr(1);
        auto* declared = Type::Of(*k.target);
        auto* wanted = declared;
        // The last colon splits off a class only if such a class is known; otherwise it stays part
        // of the path. "@Door:Lamp" asks for the Lamp on Door if Lamp is a class.
        if (auto colon = path.rfind(':'); colon != path.npos) if (auto* named = Class(std::string(path.substr(colon + 1)))) {
            if (!declared || !named->Is(*declared)) Fail(text + " does not fit here");
            wanted = named;
            path = path.substr(0, colon);
        }
        // "@" alone, or with only a class after it, means the root.
        auto* o = path.empty() ? &root : root.Child(path);
        if (!o) Fail("there is no object " + text);
        ::Object* fits = wanted == Type::Of(typeid(SceneObject)) ? o : nullptr;
        // The first component that is of the wanted class, or derived from it, is taken. When a
        // SceneObject is wanted, the object itself has been chosen already.
        for (auto* c : o->Components()) if (!fits && wanted && Type::Of(typeid(*c))->Is(*wanted)) fits = c;
        if (!fits) Fail(text + " has no " + (wanted ? wanted->name : "such component"));
        *static_cast<RefBase*>(p) = RefBase(fits);
    });
}
// The queue is emptied before it runs, so a second call finds nothing left to do.
void TemplateReader::Finish() { for (auto& f : std::exchange(later, {})) f(); }
