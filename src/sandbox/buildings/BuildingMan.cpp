/*
 * Lets a building grow level by level as its prices are paid. BuildingMan::Init copies the sign
 * with its upgrader, Pop hands it the next level's price, and the upgrader's Do shows the current
 * level. Payments arrive in OnUserPay; when the price is met it calls BuildingMan::Upgrade, which
 * raises m_Level, swaps the look and calls Pop again. After the last level Pop destroys the sign
 * and the place.
 */
#include "sandbox/buildings/BuildingMan.h"
#include "engine/drawing/Particles.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "sandbox/buildings/BuildingGenerator.h"
#include "sandbox/buildings/BuildingShop.h"

namespace Veltrix::Duvorov::Core::Building {
// ---- the place --------------------------------------------------------------------------------------------------
void BuildingMan::Init()
{
    m_Upgrader = Copy(m_BuildingPrefab, m_BubblePosition->Position())->Below<BuildingUpgrader>(true);
    auto* building = m_Upgrader.get();
    // Pop goes first because it sets m_Man, whose position PreLoadAllUpgrade needs in Do. The
    // local pointer is there because Pop clears m_Upgrader when there is no next level.
    Pop();
    building->Do();
}
void BuildingMan::Pop()
{
    m_Upgrader->m_Man = this;
    if (auto* next = m_Upgrader->NextLevel()) {
        // The price is shared, not copied: payments lower the quantity in m_LUpgrade itself.
        m_Upgrader->m_Input = next->m_Input;
        m_Upgrader->UpdateGraphic();
        return;
    }
    Destroy(m_Upgrader->object().Parent());                // it has all it can get
    Destroy(&object());
    m_Upgrader = nullptr;
}
void BuildingMan::Upgrade()
{
    ++m_Upgrader->m_Level;
    // Has to run before Do, which points cur at the new level; the old look would otherwise stay
    // visible.
    m_Upgrader->Kill();
    m_Upgrader->Do();
    Firework();
    Pop();
}
void BuildingMan::Firework()
{
    auto* from = object().Child("Quad");
    auto* sparks = Copy(Content::Load<Template>("Prefab/Fx/Firework"), (from ? from : &object())->Position() - Vector3{0, 0, 5}, {270, 0, 0});
    if (auto* particles = sparks->Below<Particles>()) particles->Play();
}

// ---- the levels -------------------------------------------------------------------------------------------------
void BuildingUpgrader::Start()
{
    m_Stands = true;
    Fill();
    Init();
}
void BuildingUpgrader::PreLoadAllUpgrade()
{
    CopyPlace hidden;
    hidden.position = WithZ(m_Man->object().Position().XY(), 0);
    hidden.active = false;
    // All levels are made at once, so scripts can set up later ones before they show. Levels
    // without m_Output get no copy, so the list can be shorter than m_LUpgrade and Do caps its
    // index.
    for (auto& level : m_LUpgrade) if (level.m_Output) m_LPreloaded.emplace_back(Copy(level.m_Output, hidden));
}
void BuildingUpgrader::Do()
{
    if (m_LPreloaded.empty()) PreLoadAllUpgrade();
    if (!m_LPreloaded.empty()) {
        cur = m_LPreloaded[size_t(std::min(m_Level, int(m_LPreloaded.size()) - 1))];
        cur->SetActive(true);
    }
    if (m_Stands) ComponentExtension::PlaySound(*this, "Sound/ouais");
    Init();
}
void BuildingUpgrader::UpdateGraphic()
{
    if (!m_LIcon.contains(m_Input->m_Object)) Fill();
    Show("Type_From", "Val_From", *m_Input);
}
void BuildingUpgrader::OnUserPay(SceneObject& offered)
{
    auto paid = Take(*m_Input, offered);
    if (paid == Paid::All) m_Man->Upgrade();
    if (paid == Paid::Part) ComponentExtension::PlaySound(*this, "Sound/moneyDrop");
    UpdateGraphic();
}

// ---- set up by scripts --------------------------------------------------------------------------------------------
BuildingGenerator* BuildingUpgrader::Generator(int index) const { return m_LPreloaded.at(size_t(index))->Below<BuildingGenerator>(true); }
// Looks in the preloaded copies, so Do must have run before; at throws for an index that isn't
// there.
BuildingShop* BuildingUpgrader::Shop(int index, int idx) const { return m_LPreloaded.at(size_t(index))->AllBelow<BuildingShop>(true).at(size_t(idx)); }
// Only shortens the list; a larger n changes nothing.
void BuildingUpgrader::SetTotalStateCount(int n) { if (n < int(m_LUpgrade.size())) m_LUpgrade.resize(size_t(n)); }
void BuildingUpgrader::SetGeneratorDuration(int index, float duration) { Generator(index)->m_Duration = duration; }
void BuildingUpgrader::SetGeneratorOutput(int index, int idx, const std::string& name) { Generator(index)->m_Slot.at(size_t(idx))->m_Output->m_Object = name; }
void BuildingUpgrader::SetShopData(int index, int idx, const EconomicData& input, const EconomicData& output)
{
    // Price and model both get the input, so the sale after this one costs the same. A shop whose
    // Init calls Offer writes over this at its next Init.
    auto* shop = Shop(index, idx);
    *shop->m_Input = *shop->m_InputModel = input;
    *shop->m_Output = output;
    shop->UpdateGraphic();
}
void BuildingUpgrader::DisableSlot(int index, int idx) { Destroy(Shop(index, idx)->object().Parent()); }

DESCRIBE(UpgradeLevel) { FIELDS(m_Input, m_Output) }
DESCRIBE(BuildingUpgrader, BuildingBase) { FIELDS(m_LUpgrade, m_Input, m_Man, m_Level) }
DESCRIBE(Upgrader_01, BuildingUpgrader) {}
DESCRIBE(BuildingMan, Component) { FIELDS(m_BuildingPrefab, m_Upgrader, m_BubblePosition) }
}
