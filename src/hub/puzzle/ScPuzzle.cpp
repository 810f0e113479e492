/*
 * Plays one picture puzzle at a time. Static fields hold which level is wanted, LoadPuzzle turns
 * that choice into a live puzzle, and the frame loop saves progress and starts the win. A level is
 * copied from a ready-made template or, failing that, cut out of its pattern picture; a
 * ScPuzzleConfig record then sets camera, pipes and the looks of the pieces, and stored progress
 * is laid on top. The statics have to be filled before LoadPuzzle runs. Progress is stored under
 * the name of the puzzle's object, so that name must stay the same from one load to the next.
 */
#include "hub/puzzle/ScPuzzle.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/rules/RlEat.h"
#include "creatures/world/SliceManager.h"
#include "creatures/world/WorldContent.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/content/Json.h"
#include "engine/objects/Scenes.h"
#include "framework/persistence/RecoveryReads.h"
#include "hub/AnimMozzleWin.h"
#include "hub/puzzle/BonusMgr.h"
#include "hub/puzzle/FlechePuzzle.h"
#include "hub/puzzle/WriteLetterMgr.h"
#include "levels/tutorials/TutoSlice.h"
#include "sandbox/toolbox/BT_Toolbox_Warp.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus {
using PreSchool::PuzzleConfig;
using PreSchool::PuzzlePiece;
RESETS(ScPuzzle::PuzzleName)
RESETS(ScPuzzle::m_PuzzleToCompute)
RESETS(ScPuzzle::m_PuzzleReal)
RESETS(ScPuzzle::m_PuzzleConf)
RESETS(ScPuzzle::m_EditorMode)

constexpr Vector3 FirstPipe{0.92f, 1, 10}, SecondPipe{0.78f, 1, 10}, WhereCut{-10, 1, 0};
constexpr float WithoutCutting = 300;                      // seconds after which a child is reminded how
// More cuts on record than this count as knowing how, however long ago the last one was.
constexpr int CutsWell = 100;

// ---- levels -------------------------------------------------------------------------------------------------
PreSchool::PuzzleDataManager* ScPuzzle::Levels() { return ProfileContextManager::Instance ? ProfileContextManager::Instance->PuzzleDataManager.get() : nullptr; }
// Searches page by page and returns the first entry with this file name. A level in none of the
// categories gives an empty category with page 0 and index 0, so only the missing name tells it
// from the very first place.
ScPuzzle::Place ScPuzzle::PlaceOf(const std::string& level)
{
    auto pages = Levels() ? Levels()->ComputeLCategorie() : std::vector<Puzzle::Category>();
    for (size_t page = 0; page < pages.size(); ++page)
        for (size_t i = 0; i < pages[page].m_LOnePuzzle.size(); ++i)
            if (auto& entry = pages[page].m_LOnePuzzle[i]; entry && entry->m_Filename == level) return {pages[page].m_Name, int(page), int(i)};
    return {};
}
// Fills the statics that a load reads, but loads no puzzle itself. The drawing lies beside its
// pattern: level cat in directory farm gives Puzzle/farm/cat and Puzzle/farm/catReal.
void ScPuzzle::Choose(const std::string& level)
{
    auto row = Levels() ? Levels()->GetDataInfoFromLevelName(level) : nullptr;
    auto path = row ? "Puzzle/" + row->m_PzLPto->m_Directory + "/" + level : "";
    PuzzleName = level;
    m_PuzzleToCompute = Content::Load<Picture>(path);
    m_PuzzleReal = Content::Load<Picture>(path + "Real");
}
// Falls back in steps: the level played last if the data still knows it, then the first puzzle of
// the list's current category, then the first data row. Without any rows it returns early and the
// statics keep what they hold.
void ScPuzzle::LoadLastPuzzlePlayed()
{
    auto* status = ProfileContextManager::Status();
    auto last = status ? status->LastPuzzlePlayed() : "";
    if (!Levels() || Levels()->m_LPDI.empty()) return;
    if (!Levels()->GetDataInfoFromLevelName(last)) last = m_BTLP ? m_BTLP->GetCurrentCatFirstPuzzle() : "";
    Choose(last.empty() ? Levels()->m_LPDI[0]->m_PzLPto->m_Filename : last);
}
void ScPuzzle::StartLevel(const std::string& level)
{
    // Has to come before LoadPuzzle, which in editor mode would skip the template and go straight
    // to the picture.
    m_EditorMode = false;
    Choose(level);
    LoadPuzzle();
    // Comes last because it reports the name of the puzzle that was just loaded, and does nothing
    // if none was.
    SendStartLevelAnalytics();
}

