#pragma once
#include "modes/practice/PracticeAddition.h"

namespace Veltrix::Duvorov {
// The card table: icons of levels to choose from, then the level. Stands on the main camera.
class Practice : public Component, public ICardGame {
    DESCRIBED(Practice)
public:
    static inline Ref<Practice> Instance;
    enum class stateEnum { initHub, hub, initLevel, level };
    Ref<SceneObject> m_deck, m_table, m_levelPath, m_lifes;
    Ref<SceneObject> m_transition;                         // falls between two sums
    std::shared_ptr<Font> m_font;
    std::shared_ptr<Material> m_fontMat;
    stateEnum state = stateEnum::initHub;
    int maxReachedLevel = 1;
    std::unique_ptr<PracticeAddition> practiceAddition;

    void NextStep(bool victory) override;
    void ResetWorld();
    void CleanDeck(int exceptValue);                       // of cards with another value
    void DrawLevelPath(int nbStep, int maxNbStep);
    void DrawLifes(int nbLife, int maxLife);
    void Start() override;
    void Frame() override;
private:
    void ShowHub();
};
// One icon among the levels
class LaunchLevel : public Touchable {
    DESCRIBED(LaunchLevel)
public:
    Ref<Practice> practice;
    int levelId = 1;
    void OnTouchUp() override;
};
}
