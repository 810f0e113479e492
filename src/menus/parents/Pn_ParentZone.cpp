/*
 * Runs the tabbed zone for grown-ups and the button that closes it. Pn_ParentZone::Instance holds
 * the tabs, and choosing one closes all pages before opening its own. BuyMode on
 * BT_CloseObject::Instance is shared: a tab sets it, and Close reads it to decide between going
 * back to the first tab and closing. The back key is noted in Frame and acted on in LateFrame.
 */
#include "menus/parents/Pn_ParentZone.h"
#include "engine/Engine.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Screen.h"
#include "foundation/widgets/Controls.h"
#include "menus/gate/AgeGatePopUp.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core {
RESETS(Pn_ParentZone::Instance)
RESETS(BT_CloseObject::Instance)

static void ReportPage(const std::string& page) { if (auto* reports = ProfileContextManager::Reports()) reports->EnterMenuPage(page, false); }
// Empty while there is no zone, so the loops over it simply do nothing.
static std::vector<Ref<BT_OngletParentCorner>> Tabs() { return Pn_ParentZone::Instance ? Pn_ParentZone::Instance->m_lBT : std::vector<Ref<BT_OngletParentCorner>>(); }

void Pn_ParentZone::Created()
{
    Instance = this;
    float width = float(Screen::Width()), height = float(Screen::Height());
    // Upright screens scale by 4/3 of width over height: 768 x 1024 gives 1, and 1080 x 1920 gives
    // 0.75, so the zone still fits the narrower width.
    if (width < height) object().SetLocalScale({width * 1.3333334f / height, width * 1.3333334f / height, object().LocalScale().z});
}
DESCRIBE(Pn_ParentZone, Component) { FIELDS(m_lBT) }

// ---- tabs --------------------------------------------------------------------------------------------------------
void BT_OngletParentCorner::Created()
{
    m_Animator = object().Get<Animator>();
    if (m_Page && m_Page->IsActive()) Mark(true);          // the one that is open when the zone opens first
}
void BT_OngletParentCorner::Mark(bool chosen)
{
    // A tab that is switched off leaves its animator alone.
    if (!m_Animator || !object().IsActive()) return;
    m_Animator->SetBool("Active", chosen);
    m_Animator->SetBool("Clic", chosen);
}
void BT_OngletParentCorner::OnTouchUp()
{
    Touchable::OnTouchUp();
    Clic();
}
void BT_OngletParentCorner::Clic()
{
    // Includes this tab, so its own page has to be opened after the loop.
    for (auto& tab : Tabs()) if (tab) tab->UnClic();
    if (m_Page) m_Page->SetActive(true);
    Mark(true);
    if (!m_Page) return;
    // Read after the page is switched on. It also needs the parents to be active, so a tab chosen
    // inside a closed zone leaves BuyMode false.
    if (BT_CloseObject::Instance) BT_CloseObject::Instance->BuyMode = m_Page->Name() == "Onglet2" && m_Page->IsActiveInTree();
    ReportPage("ParentZone" + m_Page->Name());
}
void BT_OngletParentCorner::UnClic()
{
    Mark(false);
    if (m_Page) m_Page->SetActive(false);
}
DESCRIBE(BT_OngletParentCorner, Touchable) { FIELDS(m_Page) }

// ---- closing -----------------------------------------------------------------------------------------------------
void BT_CloseObject::ClicTab1() { for (auto& tab : Tabs()) if (tab && tab->object().Name() == "bouton1") tab->Clic(); }
void BT_CloseObject::Close()
{
    // Here closing is one step back: the zone stays open on its first tab, and the next Close
    // shuts it.
    if (BuyMode) {
        for (auto& tab : Tabs()) if (tab) tab->UnClic();
        ClicTab1();
        if (BT_EnablerSwitcher::Instance) BT_EnablerSwitcher::Instance->Clic(true);
        // Needed besides ClicTab1, which leaves BuyMode as it was if no tab is called "bouton1" or
        // that tab has no page.
        BuyMode = false;
        return ReportPage("ParentsZone");
    }
    if (!m_ToClose) return;
    m_ToClose->SetActive(false);
    // Other objects are just hidden, without touching the tabs or the reports.
    if (m_ToClose->Name() != "ParentsZone") return;
    ClicTab1();                                            // on which it opens next time
    ReportPage("ScIntroPuzzle");
}
void BT_CloseObject::PointerUp()
{
    // The pointer must be lifted over this very object; sliding off it before letting go cancels
    // the closing.
    auto under = Physics::Pick(Input::PointerPosition());
    if (under && &under->collider->object() == &object()) Close();
}
// The panel closes after all others have asked for the back key in this frame: to them it was still open
void BT_CloseObject::Frame() { m_BackKey = Input::KeyWentDown(Key::Escape) && m_ToClose && m_ToClose->IsActiveInTree() && !AgeGatePopUp::IsAnyOpen(); }
// The exchange clears the note, so one press closes once.
void BT_CloseObject::LateFrame() { if (std::exchange(m_BackKey, false)) Close(); }
DESCRIBE(BT_CloseObject, Component) { FIELDS(m_ToClose) }
}
