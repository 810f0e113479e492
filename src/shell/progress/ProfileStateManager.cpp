#include "shell/progress/ProfileStateManager.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/base/Format.h"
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
static std::string Md5Of(const ICommit& state) { return Tamboro::CloudStorage::Utilities::MD5Utility::CalculateBase64EncodedMD5(state.Data()); }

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
    commit = nullptr;                                      // the file is newer
    if (IsPlaying(*profileSession)) UpdateState(CommitOf(storage));
}
void ProfileStateManager::UpdateState(const AnyCommit& newState)
{
    commit = std::make_shared<Commit>(newState);
    observers.Tell(newState);
}
// What is left of a damaged save does not tell how far it had come: any copy in the cloud is ahead of it
AnyCommit ProfileStateManager::CommitOf(IFullDataStorage& storage, Bytes file)
{
    auto model = Core::Progression::ModelOf(storage);
    auto progression = ProgressionCalculator().Compute(model);
    bool isWhole = !storage.WasDamaged();
    TextMap<std::string> metadata;
    metadata["app_version"] = Device::AppVersion();
    if (isWhole) metadata[VersionKey] = std::to_string(progression.version);
    metadata["data_format_int"] = std::to_string(DataFormat);
    if (isWhole) metadata[ProgressionKey] = std::to_string(progression.levelsComplete);
    if (file.empty()) {
        auto text = serializer->Serialize(model);
        file.assign(text.begin(), text.end());
    }
    return std::make_shared<Commit>(std::make_shared<Tamboro::Synchronization::Commit>(std::move(file), metadata));
}
void ProfileStateManager::WriteWaiting()
{
    auto id = Profile()->Id();
    if (dataStorageManager->HasFailedWrite(id)) dataStorageManager->PersistChanges();
    if (dataStorageManager->HasFailedWrite(id)) throw FileError("the last progress of " + Profile()->ToString() + " can't be written");
}
AnyCommit ProfileStateManager::GetState()
{
    WriteWaiting();
    if (commit) return commit;
    FileBaseStorageWithId saved(std::make_shared<ObjectFileStorer>(serializer, Path()), Profile()->Id());
    if (!Files::Exists(Path())) return commit = CommitOf(saved);
    DataStorageManager::Load(saved, "ProfileStateManager: ");          // sets a damaged one aside
    if (!saved.CanBeWritten()) throw FileError("the progress of " + Profile()->ToString() + " can't be read");
    // Byte for byte, since another version of the app may have written it: the same records in our words would look changed
    return commit = CommitOf(saved, saved.WasDamaged() ? Bytes() : Files::Read(Path()));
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
    WriteNote({Md5Of(*state) + " " + Md5Of(*GetState()), ""});         // whichever stands here when the app is killed: the cloud's counts
    dataStorageManager->SetEnabled(id, false);             // it may still be open, and would write the old progress over this
    try {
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
    dataStorageManager->PersistChanges();
    if (IsInCloud()) return Delete();
    commit = nullptr;
    Log::Info(Format("===> Profile {0} State stays: the cloud doesn't have it yet", Profile()->ToString()));
}
void ProfileStateManager::Delete()
{
    Log::Info(Format("===> Profile {0} State reset", Profile()->ToString()));
    commit = nullptr;
    dataStorageManager->SetEnabled(Profile()->Id(), false);            // nor does it come back
    dataStorageManager->DropFailedWrite(Profile()->Id());
    Files::Delete(NotePath());
    Files::Delete(Path());
}

// ---- what the cloud has -------------------------------------------------------------------------------------
bool ProfileStateManager::Note::Has(const ICommit& state) const { return md5s.find(Md5Of(state)) != md5s.npos; }
ProfileStateManager::Note ProfileStateManager::ReadNote() const
{
    if (!Files::Exists(NotePath())) return {};
    auto lines = Files::ReadLines(NotePath());
    lines.resize(3);
    return {lines[0], lines[1], !lines[2].empty()};
}
void ProfileStateManager::WriteNote(const Note& note) const
{
    auto text = note.md5s + "\n" + note.identifier + "\n" + (note.isOnItsWay ? "on its way" : "");
    if (Files::Exists(NotePath()) && Files::ReadText(NotePath()) == text) return;
    Files::MakeFolder(NotePath().parent_path());
    Files::WriteText(NotePath(), text);
}
void ProfileStateManager::Sending(const ICommit& state, const std::string& replaced) { WriteNote({Md5Of(state), replaced, true}); }
void ProfileStateManager::Refused() { WriteNote({}); }
void ProfileStateManager::Exchanged(const ICommit& state, const std::string& identifier)
{
    try { WriteNote({Md5Of(state), identifier}); }
    catch (const FileError& e) { Log::Warning(e.what()); } // the note of its beginning stays, which is right too
}
bool ProfileStateManager::IsInCloud()
{
    try {
        auto state = GetState();
        auto note = ReadNote();
        return !Files::Exists(Path()) || (note.Has(*state) && !note.identifier.empty() && !note.isOnItsWay);
    } catch (const std::exception& e) { Log::Warning(e.what()); }
    return false;
}
int ProfileStateManager::Compare(const ICommit& local, const ICommit& remote) const
{
    using namespace Tamboro::CloudStorage;
    if (!Files::Exists(Path())) return 1;                  // nothing was played here yet
    if (int order = local.CompareTo(remote)) return order;
    auto md5 = Md5Of(local);
    for (auto* key : {Constants::MetadataField::ContentMD5, Constants::MetadataField::Md5Hash})
        if (auto* there = remote.Metadata().Find(key); there && *there == md5) return 0;
    if (!Files::Exists(NotePath())) return 1;              // begun without the cloud, which had an older game of this child
    auto note = ReadNote();
    if (!note.Has(local)) return -1;
    return note.identifier != MetadataHolderExtensions::GetIdentifier(remote) ? 1 : note.isOnItsWay ? -1 : 0;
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