// ---- the scene's life -----------------------------------------------------------------------------------------
void ScPuzzle::Created()
{
    Instance = this;
    ILevelMode::Instance = this;
    appInfoManager = Services().TryGet<App::AppInfoManager>();
    // The hook goes through Instance instead of capturing this object, so a call does nothing
    // while there is no scene or no puzzle.
    Neighbours::PiecesInputResponsive = [](bool on) { if (Instance && Instance->m_Pzl) Instance->m_Pzl->PiecesInputResponsive(on); };
}
void ScPuzzle::Start()
{
    if (auto& context = ProfileContextManager::Instance) {
        if (!m_BTLP) context->PuzzleDataManager = std::make_shared<PreSchool::PuzzleDataManager>();        // else the list has made it
        // Needed before the first load: without storage Restore brings nothing back and no puzzle
        // state is written.
        storage = context->ProfileStorage;
    }
    if (!m_EditorMode) LoadLastPuzzlePlayed();
    if (m_floorCollider) initialFloorY = m_floorCollider->object().LocalPosition().y;
    actionManager.Start();
    if (m_Pzl) {                                           // placed there by a designer
        // Only the name is taken over, in place of the level chosen above. Clearing m_Pzl
        // afterwards keeps LoadPuzzle from storing the placed puzzle as if it had been played.
        PuzzleName = m_Pzl->object().Name();
        Destroy(&m_Pzl->object());
        m_Pzl = nullptr;
    }
    ActiveToolBox(false);
    LoadPuzzle();
    if (appInfoManager) appInfoManager->SetHasOpenScenePuzzle(true);
}
void ScPuzzle::Dispose()
{
    // Must run while m_Pzl and its name can still be read. The statics outlive the scene, so they
    // are emptied after it and the pictures can be let go.
    SavePuzzleProgression(m_Pzl.get(), false);
    PuzzleName = "";
    m_PuzzleToCompute = m_PuzzleReal = nullptr;
    m_PuzzleConf = nullptr;
}
void ScPuzzle::Frame()
{
    SaveWhatIsFilled();
    if (m_Pzl && m_Pzl->Finished()) {
        // The flag is exchanged before it is tested, so Win runs in the first finished frame only,
        // until LoadPuzzle clears the flag. ComeToNextLevel below is asked in each finished frame.
        if (!std::exchange(m_WinEffectStarted, true)) Win();
        if (m_Wineffect) m_Wineffect->object().SetRotation(m_Wineffect->object().Rotation() + Vector3{0, 0, FrameDuration() * 3});
        ComeToNextLevel();
    }
    actionManager.Update();
}
void ScPuzzle::LateFrame()                                 // the picture has taken who was let go at a piece
{
    constexpr float asItIsLetGo = 0.35f;                   // not one that falls out of the picture
    for (auto* rod : WorldContent::All<BT_TetriBlock_Item>()) RlEat::EatFromHead(*rod, asItIsLetGo);
}
void ScPuzzle::ActiveToolBox(bool shown) { for (auto& toolbox : {m_Tlbx, m_Tlbx2}) if (toolbox) toolbox->ActiveToolBox(shown); }
void ScPuzzle::DestroyAllNums() { for (auto* item : FindAll<BT_Generic_Item>()) item->DestroyAllChain(); }
void ScPuzzle::CurtainFalls()
{
    if (m_WtLMgr) m_WtLMgr->Hide(true);
    if (m_Pzl && !m_Pzl->Finished()) m_Pzl->PiecesInputResponsive(false);
    ActiveToolBox(false);
}
void ScPuzzle::CurtainRises()
{
    if (m_WtLMgr) m_WtLMgr->Hide(false);
    // While a number is to be written the pieces stay unresponsive; ComputeBonus of WriteLetterMgr
    // gives them back when the writing is over.
    if (!m_Pzl || m_Pzl->Finished() || (m_WtLMgr && m_WtLMgr->Asks())) return;
    m_Pzl->PiecesInputResponsive(true);
    ActiveToolBox(true);
    // Last, because the tutorial may switch the pieces off again.
    LoadTutoSlice();
}
// Sets a moment half a second ahead. LoadPuzzle and a pulled curtain put it back to 0, so a time
// left from an earlier win does not outlast it.
void ScPuzzle::CoinsAreIn() { canShowLevelListAt = Now() + 0.5f; }

