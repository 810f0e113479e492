#include "family/FamilyTablet.h"
#include "family/events/TamboroEventManager.h"
#include "family/profiles/GameProfileViews.h"

struct LoginMenuTest : FamilyTablet {
    int succeeded = 0, failed = 0;
    // Clears both counts before the menu opens, so Ends judges this opening alone. The ASSERT
    // leaves just this function and not the test that called it.
    void Open(bool asks, bool skipShared, bool skipWeb)
    {
        UsePages();
        succeeded = failed = 0;
        ASSERT_TRUE(Done(Family().GoToTamboroFamilyLoginMenu(asks, skipShared, skipWeb, [this] { ++succeeded; }, [this] { ++failed; })));
    }
    static void Share(const char* name, const std::string& id)         // from another app
    {
        // The entry carries the environment of the running login service, so the app must have
        // started before anything is shared. Tokens are built from the id: for parent they are
        // id-parent and secret-parent.
        Login::SharedLoginUser user{name, id, name, nullptr, std::make_shared<Login::SharedLoginOauthData>(), Family().LoginService->Environment()};
        user.oauth->id_token = "id-" + id;
        user.oauth->device_secret = "secret-" + id;
        Family().LoginService->SharedLogins()->AddUserToSharedKeystore(user);
    }
    // Waits up to 8 seconds for the first callback, then a full second more, as that condition is
    // never met. A second callback in that time makes the sum 2 and the result false, as does none
    // at all.
    bool Ends()                                            // telling it once
    {
        Wait(8, [this] { return succeeded + failed > 0; });
        Wait(1, [] { return false; });
        return succeeded + failed == 1;
    }
};
TEST_F(LoginMenuTest, AccountsOfOtherAppsComeFirst)
{
    Play();
    Share("Ada", "parent");
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Play"));                // a child
    // Playing on counts as failed for whoever opened the menu, and the stub user stays.
    EXPECT_TRUE(Ends() && failed);
    EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());

    bool online = false;
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Account"));
    EXPECT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Close"));       // no network: the account stays on offer
    online = true;
    EXPECT_TRUE(Tap("Known account/Account"));
    // One callback, although the account was tapped twice: the try without a network told nobody.
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
}
TEST_F(LoginMenuTest, ARefusedAccountMakesRoomForTheNext)
{
    Play();
    Share("Ada", "parent");
    Share("Bo", "stranger");                               // whom the server knows no more
    // Bo's account is offered first. Once the server has refused it and the parent has confirmed,
    // it must leave the list, so that the same button now carries Ada.
    Open(false, false, true);
    ASSERT_TRUE(Tap("Known account/Account") && Answers(true));
    EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());
    EXPECT_EQ(Find("Known account/Account/Label/Name")->Get<TextWidget>()->text, "Ada");
    EXPECT_TRUE(Tap("Known account/Account") && Ends() && succeeded);
}
TEST_F(LoginMenuTest, ThePageLogsInHoweverOftenItIsOpened)
{
    Play();
    Open(false, true, false);
    ASSERT_TRUE(PassGate() && PageOpens(1));
    // The session still belongs to the stub user here. The page gets that user's id and token, so
    // they are read before the login replaces them.
    auto& data = *Family().Session->Data;
    auto address = page->opened[0];
    // The configured address brings a query of its own, a=1, so the parameters are joined to it
    // with an ampersand and not with a second question mark.
    EXPECT_TRUE(address.starts_with("https://login.example.com/login?a=1&appName=Mozzles&appVersion=" + Device::AppVersion())) << address;
    EXPECT_NE(address.find("&prompt=login&stubUser=true&stubUserId=" + data.userId() + "&stubUserToken=" + data.token->access_token), std::string::npos) << address;
    // The refresh gets new tokens while the page is open. The menu waits for a login and must not
    // take this for one, so both counts stay 0.
    auto refresh = Family().LoginAccessController->RefreshSession();   // is no login
    ASSERT_TRUE(Done(refresh));
    EXPECT_EQ(succeeded + failed, 0);

    // Four pages are opened in this test: the first is cancelled, the second denied, the third
    // loses the network after its token, and the fourth logs in. PageOpens takes the running
    // total, not the pages since the last call.
    ASSERT_TRUE(Tap("Log in/Card/Cancel") && PageOpens(2));
    page->LeadBack("error=access_denied");
    ASSERT_TRUE(Tap("Log in/Card/Retry") && PageOpens(3));
    // The token still arrives but what follows it doesn't, so the login isn't complete and the
    // parent is asked whether to try again.
    service.mood = FamilyService::CutAfterToken;
    page->LeadBack("code=parent");
    ASSERT_TRUE(Wait(5, [] { return Shown("ChoiceDialog(Clone)"); }));
    EXPECT_FALSE(Shown("Log in/Card/Cancel"));
    // The service has to work again before Yes, or the fourth attempt would run into the same cut.
    service.mood = FamilyService::Fine;
    ASSERT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Yes") && PageOpens(4));
    Engine::Pause(true);                                   // it lies in front of the app
    Engine::Pause(false);
    page->LeadBack("code=parent");
    // Three failed attempts told the caller nothing; the one success is told once.
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
    // Goes to false only if the action runs within the call, which means that a login counts as
    // having passed the gate.
    bool isAsked = true;
    Family().GoTroughParentGate([&] { isAsked = false; }, {}, true);
    EXPECT_FALSE(isAsked);
    // The tokens begin with eyJ, as the address in the sign-up test shows, so this finds one
    // wherever it might be logged.
    for (auto& e : log) EXPECT_EQ(e.text.find("eyJ"), std::string::npos) << e.text;
}
TEST_F(LoginMenuTest, WhoWantsNoAccountIsAskedTwice)
{
    Play();
    // With asks set, the choice between logging in and skipping comes before the page. Skipping
    // leads to the benefits, and only a second skip there ends the menu as failed.
    Open(true, true, false);
    ASSERT_TRUE(PassGate());
    bool online = false;
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Log in"));
    ASSERT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Close"));       // no network: back to the choice
    online = true;
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
    ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Sign up") && PageOpens(1));
    // This address has no query of its own, so the parameters begin with a question mark. Signing
    // up doesn't ask for a fresh login, but it hands over the stub user's token as logging in
    // does.
    EXPECT_TRUE(page->opened[0].starts_with("https://login.example.com/join?appName="));
    EXPECT_EQ(page->opened[0].find("prompt=login"), std::string::npos);
    EXPECT_NE(page->opened[0].find("&stubUserToken=eyJ"), std::string::npos);
    ExpectNoSecrets();                                     // nor that one
    ASSERT_TRUE(Tap("Log in/Card/Cancel"));
    Input::PressKey(Key::Escape);                          // an answer is needed
    Engine::Step(2);
    Input::LiftKey(Key::Escape);
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
    ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Skip"));
    EXPECT_TRUE(Ends() && failed);
}
TEST_F(LoginMenuTest, ARefusedParentLogsInAnewAndFindsTheChildren)
{
    // The tablet holds a parent with a child, but the service refuses the stored login. The start
    // has to stop at the login menu and keep the child meanwhile.
    Store("parent", false, true);
    service.children = {"child1"};
    Start();
    UsePages();
    ASSERT_TRUE(Wait(10, [] { return Where() == "TamboroFamilyLoginMenu" && IsFree(); })) << Where();
    EXPECT_FALSE(Family().LoginAccessController->LoggedIn());
    EXPECT_EQ(Family().ProfileManager->Count(), 1);
    ASSERT_TRUE(PassGate() && PageOpens(1));
    page->LeadBack("code=parent");
    EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "child1");
}
TEST_F(LoginMenuTest, ARefusedFamilyPlaysWithoutANetwork)
{
    Store("parent", false, true);
    Start();
    ASSERT_TRUE(Wait(10, [] { return Where() == "TamboroFamilyLoginMenu" && IsFree(); })) << Where();
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([] { return false; });
    // Closing the message about the network gives up the login. The stored child plays all the
    // same, without the service having been asked for its children.
    ASSERT_TRUE(PassGate() && Tap("ChoiceDialog(Clone)/Hanging/Panel/Close"));
    EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "child1");
}
TEST_F(LoginMenuTest, AnotherParentsLoginKeepsTheChildrensGames)
{
    AddTwo();
    EXPECT_EQ(Coins("child1"), 42);
    Family().TamboroEventManager->TriggerMilestoneEvent("first castle");           // nobody hears of it: there is no address
    // From here on the cloud keeps the 42 coins while the tablet gets 60. This difference shows at
    // the end which of the two saves has won.
    line->networkError = true;
    ProfileContextManager::Status()->SetCoins(60);         // no cloud hears of it
    // Leaves the game before the app is ended, so that the 60 coins are stored on the tablet.
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    Kill();
    // The page has to be put in place again after Kill, or the next start would have no browser
    // that the test can lead.
    Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(page);
    line->networkError = false;
    service.owners.clear();                                // their mother's login is refused, their father has one
    // Her cloud is kept aside, so that it can be emptied for the father and put back when she
    // returns.
    auto hers = cloud->All();
    auto fill = [this](auto resources) {
        // Walks through a copy of the list, because Remove changes the cloud's own.
        for (auto all = cloud->All(); auto& r : all) cloud->Remove(r);
        for (auto& r : resources) cloud->Add(r);
    };
    fill(decltype(hers)());
    service.children = {"child5"};
    for (size_t pages : {1, 2}) {                          // the first time the app ends while his children are fetched
        Start();
        UsePages();
        ASSERT_TRUE(Tap("Known account/Play") && PassGate() && PageOpens(pages));
        if (pages == 2) break;
        // The list of children hangs, so the app is ended when the session is the father's but the
        // profiles are still hers. The second round has to recover from exactly this state.
        service.isListSilent = true;
        page->LeadBack("code=father");
        ASSERT_TRUE(Wait(5, [] { return Family().Session->Data->userId() == "father"; }));
        Kill();
        Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(page);
        service.isListSilent = false;
    }
    // The event has outlived two ends of the app. It may go only when the father's login is
    // complete and her children leave the tablet.
    EXPECT_EQ(Family().TamboroEventManager->UnsentEvents().size(), 1u);
    page->LeadBack("code=father");
    ASSERT_TRUE(Tap("Place 1/Bag(Clone)"));
    EXPECT_TRUE(Family().TamboroEventManager->UnsentEvents().empty());             // it names her child
    ASSERT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "child5");
    EXPECT_EQ(ProfileContextManager::Status()->Coins(), 0);
    // Her child's save must not have been sent to his cloud, though it was still waiting on the
    // tablet.
    for (auto& r : cloud->All()) EXPECT_EQ(r->path.find("child1"), std::string::npos) << r->path;

    ASSERT_TRUE(Done(Family().GoToProfileMenu()) && PassGate());
    ASSERT_TRUE(Tap("Account/Log out") && Answers(true));
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Log in") && PageOpens(3));           // her account isn't offered to the next owner
    // The cloud has her state with 42 coins again. The tablet kept the 60 that no cloud had, so
    // child1 must come back with 60, and child2, who never played, with 0.
    fill(hers);
    service.children = {"child1", "child2"};
    page->LeadBack("code=parent");
    ASSERT_TRUE(Wait(10, [] { return Shown("Place 2/Bag(Clone)"); }));
    EXPECT_EQ(Coins("child1"), 60);
    EXPECT_EQ(Coins("child2"), 0);
}
// The offer stands there at the start, before any gate
TEST_F(LoginMenuTest, AChildWhoTapsAnotherAppsAccountPlays)
{
    Play();
    // Sharing needs the running login service, hence the Play before it. The restart then shows
    // the offer as a child would first see it.
    Share("Ada", "parent");
    service.children = {"child1"};
    Kill();
    Start();
    ASSERT_TRUE(Tap("Known account/Account"));
    ASSERT_TRUE(Wait(10, [] { return Where() == "TamboroFamilyGameMenu" && IsFree(); })) << Where();
    Engine::Step(40);
    // The login didn't pass the gate for the child. Closing it leaves the bags, and a bag can be
    // tapped without being a parent.
    TapAt(*FindFirst<ParentsGateDialog>()->closeButton);
    ASSERT_TRUE(Tap("Place 1/Bag(Clone)"));
    ASSERT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "child1");
}

