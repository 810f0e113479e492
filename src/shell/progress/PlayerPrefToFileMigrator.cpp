/*
 * Moves old saves from the device's preferences into save files: first the app's information, then
 * three preferences, then six slots. Each part looks for one marker key, builds its records, saves
 * the file and only then deletes old keys, so a failure before the save leaves the old data for
 * another try. The app's information and the preferences share one file, which is loaded before it
 * is added to. The migration runs while bindings are installed.
 */
#include "shell/progress/PlayerPrefToFileMigrator.h"
#include "engine/base/Format.h"
#include "engine/base/Preferences.h"
#include "engine/content/Json.h"
#include "shell/AppInfoManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/PuzzleConfig.h"
#include "shell/progress/StorageUtility.h"

namespace Veltrix::Duvorov::Storage {
using namespace Core::Progression;
using namespace Nimbal::Persistence;
using AccountServices::Storage::DataStorageManager;
using App::AppInfoManager;
using Core::PreSchool::PuzzleConfig;
static constexpr int Slots = 6;

// Keeps a failed step from stopping those after it: a standard exception is logged and goes no
// further.
static void Try(const std::string& what, const std::function<void()>& step)
{
    try { step(); } catch (const std::exception& e) { Log::Error("Old saves: " + what + " stays where it is: " + e.what()); }
}
// Loads what the file already holds before anything is added, or the second save into the app's
// file would lose what the first put there. A file that can't be read is refused here, before a
// save could replace it.
static std::shared_ptr<AccountServices::Storage::FileBaseStorageWithId> Open(const Files::Path& path, const std::string& id)
{
    auto file = std::make_shared<AccountServices::Storage::FileBaseStorageWithId>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), path), id);
    if (Files::Exists(path)) DataStorageManager::Load(*file, "PlayerPrefToFileMigrator: ");
    if (!file->CanBeWritten()) throw FileError("its file can't be read");
    return file;
}
void PlayerPrefToFileMigrator::TryMigrate()
{
    Try("the app's information", [&] { MigrateAppInfos(); });
    Try("the preferences", [&] { MigratePreferences(); });
    for (int i = 0; i < Slots; ++i) Try("slot " + std::to_string(i), [&] { MigrateSlot(std::to_string(i)); });
}
// An empty or absent text gives the fallback silently, "12" gives 12, and "abc" is logged and
// gives the fallback.
int PlayerPrefToFileMigrator::Number(const std::string& key, int other)
{
    auto text = old.GetString(key);
    int value = 0;
    if (text.empty() || ReadNumber(text, value)) return text.empty() ? other : value;
    Log::Error("Old saves: \"" + key + "\" is no number");
    return other;
}

// ---- the device -----------------------------------------------------------------------------------------------
void PlayerPrefToFileMigrator::MigrateAppInfos()
{
    // This key marks information still to be moved. It is deleted below with the others, so later
    // starts return here.
    if (!old.HasKey("AppInfos/FirstOpeningDate")) return;
    auto info = std::make_shared<AppInfoManager::AppInfo>();
    info->currentUserId = old.GetString("AppInfos/CurrentUserID");
    info->hasOpenScenePuzzle = old.GetString("AppInfos/HasOpenTheScenePuzzle") == "true";
    info->playSessionCount = Number("AppInfos/NbPlaySession", 0);
    // A list that can't be read costs only itself: the error is caught here and the rest still
    // moves.
    try { info->declaredAnalyticsStrings = FromJson<std::vector<std::string>>(old.GetString("AppInfos/LDeclaredString"), JsonForm::Typed); }
    catch (const JsonError& e) { Log::Error(std::string("Old saves: the declared pages can't be read: ") + e.what()); }
    AppInfoManager::ParseDate(old.GetString("AppInfos/FirstOpeningDate"));
    if (auto date = old.GetString("AppInfos/LastSyncDate"); !date.empty()) AppInfoManager::ParseDate(date);
    auto app = Open(StorageUtility::GetAppSavePath(), "app");
    app->Set(AppInfoManager::storageKey, info);
    // Must come before the deletions: if it throws, the old keys are all still there.
    app->Save();
    for (auto* key : {"Version_AppInfo", "FirstOpeningDate", "FirstOpeningVersion", "LastPlayerName", "MailOfParent", "CurrentUserID", "DeviceID", "HasOpenTheScenePuzzle", "LDeclaredString", "NbPlaySession", "LastSyncDate"})
        old.DeleteKey(std::string("AppInfos/") + key);
    Preferences::Flush();
}
void PlayerPrefToFileMigrator::MigratePreferences()
{
    // The language is the marker for all three preferences; without it the other two are not
    // looked at.
    if (!old.HasKey("CurrentLanguage")) return;
    static constexpr std::pair<const char*, const char*> preferences[] = {{"CurrentLanguage", "None"}, {"CurrentSubLanguage", "None"}, {"MusicVolume", "0.4"}};
    Log::Info("MigratePrefManager path:" + StorageUtility::GetAppSavePath().string());
    auto app = Open(StorageUtility::GetAppSavePath(), "app");
    // A preference that was never set is stored with its fallback, so a missing volume becomes
    // "0.4".
    for (auto& [key, other] : preferences) app->SetString(key, old.GetString(key, other));
    app->Save();
    for (auto& [key, other] : preferences) old.DeleteKey(key);
    Preferences::Flush();
}

