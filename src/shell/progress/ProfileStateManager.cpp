/*
 * Turns one child's save file into commits for the cloud and writes commits from the cloud back as
 * the save file. Writes by the game arrive through the storage manager's event, become the cached
 * commit and go to the observers; without a cached commit, the file is read. A small note beside
 * the save remembers by MD5 which data the cloud has and what is on its way. Compare uses it where
 * resets and levels won are equal. Callers announce an upload with Sending, then end it with
 * Exchanged or Refused.
 */
#include "shell/progress/ProfileStateManager.h"
#include "cloud/storage/CloudStorage.h"
#include "engine/base/Format.h"
#include "engine/content/JsonTree.h"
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
    // The handler uses this object directly, so listening has to end before the object does;
    // Dispose ends it.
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
    // The event tells of other storages too; only this child's save matters here.
    if (id != Profile()->Id()) return;
    commit = nullptr;                                      // the file is newer
    // Outside a play session nobody is told. The cache stays empty and the next GetState reads the
    // file.
    if (IsPlaying(*profileSession)) UpdateState(CommitOf(storage));
}
void ProfileStateManager::UpdateState(const AnyCommit& newState)
{
    // The wrapper brings the order by reset and levels that Compare relies on; observers get the
    // commit as it came.
    commit = std::make_shared<Commit>(newState);
    observers.Tell(newState);
}
// Also sets isDamaged from the storage, which Compare and Exchanged read later. Bytes that are
// passed in become the data unchanged; without them the model is serialized.
AnyCommit ProfileStateManager::CommitOf(IFullDataStorage& storage, Bytes file)
{
    auto model = Core::Progression::ModelOf(storage);
    auto progression = ProgressionCalculator().Compute(model);
    isDamaged = storage.WasDamaged();
    TextMap<std::string> metadata;
    metadata["app_version"] = Device::AppVersion();
    metadata[VersionKey] = std::to_string(progression.version);
    metadata["data_format_int"] = std::to_string(DataFormat);
    metadata[ProgressionKey] = std::to_string(progression.levelsComplete);
    if (file.empty()) {
        auto text = serializer->Serialize(model);
        file.assign(text.begin(), text.end());
    }
    return std::make_shared<Commit>(std::make_shared<Tamboro::Synchronization::Commit>(std::move(file), metadata));
}
// Tries a failed write once more and throws if it fails again, so that an older file is not taken
// for the latest progress.
void ProfileStateManager::WriteWaiting()
{
    auto id = Profile()->Id();
    if (dataStorageManager->HasFailedWrite(id)) dataStorageManager->PersistChanges();
    if (dataStorageManager->HasFailedWrite(id)) throw FileError("the last progress of " + Profile()->ToString() + " can't be written");
}
// Waiting progress is written first, then the cached commit serves, then the file. Null means that
// there is no save, while one that can't be read throws.
AnyCommit ProfileStateManager::GetState()
{
    WriteWaiting();
    if (commit) return commit;
    if (!Files::Exists(Path())) return nullptr;
    FileBaseStorageWithId saved(std::make_shared<ObjectFileStorer>(serializer, Path()), Profile()->Id());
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
static std::string TextOf(const ICommit& state) { return {state.Data().begin(), state.Data().end()}; }
// Proves that a commit holds a save before anything relies on it. Whatever fails inside, from
// parsing to reading the records, leaves as a refusal that names the profile.
DataPersistenceObjectModel ProfileStateManager::ModelIn(const ICommit& state) const
{
    try {
        auto tree = JsonTree::Parse(TextOf(state));        // any object would read as a game without records
        auto &keys = tree["dataKeys"], &values = tree["dataValues"];
        if (keys.Is() != JsonTree::Sort::List || values.Is() != JsonTree::Sort::List) throw InvalidOperation("it is no save");
        // Three keys with two values are refused, and so are three values that are all null. No
        // keys and no values pass as an empty save.
        if (keys.Size() != values.Size() || (values.Size() && std::ranges::all_of(values.Elements(), &JsonTree::IsNone))) throw InvalidOperation("records are missing");
        auto model = serializer->Deserialize<DataPersistenceObjectModel>(TextOf(state));
        model.GetData();
        return model;
    } catch (const std::exception& e) { throw Refusal(Profile(), std::string("the state in the cloud can't be read: ") + e.what()); }
}
int ProfileStateManager::CoinsIn(const ICommit& state) const
{
    auto model = ModelIn(state);
    return Core::Progression::ProgressionUtility::GetCoins(model);
}
// The order matters: check the new state, fetch the old one, write the note, silence the open
// storage, then write the file. A failure in the first two steps leaves everything as it was.
void ProfileStateManager::Replace(const AnyCommit& state)
{
    // The model is dropped; the call is here to throw before the child's file is touched.
    ModelIn(*state);
    auto id = Profile()->Id();
    auto old = GetState();
    WriteNote({Md5Of(*state) + (old ? " " + Md5Of(*old) : ""), "", "", ""});       // whichever stands here when the app is killed: the cloud's counts
    dataStorageManager->SetEnabled(id, false);             // it may still be open, and would write the old progress over this
    try {
        Files::WriteText(Path(), TextOf(*state));
    } catch (...) {
        // The old file is still the game's, so its storage must be able to write again.
        dataStorageManager->SetEnabled(id, true);
        throw;
    }
    // A retry of the old progress that had failed would otherwise overwrite the state just
    // written.
    dataStorageManager->DropFailedWrite(id);
    commit = std::make_shared<Commit>(state);
    isDamaged = false;
}
// Deletes only what the cloud surely has. Pending changes are written first, so that the newest
// progress is judged and not an older file.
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
    // The note goes before the file: if only the first deletion happens, the save left behind
    // counts as not yet in the cloud, and Clear keeps it.
    Files::Delete(NotePath());
    Files::Delete(Path());
}

