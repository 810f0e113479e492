/*
 * Queues loads and unloads of scenes and carries them out in one pass. LoadScene and Unload just
 * add a Request; RunRequests works through the queue, where Begin builds a scene from its file and
 * End tears one down, and it answers the finished loads last. SceneCare::Open has to come first,
 * since it makes the kept scene and sees to the app's container; Close takes it all down again.
 * When a request has been dealt with, at least one scene is loaded, an empty nameless one if need
 * be.
 */
#include "engine/objects/Scenes.h"
#include "engine/content/Content.h"
#include "engine/objects/ObjectCare.h"
#include "engine/objects/SceneCare.h"
#include <algorithm>

// One entry serves both kinds: an unload is read for name and unloaded alone, while mode, wishes
// and load belong to a load.
struct Request {
    std::string name;
    bool unload = false;
    LoadMode mode = LoadMode::Single;
    SceneRequest wishes;
    std::shared_ptr<SceneLoad> load;
    Completion<> unloaded;
};
// This list keeps the scenes alive; `all` points to them in the order loaded. The kept scene is in
// neither.
static std::vector<std::unique_ptr<Scene>> owned;
static std::vector<Scene*> all;
static std::unique_ptr<Scene> kept;
static Scene* active = nullptr;
static std::vector<Request> requests;
// A load waits here until the whole queue is done, because a later request may still end its
// scene.
static std::vector<std::pair<Scene*, std::shared_ptr<SceneLoad>>> arrived;     // in this frame, not yet told
static std::shared_ptr<Container> appServices;
static bool appFilled = false, appInitialized = false;

static std::string PathOf(const std::string& name) { return "Scenes/" + name; }

namespace Scenes {
const std::vector<Scene*>& All() { return all; }
Scene* Named(std::string_view name)
{
    for (auto* s : all) if (s->name == name) return s;
    return nullptr;
}
bool IsLoaded(std::string_view name) { return Named(name); }
bool Exists(std::string_view name) { return Content::Exists(PathOf(std::string(name))); }
Scene* Active() { return active; }
bool IsActive(std::string_view name) { return active && active->name == name; }
void SetActive(Scene& scene) { active = &scene; }
Event<Scene&>& Loaded() { static Event<Scene&> e; return e; }
Event<const std::string&>& Unloaded() { static Event<const std::string&> e; return e; }
Scene& Kept() { return *kept; }
std::shared_ptr<Container> AppServices() { return appServices; }
// A container given from outside counts as filled, so the installer "App" is not run on it, but
// OpenAppServices still initializes it.
void SetAppServices(std::shared_ptr<Container> container)
{
    appServices = std::move(container);
    appFilled = true;
    appInitialized = false;
}
// The completion is taken before the request moves into the queue. RunRequests sets it even when
// no scene has that name, so the wait ends either way.
Task<> Unload(std::string name)
{
    Request r;
    r.name = std::move(name);
    r.unload = true;
    auto done = r.unloaded;
    requests.push_back(std::move(r));
    co_await done.Wait();
}
}

std::shared_ptr<SceneLoad> LoadScene(std::string name, LoadMode mode, SceneRequest wishes)
{
    auto load = std::make_shared<SceneLoad>();
    if (Scenes::Exists(name)) requests.push_back({std::move(name), false, mode, std::move(wishes), load, {}});
    else load->completion.Fail(std::make_exception_ptr(Failure("there is no scene \"" + name + "\"")));
    return load;
}

