/*
 * Lets a gift fall, steers it into view and turns its reward into objects when it is touched.
 * CreateBox fills in the reward and the factory; PhysicsStep then governs the fall until the box
 * lies. A touch empties the box, builds its records at that spot, runs the reward's event, begins
 * a save and destroys the box. Things given out from the shelf take the same path through a
 * handler set at program start.
 */
#include "modes/preschool/rewards/BoxCadeau.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Log.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "modes/preschool/saves/SceneSaves.h"

namespace Veltrix::Duvorov::Core::PreSchool {
constexpr float floats = 4.5f;                             // down, units a second
constexpr float steers = 1.5f;

BoxCadeau* BoxCadeau::CreateBox(RewardRef reward, Factory factory)
{
    auto* box = Instantiate("Prefab/Cadeau", nullptr)->Get<BoxCadeau>();
    box->m_Reward = std::move(reward);
    box->m_Factory = std::move(factory);
    return box;
}
void BoxCadeau::Frame()
{
    Touchable::Frame();
    needOneUpdate = false;
}
void BoxCadeau::PhysicsStep()
{
    auto* body = object().Get<Body>();
    if (!body) return;
    // Limits the fall and leaves upward motion alone: -9 becomes -4.5, while -2 stays.
    body->velocity.y = std::max(body->velocity.y, -floats);
    // A new box has hardly any speed and would pass for one that lies. It must first have fallen
    // faster than 1 unit a second.
    m_HasFallen |= body->velocity.y < -1;
    bool lies = m_HasFallen && body->velocity.y > -0.5f;
    if (!lies) SteerClear(*body);
    if (auto* looks = object().Get<Animator>(); looks && lies) looks->SetBool("Lies", true);
}
// It comes down within the view, and not behind the button in its lower right corner
void BoxCadeau::SteerClear(Body& body) const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    float corner = camera->size * 0.3f, halfGift = 1.1f, x = object().Position().x - camera->object().Position().x, half = camera->Width() / 2 - halfGift;
    // With camera size 5 and a view 20 units wide, half is 8.9 and corner 1.5: right of 7.4 the
    // box drifts left, left of -8.9 it drifts right, and between them it falls straight.
    body.velocity.x = x > half - corner ? -steers : x < -half ? steers : 0;
}
void BoxCadeau::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (needOneUpdate || !m_Reward) return;
    for (auto* sound : {"Sound/woodenBox", "Sound/ouais"}) SoundMgr::PlaySoundOnCam(sound, 1);
    auto at = object().Position();
    auto reward = std::exchange(m_Reward, nullptr);        // a second finger finds it empty
    for (auto& record : reward->m_LRewards) {
        // The contents stand where the box was touched, but at depth 0 whatever the depth of the
        // box.
        record->Position = {at.x, at.y, 0};
        record->RootObject = "World";
        try { m_Factory->FindOrInstantiate(record); } catch (...) { Log::Failure(std::current_exception(), this); }         // the rest comes all the same
    }
    reward->m_Event();
    if (auto* game = FindFirst<AutoSaveScene>()) game->Begin(game->KeepAll());
    Destroy(&object());
    if (m_BoxExplosionFxPrefab) Copy(m_BoxExplosionFxPrefab, at);
}
// What a child takes from its shelf comes down as a gift, too
static const bool gives = (BT::BT_Inventory_Item::m_GiveOut = [](std::shared_ptr<IConfig> thing, Vector2 from) {
    // Outside a scene with these services there is no factory for the contents, so no gift is
    // made.
    auto* world = NumSceneDirectoryServices::Instance.get();
    if (!world) return;
    auto& box = BoxCadeau::CreateBox(std::make_shared<Reward>(Reward::Records{std::move(thing)}), world->designFactory)->object();
    // The box keeps the depth of its prefab; only x and y come from the shelf.
    box.SetPosition(WithZ(from, box.Position().z));
}, true);
DESCRIBE(BoxCadeau, Touchable) { FIELDS(m_BoxExplosionFxPrefab) }
}
