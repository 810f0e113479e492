#include "shell/progress/ProfileStateManager.h"
#include "engine/base/Format.h"
#include "engine/base/Hashes.h"
#include "engine/device/Device.h"
#include "shell/progress/Progression.h"
#include "shell/progress/StorageUtility.h"

namespace Veltrix::Duvorov::App::Synchronization {
using namespace Nimbal::Persistence;
using AccountServices::Storage::DataStorageManager;
using AccountServices::Storage::FileBaseStorageWithId;
using Core::Progression::ProgressionCalculator;
using Tamboro::Profiles::Session::IProfileSessionExtensions::IsPlaying;
using Refusal = Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizationException;
static constexpr const char *VersionKey = "data_generation", *ProgressionKey = "progression";
static constexpr int DataFormat = 1;
static std::string Md5Of(const ICommit& state) { return Hashes::Hex(Hashes::Md5({reinterpret_cast<const char*>(state.Data().data()), state.Data().size()})); }

ProfileStateManager::ProfileStateManager(AnySession session, std::shared_ptr<AccountServices::Storage::IDataStorageManager> storages, std::shared_ptr<ITextSerializor> s)
    : profileSession(std::move(session)), dataStorageManager(std::move(storages)), serializer(std::move(s))
{
    listening = dataStorageManager->onDataModelPersisted += [this](const std::string& id, IFullDataStorage& storage) { OnPersisted(id, storage); };
}
std::shared_ptr<IProfileStateManager> ProfileStateManager::Factory::Create(AnyProfile profile)
{
    auto session = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetOrCreate(*sessions, profile);
    return std::make_shared<ProfileStateManager>(session, storages, serializer);
}
Files::Path ProfileStateManager::Path() const { return Storage::StorageUtility::GetProfileSavePath(Profile()->Id()); }

// ---- from the game to the cloud -----------------------------------------------------------------------------
void ProfileStateManager::OnPersisted(const std::string& id, IFullDataStorage& storage)
{
    if (id != Profile()->Id()) return;
    if (IsPlaying(*profileSession)) UpdateState(CommitOf(storage));
    else commit = nullptr;                                 // the last write of a game that has ended: the file is newer
}
void ProfileStateManager::UpdateState(const AnyCommit& newState)
{
    commit = std::make_shared<Commit>(newState);
    observers.Tell(newState);
}
// What is left of a damaged save does not tell how far it had come: any copy in the cloud is ahead of it
AnyCommit ProfileStateManager::CommitOf(IFullDataStorage& storage)
{
    auto model = Core::Progression::ModelOf(storage);
    auto progression = ProgressionCalculator().Compute(model);
    bool isWhole = !storage.WasDamaged();
    TextMap<std::string> metadata;
    metadata["app_version"] = Device::AppVersion();
    if (isWhole) metadata[VersionKey] = std::to_string(progression.version);
    metadata["data_format_int"] = std::to_string(DataFormat);
    if (isWhole) metadata[ProgressionKey] = std::to_string(progression.levelsComplete);
    auto text = serializer->Serialize(model);
    return std::make_shared<Commit>(std::make_shared<Tamboro::Synchronization::Commit>(Bytes(text.begin(), text.end()), metadata));
}
AnyCommit ProfileStateManager::GetState()
{
    if (commit) return commit;
    FileBaseStorageWithId saved(std::make_shared<ObjectFileStorer>(serializer, Path()), Profile()->Id());
    if (Files::Exists(Path())) DataStorageManager::Load(saved, "ProfileStateManager: ");   // sets a damaged one aside
    return commit = CommitOf(saved);
}
std::shared_ptr<IDisposable> ProfileStateManager::Subscribe(const std::shared_ptr<Tamboro::Profiles::IObserver<ICommit>>& observer)
{
    observers.Add(observer);
    return observers.Handle(observer);
}

// ---- from the cloud to the game -----------------------------------------------------------------------------
void ProfileStateManager::SetState(const AnyCommit& state)
{
    if (!state) return Clear();
    if (IsPlaying(*profileSession)) throw Refusal(Profile(), "unable to restore commit during profile play session");
    Replace(state);
    Log::Info(Format("===> Profile {0} State set from cloud", Profile()->ToString()));
}
void ProfileStateManager::Replace(const AnyCommit& state)
{
    std::string text(state->Data().begin(), state->Data().end());
    try {
        if (text.empty()) throw InvalidOperation("it is empty");
        serializer->Deserialize<DataPersistenceObjectModel>(text).GetData();
    } catch (const std::exception& e) { throw Refusal(Profile(), std::string("the state in the cloud can't be read: ") + e.what()); }
    auto id = Profile()->Id();
    dataStorageManager->SetEnabled(id, false);             // it may still be open, and would write the old progress over this
    try {
        Files::MakeFolder(Path().parent_path());
        Files::WriteText(Path(), text);
    } catch (...) {
        dataStorageManager->SetEnabled(id, true);
        throw;
    }
    dataStorageManager->DropFailedWrite(id);
    commit = std::make_shared<Commit>(state);
}
void ProfileStateManager::Clear()
{
    auto id = Profile()->Id();
    if (dataStorageManager->HasFailedWrite(id)) dataStorageManager->PersistChanges();
    if (dataStorageManager->HasFailedWrite(id) || (Files::Exists(Path()) && Note().first != Md5Of(*GetState()))) {
        commit = nullptr;
        return Log::Info(Format("===> Profile {0} State stays: the cloud doesn't have it yet", Profile()->ToString()));
    }
    Delete();
}
void ProfileStateManager::Delete()
{
    Log::Info(Format("===> Profile {0} State reset", Profile()->ToString()));
    commit = nullptr;
    dataStorageManager->SetEnabled(Profile()->Id(), false);            // nor does it come back
    dataStorageManager->DropFailedWrite(Profile()->Id());
    Files::Delete(Path());
    Files::Delete(NotePath());
}

// ---- what the cloud has -------------------------------------------------------------------------------------
std::pair<std::string, std::string> ProfileStateManager::Note() const
{
    if (!Files::Exists(NotePath())) return {};
    auto text = Files::ReadText(NotePath());
    auto line = text.find('\n');
    return line == text.npos ? std::pair<std::string, std::string>() : std::pair(text.substr(0, line), text.substr(line + 1));
}
void ProfileStateManager::Exchanged(const ICommit& state, const std::string& identifier)
{
    Files::MakeFolder(NotePath().parent_path());
    Files::WriteText(NotePath(), Md5Of(state) + "\n" + identifier);
}
int ProfileStateManager::CompareEqual(const ICommit& local, const std::string& identifier) const
{
    if (!Files::Exists(Path())) return 1;                  // nothing was played here yet
    auto [md5, known] = Note();
    return md5 != Md5Of(local) ? -1 : known != identifier ? 1 : 0;
}

// ---- which is ahead -----------------------------------------------------------------------------------------
template<class T> static T Number(const ICommit& commit, const char* key)
{
    auto* text = commit.Metadata().Find(key);
    T value = -1;
    if (text && !ReadNumber(*text, value)) throw std::invalid_argument(std::string("\"") + key + "\" is no number");
    return value;
}
int ProfileStateManager::Commit::VersionOf(const ICommit& commit) { return Number<int>(commit, VersionKey); }
float ProfileStateManager::Commit::ProgressionOf(const ICommit& commit) { return Number<float>(commit, ProgressionKey); }
int ProfileStateManager::Commit::CompareTo(const ICommit& other) const
{
    int version = Version(), otherVersion = VersionOf(other);
    float progression = Progression(), otherProgression = ProgressionOf(other);
    if (version != otherVersion) return version > otherVersion ? -1 : 1;
    return progression == otherProgression ? 0 : progression > otherProgression ? -1 : 1;
}
}
