/*
 * Tests the teacher's screen for a class: importing pupils, the order of the rows, editing, taking
 * off and what stays on the tablet. One fixture puts the real screen and profile managers on small
 * fakes whose answers each test sets; the other runs the account's own services against a stubbed
 * network. Both press buttons found by their path and then step the engine, and the steps give
 * loads, dialogs and requests the time they need. Too few steps make a lookup or an expectation
 * come too early, so their numbers belong to the tests.
 */
#include "account/DialogRoom.h"
#include "account/Fakes.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/statusmenu/LoginAccessStatusMenuView.h"
#include "account/teacher/ProfileManagement.h"
#include "account/teacher/ProfileRowInstallers.h"
#include "engine/objects/Scenes.h"
#include "shell/progress/StorageUtility.h"
#include "support/Outcome.h"
#include "support/SourceFolder.h"

namespace Veltrix::AccountServices::Profiles {
using namespace Controller;
using namespace Tamboro::Synchronization;
using Nimbal::Backend::BackendNetworkException;
using Nimbal::Backend::UserBackend::IGroupService;
using Nimbal::Backend::UserBackend::UserStudentInfo;
using Tamboro::Profiles::IProfileManager;
using Tamboro::Profiles::Profile;
using Tamboro::Profiles::ProfileManager;
using Tamboro::Profiles::Synchronization::AnyProfileSynchronizer;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
using Tamboro::Profiles::Synchronization::SyncProfileManager;
using Views::ProfileListItemView;
using Views::ProfileViewData;

// The real screen on an account that does as the test says
class ClassListTest : public DialogsTest {
protected:
    using Fails = std::function<std::exception_ptr(const std::string& name)>;
    // Synchronizes nothing, but takes its time and then succeeds or fails by the child's nickname.
    // Without a function in fails it succeeds.
    struct Exchange : SynchronizerBase<AnyProfile> {
        Fails fails;
        Exchange(AnyProfile profile, Fails fails) : SynchronizerBase(std::move(profile), {}, {}), fails(std::move(fails)) {}
        Task<SynchronizationState> SynchronizeState(SynchronizationState, int, CancellationToken token) override
        {
            // The wait leaves room to press back or leave the scene while a child is on its way.
            co_await Seconds(0.1f, token);
            // The cause travels inside the SynchronizationException, as the screen's message
            // depends on it: a lost network reads differently from other failures.
            if (auto why = fails ? fails(Entity()->Nickname()) : nullptr) throw SynchronizationException(SynchronizationState::None, why);
            co_return SynchronizationState::Synchronized;
        }
    };
    struct Exchanges : IFactory<AnyProfile, AnyProfileSynchronizer> {
        Fails fails;
        // Each exchange gets a copy of fails, so a test has to set it before the import begins.
        AnyProfileSynchronizer Create(AnyProfile profile) override { return std::make_shared<Exchange>(profile, fails); }
    };
    struct Games : AccountServices::Installers::StateManagerFactory { std::shared_ptr<Tamboro::Profiles::Synchronization::State::IProfileStateManager> Create(AnyProfile) override { return nullptr; } };
    // Only the question for all groups has a real answer here; the other calls give a null group.
    struct Classes : Shared, IGroupService {
        std::vector<AnyGroup> groups;
        Task<AnyGroup> GetGroupInfo(std::string, CancellationToken) override { co_return nullptr; }
        Task<AnyGroup> JoinGroup(std::string, CancellationToken) override { co_return nullptr; }
        Task<AnyGroup> AddStudentToGroup(std::string, std::string, CancellationToken) override { co_return nullptr; }
        Task<std::vector<AnyGroup>> GetGroupsInfo(CancellationToken token) override
        {
            co_await Seconds(0.1f, token);
            // Read after the wait, so the answer is what the test has set by then.
            co_return groups;
        }
    };
    std::shared_ptr<ISyncProfileManager> profiles;
    std::shared_ptr<Exchanges> exchanges;
    std::shared_ptr<Classes> classes;
    std::shared_ptr<FixedDialogs> answers;

