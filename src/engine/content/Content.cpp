/*
 * Keeps an index of content files and turns them into assets on request. Open and AddFolder fill
 * the index and AddKeys adds further names for paths; Load can only find what these have entered.
 * Load returns an asset that somebody still holds, or has Read choose a registered reader, plain
 * text, a template or settings by the wanted kind and the file's ending. The index holds assets
 * weakly, so it never keeps one alive.
 */
#include "engine/content/Content.h"
#include "engine/content/Copier.h"
#include "engine/Engine.h"
#include "engine/base/Files.h"
#include "engine/content/Json.h"
#include "engine/objects/ObjectCare.h"
#include "engine/content/TemplateReader.h"
#include <algorithm>
#include <future>
#include <set>

namespace fs = std::filesystem;

// ---- the list of files -----------------------------------------------------------------
struct Entry {
    fs::path file;
    std::string path;                                      // without ending, in the file's own letter case
    // Values for the {names} of this member of a family; empty for a plain file. Many entries may
    // share one file.
    Parameters parameters;
    std::vector<std::weak_ptr<Asset>> loaded;
    // Set while the entry is being read, so a nested Load of it can be told from an ordinary one.
    bool loading = false;
};
struct Kinds { const std::type_info* kind; std::vector<std::string> endings; Content::Reader read; };
static std::multimap<std::string, Entry> entries;          // by path in lower case; one path may name a picture and a text
static std::map<std::string, std::vector<std::string>> folders;
static std::map<std::string, std::vector<std::string>> keys;
static std::set<fs::path> catalogues;                      // whose keys are known
// Built at first use, so a reader can be added even before the globals of this file are set up.
static std::vector<Kinds>& Readers() { static std::vector<Kinds> all; return all; }

