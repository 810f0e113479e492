/*
 * Builds still pictures of a number for five display registries, each of which answers NumConfig
 * with one factory. The small rod and the written number have factories of their own here; the
 * other three give FactoryPrefabGo a fixed template name.
 */
#include "creatures/displays/NumberDisplays.h"
#include "engine/base/Format.h"
#include "engine/drawing/Text.h"
#include "foundation/records/NumConfig.h"

namespace Veltrix::Duvorov {
SceneObject* FactoryMiniRodDisplay::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    // A cast to a reference throws for another kind of record, and config must not be null.
    auto& number = dynamic_cast<const NumConfig&>(*config);
    // Only the last four digits count: 12345 becomes 2345 and then 2, while 10000 gives 0.
    int leading = number.FullValue % 10000;
    while (leading >= 10) leading /= 10;
    auto* made = Instantiate(Format("Prefab/mininumb{0:00}", leading), nullptr);
    made->SetName(Format("Mininumb : {0}", number.Value));
    return made;
}
SceneObject* FactoryWriteDispay::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    int value = dynamic_cast<const NumConfig&>(*config).FullValue;
    // Zero is written as an empty text.
    auto text = value == 0 ? "" : std::to_string(value);
    auto* made = Instantiate("Prefab/Write", nullptr);
    made->SetName("Write : " + text);
    if (auto* label = made->Below<TextLabel>()) label->text = text;
    return made;
}
FactoryRDisplayMini::FactoryRDisplayMini() { RegisterFactory<NumConfig>(std::make_shared<FactoryMiniRodDisplay>()); }
FactoryRDisplayHead::FactoryRDisplayHead() { RegisterFactory<NumConfig>(std::make_shared<FactoryPrefabGo>(nullptr, "RodSquare")); }
FactoryRDisplayWrite::FactoryRDisplayWrite() { RegisterFactory<NumConfig>(std::make_shared<FactoryWriteDispay>()); }
FactoryRDisplayFullRod::FactoryRDisplayFullRod() { RegisterFactory<NumConfig>(std::make_shared<FactoryPrefabGo>(nullptr, "Rod")); }
FactoryRDisplayOsmose::FactoryRDisplayOsmose() { RegisterFactory<NumConfig>(std::make_shared<FactoryPrefabGo>(nullptr, "Osmose")); }
}
