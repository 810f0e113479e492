/*
 * Turns a level chosen on the curtain, or the next row of the progression table, into a scene that
 * can be played. LoadCSV reads the level's picture into an RN_Level; Load then clears the old
 * scene, hangs objects and flag under a new m_Root, draws the walls and sets the camera. ReLoad
 * and CurtainRises go through the same Load with m_Current. m_CurrentPto holds the record last
 * loaded, and LoadNext, LoadedLevel and the analytics start from it, so it changes only when a
 * level has passed the checks.
 */
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "creatures/designs/DesignFactories.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "hub/AnimMozzleWin.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/RunnerControls.h"
#include "modes/runner/RunnerTutorials.h"
#include "modes/runner/RunnerWinAnim.h"
#include "modes/runner/ScRunner.h"
#include "modes/runner/SelectDifficulty.h"
#include "modes/shared/Rehearsal.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;
RESETS(RunnerLevelGenerator::Instance)

void RunnerLevelGenerator::Created()
{
    Instance = this;
    ILevelMode::Instance = this;
    // Looks at Instance at each call instead of fixing an answer now.
    AnimMozzleWin::RunnerRuns = [] { return bool(Instance); };
    m_CoinManager = std::make_unique<Menus::CoinManager>(m_CoinPrefab, m_MenuP.get());
}
// Set anew in each frame, so a change of difficulty shows without anyone reporting it.
void RunnerLevelGenerator::Frame() { if (m_PictoDifficulty) m_PictoDifficulty->material = StarMaterial(); }
template<class T> static std::shared_ptr<T> AtDifficulty(const std::vector<std::shared_ptr<T>>& all)
{
    // With three entries, difficulty 2 takes the last and 3 gives null. A negative one becomes a
    // huge size_t and gives null too.
    auto i = size_t(SelectDifficulty::m_DifficultyLevel);
    return i < all.size() ? all[i] : nullptr;
}
std::shared_ptr<Material> RunnerLevelGenerator::StarMaterial() const { return AtDifficulty(m_LMatStar); }

