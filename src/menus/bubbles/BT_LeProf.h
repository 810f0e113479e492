#pragma once
#include "foundation/touch/Touchable.h"
#include "shell/AppInfoManager.h"
#include "shell/layers/ServiceLayer.h"

namespace Veltrix::Duvorov {
namespace AgeGate::Scripts { class AgeGatePopUp; }
namespace Core::PreSchool::MenuBubble {
// The teacher, who looks in at the upper edge now and then: grown-ups find back to the title here. What moves is its parent.
class BT_LeProf : public Touchable {
    DESCRIBED(BT_LeProf)
public:
    Ref<SceneObject> m_PannelChangePlayer, m_ParentZone;
    Ref<AgeGate::Scripts::AgeGatePopUp> m_AgeGatePopup;
    void OpenWithAgeGate();
    void OnTouchUp() override;
    void Start() override;
    void Frame() override;
    void PhysicsStep() override;
private:
    void KeepInSafeArea() const;
    void ComeOrGo(bool come);
    bool IsParentZoneOpen() const { return m_ParentZone && m_ParentZone->IsActiveInTree(); }
    std::shared_ptr<App::AppInfoManager> appInfoManager;
    std::shared_ptr<IAppContextServiceLayer> appContextServiceLayer;
    bool m_IsOpen = false, m_ParentZoneWasOpen = false;
    Vector3 m_PositionOpen, m_PositionClose, m_PositionTarget;
    float m_TimeLastChange = -1;
    static constexpr float m_TimeOpen = 7, m_TimeClosed = 5, m_TimeClosedFirst = 2;       // seconds
};
}
}