// The order matters: objects go while their services still work, listeners hear the name before
// the container is disposed, and the scene itself is freed last because its name and services are
// read until then.
static void End(Scene* scene)
{
    ObjectCare::DestroyScene(*scene);
    std::erase(all, scene);
    // Two single loads A and B in one frame: A is built and put into `arrived`, then B's Begin
    // ends A, and A's load fails as cancelled instead of handing out a dead scene.
    for (auto& [replaced, load] : arrived) if (replaced == scene) load->completion.Fail(std::make_exception_ptr(Cancelled()));
    std::erase_if(arrived, [&](auto& a) { return a.first == scene; });
    if (active == scene) active = all.empty() ? kept.get() : all.back();    // what is made between two scenes has a place too
    Scenes::Unloaded().FireSafely(scene->name);
    if (scene->services) scene->services->Dispose();
    ObjectCare::EndFrame();
    std::erase_if(owned, [&](auto& s) { return s.get() == scene; });
}
// A settings file goes before a class of the same name. For a class, the returned pointer aims at
// its IInstaller part but shares ownership of the whole object.
static std::shared_ptr<IInstaller> InstallerOf(const std::string& name)
{
    if (auto settings = Content::Load<Settings>(name)) return std::dynamic_pointer_cast<IInstaller>(settings);
    auto* type = Type::Find(name);
    auto made = type && type->from.makeShared ? type->from.makeShared() : nullptr;
    auto* as = made ? static_cast<IInstaller*>(type->Cast(made.get(), *Type::Of(typeid(IInstaller)))) : nullptr;
    if (!as) throw ContentError("there is no installer \"" + name + "\"");
    return {made, as};
}
// Several installers, one after another, each a settings file or a class
struct InstallerList : Settings, IInstaller {
    std::vector<std::string> installers;
    void InstallBindings(Container& container) override { for (auto& name : installers) InstallerOf(name)->InstallBindings(container); }
};
// At the first frame, when the game has said with which scene it begins: installers may ask for its name.
// A service that fails at its start leaves the others at work.
// A scene whose file has the parentContract "None" does without them: they wait for the next one, for which it may prepare something.
static void OpenAppServices(std::string scene)
{
    std::shared_ptr<Template> file;
    // The file matters only while the app's container is unfilled; after that, "None" no longer
    // holds anything back.
    try { if (!appFilled && !scene.empty()) file = Content::Load<Template>(PathOf(scene)); } catch (const ContentError&) { return; }    // whoever asked for it is told
    if (file && file->parentContract == "None") return;
    // The flag is set before the check for "App", so the installer is looked for once, whether it
    // exists or not.
    if (appServices && !std::exchange(appFilled, true) && Content::Exists("App")) {
        // While the installer runs, the active scene bears the name of the one to come. The
        // destructor gives the old name back even if the installer throws.
        struct Lent { Scene& to; std::string name; ~Lent() { to.name = name; } } lent{*active, active->name};
        active->name = scene;
        InstallerOf("App")->InstallBindings(*appServices);
    }
    if (appServices && !std::exchange(appInitialized, true)) appServices->Initialize(Container::Failing::IsLogged);
}
// Whatever can be checked beforehand throws before the first End, so that a missing file, a
// disposed parent or an unknown installer leaves the old scene standing.
static Scene* Begin(Request& r)
{
    auto file = Content::Load<Template>(PathOf(r.name));
    if (!file) throw ContentError(PathOf(r.name) + " is no scene");
    for (auto& p : r.wishes.parents) if (p->IsDisposed()) throw Cancelled();   // whoever asked for it has gone
    auto installer = file->installer.empty() ? nullptr : InstallerOf(file->installer);     // one that does not exist leaves the old scene, too
    if (r.mode == LoadMode::Single) while (!all.empty()) End(all.back());
    OpenAppServices(r.name);

    auto* scene = owned.emplace_back(std::make_unique<Scene>()).get();
    scene->name = r.name;
    scene->path = file->path;
    auto parents = r.wishes.parents;
    // Each match replaces the list, so the scene loaded last wins. If none offers the contract,
    // the app's container becomes the parent below.
    if (!file->parentContract.empty()) {                   // the file chooses, whoever loads it
        parents.clear();
        for (auto* s : all) if (s != scene && s->services && std::ranges::count(s->services->Contracts(), file->parentContract)) parents = {s->services};
    }
    if (parents.empty() && appServices) parents.push_back(appServices);
    scene->services = std::make_shared<Container>(r.name, std::move(parents));
    if (!file->contract.empty()) scene->services->AddContract(file->contract);
    all.push_back(scene);
    // An added scene becomes active only where the kept one was standing in.
    if (r.mode == LoadMode::Single || active == kept.get()) active = scene;
    try {
        if (r.wishes.bindings) r.wishes.bindings(*scene->services);
        if (installer) installer->InstallBindings(*scene->services);
        if (r.wishes.lateBindings) r.wishes.lateBindings(*scene->services);
        Content::Fill(*scene, *file);
        scene->services->Initialize();
    } catch (...) {                                        // half a scene would count as loaded
        // This load is not in `arrived` yet, so End does not cancel it; RunRequests fails it with
        // the real exception.
        End(scene);
        throw;
    }
    scene->loaded = true;
    Scenes::Loaded().FireSafely(*scene);
    return scene;
}

// Where objects live that are made before the first scene or after the last
static void BeginEmpty()
{
    // `all` is overwritten here, so call this only when it is empty.
    active = owned.emplace_back(std::make_unique<Scene>()).get();
    active->services = std::make_shared<Container>("", std::vector{appServices});
    active->loaded = true;
    all = {active};
}

namespace SceneCare {
void Open()
{
    kept = std::make_unique<Scene>();
    kept->name = "Kept";
    // A container set before Open is kept as it is. One made here is marked unfilled again, so
    // that "App" fills it at the first frame.
    if (!appServices) {
        Scenes::SetAppServices(std::make_shared<Container>("App"));
        appFilled = false;
    }
    kept->services = appServices;
    BeginEmpty();
}
void RunRequests()
{
    auto first = std::ranges::find(requests, false, &Request::unload);
    OpenAppServices(first == requests.end() ? active->name : first->name);
    // The queue is emptied before it is worked through: what installers or listeners request
    // meanwhile waits for the next call.
    for (auto& r : std::exchange(requests, {})) {
        if (r.unload) {
            if (auto* s = Scenes::Named(r.name)) End(s);
            if (all.empty()) BeginEmpty();
            r.unloaded.Set();
            continue;
        }
        try {
            auto* scene = Begin(r);
            r.load->progress = 1;
            arrived.emplace_back(scene, r.load);
        } catch (...) {
            // Begin may fail after it has ended the old scene, and then nothing is left to be
            // active.
            if (all.empty()) BeginEmpty();
            r.load->completion.Fail(std::current_exception());
        }
    }
    for (auto& [scene, load] : std::exchange(arrived, {})) load->completion.Set(scene);
}
void TickServices()
{
    if (appServices) appServices->Tick();
    for (size_t i = 0; i < all.size(); ++i) if (all[i]->services) all[i]->services->Tick();
}
// The app's container goes after the scenes and the kept objects, since the scenes' containers
// have it as a parent.
void Close()
{
    requests.clear();
    while (!all.empty()) End(all.back());
    if (kept) ObjectCare::DestroyScene(*kept);
    ObjectCare::EndFrame();
    if (appServices) appServices->Dispose();
    appServices = nullptr;
    active = nullptr;
    kept = nullptr;
}
}

DESCRIBE(IInstaller) {}
DESCRIBE(InstallerList, Settings, IInstaller) { FIELDS(installers) }