static std::string Lower(std::string_view s)
{
    std::string l(s);
    // Without the cast, letters beyond ASCII could be negative, which tolower does not accept.
    for (auto& c : l) c = char(std::tolower(uint8_t(c)));
    return l;
}
static auto Parse(const fs::path& file, auto parse)
{
    try { return parse(Files::ReadText(file)); } catch (const JsonError& e) { throw ContentError(file.string() + ": " + e.what()); }
}
static std::vector<double> Values(const ParsedJson& j)     // [1, 10, 100], "1..10" or 5
{
    std::vector<double> all;
    if (j.is_number()) return {j.get<double>()};
    // A single entry that is no number empties the whole list, which EnterFamily reports as an
    // error.
    if (j.is_array()) for (auto& v : j) { if (!v.is_number()) return {}; all.push_back(v.get<double>()); }
    int first = 0, last = -1;
    if (j.is_string()) std::sscanf(j.get_ref<const std::string&>().c_str(), "%d..%d", &first, &last);
    // "1..3" gives 1, 2 and 3, and "3..1" gives nothing. The cap ends a range after 10000 values.
    for (int v = first; v <= std::min(last, first + 9999); ++v) all.push_back(v);
    return all;
}
static void Enter(const fs::path& file, const std::string& path, Parameters parameters)
{
    auto slash = path.rfind('/');
    // The folder's key is in lower case, the listed path keeps its own. Files directly under the
    // root go under the empty name.
    folders[Lower(slash == path.npos ? "" : path.substr(0, slash))].push_back(path);
    entries.emplace(Lower(path), Entry{file, path, std::move(parameters), {}, false});
}
// A file with {names} in its path stands for a whole family
static void EnterFamily(const fs::path& file, const std::string& path)
{
    // Begins with one empty set, so that the first parameter has something to multiply. Two values
    // for one name and three for another end as six sets.
    std::vector<Parameters> all{{}};
    auto parsed = Parse(file, ParseJson);
    if (!parsed.is_object() || !parsed.contains("parameters")) throw ContentError(file.string() + ": a family names its \"parameters\"");
    for (auto& [name, j] : parsed["parameters"].items()) {
        std::vector<Parameters> more;
        auto values = Values(j);
        if (values.empty()) throw ContentError(file.string() + ".parameters." + name + ": numbers or a range like \"1..10\" were expected");
        for (auto& p : all) for (double v : values) { more.push_back(p); more.back()[name] = v; }
        all = std::move(more);
    }
    // Each set of values becomes an entry of its own, all naming the same file.
    for (auto& p : all) Enter(file, Filled(path, p), p);
}
// Starts the index afresh; the registered readers stay.
void Content::Open(const fs::path& root)
{
    entries.clear();
    folders.clear();
    keys.clear();
    catalogues.clear();
    AddFolder(root);
}
void Content::AddFolder(const fs::path& root)
{
    if (!Files::FolderExists(root)) return;
    std::vector<std::string> files;
    for (auto& f : fs::recursive_directory_iterator(root)) if (f.is_regular_file()) files.push_back(f.path().string());
    // The directory walk has no promised order. Entries with the same path keep the order in which
    // they were entered, so sorting also fixes which of them Load tries first.
    std::ranges::sort(files);
    // Counts the separator after the root too, so paths do not begin with one.
    size_t skip = (root / "").string().size();
    for (auto& file : files) {
        // The dot must come after the last slash, or "a.b/c" would be cut within its folder name.
        auto path = file.substr(skip, file.rfind('.') > file.rfind('/') ? file.rfind('.') - skip : std::string::npos);
        // A file that fails is logged and the others are still entered.
        try { if (path.find('{') == path.npos) Enter(file, path, {}); else EnterFamily(file, path); }
        catch (const std::exception& e) { Log::Error(e.what()); }
    }
    for (auto& [name, list] : folders) {                   // one path may name a picture and a text
        // A later AddFolder may add to folders already listed, so every list is put in order
        // again. The erase needs them sorted, because unique only sees neighbours.
        std::ranges::sort(list);
        list.erase(std::ranges::unique(list).begin(), list.end());
    }
}
std::vector<std::string> Content::PathsIn(std::string_view folder)
{
    auto f = folders.find(Lower(folder));
    return f == folders.end() ? std::vector<std::string>() : f->second;
}
bool Content::Exists(std::string_view path) { return entries.contains(Lower(path)) || keys.contains(Lower(path)); }
fs::path Content::FileOf(std::string_view path)
{
    auto f = entries.find(Lower(path));
    return f == entries.end() ? fs::path() : f->second.file;
}
void Content::AddKeys(const fs::path& catalogue)
{
    if (catalogues.contains(catalogue)) return;
    auto parsed = Parse(catalogue, ParseCatalogue);
    // Noted only after parsing, so a catalogue that cannot be parsed raises its error again at the
    // next call.
    catalogues.insert(catalogue);
    for (auto& [key, list] : parsed.items())
        for (auto& path : list.is_array() ? list : nlohmann::json::array({list})) {
            if (!path.is_string()) throw ContentError(catalogue.string() + "." + key + ": a path or a list of paths was expected");
            keys[Lower(key)].push_back(path.get<std::string>());
        }
}
std::vector<std::string> Content::PathsOf(std::string_view key)
{
    // Keys come before files here, whereas Load looks at keys only if no file has the path.
    if (auto f = keys.find(Lower(key)); f != keys.end()) return f->second;
    auto f = entries.find(Lower(key));
    return f == entries.end() ? std::vector<std::string>() : std::vector{f->second.path};
}

// ---- reading --------------------------------------------------------------------------------
Template::~Template() { if (root) ObjectCare::Discard(*root); }

