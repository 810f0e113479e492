/*
 * Tests what a child's progress and the choices made on the device look like after they are
 * changed, saved and loaded again. Each storage is a JSON file in the test's data folder and is
 * loaded at once if the file is there. A status is made over a storage and then loaded with a
 * profile; its setters write into that storage, and Save brings it to the disk. Two objects over
 * one storage share what is stored even without a save.
 */
#include "shell/progress/ProfileStatusManager.h"
#include "engine/content/Json.h"
#include "shell/AppPrefManager.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Core::Progression;
using namespace Nimbal::Persistence;
using Tamboro::Profiles::Profile;

class ProgressTest : public EngineTest {
protected:
    std::shared_ptr<FileBaseDataStorage> Storage(const char* name = "child")
    {
        auto file = data / (std::string(name) + ".json");
        auto s = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), file));
        if (Files::Exists(file)) s->Load();
        return s;
    }
    static ProfileStatusManager Play(std::shared_ptr<IFullDataStorage> storage, const char* nickname = "Ada")
    {
        ProfileStatusManager status(std::move(storage));
        Profile child("1", nickname);
        status.Load(child);
        return status;
    }
};

TEST_F(ProgressTest, AChildGoesOnWhereItLeft)
{
    auto storage = Storage();
    auto status = Play(storage);
    EXPECT_EQ(status.Coins(), 0);
    status.SetCoins(7);
    status.WinRunner(3, 2);
    status.KnowledgeIncrease("Slice");
    status.SetMaxMoneyAtStartLevel("MaxMoneyAtFirstLevel_Runner", 3, 8, 7);
    // The second call for the same place brings 9, but the 7 of the first must stay.
    status.SetMaxMoneyAtStartLevel("MaxMoneyAtFirstLevel_Runner", 3, 8, 9);
    EXPECT_EQ(dynamic_cast<KnowledgeArrayI*>(status.GetKnowledge("MaxMoneyAtFirstLevel_Runner"))->GetData()[35], 7);
    storage->Save();
    // A second storage reads the file, so all that follows has been through JSON and back.
    auto again = Play(Storage());
    EXPECT_EQ(again.Coins(), 7);
    EXPECT_EQ(again.PlayerName(), "Ada");
    EXPECT_EQ(again.profileStatus->m_NbRunnerWonPerDiff, (std::vector{0, 0, 0, 1}));
    // One increase leaves the value at 0, not at 1.
    EXPECT_EQ(dynamic_cast<KnowledgeValueI*>(again.GetKnowledge("Slice"))->m_Value, 0);
    // A reset gives 3 coins, while the new child above began with 0.
    again.Reset();
    EXPECT_EQ(again.Version(), 1);
    EXPECT_EQ(again.Coins(), 3);
    EXPECT_TRUE(again.storage->HasKey("levelStatus_Goose"));
}
TEST_F(ProgressTest, StoresOnlyWhatChanged)
{
    auto storage = Storage();
    auto status = Play(storage);
    int changes = 0;
    storage->OnDataChanged += [&](auto&) { ++changes; };
    // These four calls leave the record of a new child named Ada as it is, so no change may be
    // announced.
    status.SetCoins(0);
    status.SetLastRunnerPlayed("RunnerLvl001");
    status.StartPuzzle();
    status.SetPlayerName("Ada");
    EXPECT_EQ(changes, 0);
    // This one is stored although the value is false.
    status.SetHasPlayedBiggerZone(false);
    EXPECT_EQ(changes, 1);
}
TEST_F(ProgressTest, CertainNamesOpenEverything)
{
    auto storage = Storage();
    auto status = Play(storage, "Grimson");
    EXPECT_TRUE(status.AllGooseOpen() && status.TutorialDone() && status.HasPlayedPuzzle() && status.HasPlayedBiggerZone());
    // The coins come with the second load: 0 now, and 12000 when the same storage is loaded again.
    EXPECT_EQ(status.Coins(), 0);
    EXPECT_EQ(Play(storage, "Grimson").Coins(), 12000);
}
TEST_F(ProgressTest, ShortOrForeignRecordsAreMended)
{
    // Lists that are too short are filled up behind what is there: [5] becomes 5, 0, 0, 0, and the
    // empty one gets its 3 places.
    auto status = FromJson<ProfileStatus>(R"({"m_NbRunnerWonPerDiff":[5],"m_NbRunnerWonPerInput":[]})", JsonForm::Save);
    EXPECT_EQ(status.m_NbRunnerWonPerDiff, (std::vector{5, 0, 0, 0}));
    EXPECT_EQ(status.m_NbRunnerWonPerInput.size(), 3u);
    auto storage = Storage();
    // A lone question mark is no profile record. Loading has to log the exception and go on with 3
    // coins instead of stopping.
    storage->SetString("profileInfo", "?");
    storage->Save();
    EXPECT_EQ(Play(storage).Coins(), 3);
    EXPECT_FALSE(Take(LogType::Exception).empty());
    Take(LogType::Error);
}

// ---- what is chosen on the device ---------------------------------------------------------------------------
TEST_F(ProgressTest, TheLanguageIsTheDevicesUntilOneIsChosen)
{
    using Language = Localization::TextManager::Language;
    auto texts = std::make_shared<Localization::TextManager>();
    // Chinese is told apart by its script: the simplified one has a language here, while the
    // traditional one falls back to English, as Thai does.
    struct { const char* device; Language language; } devices[] = {
        {"fr-CA", Language::French}, {"nn-NO", Language::Norwegian}, {"zh-Hans-CN", Language::ChineseSimplified}, {"zh-Hant-TW", Language::English}, {"th-TH", Language::English}};
    for (auto& d : devices) {
        SetLanguageOfDevice(d.device);
        auto storage = Storage();
        auto preferences = std::make_shared<App::AppPrefManager>(storage, texts);
        int told = 0;
        preferences->onLanguageChanged += [&] { ++told; };
        preferences->Initialize();
        EXPECT_EQ(preferences->CurrentLanguage, d.language) << d.device;
        // The language taken from the device is neither stored nor announced. If it were stored,
        // it would count as a choice, and a later change on the device would have no effect.
        EXPECT_TRUE(storage->GetAllKeys().empty() && !told) << d.device;
    }
    auto storage = Storage("app");
    auto preferences = std::make_shared<App::AppPrefManager>(storage, texts);
    preferences->Initialize();
    preferences->SetCurrentLanguage(Language::Norwegian, Localization::TextManager::SubLanguage::Riksmal);
    EXPECT_EQ(texts->Get("LanguageName"), texts->GetDictionary(Language::Norwegian).find("LanguageName")->second);
    preferences->SetMusicVolume(0.25f, true);
    // Reads from the same storage without a Save in between, so the setters themselves must have
    // stored the values.
    auto again = std::make_shared<App::AppPrefManager>(storage, texts);
    again->Load();
    EXPECT_EQ(again->CurrentLanguage, Language::Norwegian);
    EXPECT_EQ(again->CurrentSubLanguage, Localization::TextManager::SubLanguage::Riksmal);
    EXPECT_EQ(again->musicVolume, 0.25f);
    // This is no number. The volume goes back to the default 0.4 with a single error and doesn't
    // keep the 0.25 loaded before.
    storage->SetString("MusicVolume", "loud");
    again->Load();
    EXPECT_EQ(again->musicVolume, 0.4f);
    EXPECT_EQ(Take(LogType::Error).size(), 1u);
}
