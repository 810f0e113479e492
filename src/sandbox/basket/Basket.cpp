/*
 * Carries numbers and things from room to room in a basket that hangs from the camera. LeaveScene
 * turns what lies over the platform into records with places relative to it, and StartScene builds
 * them again over the next room's platform. In between, BasketCommand lowers and raises the
 * platform and takes the contents along, while HangingFloor lets bodies through from below and
 * holds them from above. Most of the state is static, as it has to outlive the scene.
 */
#include "sandbox/basket/Basket.h"
#include "creatures/Neighbours.h"
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/world/WorldContent.h"
#include "engine/Engine.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/devices/HandOver.h"
#include "shell/EachChildAnew.h"

namespace Veltrix::Duvorov::Core::Furniture {
static Ref<SceneObject> hung;                              // the platform whose height in the scene file is known
static float openHeight = 0;
static Vector3 moved;                                      // what lies in the basket, since the last frame
RESETS(hung)
RESETS(moved)
RESETS(Basket::Inst)
RESETS(Basket::m_LContent)
RESETS(Basket::m_LContentPos)
RESETS(Basket::m_IsOpen)
static const EachChildAnew empty([] { Basket::m_LContent.clear(); });
static const bool pans = (Neighbours::MoveBasket = [](Vector3 by) { Basket::MoveBasket(by); }, true);

// ---- the platform --------------------------------------------------------------------------------------------------
SceneObject* Basket::Platform()
{
    auto* platform = Find("Main Camera/Basket/Platform");
    // The height is read once for a new platform, before Hang shifts it; read later, a raised
    // height would pass for the open one.
    if (platform && platform != hung.get()) {
        hung = platform;
        openHeight = platform->LocalPosition().y;
    }
    return platform;
}
static void Hang(SceneObject& platform, float step = Basket::m_DecalY)
{
    auto at = platform.LocalPosition();
    // Closed means higher up: with openHeight 4 and m_DecalY 12 the platform hangs at 16. The
    // default step covers the whole way in one call, while LateFrame's step of 12 / 24 = 0.5 makes
    // it glide.
    float way = openHeight + (Basket::m_IsOpen ? 0 : Basket::m_DecalY) - at.y;
    if (way != 0) platform.SetLocalPosition({at.x, at.y + std::clamp(way, -step, step), at.z});
}
bool Basket::IsInBasket(const SceneObject& platform, Vector3 point)
{
    auto at = platform.Position();
    // There is no upper limit: whatever is over the platform's width and above it belongs to the
    // basket.
    return std::fabs(point.x - at.x) <= platform.LocalScale().x / 2 && point.y > at.y;
}

// ---- what lies in it -------------------------------------------------------------------------------------------------
static std::vector<Component*> AllInWorld()
{
    std::vector<Component*> all;
    for (auto* item : WorldContent::All<BT_Generic_Item>()) all.push_back(item);
    for (auto* thing : WorldContent::All<Accessoire::Accessoire>()) all.push_back(thing);
    return all;
}
// Where it stands: the lowest rod of a stack, the first digit of a number, who wears the hat
static Vector3 StandsAt(Component& c)
{
    auto* thing = dynamic_cast<Accessoire::Accessoire*>(&c);
    auto* item = thing ? thing->m_numb.get() : dynamic_cast<BT_Generic_Item*>(&c);
    return (item ? item->GetItmRecursivlyDOWN().back() : &c)->object().Position();
}
std::vector<SceneObject*> Basket::FindBasketContent(Vector3 lag)
{
    std::vector<SceneObject*> all;
    auto* platform = Platform();
    // lag makes up for a platform that has moved before its contents. If it rose from 4.5 to 5.5,
    // a thing still at 4.8 would be missed, but with a lag of 1 it counts as 5.8.
    if (platform) for (auto* c : AllInWorld()) if (IsInBasket(*platform, StandsAt(*c) + lag)) all.push_back(&c->object());
    return all;
}
void Basket::MoveBasket(Vector3 delta, Vector3 lag)
{
    if (delta == Vector3{}) return;
    for (auto* o : FindBasketContent(lag)) o->Move(delta);
    // Noted so that LateFrame doesn't move the contents a second time by the same way.
    moved = moved + delta;
}

// ---- from room to room -----------------------------------------------------------------------------------------------
// None for what comes along with its number or stack. Who leaves in the middle of a merge finds the sum: then each rod comes for itself.
static std::shared_ptr<IConfig> RecordOf(const SceneObject& o)
{
    auto* item = o.Get<BT_Generic_Item>();
    if (!item) return o.Get<IConfigurable>()->GetConfig();
    if (item->m_IsTaken && item->m_CellsToCome == 0) return nullptr;
    auto* first = item->GetGenericRoot();
    if (!HandOver::IsMerging(*item)) return first && first != item ? nullptr : item->GetConfig();
    auto record = std::static_pointer_cast<NumConfig>(item->GetConfig());
    if (record->NumT != NumType::BLOC) return record;
    auto& below = record->SubValue;
    // Cuts SubValue down to the entries that belong to this rod: with no cells to come, 7 keeps 6
    // / 10 = 0 and 23 keeps 22 / 10 = 2. An entry that goes raises the recorded place by its
    // value.
    for (size_t own = size_t(item->m_Value + item->m_CellsToCome - 1) / 10; below.size() > own; below.pop_back()) record->Position.y += float(below.back());
    return record;
}
void Basket::LeaveScene()
{
    auto* platform = Platform();
    if (!platform || !WorldContent::Root()) return;
    m_LContent.clear();
    m_LContentPos.clear();
    auto carried = FindBasketContent();
    for (auto* o : carried) {
        auto record = RecordOf(*o);
        // Skipped before either list grows, since StartScene pairs the two by index.
        if (!record) continue;
        m_LContentPos.push_back(record->Position - platform->Position());
        m_LContent.push_back(std::move(record));
    }
    // The whole world is cleared, not just the basket. This comes after the recording, which still
    // reads the living objects.
    for (auto* c : AllInWorld()) {
        auto* item = dynamic_cast<BT_Generic_Item*>(c);
        auto& whole = item ? item->TemplateObject() : c->object();
        if (std::ranges::count(carried, &c->object())) whole.SetActive(false);         // it is no longer of this place
        Destroy(&whole);
    }
}
void Basket::StartScene()
{
    auto* platform = Platform();
    if (!platform) return;
    Inst = platform;
    m_IsOpen = false;
    // The platform takes its closed place first, because the contents are set down relative to it.
    Hang(*platform);
    auto& factory = *NumSceneDirectoryServices::Instance->designFactory;
    for (size_t i = 0; i < m_LContent.size(); ++i) {
        auto& record = m_LContent[i];
        record->Position = platform->Position() + m_LContentPos[i];
        if (std::dynamic_pointer_cast<Accessoire::AccessoireConfig>(record)) Copy(Content::Load<Template>("Accessoires/" + *record->PrefabName), record->Position);
        else factory.FindOrInstantiate(record);
    }
    m_LContent.clear();
}

// ---- the handle --------------------------------------------------------------------------------------------------------
void BasketCommand::Start()
{
    auto* platform = Basket::Platform();
    if (!platform) return;
    Basket::m_IsOpen = false;
    Hang(*platform);
    // Taken after Hang, so that the jump to the closed place doesn't count as a way to carry the
    // contents.
    m_At = platform->Position();
    moved = {};
}
void BasketCommand::OnTouchDown()
{
    Touchable::OnTouchDown();
    Basket::Toggle();
}
void BasketCommand::LateFrame()
{
    Touchable::LateFrame();
    auto* platform = Basket::Platform();
    if (!platform) return;
    Hang(*platform, Basket::m_DecalY / 24);                // down in 0.4 seconds
    // What is left is the way that the contents haven't made yet. If the platform went 2 sideways
    // with the camera and 0.5 down, and MoveBasket has already done the 2, just the 0.5 down
    // remains. MoveBasket adds to moved again, so it is cleared afterwards.
    auto way = platform->Position() - m_At - moved;
    Basket::MoveBasket(way, way);
    m_At = platform->Position();
    moved = {};
}
DESCRIBE(BasketCommand, Touchable) {}

// ---- floors in the air ---------------------------------------------------------------------------------------------------
static float FootOf(Component& c, const Collider& part)    // of the whole stack
{
    auto* item = dynamic_cast<BT_Generic_Item*>(&c);
    auto* lowest = item ? item->GetItmRecursivlyDOWN().back()->m_ColliderPhysic.get() : nullptr;
    return (lowest ? *lowest : part).WorldBounds().min.y;
}
void HangingFloor::PhysicsStep()
{
    std::erase(m_Below, nullptr);
    bool isOutOfSight = !Basket::m_IsOpen && &object() == Basket::Platform();          // then it takes nobody in: who flies or falls there would be lost
    for (auto* c : AllInWorld()) for (auto* part : c->object().GetAll<Collider>()) {
        if (part->trigger) continue;
        auto known = std::ranges::find(m_Below, part, &Ref<Collider>::get);
        // With the floor at 5, a foot at 4.6 is below and passes through, while one at 4.8 is
        // held. While the basket is closed, whoever is in m_Below stays there, and whoever is
        // outside the basket joins them; what already lies in it is still carried.
        bool isBelow = FootOf(*c, *part) < object().Position().y - 0.3f || (isOutOfSight && (known != m_Below.end() || !Basket::IsInBasket(object(), StandsAt(*c))));
        // Physics is told just when a part changes sides; m_Below remembers the side it was on.
        if (isBelow == (known != m_Below.end())) continue;
        if (isBelow) m_Below.emplace_back(part); else m_Below.erase(known);
        for (auto* board : object().GetAll<Collider>()) Physics::Ignore(*board, *part, isBelow);
    }
}
DESCRIBE(HangingFloor, Component) {}
}
