#include "levels/world/purse/ClickToEarn.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/accessories/Dragable_Item.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
RESETS(ClickToEarn::m_LInstance)

void ClickToEarn::Created()
{
    m_LInstance.emplace_back(this);
    auto* thing = object().Get<Touchable>();
    if (!thing) return;
    thing->m_TouchDown += [this, thing] { v = Dragable_Item::FingerPoint(*thing); };
    thing->m_TouchUp += [this, thing] {                    // without a purse it is a thing like others
        auto* purse = Find("CoinCounter");
        if (Distance(Dragable_Item::FingerPoint(*thing), v) < 1 && purse && purse->IsActiveInTree()) Action();
    };
}
void ClickToEarn::Action()
{
    if (std::erase(m_LInstance, this) == 0) return;        // it has gone to the purse already
    Copy(Content::Load<Template>("AnimPiece"), object().Position());
    object().SetActive(false);                             // the tap that took it pays nothing with it
    Destroy(&object());
    SoundMgr::PlaySoundOnCam("Sound/moneyDrop", 0.4f);
}
void ClickToEarn::All()
{
    for (auto& star : std::vector(m_LInstance)) if (star) star->Action();
}
DESCRIBE(ClickToEarn, Component) {}
}
