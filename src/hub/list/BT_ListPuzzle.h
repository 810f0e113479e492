#pragma once
#include "creatures/designs/DesignFactories.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "engine/drawing/Animator.h"
#include "foundation/actions/Composites.h"
#include "hub/LevelMode.h"
#include "hub/PuzzleDataManager.h"
#include "hub/purse/BT_Purse.h"
#include <array>

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using Progression::LevelStatus;
using Progression::LevelStatusCollection;
class BT_LaunchPuzzle;
class BT_ParseCategories;
class BT_Tirette;
class MenuP;

// The levels of a game, nine to a page: what each costs, which are open, won, or being played. The child pays for them here, and
// here its wins are celebrated. Picture puzzle, ladder and runner share it (ILevelMode).
class BT_ListPuzzle : public Component {
    DESCRIBED(BT_ListPuzzle)
public:
    using LevelPto = Puzzle::LevelPto;
    using Category = Puzzle::Category;
    using GameType = LevelStatus::GameType;
    static constexpr int LEVELS_PER_PAGE = 9;
    static inline Ref<BT_ListPuzzle> Inst;

    Instantiator instantiator;
    int m_CurrentCategorie = 0;
    ActionMgr m_ActMgr, m_ActMgr2;                         // payments and celebrations; the pulse of what can be played
    Ref<BT_Tirette> m_Tirette;
    Ref<MenuP> m_MP;
    Ref<BT_Purse> m_Purse;
    Ref<Animator> m_TutoHand;                              // shows how to pay:
    Ref<SpriteRenderer> m_TutoCoin, m_Coin1;               // what it carries, and from where
    bool m_TutoHandIsRunning = false;
    std::shared_ptr<Template> m_CoinPrefab, m_StarPrefab, m_ParticlePuzzleBought;
    std::array<std::vector<Ref<SceneObject>>, 10> m_AStar; // on each place of the page
    Ref<SceneObject> m_StarRoot;
    Ref<BT_ParseCategories> m_ParseCat;
    std::vector<Ref<BT_LaunchPuzzle>> m_LBTLaunchPzl;      // the nine buttons
    std::vector<Ref<SpriteRenderer>> m_PZLLinkH, m_PZLLinkV;           // stitches along finished rows and columns
    std::string lastLevelWon;                              // that is being celebrated
    std::vector<Category> shownCategories;
    std::vector<Ref<BoxCollider>> pinkButtonColliders;     // the price tags: coins dropped on them pay too
    GameType m_CurrentGame = GameType::Puzzle;
    std::shared_ptr<LevelStatusCollection> status = std::make_shared<LevelStatusCollection>();

    static Progression::ProfileStatusManager* ProfileStatus();
    static Nimbal::Persistence::IFullDataStorage* Storage();

    void Created() override;
    void Start() override;
    void Frame() override;
    void LateFrame() override { UpdateStarPos(); }
    void PhysicsStep() override;

    // Statuses
    void RefreshCurrentGame();
    std::shared_ptr<LevelStatusCollection> Load(GameType game);
    void Save() { Save(m_CurrentGame); }
    void Save(GameType game);
    void VerifyStatusList();
    void InitGooseStatus();
    std::shared_ptr<LevelStatus> GetStatus(const std::string& fileName) const;
    void ComputeStatus(const std::string& level, bool isComplete, bool isBegun);           // after a game in it
    void UnlockXNextLevel(const std::string& s, int x);
    int StarsOf(const LevelStatus& s) const;
    void ReadCurrentCategory();
    void SetCurrentCategory(int c);

    // Lookups by file name
    std::shared_ptr<LevelPto> GetPto(const std::string& fileName) const;
    int GetPtoPrice(const std::string& fileName) const { auto p = GetPto(fileName); return p ? p->m_Price : 0; }
    int GetPtoGain(const std::string& fileName) const { auto p = GetPto(fileName); return p ? p->m_GainMoney : 0; }
    int GetPtoLockLevel(const std::string& fileName) const { auto p = GetPto(fileName); return p ? p->m_LockLevel : 0; }
    int GetIndex(const std::string& fileName) const { return Find(fileName).second; }      // within its page
    int GetCatIndex(const std::string& fileName) const { return Find(fileName).first; }
    std::shared_ptr<Picture> GetPtoTex(const std::string& fileName) const;
    std::shared_ptr<Picture> GetPtoTexReal(const std::string& fileName) const;

