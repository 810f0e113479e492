#include "modes/preschool/dragon/DragonRequest.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/drawing/Renderer.h"
#include "foundation/records/NumConfig.h"
#include "modes/preschool/dragon/Dragon.h"

namespace Veltrix::Duvorov::Core::PreSchool {
DragonCfMatcher::DragonCfMatcher() { AddMatchingRule<NumConfig, NumConfig>({"FullValue"}); }

DragonRequest* DragonRequest::Create(Dragon& dragon, NumDisplayType kind, std::shared_ptr<IMatcherConfig> matcher, const Records& wanted)
{
    auto* request = Instantiate("Prefab/DragonRequest", nullptr)->Get<DragonRequest>();
    request->m_Dragon = &dragon;
    request->SetRequester(std::make_shared<ConfigRequester>(std::move(matcher), wanted));
    request->m_CurrentType = kind;
    request->ComputeDisplay();
    return request;
}
void DragonRequest::Init()
{
    using enum NumDisplayType;
    m_DisplayType = {{MINI, std::make_shared<FactoryRDisplayMini>()}, {HEAD, std::make_shared<FactoryRDisplayHead>()}, {WRITE, std::make_shared<FactoryRDisplayWrite>()},
                     {FULLROD, std::make_shared<FactoryRDisplayFullRod>()}, {OSMOSE, std::make_shared<FactoryRDisplayOsmose>()}};
}
void DragonRequest::ComputeDisplay()
{
    float x = 0;
    for (auto& record : GetLConf()) {
        auto* picture = m_DisplayType.at(m_CurrentType)->FindOrInstantiate(record);
        picture->SetParent(m_Content.get(), SceneObject::Keep::Local);
        picture->SetLocalPosition({x++, 0, 0});
        picture->SetLocalScale({1, 1, 1});
    }
}
void DragonRequest::UpdateDisplay()
{
    auto eaten = request->GetResult();
    auto& pictures = m_Content->Children();
    for (size_t i = 0; i < std::min(eaten.size(), pictures.size()); ++i)
        if (eaten[i]) for (auto* drawn : pictures[i]->AllBelow<Renderer>(true)) drawn->OwnMaterial().colour = {0, 0, 0, 0.5f};
}
void DragonRequest::Display(int on) { if (m_Content) m_Content->SetActive(on != 0); }

DESCRIBE(DragonRequest, ConfigRequestDisplayer) { FIELDS(m_Content) }
}
