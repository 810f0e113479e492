/*
 * Keeps the tree of scene objects: where they stand, what they are called, whose children they
 * are, whether they are active, and how they end. World places are worked out when asked for and
 * kept until PlaceChanged, which each change of place or parent calls. Changes of activity set
 * flags down the whole branch first, then collect its components and hand them to Wake, so hooks
 * meet a finished state. Dormant objects, used for templates, share the tree but stay out of the
 * name index and get no hooks. Ending runs hooks first, then buries, then unlinks.
 */
#include "engine/objects/ObjectCare.h"
#include "engine/objects/Scenes.h"
#include <algorithm>
#include <unordered_map>

static long made = 0;                                      // objects and components share one count

// ---- where things are -----------------------------------------------------------------
struct SceneObject::Place {
    Vector3 origin, x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};    // axes, scaled
    Vector3 rx{1, 0, 0}, ry{0, 1, 0}, rz{0, 0, 1};         // axes, turned only
    bool valid = false;
    Vector3 Stretched(Vector3 p) const { return x * p.x + y * p.y + z * p.z; }
    Vector3 Out(Vector3 p) const { return origin + Stretched(p); }
    Vector3 Turned(Vector3 p) const { return rx * p.x + ry * p.y + rz * p.z; }
    Vector3 In(Vector3 p) const
    {
        p -= origin;
        // Inverts the three axes by cross products, which also holds when they are no longer at
        // right angles. With x = (2,0,0) and the others of length 1, a is (1,0,0) and the volume
        // 2, so a point 6 along x gives 6 / 2 = 3.
        Vector3 a = Cross(y, z), b = Cross(z, x), c = Cross(x, y);
        float volume = Dot(x, a);
        if (volume == 0) {                                 // squeezed flat: what can still be told
            auto along = [&](Vector3 axis) { float l = axis.SquaredLength(); return l > 0 ? Dot(p, axis) / l : 0; };
            return {along(x), along(y), along(z)};
        }
        return Vector3{Dot(p, a), Dot(p, b), Dot(p, c)} / volume;
    }
};
SceneObject::Place SceneObject::LocalPlace(Vector3 position, Vector3 rotation, Vector3 scale)
{
    Place p;
    p.origin = position;
    // Without a turn the axes stay exactly as they begin, free of rounding. A turn of 90 about y
    // makes rx about (0,0,-1) and rz about (1,0,0).
    if (rotation.x != 0 || rotation.y != 0 || rotation.z != 0) {       // about z first, then x, then y
        Vector3 r = rotation * ToRadians;
        float cx = std::cos(r.x), sx = std::sin(r.x), cy = std::cos(r.y), sy = std::sin(r.y), cz = std::cos(r.z), sz = std::sin(r.z);
        p.rx = {cy * cz + sy * sx * sz, cx * sz, -sy * cz + cy * sx * sz};
        p.ry = {-cy * sz + sy * sx * cz, cx * cz, sy * sz + cy * sx * cz};
        p.rz = {sy * cx, -sx, cy * cx};
    }
    p.x = p.rx * scale.x; p.y = p.ry * scale.y; p.z = p.rz * scale.z;
    return p;
}
const SceneObject::Place& SceneObject::WorldPlace() const
{
    if (!place) place = std::make_unique<Place>();
    if (place->valid) return *place;
    Place own = LocalPlace(localPosition, localRotation, localScale);
    if (parent) {
        // Asking the parent first makes all places above valid too, which PlaceChanged relies on.
        // The scaled axes take on the parent's scale and may become slanted; the turned ones pass
        // through turns only, so they keep length 1 and their right angles.
        auto& above = parent->WorldPlace();
        own.origin = above.Out(own.origin);
        own.x = above.Stretched(own.x); own.y = above.Stretched(own.y); own.z = above.Stretched(own.z);
        own.rx = above.Turned(own.rx); own.ry = above.Turned(own.ry); own.rz = above.Turned(own.rz);
    }
    *place = own;
    // The copy brought over a false flag, so it is set afterwards.
    place->valid = true;
    return *place;
}
void SceneObject::PlaceChanged()
{
    // Several moves between two readings thus cost one walk through the branch, and moves counts
    // them as one.
    if (place && !place->valid) return;                    // then nothing below is valid either
    ++moves;
    if (place) place->valid = false;
    for (auto* c : children) c->PlaceChanged();
}
static Vector3 Degrees360(Vector3 r) { return {Angle360(r.x), Angle360(r.y), Angle360(r.z)}; }
void SceneObject::SetLocalPosition(Vector3 p) { localPosition = p; PlaceChanged(); }
void SceneObject::SetLocalRotation(Vector3 r) { localRotation = Degrees360(r); PlaceChanged(); }
void SceneObject::SetLocalScale(Vector3 s) { localScale = s; PlaceChanged(); }
Vector3 SceneObject::Position() const { return parent ? WorldPlace().origin : localPosition; }
Vector3 SceneObject::Scale() const
{
    Vector3 s = localScale;
    // Multiplied axis by axis, without regard to turns. Below a parent scaled (2,1,1), a child
    // turned by 90 about z still reports 2 for x, although its y axis is the one stretched;
    // StretchToWorld takes the turn into account.
    for (auto* o = parent; o; o = o->parent) s = {s.x * o->localScale.x, s.y * o->localScale.y, s.z * o->localScale.z};
    return s;
}
static Vector3 AnglesOf(Vector3 x, Vector3 y, Vector3 z)
{
    // Reads back the angles that LocalPlace turned into axes. With z straight ahead only a turn
    // about z is left, and the two others come out as exactly 0.
    if (std::fabs(z.x) < 1e-6f && std::fabs(z.y) < 1e-6f && z.z > 0) return {0, 0, Angle360(std::atan2(x.y, x.x) * ToDegrees)};
    // Rounding can carry the value just past 1, where asin has no answer.
    float sx = std::clamp(-z.y, -1.f, 1.f);
    Vector3 r{std::asin(sx), 0, 0};
    // LocalPlace makes z.y = -sin x, and both quotients here share the factor cos x. Near 90
    // degrees that factor vanishes and they would be noise, so z stays 0 and y takes the whole
    // turn.
    if (std::fabs(sx) < 0.99999f) { r.y = std::atan2(z.x, z.z); r.z = std::atan2(x.y, y.y); }
    else r.y = std::atan2(-x.z, x.x);                      // looks straight up or down: one turn says it all
    return Degrees360(r * ToDegrees);
}
Vector3 SceneObject::Rotation() const
{
    if (!parent) return localRotation;
    // The angles may differ from those that were set while the turn is the same: (120,0,0) comes
    // back as about (60,180,180).
    auto& p = WorldPlace();
    return AnglesOf(p.rx, p.ry, p.rz);
}
void SceneObject::SetPosition(Vector3 p) { SetLocalPosition(parent ? parent->WorldPlace().In(p) : p); }
void SceneObject::SetRotation(Vector3 degrees)
{
    if (!parent) return SetLocalRotation(degrees);
    auto wanted = LocalPlace({}, degrees, {1, 1, 1});
    auto& above = parent->WorldPlace();
    // The parent's turned axes have length 1 and stand at right angles, so three dot products undo
    // its turn. If the parent is turned by 90 about y and 90 is wanted, the local angle becomes 0.
    auto in = [&](Vector3 v) { return Vector3{Dot(v, above.rx), Dot(v, above.ry), Dot(v, above.rz)}; };
    SetLocalRotation(AnglesOf(in(wanted.rx), in(wanted.ry), in(wanted.rz)));
}
Vector3 SceneObject::ToWorld(Vector3 p) const { return WorldPlace().Out(p); }
Vector3 SceneObject::ToLocal(Vector3 p) const { return WorldPlace().In(p); }
Vector3 SceneObject::DirectionToWorld(Vector3 d) const { return WorldPlace().Turned(d); }
Vector3 SceneObject::StretchToWorld(Vector3 d) const { return WorldPlace().Stretched(d); }

