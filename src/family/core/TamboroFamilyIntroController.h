#pragma once
#include "family/login/SharedLogin.h"
#include "family/screens/LoadingScreenViewController.h"

namespace Tamboro::Family {
// Where the family's game begins: looks who is logged in and leads on. Children wait for nobody's answer: when it takes too
// long they play, and the rest goes on behind the game, unseen. Whoever can't be signed in plays with what the tablet has.
class TamboroFamilyIntroController : public Component {
    DESCRIBED(TamboroFamilyIntroController)
public:
    static constexpr float longestWait = 3;                // seconds
    static bool firstRun;                                  // no intro was here before
    Ref<ScreenController> loadingScreen;
    void Start() override;
    void Destroyed() override { hasLeft = true; }
protected:
    virtual void GoToGameOrAppsHub();                      // once
    Ref<TamboroFamilyManager> manager;
private:
    Task<> Initialize();
    Task<> LeaveInTime();
    Task<> CheckIfSessionNeedsRefreshing();
    bool SessionExpired() const;
    Task<> RefreshExpiredSession();
    Task<> DetermineFirstScreen();
    Task<> LoginWithStubUserFromSharedLogin(Login::SharedLoginUser user);
    Task<> LoadOrCreateStubUser();
    Task<bool> GoToLogin(bool skipWebLogin);               // whether a parent has logged in
    Task<> GoToSharedLoginWithoutWebLogin();
    Task<> ForceLogin();
    Task<> ProceedToGame();
    void Enter();
    Task<bool> TryLogin(Task<> login);                     // fails only when it is cancelled
    bool hasLeft = false, isRefused = false;               // the server knows the account's token no more
};
}