// Lays the file's own content over a copy of its base template, if it names one. The base comes
// through Content::Load, so bases may have bases, and a circle among them is noticed there.
static std::shared_ptr<Asset> ReadTemplate(const Entry& e, const ParsedJson& j)
{
    auto t = std::make_shared<Template>();
    auto name = fs::path(e.path).filename().string();
    // From here the Template owns the root, and its destructor discards it if anything below
    // throws.
    t->root = ObjectCare::NewDormant(name);
    TemplateReader reader(*t->root, e.parameters, e.path);
    // Checked up front so that the error names the file and the member, before the values are
    // taken as texts further down.
    for (auto* text : {"template", "installer", "contract", "parentContract"}) if (j.contains(text) && !j[text].is_string()) throw ContentError(e.path + "." + text + ": a text was expected");
    if (j.contains("template")) {
        auto path = Filled(j["template"].get<std::string>(), e.parameters);
        auto base = Content::Load<Template>(path);
        if (!base) throw ContentError(e.path + ": there is no template " + path);
        Copier copier;
        copier.Fill(*base->root, *t->root);
        ObjectCare::SetActiveFlag(*t->root, base->root->IsActive());
        // Runs after Fill, when all twins exist and references within the base can be pointed at
        // them.
        copier.Members();
    }
    reader.Object(*t->root, j);
    reader.Finish();
    t->installer = j.value("installer", "");
    t->contract = j.value("contract", "");
    t->parentContract = j.value("parentContract", "");
    return t;
}
// A settings file says what it "is", or is what the caller wants
static std::shared_ptr<Asset> ReadSettings(const Entry& e, const ParsedJson& j, const std::type_info& kind)
{
    static const Type& asset = *Type::Of(typeid(Asset));
    auto* wanted = Type::Of(kind);
    auto is = !j.contains("is") ? FullNameOf(kind) : j["is"].is_string() ? j["is"].get<std::string>() : "";
    // The reader works on an object, which settings do not have, so it gets a dormant one that is
    // discarded on every way out, exceptions included.
    std::unique_ptr<SceneObject, void (*)(SceneObject*)> root(ObjectCare::NewDormant(""), [](SceneObject* o) { ObjectCare::Discard(*o); });
    TemplateReader reader(*root, e.parameters, e.path);
    auto* type = j.contains("is") ? reader.Class(is) : wanted;
    if (!type || !type->Is(asset) || !type->from.makeShared) throw ContentError(e.path + ": there is no class of settings \"" + is + "\"");
    // Another kind is no error, unlike an unknown class: null lets Load go on to the next file of
    // this path.
    if (!wanted || !type->Is(*wanted)) return nullptr;
    auto made = type->from.makeShared();
    reader.Settings(made.get(), type, j);
    reader.Finish();
    auto* as = static_cast<Asset*>(type->Cast(made.get(), asset));
    // Shares ownership of the whole object while pointing at its Asset part, which need not lie at
    // the same address.
    std::shared_ptr<Asset> settings(made, as);
    // Load sets both again, but AfterReading runs before that and can already see them here.
    settings->path = e.path;
    settings->name = fs::path(e.path).filename().string();
    if (auto* s = dynamic_cast<Settings*>(as)) s->AfterReading();
    return settings;
}
// An "is" settles it as settings; otherwise a member that only objects have makes it a template.
// {"speed": 3} is therefore settings, while {} is a template.
static bool IsTemplate(const ParsedJson& j)
{
    if (j.contains("is")) return false;
    for (auto* member : {"children", "components", "template", "installer"}) if (j.contains(member)) return true;
    return j.empty();
}
static std::shared_ptr<Asset> Read(const Entry& e, const std::type_info& kind)
{
    auto ending = Lower(e.file.extension().string());
    bool hasReader = false;
    // A kind may be registered several times with different endings. Once it has a reader, a file
    // with another ending gives null and is not tried as text or JSON.
    for (auto& r : Readers()) if (*r.kind == kind) {
        hasReader = true;
        if (std::ranges::find(r.endings, ending) != r.endings.end()) return r.read(e.file);
    }
    if (hasReader) return nullptr;
    if (kind == typeid(TextAsset)) {
        if (!ending.empty() && ending != ".txt" && ending != ".json" && ending != ".csv" && ending != ".properties") return nullptr;
        auto t = std::make_shared<TextAsset>();
        t->text = Files::ReadText(e.file);
        return t;
    }
    if (ending != ".json") return nullptr;
    auto j = Parse(e.file, ParseJson);
    if (!j.is_object()) return nullptr;
    if (kind == typeid(Template)) return IsTemplate(j) ? ReadTemplate(e, j) : nullptr;
    // Asking for plain Settings works only if the file says what it "is", because the wanted kind
    // does not name a class to make.
    return IsTemplate(j) || (kind == typeid(Settings) && !j.contains("is")) ? nullptr : ReadSettings(e, j, kind);
}
static bool Fits(const Asset& a, const std::type_info& kind)
{
    if (typeid(a) == kind) return true;
    auto *is = Type::Of(typeid(a)), *wanted = Type::Of(kind);
    return is && wanted && is->Is(*wanted);
}
static std::string missed;
std::shared_ptr<Asset> Content::Load(std::string_view path, const std::type_info& kind)
{
    auto [first, last] = entries.equal_range(Lower(path));
    for (auto i = first; i != last; ++i) {
        auto& e = i->second;
        // Whoever asks while the asset is held gets the same object, which is what makes comparing
        // settings by identity work.
        for (auto& held : e.loaded) if (auto a = held.lock(); a && Fits(*a, kind)) return a;
        if (e.loading) throw ContentError(e.path + ": stands on itself in a circle of templates");
        e.loading = true;
        std::shared_ptr<Asset> made;
        // The flag must be cleared on failure too, or each later Load of this entry would report a
        // circle.
        try { made = Read(e, kind); } catch (...) { e.loading = false; throw; }
        e.loading = false;
        // The path may also name a file of another kind, such as a text beside a picture, so the
        // search goes on.
        if (!made || !Fits(*made, kind)) continue;
        made->path = e.path;
        made->name = fs::path(e.path).filename().string();
        // Clears out dead references before adding one, so repeated loading does not make the list
        // grow.
        std::erase_if(e.loaded, [](auto& held) { return held.expired(); });
        e.loaded.push_back(made);
        return made;
    }
    // A key gives the first of its paths that loads as the wanted kind. Only paths of real entries
    // are followed, so a key cannot lead to another key or round in a circle.
    if (first == last) if (auto key = keys.find(Lower(path)); key != keys.end())
        for (auto& real : key->second) if (entries.contains(Lower(real))) if (auto a = Load(real, kind)) return a;
    missed = path;
    return nullptr;
}
const std::string& LastMissed() { return missed; }
void Content::AddReader(const std::type_info& kind, std::vector<std::string> endings, Reader read) { Readers().push_back({&kind, std::move(endings), std::move(read)}); }