// ---- loading a level --------------------------------------------------------------------------------------------
void ScPuzzle::LoadPuzzle()
{
    actionManager.ToTheEnd();                              // a win that is still celebrated pays now
    if (coinManager) coinManager->GetAll();
    else if (m_MenuPzl && m_CoinPrefab) coinManager = std::make_unique<CoinManager>(m_CoinPrefab, m_MenuPzl.get());
    DestroyAllNums();
    canShowLevelListAt = 0;
    if (AnimMozzleWin::Instance) AnimMozzleWin::Instance->CleatAnim();
    if (m_Pzl) {
        // Stored before the object goes and before m_WinEffectStarted is cleared further down,
        // since that flag decides whether the old puzzle counts as won.
        SavePuzzleProgression(m_Pzl.get(), true);
        Destroy(&m_Pzl->object());
        m_Pzl = nullptr;
    }
    // A designer's level skips the template; otherwise the picture is the fallback when the name
    // has no template. If neither yields a puzzle, m_Pzl stays empty and the load ends on the next
    // line.
    if ((m_EditorMode || !InitFromPuzzleName()) && m_PuzzleToCompute) InitFromPuzzleTexture();
    if (!m_Pzl) return;
    // Only after a puzzle exists, so that a level that could not be loaded is not noted as the
    // last one played.
    RememberLevel();
    if (m_Wineffect) m_Wineffect->object().SetActive(false);
    m_WinEffectStarted = false;
    ActiveToolBox(true);
    m_CamFit = true;
    // Set after the Init calls, whose Configure may have put 8.5 here: in play the limit is 50
    // whatever the record says.
    maxCamSize = 50;
    Setup();
    // Before the managers get the puzzle: WriteLetterMgr subscribes to filled pieces in SetPuzzle,
    // so pieces brought back from storage are not counted as newly filled.
    Restore();
    if (m_BonusMgr) m_BonusMgr->SetPuzzle(m_Pzl.get());
    if (m_WtLMgr) m_WtLMgr->SetPuzzle(m_Pzl.get());
    if (!m_ShadowPzl || !m_Cam) return;
    // The shadow takes 80 percent of the picture's width: 8 under a picture 10 wide.
    m_ShadowPzl->SetWidth(m_Pzl->ComputeBoundPuzzle().Size().x * 0.8f);
    m_ShadowPzl->object().SetPosition({m_Cam->object().Position().x, 1, 40});
    m_ShadowPzl->SetHauteurBase(1.2f);
    m_ShadowPzl->SetAlpha(0.8f);
}
// Builds the level from its template. The record is read from a text named after the level, or
// else made up here with the same tool in both pipes, forced to 1 and 5. A missing template
// returns false before anything is copied or configured, which leaves the caller free to cut the
// picture.
bool ScPuzzle::InitFromPuzzleName()
{
    auto config = std::make_shared<ScPuzzleConfig>();
    if (auto text = Content::Load<TextAsset>("PuzzleConfig/" + PuzzleName)) *config = FromJson<ScPuzzleConfig>(text->text, JsonForm::Typed);
    else {
        config->PuzzlePos = WhereCut;
        config->PuzzleName = PuzzleName;
        for (auto* pipe : {&config->Tlbx, &config->Tlbx2}) pipe->LTool.emplace_back("RodFaceUSpecific");
        config->Tlbx.ForcedValue = 1;
        config->Tlbx2.ForcedValue = 5;
    }
    // The record's own name is used, not the level's, so a stored record can point a level at a
    // template of another name.
    auto made = Content::Load<Template>("PuzzlePrefab/" + config->PuzzleName);
    if (!made) return false;
    m_Pzl = Copy(made, config->PuzzlePos)->Get<Puzzle_>();
    m_Pzl->object().SetName(WithoutClone(m_Pzl->object().Name()));     // it keys what is saved
    // Not before m_Pzl is set, as DealDisplayTypes inside it needs the pieces.
    Configure(config);
    return true;
}
// Cuts the level out of its pattern. The record is the designer's in editor mode, else the one
// stored for the level, else a default one.
void ScPuzzle::InitFromPuzzleTexture()
{
    auto config = m_EditorMode ? m_PuzzleConf : nullptr;
    if (!config && Levels()) config = Levels()->GetPuzzleConfig(PuzzleName);
    if (!config) config = std::make_shared<ScPuzzleConfig>();
    // The record is shared, not copied, so these values also reach whoever else holds it. They
    // replace what it said about name, pipe anchors and position.
    config->PuzzleName = PuzzleName;
    config->Tlbx.GUIAnchor = FirstPipe;
    config->Tlbx2.GUIAnchor = SecondPipe;
    config->PuzzlePos = WhereCut;
    auto& cutter = *m_PzlCreator;
    cutter.m_Patron = m_PuzzleToCompute;
    cutter.m_PatronReal = m_PuzzleReal;
    // Without a MaxSize the limit is 19, the same top value that ValueDisplayer shows. Fractions
    // are dropped: 12.7 gives 12.
    cutter.m_MaxRodSize = config->MaxSize > 0 ? Truncate(config->MaxSize) : 19;
    cutter.m_Pipe1Value = config->Tlbx.ForcedValue;
    cutter.m_Pipe2Value = config->Tlbx2.ForcedValue;
    // The condition is the whole of the or: areas are cut if the record asks for them or if there
    // is a real drawing to reveal, and ComputePatron is left for a pattern with neither.
    m_Pzl = config->Area || m_PuzzleReal ? cutter.ComputeNumberPerArea() : cutter.ComputePatron();
    Configure(config);
    // A designer's record serves one load. Unless it is set again, the next load takes the level's
    // stored record or a default.
    m_PuzzleConf = nullptr;
}
void ScPuzzle::Restore()
{
    m_Filled = 0;
    auto key = "Puzzle/" + m_Pzl->object().Name();
    // A level has no key when it was never stored or when it was won, since winning deletes the
    // key; it then starts empty.
    if (!storage || !storage->HasKey(key)) return;
    m_Pzl->Configure(AccountServices::Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<PuzzleConfig>(*storage, key));
    // Matches the restored state so that SaveWhatIsFilled sees no change in the first frame: 20
    // pieces with 13 still free give 7.
    m_Filled = int(m_Pzl->LPieces().size() - m_Pzl->GetFreePiece().size());
}

