#pragma once
#include "engine/drawing/Screen.h"
#include "framework/views/View.h"

// Keeps a widget free of notches and rounded corners, with margins of its own
class UISafeArea : public Component {
    DESCRIBED(UISafeArea)
public:
    int Left = 0, Top = 0, Right = 0, Bottom = 0;          // in the layer's units
    void Start() override { UpdateSafeArea(); }
    void UpdateSafeArea();
};
namespace Tamboro::Family {
// A view that looks different upright and across
class ViewSupportingOrientationChange : public nimbal::ViewSystem::View {
    DESCRIBED(ViewSupportingOrientationChange)
public:
    void Start() override;
    Routine SetVisibleAnimation(bool visible) override;
    virtual void ChangeOrientation() {}
    virtual void OnRectTransformDimensionsChange();
protected:
    Orientation orientation = Orientation::LandscapeLeft;
};
}
