/*
 * Turns reaching the flag into stars and keeps the result. StartStateWIn rates what was caught,
 * writes a better result into the level's code of four digits, one for each difficulty, then
 * unlocks or saves and starts the celebration. What was won before is read first, so that the end
 * can compare.
 */
#include "modes/runner/character/NewPerso.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/AnimMozzleWin.h"
#include "hub/list/BT_ListPuzzle.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/RunnerWinAnim.h"
#include "modes/runner/SelectDifficulty.h"
#include "shell/ProfileContextManager.h"

// The flag: what the stars are worth, and what is kept of them
namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_ListPuzzle;

int NewPerso::GetNbStarWin() const
{
    // Comes first also for a level whose maximum is 0: it gives 3 here instead of dividing by 0
    // below.
    if (m_Bonus == GetMaxBonus()) return 3;
    float share = float(m_Bonus) / float(GetMaxBonus());
    return share > Threshold2 ? 2 : share > Threshold1 ? 1 : 0;
}
static std::string CodeText(int code)
{
    auto text = std::to_string(code);
    // Digits 0 to 3 are stars and 9 counts as none; a number of another form is read as 9999.
    bool isCode = text.size() == 4 && std::ranges::all_of(text, [](char c) { return (c >= '0' && c <= '3') || c == '9'; });
    return isCode ? text : "9999";
}
int NewPerso::GetNbrStarFromStarCode(int code, int difficulty)
{
    char digit = difficulty >= 0 && difficulty < 4 ? CodeText(code)[size_t(difficulty)] : '9';
    return digit == '9' ? 0 : digit - '0';
}
int NewPerso::SetNbrStarToStarCode(int code, int difficulty, int stars)
{
    auto text = CodeText(code);
    if (difficulty >= 0 && difficulty < 4) text[size_t(difficulty)] = std::to_string(stars)[0];
    return std::stoi(text);
}
void NewPerso::StartStateWIn()
{
    auto& levels = *RunnerLevelGenerator::Instance;
    auto status = levels.m_CurrentStatus;
    auto* list = BT_ListPuzzle::Inst.get();
    int difficulty = SelectDifficulty::m_DifficultyLevel;
    std::string level = status ? status->m_Filename : "";
    if (list && status && list->GetCatIndex(level) >= 0) list->SetCategorie(list->GetCatIndex(level), false);      // rows and columns are those of the page shown
    // Taken before the status changes below, to be compared with what is won after it.
    auto before = list ? list->WonWith(level) : BT_ListPuzzle::Won();

    SoundMgr::PlaySoundOnCam("Sound/tuyauOk", 0.4f);
    if (auto& cheer = AnimMozzleWin::Instance) cheer->ComputeEndAction();
    // From here Step does nothing, and PhysicsStep doesn't start the win again.
    m_State = State::Win;
    m_DurationOfANewJump = 0;
    auto flag = GetPosFlag();
    Effect(FireWorks, {flag.x - 3, flag.y + 4.3f, object().Position().z - 5});        // round its cloth
    if (auto* profile = ProfileContextManager::Status()) {
        profile->WinRunner(difficulty, int(m_InputStyle));
        profile->Save();
    }
    int stars = GetNbStarWin();
    if (status) {
        status->m_State = Progression::LevelStatus::State::Done;
        // A weaker run leaves the old digit alone; 3 stars at difficulty 1 turn 9299 into 9399.
        if (GetNbrStarFromStarCode(status->m_NbrStars, difficulty) < stars) status->m_NbrStars = SetNbrStarToStarCode(status->m_NbrStars, difficulty, stars);
    }
    if (list && status) {
        // Without a star nothing is unlocked, and the list is just saved.
        if (stars >= 1 && levels.m_CurrentPto) list->UnlockXNextLevel(level, levels.m_CurrentPto->m_GainLevel);
        else list->Save();
    }
    object().SetActive(false);
    if (auto& win = RunnerWinAnim::Instance) win->Begin(list && !before.page && list->WonWith(level).page);
    if (list && status) list->Celebrate(level, before, true);
    if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();
}
}
