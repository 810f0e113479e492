#pragma once
#include "engine/objects/SceneObject.h"
#include "foundation/actions/ActionBase.h"

namespace Veltrix::Duvorov {
class KoLetterAreaDraw;

namespace Core::Tuto {
// A hand that shows once more how the digit is written when the child hesitates
class TutoWrite : public Component {
    DESCRIBED(TutoWrite)
public:
    Ref<SceneObject> m_Hand;
    Ref<KoLetterAreaDraw> m_KLAD;
    float m_TimeStamp = 0, m_Timer = 2;                    // since when nobody touches, and how long that may last
    ActionMgr m_ActMgr;
    void Restart();                                        // for the next digit
    void StartTuto();
    void Start() override { Restart(); }
    void Frame() override;
private:
    void Hide(bool forGood);
    bool isTraced = false;
};
}
}
