#include "levels/world/waves/AntiMozzleScript.h"
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"
#include "foundation/sound/SoundMgr.h"
#include "levels/world/MapLoader.h"
#include "sandbox/devices/HandOver.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::GameDesign {
// ---- the look ---------------------------------------------------------------------------------------------
void AntiMozzleScript::Start()
{
    cameAt = Now();
    skin = object().Parent() ? object().Parent()->Child("Skin") : nullptr;
    if (!skin) return;
    if (m_Type == WaveType::Block) SetSkin(*skin); else SetOsmose(*skin);
    skinFromBody = skin->Position() - object().Position();
    skinSize = skin->LocalScale();
    auto* drawn = skin->Below<Renderer>();
    if (auto* camera = Camera::Main(); camera && drawn && drawn->material) DrawAhead(drawn->material->picture, skinSize.x * float(Screen::Height()) / camera->Height());
    Hop(*skin, 0);                                         // small from the first picture on
    auto* shape = skin->Get<BoxCollider>();
    auto* zone = object().Get<BoxCollider>();
    if (!shape || !zone) return;
    zone->centre = WithZ(skinFromBody.XY(), zone->centre.z);           // it is hit where it is seen
    zone->size = {shape->size.x * skinSize.x, shape->size.y * skinSize.y, zone->size.z};
}
static void Wear(SceneObject& skin, const std::string& material)
{
    auto* drawn = skin.Child("Renderer");
    if (auto* renderer = drawn ? drawn->Get<Renderer>() : nullptr) renderer->material = Content::Load<Material>(material);
}
void AntiMozzleScript::SetSkin(SceneObject& skin)
{
    float n = float(m_NeededNumb);
    Wear(skin, "2D/BadMozzles/Materials/" + std::to_string(m_NeededNumb));
    auto scale = skin.LocalScale();
    skin.SetLocalScale({scale.x * 3, scale.y * (n + 2), scale.z});
    skin.Move({0, n * 0.5f, 0});
    if (auto* box = skin.Get<BoxCollider>()) box->size = {1 / 3.0f, n / (n + 2), box->size.z};
}
void AntiMozzleScript::SetOsmose(SceneObject& skin)
{
    Wear(skin, "2D/BadBalls/Materials/1");
    float k = float(Random::Shared().Int(11, 15));
    auto scale = skin.LocalScale();
    skin.SetLocalScale({scale.x * k, scale.y * k, scale.z});
    if (auto* drawn = skin.Child("Renderer")) drawn->SetActive(true);
    if (auto* number = skin.Child("Text")) {
        if (auto* label = number->Get<TextLabel>()) label->text = std::to_string(m_NeededNumb);
        number->SetActive(true);
    }
    if (auto* body = skin.Get<Body>()) body->kinematic = true;
    if (auto* box = skin.Get<BoxCollider>()) box->size = {1 / 3.0f, 1 / 3.0f, box->size.z};
}

// ---- on its way --------------------------------------------------------------------------------------------
void AntiMozzleScript::Frame()
{
    if (mustDie) return Destroy(&object().Root());
    if (!Waits()) object().Move({-m_Speed * FrameDuration(), 0, 0});
    if (object().Position().x < -7) {                      // nobody has stopped it: one room back
        MapLoader::NextScene = MapLoader::Planet();
        MapLoader::ExitScene(-1);
    }
    if (skin) Hop(*skin, Now() - cameAt);
}
void AntiMozzleScript::Hop(SceneObject& skin, float time)             // it comes with a hop; who walks hops on, and looks over a rod that hides it
{
    float wanted = Now() - hiddenAt < 0.1f ? 1.2f : 0.25f;
    hopHeight += (wanted - hopHeight) * std::min(1.0f, 8 * FrameDuration());
    float hop = Waits() && time > 0.5f ? 0 : std::fabs(std::sin(time * 2 * std::numbers::pi_v<float>)) * hopHeight;
    skin.SetPosition(object().Position() + skinFromBody + Vector3{0, hop, 0});
    skin.SetLocalScale(skinSize * std::min(1.0f, 0.3f + time * 3));
}
void AntiMozzleScript::PointerDown() { SoundMgr::PlaySoundOnCam("Sound/courtCircuit2", 0.4f); }

