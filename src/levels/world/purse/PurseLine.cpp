/*
 * Moves things between the scene and the Inventory. A star that was won flies to the purse and is
 * counted when its flying copy is destroyed; the counters read the stock anew each frame, so
 * nothing has to tell them of a change. A press on a line takes one out of stock and puts a copy
 * into the world. On the way back, contacts only note the thing in dropInto, and Frame takes it in
 * once the finger has let go.
 */
#include "levels/world/purse/PurseLine.h"
#include "engine/base/Clock.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "foundation/widgets/ScreenEffects.h"
#include "levels/world/purse/ClickToEarn.h"
#include "levels/world/purse/Inventory.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/accessories/AccessoireBase.h"
#include "sandbox/devices/HandOver.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// ---- into the purse ------------------------------------------------------------------------------------------
void AnimPieceScript::Created()
{
    t = Find("CoinCounter");
    m_StartTime = Now();
    m_StartPos = object().Position();
}
void AnimPieceScript::Frame()
{
    // Twice the time gone by, so the flight takes half a second. The purse's place is read each
    // frame, as it may move; without a purse the star waits where it is and still counts.
    float p = (Now() - m_StartTime) * 2;
    if (t) object().SetPosition(m_StartPos + (t->Position() - m_StartPos) * std::clamp(p, 0.0f, 1.0f));
    if (p >= 1) DestroyNow(&object());
}
void AnimPieceScript::Destroyed() { Inventory::Instance().Add("Star", 1); }
static std::shared_ptr<Template> Prefab(const std::string& name) { return Content::Load<Template>("Accessoires/" + name); }
void CounterScript::Start()
{
    auto prefab = Prefab(m_Key);
    auto* thing = prefab ? prefab->root->Below<SpriteRenderer>(true) : nullptr;
    if (!m_Icon || !thing || !thing->picture) return;
    float width = float(thing->picture->Width()), height = float(thing->picture->Height()), widest = std::max(width, height);
    m_Icon->picture = thing->picture;
    // The longer side becomes 1 and the shape is kept: a picture of 200 by 100 is shown as 1 by
    // 0.5.
    m_Icon->size = {width / widest, height / widest};
}
void CounterScript::Frame()
{
    if (m_TextMesh) m_TextMesh->text = std::to_string(Inventory::Instance().GetQuantity(m_Key));
    if (!m_Open || !m_Shut) return;
    bool comes = FindFirst<AnimPieceScript>() != nullptr;
    m_Open->SetActive(comes);
    m_Shut->SetActive(!comes);
}

// ---- out of it, and back ----------------------------------------------------------------------------------------
using Thing = Furniture::Accessoire::Accessoire;
void DragToSpend::OnTouchDown()
{
    Touchable::OnTouchDown();
    auto& stock = Inventory::Instance();
    if (Fade::Instance && Fade::Instance->m_FadeType == Fade::FadeType::Out) return;       // the child leaves: it would stay behind
    // Checked before anything is taken, so a refused press costs nothing. Other kinds need a star
    // in the purse as well, though only the thing itself is taken from stock.
    if (!m_AllowDropOut || stock.GetQuantity("Star") < 1 || stock.GetQuantity(m_SpendKey) < 1 || !Prefab(m_SpendKey)) return;
    v = Dragable_Item::FingerPoint(*this);
    g = Copy(Prefab(m_SpendKey), v, {}, Find("World"));
    stock.Remove(m_SpendKey, 1);
    if (auto* thing = g->Get<Touchable>()) HandOver::Give(*this, *thing);
    if (auto* thing = g->Get<Thing>()) thing->_holdOffset = {0, -1, 0};
    // This puts the star's pressed point far below the world, so letting go is no tap and does not
    // send it straight back to the purse.
    if (auto* star = g->Get<ClickToEarn>()) star->NotTapped();
}
void DragToSpend::Frame()
{
    Touchable::Frame();
    auto* thing = dropInto && dropInto->IsTouchedUp() ? dropInto.get() : nullptr;
    auto name = thing ? WithoutClone(thing->object().Name()) : "";
    // With nothing let go the name is empty and Takes refuses it, so thing is not null below.
    if (!Takes(name)) return;
    Inventory::Instance().Add(name, 1);
    thing->SetIsTouchedUp(false);                          // the next line would take it, too
    Destroy(&thing->object());
    dropInto = nullptr;
}
// An empty condition lets in every kind that has a template; otherwise the name must match
// exactly.
bool DragToSpend::Takes(const std::string& name) const { return !name.empty() && (m_DropIntoCondition.empty() || m_DropIntoCondition == name) && Prefab(name); }
void DragToSpend::TriggerLasts(const Contact& c)
{
    auto& o = c.object();
    if (o.Get<Thing>() || o.Get<Furniture::Accessoire::AccessoireBase>()) dropInto = o.Get<Touchable>();
}
DESCRIBE(AnimPieceScript, Component) {}
DESCRIBE(CounterScript, Component) { FIELDS(m_TextMesh, m_Key, m_Icon, m_Shut, m_Open) }
DESCRIBE(DragToSpend, Touchable) { FIELDS(m_DropIntoCondition, m_SpendKey, m_AllowDropOut) }
}
