/*
 * Matches what the child brings with what a building wants. Fill enters a building in the scene's
 * manager and builds two tables, from a thing's name to its template and to its icon; Goods and
 * Show read them. When something is let go, the manager's Pay finds the building at that point and
 * hands the thing over through OnUserPay, where shops and upgraders call Take to lower their
 * price.
 */
#include "sandbox/buildings/BuildingBase.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"
#include <ranges>

namespace Veltrix::Duvorov::Core::Building {
RESETS(BuildingManager::Instance)

// ---- what can be traded -------------------------------------------------------------------------------------
struct Good { const char *name, *icon; };
constexpr Good Worn[] = {
    {"Bonnet01", "Chapeau"}, {"Bonnet02", "Chapeau"}, {"Bonnet03", "Chapeau"}, {"Bonnet04", "Chapeau"}, {"Bonnet05", "Chapeau"},
    {"Car", "Auto"}, {"Car2", "Auto"}, {"Car3", "Auto"}, {"Champi", "Feuille"}, {"diam", "Diamond"}, {"Feuille", "Feuille"},
    {"Feuille-chapeau", "Feuille-chapeau"}, {"Megaphone", "Megaphone"}, {"Chomper", "Chapeau"}, {"Plume", "Feuille"}, {"Star", "Star"}};
// Can be called again: the tables are rebuilt, and Register moves the building to the end of the
// list instead of adding it twice.
void BuildingBase::Fill()
{
    if (BuildingManager::Instance) BuildingManager::Instance->Register(*this);
    m_LPrefab.clear();
    m_LIcon.clear();
    auto icon = [&](const std::string& name, const std::string& picture) { m_LIcon[name] = "2D/Icon/Materials/" + picture; };
    for (auto& good : Worn) {
        m_LPrefab[good.name] = std::string("Accessoires/") + good.name;
        icon(good.name, good.icon);
    }
    // The numbers have two digits, so the names run from Brique_01 to Brique_14.
    for (int i = 1; i <= 14; ++i) {
        auto name = Format("Brique_{0:00}", i);
        m_LPrefab[name] = Format("Prefab/Item/brique_{0:00}_Props", i);
        icon(name, i < 14 ? "Brique" : "Balcon");
    }
    // These three have an icon but no template: a sign can show them, while Goods logs an error
    // and returns null.
    for (auto* kind : {"Balcon", "Brique", "Chapeau"}) icon(kind, kind);
}
std::shared_ptr<Template> BuildingBase::Goods(const std::string& name)
{
    if (m_LPrefab.empty()) Fill();
    auto path = m_LPrefab.find(name);
    auto goods = path == m_LPrefab.end() ? nullptr : Content::Load<Template>(path->second);
    if (!goods) Log::Error("Error : " + name);
    return goods;
}

// ---- paying ---------------------------------------------------------------------------------------------------
BuildingBase::Paid BuildingBase::Take(EconomicData& price, SceneObject& offered)
{
    // One thing pays one unit. With a price of 2 the first gives Part and leaves 1, the second
    // gives All and leaves 0; after that Nothing comes back until the owner sets a new price. A
    // thing of another name is left alone.
    if (price.m_Quantity <= 0 || WithoutClone(offered.Name()) != price.m_Object) return Paid::Nothing;
    Destroy(&offered);
    return --price.m_Quantity < 1 ? Paid::All : Paid::Part;
}
void BuildingBase::Show(const char* icon, const char* number, const EconomicData& what) const
{
    // The sign is the building's parent, with icon and number as its children. Whatever is missing
    // is skipped, and an unknown name still gets its number written.
    auto* sign = object().Parent();
    auto* picture = sign ? sign->Child(icon) : nullptr;
    auto* count = sign ? sign->Child(number) : nullptr;
    auto path = m_LIcon.find(what.m_Object);
    if (path == m_LIcon.end()) Log::Error("Error : " + what.m_Object);
    else if (auto* drawn = picture ? picture->Get<Renderer>() : nullptr) drawn->material = Content::Load<Material>(path->second);
    if (auto* text = count ? count->Get<TextLabel>() : nullptr) text->text = std::to_string(what.m_Quantity);
}

// ---- all of a scene -------------------------------------------------------------------------------------------
void BuildingManager::Register(BuildingBase& building)
{
    std::erase_if(m_LShop, [&](auto& b) { return !b || b.get() == &building; });
    m_LShop.push_back(&building);
}
BuildingBase* BuildingManager::At(Vector2 point) const
{
    // Backwards, so that where two areas overlap the building registered last wins.
    for (auto& building : m_LShop | std::views::reverse) {
        auto* area = building && building->object().IsActiveInTree() ? building->object().Get<Collider>() : nullptr;
        // The point takes the depth of the area's own centre, so only x and y decide.
        if (area && area->WorldBounds().Contains(WithZ(point, area->WorldBounds().Centre().z))) return building.get();
    }
    return nullptr;
}
void BuildingManager::Frame()
{
    auto* camera = Camera::Main();
    CurrentSelected = camera ? At(camera->ScreenToWorld(WithZ(Input::PointerPosition(), 15)).XY()) : nullptr;
}
void BuildingManager::Pay(SceneObject& offered, Vector2 point)
{
    CurrentSelected = At(point);
    if (CurrentSelected) CurrentSelected->OnUserPay(offered);
}
DESCRIBE(EconomicData) { FIELDS(m_Quantity, m_Object) }
DESCRIBE(BuildingBase, Component) {}
DESCRIBE(BuildingPortal, BuildingBase) {}
DESCRIBE(BuildingBlocker, BuildingBase) {}
DESCRIBE(BuildingManager, Component) {}
}
