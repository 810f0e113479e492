/*
 * Builds and updates the picture of a wish. Create sets up the requester and the kind of drawing,
 * then ComputeDisplay places one picture for each record, puts bubbles behind them and fits the
 * whole into the mouth. Records, places and results share one order, which is how UpdateDisplay
 * finds the pictures to darken.
 */
#include "modes/preschool/dragon/DragonRequest.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/drawing/Renderer.h"
#include "foundation/records/IConfigExtensions.h"
#include "modes/preschool/dragon/Dragon.h"

namespace Veltrix::Duvorov::Core::PreSchool {
DragonCfMatcher::DragonCfMatcher() { AddMatchingRule<NumConfig, NumConfig>({"FullValue"}); }

DragonRequest* DragonRequest::Create(Dragon& dragon, NumDisplayType kind, std::shared_ptr<IMatcherConfig> matcher, const Records& wanted)
{
    auto* request = Instantiate("Prefab/DragonRequest", nullptr)->Get<DragonRequest>();
    request->m_Dragon = &dragon;
    request->SetRequester(std::make_shared<ConfigRequester>(std::move(matcher), wanted));
    request->m_CurrentType = kind;
    // Comes last, because it reads both the records and the kind set above.
    request->ComputeDisplay();
    return request;
}
void DragonRequest::Init()
{
    using enum NumDisplayType;
    // Each kind needs an entry, since ComputeDisplay looks it up with at(), which throws when
    // there is none.
    m_DisplayType = {{MINI, std::make_shared<FactoryRDisplayMini>()}, {HEAD, std::make_shared<FactoryRDisplayHead>()}, {WRITE, std::make_shared<FactoryRDisplayWrite>()},
                     {FULLROD, std::make_shared<FactoryRDisplayFullRod>()}, {OSMOSE, std::make_shared<FactoryRDisplayOsmose>()}};
}
void DragonRequest::ComputeDisplay()
{
    bool areRods = m_CurrentType == NumDisplayType::FULLROD;
    int highest = 0;
    for (auto& record : GetLConf()) highest = std::max(highest, IConfigExtensions::GetAttribute<int>(*record, "Value"));
    std::vector<Vector2> cushions;
    float x = 0;
    for (auto& record : GetLConf()) {
        auto* place = new SceneObject("Wish", m_Content.get());
        place->SetLocalPosition({x, 0, 0});
        // Rods are centred on their place, so shorter ones must go down by half the difference.
        // Beside a rod of 5, a rod of 3 is lowered by 1, and both then reach down to -2.5.
        float lower = areRods ? float(highest - IConfigExtensions::GetAttribute<int>(*record, "Value")) / 2 : 0;       // all stand on the same floor
        auto* picture = m_DisplayType.at(m_CurrentType)->FindOrInstantiate(record);
        picture->SetParent(place, SceneObject::Keep::Local);
        picture->SetLocalPosition({0, -lower, 0});
        picture->SetLocalScale({1, 1, 1});
        for (auto at : CushionsOf(*record)) cushions.push_back({x + at.x, at.y - lower});
        ++x;
    }
    for (auto& part : {m_Rim, m_Disc}) for (auto at : cushions) {                  // all rims lie behind all discs
        auto* o = new SceneObject("Bubble", m_Bubbles.get());
        o->SetLocalPosition(WithZ(at, 0));
        o->Add<SpriteRenderer>()->picture = part;
    }
    // Must follow the loops above, as it measures what they have created.
    FitIntoMouth();
}
// A bubble lies behind each cushion of a rod and behind each digit of a number. Balls begin at their place, all else is in its middle.
std::vector<Vector2> DragonRequest::CushionsOf(const IConfig& wish) const
{
    using enum NumDisplayType;
    bool isRod = m_CurrentType == FULLROD, isWritten = m_CurrentType == WRITE || m_CurrentType == OSMOSE;
    int count = isRod ? IConfigExtensions::GetAttribute<int>(wish, "Value") : isWritten ? int(std::to_string(IConfigExtensions::GetAttribute<int>(wish, "FullValue")).size()) : 1;
    // A rod of 3 gets cushions at heights -1, 0 and 1. A FullValue of 24 gets bubbles at -0.3 and
    // 0.3 when written, but at 0 and 0.8 for OSMOSE. The other kinds get a single one at 0.
    float apart = isRod ? 1 : m_CurrentType == WRITE ? 0.6f : 0.8f, first = m_CurrentType == OSMOSE ? 0 : -float(count - 1) * apart / 2;
    std::vector<Vector2> all;
    for (int i = 0; i < count; ++i) all.push_back(isRod ? Vector2{0, first + float(i)} : Vector2{first + float(i) * apart, 0});
    return all;
}
// Long numbers move into the middle, and shrink until the mouth holds them
void DragonRequest::FitIntoMouth()
{
    // Without a bubble there is no first box to start measuring from, and the index below would be
    // out of range.
    if (m_Bubbles->Children().empty()) return;
    auto all = m_Bubbles->Children()[0]->Get<Renderer>()->WorldBounds();
    for (auto* drawn : object().AllBelow<Renderer>()) all.Include(drawn->WorldBounds());
    // A single wish reaching from 0 to 6.6 gets size 0.5 and moves by -1.65, so it fills -1.65 to
    // 1.65. Several wishes are centred on half their count less one, the same distance by which
    // DragonFigure moves the body aside. Size never goes above 1, so small wishes aren't enlarged.
    float middle = (all.min.x + all.max.x) / 2 - object().Position().x, wishes = float(GetLConf().size() - 1) / 2, size = std::min(1.0f, MouthWidth / (all.max.x - all.min.x));
    for (auto* part : {m_Content.get(), m_Bubbles.get()}) {
        part->SetLocalScale({size, size, 1});
        part->SetLocalPosition({wishes - middle * size, 0, part->LocalPosition().z});
    }
}
void DragonRequest::UpdateDisplay()
{
    auto eaten = request->GetResult();
    auto& pictures = m_Content->Children();
    // The shorter length limits the loop, so a result without a picture is skipped. Bubbles hang
    // under another parent and keep their colour.
    for (size_t i = 0; i < std::min(eaten.size(), pictures.size()); ++i)
        if (eaten[i]) for (auto* drawn : pictures[i]->AllBelow<Renderer>(true)) drawn->OwnMaterial().colour = {0, 0, 0, 0.5f};
}
void DragonRequest::Display(int on) { for (auto* part : {m_Content.get(), m_Bubbles.get()}) if (part) part->SetActive(on != 0); }

DESCRIBE(DragonRequest, ConfigRequestDisplayer) { FIELDS(m_Content, m_Bubbles, m_Rim, m_Disc) }
}
