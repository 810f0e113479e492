/*
 * Ties two lists together by file name: the categories of levels from the puzzle table, and the
 * stored statuses that say how far each level has come. Created fills the categories; Start then
 * finds out which game runs, loads its statuses, adds those that are new and settles what is open
 * before a page is shown. Each of these steps reads what the one before it left. Later changes are
 * made on the statuses in memory and reach the storage with the next Save.
 */
#include "hub/list/BT_ListPuzzle.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/objects/Scenes.h"
#include "foundation/utilities/BugFix.h"
#include "framework/persistence/RecoveryReads.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include "shell/ProfileContextManager.h"
#include <algorithm>

// Which levels there are and how far the child is. Page, prices and celebration have files of their own.
namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum LevelStatus::State;
RESETS(BT_ListPuzzle::Inst)

Progression::ProfileStatusManager* BT_ListPuzzle::ProfileStatus() { return ProfileContextManager::Status(); }
// Null without a profile; Load then gives an empty collection and Save does nothing, so the menu
// still runs but keeps no progress.
Nimbal::Persistence::IFullDataStorage* BT_ListPuzzle::Storage() { auto& profile = ProfileContextManager::Instance; return profile ? profile->ProfileStorage.get() : nullptr; }

// ---- start -----------------------------------------------------------------------------------------
void BT_ListPuzzle::Created()                              // the strip, which starts first, already asks for the page
{
    Inst = this;
    BT_LaunchPuzzle::CurrentLevel = "";                    // that of another game, or of another child, may still stand there
    auto table = std::make_shared<PreSchool::PuzzleDataManager>();
    if (auto& profile = ProfileContextManager::Instance) profile->PuzzleDataManager = table;
    shownCategories = table->ComputeLCategorie();
}
void BT_ListPuzzle::Start()
{
    // Comes first, as the game picks the storage key for Load and is written into new statuses.
    RefreshCurrentGame();
    if (m_Tirette) m_Tirette->m_ActOnUp += [this, self = Ref<BT_ListPuzzle>(this)] { if (self) ResetCat(); };
    for (auto& stars : m_AStar) stars.clear();
    m_ActMgr.Start();
    m_ActMgr2.Start();
    status = Load(m_CurrentGame);
    // Has to run before InitGooseStatus, which takes it for granted that each entry has a status.
    VerifyStatusList();
    InitGooseStatus();
    ReadCurrentCategory();
    if (!Scenes::IsActive("ScQuizz")) SetCategorie(m_CurrentCategorie, true);
    // One item per button, null where there is no tag, so that an index here means the same button
    // as in m_LBTLaunchPzl.
    for (auto& button : m_LBTLaunchPzl) pinkButtonColliders.emplace_back(button && button->m_PinkRoot ? button->m_PinkRoot->Below<BoxCollider>(true) : nullptr);
    m_TutoHandIsRunning = false;
}
void BT_ListPuzzle::Frame()
{
    m_ActMgr.Update();
    m_ActMgr2.Update();
}
void BT_ListPuzzle::PhysicsStep()                          // how long each level is played
{
    auto& level = BT_LaunchPuzzle::CurrentLevel;
    auto* profile = ProfileStatus();
    if (!m_Tirette || m_Tirette->m_State != IBT_Tirette::State::Up || level.empty() || !profile) return;
    auto s = GetStatus(level);
    if (!s) return BugFix::ReportOnce("BT_ListPuzzle.FixedUpdate_NullStatus", "CurrentLevel " + level);
    float step = PhysicsDuration();
    // Counted in memory at each physics step and not saved here; the next Save takes it along.
    s->m_TimeCount += step;
    profile->AddPlayerInGameTime(step);
    switch (m_CurrentGame) {
    case GameType::Puzzle: return profile->AddPuzzleTime(step);
    case GameType::Goose: return profile->AddGooseTime(step);
    case GameType::Runner: return profile->AddRunnerTime(step);
    }
}

