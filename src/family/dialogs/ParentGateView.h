#pragma once
#include "engine/widgets/Widget.h"
#include "family/localization/StringTables.h"
#include "framework/views/View.h"

namespace Tamboro::Family {
// A button with a colour and a shape
class ParentGateButton : public Component {
    DESCRIBED(ParentGateButton)
public:
    Event<ParentGateButton&> OnClick;
    Ref<Button> button;
    Ref<ImageWidget> shape, background, embossShadow, embossHighlight;             // the last three take the colour
    Colour Color() const { return background->colour; }
    void SetColor(Colour colour);
    std::shared_ptr<Picture> Shape() const { return shape->picture; }
    void SetShape(std::shared_ptr<Picture> picture) { shape->picture = std::move(picture); }
    void Start() override;
};

// A gate for those who can read: one button has the colour and the shape that stand there as words. A miss draws anew.
class ParentGateView : public nimbal::ViewSystem::View {
    DESCRIBED(ParentGateView)
public:
    struct ColorChoice { Colour color; Localization::LocalizedString label; };
    struct ShapeChoice { std::shared_ptr<Picture> shape; Localization::LocalizedString label; };
    Event<> OnInstructionAchieved, OnClose;
    Ref<Button> closeButton;
    Ref<TextWidget> instruction;
    std::vector<Ref<ParentGateButton>> buttons;
    Ref<WidgetRect> centeredContent;
    std::vector<ColorChoice> colors;
    std::vector<ShapeChoice> shapes;
    Localization::LocalizedString instructionLabel;        // {0}: the colour, {1}: the shape

    void Start() override;
    Routine SetVisibleAnimation(bool visible) override;
    void Achieve();
    void ToggleCloseButton(bool active) { closeButton->object().SetActive(active); }
    void Destroyed() override { listening.End(); }
private:
    void RequestInstruction();
    void WriteInstruction();
    void OnButtonClick(ParentGateButton& pressed);
    ColorChoice colorChoice;
    ShapeChoice shapeChoice;
    int retries = 0;                                       // since somebody passed
    Subscriptions listening;
};
}
