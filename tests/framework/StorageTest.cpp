/*
 * Saves records to files and to the preferences, spoils what was written, and checks what a later
 * start can still read. A fresh storage over the same file plays the next start of the app, since
 * the two share nothing but the disk. The manager stands above the storages: it loads them, notes
 * which have changed, writes those when the app pauses or ends, and keeps a write that failed.
 * Child processes are used where a test needs a full disk or a sudden death. Damage is judged by
 * three things: the keys that remain, the errors logged, and the copy set aside next to the file.
 */
#include "engine/Engine.h"
#include "framework/persistence/DataPersistence.h"
#include "framework/persistence/DataStorageManager.h"
#include "framework/persistence/RecoveryReads.h"
#include "engine/base/Preferences.h"
#include "support/EngineTest.h"
#include <csignal>
#include <sys/fsuid.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Nimbal::Persistence;
using namespace Veltrix::AccountServices;
using Storage::DataStorageManager;

class StorageTest : public EngineTest {
protected:
    // Builds a new storage each time but over the same file for the same name. Nothing is read
    // until Load is called or a manager initializes it.
    std::shared_ptr<Storage::FileBaseStorageWithId> Make(const char* name = "app")
    {
        return std::make_shared<Storage::FileBaseStorageWithId>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), data / "data" / (std::string(name) + ".json")), name);
    }
    // Several tests rely on app.json coming first, so that entry 1 is the copy that was set aside.
    std::vector<std::string> Beside()                      // files of the data folder
    {
        std::vector<std::string> names;
        for (auto& f : Files::List(data / "data")) names.push_back(f.filename().string());
        return names;
    }
};

