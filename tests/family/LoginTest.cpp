#include "family/FamilyTablet.h"

struct LoginMenuTest : FamilyTablet {
    int succeeded = 0, failed = 0;
    void Open(bool asks, bool skipShared, bool skipWeb)
    {
        UsePages();
        succeeded = failed = 0;
        ASSERT_TRUE(Done(Family().GoToTamboroFamilyLoginMenu(asks, skipShared, skipWeb, [this] { ++succeeded; }, [this] { ++failed; })));
    }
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
    Login::SharedLoginUser ada{"Ada", "parent", "Ada", nullptr, std::make_shared<Login::SharedLoginOauthData>(), Family().LoginService->Environment()};
    ada.oauth->id_token = "id-parent";
    ada.oauth->device_secret = "secret-parent";
    Family().LoginService->SharedLogins()->AddUserToSharedKeystore(ada);
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Play"));                // a child
    EXPECT_TRUE(Ends() && failed);
    EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());

    bool online = false;
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Account"));
    EXPECT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Close"));       // no network: the account stays on offer
    online = true;
    EXPECT_TRUE(Tap("Known account/Account"));
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
}
TEST_F(LoginMenuTest, ThePageLogsInHoweverOftenItIsOpened)
{
    Play();
    Open(false, true, false);
    ASSERT_TRUE(PassGate() && PageOpens(1));
    auto& data = *Family().Session->Data;
    auto address = page->opened[0];
    EXPECT_TRUE(address.starts_with("https://login.example.com/login?a=1&appName=Mozzles&appVersion=" + Device::AppVersion())) << address;
    EXPECT_NE(address.find("&prompt=login&stubUser=true&stubUserId=" + data.userId() + "&stubUserToken=" + data.token->access_token), std::string::npos) << address;
    auto refresh = Family().LoginAccessController->RefreshSession();   // is no login
    ASSERT_TRUE(Done(refresh));
    EXPECT_EQ(succeeded + failed, 0);

    ASSERT_TRUE(Tap("Log in/Card/Cancel") && PageOpens(2));
    page->LeadBack("error=access_denied");
    ASSERT_TRUE(Tap("Log in/Card/Retry") && PageOpens(3));
    service.mood = FamilyService::CutAfterToken;
    page->LeadBack("code=parent");
    ASSERT_TRUE(Wait(5, [] { return Shown("ChoiceDialog(Clone)"); }));
    EXPECT_FALSE(Shown("Log in/Card/Cancel"));
    service.mood = FamilyService::Fine;
    ASSERT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Yes") && PageOpens(4));
    page->LeadBack("code=parent");
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
    for (auto& e : log) EXPECT_EQ(e.text.find("eyJ"), std::string::npos) << e.text;
}
TEST_F(LoginMenuTest, WhoWantsNoAccountIsAskedTwice)
{
    Play();
    Open(true, true, false);
    ASSERT_TRUE(PassGate());
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
    ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Sign up") && PageOpens(1));
    EXPECT_TRUE(page->opened[0].starts_with("https://login.example.com/join?a=1"));
    EXPECT_EQ(page->opened[0].find("prompt=login"), std::string::npos);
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