// ---- who is thrown at it ------------------------------------------------------------------------------------
// A Mozzle comes with two colliders, and stays for a while: only the first of these contacts counts.
// Only a child answers: a creature that walks into a Mozzle which no finger has moved yet passes it by
BT_Generic_Item* AntiMozzleScript::MozzleOf(const Body& body) const
{
    BT_Generic_Item* mozzle = m_Type == WaveType::Block ? body.object().Get<BT_TetriBlock_Item>() : nullptr;
    if (!mozzle) mozzle = body.object().Get<BT_Ball_Item>();
    return mozzle && !mozzle->m_IsTaken && mozzle->m_CellsToCome == 0 && mozzle->mustDestroyAt == 0 && mozzle->WasMoved() ? mozzle : nullptr;
}
void AntiMozzleScript::Meet(const Contact& c)
{
    auto* rod = c.otherBody ? c.otherBody->object().Get<BT_TetriBlock_Item>() : nullptr;
    if (rod && rod->GetFullValue() >= m_NeededNumb && std::fabs(rod->object().Position().x - object().Position().x) < 0.7f) hiddenAt = Now();
    auto* mozzle = c.otherBody && !mustDie ? MozzleOf(*c.otherBody) : nullptr;
    if (!mozzle) return;
    auto isMeant = [&](AntiMozzleScript* other) {          // they may stand before each other
        auto* zone = other->object().Get<Collider>();
        return !other->mustDie && other->m_NeededNumb == mozzle->GetFullValue() && other->MozzleOf(*c.otherBody) && zone && zone->WorldBounds().Meets(c.other->WorldBounds());
    };
    if (mozzle->GetFullValue() == m_NeededNumb) Calm(*mozzle);
    else if (!mozzle->IsHoldRecurs() && !std::ranges::any_of(FindAll<AntiMozzleScript>(), isMeant)) Refuse(*mozzle);       // a held one is only carried past
}
static void Show(const char* effect, Vector3 at, SceneObject* parent = nullptr) { if (auto prefab = Content::Load<Template>(effect)) Copy(prefab, at, {}, parent); }
void AntiMozzleScript::Calm(BT_Generic_Item& mozzle)
{
    mustDie = true;
    auto* zone = object().Get<Collider>();
    auto all = zone ? zone->WorldBounds() : Bounds{object().Position(), object().Position()};
    auto middle = WithZ(all.Centre().XY(), 0);
    constexpr float cloud = 2.4f;                          // as many as hide it
    int clouds = std::max(1, Round(all.Size().y / cloud));
    for (int i = 0; i < clouds; ++i) Show("2D/Particules/Prefab_nuageCombat", middle + Vector3{0, (float(i) - float(clouds - 1) / 2) * cloud, 0});
    Show("Accessoires/Star", middle, Find("World"));
    for (auto* piece : mozzle.GetItmListAndMe()) HandOver::LetGo(*piece);
    mozzle.DestroyAllChain();                              // the fluff hides it: no dark cloud for the right answer
    SoundMgr::PlaySoundOnCam("Sound/punch", 0.4f);
}
void AntiMozzleScript::Refuse(BT_Generic_Item& mozzle)
{
    auto* body = mozzle.GetGenericRoot()->object().Get<Body>();
    if (Waits() && body && !body->kinematic && body->velocity.x < -1) return;      // it flies back already
    bool isNew = !Waits() || Now() > refusedAt + 1;        // others may stand in its way, so that it's pushed again and again
    if (isNew) {
        refusedAt = Now();
        Show("2D/Particules/Prefab_eclairVert", (mozzle.object().Position() + (skin ? skin->Position() : object().Position())) * 0.5f);
        SoundMgr::PlaySoundOnCam("Sound/courtCircuit2", 0.4f);
    }
    if (!Waits()) {
        for (auto* piece : mozzle.GetItmListAndMe()) piece->mustDestroyAt = Now();
        return;
    }
    mozzle.EndTimedKinematic();                            // it may have come to rest
    if (body) body->velocity = {Random::Shared().Float(-7, -5), mozzle.m_NumType == NumType::BALL ? 1.0f : 6.0f};
    if (isNew) mozzle.fx();
}
DESCRIBE(AntiMozzleScript, Component) { FIELDS(m_NeededNumb, mustDie, m_Speed, m_Type, m_Behaviour) }
}