// The slow part, the disk, is over when the asset is read on the main thread
static void Warm(fs::path file)
{
    // Load reads the file itself afterwards, so a failure here is left for it to report.
    try { Files::Read(file); } catch (const FileError&) {}
}
Task<std::shared_ptr<Asset>> Content::LoadAnyLater(std::string path, const std::type_info* kind)
{
    // A key that is not itself a file's path gives an empty file. With a window, nothing is warmed
    // then and Load runs without waiting.
    auto file = FileOf(path);
    if (!Engine::HasWindow()) co_await NextFrame();        // the same every time: frames without a screen run ahead of the disk
    else if (!file.empty()) {
        auto warmed = std::async(std::launch::async, Warm, file);
        // Asks without waiting, so frames go on while the disk works. The lambda refers to warmed,
        // which stays in the coroutine until the wait is over.
        auto ready = [&] { return warmed.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
        co_await Until(ready);
    }
    co_return Load(path, *kind);
}
Task<> Content::ReleaseUnused()
{
    co_await NextFrame();
    // Assets go by themselves with their last holder; this only drops the references left behind.
    for (auto& [key, e] : entries) std::erase_if(e.loaded, [](auto& held) { return held.expired(); });
}

DESCRIBE(Template, Asset) {}
DESCRIBE(TextAsset, Asset) {}
DESCRIBE(Settings, Asset) {}
