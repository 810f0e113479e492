/*
 * Checks how a list of profiles behaves, how it is stored and read back, and how play sessions and
 * synchronizers follow it. The tests build real managers and watch them through events, refusals
 * and a file in the test's data folder. Profiles are mostly made anew from an id, so many checks
 * rest on two different objects with the same id counting as one profile.
 */
#include "cloud/profiles/ProfileManagerStorer.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/content/Types.h"
#include "support/EngineTest.h"

using namespace Tamboro::Profiles;
using namespace Nimbal::Persistence;
using Storage::ProfileManagerStorer;

// An entry as other rooms keep it with a profile
struct Avatar : IProfileMetadata {
    std::string picture;
    // The cast gives null for another kind of entry, so that one compares as unequal instead of
    // failing.
    bool Equals(const IProfileMetadata& other) const override { auto* a = dynamic_cast<const Avatar*>(&other); return a && a->picture == picture; }
};
DESCRIBE(Avatar, IProfileMetadata) { FIELDS(picture) }

class ProfilesTest : public EngineTest {
protected:
    static AnyProfile Child(const char* id) { return std::make_shared<Profile>(id, std::string(id) + "'s name"); }
    // Gives the message of a ProfileException, or an empty text when nothing was refused. Other
    // exceptions pass through and fail the test.
    static std::string Refusal(const std::function<void()>& f)
    {
        try { f(); } catch (const ProfileException& e) { return e.what(); }
        return "";
    }
};

TEST_F(ProfilesTest, AListOfBoundedSizeTellsItsChanges)
{
    auto manager = std::make_shared<ProfileManager>(2);
    std::string told;
    // The handler runs long after this lambda has returned, so it copies the sign and refers only
    // to the text outside.
    auto hear = [&](ProfileEvent& event, const char* sign) { event += [&told, sign](const AnyProfile& p) { told += sign + p->Id() + " "; }; };
    hear(manager->onAdded(), "+");
    hear(manager->onRemoved(), "-");
    hear(manager->onSelected(), "!");
    IProfileManagerExtensions::AddAndSelect(*manager, Child("a"));
    manager->SetCurrent(Child("a"));                       // current already
    EXPECT_EQ(Refusal([&] { manager->Add(Child("a")); }), "Profile(a) has already been added");
    manager->Add(Child("b"));
    // The list is full now, and that is reported before the duplicate: the same call was called a
    // duplicate while there was still room.
    EXPECT_EQ(Refusal([&] { manager->Add(Child("a")); }), "Profile(a) would provoke an excess of capacity");
    manager->Remove(manager->Profiles().front());
    EXPECT_EQ(manager->Current(), nullptr);
    EXPECT_EQ(Refusal([&] { manager->Remove(Child("a")); }), "Profile(a) has not been added");
    EXPECT_EQ(Refusal([&] { manager->SetCurrent(nullptr); }), "Profile() not added");
    manager->Add(Child("a"));
    // The removed profile becomes current again as soon as its id returns, without SetCurrent.
    EXPECT_EQ(manager->Current()->Id(), "a");
    // One "!" only: neither choosing the current profile again, nor losing it, nor its return
    // tells a selection.
    EXPECT_EQ(told, "+a !a +b -a +a ");
    // A manager made without a capacity refuses even its first profile.
    EXPECT_NE(Refusal([&] { ProfileManager().Add(Child("a")); }), "");
}
TEST_F(ProfilesTest, ProfilesOutliveTheApp)
{
    // Each call builds new objects over the same file, as a new start of the app would. On the
    // first call there is no file to load.
    auto storage = [&] {
        auto s = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), data / "profiles.json"));
        if (Files::Exists(data / "profiles.json")) s->Load();
        return s;
    };
    auto start = [](std::shared_ptr<IFullDataStorage> s, int capacity) {
        auto manager = std::make_shared<ProfileManager>(capacity);
        auto storer = std::make_shared<ProfileManagerStorer>(manager, s);
        storer->Initialize();
        return std::pair(manager, storer);
    };
    auto first = storage();
    {
        auto [manager, storer] = start(first, 10);
        EXPECT_TRUE(first->HasKey("profileManagerState"));             // right away
        for (auto* id : {"a", "b", "c"}) manager->Add(Child(id));
        manager->SetCurrent(Child("b"));
        ProfileExtensions::GetOrCreate<Avatar>(*manager->Get("c"))->picture = "owl";
        // This c is a new object without an avatar, yet the owl must still be there after
        // reloading.
        manager->Update(Child("c"));
        // The order matters: once the storer is disposed, removing a no longer reaches the
        // storage, so the save below still holds three profiles.
        storer->Dispose();
        manager->Remove(Child("a"));                       // nobody stores that any more
        first->Save();
    }
    auto text = Files::ReadText(data / "profiles.json");
    auto [manager, storer] = start(storage(), 2);
    ASSERT_EQ(manager->Count(), 3);                        // there is room for what was stored
    // A capacity of 2 was asked for, but the three stored profiles raise it rather than one being
    // dropped.
    EXPECT_EQ(manager->Capacity(), 3);
    EXPECT_EQ(manager->Current()->Nickname(), "b's name");
    EXPECT_EQ(ProfileExtensions::Get<Avatar>(*manager->Get("c"))->picture, "owl");

    // The quotation mark and six letters are the seven characters replaced. The profile itself
    // must still load, only without the entry.
    text.replace(text.find("\"Avatar"), 7, "\"Bvatar");    // of a class that is gone
    Files::WriteText(data / "profiles.json", text);
    auto [other, otherStorer] = start(storage(), 2);
    EXPECT_TRUE(other->Get("c")->Metadata().empty());

    auto broken = std::make_shared<MemoryDataStorage>();
    broken->SetString("profileManagerState", "?");
    // Unreadable state gives an empty list and one logged exception, and start doesn't throw.
    EXPECT_EQ(start(broken, 2).first->Count(), 0);
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
}