// ---- what the cloud has -------------------------------------------------------------------------------------
static constexpr const char* OnItsWay = "on its way";       // the third line; what was exchanged before follows
ProfileStateManager::Note ProfileStateManager::ReadNote() const
{
    if (!Files::Exists(NotePath())) return {};
    auto lines = Files::ReadLines(NotePath());
    // Lines missing from a short note become empty, so the indexes below are always valid.
    lines.resize(5);
    if (lines[2] == OnItsWay) return {lines[3], lines[4], lines[0], lines[1]};
    return {lines[0], lines[1], "", ""};
}
void ProfileStateManager::WriteNote(const Note& note) const
{
    auto text = note.md5s + "\n" + note.identifier + "\n";
    if (note.IsOnItsWay()) text = note.sent + "\n" + note.replaced + "\n" + OnItsWay + "\n" + text;
    if (Files::Exists(NotePath()) && Files::ReadText(NotePath()) == text) return;
    Files::MakeFolder(NotePath().parent_path());
    Files::WriteText(NotePath(), text);
}
// Keeps what was exchanged before beside what is now sent, since until an answer comes the cloud
// may hold either.
void ProfileStateManager::Sending(const ICommit& state, const std::string& replaced)
{
    auto note = ReadNote();
    WriteNote({note.md5s, note.identifier, Md5Of(state), replaced});
}
// The upload did not take place: only the sent part is dropped, and the earlier exchange counts
// again.
void ProfileStateManager::Refused()
{
    auto note = ReadNote();
    WriteNote({note.md5s, note.identifier, "", ""});
}
// From here the cloud is known to hold just this state, so earlier MD5s and the sent part are
// replaced.
void ProfileStateManager::Exchanged(const ICommit& state, const std::string& identifier)
{
    try {
        WriteNote({Md5Of(state), identifier, "", ""});
        if (isDamaged) ForgetDamage();
    } catch (const FileError& e) { Log::Warning(e.what()); } // the note of its beginning stays, which is right too
}
// The cloud has nothing better: from now on what was left is the game, and what is won in it counts
void ProfileStateManager::ForgetDamage()
{
    // A storage that is open is changed in memory, as saving a second copy beside it would set two
    // writers on one file. Otherwise the file is loaded, changed and saved.
    if (auto open = dataStorageManager->Get(Profile()->Id())) open->SetDamaged(false);
    else {
        FileBaseStorageWithId saved(std::make_shared<ObjectFileStorer>(serializer, Path()), Profile()->Id());
        saved.Load();
        saved.SetDamaged(false);
        saved.Save();
    }
    isDamaged = false;
}
// No save at all counts as being there. Otherwise the note must hold its MD5 and an identifier,
// with nothing on its way; on an error the answer is no, so Clear deletes nothing.
bool ProfileStateManager::IsInCloud()
{
    try {
        auto state = GetState();
        auto note = ReadNote();
        return !state || (note.Has(Md5Of(*state)) && !note.identifier.empty() && !note.IsOnItsWay());
    } catch (const std::exception& e) { Log::Warning(e.what()); }
    return false;
}
// Negative means that the local state is ahead, positive the remote one, and 0 that nothing needs
// exchanging. Resets and levels decide first, then damage, then the note, and coins last.
int ProfileStateManager::Compare(const ICommit& local, const ICommit& remote) const
{
    using namespace Tamboro::CloudStorage::MetadataHolderExtensions;
    bool isRead = !remote.Data().empty();                  // else only its metadata are known
    int coinsThere = isRead ? CoinsIn(remote) : 0;
    if (coinsThere < 0) return -1;                         // an unplayed game replaces none
    int order = local.CompareTo(remote);
    auto here = Md5Of(local), there = ToldMD5(remote), identifier = GetIdentifier(remote);
    // Equal data with local metadata ahead are not settled here: they fall through to -1.
    if (here == there && order != -1) return 0;
    if (order) return order;
    if (isDamaged) return 1;                               // as many levels, and perhaps more of the rest
    auto note = ReadNote();
    bool isKnown = note.identifier == identifier;
    // The local save is unchanged since the exchange: under the same identifier both sides agree,
    // under another the cloud has something new.
    if (note.Has(here) && !note.IsOnItsWay()) return isKnown ? 0 : 1;
    // Here the local save has changed, while the cloud still has a version that the note knows, so
    // local is ahead.
    if (isKnown || note.Has(there) || (note.IsOnItsWay() && (note.replaced == identifier || note.sent == there))) return -1;      // nothing is new there
    if (!isRead) return 1;                                 // something on both sides: its data tell which has more coins
    // 40 coins here against 25 there give 15 and local wins. At 25 each, local wins only if a note
    // exists; a save never exchanged gives way.
    int more = CoinsIn(local) - coinsThere;
    return more > 0 || (more == 0 && Files::Exists(NotePath())) ? -1 : 1;
}

// ---- which is ahead -----------------------------------------------------------------------------------------
template<class T> static T Number(const ICommit& commit, const char* key)
{
    // A missing key gives -1, which is behind a told 0; text that is no number throws.
    auto* text = commit.Metadata().Find(key);
    T value = -1;
    if (text && !ReadNumber(*text, value)) throw std::invalid_argument(std::string("\"") + key + "\" is no number");
    return value;
}
int ProfileStateManager::Commit::VersionOf(const ICommit& commit) { return Number<int>(commit, VersionKey); }
float ProfileStateManager::Commit::ProgressionOf(const ICommit& commit) { return Number<float>(commit, ProgressionKey); }
// The greater side gives -1, so the state that is ahead sorts first. Version 2 with 3 levels beats
// version 1 with 20; levels count only between equal versions.
int ProfileStateManager::Commit::CompareTo(const ICommit& other) const
{
    int version = Version(), otherVersion = VersionOf(other);
    float progression = Progression(), otherProgression = ProgressionOf(other);
    if (version != otherVersion) return version > otherVersion ? -1 : 1;
    return progression == otherProgression ? 0 : progression > otherProgression ? -1 : 1;
}
}
