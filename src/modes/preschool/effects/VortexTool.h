#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "engine/content/Content.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Renderer.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class AnimDisplayValue;
class PreSchoolDirectoryServices;

// A whirl that swallows whatever a child lets go in it. It says the number, and some numbers bring a gift.
class VortexTool : public Component {
    DESCRIBED(VortexTool)
public:
    Ref<SceneObject> m_Render;                             // white at rest, cyan when open
    std::shared_ptr<Template> m_PrefabAnimNum;             // the large number
    Ref<AnimDisplayValue> m_CurrentAnim;
    std::vector<std::shared_ptr<IConfig>> m_LRequestConfig;            // what it swallowed last
    Ref<PreSchoolDirectoryServices> m_PSDS;
    bool m_EatEnable = false;
    ActionMgr m_ActMgr;
    Ref<SoundSource> m_SoudnEle;                           // crackles while it is open
    Ref<Touchable> m_CurrentTouchable;                     // is being fed

    void OpenVortex();
    void CloseVortex();
    void SetSize(float target);
    void SetColor(Colour colour);
    void EatCurrentItem(Touchable& touchable);
    void EatNumber(BT_Generic_Item& item);
    void EatTouchable(Touchable& touchable);
    void PlayNumbAnim(int value);
    void CreateBox();
    bool ComputeNumTest(BT_Generic_Item& item) { return ComputeTouchableTest(item); }
    bool ComputeTouchableTest(Touchable& touchable);       // is it held: then it is being fed
    void PukeNumber() {}

    void Start() override;
    void Frame() override;
    void TriggerBegan(const Contact& c) override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
};
}
