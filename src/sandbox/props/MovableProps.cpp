/*
 * Splits a thing into a root and a part that follows the finger, and saves and restores both.
 * Touch down notes the distance to the finger, ManualUpdate moves the part and records its path
 * while it is held, and touch up turns that path into a speed. The depth belongs to the root,
 * which hands it over in Created; the part applies it in Start and on every move. Two static
 * entries tie this to config records and to level files.
 */
#include "sandbox/props/MovableProps.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/designs/Level_File.h"
#include "engine/bodies/Physics.h"
#include "sandbox/accessories/Dragable_Item.h"

namespace Veltrix::Duvorov::Core::Furniture {
void MovableProps::Created()
{
    m_Movable->m_Zoffset = m_ZOffset;
    auto* root = m_RootObjectName.empty() ? nullptr : Find(m_RootObjectName);
    if (root && object().Parent() != root) object().SetParent(root);
    // Full size is only the default: the factory and the level reader below set their own scale
    // once the object is made.
    object().SetLocalScale({1, 1, 1});
}
void MovableProps::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<MovablePropsConfig>(config);
    if (!record) return;
    object().SetPosition(record->Position);
    object().SetLocalScale({0.5f, 0.5f, 0.5f});
    // A MovPosition of all zeros counts as not given, and the part then starts where the root is.
    // It is placed after the root, so that moving or scaling the root cannot shift it any more.
    m_Movable->object().SetPosition(record->MovPosition == Vector3{} ? record->Position : record->MovPosition);
}
std::shared_ptr<IConfig> MovableProps::GetConfig() const
{
    auto record = std::make_shared<MovablePropsConfig>();
    // The bare name is what the factory appends to "Prefab/Item/" to find the prefab again.
    record->PrefabName = WithoutClone(object().Name());
    record->Position = object().Position();
    record->MovPosition = m_Movable->object().Position();
    return record;
}

// ---- the part that is carried -----------------------------------------------------------------------------
void MovableItem::Start()
{
    if (m_Render) m_Render->SetLocalPosition({0, 0, 500});
    object().SetPosition(WithZ(object().Position().XY(), float(m_Zoffset)));
}
void MovableItem::SetColliders(bool on) { for (auto* collider : object().GetAll<Collider>()) collider->SetOn(on); }
void MovableItem::OnTouchDown()
{
    Touchable::OnTouchDown();
    _isHold = true;
    // Keeps the part from jumping to the finger. Touched at x 3 while it stands at 3.5, it keeps
    // 0.5, and a finger at 5 puts it at 5.5. The depth of 2 has no effect later, since
    // ManualUpdate takes only x and y.
    _holdOffset = WithZ((object().Position() - Dragable_Item::FingerPoint(*this)).XY(), 2);
    // Off for the whole hold; OnTouchUp switches them on again.
    SetColliders(false);
}
void MovableItem::ManualUpdate()
{
    if (!_isHold) return;
    object().SetPosition(WithZ((Dragable_Item::FingerPoint(*this) + _holdOffset).XY(), float(m_Zoffset)));
    m_InertiaCalculator.Add(object().Position());
}
void MovableItem::OnTouchUp()
{
    Touchable::OnTouchUp();
    SetColliders(true);
    _isHold = false;
    if (auto* body = object().Get<Body>()) body->velocity = Dragable_Item::ThrowSpeed(m_InertiaCalculator);
    // Emptied so that the next throw is reckoned from its own path alone.
    m_InertiaCalculator = {};
}

// ---- made and kept ------------------------------------------------------------------------------------------
class FactoryMovable : public IFactory<IConfigurable> {
public:
    explicit FactoryMovable(Instantiator instantiator) : instantiator(std::move(instantiator)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto* made = Instantiate("Prefab/Item/" + config->PrefabName.value_or(""), instantiator)->Get<MovableProps>();
        // Null when the prefab carries no MovableProps; the record is then not applied.
        if (made) made->Configure(config);
        return made;
    }
private:
    Instantiator instantiator;
};
static const FactoryRDesign::Entry movables(1, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<MovablePropsConfig>(std::make_shared<FactoryMovable>(services));
});
static const Level_File::Entry kept(3, {
    [](File_Level& level) {
        for (auto* thing : FindAll<MovableProps>()) {
            auto element = std::make_shared<Menus::Teacher::Data_Item>();
            element->m_Type = "Item";
            element->m_PrefabName = WithoutClone(thing->object().Name());
            // The place saved is that of the carried part, not of the root.
            element->m_Position = thing->m_Movable->object().Position();
            element->m_Scale = thing->object().LocalScale().x;         // those that a record made are smaller
            level.m_LElement.push_back(element);
        }
    },
    [](const Menus::Teacher::Data_Element& element) {
        auto* item = dynamic_cast<const Menus::Teacher::Data_Item*>(&element);
        auto prefab = item ? Content::Load<Template>("Prefab/Item/" + item->m_PrefabName) : nullptr;
        // One test for two cases: an element of another kind leaves item null and therefore prefab
        // too, and a prefab that does not load ends here as well.
        if (!prefab) return;
        auto* thing = Copy(prefab)->Get<MovableProps>();
        // One number serves all three axes: 0.5 for a thing that a record made, 1 for one left at
        // its default. The root stays where the prefab puts it.
        thing->object().SetLocalScale({item->m_Scale, item->m_Scale, item->m_Scale});
        thing->m_Movable->object().SetPosition(item->m_Position);
    }});
DESCRIBE(MovableProps, Component, IConfigurable) { FIELDS(m_Movable, m_ZOffset, m_RootObjectName) }
DESCRIBE(MovableItem, Touchable) { FIELDS(m_MvPps, m_Render) }
}