// ---- its record ---------------------------------------------------------------------------------------------------
void ScPuzzle::Configure(const std::shared_ptr<IConfig>& record)
{
    auto config = std::dynamic_pointer_cast<ScPuzzleConfig>(record);
    if (!config) return;
    if (m_Cam) {
        m_Cam->size = config->CamSize;
        m_Cam->object().SetPosition(config->CamPos);
    }
    // The record holds both pipes by value, so each pipe is handed a copy of its own.
    if (m_Tlbx) m_Tlbx->Configure(std::make_shared<ToolBoxConfig>(config->Tlbx));
    if (m_Tlbx2) m_Tlbx2->Configure(std::make_shared<ToolBoxConfig>(config->Tlbx2));
    DealDisplayTypes(*config);
    maxCamSize = config->CamFit ? 50 : 8.5f;
    if (m_PzlCreator) m_PzlCreator->m_MaxRodSize = config->MaxSize > 0 ? Truncate(config->MaxSize) : 19;
    MaxSlotSize = config->MaxSize;
}
void ScPuzzle::DealDisplayTypes(const ScPuzzleConfig& config)
{
    if (!m_Pzl) return;
    using enum PuzzlePiece::DisplayType;
    auto left = m_Pzl->LPieces();
    float all = float(left.size());
    const std::pair<PuzzlePiece::DisplayType, float> shares[] = {
        {Value, config.WrittenNmbr}, {Face, config.FaceNmbr}, {ValueColor, config.ColoredNmbr}, {PtValue, config.PtNmbr}, {Fish, config.FishNmbr}, {PtFace, config.PtFace}};
    for (auto& [type, share] : shares)
        for (int n = std::min(int(all), Ceil(share * all)); n > 0 && !left.empty(); --n) {
            auto drawn = left.begin() + Random::Shared().Int(0, int(left.size()));
            (*drawn)->SetDisplayType(type);
            left.erase(drawn);
        }
}
std::shared_ptr<IConfig> ScPuzzle::GetConfig() const
{
    auto config = std::make_shared<ScPuzzleConfig>();
    if (m_Cam) {
        config->CamPos = m_Cam->object().Position();
        config->CamSize = m_Cam->size;
    }
    if (m_Pzl) {
        config->PuzzlePos = m_Pzl->object().Position();
        config->PuzzleName = m_Pzl->object().Name();
    }
    // The cast relies on a pipe's GetConfig returning a ToolBoxConfig; the result is copied into
    // the record.
    if (m_Tlbx) config->Tlbx = static_cast<ToolBoxConfig&>(*m_Tlbx->GetConfig());
    if (m_Tlbx2) config->Tlbx2 = static_cast<ToolBoxConfig&>(*m_Tlbx2->GetConfig());
    config->CamFit = m_CamFit;
    config->WrittenNmbr = WrittenNbr;
    config->FaceNmbr = FaceNbr;
    config->ColoredNmbr = ColoredNbr;
    config->PtNmbr = PtValueNbr;
    config->FishNmbr = FishNbr;
    config->MaxSize = MaxSlotSize;
    return config;
}

