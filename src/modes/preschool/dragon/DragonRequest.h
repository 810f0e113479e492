#pragma once
#include "creatures/displays/NumberDisplays.h"
#include "engine/drawing/Picture.h"
#include "foundation/records/ConfigRequester.h"
#include "foundation/records/NumConfig.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Dragon;

constexpr float MouthWidth = 3.3f;                         // of the dragon, inside

enum class NumDisplayType : int { MINI, HEAD, WRITE, FULLROD, OSMOSE };        // how a wanted number is drawn

// Numbers are alike when their whole worth is: a stack counts as one rod, a chain of balls too
class DragonCfMatcher : public ConfigMatcher { public: DragonCfMatcher(); };

// What the dragon wants: a picture for each number, side by side in its mouth. What was eaten is a shadow.
class DragonRequest : public ConfigRequestDisplayer {
    DESCRIBED(DragonRequest)
public:
    using Records = IConfigRequester::Configs;
    Ref<SceneObject> m_Content;                            // holds one picture for each number
    Ref<SceneObject> m_Bubbles;                            // behind them, also when they are shadows
    std::shared_ptr<Picture> m_Rim, m_Disc;                // of one bubble
    Ref<Dragon> m_Dragon;
    std::map<NumDisplayType, std::shared_ptr<FactoryRegistry<SceneObject>>> m_DisplayType;
    NumDisplayType m_CurrentType = NumDisplayType::MINI;

    static DragonRequest* Create(Dragon& dragon, NumDisplayType kind, std::shared_ptr<IMatcherConfig> matcher, const Records& wanted);
    void ComputeDisplay();
    void Init() override;
    void UpdateDisplay() override;
    void Display(int on) override;
private:
    std::vector<Vector2> CushionsOf(const IConfig& wish) const;
    void FitIntoMouth();
};
}