// ---- names ------------------------------------------------------------------------------
struct TextHash : std::hash<std::string_view> { using is_transparent = void; };
static std::unordered_map<std::string, std::vector<SceneObject*>, TextHash, std::equal_to<>> byName;
static void AddName(SceneObject& o)
{
    auto& all = byName[o.Name()];
    // Sorted by number, so a renamed object takes the place its age gives it: number 5 goes
    // between 3 and 9. OldestOf relies on this order.
    auto at = std::ranges::upper_bound(all, ObjectCare::Number(o), {}, [](auto* x) { return ObjectCare::Number(*x); });
    all.insert(at, &o);
}
static void RemoveName(SceneObject& o)
{
    auto f = byName.find(o.Name());
    if (f == byName.end()) return;
    std::erase(f->second, &o);
    if (f->second.empty()) byName.erase(f);
}
void SceneObject::SetName(std::string to)
{
    // RemoveName looks under the present name, so it has to run before the change.
    if (!dormant) RemoveName(*this);
    name = std::move(to);
    if (!dormant) AddName(*this);
}
// Does the object stand at the end of this path? A leading "/" means that the first name stands at the top.
static bool IsAt(const SceneObject& o, std::string_view path)
{
    // Works from the end upwards. For "House/Door", "Door" and the slash are cut off and the
    // parent is asked for "House". For "/House" nothing is left after the cut, so the object must
    // have no parent.
    if (path == o.Name()) return true;
    if (!path.ends_with(o.Name())) return false;
    path.remove_suffix(o.Name().size());
    if (!path.ends_with('/')) return false;
    path.remove_suffix(1);
    return path.empty() ? !o.Parent() : o.Parent() && IsAt(*o.Parent(), path);
}
static SceneObject* OldestOf(std::string_view name, std::string_view path)
{
    auto f = byName.find(name);
    if (f == byName.end()) return nullptr;
    SceneObject* inactive = nullptr;
    for (auto* o : f->second) if (IsAt(*o, path)) {
        if (o->IsActiveInTree()) return o;
        if (!inactive) inactive = o;
    }
    return inactive;
}
SceneObject* Find(std::string_view name)
{
    // The whole text is tried as a name first, because a name may itself contain a slash.
    // Otherwise the last part picks the candidates and the full path decides among them.
    if (auto* o = OldestOf(name, name)) return o;
    auto slash = name.rfind('/');
    return slash == name.npos ? nullptr : OldestOf(name.substr(slash + 1), name);
}

