#pragma once
#include "foundation/actions/ActionBase.h"
#include "hub/LevelMode.h"
#include "modes/runner/level/RunnerItems.h"

// A hand that shows what to do
namespace Veltrix::Duvorov::Core::Runner {
// It presses the 1 when the child has pressed nothing for a while
class TutoClicKeyboard : public Component {
    DESCRIBED(TutoClicKeyboard)
public:
    Ref<SceneObject> m_Hand;
    ActionMgr m_ActMgr;
    float m_TimeToWait = 10, m_TimeRepeat = 2, m_Timer = 0, m_TimeStamp = 0;
    static inline int m_NbClic = 0;                        // keys pressed in this level: after two the hand stays away
    void Created() override;
    void Frame() override;
private:
    void ShowHand(Vector3 key);
};
// It taps the next chapter once the first one is done
class TutoClicNextChapter : public Component, public INextChapterHand {
    DESCRIBED(TutoClicNextChapter)
public:
    static inline Ref<TutoClicNextChapter> Instance;
    Ref<SceneObject> m_Hand, m_TargetHead;
    ActionMgr m_ActMgr;
    float m_TimeToWait = 10, m_TimeRepeat = 2, m_Timer = 0, m_TimeStamp = 0;
    void Go() override;
    void Created() override;
    void Frame() override;
};
// Hints for those who play with as many fingers as the number
class RN_Hint : public Component, public IConfigurable {
    DESCRIBED(RN_Hint)
public:
    std::vector<Ref<Renderer>> m_LRenderer;
    std::vector<Ref<SpriteRenderer>> m_LSpriteRenderer;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    void Frame() override;
};
template<class Config> class RN_HintOf : public RN_Hint {
public:
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const Config*>(config); }
    std::shared_ptr<IConfig> GetConfig() const override { return std::make_shared<Config>(); }
};
class RN_Tuto : public RN_HintOf<RN_TutoConfig> { DESCRIBED(RN_Tuto) };
class RN_TutoRunnerPlatform : public RN_HintOf<RN_Tuto2Config> { DESCRIBED(RN_TutoRunnerPlatform) };
}