// ---- who plays, and log-out -----------------------------------------------------------------------------------------
struct ProfileMenuTest : FamilyTablet {
    // Asks for the stored state without making the child the current one. The manager is disposed
    // before returning, so that it holds on to nothing while the test goes on.
    bool HasSave(const char* child)
    {
        auto progress = Family().ProfileStateManagerFactory->Create(std::make_shared<Tamboro::Profiles::Profile>(child));
        bool has = progress->GetState() != nullptr;
        progress->Dispose();
        return has;
    }
    // A mother of two, who has passed the gate
    void OpenProfileMenu()
    {
        AddTwo();
        ASSERT_TRUE(PassGate());
        ASSERT_TRUE(Wait(5, [] { return Shown("Account/Log out"); }));
    }
};
TEST_F(ProfileMenuTest, TheTabletIsGivenAwayOrStaysTheirs)
{
    // The letters in answers are given to the dialogs in turn: with yyn the first two are
    // confirmed and the third is declined. A case that ends in n must leave the family logged in,
    // the others log it out.
    struct Case { const char *what, *answers; bool isOnline, isCloudSilent, isRefused, isLoggedOut; } cases[] = {
        {"all well", "y", true, false, false, true}, {"not sure", "n", true, false, false, false},
        {"no network", "yyy", false, false, false, true}, {"no network, gives up", "yyn", false, false, false, false},
        {"a silent cloud", "yyy", true, true, false, true}, {"a silent cloud, gives up", "yn", true, true, false, false},
        {"not revoked", "yyy", true, false, true, true}, {"not revoked, gives up", "yyn", true, false, true, false}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        OpenProfileMenu();
        // The event belongs to the current child, so this is chosen first; later the test checks
        // that no such event stays behind.
        Family().ProfileManager->SetCurrent(Family().ProfileManager->Get("child1"));
        Family().TamboroEventManager->TriggerMilestoneEvent("first castle");
        bool online = c.isOnline;
        Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
        service.mood = online ? FamilyService::Fine : FamilyService::Cut;
        service.refusesRevocation = c.isRefused;
        line->networkError = !online || c.isCloudSilent;
        if (c.isCloudSilent) line->delay = 5;
        ASSERT_TRUE(Tap("Account/Log out"));
        for (char answer : std::string(c.answers)) ASSERT_TRUE(Answers(answer == 'y'));
        // Nothing is awaited here, time just passes. After giving up it is longer, so that a
        // log-out which went on regardless would have time to show.
        Wait(c.isLoggedOut ? 0.5f : 2, [] { return false; });
        service.mood = FamilyService::Fine;
        service.refusesRevocation = false;
        line->networkError = false;
        line->delay = 0.05f;
        // Giving up leaves parent, both children and the save untouched. The log-out is then
        // repeated with all lines working, so that the checks below hold for these cases too.
        if (!c.isLoggedOut) {
            EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
            EXPECT_EQ(Family().ProfileManager->Count(), 2);
            EXPECT_TRUE(HasSave("child1"));
            online = true;
            ASSERT_TRUE(Tap("Account/Log out") && Answers(true));      // may change her mind
        } else if (!online) {
            ASSERT_TRUE(Answers(true));                    // still no network
            online = true;
            ASSERT_TRUE(Answers(true));
        }
        ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
        ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Skip"));
        ASSERT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
        EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());
        EXPECT_EQ(Family().ProfileManager->Count(), 0);
        // True for the log-outs that went through while the cloud couldn't be reached. In "not
        // revoked" the cloud did work, so nothing has to wait; in "no network, gives up" the
        // second log-out saved it.
        bool isUnsaved = c.isLoggedOut && (!c.isOnline || c.isCloudSilent);
        EXPECT_EQ(HasSave("child1"), isUnsaved);           // what no cloud has waits here for its owner
        EXPECT_FALSE(HasSave("child2"));
        EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "auto");
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 0);
        EXPECT_FALSE(ProfileContextManager::Status()->TutorialDone());
        EXPECT_TRUE(Family().TamboroEventManager->UnsentEvents().empty());         // it names a child
        ExpectNoSecrets();
        if (isUnsaved) {
            // The owner comes back and finds the 42 coins, which were on this tablet alone.
            ASSERT_TRUE(LogIn());
            EXPECT_EQ(Coins("child1"), 42);
        }
        // Service and cloud belong to the test and not to the app, so they are emptied by hand
        // before SetUp begins the next case.
        service.Forget();
        cloud = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
        TearDown();
        SetUp();
    }
}
TEST_F(ProfileMenuTest, TheNextOwnerFindsNothingWhereverALogoutEnds)
{
    AddTwo();
    std::vector<std::filesystem::path> ends;               // what the tablet holds as the children go, one by one
    // Copies the whole data folder whenever a child is removed, which gives the state the tablet
    // would be in had the app ended at that moment. Two children make two copies, ending in -end0
    // and -end1.
    auto listening = Family().ProfileManager->onRemoved() += [&](const Tamboro::Profiles::AnyProfile&) {
        ends.push_back(data.string() + "-end" + std::to_string(ends.size()));
        std::filesystem::copy(data, ends.back(), std::filesystem::copy_options::recursive);
    };
    ASSERT_TRUE(Done(Family().LoginAccessController->Logout()));
    EXPECT_EQ(ends.size(), 2u);
    for (auto& end : ends) {
        SCOPED_TRACE(end);
        // The engine is closed before its folder is exchanged for the copy, and reset before the
        // start, so that nothing held in memory hides what the copy says.
        Engine::Close();
        std::filesystem::remove_all(data);
        std::filesystem::rename(end, data);
        Engine::Reset();
        Start();
        Wait(10, [] { return Where() != "TamboroFamilyIntro" && IsFree(); });
        // Two outcomes are right: the tablet is still the family's and child1 has the 42 coins
        // after synchronizing, or it is nobody's and holds neither profiles nor coins. A mixture
        // of the two isn't.
        if (Family().LoginAccessController->CurrentUserID() == "parent") {         // it is still theirs
            ASSERT_TRUE(Done(Family().ProfileManager->Synchronize({}, nullptr)));
            EXPECT_EQ(Coins("child1"), 42);
            continue;
        }
        EXPECT_EQ(Family().ProfileManager->Count(), 0);
        EXPECT_EQ(ProfileContextManager::Status()->Coins(), 0);
    }
}
TEST_F(ProfileMenuTest, WhoGetsTheTabletNextIsNoParent)
{
    // Stands for laying the tablet aside and taking it up again. It must end what a passed gate
    // has opened, the question about the log-out as well as the menu behind it.
    auto leave = [] { Engine::Pause(true); Engine::Pause(false); };
    OpenProfileMenu();
    ASSERT_TRUE(Tap("Account/Log out") && Wait(2, [] { return Shown("ChoiceDialog(Clone)"); }));
    leave();
    EXPECT_TRUE(Wait(2, [] { return !Shown("ChoiceDialog(Clone)"); }));
    EXPECT_FALSE(Shown("Account/Log out"));
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    leave();                                               // at the gate, which a parent passes all the same
    ASSERT_TRUE(PassGate());
    EXPECT_TRUE(Wait(5, [] { return Shown("Account/Log out"); }));
}
TEST_F(ProfileMenuTest, AParentHearsOfALogoutThatAListCameBetween)
{
    OpenProfileMenu();
    // The slow line keeps the log-out busy for a second, so that the synchronizing started 0.3
    // seconds later falls in its middle. The log-out then has to say that it didn't finish, and
    // the second try must remove the children.
    line->delay = 1;
    ASSERT_TRUE(Tap("Account/Log out") && Answers(true));
    Wait(0.3f, [] { return false; });
    auto late = Family().ProfileManager->Synchronize({}, [](auto&, auto&) { return true; });
    ASSERT_TRUE(Answers(true));                            // tries again
    EXPECT_TRUE(Wait(9, [] { return Family().ProfileManager->Count() == 0; }));
    // Lets the late synchronizing come to its end before the test does; whether it succeeds
    // doesn't matter.
    Done(late);
}
TEST_F(ProfileMenuTest, AnHourLaterAParentStillAddsAChild)
{
    OpenProfileMenu();
    // The service no longer knows the access token, as if it had run out. Adding a child must get
    // a new one by itself instead of failing.
    service.owners.erase(service.access["parent"]);
    EXPECT_TRUE(Done(Family().ProfileManager->SynchronizedCreate("Ottokar")));
}
// Whatever their mother does when the first one seems not to have been added
TEST_F(ProfileMenuTest, ABadLineGivesNoCoinsToASibling)
{
    auto isForm = [] { auto* form = FindFirst<TamboroFamily::Profiles::View::GameProfileCreatorView>(); return form && form->Visible(); };
    auto add = [&](const char* name) {
        // The form may open by itself when there is no child yet; if it doesn't within 3 seconds,
        // the bag for a new child is tapped.
        if (!Wait(3, isForm)) { ASSERT_TRUE(Tap("NewBag(Clone)")); }
        Engine::Step(60);
        Input::Type(name);
        ASSERT_TRUE(Tap("New/Column/Done"));
    };
    std::pair<const char*, std::function<void()>> ways[] = {
        {"adds the next one", [] {}}, {"comes back later", [this] { ASSERT_TRUE(Done(Family().GoToProfileMenu())); }},
        {"comes back while the line is bad", [&] {
            // The form must come up even though the list of children hangs, hence the long wait.
            // The list answers again before the next child is added.
            service.isListSilent = true;
            ASSERT_TRUE(Done(Family().GoToProfileMenu()) && Wait(60, isForm));
            service.isListSilent = false;
        }},
        {"adds the next one on the other tablet, and comes back", [this] {
            service.children.insert("child0");             // and it stands first in the list
            ASSERT_TRUE(Done(Family().GoToProfileMenu()));
            ASSERT_TRUE(Wait(5, [] { return Family().ProfileManager->Count() == 2; }));
        }},
        {"adds the next one on the other tablet, and the app has ended", [this] {
            // The service keeps its children sorted, so child0 comes before child1. Giving the
            // coins to whichever child is first in the list would now be wrong.
            service.children.insert("child0");
            Kill();
            Start();
            ASSERT_TRUE(PassGate());
            ASSERT_TRUE(Wait(5, [] { return Family().ProfileManager->Count() == 2; }));
        }}};
    for (auto& [way, goOn] : ways) {
        SCOPED_TRACE(way);
        Play();
        ProfileContextManager::Status()->SetTutorialDone(true);
        ProfileContextManager::Status()->SetHasPlayedPuzzle(true);
        // Coins won before there was an account. They belong to the first child that is added, and
        // to no other.
        ProfileContextManager::Status()->SetCoins(42);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()) && LogIn() && PassGate());
        // The service adds Mia as child1 but its answer is lost, so the app believes that nothing
        // was added. Whatever the mother does next, child1 must end up with the 42 coins and the
        // second child with 0.
        service.losesAnswer = true;
        add("Mia");
        ASSERT_TRUE(Answers(true));
        goOn();
        // In the last two ways the other tablet has brought the second child already, so Emil is
        // added just in the first three.
        if (Family().ProfileManager->Count() < 2) add("Emil");
        ASSERT_TRUE(Wait(5, [] { return Family().ProfileManager->Count() == 2; }));
        auto* second = service.children.contains("child2") ? "child2" : "child0";
        EXPECT_EQ(Coins(second), 0);
        EXPECT_EQ(Coins("child1"), 42);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()));
        // A second tablet shows what has reached the cloud; the first one might hide a wrong save
        // behind its own.
        Take(1);
        Play();
        ASSERT_TRUE(LogIn());
        EXPECT_EQ(Coins(second), 0);
        EXPECT_EQ(Coins("child1"), 42);
        service.Forget();
        cloud = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
        TearDown();
        // The round ended on the second tablet, so the folder of the first is cleared here and the
        // count set back, between TearDown and SetUp, when no app is using it.
        std::filesystem::remove_all(Folder(0));
        tablet = 0;
        SetUp();
    }
}
TEST_F(ProfileMenuTest, PicturesStayWithTheirChildrenOnEachTablet)
{
    using TamboroFamily::Profiles::View::GameProfileButton;
    // Maps the child's id to its picture, so that two looks can be compared whatever the order of
    // the bags.
    auto shown = [] {
        std::map<std::string, std::string> pictures;
        for (auto* bag : FindAll<GameProfileButton>()) pictures[bag->Profile().id] = bag->picture->PictureName();
        return pictures;
    };
    auto look = [&] {
        EXPECT_TRUE(Done(Family().GoToProfileMenu()));
        if (Wait(1, [] { return FindFirst<ParentsGateDialog>(); })) PassGate();
        Wait(3, [] { return false; });                     // the list is refreshed behind the shown one
        return shown();
    };
    Play();
    service.children = {"child9"};
    ASSERT_TRUE(LogIn());
    // The picture that child9 has while alone. It must keep it when child18 joins, although both
    // would get the same one and child18 comes first.
    auto older = look();
    service.children.insert("child18");                    // both ids lead to the same picture, and the service lists this one first
    auto both = look();
    ASSERT_EQ(both.size(), 2u);
    EXPECT_EQ(both["child9"], older["child9"]);
    EXPECT_NE(both["child9"], both["child18"]);
    // Three more looks must give the same pictures: after a log-out on this tablet, on another
    // tablet, and there after a start with service and cloud cut off, where they can come only
    // from what it has stored.
    ASSERT_TRUE(Done(Family().LoginAccessController->Logout()) && LogIn());
    EXPECT_EQ(look(), both);
    Take(1);
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(look(), both);
    Kill();                                                // nobody has played here yet
    service.mood = FamilyService::Cut;
    line->networkError = true;
    Start(false);
    ASSERT_TRUE(PassGate() && Wait(5, [] { return Shown("Place 2/Bag(Clone)"); }));
    EXPECT_EQ(shown(), both);
}
TEST_F(ProfileMenuTest, ALostAnswerMakesNoTwin)
{
    OpenProfileMenu();
    auto add = [this] {
        ASSERT_TRUE(Tap("NewBag(Clone)"));
        Engine::Step(30);
        Input::Type("Ottokar");
        ASSERT_TRUE(Tap("New/Column/Done"));
    };
    // The service has the child but the app doesn't know it. Adding the same name again must find
    // that child: two and one make 3 on both sides, not 4.
    service.losesAnswer = true;
    add();
    ASSERT_TRUE(Answers(true));
    add();
    EXPECT_TRUE(Wait(5, [] { return Family().ProfileManager->Count() == 3; }));
    EXPECT_EQ(service.children.size(), 3u);
    add();                                                 // but two may have the same name
    EXPECT_TRUE(Wait(5, [] { return Family().ProfileManager->Count() == 4; }));
}
