#pragma once
#include "engine/objects/Component.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Localization {
// Puts a text of the chosen language on its object's label, and follows when another is chosen
class AutoMultiligual : public Component {
    DESCRIBED(AutoMultiligual)
public:
    std::string Key;
    int NbrMaxCharPerLine = 0;                             // 0: lines end where the text says
    bool m_UseTextMgr = true;

    virtual void SetText(const std::string& text);
    static std::string BreakLines(std::string_view text, int mostCharacters, bool anywhere);
    void Created() override;
    void Frame() override;
protected:
    virtual void Refresh();
    virtual bool HasChanged() const;
    std::shared_ptr<TextManager> textManager;
    std::shared_ptr<App::AppPrefManager> appPrefManager;
private:
    TextManager::LanguagePair Chosen() const;
    TextManager::LanguagePair shown{};
};

// The same with a name in it, at "{0}"
class AutoMultilingualEx : public AutoMultiligual {
    DESCRIBED(AutoMultilingualEx)
public:
    enum class SpecialText { FirstPlayer, CurrentPlayer };
    SpecialText m_SpecialText{};
    static std::string GetSpecialText(SpecialText kind);
protected:
    void Refresh() override;
    bool HasChanged() const override;
private:
    std::string shownName;
};
}