// ---- what is remembered ---------------------------------------------------------------------------------------------
void ScPuzzle::RememberLevel()
{
    auto* status = ProfileContextManager::Status();
    if (!status) return;
    status->SetLastPuzzlePlayed(PuzzleName);
    // A level that the list does not contain sets page 0.
    status->SetPuzzleMenuCurrentCategory(PlaceOf(PuzzleName).page);
    status->StartPuzzle();
}
void ScPuzzle::SendStartLevelAnalytics()
{
    if (!m_Pzl) return;
    RememberLevel();
    auto place = PlaceOf(PuzzleName);
    if (auto* reports = ProfileContextManager::Reports()) reports->EnterALevel("Puzzle", place.category, m_Pzl->object().Name(), place.index, place.page);
    if (auto* status = ProfileContextManager::Status()) status->SetMaxMoneyAtStartLevel("MaxMoneyAtFirstLevel_Puzzle", place.page, place.index, status->MaxMoneyEver());
}
// Stores a puzzle's state or, once its win has started, deletes it so that the level begins anew
// next time. The profile's status is saved first, even when there is no puzzle. The list is told
// in both cases, but redraws its category only on request.
void ScPuzzle::SavePuzzleProgression(Puzzle_* puzzle, bool refreshMenu)
{
    if (auto* status = ProfileContextManager::Status()) status->Save();
    if (!puzzle || !storage) return;
    auto key = "Puzzle/" + puzzle->object().Name();
    bool isWon = puzzle->Finished() && m_WinEffectStarted;             // what stars finish behind the curtain will be, once it is seen
    if (!isWon) storage->Set(key, puzzle->GetConfig());
    else if (storage->HasKey(key)) storage->DeleteKey(key);
    if (!m_BTLP) return;
    // Begun means that at least one piece is filled: 19 free out of 20 count, 20 out of 20 do not.
    m_BTLP->ComputeStatus(puzzle->object().Name(), isWon, puzzle->GetFreePiece().size() < puzzle->LPieces().size());
    if (refreshMenu) m_BTLP->RefreshCurrentCat();
}
// At once, also for pieces that stars fill: the app may be killed in the background
void ScPuzzle::SaveWhatIsFilled()
{
    if (!m_Pzl || m_Pzl->Finished()) return;
    int filled = int(m_Pzl->LPieces().size() - m_Pzl->GetFreePiece().size());
    // Runs each frame but writes only when the count has changed: going from 7 to 8 saves once,
    // and the frames after it find 8 equal to 8.
    if (std::exchange(m_Filled, filled) != filled) SavePuzzleProgression(m_Pzl.get(), false);
}

