#include "levels/world/purse/ClickToEarn.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
RESETS(ClickToEarn::m_LInstance)

Vector3 ClickToEarn::Pointer() { return Camera::Main() ? WithZ(Camera::Main()->ScreenToWorld(Input::PointerPosition()).XY(), 0) : Vector3{}; }
void ClickToEarn::PointerDown() { v = Pointer(); }
void ClickToEarn::PointerUp()                              // without a purse it is a thing like others
{
    auto* purse = Find("CoinCounter");
    if (Distance(Pointer(), v) < 1 && purse && purse->IsActiveInTree()) Action();
}
void ClickToEarn::Action()
{
    if (std::erase(m_LInstance, this) == 0) return;        // it has gone to the purse already
    Copy(Content::Load<Template>("AnimPiece"), object().Position());
    Destroy(&object());
    SoundMgr::PlaySoundOnCam("Sound/moneyDrop", 0.4f);
}
void ClickToEarn::All()
{
    for (auto& star : std::vector(m_LInstance)) if (star) star->Action();
}
DESCRIBE(ClickToEarn, Component) {}
}