// ---- the children -----------------------------------------------------------------------------------------------
// "[{file,state,in work,price,stars,seconds,game}, ...]": an incomplete last one does not count
static std::shared_ptr<LevelStatusCollection> LevelsFrom(const std::string& text)
{
    std::vector<std::string> pieces;
    // Cuts at brackets, braces and commas and drops empty pieces, so "},{" adds none.
    // "[{a,1,0,5,2,30,0}]" gives seven: level a, done, not in work, price 5, 2 stars, 30 seconds,
    // a puzzle.
    for (size_t from = 0, end; from < text.size(); from = end + 1) {
        end = std::min(text.find_first_of("[],{}", from), text.size());
        if (end > from) pieces.push_back(text.substr(from, end - from));
    }
    auto number = [](const std::string& piece, auto& value) { if (!ReadNumber(piece, value)) throw std::invalid_argument("a level's status holds no number where one was expected"); };
    // Checks the range before the cast, so no value outside the enum gets into a record. The
    // counts passed in, 4 states and 3 games, must follow the enums.
    auto choice = [&](const std::string& piece, auto& value, int count) {
        int i = 0;
        number(piece, i);
        if (i < 0 || i >= count) throw std::invalid_argument("a level's status is none that there is");
        value = std::decay_t<decltype(value)>(i);
    };
    auto levels = std::make_shared<LevelStatusCollection>();
    // Takes whole groups of seven: 16 pieces make two levels, and the last two pieces are left.
    for (size_t i = 0; i + 7 <= pieces.size(); i += 7) {
        auto level = std::make_shared<LevelStatus>();
        level->m_Filename = pieces[i];
        choice(pieces[i + 1], level->m_State, 4);
        level->m_IsWIP = pieces[i + 2] == "1";
        number(pieces[i + 3], level->m_CurrentPrice);
        number(pieces[i + 4], level->m_NbrStars);
        number(pieces[i + 5], level->m_TimeCount);
        choice(pieces[i + 6], level->m_GameType, 3);
        levels->levels.push_back(level);
    }
    return levels;
}
void PlayerPrefToFileMigrator::FillSlot(SaveFile& save, const std::string& slot)
{
    for (auto game : GameTypes) {
        // Turns today's key into the old one: the small l is cut off and a capital put in its
        // place, after the slot's number and two slashes.
        auto key = "Slot_" + slot + "//L" + LevelStatusKey(game).substr(1);
        // No Try here: a level list that can't be read throws through MigrateSlot before its save,
        // and the whole slot stays unmoved.
        if (old.HasKey(key)) save.Set(LevelStatusKey(game), LevelsFrom(old.GetString(key)));
    }
    for (auto& key : old.GetAllKeys()) {
        // The new key starts at "Puzzle", so "Slot_1/Puzzle/x" is stored as "Puzzle/x". Each
        // puzzle has its own Try, and a bad one is left out without holding back the slot.
        if (key.find("Slot_" + slot + "/Puzzle/") == key.npos) continue;
        Try(key, [&] { save.Set(key.substr(key.find("Puzzle")), std::make_shared<PuzzleConfig>(FromJson<PuzzleConfig>(old.GetString(key), JsonForm::Typed))); });
    }
}
void PlayerPrefToFileMigrator::MigrateSlot(const std::string& slot)
{
    auto key = ProfileStatusManager::SLOT_DATA_PATH + slot;
    if (!old.HasKey(key)) return;
    auto status = std::make_shared<ProfileStatus>(FromJson<ProfileStatus>(old.GetString(key), JsonForm::Typed));
    // The separate purse wins over the money in the record, which counts only where the purse is
    // missing or no number.
    status->m_money = Number("Slot_" + slot + "/PurseCount", status->m_money);
    // A slot that was never opened or is closed gets no save file; its record is just deleted
    // below.
    if (status->m_SlotIsOpen) {
        // The id names the save file; the family's default player name is stored under "auto".
        auto id = status->m_PlayerName == ProfileStatusManager::DEFAULT_TAMBORO_FAMILY_USER_NAME ? "auto" : status->m_PlayerName;
        auto path = StorageUtility::GetProfileSavePath(id);
        // Two slots with the same player name lead to the same path. The first gets the file, and
        // the second throws here before it writes anything.
        if (Files::Exists(path)) throw FileError(path.filename().string() + " is there already, and may be another child's");
        auto save = Open(path, id);
        save->Set(ProfileStatusManager::storageKey, status);
        FillSlot(*save, slot);
        save->Save();
    }
    // Deleting this one key marks the slot as moved, since the check at the top looks at no other.
    // It comes after the save, so a failed save leaves the slot to be tried again.
    old.DeleteKey(key);
    Preferences::Flush();
}
}
namespace Veltrix::Duvorov {
// Binds nothing: the container is unused, and the migration is over when this returns.
void AppStorageMigrationInstaller::InstallBindings(Container&) { Storage::PlayerPrefToFileMigrator().TryMigrate(); }
DESCRIBE(AppStorageMigrationInstaller, IInstaller) {}
}
