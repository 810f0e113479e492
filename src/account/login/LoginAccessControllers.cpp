#include "account/login/LoginAccessControllers.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "cloud/profiles/IProfileStateManager.h"

namespace Veltrix::AccountServices::Login {
using Nimbal::LoginAccess::LoginAccessException;
using Tamboro::Profiles::AnyProfile;
using Utilities::LoginAccessControllerExtensions::MessageOf;
using namespace Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions;
namespace Extensions = Profiles::ProfileExtensions;

static void CleanBeforeLogin(const ProfileManager& profiles, Nimbal::Glocalization::LocaleManager& locales)
{
    if (profiles->Count() == 0) return;
    Log::Warning("Cleaning unwanted profiles before logging in");
    profiles->Clear();
    locales.SetLocaleUI(locales.DefaultLocaleUI());        // not theirs, which new children would keep
}
// Wrapped in our words; a cancellation stays one
[[noreturn]] static void Fail(const std::string& text, std::exception_ptr why)
{
    if (FindFailure<Cancelled>(why)) std::rethrow_exception(why);
    throw LoginAccessException(text, why);
}
// The cloud's game is newer and couldn't be taken over: nothing here is worth keeping the user in
static bool IsRefusedState(const std::exception_ptr& failure) { return FindFailure<Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizationException>(failure); }

// ---- pupils ---------------------------------------------------------------------------------------------------
Task<User> StudentLoginAccessController::Login(CancellationToken token)
{
    Log::Info("===> Start login for student");
    teacherMode->SetActive(false);
    auto user = co_await plain->Login(token);
    std::exception_ptr failure;
    try { co_await FetchProfile(user, token); }
    catch (...) { failure = std::current_exception(); }
    if (!failure) co_return user;
    if (plain->LoggedIn()) co_await plain->Logout(CancellationToken(), false);     // nobody is logged in without a profile
    Fail("Impossible to synchronize: " + MessageOf(failure), failure);
}
Task<> StudentLoginAccessController::FetchProfile(User user, CancellationToken token)
{
    AnyProfile profile = std::make_shared<Tamboro::Profiles::Profile>(user->Id(), user->UserName());
    Extensions::SetAvatar(*profile, Extensions::NoAvatar);
    CleanBeforeLogin(profileManager, *localeManager);
    co_await SynchronizedAddAndSelect(profileManager, profile, token);
    FillGaps(profile);
}
// An empty avatar asks for one
void StudentLoginAccessController::FillGaps(const AnyProfile& profile)
{
    bool hadNone = Extensions::GetAvatar(*profile) == Extensions::NoAvatar, spokeNone = Extensions::GetCultureName(*profile).empty();
    if (hadNone) Extensions::SetAvatar(*profile, "");
    if (spokeNone) Extensions::SetCulture(*profile, localeManager->DefaultLocaleUI()->CultureInfo());
    if (hadNone || spokeNone) Detach(SynchronizedUpdate(profileManager, profile));
}
Task<User> StudentLoginAccessController::Logout(CancellationToken token, bool forceLogout)
{
    Log::Info("===> Logging out student");
    dataStorageManager->PersistChanges();
    auto profile = profileManager->Current();
    if (!forceLogout && profile) co_await SendAndRemove(profile, token);
    profileManager->Clear();                               // nobody is current any more: who was refused doesn't play on, either
    Detach(userPlaySessionManager->Quit());
    teacherMode->SetActive(false);
    co_return co_await plain->Logout(token, false);
}
Task<> StudentLoginAccessController::SendAndRemove(AnyProfile profile, CancellationToken token)
{
    dataStorageManager->SetEnabled(profile->Id(), false);  // what is sent is the last
    std::exception_ptr failure;
    try { co_await SynchronizedRemove(profileManager, profile, token); }
    catch (...) { failure = std::current_exception(); }
    if (!failure) co_return;
    if (IsRefusedState(failure)) {
        profileManager->Remove(profile);
        co_return;
    }
    dataStorageManager->SetEnabled(profile->Id(), true);
    Fail("Impossible to synchronize: " + MessageOf(failure), failure);
}

// ---- teachers and parents -----------------------------------------------------------------------------------
Task<User> TeacherLoginAccessController::Login(CancellationToken token)
{
    Log::Info("===> Logging in teacher");
    auto user = co_await plain->Login(token);
    CleanBeforeLogin(profileManager, *localeManager);
    teacherMode->SetActive(true);
    co_return user;
}
Task<User> TeacherLoginAccessController::Logout(CancellationToken token, bool forceLogout)
{
    Log::Info("===> Logging out teacher");
    dataStorageManager->PersistChanges();                  // a child may be playing
    auto profiles = profileManager->Profiles();
    if (!forceLogout) co_await SynchronizeBeforeLogout(profileManager, profiles, token);
    for (auto& p : profiles) {
        try {
            if (!forceLogout) dataStorageManager->SetEnabled(p->Id(), false);      // a refused child may be playing: the coin in its hand is written as the game ends
            profileManager->Remove(p);
        } catch (const std::exception&) { ReportFailure(std::current_exception()); }
    }
    profileManager->Clear();
    teacherMode->SetActive(false);
    auto user = co_await plain->Logout(token, false);
    co_await userPlaySessionManager->Quit();
    co_return user;
}

// ---- who is it --------------------------------------------------------------------------------------------------
template<class T> static Task<User> AsUser(Task<std::shared_ptr<T>> asked)
{
    auto user = co_await asked;
    co_return user;
}
Task<User> UserServiceAdapter::GetUserInfo(CancellationToken token)
{
    if (userTypeManager->UserType() == Controllers::UserType::Student) return AsUser(userStudentService->GetUserInfo(std::move(token)));
    return AsUser(userTeacherService->GetUserInfo(std::move(token)));
}
std::shared_ptr<Nimbal::Backend::UserBackend::IAuthenticable> UserServiceAdapter::Current() const
{
    switch (userTypeManager->UserType()) {
    case Controllers::UserType::Student: return std::dynamic_pointer_cast<IAuthenticable>(userStudentService);
    case Controllers::UserType::Teacher:
    case Controllers::UserType::Parent: return std::dynamic_pointer_cast<IAuthenticable>(userTeacherService);
    }
    throw std::out_of_range("UserType");
}
}
