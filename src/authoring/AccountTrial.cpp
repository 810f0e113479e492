#include "authoring/AccountTrial.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "engine/objects/Scenes.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/Progression.h"

namespace Veltrix::AccountServices::Trial {
using namespace Duvorov::Core::Progression;
using Login::Controllers::UserType;
using Nimbal::Persistence::ITextSerializor;

void TrialUsers::OnUserType(UserType to)
{
    type = to;
    Tell();
}
// Goes round the list: with three pupils, index 2 is followed by (2 + 1) % 3 = 0. The list must
// hold at least one.
void TrialUsers::NextPupil()
{
    pupil = (pupil + 1) % pupils.size();
    Tell();
}
// While the stub has no token nothing is written, but type and pupil are remembered for the next
// call. Whatever is neither Student nor Teacher counts as the parent.
void TrialUsers::Tell() { if (loginPage->token) loginPage->token->access_token = type == UserType::Student ? Pupil() : type == UserType::Teacher ? "teacher" : "parent"; }

// Leaves the text alone if the scene has no label or the app runs without TrialUsers.
void TrialButtons::ShowPupil() { if (auto users = Scenes::AppServices()->TryGet<TrialUsers>(); users && pupil) pupil->text = users->Pupil(); }
void TrialButtons::NextPupil()
{
    Scenes::AppServices()->Get<TrialUsers>()->NextPupil();
    ShowPupil();
}
// Gives the record under this key, and puts a new one in its place if it is missing or of another
// type. The reference leads into the model itself, so a new record is kept there, and the static
// cast is right after the check.
template<class T> static std::shared_ptr<T> GetOrMake(DataPersistenceObjectModel& model, const std::string& key)
{
    auto& record = model.GetData()[key];
    if (!std::dynamic_pointer_cast<T>(record)) record = std::make_shared<T>();
    return std::static_pointer_cast<T>(record);
}
// One level more is won, and there are ten more coins
static void WinLevel(DataPersistenceObjectModel& model)
{
    auto& levels = GetOrMake<LevelStatusCollection>(model, LevelStatusKey(LevelStatus::GameType::Puzzle))->levels;
    // The first level that isn't done is the one to win: with done, done, open it is the third. If
    // all are done or there are none, a new one goes to the end, and insert gives back a valid
    // iterator to it.
    auto next = std::ranges::find_if(levels, [](auto& l) { return l->m_State != LevelStatus::State::Done; });
    if (next == levels.end()) {
        next = levels.insert(next, std::make_shared<LevelStatus>());
        (*next)->m_Filename = "boat";                      // the first one that children play
    }
    (*next)->m_State = LevelStatus::State::Done;
    GetOrMake<ProfileStatus>(model, ProfileStatusManager::storageKey)->m_money += 10;
}
// Reads the child's state from the cloud's storage, wins a level in it and sends it back, as
// another tablet would. Without a playing child, or before the first state has reached the cloud,
// nothing is changed.
void TrialButtons::OtherTablet()
{
    auto app = Scenes::AppServices();
    auto child = app->Get<Tamboro::Profiles::IProfileManager>()->Current();
    if (!child) return;
    auto path = app->Get<Profiles::Synchronization::CloudStorage::IProfileCloudResourcePathProvider>()->GetRemoteResourcePath(*child, "state");
    auto state = app->Get<Tamboro::CloudStorage::Stubs::ICloudStorageStub>()->Get(path, child->Id());
    auto serializer = app->Get<ITextSerializor>();
    if (!state) return Log::Warning("the cloud has no game of this child yet");
    auto model = serializer->Deserialize<DataPersistenceObjectModel>(state->data);
    WinLevel(model);
    auto text = serializer->Serialize(model);
    // The copy keeps the other entries. The progression is worked out anew from the changed model,
    // so that it agrees with the data sent with it.
    auto metadata = state->Metadata();
    metadata["progression"] = std::to_string(ProgressionCalculator().Compute(model).levelsComplete);
    // The identifier stays the same, so this updates the existing record.
    Tamboro::CloudStorage::UpdateRequest update{state->identifier, Bytes(text.begin(), text.end()), "application/octet-stream", metadata};
    // A separate service and network, but on the app's own storage stub: otherwise the change
    // would land in a cloud that the game doesn't read.
    auto cloud = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageServiceStub>(child->Id(), std::make_shared<Tamboro::CloudStorage::Stubs::NetworkStub>(0.0f), app->Get<Tamboro::CloudStorage::Stubs::ICloudStorageStub>());
    Detach(cloud->Update(update, path, {}, {}));
}
DESCRIBE(TrialButtons, Component) { FIELDS(pupil) METHOD(NextPupil) METHOD(OtherTablet) }

// Makes them, and keeps them in every scene
struct TrialButtonsMaker : IInitializable {
    std::shared_ptr<Template> buttons;
    explicit TrialButtonsMaker(std::shared_ptr<Template> buttons) : buttons(std::move(buttons)) {}
    void Initialize() override { KeepAcrossScenes(*Copy(buttons)); }
};
}
namespace Veltrix::AccountServices::Installers {
// The school's layer as it ships, but on stand-ins of the account server and the cloud
struct AccountServicesTrialInstaller : ::Settings, IInstaller {
    std::shared_ptr<AccountServicesScriptableInstaller> root;
    std::shared_ptr<BackendScriptableInstaller> backendScriptableInstaller;
    std::shared_ptr<ProfileManagerScriptableInstaller> profileManagerInstaller;
    AppVersion::Releases::AppReleaseServiceSettings appReleaseServiceSettings;
    std::vector<std::string> pupils;
    std::shared_ptr<Template> buttons;
    void InstallBindings(Container& container) override
    {
        auto trial = *root;
        trial.backendScriptableInstaller = backendScriptableInstaller;
        trial.profileManagerInstaller = profileManagerInstaller;
        trial.appReleaseServiceSettings = appReleaseServiceSettings;
        // The list is captured by value, so the factory doesn't depend on this installer when it
        // runs later.
        container.Make<Trial::TrialUsers, Login::IUserTypeObserver>([pupils = pupils](Container& c) { return std::make_shared<Trial::TrialUsers>(c.Get<Backend::OAuthManagerStub>(), pupils); });
        trial.InstallBindings(container);
        // Without a template the trial runs all the same, only without its buttons.
        if (buttons) container.Bind(std::make_shared<Trial::TrialButtonsMaker>(buttons));
    }
};
DESCRIBE(AccountServicesTrialInstaller, ::Settings, IInstaller) { FIELDS(root, backendScriptableInstaller, profileManagerInstaller, appReleaseServiceSettings, pupils, buttons) }
}
