/*
 * Keeps a grid of reward buttons and carries a newly unlocked thing to it. Unlock opens a slot and
 * queues its picture in LTexture; the flying AnimUnlock takes the newest one, adds its name to
 * m_LToShow and, on arrival, has BT_Progression show the shelf. UnlockWork then finds the button
 * by that name and lets it grow, after which the item closes the shelf again. Slots and both
 * queues are static, and slot i belongs to button i. Tapping an unlocked item hands its config to
 * m_GiveOut.
 */
#include "menus/shelf/ProgressionDisplayer.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Routine.h"
#include "engine/drawing/Camera.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "menus/shelf/BT_Progression.h"

namespace Veltrix::Duvorov::Core {
using BT::BT_Inventory_Item;
RESETS(ProgressionDisplayer::Instance)
RESETS(ProgressionDisplayer::m_LSlot)
RESETS(AnimUnlock::m_LToShow)
RESETS(BT_Inventory_Item::LTexture)

static const char* const things[] = {
    "AccessoiresMozzles/CaskChevalier", "AccessoiresMozzles/Chaussette Rouge", "Accessoires/porte_Movable", "AccessoiresMozzles/Epee",
    "AccessoiresMozzles/Chaussette Verte", "Accessoires/fenetre_Movable", "AccessoiresMozzles/Sorcier", "Accessoires/Flacon",
    "Accessoires/Chapiteau", "AccessoiresMozzles/Bouclier", "AccessoiresMozzles/DragonQueue", "Accessoires/Fontaine",
    "AccessoiresMozzles/Boulet", "AccessoiresMozzles/VoileDeMariee", "Accessoires/tuileGauche_Movable", "AccessoiresMozzles/Couronne",
    "AccessoiresMozzles/Dragon", "Accessoires/Trone", "AccessoiresMozzles/JuponViking", "AccessoiresMozzles/RobeDeMariee",
    "Accessoires/tapis1_Movable", "AccessoiresMozzles/Pirate", "AccessoiresMozzles/Ventilateur", "Accessoires/Table",
    "AccessoiresMozzles/Medaille", "AccessoiresMozzles/Poule", "Accessoires/Chaise", "AccessoiresMozzles/Journal",
    "AccessoiresMozzles/Plume", "Accessoires/tapis2_Movable", "AccessoiresMozzles/Squelette", "AccessoiresMozzles/Champi2",
    "Accessoires/tuileHautGauche_Movable", "Accessoires/plantF01_Movable", "AccessoiresMozzles/Orange", "AccessoiresMozzles/Chomper",
    "AccessoiresMozzles/Masker", "Accessoires/Bouteille", "AccessoiresMozzles/Sun", "AccessoiresMozzles/Coiler"};
constexpr int columns = 8;

// ---- the shelf ---------------------------------------------------------------------------------------------------
void ProgressionDisplayer::Created()
{
    Instance = this;
    BT_Inventory_Item::LTexture.clear();
    AnimUnlock::m_LToShow.clear();
    // The list is static, so a filled one keeps its unlocked slots when another shelf is created.
    if (m_LSlot.empty()) for (auto* thing : things) {
        m_LSlot.push_back(std::make_shared<ProgressionSlot>());
        m_LSlot.back()->m_Item = thing;
    }
    SetSlot();
}
void ProgressionDisplayer::SetSlot()
{
    for (size_t i = 0; i < m_LSlot.size(); ++i) {
        m_LSlot[i]->m_Index = int(i);
        auto* button = Copy(m_ButtonPrefab, object().Position(), {}, &object());
        button->SetLocalScale({1, 1, 1});
        // Slot 10 lands in column 2, row 1: x = (2 - 3.5) * 2 = -3, y = 2. The 3.5 centres the
        // eight columns on the shelf.
        button->SetLocalPosition({(float(i % columns) - 3.5f) * 2, float(i / columns) * 2, 0});
        auto* item = button->Get<BT_Inventory_Item>();
        item->SetCurrentItem(*m_LSlot[i]);
        m_LBTProgression.emplace_back(item);
    }
}
void ProgressionDisplayer::RemoveButtons() { for (auto& button : std::exchange(m_LBTProgression, {})) if (button) Destroy(&button->object()); }
void ProgressionDisplayer::Configure(const std::shared_ptr<IConfig>& config)
{
    auto* record = dynamic_cast<const ProgressionDisplayerConfig*>(config.get());
    if (!record) return;
    auto slots = record->LState;                           // which may be the shelf's own list
    // SetSlot appends to m_LBTProgression, so the old buttons must go first or index i would no
    // longer lead to the button of slot i.
    RemoveButtons();
    m_LSlot = std::move(slots);
    SetSlot();
}
std::shared_ptr<IConfig> ProgressionDisplayer::GetConfig() const
{
    auto config = std::make_shared<ProgressionDisplayerConfig>();
    // Slots are copied one by one, so a later Unlock doesn't alter a config already handed out.
    for (auto& slot : m_LSlot) config->LState.push_back(std::make_shared<ProgressionSlot>(*slot));
    return config;
}
void ProgressionDisplayer::Frame()
{
    auto at = object().Position();
    if (auto* camera = Camera::Main()) object().SetPosition({camera->object().Position().x, at.y, at.z});
}
bool ProgressionDisplayer::Unlock(int i)
{
    if (i < 0 || i >= int(m_LSlot.size()) || !m_LSlot[size_t(i)]->m_IsLocked) return false;
    auto& slot = *m_LSlot[size_t(i)];
    auto& button = *m_LBTProgression.at(size_t(i));
    slot.m_IsLocked = false;
    button.SetCurrentItem(slot);
    if (auto picture = button.GetTexture(slot)) BT_Inventory_Item::LTexture.push_back(picture);
    return true;
}
void ProgressionDisplayer::UnlockWork()
{
    if (AnimUnlock::m_LToShow.empty()) return;
    // Just the newest name gets the animation; the other waiting names are dropped with it. Their
    // buttons were already repainted by Unlock.
    auto newest = AnimUnlock::m_LToShow.back();
    for (auto& button : m_LBTProgression) if (auto shown = button ? button->Shown() : nullptr; shown && shown->name == newest) button->LaunchUnlockAnim();
    AnimUnlock::m_LToShow.clear();
}
DESCRIBE(ProgressionSlot, Record) { FIELDS(m_Item, m_IsLocked, m_Index) }
DESCRIBE(ProgressionDisplayerConfig, IConfig) { FIELDS(LState) }
DESCRIBE(ProgressionDisplayer, Component, IConfigurable) { FIELDS(m_ButtonPrefab) }

// Finds the shelf by its name
struct FactoryProgressionDisplayer : IFactory<IConfigurable> {
    // Returns null when there is no object of that name or it has no shelf; it doesn't create one.
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto* found = Find("Progression");
        auto* shelf = found ? found->Get<ProgressionDisplayer>() : nullptr;
        if (shelf) shelf->Configure(config);
        return shelf;
    }
};
static const FactoryRDesign::Entry shelves(13, [](FactoryRDesign& registry, const Instantiator&) { registry.RegisterFactory<ProgressionDisplayerConfig>(std::make_shared<FactoryProgressionDisplayer>()); });

