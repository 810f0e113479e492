/*
 * Carries a sign-in with a device account from the platform's bridge to the login page in the
 * browser. SignIn awaits the bridge, then hands the page either the token with its email or the
 * text of the error. Both ways go through Page(), which looks the browser up anew at each call and
 * fails where that browser has no part for this sign-in.
 */
#include "family/login/GoogleSignInBridge.h"
#include "engine/content/Types.h"
#include "family/login/AndroidBrowsers.h"

namespace Tamboro::Family::Login {
static Nimbal::Backend::Browser::IBrowserWithGoogleSignIn& Page()
{
    auto* browser = dynamic_cast<Nimbal::Backend::Browser::IBrowserWithGoogleSignIn*>(Nimbal::Backend::Browser::BrowserUtils::PlatformBrowser().get());
    if (!browser) throw Failure("the login page takes no account of this device");
    return *browser;
}
void GoogleSignInBridge::NotifyGoogleAuthToken(const std::string& token, const std::string& email) { Page().NotifyGoogleAuthToken(token, email); }
void GoogleSignInBridge::NotifyGoogleAuthError(const std::string& error) { Page().NotifyGoogleAuthError(error); }

Task<> GoogleSignInBridge::SignIn()
{
    auto signIn = TheBridges().signIn;
    std::optional<std::string> failure;
    try {
        auto account = co_await signIn->SignIn(configuration);
        NotifyGoogleAuthToken(account.idToken, account.email);
    } catch (const Cancelled&) {                           // the page still waits for another way
    } catch (const std::exception& e) {
        failure = e.what();
        Log::Info("GoogleSignInBridge error: " + TextOf(std::current_exception()));
    }
    // Empty after a success and after a cancellation, so the page hears of real failures only.
    if (failure) NotifyGoogleAuthError(*failure);
}
DESCRIBE(GoogleSignInBridge, Component) { METHOD(UserClickedSignInButton) METHOD(StatusChange) }
}
