/*
 * Checks two Android browsers and the sign-in bridge against a plugin that writes down what it is
 * asked. Phone adds a line for each call and Calls takes them away, so an expectation covers what
 * happened since the last one. SetUp puts Phone and Account into the bridges before a test makes
 * its browser.
 */
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"
#include "family/login/AndroidBrowsers.h"
#include "family/login/GoogleSignInBridge.h"
#include "support/EngineTest.h"

using namespace Nimbal::Backend::Browser;

struct Phone : AndroidPlugins {
    std::string calls;
    // The first argument is left out of the record. Text stands as it is, a bool becomes yes or
    // no, and another kind of argument is written as activity.
    void Call(std::string_view, std::string_view method, const std::vector<Argument>& arguments) override
    {
        calls += method;
        for (auto& a : arguments) calls += std::holds_alternative<std::string>(a) ? " " + std::get<std::string>(a) : std::holds_alternative<bool>(a) ? (std::get<bool>(a) ? " yes" : " no") : " activity";
        calls += "\n";
    }
};
struct Account : DeviceSignIn {
    // When set, SignIn throws it instead of giving a token.
    std::exception_ptr failure;
    Task<DeviceSignIn::Account> SignIn(std::string clientId) override
    {
        if (failure) std::rethrow_exception(failure);
        co_return DeviceSignIn::Account{"token of " + clientId, "ada@example.com"};
    }
};
struct FamilyBrowsersTest : EngineTest {
    std::shared_ptr<Phone> phone = std::make_shared<Phone>();
    std::shared_ptr<Account> account = std::make_shared<Account>();
    void SetUp() override
    {
        EngineTest::SetUp();
        TheBridges().plugins = phone;
        TheBridges().signIn = account;
    }
    std::string Calls() { return std::exchange(phone->calls, ""); }
};

TEST_F(FamilyBrowsersTest, APageLeadsBackByALink)
{
    std::string back;
    auto browser = std::make_shared<AndroidBrowserChromeCustomTabs>();
    browser->Returned = [&](const std::string& url) { back = url; return true; };
    browser->OpenURL("https://login.example/?user_token=hidden&x=1", true, false);
    EXPECT_EQ(Calls(), "showWebView activity https://login.example/?user_token=hidden&x=1 yes\n");
    // The plugin gets the whole address, but the log must not show the user token in it.
    for (auto& entry : log) EXPECT_EQ(entry.text.find("hidden"), std::string::npos);
    Device::OpenedBy("mozzles://login?code=7", 1);
    EXPECT_EQ(back, "mozzles://login?code=7");
    browser->Dismiss();
    // After Dismiss a link must not reach Returned, so back keeps code 7.
    Device::OpenedBy("mozzles://login?code=8", 2);
    EXPECT_EQ(back, "mozzles://login?code=7");
    EXPECT_EQ(Calls(), "closeWebView\n");
}
TEST_F(FamilyBrowsersTest, TheDevicesAccountLogsInOnAFullPageOnly)
{
    auto browser = std::make_shared<AndroidBrowserWithGoogleSignIn>();
    BrowserUtils::SetPlatformBrowser(browser);
    auto* bridge = (new SceneObject("GoogleSignInBridge"))->Add<Tamboro::Family::Login::GoogleSignInBridge>();
    bridge->Initilize("web");
    browser->ClearBrowsingData();
    EXPECT_EQ(Calls(), "clearBrowsingData\n") << "the parent who logs out has logged in on another day";
    // This page is not a full one: the click, the clearing and the dismissal must pass without a
    // word to the plugin.
    browser->OpenURL("https://login.example/", false, false);
    ::Call(*bridge, "UserClickedSignInButton", "");
    browser->ClearBrowsingData();
    browser->Dismiss();
    EXPECT_EQ(Calls(), "");
    browser->OpenURL("https://login.example/", false, true);
    ::Call(*bridge, "UserClickedSignInButton", "");
    EXPECT_EQ(Calls(), "showWebView https://login.example/ no\nnotifyGoogleAuthToken token of web ada@example.com\n");
    account->failure = std::make_exception_ptr(Failure("no account"));
    ::Call(*bridge, "UserClickedSignInButton", "");
    EXPECT_EQ(Calls(), "notifyGoogleAuthError no account\n");
    // Backing out is no error: the page hears of the failure above but not of this one.
    account->failure = std::make_exception_ptr(Cancelled());
    ::Call(*bridge, "UserClickedSignInButton", "");
    EXPECT_EQ(Calls(), "");
}