// ---- a picture on its way ----------------------------------------------------------------------------------------
static void Paint(SceneObject& o, const std::shared_ptr<Picture>& picture, bool dark)
{
    auto* drawn = o.Get<Renderer>();
    if (!drawn) return;
    // A fresh material per call, so the dark tint of one thing doesn't spread to others drawn with
    // the old material.
    auto material = std::make_shared<Material>();
    material->shading = Shading::tinted;
    material->picture = picture;
    if (dark) material->tint = {0, 0, 0, 0.125f};
    drawn->material = material;
    drawn->SetOn(picture != nullptr);
}
void AnimUnlock::Start()
{
    if (auto* cube = object().Child("Cube"); cube && !BT_Inventory_Item::LTexture.empty()) {
        // Unlock has just put this picture at the back of LTexture; its name is what UnlockWork
        // later looks for.
        picture = BT_Inventory_Item::LTexture.back();
        Paint(*cube, picture, false);
        cube->SetLocalScale(BT_Inventory_Item::GetScale(*picture));
        m_LToShow.push_back(picture->name);
    }
    t = Find("BT_Progression");
    m_StartTime = Now();
    m_StartPos = object().Position();
}
void AnimUnlock::Frame()
{
    // The flight takes two seconds: after one, s is 0.5, and the picture is halfway there at half
    // its size. Without a target it shrinks on the spot.
    float s = (Now() - m_StartTime) * 0.5f;
    if (t) object().SetPosition(m_StartPos + (t->Position() - m_StartPos) * std::clamp(s, 0.0f, 1.0f));
    if (auto* cube = object().Child("Cube"); cube && picture) cube->SetLocalScale(BT_Inventory_Item::GetScale(*picture) * (1 - std::min(s, 1.0f)));
    if (s < 1) return;
    if (BT::BT_Progression::Instance) BT::BT_Progression::Instance->ShowNew();
    Destroy(&object());
}
DESCRIBE(AnimUnlock, Component) {}

