#include "authoring/AccountScreen.h"
#include "engine/content/Types.h"
#include "framework/persistence/DataStorageManager.h"
#include "shell/progress/ProfileStateManager.h"
#include "shell/progress/StorageUtility.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::Backend::UserBackend;
using namespace Nimbal::Backend::UserBackend::Testing;
using Nimbal::Backend::OAuth::AuthorizationToken;
using namespace Tamboro::Profiles;
namespace State = Tamboro::Profiles::Synchronization::State;

// Asks for a pupil first, then for a teacher
struct AnyUserService : Shared, IUserService<IUserInfo> {
    std::shared_ptr<::UserBackend::Users::UserStudentServiceStub> pupils;
    std::shared_ptr<UserTeacherServiceStub> teachers;
    Task<std::shared_ptr<IUserInfo>> GetUserInfo(CancellationToken token) override
    {
        // A null answer here means the token is no pupil's, and only then are the teachers asked.
        // An exception ends the search at once.
        auto pupil = co_await pupils->GetUserInfo(token);
        if (pupil) co_return pupil;
        auto teacher = co_await teachers->GetUserInfo(token);
        co_return teacher;
    }
};

// Sends each new state of the game to the cloud
class CommitTrigger : public Tamboro::Synchronization::SynchronizationTrigger<State::ProfileStateCloudSynchronizer, AnyProfile>, public IObserver<Tamboro::Synchronization::ICommit>, public std::enable_shared_from_this<CommitTrigger> {
public:
    // The synchronisation is detached, so whoever made the commit doesn't wait for the cloud.
    void OnNext(const Tamboro::Synchronization::AnyCommit&) override { Detach(Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*Synchronizer())); }
    void OnError(std::exception_ptr) override {}
    void OnCompleted() override {}
    // The field is emptied before the subscription is disposed, so a second call finds nothing to
    // do.
    void Dispose() override { if (auto s = std::exchange(listening, nullptr)) s->Dispose(); }
protected:
    // shared_from_this needs an owner that is a shared_ptr: OpenGame makes the trigger with
    // make_shared. Without one this would throw.
    void Initialize() override { listening = Synchronizer()->StateManager->Subscribe(shared_from_this()); }
private:
    std::shared_ptr<IDisposable> listening;
};

// Builds the services in the order in which they need each other: profiles before sessions, the
// authenticator and the network before the user and group services, and the loaded storage before
// the controller.
void AccountScreen::Created()
{
    using namespace Nimbal::Persistence;
    namespace Memory = Tamboro::CloudStorage::Stubs;
    cloud = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("school", std::make_shared<Memory::NetworkStub>(0.2f), std::make_shared<Memory::CloudStorageStub>());
    // It starts without storages; OpenGame adds the pupil's save and CloseGame takes it out again.
    storages = std::make_shared<AccountServices::Storage::DataStorageManager>(AccountServices::Storage::DataStorageManager::Settings(), std::vector<std::shared_ptr<IFullDataStorage>>());
    profiles = std::make_shared<ProfileManager>(ProfileManager::DefaultCapacity);
    sessions = std::make_shared<Session::ProfileSessionManagerStub>(profiles);
    who = std::make_shared<AuthenticatorStub>();
    oauth = std::make_shared<Nimbal::Backend::OAuth::OAuthManagerStub>();
    auto network = std::make_shared<NetworkStub>();
    auto users = std::make_shared<AnyUserService>();
    // Pupils, teachers and groups share one authenticator, so a token set on it once holds for all
    // three.
    users->pupils = std::make_shared<::UserBackend::Users::UserStudentServiceStub>(school, who, network);
    users->teachers = std::make_shared<UserTeacherServiceStub>(school, who, network);
    groups = std::make_shared<GroupServiceStub>(school, who, network);
    auto storage = std::make_shared<FileBaseDataStorage>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), Files::DataFolder() / "account.json"));
    // The file must be read before LoadSession below, which looks for the last login in this
    // storage.
    Veltrix::AccountServices::Storage::DataStorageManager::Load(*storage, "Account: ");
    controller = std::make_shared<Nimbal::LoginAccess::LoginAccessController>(oauth, users, storage, Nimbal::LoginAccess::LoginAccessController::Settings{false});
    // A stored session that can't be restored is deleted, so the next start doesn't stumble over
    // it, and the screen opens with nobody logged in.
    try { controller->LoadSession(); }
    catch (const std::exception&) { storage->DeleteKey(Nimbal::LoginAccess::LoginAccessController::Key); }
    // A restored session doesn't pass through Login, so the authenticator gets its token here.
    if (auto token = oauth->CurrentToken()) who->SetAuthToken(token->AccessToken());
    // The cast gives null for a teacher as well as for nobody, and then no game is opened.
    if (auto pupil = std::dynamic_pointer_cast<UserStudentInfo>(controller->CurrentUser())) Detach(OpenGame(pupil->id));
    Detach(Tell(""));
}
Task<> AccountScreen::Login(std::string token)
{
    if (controller->LoggedIn()) co_await Leave();
    auto granted = std::make_shared<AuthorizationToken>(token, 3600, "refresh", "public", "Bearer");
    granted->SetIssuedAt(DateTime::Now());
    // Both need the token before the controller logs in: oauth as the current one, and the
    // authenticator for the services that look up the user.
    oauth->SetCurrentToken(granted);
    who->SetAuthToken(token);
    auto user = co_await controller->Login(Token());
    if (std::dynamic_pointer_cast<UserStudentInfo>(user)) co_await OpenGame(user->Id());
    co_await Tell("");
}
// Closes the game while its pupil is still logged in, and only then logs out. For a teacher
// CloseGame has nothing to do and returns true.
Task<> AccountScreen::Leave()
{
    if (!controller->LoggedIn()) co_return;
    CancellationToken none;
    bool sent = co_await CloseGame();
    // Login and game are left as they were, so the coins aren't lost and the log-out can be tried
    // again.
    if (!sent) { co_await Tell("The cloud doesn't have the coins yet"); co_return; }
    co_await controller->Logout(none, false);
    who->SetAuthToken("");
    co_await Tell("");
}