// ---- family -------------------------------------------------------------------------------
SceneObject::SceneObject(std::string n, SceneObject* p, bool a) : name(std::move(n)), parent(p), number(++made), active(a)
{
    // A child takes scene and dormancy from its parent; a topmost object joins the active scene,
    // if there is one.
    if (p) { p->children.push_back(this); dormant = p->dormant; scene = p->scene; }
    else if (auto* s = Scenes::Active()) ObjectCare::PutInScene(*this, s);
    if (dormant) return;
    AddName(*this);
    ObjectCare::UpdateActive(*this);
}
SceneObject::~SceneObject() = default;
int SceneObject::Index() const
{
    auto& all = parent ? parent->children : scene->roots;
    return int(std::ranges::find(all, this) - all.begin());
}
void SceneObject::Unlink()
{
    if (parent) std::erase(parent->children, this);
    else if (scene) std::erase(scene->roots, this);
    // The scene stays set: SetParent needs it to put the object among the roots.
    parent = nullptr;
}
void SceneObject::SetParent(SceneObject* to, Keep keep)
{
    if (to == parent) return;
    for (auto* o = this; o; o = o->parent) if (o->dying) return;       // what dies stays where it is: half of it would remain
    if (to && to->IsBelow(*this)) { Log::Error("\"" + name + "\" cannot be put below itself", this); return; }
    // Read before the parent changes, as all three depend on it.
    Vector3 position = Position(), rotation = Rotation(), scale = Scale();
    Unlink();
    ++ObjectCare::regroupings;
    parent = to;
    if (to) { to->children.push_back(this); if (scene != to->scene) ObjectCare::PutInScene(*this, to->scene); }
    else if (scene) scene->roots.push_back(this);
    // Needed even if the local values are kept, since they now count from another parent.
    PlaceChanged();
    if (keep == Keep::World) {
        Vector3 above = to ? to->Scale() : Vector3{1, 1, 1};
        // A world scale of 6 below a parent with 2 gives 3. Below a scale of 0 no share exists,
        // and the value is taken as it is.
        auto share = [](float a, float b) { return b != 0 ? a / b : a; };
        SetLocalScale({share(scale.x, above.x), share(scale.y, above.y), share(scale.z, above.z)});
        SetRotation(rotation);
        SetPosition(position);
    }
    Refresh();
}
void SceneObject::PutAt(int index)
{
    auto& all = parent ? parent->children : scene->roots;
    std::erase(all, this);
    // The index counts in the list without this object: in A, B, C, putting A at 1 gives B, A, C.
    // The clamp comes after the removal, so the end is a valid place.
    all.insert(all.begin() + std::clamp(index, 0, int(all.size())), this);
}
void SceneObject::PutFirst() { PutAt(0); }
void SceneObject::PutLast() { PutAt(1 << 30); }
SceneObject& SceneObject::Root() { return parent ? parent->Root() : *this; }
bool SceneObject::IsBelow(const SceneObject& o) const { return this == &o || (parent && parent->IsBelow(o)); }
SceneObject* SceneObject::Child(std::string_view path) const
{
    for (auto* c : children) {
        if (c->name == path) return c;
        if (path.size() > c->name.size() && path.starts_with(c->name) && path[c->name.size()] == '/')
            if (auto* f = c->Child(path.substr(c->name.size() + 1))) return f;
    }
    return nullptr;
}
Scene* SceneObject::InScene() const { return scene; }
void SceneObject::SetLayer(int to, bool withChildren)
{
    layer = to;
    if (withChildren) for (auto* c : children) c->SetLayer(to, true);
}
void ObjectCare::PutInScene(SceneObject& o, Scene* scene)
{
    if (!o.parent) {
        if (o.scene) std::erase(o.scene->roots, &o);
        if (scene) scene->roots.push_back(&o);
        // What hooks make in a scene that is being destroyed never becomes active there.
        o.tooLate = scene && scene->goes;
    }
    o.scene = scene;
    for (auto* c : o.children) PutInScene(*c, scene);
}
void KeepAcrossScenes(SceneObject& o)
{
    if (o.Parent()) Log::Warning("\"" + o.Name() + "\" stands below another object: only topmost ones are kept across scenes", &o);
    else { ObjectCare::PutInScene(o, &Scenes::Kept()); o.Refresh(); }
}