// ---- who plays ----------------------------------------------------------------------------------------------
using namespace Session;
using namespace Session::IProfileSessionManagerExtensions;

TEST_F(ProfilesTest, AtMostOneProfilePlays)
{
    auto manager = std::make_shared<ProfileManager>(10);
    auto a = Child("a"), b = Child("b");
    manager->Add(a);
    // Made between the two additions, so it has to pick up a profile already there as well as one
    // that comes later.
    auto sessions = std::make_shared<ProfileSessionManagerStub>(manager);
    manager->Add(b);
    EXPECT_EQ(sessions->Sessions().size(), 2u);
    EXPECT_THROW(sessions->Create(Child("a")), Nimbal::Persistence::InvalidOperation);
    Detach(Start(sessions, a));
    Detach(Start(sessions, b));
    ASSERT_TRUE(GetCurrent(*sessions));
    // Starting b has ended the play of a without any call to quit.
    EXPECT_EQ(GetCurrent(*sessions)->Profile(), b);
    EXPECT_FALSE(IsPlaying(*sessions, a));
    // Held on to by the test, because during the pause GetCurrent finds no session to ask.
    auto play = GetCurrent(*sessions)->PlaySession();
    play->Pause();
    EXPECT_FALSE(GetCurrent(*sessions));
    play->Resume();
    EXPECT_TRUE(IsPlaying(*sessions, b));
    Detach(Quit(*sessions, b));
    // Quitting also ends the play that the test still holds.
    EXPECT_FALSE(play->IsPlaying());
    EXPECT_FALSE(GetCurrent(*sessions));
    sessions->Dispose();
}
TEST_F(ProfilesTest, WhoIsLoggedOutByForceNoLongerPlays)
{
    auto manager = std::make_shared<ProfileManager>(10);
    auto sessions = std::make_shared<ProfileSessionManagerStub>(manager);
    manager->Add(Child("a"));
    Detach(Start(sessions, Child("a")));
    GetOrCreate(*sessions, Child("b"));                    // its profile is still to come
    manager->Clear();
    ASSERT_EQ(sessions->Sessions().size(), 1u);
    // Clearing ends the session of a, which was in the list. The session of b stays, as its
    // profile was never there to be removed.
    EXPECT_EQ(sessions->Sessions()[0]->Profile()->Id(), "b");
    EXPECT_FALSE(IsPlaying(*sessions, Child("a")));
    sessions->Dispose();
}
TEST_F(ProfilesTest, ChildrenOfTheLastRunLeaveNothingHereWhenTheListIsCleared)
{
    using namespace Synchronization;
    // Disposal leaves a trace in the factory's string, which is held by reference, so the factory
    // has to outlive its synchronizers.
    struct Tidy : ProfileSynchronizerStub {
        std::string& gone;
        Tidy(AnyProfile profile, std::string& gone) : ProfileSynchronizerStub(std::move(profile)), gone(gone) {}
        void Dispose() override { gone += Entity()->Id(); }
    };
    struct Tidies : IProfileSynchronizerFactory {
        std::string gone;
        AnyProfileSynchronizer Create(AnyProfile profile) override { return std::make_shared<Tidy>(profile, gone); }
    };
    auto factory = std::make_shared<Tidies>();
    SyncProfileManager manager(std::make_shared<ProfileManager>(10), nullptr, std::make_shared<ProfileSynchronizerManager>(factory));
    for (auto* id : {"a", "b"}) manager.Add(Child(id));
    manager.Clear();                                       // nobody has needed their synchronizers yet
    // Nothing asked for a synchronizer before Clear, yet one for each profile has been disposed,
    // in the order of the list.
    EXPECT_EQ(factory->gone, "ab");
}