// ---- how to cut --------------------------------------------------------------------------------------------------------
void ScPuzzle::LoadTutoSlice()
{
    auto* status = ProfileContextManager::Status();
    auto* cuts = status ? dynamic_cast<Progression::KnowledgeValueI*>(status->GetKnowledge("Slice")) : nullptr;
    // Either is enough: a cut within the last 300 seconds, or more than 100 cuts on record.
    bool knows = Now() - SliceManager::m_LastTimeSlice < WithoutCutting || (cuts && cuts->m_Value > CutsWell);
    // The search for a running TutoSlice keeps a second rise of the curtain from starting another
    // one on top.
    if (!m_Pzl || m_Pzl->IsComplete() || !m_Cam || knows || FindFirst<TutoSlice>()) return;
    auto pipes = FindAll<BT_ToolBox_Specific>();
    // A pipe forced to 1 is passed over, because the tutorial is given the value less one: 4 for a
    // pipe of 5, but 0 for a pipe of 1.
    auto pipe = std::ranges::find_if(pipes, [](auto* p) { return p->m_ForcedValue != 1; });
    if (pipe == pipes.end()) return;
    auto* rod = dynamic_cast<BT_TetriBlock_Item*>((*pipe)->Create((*pipe)->m_ForcedValue));
    if (!rod) return;
    // Only once there is a rod to cut, so that the early returns above leave the pieces playable.
    m_Pzl->PiecesInputResponsive(false);
    auto eye = m_Cam->object().Position();
    // Starts twice the camera's size above its centre: at y 14 for size 7 with the eye at y 0.
    rod->object().SetPosition({eye.x, eye.y + 2 * m_Cam->size, 0});
    rod->InitRules();
    Copy(Content::Load<Template>("Prefab/TutoSlice"), Vector3{})->Get<TutoSlice>()->SetNum(rod, (*pipe)->m_ForcedValue - 1);
}
DESCRIBE(ScPuzzle, Component, IConfigurable)
{
    FIELDS(m_BonusMgr, m_WtLMgr, m_DrawLetter, m_WallLeft, m_WallRight, m_FlecheUP, m_FlecheDOWN, m_FlecheLEFT, m_FlecheRIGHT, m_PzlCreator, m_MenuPzl, m_BTLP, m_CoinPrefab, m_NumLeft, m_NumRight)
    FIELDS(m_ShadowPzl, m_ParticleBonus, m_Cam, m_Pzl, m_Tlbx, m_Tlbx2, m_floorCollider, m_AutoFit, m_Wineffect)
    METHOD(StartLevel)
}
}
