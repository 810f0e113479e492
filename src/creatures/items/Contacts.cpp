// What a creature does when its body meets something, and the shadow it casts
#include "creatures/NumFactory.h"
#include "creatures/effects/ItemEffects.h"
#include "creatures/world/SliceManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
static const char* const Ground = "GroundCollider";

void BT_Generic_Item::HitBegan(const Contact& c)
{
    float speed = c.velocity.Length(), volume = std::clamp(speed / 40, 0.0f, 0.75f);
    if (m_NumType == NumType::BLOC) {
        if (c.object().Name() == "Cube_Down") { if (speed > 6) ShowParticulesGround(volume); }
        else if (speed > 0.5f) ShowParticulesBlock(c, volume);
    }
    auto* parent = c.object().Parent();
    if (m_NumType != NumType::BLOB && parent && parent->Name().find("Block") != std::string::npos) Collideblock(c);
}
// Put down beside it, rather than over it
static bool IsBeside(const BT_Generic_Item& a, const BT_Generic_Item& b, Vector2 normal)
{
    constexpr float aside = 0.7f, justTouching = 0.99f;    // who overlaps by more, and lands on a corner, would stay up there
    bool isJustCut = Now() <= SliceManager::m_LastTimeSlice + 1;       // an upper part stands on its lower one, however close the row is
    float apart = std::fabs(a.object().Position().x - b.object().Position().x);
    if (apart > (isJustCut ? aside : justTouching)) return true;
    auto &stood = a.m_InertiaCalculator.m_LastPos, &otherStood = b.m_InertiaCalculator.m_LastPos;
    if (!stood.empty() && !otherStood.empty()) apart = std::fabs(stood.back().x - otherStood.back().x);      // before they pushed each other away
    return apart > aside && std::fabs(normal.x) > std::fabs(normal.y);
}
// A rod that lands on one of another power of ten is thrown off. Ones and tens may stand side by side.
void BT_Generic_Item::Collideblock(const Contact& c)
{
    if (isHold || !c.otherBody || c.otherBody->object().Position().y <= object().Position().y) return;
    auto* other = c.otherBody->object().Get<BT_Generic_Item>();
    if (!other || other->m_TenPow == m_TenPow || IsBeside(*this, *other, c.normal)) return;
    c.otherBody->velocity = {(Random::Shared().Float() - 0.5f) * 10, 10};
    other->fx();
    SoundMgr::PlaySoundOnCam("Sound/splop", 0.4f);
}
void BT_Generic_Item::Smoke(std::shared_ptr<Template>& cache, const char* path, Vector3 at)
{
    if (!cache) cache = Content::Load<Template>(path);
    if (!FxFolder) FxFolder = Find("FxFolder");
    if (cache) Copy(cache, at - Vector3{0, 0, 1}, {270, 0, 0}, FxFolder.get());
}
void BT_Generic_Item::ShowParticulesGround(float volume)
{
    if (Now() <= TimeDelay_Ground) return;
    Smoke(gsGround, "Prefab/FX/SmokeGround", object().Position() - Vector3{0, float(GetHeight()) - float(m_Value) * 0.5f, 0});
    SoundMgr::PlaySoundOnCam("Sound/INTNUM_rebondv2_02", volume);
    TimeDelay_Ground = Now() + Random::Shared().Float(0.05f, 0.2f);
}
void BT_Generic_Item::ShowParticulesBlock(const Contact& c, float volume)
{
    if (Now() <= TimeDelay_Block) return;
    Smoke(gsBlock, "Prefab/FX/SmokeBlock", c.point);
    SoundMgr::PlaySoundOnCam("Sound/Gameplay/INTNUM_rebondcopain_01", volume);
    TimeDelay_Block = Now() + Random::Shared().Float(0.35f, 0.6f);
}
void BT_Generic_Item::fx()
{
    if (!Prefab_FX) Prefab_FX = Content::Load<Template>("Prefab/FXNoEat");
    Copy(Prefab_FX, object().Position() + Vector3{0, 0, 1})->Below<FXNoEat>()->Init(this);
}

// ---- triggers ------------------------------------------------------------------------------------------
void BT_Generic_Item::TriggerBegan(const Contact& c)
{
    auto* ball = dynamic_cast<BT_Ball_Item*>(this);
    if (ball && c.object().Tag() == Ground) {
        if (m_Rigidbody) m_Rigidbody->velocity *= -0.5f;
        return;
    }
    auto* other = c.object().Get<BT_Generic_Item>();
    if (m_OnTriggerEnter && other) m_OnTriggerEnter(other);
    if (!c.other->trigger) Collide(c.object());
    if (m_OnTriggerStay && other) m_OnTriggerStay(other);
    if (ball && !c.other->trigger && dynamic_cast<BT_Ball_Item*>(other) && !other->ChainContains(this)) Collideball(c);
}
void BT_Generic_Item::TriggerEnded(const Contact& c)
{
    if (auto* other = m_OnTriggerExtit ? c.object().Get<BT_Generic_Item>() : nullptr) m_OnTriggerExtit(other);
}
// Chains of balls push each other apart; the one that was held last begins
void BT_Generic_Item::Collideball(const Contact& c)
{
    auto* me = static_cast<BT_Ball_Item*>(this);
    auto* other = c.otherBody ? c.otherBody->object().Get<BT_Ball_Item>() : nullptr;
    if (isHold || m_IsTaken || !other || other->m_IsTaken || other->m_LastHoldRelease > me->m_LastHoldRelease) return;
    auto at = object().Position(), there = other->object().Position();
    SliceManager::Explode(at - there, (at + there) * 0.5f, me->GetRoot(), other->GetRoot());
    bool wasBrought = me->m_LastHoldRelease > 0;           // balls from a pipe, or the parts of a number just cut, touch too: nothing was wrong
    if (wasBrought && !me->GetRoot()->IsHoldRecurs() && Now() > SliceManager::m_LastTimeSlice + 1) other->fx();
}

// ---- shadow ------------------------------------------------------------------------------------------------
void BT_Generic_Item::DrawShadow()
{
    auto at = object().Position();
    if (!shadow || Distance(at, m_LastPos) <= 0.01f) return;
    shadow->SetActive(!m_TetriTo);                         // the lowest rod casts the shadow of its whole stack
    if (m_TetriTo) return;
    if (!gFloor) gFloor = Find("Cube_Down");
    auto* box = gFloor ? gFloor->Get<BoxCollider>() : nullptr;
    if (!box) return;
    float floorTop = gFloor->Position().y + box->centre.y + box->size.y / 2;
    if (auto* blob = dynamic_cast<BT_Blob_Item*>(this)) shadow->SetLocalScale({m_shadowOriScale.x * float(blob->m_CoeffX), m_shadowOriScale.y, m_shadowOriScale.z});
    auto point = ShadowPoint();
    float height = point.y - float(GetHeight()) * 0.5f - floorTop;
    if (auto* drawn = shadow->Get<Renderer>()) drawn->OwnMaterial().tint = {1, 1, 1, std::max(0.0f, height >= 0 ? 0.5f - height / 20 : 0.5f + height * 0.5f)};
    shadow->SetPosition({point.x, floorTop, 1});
    shadow->SetRotation({});
    m_LastPos = at;
}
}
