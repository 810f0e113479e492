/*
 * Keeps records by key in memory and moves them to and from one file. FileBaseDataStorage works on
 * a DataPersistenceObjectModel and leaves the file to a storer, which turns the model into text
 * and back. Set and the deletions change only the model; Save writes it whole. Load swaps in a new
 * model only once it is fully read, and otherwise tells a damaged text, which Recover saves what
 * it can from, from a file that can't be read, which blocks Save. MemoryDataStorage offers the
 * same calls without a file.
 */
#include "framework/persistence/DataStorage.h"
#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/content/JsonTree.h"

namespace Nimbal::Persistence {
static std::vector<std::string> KeysOf(const TextMap<Stored>& data)
{
    std::vector<std::string> keys;
    // The damage mark lies among the records but is no key of the user's, so it is left out of the
    // list.
    for (auto& [key, value] : data) if (key != DataPersistenceObjectModel::DamageMark) keys.push_back(key);
    return keys;
}
static Stored Find(TextMap<Stored>& data, std::string_view key)
{
    auto* found = data.Find(key);
    if (!found) throw KeyNotFound(key);
    // May be null: a key can hold an empty pointer, and only a missing key throws.
    return *found;
}

// ---- what a file holds --------------------------------------------------------------------------------------
void DataPersistenceObjectModel::OnBeforeSerialize()
{
    dataKeys.clear();
    dataValues.clear();
    // Key and value are added in the same round, so equal positions in the two lists belong
    // together. RecreateDictionary relies on that.
    for (auto& [key, value] : GetData()) {
        dataKeys.push_back(key);
        dataValues.push_back(value);
    }
}
TextMap<Stored>& DataPersistenceObjectModel::GetData()
{
    if (shouldRecreateDictionary) {
        // The flag falls only after this succeeds. If a key stands twice, the lists are kept and
        // the next GetData throws again instead of handing out half a table.
        RecreateDictionary();
        shouldRecreateDictionary = false;
    }
    return _data;
}
void DataPersistenceObjectModel::RecreateDictionary()
{
    _data.clear();
    // Stops at the shorter list: of three keys and two values, the third key is dropped.
    for (size_t i = 0; i < std::min(dataKeys.size(), dataValues.size()); ++i) {
        if (_data.Has(dataKeys[i])) throw InvalidOperation("the key \"" + dataKeys[i] + "\" stands twice");
        _data[dataKeys[i]] = dataValues[i];
    }
    dataKeys.clear();
    dataValues.clear();
}
void DataPersistenceObjectModel::SetDamaged(bool damaged)
{
    // Only the presence of the key counts; the empty text is there because the table needs a
    // record.
    if (damaged) GetData()[DamageMark] = std::make_shared<StringWrapper>();
    else GetData().Remove(DamageMark);
}

// ---- the file ----------------------------------------------------------------------------------------------------
ObjectFileStorer::ObjectFileStorer(std::shared_ptr<ITextSerializor> s, Files::Path p, bool streaming) : serializer(std::move(s)), path(std::move(p)), enableStreaming(streaming)
{
    if (enableStreaming && !std::dynamic_pointer_cast<JsonSerializor>(serializer)) throw InvalidOperation("enabledStreaming is only possible on JsonSerializor for now");
}
Files::Path ObjectFileStorer::GetPath(bool CreateIfNecessary) const
{
    if (CreateIfNecessary) Files::MakeFolder(path.parent_path());
    return path;
}
void ObjectFileStorer::SaveObject(const DataPersistenceObjectModel& model, const ContentCallback& tell)
{
    auto text = serializer->Serialize(model);
    // Checked before writing, so a failed serialization can't replace a good file with an empty
    // one.
    if (text.empty()) throw FileError("null or empty serialized string .");
    Files::WriteText(GetPath(true), text);                 // whole or not at all
    // With streaming on, the callback isn't called, though the text is written all the same.
    if (tell && !enableStreaming) tell(text);
}
std::shared_ptr<DataPersistenceObjectModel> ObjectFileStorer::LoadObject()
{
    // Asks for no folder, so that loading alone creates nothing on the disk.
    auto text = Files::ReadText(GetPath(false));
    if (text.empty()) throw EmptyFile("null or empty file  under " + path.string());
    auto model = std::make_shared<DataPersistenceObjectModel>();
    // Reads the pairs as two lists. They become a table at the first GetData, so a doubled key
    // shows up there and not here.
    serializer->Read(KindOf<DataPersistenceObjectModel>(), model.get(), text);
    return model;
}
std::shared_ptr<DataPersistenceObjectModel> ObjectFileStorer::LoadReadable()
{
    auto readable = std::make_shared<DataPersistenceObjectModel>();
    JsonTree tree;
    // Text that isn't JSON at all gives an empty model, which Recover takes as "nothing left".
    try { tree = JsonTree::Parse(Files::ReadText(path)); } catch (const std::exception&) { return readable; }
    auto &keys = tree["dataKeys"], &values = tree["dataValues"];
    for (size_t i = 0; i < std::min(keys.Size(), values.Size()); ++i) {
        // Wraps each pair as a small file of its own, so a record that throws costs only itself.
        // Of three pairs with a broken second one, the first and third are kept.
        auto one = JsonTree::Object({{"dataKeys", JsonTree::List({keys.At(i)})}, {"dataValues", JsonTree::List({values.At(i)})}});
        DataPersistenceObjectModel model;
        try { serializer->Read(KindOf<DataPersistenceObjectModel>(), &model, one.Write()); } catch (const std::exception&) { continue; }
        for (auto& [key, value] : model.GetData()) {
            if (readable->_data.Has(key)) return std::make_shared<DataPersistenceObjectModel>();       // nobody knows which is right
            readable->_data[key] = value;
        }
    }
    return readable;
}
static constexpr const char* Damaged = ".damaged-";        // and when it was found
std::string ObjectFileStorer::SetAside()
{
    auto beside = path;
    // "save.json" becomes "save.json.damaged-" and the milliseconds, so files set aside at
    // different times don't take each other's name.
    beside += Damaged + std::to_string(DateTime::Now().UnixMilliseconds());
    Files::Move(path, beside);
    return beside.filename().string();
}
void ObjectFileStorer::DeleteSetAside()
{
    if (!Files::FolderExists(path.parent_path())) return;
    // The name must go on with the mark after the file's own name, so the live file isn't deleted.
    for (auto& file : Files::List(path.parent_path())) if (file.filename().string().starts_with(path.filename().string() + Damaged)) Files::Delete(file);
}

// ---- the storage -----------------------------------------------------------------------------------------------------
void FileBaseDataStorage::Set(std::string_view key, Stored value)
{
    model->GetData()[key] = value;
    // Noted as unsaved too, so that Reload doesn't replace it with the older value from the file.
    // The line above copies the pointer, so it can be moved here.
    nonPersistedModelSets[std::string(key)] = std::move(value);
    OnDataChanged(*this);
}
void FileBaseDataStorage::SetString(std::string_view key, std::string value)
{
    auto text = std::make_shared<StringWrapper>();
    text->wrapped = std::move(value);
    Set(key, text);
}
std::string FileBaseDataStorage::GetString(std::string_view key, std::string other)
{
    // HasKey comes first because Get throws for a missing key. A null or unknown record also ends
    // in the default.
    auto text = HasKey(key) ? Get<StringWrapper>(key) : nullptr;
    return text ? text->wrapped : other;
}
void FileBaseDataStorage::DeleteKey(std::string_view key)
{
    model->GetData().Remove(key);
    if (auto f = nonPersistedModelSets.find(key); f != nonPersistedModelSets.end()) nonPersistedModelSets.erase(f);
    OnDataChanged(*this);
}
void FileBaseDataStorage::DeleteAll()
{
    // Takes the damage mark along, since it is one of the records.
    model->GetData().clear();
    nonPersistedModelSets.clear();
    OnDataChanged(*this);
}
std::vector<std::string> FileBaseDataStorage::GetAllKeys() { return KeysOf(model->GetData()); }
Stored FileBaseDataStorage::Get(std::string_view key) { return Find(model->GetData(), key); }
Stored FileBaseDataStorage::GetAs(std::string_view key, const std::function<bool(const Record&)>& fits, const std::type_info& wanted)
{
    auto item = Get(key);
    if (!item || fits(*item)) return item;
    // Stands after the check of fits, so a caller who asks for plain records still gets an unknown
    // one; others get null without a reload.
    if (dynamic_cast<UnknownRecord*>(item.get())) return nullptr;
    Log::Failure(std::make_exception_ptr(WrongClass(Format("Failed casting data fetching: key:{0} TargetType:{1} FoundType:{2}", key, FullNameOf(wanted), FullNameOf(*item)))));
    Log::Error("Force reload attempting to recover...");
    // With 1 retry the file is read at most twice: a misfit at 1 is logged and tried again, a
    // misfit at 0 throws.
    try { return Reload(key, fits, 1); }
    catch (const WrongClass&) { throw; }
    catch (const std::exception& e) { throw WrongClass(Format("no other value for \"{0}\" can be read: {1}", key, e.what())); }
}
// What the file holds wins over memory, but for what was set since the last save
Stored FileBaseDataStorage::Reload(std::string_view cause, const std::function<bool(const Record&)>& fits, int remainingRetries)
{
    auto fresh = ofs->LoadObject();
    auto item = Find(fresh->GetData(), cause);
    if (item && !fits(*item)) {
        WrongClass failure(Format("the file holds a {0} under \"{1}\" too", FullNameOf(*item), cause));
        if (remainingRetries == 0) throw failure;
        Log::Error(Format("RemainingRetries: {0}", remainingRetries));
        Log::Failure(std::make_exception_ptr(failure));
        return Reload(cause, fits, remainingRetries - 1);
    }
    auto& current = model->GetData();
    for (auto& [key, value] : fresh->GetData()) {
        // A key deleted in memory doesn't come back. With a unsaved as 1, b saved as 2 and c
        // deleted, a file of a=0, b=3, c=4 leaves a=1 and b=3, and no c.
        if (!current.Has(key)) continue;
        auto unsaved = nonPersistedModelSets.find(key);
        current[key] = unsaved == nonPersistedModelSets.end() ? value : unsaved->second;
    }
    nonPersistedModelSets.clear();
    return item;
}
void FileBaseDataStorage::SetDamaged(bool damaged)
{
    if (damaged == model->WasDamaged()) return;
    model->SetDamaged(damaged);
    OnDataChanged(*this);
}
void FileBaseDataStorage::Load()
{
    std::string damage;
    unreadable = false;
    // The first handler that fits is taken, so the special file errors must stand before
    // FileError, and that before std::exception.
    try {
        auto loaded = ofs->LoadObject();
        // Builds the table now, while a doubled key can still be caught as damage and the old
        // model is still in place.
        loaded->GetData();
        model = loaded;
    }
    catch (const EmptyFile& e) { damage = e.what(); }
    catch (const FolderMissing&) { throw; }                // a first start
    catch (const FileMissing&) { throw; }
    catch (const FileError&) { unreadable = true; throw; }
    catch (const std::exception& e) { damage = e.what(); } // of the text, or of a record that refuses what it read
    if (!damage.empty()) Recover(damage);
    if (OnCheckConsistency) OnCheckConsistency(*model, "Post Load");
}
// A record that can't be read costs a child that record, not all the others
void FileBaseDataStorage::Recover(const std::string& damage)
{
    auto readable = ofs->LoadReadable();
    // Counted before the mark is set, since the mark would count as a record itself.
    auto left = readable->GetData().size();
    if (left) model = readable;
    model->SetDamaged(true);
    std::string aside;
    try {
        // The damaged file must be moved before Save writes to the same path, or its text would be
        // lost. If the move fails, Save is skipped and the file stays where it is.
        aside = "; it now stands beside as " + ofs->SetAside();
        Save();
    } catch (const FileError& e) { aside += std::string("; ") + e.what(); }
    // Thrown only after the marked model was saved, so the next start knows of the loss too.
    if (!left) throw DamagedFile(damage + aside);
    Log::Error(Format("{0} is damaged: {1}{2}. {3} records could be read", ToString(), damage, aside, left));
}
void FileBaseDataStorage::Save()
{
    if (unreadable) throw FileError(ToString() + " is not written, since it could not be read");
    if (OnCheckConsistency) OnCheckConsistency(*model, "Pre Save");
    ofs->SaveObject(*model, OnDataSaved ? [this](const std::string& text) { OnDataSaved(*this, text); } : IObjectFileStorer::ContentCallback());
    // Reached only if writing didn't throw; after a failure the changes still count as unsaved.
    nonPersistedModelSets.clear();
}

// ---- in memory only --------------------------------------------------------------------------------------------------------
void MemoryDataStorage::SetString(std::string_view key, std::string value)
{
    auto text = std::make_shared<StringWrapper>();
    text->wrapped = std::move(value);
    memory[key] = text;
}
std::string MemoryDataStorage::GetString(std::string_view key, std::string other)
{
    auto* found = memory.Find(key);
    if (!found || !*found) return other;
    if (auto text = std::dynamic_pointer_cast<StringWrapper>(*found)) return text->wrapped;
    // Any other record is given as JSON, where the file store would try a reload.
    return ToJson(*found, JsonForm::Typed);
}
std::vector<std::string> MemoryDataStorage::GetAllKeys() { return KeysOf(memory); }
Stored MemoryDataStorage::Get(std::string_view key) { return Find(memory, key); }
Stored MemoryDataStorage::GetAs(std::string_view key, const std::function<bool(const Record&)>& fits, const std::type_info& wanted)
{
    auto item = Get(key);
    // There is no file to fall back on, so a wrong class fails at once, unknown records included.
    if (item && !fits(*item)) throw WrongClass("\"" + std::string(key) + "\" holds a " + FullNameOf(*item) + ", not a " + FullNameOf(wanted));
    return item;
}
DESCRIBE(StringWrapper, Record) { FIELDS(wrapped) }
// The table travels as two lists: OnBeforeSerialize fills them, and OnAfterDeserialize only notes
// that the table must be rebuilt if reading left it empty.
DESCRIBE(DataPersistenceObjectModel, Record)
{
    MARKED(Private, _data)
    MARKED(Saved | NotStored | MixedClasses, dataKeys, dataValues)
    BEFORE_WRITING(OnBeforeSerialize)
    AFTER_READING(OnAfterDeserialize)
}
}
