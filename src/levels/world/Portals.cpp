/*
 * Turns taps on the doors of the world into scene changes: a way out names its scene and a step
 * forward or back, and MapLoader does the rest. Portals note where the finger came down and lead
 * on when it lifts; the way back goes at the press itself or with the back key. The scene's name
 * is made before the step is taken, and ExitScene corrects it if that step reaches another planet.
 */
#include "levels/world/Portals.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Renderer.h"
#include "foundation/touch/IHasBackKey.h"
#include "levels/LevelGenerator.h"
#include "levels/world/MapLoader.h"
#include "sandbox/accessories/Dragable_Item.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
static void Go(const std::string& scene, int progression)
{
    MapLoader::NextScene = scene;
    MapLoader::ExitScene(progression);
}
void Portal::OnTouchDown()
{
    Touchable::OnTouchDown();
    pressedAt = Dragable_Item::FingerPoint(*this);
}
void Portal::OnTouchUp()
{
    // Lifting 0.9 from where the finger came down is still a tap; at 1 or more it was a swipe, and
    // the child stays.
    bool isTap = Distance(Dragable_Item::FingerPoint(*this), pressedAt) < 1;
    Touchable::OnTouchUp();
    if (isTap) Leave();
}
void BT_Portal::Start()
{
    static const char* const planets[] = {"pyramid", "moss", "ice"};
    auto* frame = object().Parent();
    auto* cloth = frame && !isHome ? frame->Child("Cloth") : nullptr;
    if (cloth) cloth->Get<SpriteRenderer>()->picture = Content::Load<Picture>(std::string("Pictures/World/portal-") + planets[std::clamp(LevelGenerator::CurrentMapZ, 0, 2)]);
}
// The step of 1 counts only on a planet: from elsewhere NextLevel returns at once, so the child
// comes to the room where the journey stands.
void BT_Portal::Leave() { Go(isHome ? "ScDorazoz_Map" : MapLoader::Planet(), 1); }
void BT_Hub::Leave()
{
    if (auto* row = Find("/PermaLevel")) Destroy(row);
    // From the last room of a row, 1 moves on to the next row's first room. In a row's first room
    // -1 changes nothing, as PreviousLevel stops at 0.
    Go("ScDorazoz_WorldMap", LevelFinished ? 1 : -1);
}
void BT_ReturnToPreviousScene::OnTouchDown()
{
    Touchable::OnTouchDown();
    Go(MapLoader::Planet(), -1);
}
void BT_ReturnToPreviousScene::Frame()
{
    Touchable::Frame();
    if (Input::KeyWentDown(Key::Escape) && !IHasBackKey::IsAnyOpen()) OnTouchDown();
}
DESCRIBE(BT_Portal, Touchable) { FIELDS(isHome) }
DESCRIBE(BT_Hub, Touchable) { FIELDS(LevelFinished) }
DESCRIBE(BT_ReturnToPreviousScene, Touchable) {}
}