// ---- the pupil's game -----------------------------------------------------------------------------
Task<> AccountScreen::OpenGame(std::string id)
{
    // CloseGame takes this profile out of the manager again, so what is added here must be undone
    // there.
    auto child = std::make_shared<Profile>(id, "");
    profiles->Add(child);
    auto serializer = std::make_shared<Nimbal::Persistence::JsonUtilitySerializor>();
    auto state = App::Synchronization::ProfileStateManager::Factory(sessions, storages, serializer).Create(child);
    Tamboro::Synchronization::Triggers triggers{std::make_shared<CommitTrigger>()};
    game = std::make_shared<State::ProfileStateCloudSynchronizer>(child, state, cloud, triggers, Tamboro::Synchronization::CloudStorageSynchronizer<>::Settings());
    // The first synchronisation is awaited before the save is opened and the coins are read, so
    // that a game from the cloud can be in place by then. Its result isn't looked at: the game
    // opens even if it isn't Synchronized.
    co_await Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*game);
    game->Initialize();
    // Path and key both come from the pupil's id, which keeps the saves of different pupils apart.
    save = std::make_shared<AccountServices::Storage::FileBaseStorageWithId>(std::make_shared<Nimbal::Persistence::ObjectFileStorer>(serializer, Storage::StorageUtility::GetProfileSavePath(id)), id);
    storages->InitializeAndAdd(save, id);
    AnyProfile playing = child;
    co_await Session::IProfileSessionManagerExtensions::Start(sessions, playing);
    // This comes last, since it reads the coins from the save that was initialised above.
    status = std::make_shared<ProfileStatusManager>(save);
    status->Load(*child);
}
// Stores, pauses and synchronises first, and takes things down only when the cloud has everything.
// Up to that point a failure can be undone by resuming the session. Without a game the answer is
// true, for there is nothing to send.
Task<bool> AccountScreen::CloseGame()
{
    if (!game) co_return true;
    // Held here because the profile is still needed after game has been let go.
    auto child = game->Entity();
    // Written before the synchronisation, so that the last changes go along with it.
    storages->PersistChanges();
    auto session = Session::IProfileSessionManagerExtensions::GetCurrent(*sessions);
    if (session) session->PlaySession()->Pause();          // a newer game from another tablet can come now
    auto reached = co_await Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*game);
    if (reached != Tamboro::Synchronization::SynchronizationState::Synchronized) {
        // The pupil stays in the game, so the pause from above is taken back.
        if (session) session->PlaySession()->Resume();
        co_return false;
    }
    co_await Session::IProfileSessionManagerExtensions::Quit(*sessions, child);
    if (auto open = std::exchange(save, nullptr)) storages->Remove(open);
    status = nullptr;
    game->Dispose();
    game = nullptr;
    profiles->Remove(child);
    co_return true;
}
// Does nothing while no game is open. Each coin is persisted at once and doesn't wait for the
// log-out.
void AccountScreen::Coin()
{
    if (!status) return;
    status->SetCoins(status->Coins() + 1);
    storages->PersistChanges();
}
// Reads coins and state anew in each frame, so nobody has to tell the widgets of a change. Without
// a game the purse shows 0 and the light shows None.
void AccountScreen::Frame()
{
    // The state is the index, so the order must follow SynchronizationState, and a fifth state
    // would need a fifth colour.
    static constexpr Colour lights[] = {{0.85f, 0.3f, 0.25f}, {0.6f, 0.6f, 0.6f}, {0.95f, 0.75f, 0.2f}, {0.3f, 0.7f, 0.35f}};
    purse->text = std::to_string(status ? status->Coins() : 0);
    light->colour = lights[size_t(game ? game->State() : Tamboro::Synchronization::SynchronizationState::None)];
}
Task<> AccountScreen::JoinClass()
{
    // The field is read and emptied before the wait, so a code typed while the server answers
    // isn't wiped out.
    std::string news, typed = code->Text();
    code->SetText("");
    try { co_await groups->JoinGroup(typed, Token()); }
    catch (const Nimbal::Backend::BackendException&) { news = "No class has this code"; }
    co_await Tell(news);
}
// Changes the greeting at once, but the list only after the groups have come. A class "3B" with
// the code "X7" and two pupils becomes the line "3B (X7): ann ben", under the news if there is
// any. With nobody logged in only the news is left.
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
DESCRIBE(AccountScreen, Component) { FIELDS(school, greeting, classes, code, purse, light) METHOD(Coin) METHOD(Pupil) METHOD(Teacher) METHOD(LogOut) METHOD(Join) }
}
