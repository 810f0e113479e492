/*
 * Tests the move of old saves, kept as single preference strings, into one JSON file for each
 * child and one for the app. The test writes the old keys by hand, some of them damaged, runs the
 * migrator and reads the files back through new storages, so that it sees what is on the disk.
 * Keys that were moved must be gone, keys that couldn't be moved must stay, and a second run must
 * change nothing.
 */
#include "engine/base/Preferences.h"
#include "shell/AppInfoManager.h"
#include "shell/progress/PlayerPrefToFileMigrator.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/PuzzleConfig.h"
#include "shell/progress/StorageUtility.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Nimbal::Persistence;
using Core::Progression::LevelStatusCollection;
using Core::Progression::ProfileStatus;
using Storage::PlayerPrefToFileMigrator;
using Storage::StorageUtility;

class MigrationTest : public EngineTest {
protected:
    static std::shared_ptr<IFullDataStorage> Load(const Files::Path& path)
    {
        auto s = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), path));
        s->Load();
        return s;
    }
    static std::string Slot(const char* name, int coins)
    {
        return std::string(R"({"m_PlayerName":")") + name + R"(","m_SlotIsOpen":true,"m_money":)" + std::to_string(coins)
            + R"(,"m_KMap":{"map":[{"$type":"Veltrix.Duvorov.Core.Progression.KnowledgeArray2I, Game","m_Data":[[1,2],[3,4]],"m_Name":"Addition"}]}})";
    }
};

TEST_F(MigrationTest, OldSavesGoOnAndNothingIsLost)
{
    DataPersistence old("Nimbal_DATA/");
    // Slot 0 has the name whose save becomes "auto". Slot 1 is cut after 40 characters and so is
    // no whole JSON, slots 2 and 3 share one name, and "many" is no number.
    std::pair<const char*, std::string> stored[] = {
        {"Slot_Infos0", Slot("default_t_family_user", 4)}, {"Slot_0/PurseCount", "17"},
        {"Slot_0//LevelStatus_Puzzle", "[{owl,1,0,3,2,1.5,0},{fox,2,1,0,0,0,0},{half"},
        {"Slot_0/Puzzle/owl", R"({"lPieceFilled":[{"x":1.0,"y":2.0,"z":0.0}]})"},
        {"Slot_Infos1", Slot("Ada", 5).substr(0, 40)},
        {"Slot_Infos2", Slot("Bo", 6)}, {"Slot_Infos3", Slot("Bo", 7)},
        {"AppInfos/FirstOpeningDate", "01/02/2015 10:00:00"}, {"AppInfos/NbPlaySession", "many"}, {"AppInfos/CurrentUserID", "u1"},
        {"AppInfos/LDeclaredString", R"(["Menu"])"}, {"CurrentLanguage", "Norwegian"}};
    for (auto& [key, value] : stored) old.SetString(key, value);

    PlayerPrefToFileMigrator().TryMigrate();
    auto child = Load(StorageUtility::GetProfileSavePath("auto"));
    // The 17 from the purse's own key wins over the 4 coins inside the slot record.
    EXPECT_EQ(child->Get<ProfileStatus>("profileInfo")->m_money, 17);
    auto levels = child->Get<LevelStatusCollection>("levelStatus_Puzzle");
    // The third record, "{half", is incomplete and is dropped without taking the two whole ones
    // with it.
    ASSERT_EQ(levels->levels.size(), 2u);
    EXPECT_EQ(levels->levels[0]->m_TimeCount, 1.5f);
    EXPECT_EQ(levels->Completed(), 1);
    EXPECT_EQ(child->Get<Core::PreSchool::PuzzleConfig>("Puzzle/owl")->lPieceFilled.size(), 1u);
    // The first slot named Bo gets the file; the 7 coins of the second must not replace its 6.
    EXPECT_EQ(Load(StorageUtility::GetProfileSavePath("Bo"))->Get<ProfileStatus>("profileInfo")->m_money, 6);
    auto app = Load(StorageUtility::GetAppSavePath());
    EXPECT_EQ(app->GetString("CurrentLanguage", ""), "Norwegian");
    // No volume was among the old keys, so this is the default.
    EXPECT_EQ(app->GetString("MusicVolume", ""), "0.4");
    auto info = app->Get<App::AppInfoManager::AppInfo>("AppInfos");
    EXPECT_EQ(info->currentUserId, "u1");
    EXPECT_EQ(info->declaredAnalyticsStrings, std::vector<std::string>{"Menu"});
    for (auto* gone : {"Slot_Infos0", "Slot_Infos2", "CurrentLanguage", "AppInfos/FirstOpeningDate"}) EXPECT_FALSE(old.HasKey(gone)) << gone;
    for (auto* kept : {"Slot_Infos1", "Slot_Infos3"}) EXPECT_TRUE(old.HasKey(kept)) << kept;       // damaged; the second of one name

    auto files = [] { std::string all; for (auto& f : Files::List(Files::DataFolder() / "data")) all += f.filename().string() + Files::ReadText(f); return all; };
    auto before = files();
    // Of the two slots named Bo just the second is left now. This run must not write it over the
    // file made from the first.
    PlayerPrefToFileMigrator().TryMigrate();
    EXPECT_EQ(files(), before);
    // These are the errors of both runs together, as none were taken in between.
    EXPECT_EQ(Take(LogType::Error).size(), 5u);
}
TEST_F(MigrationTest, WithoutOldSavesNoFileIsWritten)
{
    PlayerPrefToFileMigrator().TryMigrate();
    EXPECT_FALSE(Files::Exists(StorageUtility::GetAppSavePath()));
}
