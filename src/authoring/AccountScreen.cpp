#include "authoring/AccountScreen.h"
#include "engine/content/Types.h"
#include "framework/persistence/DataStorageManager.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::Backend::UserBackend;
using namespace Nimbal::Backend::UserBackend::Testing;
using Nimbal::Backend::OAuth::AuthorizationToken;

// Asks for a pupil first, then for a teacher
struct AnyUserService : Shared, IUserService<IUserInfo> {
    std::shared_ptr<::UserBackend::Users::UserStudentServiceStub> pupils;
    std::shared_ptr<UserTeacherServiceStub> teachers;
    Task<std::shared_ptr<IUserInfo>> GetUserInfo(CancellationToken token) override
    {
        auto pupil = co_await pupils->GetUserInfo(token);
        if (pupil) co_return pupil;
        auto teacher = co_await teachers->GetUserInfo(token);
        co_return teacher;
    }
};

void AccountScreen::Created()
{
    using namespace Nimbal::Persistence;
    who = std::make_shared<AuthenticatorStub>();
    oauth = std::make_shared<Nimbal::Backend::OAuth::OAuthManagerStub>();
    auto network = std::make_shared<NetworkStub>();
    auto users = std::make_shared<AnyUserService>();
    users->pupils = std::make_shared<::UserBackend::Users::UserStudentServiceStub>(school, who, network);
    users->teachers = std::make_shared<UserTeacherServiceStub>(school, who, network);
    groups = std::make_shared<GroupServiceStub>(school, who, network);
    auto storage = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), Files::DataFolder() / "account.json"));
    Veltrix::AccountServices::Storage::DataStorageManager::Load(*storage, "Account: ");
    controller = std::make_shared<Nimbal::LoginAccess::LoginAccessController>(oauth, users, storage, Nimbal::LoginAccess::LoginAccessController::Settings{false});
    try { controller->LoadSession(); }
    catch (const std::exception&) { storage->DeleteKey(Nimbal::LoginAccess::LoginAccessController::Key); }
    if (auto token = oauth->CurrentToken()) who->SetAuthToken(token->AccessToken());
    Detach(Tell(""));
}
Task<> AccountScreen::Login(std::string token)
{
    if (controller->LoggedIn()) co_await Leave();
    auto granted = std::make_shared<AuthorizationToken>(token, 3600, "refresh", "public", "Bearer");
    granted->SetIssuedAt(DateTime::Now());
    oauth->SetCurrentToken(granted);
    who->SetAuthToken(token);
    co_await controller->Login(Token());
    co_await Tell("");
}
Task<> AccountScreen::Leave()
{
    if (!controller->LoggedIn()) co_return;
    CancellationToken none;
    co_await controller->Logout(none, false);
    who->SetAuthToken("");
    co_await Tell("");
}
Task<> AccountScreen::JoinClass()
{
    std::string news, typed = code->Text();
    code->SetText("");
    try { co_await groups->JoinGroup(typed, Token()); }
    catch (const Nimbal::Backend::BackendException&) { news = "No class has this code"; }
    co_await Tell(news);
}
Task<> AccountScreen::Tell(std::string news)
{
    auto user = controller->CurrentUser();
    greeting->text = user ? "Hello " + user->UserName() + "!" : "Nobody is logged in";
    std::string lines = news.empty() ? "" : news + "\n";
    if (user) {
        auto mine = co_await groups->GetGroupsInfo(Token());
        for (auto& g : mine) {
            lines += g->name + " (" + g->code + "):";
            for (auto& p : g->profiles) lines += " " + p->identifier;
            lines += "\n";
        }
    }
    classes->text = lines;
}
DESCRIBE(AccountScreen, Component) { FIELDS(school, greeting, classes, code) METHOD(Pupil) METHOD(Teacher) METHOD(LogOut) METHOD(Join) }
}