// ---- one thing ---------------------------------------------------------------------------------------------------
namespace BT {
static std::shared_ptr<Picture> PictureOn(const SceneObject& o)
{
    if (auto* sprite = o.Get<SpriteRenderer>()) return sprite->picture;
    auto* drawn = o.Get<MeshRenderer>();
    return drawn && drawn->material ? drawn->material->picture : nullptr;
}
// Prefers Back if it has children, then Front, then the Renders node itself; null if the thing has
// no Renders.
static SceneObject* RenderNode(const SceneObject& thing)
{
    auto* renders = thing.Child("Renders");
    if (!renders) return nullptr;
    auto* back = renders->Child("Back");
    if (back && !back->Children().empty()) return back;
    auto* front = renders->Child("Front");
    return front ? front : renders;
}
// Also sets m_ToPop, which SetCurrentItem and Pop rely on. A renderer on the chosen node, or else
// on its first child, decides the result; if neither has one, the first sprite found below the
// thing's children is taken. Null means the template didn't load or no picture was found.
std::shared_ptr<Picture> BT_Inventory_Item::GetTexture(const ProgressionSlot& slot)
{
    m_ToPop = Content::Load<Template>(slot.m_Item);
    if (!m_ToPop) return nullptr;
    auto& thing = *m_ToPop->root;
    if (auto* node = RenderNode(thing)) {
        if (node->Get<Renderer>()) return PictureOn(*node);
        if (!node->Children().empty() && node->Children()[0]->Get<Renderer>()) return PictureOn(*node->Children()[0]);
    }
    for (auto* child : thing.Children()) if (auto* sprite = child->Below<SpriteRenderer>(true)) return sprite->picture;
    Log::Warning("Progression : Ne pas mettre " + slot.m_Item);
    return nullptr;
}
// The longer side becomes 1: 200 by 100 gives a = 2, c = 0.5 and a scale of (1, 1, 0.5), while 100
// by 200 gives (0.5, 1, 1).
Vector3 BT_Inventory_Item::GetScale(const Picture& texture)
{
    float a = float(texture.Width()) / float(texture.Height()), c = a > 1 ? 1 / a : 1;
    return {a * c, 1, c};
}
std::shared_ptr<Picture> BT_Inventory_Item::Shown() const { return m_ItemRender ? PictureOn(*m_ItemRender) : nullptr; }
void BT_Inventory_Item::SetSize(float size) const
{
    auto picture = Shown();
    if (picture && !object().Children().empty()) object().Children()[0]->SetLocalScale(GetScale(*picture) * (size * 0.16f));
}
void BT_Inventory_Item::SetCurrentItem(const ProgressionSlot& slot)
{
    auto picture = GetTexture(slot);
    // An item whose template or picture is missing stays locked whatever its slot says, so
    // PointerDown can't pop it.
    IsLocked = !m_ToPop || !picture || slot.m_IsLocked;
    if (m_ItemRender) Paint(*m_ItemRender, picture, IsLocked);
    // Must follow Paint, since SetSize reads the picture back from m_ItemRender.
    SetSize(1);
}
static Routine CloseLater()
{
    co_yield Pause::Time(5);
    // Looked up after the wait, as the button may have gone by then; Close does nothing if the
    // shelf is already shut.
    if (BT_Progression::Instance) BT_Progression::Instance->Close();
}
void BT_Inventory_Item::Pop()
{
    auto thing = m_ToPop ? SceneObjectExtension::GetConfig(*m_ToPop->root) : nullptr;
    auto from = object().Position().XY();
    if (BT_Progression::Instance) from.x = BT_Progression::Instance->IntoView(from.x);
    if (thing && m_GiveOut) m_GiveOut(thing, from);
    Begin(CloseLater());
}
void BT_Inventory_Item::LaunchUnlockAnim() { TimeStart = Now(); }
// With TimeDuration at 1, the item is at half size after 0.5 s, full from 1 s to 2 s, and then the
// shelf closes. The last pass still sets the full size.
void BT_Inventory_Item::Frame()
{
    if (TimeStart == 0) return;
    float a = (Now() - TimeStart) / TimeDuration;
    if (a >= 2) {
        TimeStart = 0;
        LTexture.clear();
        if (BT_Progression::Instance) BT_Progression::Instance->Close();
    }
    SetSize(std::min(a, 1.0f));
}
DESCRIBE(BT_Inventory_Item, Component) { FIELDS(m_ItemRender) }

void BT_UnlockNext::PointerDown()
{
    auto* shelf = ProgressionDisplayer::Instance.get();
    // Stops at the first slot that Unlock really changes. The copy comes after it because
    // AnimUnlock::Start reads the picture Unlock has queued. With everything unlocked, nothing
    // happens.
    for (int i = 0; shelf && i < int(shelf->m_LSlot.size()); ++i) if (shelf->Unlock(i)) {
        Copy(m_AnimUnlock, object().Position());
        return;
    }
}
DESCRIBE(BT_UnlockNext, Component) { FIELDS(m_AnimUnlock) }
}
}