// ---- a level is chosen ----------------------------------------------------------------------------------------
std::shared_ptr<Picture> RunnerLevelGenerator::LevelPicture(const LevelPto& p) { return Content::Load<Picture>("Runner/CSV/" + p.m_Directory + "/" + p.m_Filename); }
// Remembered only once it stands: one that can't be built would come back at every visit
void RunnerLevelGenerator::LoadCSV(std::shared_ptr<LevelPto> p, std::shared_ptr<LevelStatus> PzSt)
{
    auto picture = p ? LevelPicture(*p) : nullptr;
    if (!picture) throw Failure("there is no runner's level " + (p ? p->m_Filename : ""));
    auto level = RunnerLevelBank::CreateLevelFromTexture(picture);
    // Load makes the same check, but by then m_CurrentPto would already name the failing level.
    // Thrown here, the former level stays current.
    if (level->m_PosFlag.x <= 0) throw Failure("the runner's level " + p->m_Filename + " has no flag");
    m_CurrentPto = p;
    m_CurrentStatus = std::move(PzSt);
    auto* list = BT_ListPuzzle::Inst.get();
    if (auto& scene = ScRunner::Instance) scene->SetDecors(list ? list->GetCatIndex(p->m_Filename) : 0);
    Load(level);
    // Comes after Load, so a level whose building throws isn't stored as the last played.
    if (auto* profile = ProfileContextManager::Status()) profile->SetLastRunnerPlayed(p->m_Filename);
}
void RunnerLevelGenerator::LoadNext()
{
    auto* context = ProfileContextManager::Instance.get();
    if (!context) return;
    using PreSchool::PuzzleDataManager;
    auto table = std::make_shared<PuzzleDataManager>();
    table->m_LPDI.clear();                                 // a scene of another name reads another game's
    table->Read(PuzzleDataManager::RUNNER_LEVEL_PROGRESSION_CSV_PATH, Content::Load<TextAsset>(PuzzleDataManager::RUNNER_LEVEL_PROGRESSION_CSV_PATH)->text);
    // BaseSpeed looks for the level's row in the context's table, so this must be in place before
    // LoadCSV.
    context->PuzzleDataManager = table;
    auto& rows = table->m_LPDI;
    // With a level loaded this finds its row and the next line steps past it; with none it resumes
    // at the last played one itself. Behind the last row, or when the name is unknown, it begins
    // at the first. With rows A, B, C: after C comes A, and a fresh start with B last played loads
    // B.
    auto now = std::ranges::find(rows, m_CurrentPto ? m_CurrentPto->m_Filename : context->ProfileStatusManager->LastRunnerPlayed(), [](auto& row) { return row->m_PzLPto->m_Filename; });
    if (now != rows.end() && m_CurrentPto) ++now;
    if (now == rows.end()) now = rows.begin();
    LoadCSV((*now)->m_PzLPto, nullptr);
}
static float BaseSpeed(const RN_Level& level)
{
    auto* context = ProfileContextManager::Instance.get();
    auto table = context ? context->PuzzleDataManager : nullptr;
    // The row is found by the name of the level's picture. Without context, table, picture or row
    // the speed is 4.
    auto row = table && level.m_TexLevel ? table->GetPuzzleConfig(level.m_TexLevel->name) : nullptr;
    return row ? row->m_Speed : 4;                         // a developer's own level has none
}
void RunnerLevelGenerator::Load(std::shared_ptr<RN_Level> level)
{
    if (level->m_PosFlag.x <= 0) throw Failure("a runner's level without a flag can't be played");
    // Cleared by every Load that gets this far, so RestartIfNeeded does nothing more until it is
    // set again.
    WaitingforStart = false;
    // A row's speed of 4 and a coefficient of 0.5 put 2 on the slider.
    if (auto& speed = RN_SliderSpeed::Instance; speed && speed->m_Slider) speed->m_Slider->SetValue(BaseSpeed(*level) * SelectDifficulty::Getcoeff());
    SelectDifficulty::OnLaunchLevel();
    if (m_StarGUI) m_StarGUI->material = m_MatYellowStar;
    auto* perso = NewPerso::Instance.get();
    if (perso) perso->object().SetActive(true);
    Clear();
    if (auto* profile = ProfileContextManager::Status()) {
        if (BT_ListPuzzle::Inst) profile->SetRunnerMenuCurrentCategory(BT_ListPuzzle::Inst->m_CurrentCategorie);
        // FirstLevelLoaded is set only further down, so the first level this generator builds
        // skips StartRunner and Save. Later loads reach them, reloads included.
        if (FirstLevelLoaded) {
            profile->StartRunner();
            profile->Save();
        }
    }
    // CreateWallDecor, CreateAFlag, GetTop and GetFloor read m_Current, so it has to be set before
    // they run. ReLoad passes a copy of the same pointer, so the move merely gives it back.
    m_Current = std::move(level);
    FirstLevelLoaded = true;
    for (auto& record : m_Current->m_LConf) Place(record);
    CreateWallDecor();
    CreateAFlag();
    if (perso) perso->m_Level = m_Current;
    PlaceCamera();
    if (auto& rehearsal = Rehearsal::Instance) rehearsal->Begin();
}
void RunnerLevelGenerator::Clear()
{
    if (m_Root) {
        m_Root->SetActive(false);                          // until the frame ends both stand there: nobody may bump into the old one
        Destroy(m_Root);
    }
    // Must be there before Place and CreateAFlag, which hang their objects under it; the next
    // Clear then removes them all at once.
    m_Root = new SceneObject("MAP");
    if (auto& perso = NewPerso::Instance) perso->Restart();
    if (auto& win = RunnerWinAnim::Instance) win->Close();
    RN_Keyboard::m_LastClickTime = Now();
    TutoClicKeyboard::m_NbClic = 0;
    if (auto& cheer = AnimMozzleWin::Instance) cheer->Kill();
}

