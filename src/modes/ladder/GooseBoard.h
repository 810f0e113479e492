#pragma once
#include "engine/drawing/Text.h"
#include "hub/LevelMode.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/purse/CoinManager.h"
#include "modes/ladder/BoardParts.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "sandbox/toolbox/ToolBox.h"
#include <map>

namespace Veltrix::Duvorov {
// The ladder game. The rod on the lit spot is as high as it counts; what hangs at that height changes it, and at last it
// reaches the flag.
class GooseBoard : public Component, public IGooseBoard, public ILevelMode {
    DESCRIBED(GooseBoard)
public:
    using LevelPto = Core::Menus::Puzzle::LevelPto;
    using Config = std::shared_ptr<BoardPartConfig>;
    static inline Ref<GooseBoard> Instance;

    std::map<Config, Ref<BoardPartBase>> m_LBoardPart;     // built ones; they may be gone again
    Ref<SceneObject> m_Selecteur, SpotLight;
    std::shared_ptr<Template> GraduationPrefab, ValuePrefab, m_PrefabFireWork, PrefabBonus, m_CoinPrefab;
    Ref<Core::Menus::Puzzle::BT_Tirette> m_Tirette;
    Ref<Core::Menus::Puzzle::MenuP> m_MenuP;
    Ref<BT_TetriBlock_Item> LastSpotlighted;
    int LastSpotlightedFullValue = 0;                      // when the board last took note of it
    std::vector<Ref<SceneObject>> m_Grads;                 // rungs and number labels
    Ref<ToolBox> m_ToolBox;
    std::shared_ptr<LevelStatus> currentStatus;
    std::shared_ptr<Core::Menus::CoinManager> m_CoinManager;
    std::shared_ptr<LevelPto> m_CurrentPto;
    int cammaxY = 0;
    std::vector<Config> LConfig;                           // upwards
    Ref<SceneObject> scmin, scmax;
    int lastcoincount = 0;
    Ref<TextLabel> m_LevelName;
    bool m_CurrentLevelIsDone = false;

    void LoadCSV(std::shared_ptr<LevelPto> level, std::shared_ptr<LevelStatus> status);
    void SendStartLevelAnalytics();
    BT_TetriBlock_Item* GetSpotLighted() override;
    void Clear();
    void EndOfLevel(float y);
    Config GetBoardPartAtHeight(int h) const;
    BoardPartBase* CreateBoardPart(const Config& config);
    BoardPartBase* GetPart(int height) const;
    void ShowValue(int i);
    bool ContainValue(float y) const;
    void ShowAllValue(const std::vector<std::string>& lines);
    void ShowAllGrads();
    void ShowOneState(int i);
    void HighlightOneState(int i);
    void HideAllValue();
    void RefreshSleepStatus(int threshold);
    int UpdateKey();
    void FillLConfig(const std::vector<std::string>& lines);
    Routine Populate(std::vector<std::string> lines);
    void AbortAnim();
    BT_Toolbox_Warp* Pipe() const;
    // Does the rod still stand on the spot with that value, and does nobody merge with it?
    bool StandsThere(const BT_TetriBlock_Item* rod, int value);
    // Waits that long, and for merges to end: one beside the ladder only delays what the ladder does
    static Routine Calm(float seconds);

    LevelStatus::GameType Kind() const override { return LevelStatus::GameType::Goose; }
    std::string LoadedLevel() const override { return m_CurrentPto ? m_CurrentPto->m_Filename : ""; }
    void StartLevel(const std::string& level) override;
    bool WinAnimationPlays() const override { return m_CurrentLevelIsDone; }

    void Created() override;
    void Start() override;
    void Frame() override;
    void Destroyed() override;
private:
    static Core::Menus::Puzzle::BT_ListPuzzle* List() { return Core::Menus::Puzzle::BT_ListPuzzle::Inst.get(); }
    void ShowPage();                                       // of the level that is played, on the curtain
    void LockCurtain(bool locked);
    void WatchCoins();
    void KeepCoinsInView();
    float ShowFlag(float y);
    void WatchSpot();
    Routine CurtainComes();
    Routine Act(Ref<BoardPartBase> part, Ref<BT_TetriBlock_Item> rod, int value);
    bool pileIsFed = false;                                // what stands on the lit rod has eaten
    Ref<BT_TetriBlock_Item> noted;                         // whose value was noted last
};
}