    // The name fills the first two fields, and a pupil's name both of its arguments, so "D" in two
    // classes is one and the same child.
    static AnyGroup ClassOf(const std::string& name, const std::vector<std::string>& pupils = {})
    {
        auto group = std::make_shared<GroupInfo>(GroupInfo{name, name, "", {}});
        for (auto& pupil : pupils) group->profiles.push_back(std::make_shared<UserStudentInfo>(pupil, pupil));
        return group;
    }
    // Builds the managers and fakes, then loads the screen with them. The room is the limit of
    // children that the profile manager gets; what a test sets on exchanges or classes has to come
    // after this call, which makes them anew.
    void Prepare(int room, Views::ProfileImportMode mode = Views::ProfileImportMode::Multiple)
    {
        exchanges = std::make_shared<Exchanges>();
        classes = std::make_shared<Classes>();
        answers = std::make_shared<FixedDialogs>();
        auto synchronizers = std::make_shared<Tamboro::Profiles::Synchronization::ProfileSynchronizerManager>(exchanges);
        profiles = std::make_shared<SyncProfileManager>(std::make_shared<ProfileManager>(room), nullptr, synchronizers);
        SceneRequest request;
        request.parents = {app};
        // The shared pointers and the mode are captured by value, so it doesn't matter when the
        // scene calls this.
        request.bindings = [=, this](Container& c) {
            c.Bind<ISynchronizerManager<AnyProfile>>(synchronizers);
            // One object under both interfaces, so that whoever asks for either sees the same
            // children.
            c.Bind<ISyncProfileManager, IProfileManager>(profiles);
            c.Bind<IGroupService>(classes);
            c.Bind<IUserDialogManager>(answers);
            c.Bind<AccountServices::Installers::StateManagerFactory>(std::make_shared<Games>());
            c.Bind<ILoginAccessController>(std::make_shared<FixedLogin>());
            c.Bind<Login::IUserTypeManager>(std::make_shared<FixedUserType>());
            c.Bind<Veltrix::Analytics::IAnalytics>(std::make_shared<Veltrix::Analytics::DebugLogAnalytics>());
            c.Bind(Content::Load<AccountServices::Installers::LoginAccessMode>("Account/Full"));
            c.Bind(Content::Load<Views::ProfileAvatarBundle>("Account/Avatars"));
            c.Bind<Veltrix::Transitions::ITransitioner>(Content::Load<Veltrix::Transitions::ScriptableSceneTransitioner>("Account/Cover"));
            c.Bind(std::make_shared<Views::ProfileImportSettings>(Views::ProfileImportSettings{mode, "classes"}));
        };
        LoadScene("ProfileManagement", LoadMode::Single, request);
        // The scene needs a few steps before its objects can be looked up.
        Engine::Step(5);
    }
    static Views::ProfileListView& List() { return *Find("List")->Get<Views::ProfileListView>(); }
    static std::string Shown(const Views::ProfileListView& list)
    {
        std::string all;
        for (auto* row : list.ProfileItems()) all += (all.empty() ? "" : " ") + row->Profile().name;
        return all;
    }
    // Joined without gaps, unlike Shown. With nicknames of one letter, the length is also the
    // number of children, which the import test relies on.
    std::string Here() const
    {
        std::string all;
        for (auto& profile : profiles->Profiles()) all += profile->Nickname();
        return all;
    }
    static void Press(const char* path) { Find(path)->Get<Button>()->Click(); }
    void TearDown() override
    {
        profiles = nullptr;
        DialogsTest::TearDown();
    }
};

// Runs the same import of eight children for each row of the table. A row gives the room, which
// children fail, whether the scene is left, who must be here afterwards and the full list of
// messages. Comparing the full list is what proves "once": from E on four children can't come, yet
// one message is expected.
TEST_F(ClassListTest, WhateverGoesWrongTheOthersComeAndTheTeacherIsToldOnce)
{
    auto lost = Failing(BackendNetworkException("nobody answered"));
    std::string offline = "There is no internet right now.\nPlease try again later.", wrong = "That didn’t work.\nPlease try again.", full = "There is room for 3 children on this tablet.\nTake somebody off first.";
    struct { const char* what; int room; Fails fails; bool leaves; const char* here; std::vector<std::string> said; } cases[] = {
        {"all well", 50, nullptr, false, "ABCDEFGH", {}},
        {"the second fails", 50, [](auto& n) { return n == "B" ? Failing(Failure("a mood")) : nullptr; }, false, "ACDEFGH", {wrong}},
        {"one is lost on the way", 50, [=](auto& n) { return n == "B" ? lost : nullptr; }, false, "ACDEFGH", {offline}},
        {"no network from the fifth on", 50, [=](auto& n) { return n >= "E" ? lost : nullptr; }, false, "ABCD", {offline}},
        {"room for three", 3, nullptr, false, "ABC", {full}},
        {"the scene is left", 50, nullptr, true, "AB", {}}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        Prepare(c.room);
        exchanges->fails = c.fails;
        // 1a names its pupils backwards, so the sorted row order below can't come from the order
        // given. D is in two classes and must be imported once; 1b has nobody.
        classes->groups = {ClassOf("1a", {"H", "G", "F", "E", "D"}), ClassOf("1b"), ClassOf("Chess", {"A", "B", "C", "D"})};
        auto& panel = *FindFirst<ProfileImportController>();
        Press("Add pupils");
        Engine::Step(30);
        auto& pupils = *Find("Pupils")->Get<Views::ProfileListView>();
        EXPECT_EQ(Shown(pupils), "A B C D");               // "Chess": of who comes first by name
        for (auto* row : pupils.ProfileItems()) row->SetSelected(true);
        Find("1a")->Get<Toggle>()->Set(true);
        EXPECT_EQ(Shown(pupils), "D E F G H");
        Engine::Step();
        // D was selected under Chess and is shown again under 1a, so the selection has to follow
        // the child and not the row.
        EXPECT_TRUE(pupils.GetProfileItem("D").Selected());
        // Together with A to C, still selected from Chess, this makes all eight.
        for (auto* row : pupils.ProfileItems()) row->SetSelected(true);
        Engine::Step(2);
        Press("Foot/Add");
        PressBack();                                       // neither ends the import nor leaves the screen
        EXPECT_TRUE(panel.Importing());
        Engine::Step(12);
        // Two children have come by now. They stay, the rest must not follow, and nothing is said
        // about it.
        if (c.leaves) LoadScene("EmptyWorld");
        // Long enough for an import that wrongly went on after the scene was left to show in
        // Here().
        Engine::Step(120);
        EXPECT_EQ(Here(), c.here);
        EXPECT_EQ(answers->said, c.said);
        // The spinner belongs to the app and outlives the scene, so an import cut short has to
        // give up its hold on it too.
        EXPECT_TRUE(app->Get<Veltrix::Views::Spinners::SpinnerView>()->Sources().empty());
        // The panel went with its scene and can't be asked any more.
        if (c.leaves) continue;
        EXPECT_FALSE(panel.Importing());
        EXPECT_EQ(List().ProfileItems().size(), Here().size());
        std::set<std::string> avatars;
        for (auto& profile : profiles->Profiles()) avatars.insert(ProfileExtensions::GetAvatar(*profile));
        // A set drops duplicates, so equal sizes mean that no two children got the same avatar.
        EXPECT_EQ(avatars.size(), Here().size());
    }
    // The failures above are expected in the log, so their entries are taken from it.
    Take(LogType::Exception);
}
TEST_F(ClassListTest, WhereOneTapIsOnePupilThePanelClosesAfterIt)
{
    Prepare(50, Views::ProfileImportMode::Single);
    classes->groups = {ClassOf("1a", {"A", "B"})};
    Press("Add pupils");
    Engine::Step(30);
    // With one tap for one pupil there is nothing to collect, so the common button is hidden and
    // each row has its own.
    EXPECT_FALSE(Find("Foot/Add")->IsActive());
    Press("B/Actions/Import");
    Engine::Step(90);
    EXPECT_EQ(Here(), "B");
    EXPECT_FALSE(FindFirst<Views::ProfileImportView>()->Visible());
}
TEST_F(ClassListTest, BackOnlyClosesThePanelAndWhatItAsksFor)
{
    Prepare(50);
    classes->groups = {ClassOf("1a", {"A"})};
    auto& panel = *FindFirst<ProfileImportController>();
    // The groups take 0.1 s to come. After 2 steps the request is still open, after 30 the list is
    // there; back has to work the same in both cases.
    for (int wait : {2, 30}) {                             // while it still asks, and later
        Press("Add pupils");
        Engine::Step(wait);
        PressBack();
        EXPECT_FALSE(panel.Importing());
        EXPECT_FALSE(FindFirst<Views::ProfileImportView>()->Visible());
        // Time for a late answer to do harm: it must neither say anything nor lead away from the
        // screen.
        Engine::Step(60);
        EXPECT_EQ(Scenes::Active()->name, "ProfileManagement");
    }
    EXPECT_TRUE(answers->said.empty());
}
TEST_F(ClassListTest, ChildrenStandByClassAndName)
{
    Prepare(50);
    struct { const char* name; std::vector<const char*> classes; } children[] = {{"Bob", {"B"}}, {"Ann", {"B"}}, {"Carl", {"C", "A"}}, {"Dora", {}}};
    for (auto& c : children) {
        auto profile = std::make_shared<Profile>(c.name, c.name);
        for (auto* name : c.classes) ProfileExtensions::AddGroup(*profile, ClassOf(name));
        profiles->Add(profile);
    }
    auto& list = List();
    FindFirst<ProfileManagementController>()->RefreshList();
    // Children without a class come first. Carl is in C and A and stands by A, before the two of
    // class B, who are ordered by name. They were added in another order.
    EXPECT_EQ(Shown(list), "Dora Carl Ann Bob");
    std::vector<std::string> names{"1", "2", "3", "4"};
    // The names begin sorted and next_permutation stops after the last order, so all 24 orders of
    // adding are tried, and each must end up sorted.
    do {
        list.Clear();
        for (auto& name : names) list.CreateProfileItem({name, name, nullptr, false, true, {}});
        list.OrderBy(&ProfileViewData::FullName);
        EXPECT_EQ(Shown(list), "1 2 3 4");
    } while (std::ranges::next_permutation(names).found);
}

TEST_F(ClassListTest, WhatWasChangedOnTheWebIsThereWhenTheTeacherComesBack)
{
    Prepare(50);
    Press("Add pupils");
    Engine::Step(30);
    auto& panel = *FindFirst<Views::ProfileImportView>();
    // The same class waits on the server in both rounds. Coming back without having opened the
    // link asks for nothing, so no row appears; after the link the one pupil is there. The bool is
    // compared as 0 or 1 row.
    for (bool visits : {false, true}) {
        classes->groups = {ClassOf("1a", {"A"})};
        // Has to come before the focus is lost, as the return is what makes the panel ask again.
        if (visits) panel.onLinkOpened();
        Engine::Focus(false);
        Engine::Step(5);
        Engine::Focus(true);
        Engine::Step(30);
        EXPECT_EQ(panel.ProfileItems().size(), visits);
    }
}
TEST_F(ClassListTest, ARowMadeForAProfileFollowsIt)
{
    Prepare(50);
    auto child = std::make_shared<Profile>("7", "Ann");
    profiles->Add(child);
    // A container below the screen's own: the installer's bindings go in here, while what they
    // need is found in the parent.
    auto services = std::make_shared<Container>("rows", std::vector{std::static_pointer_cast<Container>(FindFirst<ProfileManagementController>()->Services().shared_from_this())});
    auto& installer = *(new SceneObject("Rows"))->Add<Installers::ProfileListItemViewFactoryInstaller>();
    installer.profileListItemPrefab = Content::Load<Template>("Prefab/Account/ProfileRow");
    installer.InstallBindings(*services);
    auto* row = services->Get<ProfileListItemView::Factory>()->Create(child);
    EXPECT_EQ(row->Profile().name, "Ann");
    child->SetNickname("Anna");
    // Update is what tells the listeners, the row among them, that the profile has changed.
    profiles->Update(child);
    EXPECT_EQ(row->Profile().name, "Anna");
    Container about;
    Ref<Synchronization::View::ISynchronizationStatusView> status = row->object().Below<Synchronization::View::ISynchronizationStatusView>(true);
    Installers::ProfileListItemSynchonizationStatusInstaller(status, nullptr).InstallBindings(about);
    // With null as its second argument the installer has to leave the status hidden.
    EXPECT_FALSE(status->Visible());
}

// ---- with the account's real services on a server in memory ---------------------------------------------------------------
class ClassTabletTest : public EngineTest {
protected:
    static Container& App() { return *Scenes::AppServices(); }
    // Asked for anew each time, so a test doesn't hold on to the manager itself.
    static std::shared_ptr<ISyncProfileManager> Profiles() { return App().Get<ISyncProfileManager>(); }
    static void Press(const std::string& path) { Find(path)->Get<Button>()->Click(); }
    static void Go(const char* scene)
    {
        LoadScene(scene);
        Engine::Step(30);
    }
    // Waits for the question to open, answers it and lets the consequences run. Closed dialogs are
    // found too and must be skipped; if none is open, only time passes.
    static void Answer(bool yes)
    {
        Engine::Step(60);
        for (auto* d : FindAll<Choice::UserChoiceDialog>()) if (d->IsOpen()) (yes ? d->okButton : d->cancelButton)->Click();
        Engine::Step(150);
    }
    // An empty name selects every row. Needs the management screen to be open already.
    static void Import(const std::string& name)            // or all
    {
        Press("Add pupils");
        Engine::Step(60);
        for (auto* row : FindFirst<Views::ProfileImportView>()->ProfileItems()) if (name.empty() || row->Profile().name == name) row->SetSelected(true);
        Engine::Step(2);
        Press("Foot/Add");
        // Stops as soon as the import is over. The limit of 900 steps turns an import that hangs
        // into a failed expectation instead of a test without end.
        for (int i = 0; i < 900 && FindFirst<ProfileImportController>()->Importing(); ++i) Engine::Step();
        Engine::Step(5);
    }
    static Nimbal::Backend::UserBackend::Testing::NetworkStub& Network() { return *App().Get<Nimbal::Backend::UserBackend::Testing::NetworkStub>(); }
    static void ComeAsTeacher()
    {
        Content::AddFolder(SourceFolder() / "tools/assets");
        Go("ScLoginAccess");
        // The user type is set before the login, and the management screen is opened only after
        // it.
        App().Get<Login::IUserTypeManager>()->SetUserType(Login::Controllers::UserType::Teacher);
        EXPECT_TRUE(Played(App().Get<ILoginAccessController>()->Login({})));
        Go("ProfileManagement");
    }
};
TEST_F(ClassTabletTest, AWholeClassIsHereWithinAQuarterOfAMinute)
{
    ComeAsTeacher();
    // Both the backend and the cloud storage answer slowly, so that children fetched strictly one
    // after another, with several requests each, would use up the time.
    Network().delay = App().Get<Tamboro::CloudStorage::Stubs::INetworkStub>()->delay = 0.1f;
    float begin = Now();
    Import("");
    EXPECT_EQ(Profiles()->Count(), 25);
    // The clock starts before Import, whose fixed 60, 2 and 5 steps are therefore measured too;
    // the 1.1 makes room for them.
    EXPECT_LT(Now() - begin, 15 + 1.1f);                   // with the way to the button
}
// The language set in the main menu is stored with the child chosen there, Tom. Back on the
// teacher's screen it is en-US again, and Ada, who is added there, must get that one although Tom
// is still the child chosen last.
TEST_F(ClassTabletTest, WhomATeacherAddsSpeaksAsHeDoesNotAsTheChildChosenLast)
{
    ComeAsTeacher();
    Import("Tom");
    auto speaks = [] { return App().Get<LocaleManager>()->CurrentLocaleUI()->cultureName; };
    Go("MainMenu");
    App().Get<LocaleManager>()->SetLocaleUI("fi-FI");      // Tom's
    Go("ProfileManagement");
    EXPECT_EQ(speaks(), "en-US");
    Import("Ada");
    Go("MainMenu");
    // Tom is chosen again in the menu, so his language is back.
    EXPECT_EQ(speaks(), "fi-FI");
    EXPECT_EQ(ProfileExtensions::GetCultureName(*Profiles()->Get("p2")), "fi-FI");
    EXPECT_EQ(ProfileExtensions::GetCultureName(*Profiles()->Get("p4")), "en-US");
}
TEST_F(ClassTabletTest, WithoutANetworkTheCodesAreThoseOfTheChildrenHere)
{
    ComeAsTeacher();
    // First with no child, then with Tom, who is in two classes. The number is also that of the
    // code rows expected besides the sample.
    for (size_t classes : {0, 2}) {
        if (classes) Import("Tom");
        // Only after the import, which needs the network itself.
        Network().SetNetworkError(true);
        Go("MainMenu");
        Press("Corner(Clone)/Badge");
        // Looked at before any further step, while the request is still open.
        EXPECT_EQ(Find("Codes/Card/Nothing")->Get<TextWidget>()->text, "…") << "a server that doesn't answer is waited for";
        Engine::Step(30);
        Press("Big/Frame/Codes");
        Engine::Step(30);
        EXPECT_EQ(Find("Codes/Card/Rows/All")->Children().size(), 1 + classes);        // with the sample
        EXPECT_EQ(Find("Codes/Card/Nothing")->IsActive(), classes == 0);
        EXPECT_EQ(Find("Codes/Card/Nothing")->Get<TextWidget>()->text, "There is no internet right now.\nPlease try again later.");
        // Restored for the import in the next round.
        Network().SetNetworkError(false);
        Go("ProfileManagement");
    }
}
TEST_F(ClassTabletTest, ANameThatNobodyReceivedIsTakenBack)
{
    ComeAsTeacher();
    Import("Tom");
    auto tom = Profiles()->Get("p2");
    ASSERT_TRUE(tom);
    // Noted because the avatar has to be taken back together with the name.
    std::string avatar = ProfileExtensions::GetAvatar(*tom);

    Network().SetNetworkError(true);
    Press("p2/Actions/Edit");
    Engine::Step(30);
    Find("Change child/Card/Name")->Get<TextField>()->SetText("Thomas");
    Press("Change child/Card/Next");
    Press("Change child/Card/Save");
    Engine::Step(120);
    // Agrees to the question that follows the failed save.
    Answer(true);
    EXPECT_EQ(tom->Nickname(), "Tom");
    EXPECT_EQ(ProfileExtensions::GetAvatar(*tom), avatar);

    Network().SetNetworkError(false);
    // With the network back, a change that was only hidden and not undone would now be sent or
    // come back.
    Press("p2/Actions/Synchronize");
    Engine::Step(300);
    // The first round checks this tablet. Then the child is taken off and imported again, so the
    // second round checks what the server has kept, and ends there.
    for (int tablet = 0; tablet < 2; ++tablet) {
        EXPECT_EQ(tom->Nickname(), "Tom");
        EXPECT_EQ(ProfileExtensions::GetAvatar(*tom), avatar);
        EXPECT_EQ(Find("p2/Name")->Get<TextWidget>()->text, "Tom");
        if (tablet) break;
        Press("p2/Actions/Take off");                      // and comes again, as to a second tablet
        Answer(true);
        EXPECT_FALSE(Profiles()->Get("p2"));
        Import("Tom");
        // The import makes a new profile; the old pointer would still show the one that was taken
        // off.
        tom = Profiles()->Get("p2");
        ASSERT_TRUE(tom);
    }
    Take(LogType::Exception);
}
TEST_F(ClassTabletTest, BehindALoginPageAPupilCanBeTakenOffAllTheSame)
{
    using namespace Nimbal::Backend::UserBackend;
    // The stub's answers, unless failure is set; then the question for the groups throws it.
    struct Classes : GroupServiceStub {
        using GroupServiceStub::GroupServiceStub;
        std::exception_ptr failure;
        Task<std::vector<std::shared_ptr<GroupInfo>>> GetGroupsInfo(CancellationToken token) override
        {
            if (failure) std::rethrow_exception(failure);
            co_return co_await GroupServiceStub::GetGroupsInfo(token);
        }
    };
    ComeAsTeacher();
    auto classes = std::make_shared<Classes>(App().Get<Testing::IBackendStub>(), App().Get<Testing::IAuthenticatorStub>(), App().Get<Testing::INetworkStub>());
    // Before the import, so that the screen's questions go to this service from the beginning.
    App().Rebind<IGroupService>(std::static_pointer_cast<IGroupService>(classes));
    Import("Tom");
    // An error that is no sign of a missing network must not be swallowed: it is logged exactly
    // once, and the child stays, so its row can be pressed again below.
    classes->failure = std::make_exception_ptr(std::logic_error("a mistake in the program"));
    Press("p2/Actions/Take off");
    Answer(true);
    EXPECT_EQ(Take(LogType::Exception).size(), 1u) << "a line that is lost hides none";
    // A login page answers with something that isn't JSON. Whether the child is known elsewhere
    // then stays open, so a second question follows the first, and only the second yes takes the
    // child off.
    classes->failure = std::make_exception_ptr(JsonError("not JSON at byte 1"));
    Press("p2/Actions/Take off");
    Answer(true);
    EXPECT_TRUE(Profiles()->Get("p2")) << "only on this tablet? That is asked first";
    Answer(true);
    EXPECT_FALSE(Profiles()->Get("p2"));
}
TEST_F(ClassTabletTest, AChildThatIsNowhereElseLeavesNoFile)
{
    auto root = Content::Load<AccountServices::Installers::AccountServicesScriptableInstaller>("Account/Root");
    // Set before the login scene loads, as the scenes that follow depend on this mode.
    root->loginAccessMode = Content::Load<AccountServices::Installers::LoginAccessMode>("Account/Offline");
    Go("ScLoginAccess");
    Go("MainMenu");
    Press("Corner(Clone)/Badge");                          // there is nothing to choose yet
    Engine::Step(30);
    for (auto* menu : FindAll<AccountServices::StatusMenu::Views::LoginAccessStatusMenuView>()) EXPECT_FALSE(menu->Visible()) << menu->object().Name();
    Go("ProfileManagement");
    EXPECT_FALSE(Find("Add pupils")->IsActive());
    Press("New child");
    Engine::Step(30);
    // Spaces at both ends and three in the middle: the saved name must have none outside and one
    // between the words.
    Find("/New child/Card/Name")->Get<TextField>()->SetText("  Zoë   Li ");
    Press("/New child/Card/Save");
    Engine::Step(30);
    ASSERT_EQ(Profiles()->Count(), 1);
    auto child = Profiles()->Profiles()[0];
    EXPECT_EQ(child->Nickname(), "Zoë Li");
    // The file is read right after saving, with no change of scene before it that might have
    // written it.
    EXPECT_NE(Files::ReadText(Files::DataFolder() / "data/accounts.json").find("Zoë Li"), std::string::npos) << "an app that is killed now would lose the class";
    Go("MainMenu");
    Engine::Step(60);
    EXPECT_EQ(Find("Corner(Clone)/Badge/Who plays here/Name")->Get<TextWidget>()->text, "Zoë Li");
    Go("ProfileManagement");
    auto save = Veltrix::Duvorov::Storage::StorageUtility::GetProfileSavePath(child->Id());
    // The child has never played, so the test puts a save file where its game would.
    Files::WriteText(save, "{}");
    Press(child->Id() + "/Actions/Take off");
    // A no has to leave the file alone; the yes below removes the child and the file together.
    Answer(false);
    EXPECT_TRUE(Files::Exists(save));
    Press(child->Id() + "/Actions/Take off");
    Answer(true);
    EXPECT_EQ(Profiles()->Count(), 0);
    EXPECT_FALSE(Files::Exists(save));
}
}