TEST_F(StorageTest, KeepsRecordsByClassAndTheVeryObject)
{
    auto s = Make();
    auto list = std::make_shared<DataPersistenceObjectModel>();
    s->Set("list", list);
    s->SetString("text", "Æ \"x\"");
    s->Set("none", nullptr);
    // Before saving, the storage hands back the very object it was given; after loading it can
    // only be an equal one, so further down the test merely asks for something other than null.
    EXPECT_EQ(s->Get<DataPersistenceObjectModel>("list"), list);
    list->dataKeys = {};
    s->Save();
    auto again = Make();
    again->Load();
    EXPECT_EQ(again->GetAllKeys(), (std::vector<std::string>{"list", "text", "none"}));
    EXPECT_EQ(again->GetString("text", ""), "Æ \"x\"");
    EXPECT_NE(again->Get<DataPersistenceObjectModel>("list"), nullptr);
    // A stored null is a value: the key is listed and reads as null. A missing key gives the
    // default of GetString, but makes Get throw.
    EXPECT_EQ(again->Get<StringWrapper>("none"), nullptr);
    EXPECT_EQ(again->GetString("missing", "other"), "other");
    EXPECT_THROW(again->Get("missing"), KeyNotFound);
    again->Set("unsaved", std::make_shared<StringWrapper>());
    EXPECT_THROW(again->GetString("list", ""), WrongClass);             // read again, and still of another class
    EXPECT_EQ(Take(LogType::Exception).size(), 2u);
    std::shared_ptr<StringWrapper> repaired;
    // False says that the stored value was not usable, yet the caller still receives a fresh
    // object to go on with.
    EXPECT_FALSE(Utilities::DataStorageRecoveryExtensions::TryGetSafe(*again, "list", repaired));
    EXPECT_NE(repaired, nullptr);
    Take(LogType::Exception);
}
TEST_F(StorageTest, ADamagedFileIsSetAsideAndTheAppStarts)
{
    for (const char* damage : {"half", "twice", "empty"}) {
        auto s = Make();
        s->SetString("a", "1");
        s->SetString("b", "2");
        s->Save();
        auto file = data / "data" / "app.json";
        auto text = Files::ReadText(file);
        // The first letter picks the damage: the text is cut in half, the key b is renamed so that
        // a occurs twice, or the file is left with no content.
        if (*damage == 'h') text.resize(text.size() / 2);
        else if (*damage == 't') text.replace(text.find("\"b\""), 3, "\"a\"");
        else text.clear();
        Files::WriteText(file, text);
        auto again = Make();
        DataStorageManager manager({}, {again});
        manager.Initialize();
        EXPECT_TRUE(again->GetAllKeys().empty()) << damage;
        EXPECT_EQ(Take(LogType::Error).size(), 1u) << damage;
        // A new record after the damage makes the manager write again at the end. The new app.json
        // must not cost the old text, which is found unchanged in the second file.
        again->SetString("a", "3");
        manager.LateDispose();
        auto files = Beside();
        ASSERT_EQ(files.size(), 2u) << damage;
        EXPECT_EQ(Files::ReadText(data / "data" / files[1]), text);
        Files::DeleteFolder(data / "data");
    }
}
TEST_F(StorageTest, ARecordThatCannotBeReadCostsOnlyItself)
{
    Files::MakeFolder(data / "data");
    // Three records under three keys. The second holds a list where a text belongs and the third a
    // version that cannot be parsed, so just the name survives.
    auto damaged = R"({"dataKeys":["name","stars","version"],"dataValues":[{"$type":"Nimbal.Persistence.StringWrapper, Game","wrapped":"Zoé"},
        {"$type":"Nimbal.Persistence.StringWrapper, Game","wrapped":[7]},{"$type":"Veltrix.AccountServices.AppVersion.AppVersionManager.State, Game","currentVersion":"?"}]})";
    Files::WriteText(data / "data" / "app.json", damaged);
    for (int start = 0; start < 2; ++start) {
        auto s = Make();
        DataStorageManager manager({}, {s});
        manager.Initialize();
        EXPECT_EQ(s->GetAllKeys(), std::vector<std::string>{"name"});
        EXPECT_EQ(s->GetString("name", ""), "Zoé");
        // The first start reports the damage once. The second finds nothing to report, and there
        // is still a single copy, with the original text.
        EXPECT_EQ(Take(LogType::Error).size(), start == 0 ? 1u : 0u);
    }
    ASSERT_EQ(Beside().size(), 2u);
    EXPECT_EQ(Files::ReadText(data / "data" / Beside()[1]), damaged);
}
TEST_F(StorageTest, AnIllFormedTextDoesNotSpoilTheFile)
{
    auto s = Make();
    s->SetString("name", "Zo\xC3");                        // cut in the middle of a letter
    s->SetString("stars", "7");
    s->Save();
    auto again = Make();
    again->Load();
    // The lone first byte of a two-byte letter is replaced by U+FFFD. Written out raw it would
    // make the whole file invalid UTF-8 and endanger the other record too.
    EXPECT_EQ(again->GetString("name", ""), "Zo\uFFFD");
    EXPECT_EQ(again->GetString("stars", ""), "7");
}
TEST_F(StorageTest, AFullDiskLeavesTheOldFile)
{
    auto s = Make();
    s->SetString("n", "old");
    s->Save();
    // The limit is set in a child process, because it would hold for everything that this process
    // writes afterwards. The exit code brings the verdict back, since an expectation that failed
    // in the child would go unnoticed here.
    int child = fork();
    if (child == 0) {
        // By default this signal ends the process when a file grows past its limit. Ignored, it
        // lets the write fail with an error, which the storage has to turn into a FileError.
        signal(SIGXFSZ, SIG_IGN);
        rlimit little{1000, 1000};
        setrlimit(RLIMIT_FSIZE, &little);
        s->SetString("n", std::string(5000, 'x'));
        // _exit skips the clean-up of a normal exit, which the child has inherited from the test
        // program and must not run a second time.
        try { s->Save(); } catch (const FileError&) { _exit(0); }
        _exit(1);
    }
    int failure = 0;
    waitpid(child, &failure, 0);
    EXPECT_EQ(failure, 0);
    auto again = Make();
    again->Load();
    EXPECT_EQ(again->GetString("n", ""), "old");
    // One file means that the unfinished write has left nothing behind either.
    EXPECT_EQ(Beside().size(), 1u);
}
TEST_F(StorageTest, SurvivesBeingKilledWhileItSaves)
{
    for (int i = 0; i < 60; ++i) {
        // Through this pipe the child reports that its first save is complete. Without the wait,
        // an early kill could find no file at all, which is not the case tested here.
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        int child = fork();
        if (child == 0) {
            auto s = Make();
            for (int n = 0;; ++n) {
                // Each save consists of one letter repeated 20000 times. A file that mixes two
                // saves or stops short is thus recognised by comparing it with its own first
                // letter.
                s->SetString("n", std::string(20000, char('a' + n % 26)));
                s->Save();
                if (n == 0 && write(told[1], "1", 1) != 1) _exit(1);
            }
        }
        char first;
        EXPECT_EQ(read(told[0], &first, 1), 1);            // however long a busy machine takes to begin
        close(told[0]);
        close(told[1]);
        // The delay grows from 0 to 59 times 71, that is 4189 microseconds, so the kill hits
        // different moments of a save.
        usleep(useconds_t(i * 71));
        kill(child, SIGKILL);
        // Waits until the child is really gone, so that nobody is writing while the file is read.
        waitpid(child, nullptr, 0);
        auto s = Make();
        s->Load();
        auto text = s->GetString("n", "");
        EXPECT_EQ(text, std::string(20000, text[0]));
    }
    Engine::Reset();                                       // the next start tidies up
    EXPECT_EQ(Beside(), std::vector<std::string>{"app.json"});
}
// What an older build, a damaged disk or a lock may do to a child's save: what is kept, and what the storage tells
TEST_F(StorageTest, SavesThatCannotBeReadWhole)
{
    auto known = [](const char* text) { return std::string(R"({"$type":"Nimbal.Persistence.StringWrapper, Game","wrapped":)") + text + "}"; };
    // A class that this build does not have. Its numbers and its null have to survive in the same
    // spelling, because the saved file is searched for this exact text.
    const std::string unknown = R"({"$type":"Veltrix.Later.Progress, Game","coins":[1,2.5,0.1],"name":"Zoé","none":null})";
    struct Save { const char* what; std::string values; bool damaged; std::vector<std::string> keys; std::string kept; };
    // Damage costs single records as long as the file as a whole can be parsed: with a good and b
    // broken, a remains. In the cut file the list itself is broken, so even the good record is
    // lost. An unknown class is no damage.
    for (auto& save : std::vector<Save>{
        {"healthy", known("\"1\"") + "," + known("\"2\""), false, {"a", "b"}, known("\"2\"")},
        {"unknown class", known("\"1\"") + "," + unknown, false, {"a", "b"}, unknown},
        {"damaged record", known("\"1\"") + "," + known("[7]"), true, {"a"}, known("\"1\"")},
        {"damaged record beside an unknown class", known("[7]") + "," + unknown, true, {"b"}, unknown},
        {"nothing readable", known("[7]") + "," + known("[7]"), true, {}, ""},
        {"cut", known("\"1\"") + ",{", true, {}, ""}}) {
        SCOPED_TRACE(save.what);
        Files::MakeFolder(data / "data");
        Files::WriteText(data / "data/app.json", R"({"dataKeys":["a","b"],"dataValues":[)" + save.values + "]}");
        // Three starts, because the first one rewrites the file. The later ones read a sound file
        // and must still know that something was lost.
        for (int start = 0; start < 3; ++start) {
            auto s = Make();
            DataStorageManager manager({}, {s});
            manager.Initialize();
            EXPECT_EQ(s->WasDamaged(), save.damaged);
            EXPECT_EQ(s->GetAllKeys(), save.keys);
            // The key stays listed although nothing can be made of its value, which reads as null.
            if (save.kept == unknown) { EXPECT_EQ(s->Get<StringWrapper>("b"), nullptr); }
            // Nothing was changed, so the manager would have no reason to write. Marking the
            // storage dirty forces a save from what was read, which is where an unknown record
            // could get lost.
            manager.SetDirty("app", true);
            manager.LateDispose();
            EXPECT_NE(Files::ReadText(data / "data/app.json").find(save.kept), std::string::npos);
        }
        EXPECT_EQ(Beside().size(), save.damaged ? 2u : 1u);
        auto s = Make();
        s->Load();
        s->SetDamaged(false);                              // someone knows better
        s->Save();
        s->Load();
        EXPECT_FALSE(s->WasDamaged());
        EXPECT_EQ(s->GetAllKeys(), save.keys);
        // One error for one damage, however many starts follow.
        EXPECT_EQ(Take(LogType::Error).size(), save.damaged ? 1u : 0u);
        Files::DeleteFolder(data / "data");
    }
}
TEST_F(StorageTest, AFileThatCannotBeOpenedIsLeftAlone)
{
    Make()->Save();
    auto old = Make();
    old->SetString("coins", "7");
    old->Save();
    auto file = data / "data/app.json";
    std::filesystem::permissions(file, std::filesystem::perms::none);
    // Replacing a file takes rights on its folder, not on the file. With the folder open to
    // everyone, it is up to the storage not to overwrite what it could not read.
    std::filesystem::permissions(data / "data", std::filesystem::perms::all);
    setfsuid(65534);                                       // whoever may do all can read it
    {
        // The inner block makes the manager and the storage end while the other identity still
        // holds, so their destructors are part of the test.
        auto s = Make();
        DataStorageManager manager({}, {s});
        manager.Initialize();
        EXPECT_EQ(Take(LogType::Error).size(), 1u);
        EXPECT_TRUE(s->WasDamaged());
        bool told = false;
        manager.onDataModelPersisted += [&](auto&, auto&) { told = true; };
        s->SetString("coins", "0");
        manager.PersistChanges();
        manager.Remove(s);
        manager.LateDispose();
        EXPECT_FALSE(told);
        // An explicit save is refused with an error, while the manager skipped the change without
        // telling its listeners that anything was stored.
        EXPECT_THROW(s->Save(), FileError);
    }
    setfsuid(getuid());
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    old->Load();
    EXPECT_EQ(old->GetString("coins", ""), "7");
    EXPECT_FALSE(old->WasDamaged());
}
TEST_F(StorageTest, WhoeverDeletesAFileDropsItsFailedWrite)
{
    for (bool dropped : {false, true}) {
        DataStorageManager manager({}, {});
        auto s = Make("Ada");
        manager.InitializeAndAdd(s, "Ada");
        Take(LogType::Warning);
        // A plain file now stands where the folder should be, so the save on removal cannot
        // succeed. The manager keeps the failed write under the id.
        Files::WriteText(data / "data", "in the way");
        s->SetString("coins", "7");
        manager.Remove(s);
        EXPECT_EQ(Take(LogType::Exception).size(), 1u);
        Files::Delete(data / "data");
        if (dropped) manager.DropFailedWrite("Ada");
        manager.PersistChanges();
        // With the obstacle gone, the kept write is made up for, unless it was dropped. Otherwise
        // a file that somebody deleted on purpose would come back.
        EXPECT_EQ(Files::Exists(data / "data/Ada.json"), !dropped);
        Files::DeleteFolder(data / "data");
    }
}
TEST_F(StorageTest, TheOtherFormOfJsonReadsBackToo)
{
    for (bool streaming : {false, true}) {
        FileBaseDataStorage s(std::make_shared<ObjectFileStorer>(std::make_shared<JsonSerializor>(), data / "typed.json", streaming));
        s.SetString("coins", "7");
        s.Save();
        s.Load();
        EXPECT_EQ(s.GetString("coins", ""), "7");
    }
}
// A value of a wrong class reads as a new one, whether or not the file has a better one
TEST_F(StorageTest, AWrongClassIsReplacedWithAndWithoutAFile)
{
    for (const char* file : {"none", "without the key", "damaged"}) {
        auto s = Make();
        // Saved before the text is set, so the file exists but does not know the key. The three
        // cases matter because a value of the wrong class makes the storage look into its file
        // again.
        if (*file == 'w') s->Save();
        if (*file == 'd') Files::WriteText(data / "data/app.json", "{");
        s->SetString("list", "text");
        std::shared_ptr<DataPersistenceObjectModel> value;
        EXPECT_FALSE(Utilities::DataStorageRecoveryExtensions::TryGetSafe(*s, "list", value)) << file;
        EXPECT_NE(value, nullptr);
        Take(LogType::Exception);
        Take(LogType::Error);
    }
}
TEST_F(StorageTest, TheManagerWritesWhatChanged)
{
    auto a = Make("a"), b = Make("b");
    DataStorageManager manager({}, {a, b});
    manager.Initialize();
    Take(LogType::Warning);
    std::string told;
    manager.onDataModelPersisted += [&](const std::string& id, IFullDataStorage&) { told += id; };
    a->SetString("x", "1");
    EXPECT_TRUE(manager.IsDirty("a"));
    // Losing the focus and pausing are two occasions to write, but the first one clears the mark,
    // so the listener hears of a once.
    Engine::Focus(false);
    Engine::Pause(true);
    Engine::Pause(false);
    EXPECT_EQ(told, "a");
    b->SetString("x", "1");
    // A disabled storage keeps its changes to itself. Enabled again, it is written on removal,
    // which adds b to what the listener was told.
    manager.SetEnabled("b", false);
    manager.PersistChanges();
    EXPECT_EQ(told, "a");
    manager.SetEnabled("b", true);
    manager.Remove(b);
    EXPECT_EQ(told, "ab");
    EXPECT_FALSE(manager.Contains("b"));

    // A write that fails on removal is kept for the next time
    Files::DeleteFolder(data / "data");
    Files::WriteText(data / "data", "in the way");
    a->SetString("x", "2");
    manager.Remove(a);
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    Files::Delete(data / "data");
    auto again = Make("a");
    manager.InitializeAndAdd(again, "a");
    // The file was never written, so this 2 comes from the write that the manager had kept. The
    // last storage then reads it from the disk, after LateDispose.
    EXPECT_EQ(again->GetString("x", ""), "2");
    manager.LateDispose();
    auto later = Make("a");
    later->Load();
    EXPECT_EQ(later->GetString("x", ""), "2");
}
TEST_F(StorageTest, OldStoresShareThePreferences)
{
    DataPersistence a("A/"), b("B");
    a.SetString("x", "1");
    a.SetString("y", "2");
    a.SetString("x", "3");
    b.SetString("x", "4");
    EXPECT_EQ(DataPersistence("A/").GetAllKeys(), (std::vector<std::string>{"x", "y"}));
    // The keys are listed under the prefix itself, joined by a plus. Setting x a second time
    // changes its value but does not list it twice.
    EXPECT_EQ(Preferences::Get("A/KEYS_DATA"), "x+y");
    a.DeleteAll();
    EXPECT_EQ(b.GetString("x"), "4");
    EXPECT_TRUE(DataPersistence("A/").GetAllKeys().empty());
    EXPECT_EQ(a.GetString("x", "gone"), "gone");
}
TEST_F(StorageTest, TwoStoresOfOnePrefixShareTheirKeys)
{
    DataPersistence a("A/"), b("A/");
    a.SetString("x", "1");
    b.SetString("y", "2");
    EXPECT_EQ(a.GetAllKeys(), (std::vector<std::string>{"x", "y"}));
    a.DeleteKey("x");
    // Each store has to read the shared list anew before it changes it. With a remembered list, b
    // would bring x back here, and a would then leave z behind when it deletes everything.
    b.SetString("z", "3");
    a.DeleteAll();
    for (auto key : {"x", "y", "z"}) EXPECT_FALSE(b.HasKey(key)) << key;
}
TEST_F(StorageTest, BsonOfAPlainRecord)
{
    StringWrapper text;
    text.wrapped = "Ünf";
    BsonSerializor bson;
    // The text begins with a letter of two bytes, so a length counted in letters would cut it
    // short.
    EXPECT_EQ(bson.Deserialize<StringWrapper>(bson.Serialize(text)).wrapped, "Ünf");
}
