/*
 * Turns a rod into a slab as high as the rod's value and as wide as the finger pulls. The receptor
 * remembers a fitting rod that touches it and sets the pole to its height. Pressing the handle
 * uses that rod up; from then on each frame moves handle and cloth with the finger, and another
 * whole unit of pull replaces the slab by a new one. Lifting the finger, or touching the slab,
 * frees the slab and puts the flag back. The size passes between the classes in m_CoeffX and
 * m_CoeffY of FlagScript.
 */
#include "sandbox/devices/Flag.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/displays/Blob_TextureMaker.h"
#include "creatures/items/BT_Blob_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/world/SliceManager.h"
#include "sandbox/accessories/Dragable_Item.h"

namespace Veltrix::Duvorov::Core::Furniture::Flag {
// ---- the spool ------------------------------------------------------------------------------------------------
// Only a lone rod of units counts: its digit is all that becomes of it
static bool GivesHeight(const BT_Generic_Item* item)
{
    // A null item fails the cast and gives false, so OnTouchDown may ask about an empty spool.
    auto* rod = dynamic_cast<const BT_TetriBlock_Item*>(item);
    return rod && rod->m_TenPow == 0 && !rod->m_TetriFrom && !rod->m_TetriTo && !rod->m_IsTaken && rod->m_CellsToCome == 0;
}
void FlagReceptorScript::HitLasts(const Contact& c)
{
    auto* item = c.object().Get<BT_Generic_Item>();
    if (!GivesHeight(item)) return;
    // Remembered before the heights are compared: a rod of 5 on a flag that already stands at 5
    // moves nothing, yet the handle needs it.
    m_Itm = item;
    if (item->m_Value == 0 || m_Flag->m_CoeffY == item->m_Value) return;
    m_Flag->m_CoeffY = item->m_Value;
    m_Flag->Setup();
}
// Another thing that leaves the spool does not make it forget its rod.
void FlagReceptorScript::HitEnded(const Contact& c) { if (!m_Itm || c.object().Get<BT_Generic_Item>() == m_Itm.get()) m_Itm = nullptr; }

// ---- the pole -------------------------------------------------------------------------------------------------
void FlagScript::Start()
{
    // Setup multiplies this first size, not the current one, so repeated calls do not add up. It
    // has to be kept before the first Setup.
    StartScaleBaton = object().Child("BatonCtrl")->LocalScale();
    Setup();
}
void FlagScript::Setup()
{
    auto* pole = object().Child("BatonCtrl");
    // A tenth of the full length for each unit: with m_CoeffY 4 the pole has 0.4 of its length and
    // the cloth hangs 2 above the pole's position.
    pole->SetLocalScale({StartScaleBaton.x, StartScaleBaton.y * float(m_CoeffY) * 0.1f, StartScaleBaton.z});
    auto* place = object().Child("FleurPos");
    if (!place) place = Find("FleurPos");
    if (auto* flowers = object().Child("Fleurs"); flowers && place) flowers->SetPosition(place->Position());
    auto* cloth = object().Child("Drapeau");
    cloth->SetPosition(pole->Position() + Vector3{0, float(m_CoeffY) * 0.5f, 0});
    if (m_Needle) m_Needle->SetLocalScale({1, (cloth->Position().y - m_Needle->Position().y) / 10, 1});        // its drawing is 10 high
}

// ---- the handle -----------------------------------------------------------------------------------------------
SceneObject* FlagStrechScript::Cloth(const char* name) const { return object().Parent()->Child(name); }
void FlagStrechScript::SetColor(int n) { m_Targetcolor = SWF_Ball::getColor(n); }
void FlagStrechScript::Start() { m_LastColor = m_Targetcolor = SWF_Ball::getColor(1); }
void FlagStrechScript::OnTouchDown()
{
    Touchable::OnTouchDown();
    auto* rod = m_Receptor->m_Itm.get();
    if (!GivesHeight(rod)) return;
    // LetGo puts handle and cloth back to these places, so they are noted before Pull moves
    // anything.
    m_StartPos = object().Position();
    m_StartPosLoop = Cloth("DrapeauC")->Position();
    m_StartScaleLoop = Cloth("DrapeauC")->LocalScale();
    m_StartPosEnd = Cloth("DrapeauD")->Position();
    m_Flag->m_CoeffY = rod->m_Value;
    rod->Destroy(false);
    // Has to be empty before Pull, because OnBlobChange makes nothing while the spool holds a rod.
    m_Receptor->m_Itm = nullptr;
    m_StartPosMouse = Dragable_Item::FingerPoint(*this);
    // No accepted pull equals -1, so the first Pull, with distance 0, counts as a change and makes
    // a slab one wide.
    lastBlob = -1;
    isHold = true;
    Pull();                                                // a press as short as a frame gives the rod back as well
}
void FlagStrechScript::Frame()
{
    Touchable::Frame();
    // Comes to 0.75 * last + 0.25 * target, a quarter of the remaining way in each frame: from 0
    // to 1 it gives 0.25, then about 0.44.
    auto ease = [](float last, float target) { return (last + target * 0.33333f) * 0.75f; };
    auto& last = m_LastColor;
    auto& target = m_Targetcolor;
    last = {ease(last.r, target.r), ease(last.g, target.g), ease(last.b, target.b), ease(last.a, target.a)};
    for (auto* name : {"DrapeauG", "DrapeauC", "DrapeauD"}) if (auto* drawn = Cloth(name)->Get<Renderer>()) drawn->OwnMaterial().tint = last;
    if (isHold) Pull();
}
void FlagStrechScript::Pull()
{
    float d = Dragable_Item::FingerPoint(*this).x - m_StartPosMouse.x;
    object().SetPosition({m_StartPos.x + d, m_StartPos.y, m_StartPos.z});
    // A pull of 2.4 has 2 whole units and asks for width 3, while the middle cloth is stretched
    // 3.4 times and moved 1.2, half the pull. Pulled back past the start by a unit or more, the
    // last slab stays.
    if (int units = Truncate(d); units >= 0 && units != lastBlob) {
        lastBlob = units;
        m_Flag->m_CoeffX = units + 1;
        OnBlobChange();
    }
    Cloth("DrapeauC")->SetLocalScale({(d + 1) * m_StartScaleLoop.x, m_StartScaleLoop.y, m_StartScaleLoop.z});
    Cloth("DrapeauC")->SetPosition({m_StartPosLoop.x + d * 0.5f, m_StartPosLoop.y, m_StartPosLoop.z});
    Cloth("DrapeauD")->SetPosition({m_StartPosEnd.x + d, m_StartPosEnd.y, m_StartPosEnd.z});
}
static void ShowRibbon(const SceneObject& slab, bool on)
{
    auto* ribbon = slab.Below<Blob_RibbonMaker>(true);
    if (auto* drawn = ribbon ? ribbon->object().Get<Renderer>() : nullptr) drawn->SetOn(on);
}
void FlagStrechScript::OnBlobChange()
{
    if (m_Receptor->m_Itm) return;
    int& width = m_Flag->m_CoeffX;
    if (width > 10) return;                                // the widest stays
    width = std::max(width, 1);
    // A new width is a new slab, so the one before has to go or they would pile up at the spot.
    if (auto* old = m_LastBlobCreated ? m_LastBlobCreated->Below<BT_Generic_Item>(true) : nullptr) old->Destroy(false);
    SetColor(width);
    auto spot = object().Parent()->Parent()->Child("Spot")->Position();
    // The offset grows by half a unit with each unit of size: width 3 and height 4 give 1 to the
    // right and 2 up.
    m_LastBlobCreated = SliceManager::CreateBlob(width, m_Flag->m_CoeffY, spot + Vector3{float(width) * 0.5f - 0.5f, float(m_Flag->m_CoeffY) * 0.5f, 0});
    if (!m_LastBlobCreated) return;
    ShowRibbon(*m_LastBlobCreated, false);
    if (auto* item = m_LastBlobCreated->Below<BT_Generic_Item>(true)) {
        item->ManualStart();
        item->SetKinematic();
        item->SetPhysic(false);                            // who stands there is not pressed into the ground
        item->m_TouchDown += [this] { LetGo(); };          // another finger takes it
    }
}
void FlagStrechScript::OnTouchUp()
{
    Touchable::OnTouchUp();
    LetGo();
}
void FlagStrechScript::LetGo()
{
    // A lifted finger and a touch on the slab both lead here; only the first of them gets through.
    if (!std::exchange(isHold, false)) return;
    if (auto* item = m_LastBlobCreated ? m_LastBlobCreated->Below<BT_Generic_Item>(true) : nullptr) {
        // Otherwise a later touch of the finished slab would still call this handle.
        item->m_TouchDown = nullptr;
        item->EndTimedKinematic();
        item->SetPhysic(true);
        item->object().Move({0, 0, 2});
        item->StartPosition.z = item->object().Position().z;           // to which it returns after each drag
        if (m_Flag->m_CoeffY != 1) ShowRibbon(*m_LastBlobCreated, true);
    }
    object().SetPosition(m_StartPos);
    Cloth("DrapeauC")->SetPosition(m_StartPosLoop);
    Cloth("DrapeauC")->SetLocalScale(m_StartScaleLoop);
    Cloth("DrapeauD")->SetPosition(m_StartPosEnd);
    m_Flag->m_CoeffY = 5;
    m_Flag->Setup();
    SetColor(1);
    // Forgotten, so that the next pull does not destroy the finished slab as its old one.
    m_LastBlobCreated = nullptr;
}
DESCRIBE(FlagReceptorScript, Component) { FIELDS(m_Flag, m_Strech) }
DESCRIBE(FlagScript, Component) { FIELDS(m_Receptor, m_Strech, m_CoeffX, m_CoeffY, m_Needle) }
DESCRIBE(FlagStrechScript, Touchable) { FIELDS(m_Receptor, m_Flag) }
}