// ---- statuses -------------------------------------------------------------------------------------
void BT_ListPuzzle::RefreshCurrentGame()
{
    // A goose board wins over a level mode. With neither, the game stays what it was, at first
    // Puzzle.
    if (IGooseBoard::Instance) m_CurrentGame = GameType::Goose;
    else if (auto& mode = ILevelMode::Instance) m_CurrentGame = mode->Kind();
}
std::shared_ptr<LevelStatusCollection> BT_ListPuzzle::Load(GameType game)
{
    auto* storage = Storage();
    return storage ? AccountServices::Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<LevelStatusCollection>(*storage, Progression::LevelStatusKey(game)) : std::make_shared<LevelStatusCollection>();
}
// Writes the statuses held now, whatever game is named, so it must be the game they were loaded
// for.
void BT_ListPuzzle::Save(GameType game) { if (auto* storage = Storage()) storage->Set(Progression::LevelStatusKey(game), status); }
void BT_ListPuzzle::VerifyStatusList()
{
    bool isNew = false;
    for (auto& category : shownCategories) for (auto& entry : category.m_LOnePuzzle) {
        if (!entry) continue;
        auto s = GetStatus(entry->m_Filename);
        // The picture puzzle keeps no level shut, whatever was stored. This change alone does not
        // cause a save.
        if (s && m_CurrentGame == GameType::Puzzle && (s->m_State == Locked || s->m_State == Closed)) s->m_State = Virgin;
        if (s) continue;
        s = std::make_shared<LevelStatus>();
        s->m_Filename = entry->m_Filename;
        // Copied once, when the status is made; a status already stored keeps its price even if
        // the table has another.
        s->m_CurrentPrice = entry->m_Price;
        s->m_GameType = m_CurrentGame;
        status->levels.push_back(s);
        isNew = true;
    }
    if (isNew) Save();
}
void BT_ListPuzzle::InitGooseStatus()                      // until one is won, only the first is open
{
    auto first = Entry(0, 0) ? GetStatus(Entry(0, 0)->m_Filename) : nullptr;
    // One win anywhere leaves the states as they were stored. Without a win, each start shuts all
    // levels again and opens the first, even if others had been opened.
    if (m_CurrentGame == GameType::Puzzle || !first || std::ranges::any_of(status->levels, [](auto& s) { return s->m_State == Done; })) return;
    for (auto& category : shownCategories) for (auto& entry : category.m_LOnePuzzle) if (entry) GetStatus(entry->m_Filename)->m_State = Closed;
    first->m_State = Virgin;
}
std::shared_ptr<LevelStatus> BT_ListPuzzle::GetStatus(const std::string& fileName) const
{
    auto found = std::ranges::find(status->levels, fileName, [](auto& s) { return s->m_Filename; });
    return found == status->levels.end() ? nullptr : *found;
}
// Done is not taken back: a won level that is begun again and left stays Done and is marked as in
// the making too. A finished game clears that mark even if isBegun is true.
void BT_ListPuzzle::ComputeStatus(const std::string& level, bool isComplete, bool isBegun)
{
    auto s = GetStatus(level);
    if (!s) return;
    if (isComplete) s->m_State = Done;
    s->m_IsWIP = isBegun && !isComplete;
    Save();
}
// x counts the places walked, not the levels opened: with x at 2 and a Virgin and a Closed level
// next, just the second changes. The walk stops at the end of the list, and an unknown name
// changes nothing.
void BT_ListPuzzle::UnlockXNextLevel(const std::string& s, int x)
{
    auto& all = status->levels;                            // in the order in which they were first seen
    auto at = std::ranges::find(all, s, [](auto& l) { return l->m_Filename; });
    if (at == all.end()) return;
    while (x-- > 0 && ++at != all.end()) if ((*at)->m_State == Closed) (*at)->m_State = Virgin;
    if (auto* profile = ProfileStatus()) profile->Save();
    Save();
    RefreshCurrentCat();
}
int BT_ListPuzzle::StarsOf(const LevelStatus& s) const { auto& mode = ILevelMode::Instance; return mode ? mode->Stars(s) : s.m_NbrStars; }

void BT_ListPuzzle::ReadCurrentCategory()
{
    RefreshCurrentGame();
    auto* profile = ProfileStatus();
    if (!profile) return;
    int remembered = m_CurrentGame == GameType::Goose ? profile->GooseMenuCurrentCategory() : m_CurrentGame == GameType::Runner ? profile->RunnerMenuCurrentCategory() : profile->PuzzleMenuCurrentCategory();
    // A remembered page that does not exist falls back to 0: with 8 pages, 7 is kept and 8 becomes
    // 0.
    m_CurrentCategorie = PageOr(remembered);
}
// Just remembers the page in the profile, apart for each game; showing it is up to SetCategorie.
void BT_ListPuzzle::SetCurrentCategory(int c)
{
    RefreshCurrentGame();
    auto* profile = ProfileStatus();
    if (!profile) return;
    switch (m_CurrentGame) {
    case GameType::Puzzle: return profile->SetPuzzleMenuCurrentCategory(c);
    case GameType::Goose: return profile->SetGooseMenuCurrentCategory(c);
    case GameType::Runner: return profile->SetRunnerMenuCurrentCategory(c);
    }
}

