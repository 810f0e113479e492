#pragma once
#include "engine/widgets/Widget.h"
#include "family/localization/StringTables.h"

namespace Tamboro::Family::Localization {
// A text on screen that speaks the chosen language
class LocalizeText : public Component {
    DESCRIBED(LocalizeText)
public:
    LocalizedString m_StringReference;
    std::vector<std::string> m_FormatArguments;            // or none
    Ref<TextWidget> text;                                  // else that of its object
    void Enabled() override { Follow(); }
    void Disabled() override { following.End(); }
    const LocalizedString& StringReference() const { return m_StringReference; }
    void SetStringReference(LocalizedString reference);
    void UpdateArgument(Argument argument);                // its only one
    virtual void UpdateString(const std::string& to);
private:
    void Follow();
    Slot following;
};
}
