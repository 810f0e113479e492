/*
 * Keeps storages in a registry by id and saves the changed ones when the engine pauses, loses
 * focus, quits or passes a listed scene. Initialize subscribes to those engine events and
 * registers the storages it was given; after that a storage's own change event marks its entry,
 * and PersistChanges sends the entries that are due through Persist. A storage whose save fails on
 * removal moves to a second map, where PersistChanges retries it and from which Add takes its data
 * back. LateDispose ends the subscriptions before a last write and then empties the registry. A
 * proxy relays a manager's calls and events, and the installers bind the manager and the account
 * storage into a container.
 */
#include "framework/persistence/DataStorageManager.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "framework/app/AppQuitUtility.h"
#include <algorithm>

namespace Veltrix::AccountServices::Storage {
using namespace Nimbal::Persistence;

void DataStorageManager::Trace(const std::string& text) const { if (settings.debug) Log::Info("DataStorageManager: " + text); }

// ---- when to write --------------------------------------------------------------------------------------------
void DataStorageManager::Initialize()
{
    Trace("Initialize");
    auto listed = [](const std::vector<SceneField>& scenes, const std::string& name) { return std::ranges::count(scenes, name, &SceneField::sceneName) > 0; };
    subscriptions += Scenes::Unloaded() += [this, listed](const std::string& name) {
        if (!listed(settings.persistOnUnloadedScenes, name)) return;
        Trace("OnSceneUnloaded: " + name);
        PersistChanges();
    };
    subscriptions += Scenes::Loaded() += [this, listed](Scene& scene) {
        if (!listed(settings.persistOnLoadedScenes, scene.name)) return;
        Trace("OnSceneLoaded: " + scene.name);
        PersistChanges();
    };
    // Pause and focus have opposite senses: writing happens when paused turns true, but when focus
    // turns false.
    subscriptions += Engine::Paused() += [this](bool paused) {
        if (!paused || !settings.persistOnPause) return;
        Trace(Format("{0} {1} {2}", "OnPause", "paused", paused));
        PersistChanges();
    };
    subscriptions += Engine::Focused() += [this](bool focus) {
        if (focus || !settings.persistOnFocusLost) return;
        Trace(Format("{0} {1} {2}", "OnFocus", "hasFocus", focus));
        PersistChanges();
    };
    subscriptions += Engine::Quitting() += [this] {
        if (!settings.persistOnQuit) return;
        Trace("OnQuit");
        PersistChanges();
    };
    // Add skips an id that is already registered, so of two storages with the same ToString the
    // first one wins and the second is not loaded.
    for (auto& storage : storages) Add(storage, storage->ToString(), true);
}
void DataStorageManager::LateDispose()
{
    Trace("LateDispose");
    subscriptions.End();
    // This write ignores the persistOn settings, but IsDue still leaves out unchanged, disabled
    // and unwritable storages.
    PersistChanges();
    storageStateMap.clear();                               // with its listeners
}

// ---- the storages ------------------------------------------------------------------------------------------------
void DataStorageManager::Add(std::shared_ptr<IFullDataStorage> storage, const std::string& id, bool initialize)
{
    if (Contains(id)) return;
    bool changed = false;
    // The waiting data is copied over the new storage and the file is not read, whatever
    // initialize says, because loading would bring back older values.
    if (auto kept = unwritten.find(id); kept != unwritten.end()) {     // what could not be written is newer than the file
        auto& newer = *kept->second->storage;
        for (auto& key : newer.GetAllKeys()) storage->Set(key, newer.Get(key));
        storage->SetDamaged(newer.WasDamaged());
        unwritten.erase(kept);
        // The listener is attached further down, so the Set calls above do not reach OnChanged;
        // without this flag the recovered data would not count as due.
        changed = true;
    } else if (initialize) Load(*storage);
    // Load may throw, and it runs before this point, so a storage that fails that way is not
    // registered.
    auto state = std::make_shared<DataStorageState>();
    state->id = id;
    state->changed = changed;
    state->storage = storage;
    // OnChanged looks the entry up by the storage's ToString, so the id must equal that text for a
    // change to mark this entry.
    state->listening = storage->OnDataChanged += [this](IFullDataStorage& s) { OnChanged(s.ToString()); };
    storageStateMap[id] = state;
}
void DataStorageManager::Remove(const std::string& id)
{
    auto state = Find(id);
    if (!state) return;
    Trace(Format("Removing storage {0}, changed {1}, persist on removal {2}", state->storage->ToString(), state->changed, settings.persistOnRemoval));
    // A failure counts only when a write was due and was tried. With persistOnRemoval off, unsaved
    // changes are dropped together with the entry.
    bool failed = settings.persistOnRemoval && IsDue(*state) && !Persist(state);
    state->listening.End();
    storageStateMap.Remove(id);
    // The map keeps the storage alive with its data, so later calls to PersistChanges can try the
    // write again.
    if (failed) unwritten[id] = state;
}
DataStorageManager::Entry DataStorageManager::Find(const std::string& id) const
{
    auto* found = storageStateMap.Find(id);
    return found ? *found : nullptr;
}
bool DataStorageManager::Contains(const std::shared_ptr<IFullDataStorage>& storage) const
{
    // Compares the storage objects themselves, while the other overload asks whether the id is
    // taken.
    return std::ranges::any_of(storageStateMap, [&](auto& entry) { return entry.second->storage == storage; });
}
std::shared_ptr<IFullDataStorage> DataStorageManager::Get(const std::string& id)
{
    auto state = Find(id);
    return state ? state->storage : nullptr;
}
void DataStorageManager::Clear(const std::string& id) { if (auto storage = Get(id)) storage->DeleteAll(); }
// Sets the flag without raising onDataModelChanged; passing false makes PersistChanges skip the
// storage until its next change.
void DataStorageManager::SetDirty(const std::string& id, bool changed) { if (auto state = Find(id)) state->changed = changed; }
// Disabling leaves the changed flag alone, so changes made meanwhile are written by the first
// PersistChanges after enabling.
void DataStorageManager::SetEnabled(const std::string& id, bool enabled) { if (auto state = Find(id)) state->enabled = enabled; }
bool DataStorageManager::IsDirty(const std::string& id) const
{
    auto state = Find(id);
    return state && state->changed;
}
// Gives up the retry for a removed storage. A registered one loses its failed mark but keeps its
// changed flag, so it stays due.
void DataStorageManager::DropFailedWrite(const std::string& id)
{
    unwritten.erase(id);
    if (auto state = Find(id)) state->failed = false;
}
bool DataStorageManager::HasFailedWrite(const std::string& id) const
{
    auto state = Find(id);
    return unwritten.contains(id) || (state && state->failed);
}
void DataStorageManager::OnChanged(const std::string& id)
{
    Trace("Storage Changed " + id + ")");
    auto state = Find(id);
    if (!state) return;
    // The flag is set before the event, so a listener that calls PersistChanges at once finds this
    // storage due.
    state->changed = true;
    onDataModelChanged(id, *state->storage);
}

// ---- writing and reading ------------------------------------------------------------------------------------------
void DataStorageManager::PersistChanges()
{
    Trace(Format("PersistChanges: {0} storages", storageStateMap.size()));
    // Walks a copy because listeners of onDataModelPersisted may add or remove storages during the
    // loop. The Find test skips an entry that was removed or replaced since the copy was made.
    for (auto& [id, state] : TextMap(storageStateMap)) if (IsDue(*state) && Find(id) == state) Persist(state);
    // These entries are tried without IsDue, since each is here because of a failed write. The
    // copy allows erasing inside the loop.
    for (auto& [id, state] : std::map(unwritten)) if (Persist(state)) unwritten.erase(id);
}
bool DataStorageManager::Persist(const Entry& state)
{
    Trace("PersistChanges in dirty storage " + state->storage->ToString());
    // A failure is logged and not passed on, so one storage does not keep the others from being
    // written. The changed flag stays set, which makes the entry due again next time.
    try { state->storage->Save(); } catch (...) {
        Log::Failure(std::current_exception());
        state->failed = true;
        return false;
    }
    // Cleared before the listeners run, so a change made by a listener marks the storage again and
    // is not lost.
    state->changed = state->failed = false;
    // The data is already saved here, so an exception from a listener is logged and the result
    // stays true.
    try { onDataModelPersisted(state->id, *state->storage); } catch (...) { Log::Failure(std::current_exception()); }
    return true;
}
void DataStorageManager::Load(IFullDataStorage& storage, const std::string& prefix)
{
    auto name = storage.ToString();
    // The four expected failures are logged and the caller goes on with the storage. Any other
    // standard exception asks the app to quit and is thrown on as a Failure, which also stops Add.
    try { return storage.Load(); }
    catch (const FolderMissing&) { return Log::Warning(prefix + "dataStorage directory does not exist " + name); }
    catch (const FileMissing&) { return Log::Warning(prefix + "dataStorage file does not exist " + name); }
    catch (const InvalidOperation& e) { return Log::Error(prefix + "Could not load dataStorage " + name + " \n " + e.what() + " \n Reset model."); }
    catch (const FileError& e) { return Log::Error(prefix + "Could not load dataStorage " + name + "\n " + e.what()); }
    catch (const std::exception& e) {
        Failure failure("Unexpected storage initialization exception: " + name + "\nForce quit application\n" + e.what(), std::current_exception());
        Log::Failure(std::make_exception_ptr(failure));
        Utilities::Quit::AppQuitUtility::Quit();
        throw failure;
    }
}

// ---- in files and containers -----------------------------------------------------------------------------------------
void DataStorageManagerScriptableProxy::SetImplementation(std::shared_ptr<IDataStorageManager> manager)
{
    // Ends the relays to the previous manager first; otherwise its events would still come out of
    // this proxy. With a null manager the proxy's calls do nothing and Get returns null.
    Dispose();
    implementation = std::move(manager);
    if (!implementation) return;
    relays += implementation->onDataModelPersisted += [this](const std::string& id, IFullDataStorage& s) { onDataModelPersisted(id, s); };
    relays += implementation->onDataModelChanged += [this](const std::string& id, IFullDataStorage& s) { onDataModelChanged(id, s); };
}
void DataStorageManagerInstaller::InstallBindings(Container& container)
{
    // The lambda holds its own copy of the settings, so it does not depend on this installer still
    // existing when the container runs it.
    container.Make<DataStorageManager, IDataStorageManager>([settings = settings](Container& c) { return std::make_shared<DataStorageManager>(settings, c.All<IFullDataStorage>()); }, Made::AtOnce);
}
DESCRIBE(DataStorageManager::Settings) { FIELDS(debug, persistOnUnloadedScenes, persistOnLoadedScenes, persistOnFocusLost, persistOnPause, persistOnQuit, persistOnRemoval) }
DESCRIBE(DataStorageManagerScriptableProxy, ::Settings) {}
}
namespace Veltrix::AccountServices::Installers {
using namespace Nimbal::Persistence;
void StandaloneScriptableInstaller::Install(Container& container)
{
    InstallBindings(container);
    // Can be checked only after InstallBindings, which is where a derived installer binds its
    // type.
    if (!IsBound(container)) throw Failure(ShortNameOf(*this) + " does not bind a type " + ShortNameOf(GetComponentType()));
}
void StorageScriptableInstaller::InstallBindings(Container& container)
{
    auto storer = std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), Files::Inside(Files::DataFolder(), filePath));
    try { storer->GetPath(true); } catch (const FileError& e) { Log::Error(e.what()); }        // saving tries again
    auto storage = std::make_shared<FileBaseDataStorage>(storer);
    container.Bind<FileBaseDataStorage, IFullDataStorage, IDataStorage>(storage);
    // Loads at once, so the data is there before a manager registers the storage.
    Storage::DataStorageManager::Load(*storage, "");
}
DESCRIBE(StorageScriptableInstaller, ::Settings, IInstaller) { FIELDS(filePath) }
}
