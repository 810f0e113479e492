#pragma once
#include "engine/drawing/Animator.h"
#include "framework/views/View.h"

namespace Veltrix::AccountServices::UserDialog {
// Dialogs hang on a line that comes down with them
class HangsDown : public nimbal::ViewSystem::ViewHandler, public nimbal::ViewSystem::IViewInitializer {
    DESCRIBED(HangsDown)
public:
    Ref<WidgetRect> hanging;                               // fills the screen while the view is visible
    float duration = 0.5f;
    std::shared_ptr<Curve> ease;
    void Initialize(bool visible) override;
    Routine SetVisibleAnimation(bool visible) override;
private:
    Routine MoveTo(float to);
    void Put(float share);                                 // 1: above the screen
    float height = 0;
    RoutineHandle moving;
};
}
