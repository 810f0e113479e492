#pragma once
#include "hub/LevelMode.h"
#include "hub/PuzzleDataManager.h"
#include "hub/curtain/MenuP.h"
#include "hub/purse/CoinManager.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/level/RN_Decor.h"
#include "modes/runner/level/RunnerLevelBank.h"

namespace Veltrix::Duvorov::Core::Runner {
// Builds the levels that the child chooses on the curtain, and answers for the runner what the curtain asks
class RunnerLevelGenerator : public Component, public ILevelMode {
    DESCRIBED(RunnerLevelGenerator)
public:
    using LevelPto = Menus::Puzzle::LevelPto;
    static inline Ref<RunnerLevelGenerator> Instance;
    std::shared_ptr<RN_Level> m_Current;
    std::unique_ptr<RN_LevelDecor> m_LevelDecor;
    std::unique_ptr<RN_LevelShadow> m_LevelShadow;
    bool FirstLevelLoaded = false;
    Ref<SceneObject> m_Root;                               // "MAP", with all that the level has
    std::shared_ptr<LevelPto> m_CurrentPto;
    std::shared_ptr<LevelStatus> m_CurrentStatus;
    std::vector<std::shared_ptr<Material>> m_LMatStar;     // one for each difficulty
    std::shared_ptr<Material> m_MatYellowStar;             // of caught ones
    std::vector<std::shared_ptr<Picture>> m_LSpriteStar;
    Ref<Renderer> m_StarGUI, m_PictoDifficulty;
    std::shared_ptr<Template> m_CoinPrefab;
    Ref<Menus::Puzzle::MenuP> m_MenuP;
    std::unique_ptr<Menus::CoinManager> m_CoinManager;
    bool WaitingforStart = false;                          // the level shows behind the curtain; the run begins when that rises

    void LoadCSV(std::shared_ptr<LevelPto> p, std::shared_ptr<LevelStatus> PzSt);
    void Load(std::shared_ptr<RN_Level> level);
    void LoadNext();                                       // where no list of levels lets the child choose
    void ReLoad() { if (m_Current) Load(m_Current); }
    void RestartIfNeeded() { if (WaitingforStart) ReLoad(); }
    void SendStartLevelAnalytics();
    int GetHeight(int column) const { return m_Current ? m_Current->GetHeight(column) : 0; }
    float GetTop(int column) const { return m_Current ? m_Current->GetTop(column) : 0; }
    int GetFloor(int column) const { return m_Current ? m_Current->GetFloor(column) : 0; }
    std::shared_ptr<Material> StarMaterial() const;        // at the present difficulty
    static std::shared_ptr<Picture> LevelPicture(const LevelPto& p);

    void Created() override;
    void Frame() override;
    void Destroyed() override { m_CoinManager = nullptr; }

    // For the curtain
    LevelStatus::GameType Kind() const override { return LevelStatus::GameType::Runner; }
    std::string LoadedLevel() const override { return m_CurrentPto ? m_CurrentPto->m_Filename : ""; }
    void StartLevel(const std::string& level) override;
    int Stars(const LevelStatus& status) const override;
    std::shared_ptr<Picture> StarPicture() const override;
    bool WinAnimationPlays() const override;
    void CurtainRises() override;
    void Covered(bool covered) override;
    void WhileCovered() override;
    bool HasUnderCurtain() const override;
    Action ShowUnderCurtain() override;
    Action HideUnderCurtain() override;
private:
    void Clear();
    void Place(const std::shared_ptr<IConfig>& record) const;
    void CreateWallDecor();
    void CreateAFlag() const;
    void PlaceCamera() const;
};
}