// ---- built --------------------------------------------------------------------------------------------------------
void RunnerLevelGenerator::Place(const std::shared_ptr<IConfig>& record) const
{
    auto* thing = FactoryPrefabGo().FindOrInstantiate(record);
    thing->SetParent(m_Root.get());
    // Only things with "Bonus" in their name get the yellow material, and only if they have a
    // child "stars" with a renderer.
    if (thing->Name().find("Bonus") == std::string::npos) return;
    auto* cushion = thing->Child("stars");
    if (auto* drawn = cushion ? cushion->Get<Renderer>() : nullptr) drawn->material = m_MatYellowStar;
}
void RunnerLevelGenerator::CreateWallDecor()
{
    std::vector<Vector3> cells, shadows;
    // The height of the picture's top row: with m_LevelBottom 0 and a picture 12 high it is 11.
    float ceiling = float(m_Current->m_LevelBottom + (m_Current->m_TexLevel ? m_Current->m_TexLevel->Height() : 0) - 1);
    for (auto& wall : m_Current->m_LWallConf) {
        // A wall that reaches the top row hangs from above and is drawn 6 cells longer, unless it
        // starts just one below that row. With the ceiling at 11, a wall at 8 of height 3 hangs
        // (11 > 10.4) and fills 9 to 17; one at 10 of height 1 doesn't, and its only cell, 11, is
        // skipped below.
        bool isLowest = true, hangs = wall->m_PosY + wall->m_Height > ceiling - 0.6f && !(wall->m_PosY + 1 == ceiling);
        for (int k = 0; float(k) < wall->m_Height + (hangs ? 6 : 0); ++k) {        // out of the view, however high that is
            float y = wall->m_PosY + float(k) + 1;
            if (y <= 0.51f || (y == ceiling && !hangs)) continue;
            cells.push_back({wall->m_PosX, y, 1});
            // Only the first cell that is kept casts a shadow. For a wall starting at -1, cell 0
            // is skipped and the shadow lies at 1.
            if (std::exchange(isLowest, false)) shadows.push_back(cells.back());
        }
    }
    for (auto& item : m_Current->m_LBonusConf) shadows.push_back({item->m_PosX, item->m_PosY, 0});
    // Both are made once and kept from level to level; CreateMesh gets the new cells each time.
    if (!m_LevelDecor) m_LevelDecor = std::make_unique<RN_LevelDecor>();
    if (!m_LevelShadow) m_LevelShadow = std::make_unique<RN_LevelShadow>();
    m_LevelDecor->CreateMesh(cells, m_Current->m_TexLevel);
    m_LevelShadow->CreateMesh(shadows);
}
void RunnerLevelGenerator::CreateAFlag() const
{
    auto at = m_Current->m_PosFlag;
    Copy(Content::Load<Template>("Prefab/RN_Flag"), {at.x, at.y, -5}, {}, m_Root.get());
}
void RunnerLevelGenerator::PlaceCamera() const
{
    auto* perso = NewPerso::Instance.get();
    auto* follower = CamFollow::Instance.get();
    if (!perso || !follower) return;
    // The heights at column 5 are set outright, before AutoZoom and Refresh run, so nothing of the
    // former level remains in them.
    perso->smoothedHeight = GetTop(5);
    perso->smoothedFloor = float(GetFloor(5));
    perso->AutoZoom(0);
    Camera::Main()->size = follower->ZoomState;
    follower->Refresh();
}
void RunnerLevelGenerator::SendStartLevelAnalytics()
{
    auto* list = BT_ListPuzzle::Inst.get();
    // Load doesn't come here, so ReLoad and LoadNext send nothing; StartLevel does, once LoadCSV
    // has set m_CurrentPto.
    if (!list || !m_CurrentPto) return;
    auto& name = m_CurrentPto->m_Filename;
    int index = list->GetIndex(name), category = list->m_CurrentCategorie;
    if (auto* reports = ProfileContextManager::Reports()) reports->EnterALevel("Runner", BT_ListPuzzle::GetCurrentCategorieName(), name, index, category);
    if (auto* profile = ProfileContextManager::Status()) profile->SetMaxMoneyAtStartLevel("MaxMoneyAtFirstLevel_Runner", category, index, profile->MaxMoneyEver());
}

// ---- what the curtain asks -------------------------------------------------------------------------------------------
void RunnerLevelGenerator::StartLevel(const std::string& level)
{
    // Needs a living list: unlike LoadCSV, this doesn't do without one.
    auto& list = *BT_ListPuzzle::Inst;
    LoadCSV(list.GetPto(level), list.GetStatus(level));
    SendStartLevelAnalytics();
}
int RunnerLevelGenerator::Stars(const LevelStatus& status) const { return NewPerso::GetNbrStarFromStarCode(status.m_NbrStars, SelectDifficulty::m_DifficultyLevel); }
std::shared_ptr<Picture> RunnerLevelGenerator::StarPicture() const { return AtDifficulty(m_LSpriteStar); }
bool RunnerLevelGenerator::WinAnimationPlays() const { return RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying; }
void RunnerLevelGenerator::CurtainRises()
{
    RestartIfNeeded();
    if (WinAnimationPlays()) ReLoad();                     // won, and nothing else chosen: once more
}
void RunnerLevelGenerator::Covered(bool covered)
{
    if (auto& perso = NewPerso::Instance) perso->m_Pause = covered;
    if (covered) SelectDifficulty::OnTiretteOpen();
    else SelectDifficulty::OnTiretteClose();
}
// Moves the last click along with the clock, so time behind the curtain doesn't count as time
// without a click.
void RunnerLevelGenerator::WhileCovered() { RN_Keyboard::m_LastClickTime = Now(); }
bool RunnerLevelGenerator::HasUnderCurtain() const { return bool(SousTirette::Instance); }
// Without a SousTirette the Action is empty; HasUnderCurtain tells that beforehand.
Action RunnerLevelGenerator::ShowUnderCurtain() { return SousTirette::Instance ? SousTirette::Instance->Show() : nullptr; }
Action RunnerLevelGenerator::HideUnderCurtain() { return SousTirette::Instance ? SousTirette::Instance->Hide() : nullptr; }

DESCRIBE(RunnerLevelGenerator, Component) { FIELDS(m_LMatStar, m_MatYellowStar, m_LSpriteStar, m_StarGUI, m_PictoDifficulty, m_CoinPrefab, m_MenuP, WaitingforStart) }
}
