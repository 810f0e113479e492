#pragma once
#include "creatures/effects/ItemEffects.h"
#include "engine/drawing/Camera.h"
#include "foundation/widgets/Layout.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/PuzzleDataManager.h"
#include "hub/purse/CoinManager.h"
#include "hub/puzzle/PuzzleCreator.h"
#include "shell/AppInfoManager.h"

namespace Veltrix::Duvorov {
class KoLetterAreaDraw;
namespace Core::PreSchool { class BonusMgr; class WriteLetterMgr; class FlechePuzzle; }

namespace Core::Menus {
// The scene in which a picture puzzle is played: loads a level, fits view, stage and pipes to it, remembers what is filled, and pays for a win.
// The levels' curtain starts levels in it (ILevelMode). Without a curtain one level follows the other.
class ScPuzzle : public Component, public IConfigurable, public ILevelMode {
    DESCRIBED(ScPuzzle)
public:
    using Puzzle_ = PreSchool::Puzzle;
    static constexpr float MAX_ZOOM = 23, MIN_ZOOM = 6.5f, MAX_FLOOR_Y = 4;
    static inline Ref<ScPuzzle> Instance;
    static inline std::string PuzzleName;                  // the level to load
    static inline std::shared_ptr<Picture> m_PuzzleToCompute, m_PuzzleReal;        // its pattern, and the drawing that it reveals
    static inline std::shared_ptr<ScPuzzleConfig> m_PuzzleConf;        // a designer's own
    static inline bool m_EditorMode = false;               // opened from the designer's scene

    Ref<PreSchool::BonusMgr> m_BonusMgr;
    Ref<PreSchool::WriteLetterMgr> m_WtLMgr;
    Ref<KoLetterAreaDraw> m_DrawLetter;
    Ref<SceneObject> m_WallLeft, m_WallRight;
    Ref<PreSchool::FlechePuzzle> m_FlecheUP, m_FlecheDOWN, m_FlecheLEFT, m_FlecheRIGHT;
    Ref<PreSchool::PuzzleCreator> m_PzlCreator;
    Ref<Puzzle::MenuP> m_MenuPzl;                          // the curtain with its list, and the coins that a win pays; without them
    Ref<Puzzle::BT_ListPuzzle> m_BTLP;                     // the reward is paid at once
    std::shared_ptr<Template> m_CoinPrefab;
    Ref<SceneObject> m_NumLeft, m_NumRight;
    Ref<Core::Shadow> m_ShadowPzl;
    std::shared_ptr<Template> m_ParticleBonus;
    Ref<Camera> m_Cam;
    Ref<Puzzle_> m_Pzl;
    Ref<ToolBox> m_Tlbx, m_Tlbx2;
    Ref<Collider> m_floorCollider;
    bool m_AutoFit = false;
    Ref<SpriteRenderer> m_Wineffect;
    std::shared_ptr<App::AppInfoManager> appInfoManager;

    float WrittenNbr = 0, ColoredNbr = 0, FaceNbr = 0, PtValueNbr = 0, FishNbr = 0, MaxSlotSize = 0;
    bool m_WinEffectStarted = false, m_CamFit = false;
    float maxCamSize = 50, initialFloorY = 0.3f, canShowLevelListAt = 0;
    ActionMgr actionManager;
    std::unique_ptr<CoinManager> coinManager;
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage;

    void LoadPuzzle();
    void SendStartLevelAnalytics();
    void SavePuzzleProgression(Puzzle_* puzzle, bool refreshMenu);
    void ActiveToolBox(bool shown);
    void LoadTutoSlice();                                  // who hasn't cut for long is reminded how
    void DestroyAllNums();
    void Dispose();

    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const ScPuzzleConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;

    LevelStatus::GameType Kind() const override { return LevelStatus::GameType::Puzzle; }
    std::string LoadedLevel() const override { return m_Pzl ? m_Pzl->object().Name() : ""; }
    void StartLevel(const std::string& level) override;
    bool IsTrial() const override { return m_EditorMode; }
    void CurtainFalls() override;
    void CurtainRises() override;
    void CoinsAreIn() override;
    void CurtainIsPulled() override { canShowLevelListAt = 0; }

    void Created() override;
    void Start() override;
    void Frame() override;
    void LateFrame() override;
    void Destroyed() override { Dispose(); }
private:
    struct Place { std::string category; int page = 0, index = 0; };   // of a level in the list
    static PreSchool::PuzzleDataManager* Levels();
    static Place PlaceOf(const std::string& level);
    static void Choose(const std::string& level);
    void LoadLastPuzzlePlayed();
    bool InitFromPuzzleName();
    void InitFromPuzzleTexture();
    void DealDisplayTypes(const ScPuzzleConfig& config);
    void Restore();
    void RememberLevel();

    void Setup();
    float SizeFor(float least) const;                      // of the view, to see the whole picture
    void HangPipes();
    void ComputePuzzleStartPos();
    void FitToPuzzle(float maxSize);
    void AdjustFloorPositionToCameraZoom();
    void ComputeWallPos();
    void SetupFleche();

    void SaveWhatIsFilled();
    void Win();
    Action ComputeActionWin();
    Action ActionFitToPuzzle();
    void PayReward(int coins);
    void ComeToNextLevel();
    void GoOn();
    int m_Filled = 0;                                      // pieces, as last stored
};
}
namespace Core::Menus::Interface {
// Leaves the game; the device's back key too
class BT_BackPzl : public Touchable {
    DESCRIBED(BT_BackPzl)
public:
    Ref<GUIAnchor> m_GUIAnchor;
    Ref<CamOrthoSync> m_CamOrtho;
    void Created() override;
    void OnTouchDown() override;
    void ManualUpdate() override;
};
}
}
