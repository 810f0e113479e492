#include "levels/world/Portals.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Renderer.h"
#include "levels/LevelGenerator.h"
#include "levels/world/MapLoader.h"
#include "levels/world/purse/ClickToEarn.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
static void Go(const std::string& scene, int progression)
{
    MapLoader::NextScene = scene;
    MapLoader::ExitScene(progression);
}
void Portal::PointerDown() { pressedAt = Purse::ClickToEarn::Pointer(); }
void Portal::PointerUp() { if (Distance(Purse::ClickToEarn::Pointer(), pressedAt) < 1) Leave(); }
void BT_Portal::Start()
{
    static const char* const planets[] = {"pyramid", "moss", "ice"};
    auto* frame = object().Parent();
    auto* cloth = frame && !isHome ? frame->Child("Cloth") : nullptr;
    if (cloth) cloth->Get<SpriteRenderer>()->picture = Content::Load<Picture>(std::string("Pictures/World/portal-") + planets[std::clamp(LevelGenerator::CurrentMapZ, 0, 2)]);
}
void BT_Portal::Leave() { Go(isHome ? "ScDorazoz_Map" : MapLoader::Planet(), 1); }
void BT_Hub::Leave()
{
    if (auto* row = Find("/PermaLevel")) Destroy(row);
    Go("ScDorazoz_WorldMap", LevelFinished ? 1 : -1);
}
void BT_ReturnToPreviousScene::PointerDown() { Go(MapLoader::Planet(), -1); }
void BT_ReturnToPreviousScene::Frame() { if (Input::KeyWentDown(Key::Escape)) PointerDown(); }
DESCRIBE(BT_Portal, Component) { FIELDS(isHome) }
DESCRIBE(BT_Hub, Component) { FIELDS(LevelFinished) }
DESCRIBE(BT_ReturnToPreviousScene, Component) {}
}
