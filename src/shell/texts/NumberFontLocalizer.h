#pragma once
#include "engine/drawing/Text.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Localization {
// Shows a label's digits as the schools of the chosen language write them
class NumberFontLocalizer : public Component {
    DESCRIBED(NumberFontLocalizer)
public:
    static TextManager::Language GetFontCorrespondingToLanguage(TextManager::Language language);       // the one whose digits are written in this one's schools
    void Created() override;
    void ApplyFont();
private:
    std::shared_ptr<Font> france, america, norway, finnish;
};
}
