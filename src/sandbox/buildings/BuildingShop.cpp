/*
 * Sells goods for a price that renews itself. Payments lower m_Input through Take; when it reaches
 * zero, Do lays out what m_Output names, copies m_InputModel back into m_Input and calls Init,
 * where the numbered shops and Shop_Balcon make a new offer.
 */
#include "sandbox/buildings/BuildingShop.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov::Core::Building {
inline namespace Shop {
void BuildingShop::Start()
{
    Fill();
    Init();
}
void BuildingShop::UpdateGraphic()
{
    if (m_LIcon.empty()) Fill();
    if (m_Input->m_Object.empty() || m_Output->m_Object.empty()) return;
    Show("Type_From", "Val_From", *m_Input);
    Show("Type_To", "Val_To", *m_Output);
}
void BuildingShop::OnUserPay(SceneObject& offered)
{
    // With a price of 3 the first two things give Part and a sound; the third gives All, and Do
    // sets the price to 3 again.
    auto paid = Take(*m_Input, offered);
    if (paid == Paid::All) Do();
    if (paid == Paid::Part) ComponentExtension::PlaySound(*this, "Sound/moneyDrop");
    UpdateGraphic();
}
void BuildingShop::Do()
{
    // The goods are made before Init is called, since that may put another name into m_Output.
    auto goods = Goods(m_Output->m_Object);
    for (int i = 0; goods && i < m_Output->m_Quantity; ++i) Copy(goods, WithZ(object().Position().XY(), 0));
    ComponentExtension::PlaySound(*this, "Sound/CaisseEnregistreuse");
    *m_Input = *m_InputModel;
    UpdateGraphic();
    Init();
}
// The list needs at least one name, as an index into it is drawn.
void BuildingShop::Offer(int price, const char* of, const std::vector<std::string>& goods)
{
    *m_Input = *m_InputModel = {price, of};
    *m_Output = {1, goods[size_t(Random::Shared().Int(0, int(goods.size())))]};
    UpdateGraphic();
}
DESCRIBE(BuildingShop, BuildingBase) { FIELDS(m_Input, m_Output, m_InputModel) }
}
inline namespace Instance {
void Shop_01::Init() { Offer(4, "Star", {"Chomper", "Bonnet01", "Bonnet02", "Bonnet03", "Bonnet04", "Bonnet05"}); }
void Shop_02::Init()
{
    std::vector<std::string> bricks;
    // Stops at 13: Brique_14 is what Shop_Balcon sells.
    for (int i = 1; i <= 13; ++i) bricks.push_back(Format("Brique_{0:00}", i));
    Offer(3, "Star", bricks);
}
void Shop_03::Init() { Offer(10, "Star", {"diam"}); }
void Shop_04::Init() { Offer(2, "Star", {"Feuille", "Champi", "Plume"}); }
void Shop_05::Init() { Offer(2, "diam", {"Car", "Car2", "Car3"}); }
void Shop_Balcon::Init() { Offer(4, "Star", {"Brique_14"}); }
DESCRIBE(Shop_01, BuildingShop) {}
DESCRIBE(Shop_02, BuildingShop) {}
DESCRIBE(Shop_03, BuildingShop) {}
DESCRIBE(Shop_04, BuildingShop) {}
DESCRIBE(Shop_05, BuildingShop) {}
DESCRIBE(Shop_Balcon, BuildingShop) {}
}
}