    std::string GetCurrentCatFirstPuzzle() const { return GetFinaleName(0); }
    std::string GetFinaleName(int index) const;
    std::vector<std::shared_ptr<LevelStatus>> GetCurrentCatStatus(int askCat = -1) const;
    static std::string GetCurrentCategorieName();
    static std::string GetFirstOpenLevelName(GameType gtype);
    bool UseSousTirette() const;
    std::vector<int> GetBroIndex(const std::string& fileName, bool line, bool col, bool page) const;
    bool IsCompete(const std::string& file, bool line, bool col, bool page) const;
    int PageOr(int category, int other = 0) const { return category >= 0 && category < int(shownCategories.size()) ? category : other; }

    // The page that is shown
    void SetCategorie(int which, bool resetPrice = true);
    void RefreshCurrentCat() { SetCategorie(m_CurrentCategorie, false); }
    void ResetCat();
    void AbortActMgr();
    std::shared_ptr<Picture> GetVignette(LevelStatus& s, const std::string& directory, const std::string& fileName, int category, int slot);
    std::vector<Ref<SceneObject>> ComputeStars(SceneObject& root, int nbr);
    void UpdateStarPos();
    float ThumbnailPixels() const;                         // how wide one is on the screen
    void RefreshLink();
    void ComputeActVirginPuzzle();
    Action ComputeActVirginPuzzle_LL(SceneObject& button);
    template<class T> static std::shared_ptr<T> TryLoadResource(const std::string& path)
    {
        auto any = Content::Load<Asset>(path);
        auto fits = Content::Load<T>(path);
        if (any && !fits) throw Failure("\"" + path + "\" is of another kind");
        return fits;
    }
    template<class T> static std::shared_ptr<T> LoadResource(const std::string& path)
    {
        if (auto found = TryLoadResource<T>(path)) return found;
        throw Failure("This resource '" + path + "' should always exist as fallback");
    }

    // Paying
    bool TryBuyPuzzle(int& HowMuchBack, Vector3 _Pos, int HowMuch);
    bool Refound(int _cat);                                // gives back what was paid for levels that are not paid in full, if anything was
    void CreateActTutoHowToPay(Vector3 _Pos);

    // A win. What is won of a page is asked before and after it; what is new then gets celebrated.
    struct Won { bool level = false, row = false, column = false, page = false; };
    Won WonWith(const std::string& level) const;
    void Celebrate(const std::string& level, const Won& before, bool quiltAppears);
    void PuzzleIsDone(const std::string& _filename, bool _pzl, bool _line, bool _colonne, bool _page, bool eyeappear = false, bool showtuto = false);
    Action ComputeActPuzzleDone(int _index);
    Action AddNewStar();
    Action GrowStars();
    Action ComputeActPuzzleCoin(int _index, bool _coin = false, int _nbrCoin = 1);
    Action PlopCoin();
    Action ActAppearLink(SpriteRenderer& link);
    static void SetSpriteAlpha(SpriteRenderer& sprite, float alpha) { sprite.colour.a = alpha; }

private:
    std::pair<int, int> Find(const std::string& fileName) const;       // page and place, -1 for none
    std::shared_ptr<LevelPto> Entry(int category, int slot) const;
    bool AllOpen() const { auto* s = ProfileStatus(); return s && s->AllGooseOpen(); }
    BT_LaunchPuzzle* Button(int slot) const;
    std::string VignetteFolder() const;
    void PlaceStars(const SceneObject& root, const std::vector<Ref<SceneObject>>& stars) const;
    void LoadNeighbours();
    void FillSlot(int slot, bool resetPrice);
    Action Bonus(const std::vector<int>& slots, int coins);
    bool IsPerfectPage(int exceptSlot) const;
    void TurnTo(const std::string& level);
    std::shared_ptr<std::vector<std::shared_ptr<Picture>>> near;       // thumbnails of the pages beside this one: turning to them is quick
};
}