// ---- lookups -----------------------------------------------------------------------------------------
std::pair<int, int> BT_ListPuzzle::Find(const std::string& fileName) const
{
    // Empty slots are skipped but still counted, so the second number is the real place on the
    // page. The -1 pair for an unknown name makes Entry give null, which is why GetPto needs no
    // test.
    for (size_t c = 0; c < shownCategories.size(); ++c) {
        auto& entries = shownCategories[c].m_LOnePuzzle;
        for (size_t i = 0; i < entries.size(); ++i) if (entries[i] && entries[i]->m_Filename == fileName) return {int(c), int(i)};
    }
    return {-1, -1};
}
std::shared_ptr<LevelPto> BT_ListPuzzle::Entry(int category, int slot) const
{
    if (category < 0 || category >= int(shownCategories.size())) return nullptr;
    auto& entries = shownCategories[size_t(category)].m_LOnePuzzle;
    return slot < 0 || slot >= int(entries.size()) ? nullptr : entries[size_t(slot)];
}
std::shared_ptr<LevelPto> BT_ListPuzzle::GetPto(const std::string& fileName) const
{
    auto [category, slot] = Find(fileName);
    return Entry(category, slot);
}
std::shared_ptr<Picture> BT_ListPuzzle::GetPtoTex(const std::string& fileName) const
{
    auto entry = GetPto(fileName);
    return entry ? Content::Load<Picture>("Puzzle/" + entry->m_Directory + "/" + fileName) : nullptr;
}
std::shared_ptr<Picture> BT_ListPuzzle::GetPtoTexReal(const std::string& fileName) const
{
    auto entry = GetPto(fileName);
    return entry ? Content::Load<Picture>("Puzzle/" + entry->m_Directory + "/" + fileName + "Real") : nullptr;
}
std::string BT_ListPuzzle::GetFinaleName(int index) const
{
    auto entry = Entry(m_CurrentCategorie, index);
    return entry ? entry->m_Filename : "";
}
// Places without an entry or a status are left out, so an index in the result need not be the
// place on the page.
std::vector<std::shared_ptr<LevelStatus>> BT_ListPuzzle::GetCurrentCatStatus(int askCat) const
{
    std::vector<std::shared_ptr<LevelStatus>> all;
    for (int i = 0; i < LEVELS_PER_PAGE; ++i)
        if (auto entry = Entry(askCat == -1 ? m_CurrentCategorie : askCat, i)) if (auto s = GetStatus(entry->m_Filename)) all.push_back(s);
    return all;
}
std::string BT_ListPuzzle::GetCurrentCategorieName()
{
    bool isThere = Inst && Inst->PageOr(Inst->m_CurrentCategorie, -1) >= 0;
    return isThere ? Inst->shownCategories[size_t(Inst->m_CurrentCategorie)].m_Name : "Categorie";
}
// Looks for a level that can be played at once, Virgin with nothing left to pay. Failing that it
// gives the first one of this game, even a closed one, and an empty name if there is none.
std::string BT_ListPuzzle::GetFirstOpenLevelName(GameType gtype)
{
    std::string first;
    if (!Inst) return first;
    for (auto& category : Inst->shownCategories) for (auto& entry : category.m_LOnePuzzle) {
        auto s = entry ? Inst->GetStatus(entry->m_Filename) : nullptr;
        if (!s || s->m_GameType != gtype) continue;
        if (s->m_State == Virgin && s->m_CurrentPrice == 0) return s->m_Filename;
        if (first.empty()) first = s->m_Filename;
    }
    return first;
}
bool BT_ListPuzzle::UseSousTirette() const
{
    auto second = Entry(0, 1) ? GetStatus(Entry(0, 1)->m_Filename) : nullptr;
    return !Scenes::IsActive("ScQuizz") && !(second && second->m_State == Closed);
}

// ---- rows, columns, pages ------------------------------------------------------------------------------
std::vector<int> BT_ListPuzzle::GetBroIndex(const std::string& fileName, bool line, bool col, bool page) const
{
    std::vector<int> all;
    int i = GetIndex(fileName);
    if (i < 0) return all;
    auto add = [&](int slot) { if (std::ranges::find(all, slot) == all.end()) all.push_back(slot); };
    // Place 7 gives the row 6, 7, 8 and the column 1, 4, 7; asked together they give 6, 7, 8, 1,
    // 4, since add drops the second 7.
    int row = std::min(i / 3, 2) * 3;
    if (line) for (int k = 0; k < 3; ++k) add(row + k);
    if (col) for (int k = 0; k < 3; ++k) add(i % 3 + 3 * k);
    if (page) for (int k = 0; k < LEVELS_PER_PAGE; ++k) add(k);
    return all;
}
bool BT_ListPuzzle::IsCompete(const std::string& file, bool line, bool col, bool page) const
{
    // The places come from the file's own page but are looked up on the current one, so the file
    // must be on the page shown. An empty place counts as done, a level without a status does not,
    // and a name that is not found gives no places and so true.
    return std::ranges::all_of(GetBroIndex(file, line, col, page), [&](int slot) {
        auto entry = Entry(m_CurrentCategorie, slot);
        auto s = entry ? GetStatus(entry->m_Filename) : nullptr;
        return !entry || (s && s->m_State == Done);
    });
}

DESCRIBE(BT_ListPuzzle, Component)
{
    FIELDS(m_Tirette, m_MP, m_Purse, m_TutoHand, m_TutoCoin, m_Coin1, m_CoinPrefab, m_StarPrefab, m_ParticlePuzzleBought, m_StarRoot, m_ParseCat, m_LBTLaunchPzl, m_PZLLinkH, m_PZLLinkV)
    START_ORDER(-20)
}
}
