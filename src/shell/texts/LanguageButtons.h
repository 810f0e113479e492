#pragma once
#include "engine/drawing/Text.h"
#include "foundation/touch/Touchable.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Localization {
// A flag with the language's own name: a tap chooses it, for texts and voice at once
class LanguageButton : public Touchable {
    DESCRIBED(LanguageButton)
public:
    TextManager::Language m_Language{};
    TextManager::SubLanguage m_SubLanguage{};
    Ref<SpriteRenderer> m_Flag;
    Ref<TextLabel> m_Name;
    bool m_AutoFlag = true;                                // it shows the flag of its language
    Ref<SceneObject> m_Chosen;                             // there while its language is chosen
    std::vector<Ref<TextLabel>> m_LRegion;                 // three: France, Belgium, Switzerland; there while French is chosen

    void Created() override;
    void PhysicsStep() override;
    void OnTouchDown() override;
    void ShowLanguage();
    void RefreshRegions();
};

// Chooses how the chosen language is spoken in a region
class LanguageRegionButton : public Touchable {
    DESCRIBED(LanguageRegionButton)
public:
    TextManager::SubLanguage m_SubLanguage{};
    Ref<SceneObject> m_Chosen;                             // there while its region is chosen
    void PhysicsStep() override;
    void OnTouchDown() override;
};

// One of a row of names; the chosen one has another colour
class ChooseLanguageButton : public Component {
    DESCRIBED(ChooseLanguageButton)
public:
    TextManager::Language m_Language{};
    TextManager::SubLanguage m_SubLanguage{};
    void Created() override { Colorize(); }
    void PointerDown() override;
    void Colorize();
};
}