// ---- activity and components ------------------------------------------------------------------
void SceneObject::SetActive(bool on)
{
    if (active == on) return;
    active = on;
    Refresh();
}
void ObjectCare::UpdateActive(SceneObject& o)
{
    // Uses the parent's result, so parents go before children. Only flags change here; the hooks
    // follow in Wake.
    o.activeInTree = !o.dormant && !o.dying && !o.tooLate && o.active && (!o.parent || o.parent->activeInTree);
    for (auto* c : o.children) UpdateActive(*c);
}
void SceneObject::Attach(Component& c, uint32_t hooks)
{
    // Given back by the component's destructor.
    KeepMemory(*this);                                     // a component can always ask its object
    c.owner = this;
    c.hooks = hooks;
    c.number = ++made;
    components.push_back(&c);
    if (!dormant) ObjectCare::Register(c);
}
void SceneObject::Refresh()
{
    if (dormant) return;
    ObjectCare::UpdateActive(*this);
    std::vector<Component*> all;
    // A list of its own, since hooks may change the tree while Wake goes through it.
    ObjectCare::Collect(*this, all);
    ObjectCare::Wake(all);
}
void ObjectCare::WakeTogether(const std::vector<SceneObject*>& made)
{
    std::vector<Component*> all;
    for (auto* o : made) { UpdateActive(*o); Collect(*o, all); }
    std::ranges::stable_partition(all, [](Component* c) { return dynamic_cast<IInstaller*>(c) != nullptr; });      // the others ask for what these bind
    Wake(all);
}
long ObjectCare::Number(const Object& o)
{
    if (auto* s = dynamic_cast<const SceneObject*>(&o)) return s->number;
    auto* c = dynamic_cast<const Component*>(&o);
    return c ? c->number : 0;
}
void ObjectCare::Collect(const SceneObject& o, std::vector<Component*>& all)
{
    all.insert(all.end(), o.components.begin(), o.components.end());
    for (auto* c : o.children) Collect(*c, all);
}

// ---- endings ---------------------------------------------------------------------------------
SceneObject* ObjectCare::NewDormant(std::string name, SceneObject* parent)
{
    auto* o = new SceneObject("", parent);
    // The constructor has filed a topmost object under its empty name and in the active scene; all
    // that is undone here. The real name is set only afterwards, because RemoveName has to look
    // under the empty one, and it goes into no index.
    if (!o->dormant) { RemoveName(*o); o->Unlink(); o->scene = nullptr; o->dormant = true; o->activeInTree = false; }
    o->name = std::move(name);
    return o;
}
void ObjectCare::Discard(SceneObject& o)
{
    for (auto* c : o.children) Discard(*c);
    // Each component's destructor drops a hold on the object; the object's own hold keeps it there
    // until the last line.
    for (auto* c : o.components) DropMemory(*c);
    DropMemory(o);
}
void ObjectCare::Bury(SceneObject& o)
{
    for (auto* c : std::vector(o.children)) Bury(*c);
    for (auto* c : o.components) Bury(*c);
    // The graves must hold an object only once, as each entry costs it a hold.
    if (!o.life->alive) return;                            // its own hooks may have taken its parent along
    RemoveName(o);
    o.life->alive = false;
    BuryMemory(o);
}
void ObjectCare::LetGo(SceneObject& o)
{
    o.parent = nullptr;
    o.scene = nullptr;
    o.children.clear();
    o.components.clear();
    o.services = nullptr;                                  // they may hold a component of this object
}
void ObjectCare::EndObject(SceneObject& o)
{
    if (std::exchange(o.dying, true)) return;
    // Turns the branch inactive at once, so what hooks add below it is not enabled.
    UpdateActive(o);
    for (;;) {                                             // what hooks make below a dying object dies with it
        std::vector<Component*> all;
        Collect(o, all);
        std::erase_if(all, [](auto* c) { return c->dying; });
        if (all.empty()) break;
        // End marks all it is given as dying, so the next round finds only newcomers, and the loop
        // stops when there are none.
        End(all);
    }
    Bury(o);
    // Comes last, so that the hooks could still reach parent and scene. DestroyScene depends on it
    // to get to the next root.
    o.Unlink();
}
