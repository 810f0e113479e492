/*
 * Loads small scenes into a running engine and checks which of them stay loaded, whose services
 * they see, and how walls, spinners and fading views behave along the way. Nothing moves by
 * itself: a test asks for something, steps the engine frame by frame, then looks at the scenes,
 * the objects and the log. Loads are asked of the loader in a scene's own container, so it matters
 * which scene asks. Taking entries from the log removes them, which is why several tests empty it
 * just before the part they measure. Many of the view tests need no scene and build bare objects
 * in code.
 */
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/drawing/Screen.h"
#include "framework/commands/Commands.h"
#include "framework/scenes/MozzleWall.h"
#include "framework/scenes/SceneContextMonoLoader.h"
#include "framework/views/Spinners.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Veltrix;
using namespace SceneContextHierarchy;
using testing::ElementsAre;

class SceneContextTest : public EngineTest {
protected:
    static std::vector<std::string> Loaded() { std::vector<std::string> names; for (auto* s : Scenes::All()) names.push_back(s->name); return names; }
    // Steps the engine until the task is done, for at most 600 frames, so that a load which hangs
    // cannot hang the test run. The result is fetched through the task's own awaiter, which also
    // throws again whatever the task ended with; that is what lets a test wrap this call in
    // EXPECT_THROW.
    template<class T> static T Finish(Task<T> task)
    {
        for (int i = 0; i < 600 && !task.Done(); ++i) Engine::Step();
        return typename Task<T>::Awaiter{task.state}.await_resume();
    }
    // The loader comes from the container of the named scene, and that scene is the one to which
    // Child and Sibling relate. Asking the loader of another scene for the same load gives another
    // result.
    static std::shared_ptr<ISceneContextLoader> LoaderOf(const char* scene) { return Scenes::Named(scene)->services->Get<ISceneContextLoader>(); }
};

TEST_F(SceneContextTest, AChildMakesRoomForTheNextAndSeesItsParentsServices)
{
    auto first = LoadScene("ContextA");
    for (int i = 0; i < 5; ++i) Engine::Step();
    std::vector<std::string> left;
    // Keeps the order of the unloads, which the list of loaded scenes cannot show afterwards.
    auto listening = Scenes::Unloaded() += [&](const std::string& name) { left.push_back(name); };
    // Bound in A alone. C lies two levels below, so finding the text there shows that a lookup
    // climbs through B up to A.
    Scenes::Named("ContextA")->services->Bind(std::make_shared<std::string>("of A"));
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child));
    Finish(LoaderOf("ContextB")->LoadSceneAsync("ContextC", LoadMode::Single, SceneRelationship::Child));
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextB", "ContextC"));
    EXPECT_EQ(*Scenes::Named("ContextC")->services->Get<std::string>(), "of A");
    // A already has B below it, and B has C. Single mode clears that whole branch before D comes,
    // the deepest scene first, so C can still use the services of B while it goes. A itself stays,
    // as the parent of the new scene.
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextD", LoadMode::Single, SceneRelationship::Child));
    EXPECT_THAT(left, ElementsAre("ContextC", "ContextB"));
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextD"));
    listening.End();
    // A scene that names its parent finds it, whoever asks for it
    for (auto relationship : {SceneRelationship::Child, SceneRelationship::None}) {
        // The first pass leaves E loaded, so the second has to remove it before it can load it
        // again with the other relationship.
        if (Scenes::IsLoaded("ContextE")) Finish(LoaderOf("ContextD")->UnloadSceneAsync("ContextE"));
        Finish(LoaderOf("ContextD")->LoadSceneAsync("ContextE", LoadMode::Added, relationship));
        // D asks for E, first as its child and then with no relationship, yet both times the one
        // parent is A.
        EXPECT_EQ(Scenes::Named("ContextE")->services->Parents(), std::vector{Scenes::Named("ContextA")->services});
    }
    // No loaded scene is called Home, so this name is looked up among the contexts above E. The
    // outcome shows that it means A: B becomes A's child and takes the place of D and E together.
    Finish(ISceneContextLoaderExtensions::LoadSceneInAncestorContext(*LoaderOf("ContextE"), "Home", "ContextB", LoadMode::Single, SceneRelationship::Child));
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextB"));
    // The call stands without Finish, so an unknown ancestor has to be reported by the call
    // itself, before there is a task to wait for.
    EXPECT_THROW(ISceneContextLoaderExtensions::LoadSceneInAncestorContext(*LoaderOf("ContextB"), "Nowhere", "ContextC", LoadMode::Single, SceneRelationship::Child), Failure);
}

TEST_F(SceneContextTest, AWallClosesTheScreenAndOpensEvenWhenTheSceneIsMissing)
{
    LoadScene("ContextA");
    for (int i = 0; i < 5; ++i) Engine::Step();
    auto& a = *Scenes::Named("ContextA");
    Transitions::SceneTransitioner::Settings cover;
    cover.resourcePath = "Prefab/Transition/MozzleWall";
    // The loader component asks its scene for an ITransitioner, so the wall has to be bound in A
    // before the load starts.
    a.services->Bind<Transitions::ITransitioner>(std::make_shared<Transitions::SceneTransitioner>(cover));
    auto* loader = a.roots[0]->Add<SceneContextMonoLoader>();
    loader->settings.transitionEnabled = true;
    loader->settings.sceneToLoad.sceneName = "NoSuchScene";
    auto loading = loader->LoadAsync();
    Transitions::MozzleWall::MozzleTransitioner* wall = nullptr;
    size_t most = 0;
    // Steps by hand where other tests use Finish, because the wall has to be looked at in each
    // frame. It is searched for anew after each step, since it may not be there yet or may be gone
    // already.
    for (int i = 0; i < 600 && !loading.Done(); ++i) {
        Engine::Step();
        wall = FindFirst<Transitions::MozzleWall::MozzleTransitioner>();
        if (!wall) continue;
        most = std::max(most, wall->Up().size());
        for (size_t c = 0; c < wall->Up().size(); ++c) {
            // The upper and lower block of a column share ten units, so an upper part of 4 needs a
            // lower part of 6. Any other sum would leave a gap or an overlap.
            EXPECT_EQ(wall->Up()[c].value + wall->Down()[c].value, 10);
            // Neighbouring columns differ by exactly one unit, so beside a lower part of 6 stands
            // a 5 or a 7. The first column has no neighbour to its left and is skipped.
            if (c) { EXPECT_EQ(std::abs(wall->Down()[c].value - wall->Down()[c - 1].value), 1); }
        }
    }
    // The checks in the loop pass silently if no wall turns up. At least twelve columns seen in
    // one frame prove that they did run.
    EXPECT_GE(most, 12u);
    EXPECT_TRUE(loading.Done());
    EXPECT_FALSE(loader->IsLoaded());
    // The wall may outlive the load by a moment, so it gets two more frames to be taken away.
    Engine::Step(2);
    EXPECT_FALSE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>());
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
}

TEST_F(SceneContextTest, ASiblingReplacesTheSceneThatAskedForIt)
{
    LoadScene("ContextA");
    Engine::Step(5);
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextF", LoadMode::Single, SceneRelationship::Child));
    // A has no such component of its own here; the loader found is one that came with ContextF,
    // and its settings decide what is loaded next.
    auto* loader = FindFirst<SceneContextMonoLoader>();
    Take(LogType::Warning);
    loader->Load();
    loader->Load();                                        // one at a time
    Engine::Step(10);
    // Ten frames in, the wall must be up, which shows that the change of scenes happens behind it.
    // The longer stretch of 200 frames then covers the load and the opening.
    EXPECT_TRUE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>());
    Engine::Step(200);
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextD"));
    EXPECT_FALSE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>());
    // A sibling takes over the parent of the scene it replaces. D therefore hangs below A,
    // although it was F that asked.
    EXPECT_EQ(Scenes::Named("ContextD")->services->Parents(), std::vector{Scenes::Named("ContextA")->services});
    EXPECT_THAT(Take(LogType::Warning), ElementsAre());
}

// Two play buttons of a menu, one after the other, behind the wall that they share
TEST_F(SceneContextTest, TwoTapsInARowOpenOneScene)
{
    // Twenty combinations: two relationships, same or different target, and five distances between
    // the taps. Zero puts both taps in one frame, while the larger distances let the second one
    // fall into later phases of the first load.
    for (auto relationship : {SceneRelationship::Child, SceneRelationship::Sibling}) for (bool same : {false, true}) for (int apart : {0, 1, 6, 18, 36}) {
        SCOPED_TRACE(testing::Message() << apart << " frames apart, " << (same ? "one scene" : "two scenes") << (relationship == SceneRelationship::Child ? " below the menu" : " in its place"));
        LoadScene("ContextA");
        Engine::Step(5);
        Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextF", LoadMode::Single, SceneRelationship::Child));
        Take(LogType::Warning);                            // of a first start
        // Ref turns empty when its object is destroyed, where a plain pointer would dangle. When
        // the first load replaces the menu, the second button can be gone before its turn, hence
        // the test before the second Load.
        Ref<SceneContextMonoLoader> first = FindFirst<SceneContextMonoLoader>(), second = first->object().Add<SceneContextMonoLoader>();
        first->settings.relationship = relationship;
        // Copied after the relationship has been set, so the two loaders differ in nothing but the
        // scene name, and in that only when two scenes are wanted.
        second->settings = first->settings;
        if (!same) second->settings.sceneToLoad.sceneName = "ContextB";
        first->Load();
        Engine::Step(apart);
        if (second) second->Load();
        Engine::Step(400);
        auto loaded = Loaded();
        // Below the menu there are three scenes in the end: A, F and the one opened. In its place
        // there are two, as F has gone. A second scene opened by the second tap would make it one
        // more.
        EXPECT_EQ(loaded.size(), relationship == SceneRelationship::Child ? 3u : 2u);
        // Which of the two taps wins is left open, because it depends on how far the first load
        // had come.
        EXPECT_THAT(loaded.back(), testing::AnyOf("ContextB", "ContextD"));
        EXPECT_TRUE(FindAll<Transitions::MozzleWall::MozzleTransitioner>().empty());
        EXPECT_THAT(Take(LogType::Warning), ElementsAre());
        EXPECT_THAT(Take(LogType::Error), ElementsAre());
    }
}
TEST_F(SceneContextTest, LoadsOfOneFrameComeOneAfterTheOther)
{
    auto one = LoadScene("ContextA"), other = LoadScene("ContextB");
    Engine::Step(2);
    // Wraps the wait in a task so that Finish can drive it. The load goes in as a parameter,
    // because a coroutine keeps its parameters in its own frame.
    EXPECT_THROW(Finish([](std::shared_ptr<SceneLoad> load) -> Task<Scene*> { co_return co_await load->Wait(); }(one)), Cancelled);       // it has been replaced
    EXPECT_EQ(Finish([](std::shared_ptr<SceneLoad> load) -> Task<Scene*> { co_return co_await load->Wait(); }(other))->name, "ContextB");

    // All loads that a scene asks for at once: singles replace each other, and with them those who ask
    for (auto mode : {SceneRelationship::None, SceneRelationship::Child}) {
        LoadScene("ContextA");
        Engine::Step(5);
        auto loader = LoaderOf("ContextA");
        // Both loads are asked for before the engine takes a step, so the second is still waiting
        // while the first is carried out.
        auto first = loader->LoadSceneAsync("ContextB", LoadMode::Single, mode), second = loader->LoadSceneAsync("ContextC", LoadMode::Single, mode);
        if (mode == SceneRelationship::None) {
            // B replaces A, and with A goes the scene that asked for C, so the second load is
            // cancelled. With Child the asking scene survives: both loads run in turn and C takes
            // the place of B.
            Finish(first);
            EXPECT_THROW(Finish(second), Cancelled);
            EXPECT_THAT(Loaded(), ElementsAre("ContextB"));
        } else {
            Finish(second);
            EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextC"));
        }
    }
    // A child whose parent goes before it comes
    LoadScene("ContextA");
    Engine::Step(5);
    auto child = LoaderOf("ContextA")->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child);
    // This replaces A before B has been loaded. B would then have no parent to hang below, so its
    // load ends with Cancelled and D stands alone.
    LoadScene("ContextD");
    EXPECT_THROW(Finish(child), Cancelled);
    EXPECT_THAT(Loaded(), ElementsAre("ContextD"));
}

// A scene may have a loader of its own, which adds something to each load
struct Decorated : Shared, ISceneContextLoader {
    // The loader of the scene itself, to which each call is passed on. Context comes from it too,
    // so the wrapper speaks for the same scene.
    std::shared_ptr<SceneContextLoader> enclosed;
    explicit Decorated(std::shared_ptr<SceneContextLoader> e) : enclosed(std::move(e)) {}
    Scene* Context() const override { return enclosed->Context(); }
    Loaded LoadSceneAsync(std::string name, LoadMode mode, SceneRelationship r, Bindings a, Bindings b, Operation o) override { return enclosed->LoadSceneAsync(name, mode, r, a, b, o); }
    Task<> UnloadSceneAsync(std::string name) override { return enclosed->UnloadSceneAsync(name); }
};
TEST_F(SceneContextTest, EverySceneHasItsLoader)
{
    // Run twice because a container may create a service when it is first asked for. The binding
    // has to hold whether or not the class was fetched before the interface was bound.
    for (bool asksForClassFirst : {false, true}) {
        SceneRequest request;
        // Captures the loop variable by reference. That works because the bindings run during the
        // steps further down, inside the same pass of the loop.
        request.bindings = [&](Container& c) {
            if (asksForClassFirst) c.Get<SceneContextLoader>();
            // The argument is evaluated before Bind is entered, so the plain loader exists by the
            // time the interface is given to the wrapper.
            c.Bind<ISceneContextLoader>(std::make_shared<Decorated>(c.Get<SceneContextLoader>()));
        };
        LoadScene("ContextA", LoadMode::Single, request);
        Engine::Step(5);
        EXPECT_TRUE(std::dynamic_pointer_cast<Decorated>(LoaderOf("ContextA")));
        Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child));
        auto& below = *Scenes::Named("ContextB")->services;
        if (asksForClassFirst) below.Get<SceneContextLoader>();
        // The wrapper belongs to A and must not be inherited: asked by interface or by class, B
        // answers with one and the same plain loader, and its context is B. An inherited one would
        // load on behalf of A.
        EXPECT_EQ(below.Get<ISceneContextLoader>(), below.Get<SceneContextLoader>());
        EXPECT_EQ(below.Get<ISceneContextLoader>()->Context(), Scenes::Named("ContextB"));
    }
}

TEST_F(SceneContextTest, AFailedLoadLeavesNothingBehind)
{
    LoadScene("ContextA");
    Engine::Step(5);
    auto loader = LoaderOf("ContextA");
    Bindings failing = [](Container&) { throw Failure("no"); };
    EXPECT_THROW(Finish(loader->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child, failing)), Failure);
    // A value outside the enumeration is refused with out_of_range, and the failure travels
    // through the task just as that of a binding does.
    EXPECT_THROW(Finish(loader->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship(3))), std::out_of_range);
    // Besides reaching the caller, each of the two failures is logged once.
    EXPECT_EQ(Take(LogType::Exception).size(), 2u);
    EXPECT_THAT(Loaded(), ElementsAre("ContextA"));
    Finish(loader->LoadSceneAsync("ContextB", LoadMode::Added, SceneRelationship::None));      // neither its parent nor its bindings
    EXPECT_EQ(Scenes::Named("ContextB")->services->Parents(), std::vector{Scenes::AppServices()});
}

struct Curtain : Shared, Transitions::ITransitioner {
    // A diary of the calls. Intro writes before it waits and Outro after it has waited, so an
    // intro counts even when it is cancelled at once, while an outro counts only if it ran to its
    // end.
    std::string told;
    Task<> Intro(CancellationToken token) override
    {
        told += "intro ";
        co_await Seconds(0.1f, token);
    }
    Task<> Outro(CancellationToken token) override
    {
        co_await Seconds(0.1f, token);
        told += "outro ";
    }
};
TEST_F(SceneContextTest, AnIntroIsAlwaysFollowedByItsOutro)
{
    using Transitions::TransitionerExtensions::Transition;
    using Work = std::function<Task<>(CancellationToken)>;
    // The co_return behind the throw is never reached, but it makes the lambda a coroutine. The
    // failure therefore lands in the task and does not escape from the call.
    Work failing = [](CancellationToken) -> Task<> { throw Failure("no"); co_return; };
    Work waiting = [](CancellationToken token) -> Task<> { co_await Seconds(0.1f, token); };
    auto curtain = std::make_shared<Curtain>();
    EXPECT_THROW(Finish(Transition(curtain, failing)), Failure);
    CancellationSource during, before;
    // The intro lasts 0.1 s and the work another 0.1 s, so 0.15 s falls in the middle of the work.
    // The other source is cancelled before the transition starts.
    during.CancelAfter(0.15f);
    before.Cancel();
    EXPECT_THROW(Finish(Transition(curtain, waiting, during.Token())), Cancelled);
    EXPECT_THROW(Finish(Transition(curtain, waiting, before.Token())), Cancelled);
    CancellationSource source;
    // This form hands back a scope once the intro is over, and the outro runs when the scope is
    // disposed. Cancelling in between must not prevent it, and disposing twice must not repeat it.
    auto scope = Finish(Transition(curtain, source.Token()));
    source.Cancel();
    Finish(scope->DisposeAsync());
    Finish(scope->DisposeAsync());
    // Four pairs for four transitions: the failing one, the one cancelled midway, the one
    // cancelled beforehand, and the scope. A fifth outro would mean that the second dispose ran
    // again.
    EXPECT_EQ(curtain->told, "intro outro intro outro intro outro intro outro ");
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
}

TEST_F(SceneContextTest, ASceneWithAParentOfItsOwnChoiceGetsNoOther)
{
    LoadScene("ContextA");
    Engine::Step(5);
    SceneContextSettingsInstaller installer;
    // Both names are listed twice, in opposite order: B ends with the entry that says Elsewhere, C
    // begins with it. If the first entry counted, the two expectations below would be swapped.
    installer.scenes.scenes = {{{"ContextB"}, "", ""}, {{"ContextC"}, "", "Elsewhere"}, {{"ContextB"}, "", "Elsewhere"}, {{"ContextC"}, "", ""}};
    installer.InstallBindings(*Scenes::Named("ContextA")->services);
    auto parentOf = [](const char* scene) { return Scenes::Named(scene)->services->Parents().at(0); };
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextC", LoadMode::Single, SceneRelationship::Child));
    EXPECT_EQ(parentOf("ContextC"), Scenes::Named("ContextA")->services);      // the last entry of a name counts
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child));
    // No loaded scene answers to Elsewhere, so B gets the services of the app and not those of A,
    // which asked for it. It still makes C go, as the next line shows.
    EXPECT_EQ(parentOf("ContextB"), Scenes::AppServices());
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextB"));
}

TEST_F(SceneContextTest, TheWallHasNoGaps)
{
    for (auto size : {Vector2{768, 1024}, Vector2{1024, 768}, Vector2{2340, 1080}}) {
        // The size is set before the wall is made, and the wall is destroyed after each round, so
        // each layout starts afresh: upright, lying and very wide.
        Screen::Resize(int(size.x), int(size.y));
        auto* wall = Copy(Content::Load<Template>("Prefab/Transition/MozzleWall"))->Get<Transitions::MozzleWall::MozzleTransitioner>();
        Finish(wall->Intro({}));
        auto seen = wall->cam->DrawNow(int(size.x), int(size.y))->Pixels();
        // Counts the pixels that are not fully opaque. A single one would let the change of scenes
        // shine through.
        EXPECT_EQ(std::ranges::count_if(seen, [](Pixel p) { return p.a < 255; }), 0) << size.x << " x " << size.y;
        DestroyNow(&wall->object());
    }
}

TEST_F(SceneContextTest, AnObjectFillsTheView)
{
    auto* camera = (new SceneObject("Camera"))->Add<Camera>();
    camera->size = 5;
    auto* fill = (new SceneObject("Ground"))->Add<Transitions::MozzleWall::FillScreen>();
    fill->m_Mat = std::make_shared<Material>();
    fill->m_Mat->picture = Picture::Make(200, 100);
    // A camera size of 5 is half the height, so the view is 10 units high. At 1000 by 500 it is 20
    // wide and gets filled exactly. At 500 by 1000 it is 5 wide, and the picture's ratio of 2 to 1
    // then gives a height of 2.5.
    struct { int width, height; bool keepsRatio; Vector3 scale; } cases[] = {{1000, 500, false, {20, 10, 1}}, {500, 1000, true, {5, 2.5f, 1}}};
    for (auto& c : cases) {
        Screen::Resize(c.width, c.height);
        fill->m_KeepRatio = c.keepsRatio;
        fill->Fill();
        EXPECT_EQ(fill->object().LocalScale(), c.scale);
    }
}

TEST_F(SceneContextTest, ACancelledCommandLeavesItsLoadAlone)
{
    CancellationSource source;
    auto loading = std::make_shared<Commands::LoadSceneCommand>("ContextA", LoadMode::Single)->Execute(source.Token(), nullptr);
    // Cancelled before the first frame, and still the scene arrives: the token ends the waiting of
    // the command, not the load that it started.
    source.Cancel();
    EXPECT_THROW(Finish(loading), Cancelled);
    Engine::Step(2);
    EXPECT_THAT(Loaded(), ElementsAre("ContextA"));
}

// ---- views ----------------------------------------------------------------------------------------------
using namespace nimbal::ViewSystem;
using Views::Spinners::SpinnerView;

TEST_F(SceneContextTest, ASpinnerStaysWhileAnybodyHoldsIt)
{
    auto* o = new SceneObject("Spinner");
    auto* view = o->Add<SpinnerView>();
    view->invisibleOnStart = true;
    Engine::Step();
    EXPECT_FALSE(o->IsActive());
    // Just their addresses matter, as the names of two holders; the values are not read.
    int a, b;
    // Holders form a set and not a count: b asks twice, but letting go once is enough. When a lets
    // go first, the spinner stays for b, and a second release by a changes nothing.
    struct { bool show; int* who; bool visible; } steps[] = {{true, &a, true}, {true, &b, true}, {true, &b, true}, {false, &a, true}, {false, &b, false}, {false, &a, false}, {true, &a, true}};
    for (auto& s : steps) {
        view->SetVisible(s.show, s.who);
        EXPECT_EQ(view->Visible(), s.visible);
        // Visible answers at once, whereas the object itself follows within the next frames.
        Engine::Step(2);
        EXPECT_EQ(o->IsActive(), s.visible);
    }
}
TEST_F(SceneContextTest, AViewRemembersWhatItHid)
{
    auto view = [](const char* name) { return (new SceneObject(name))->Add<View>(); };
    auto *dialog = view("Dialog"), *shown = view("Shown"), *hidden = view("Hidden");
    auto* compositor = dialog->object().Add<ViewCompositor>();
    compositor->excludes.resize(2);
    compositor->excludes[0].view = shown;
    compositor->excludes[1].view = hidden;
    Engine::Step(2);
    // Hidden on its own account before the dialog appears. The compositor has to remember this, or
    // closing the dialog would bring back a view that nobody had asked to show.
    hidden->SetVisible(false);
    dialog->SetVisible(true);
    Engine::Step(3);
    EXPECT_FALSE(shown->Visible());
    dialog->SetVisible(false);
    Engine::Step(3);
    EXPECT_TRUE(shown->Visible());
    EXPECT_FALSE(hidden->Visible());
}

struct SlowHandler : ViewHandler {
    // Tells how far the routine has come: three when it has run through once, six after two full
    // runs.
    int steps = 0;
    Routine SetVisibleAnimation(bool) override
    {
        ++steps;
        co_yield Pause::Time(5);
        ++steps;
        co_yield Pause::EndOfFrame();
        ++steps;
    }
};
TEST_F(SceneContextTest, AViewStepsItsHandlersOnceAFrameWhateverTheyWaitFor)
{
    auto* o = new SceneObject("View");
    auto* view = o->Add<View>();
    auto *first = o->Add<SlowHandler>(), *second = o->Add<SlowHandler>();
    Engine::Step();
    view->SetVisible(false);
    // The routine asks to pause for five seconds and then until the end of the frame, yet it
    // advances by one step a frame. After three frames it has ended, so the fourth adds nothing.
    for (int expected : {1, 2, 3, 3}) {
        Engine::Step();
        EXPECT_EQ(first->steps, expected);
    }
    EXPECT_TRUE(o->IsActive());                            // the handlers see to it
    view->SetVisible(true);
    Engine::Step();
    // Destroyed in the middle of its routine. The view must go on stepping the handler that is
    // left, whose count rises from 3 to 6.
    DestroyNow(second);
    Engine::Step(5);
    EXPECT_EQ(first->steps, 6);
}

TEST_F(SceneContextTest, ASpinnersItemsWanderFromPlaceToPlace)
{
    auto* spinner = Copy(Content::Load<Template>("Prefab/Menu/Spinner"))->Below<Views::Spinners::Spinner>(true);
    const std::vector<Vector2> places{{0.382f, 0.662f}, {0.662f, 0.382f}, {0.382f, 0.102f}, {0.102f, 0.382f}};     // as the file has them
    for (size_t cycle = 1; cycle < 6; ++cycle) {
        // A full cycle of 0.6 s is 36 frames. The first look comes after 33, halfway through the
        // rest that lasts from frame 30 to 36, and later looks keep to that point, where the
        // positions can be compared exactly.
        Engine::Step(cycle == 1 ? 33 : 36);                // 0.5 s on the way, 0.1 s at rest
        // Item k has moved on by one place per cycle and wraps around: after the first cycle item
        // 3 stands at place 0, and after the fifth the picture is the same as after the first.
        for (size_t k = 0; k < places.size(); ++k) EXPECT_EQ(spinner->items[k]->anchorMin, places[(k + cycle) % places.size()]) << cycle;
    }
}
TEST_F(SceneContextTest, AFadeTurnedHalfwayTakesHalfTheTime)
{
    auto* o = new SceneObject("Dialog");
    auto* group = o->Add<Group>();
    auto* layer = o->Add<ScreenLayer>();
    o->Add<Views::Spinners::CanvasGroupViewAnimator>();
    auto* view = o->Add<View>();
    Engine::Step();
    view->SetVisible(false);
    // A full fade takes between 25 and 28 frames, as the end of this test pins down, so 14 frames
    // are about half. Coming back from there must be done within 16, which a fade of full length
    // would miss.
    Engine::Step(14);
    EXPECT_NEAR(group->alpha, 0.5f, 0.1f);
    view->SetVisible(true);
    Engine::Step(16);
    EXPECT_EQ(group->alpha, 1);
    view->SetVisible(false);
    Engine::Step(24);
    EXPECT_TRUE(layer->IsOn());
    Engine::Step(4);
    EXPECT_FALSE(layer->IsOn());                           // what is not seen takes no touch
}

struct Busy : Shared, IInitializable {
    // The spinner is told to show itself right after it was copied, before a frame has passed for
    // it. Its own start must not undo that.
    void Initialize() override { Copy(Content::Load<Template>("Prefab/Menu/Spinner"))->Get<SpinnerView>()->SetVisible(true, this); }
};
TEST_F(SceneContextTest, TheSpinnerOfAServiceThatBeginsIsSeen)
{
    SceneRequest request;
    request.bindings = [](Container& c) { c.Bind(std::make_shared<Busy>()); };
    LoadScene("ContextA", LoadMode::Single, request);
    Engine::Step(3);
    auto* spinner = FindFirst<SpinnerView>();
    ASSERT_TRUE(spinner);
    EXPECT_TRUE(spinner->Visible());
    EXPECT_EQ(spinner->object().Get<Group>()->alpha, 1);
    EXPECT_TRUE(spinner->object().Get<ScreenLayer>()->IsOn());
}
TEST_F(SceneContextTest, AViewLooksAsItSaysWhenItsParentIsBack)
{
    // Four cases: with or without a fade, and hidden before or while the parent is inactive. An
    // inactive parent stops the animation, so the right look has to be restored when it comes
    // back.
    for (bool fades : {true, false}) for (bool before : {true, false}) {
        auto *parent = new SceneObject("Page"), *o = new SceneObject("Dialog", parent);
        auto* group = o->Add<Group>();
        if (fades) o->Add<Views::Spinners::CanvasGroupViewAnimator>();
        auto* view = o->Add<View>();
        Engine::Step(2);
        if (before) { view->SetVisible(false); Engine::Step(fades ? 5 : 0); }      // its fade is cut short
        parent->SetActive(false);
        if (!before) view->SetVisible(false);
        Engine::Step(2);
        parent->SetActive(true);
        Engine::Step(2);
        // A fading view is hidden by an alpha of zero, one without an animator by switching off
        // its object.
        EXPECT_TRUE(fades ? group->alpha == 0 : !o->IsActiveInTree()) << fades << before;
        view->SetVisible(true);
        Engine::Step(40);
        EXPECT_TRUE(o->IsActiveInTree() && group->alpha == 1) << fades << before;
        DestroyNow(parent);
    }
}
TEST_F(SceneContextTest, WhatHasFadedOutTakesNoTouch)
{
    auto* screen = new SceneObject("Screen");
    // The layer sits on the parent, so fading the dialog has to keep touches away from the button
    // without a layer of its own.
    screen->Add<ScreenLayer>();
    auto* o = new SceneObject("Dialog", screen);
    o->Add<WidgetRect>();
    o->Add<Group>();
    o->Add<Views::Spinners::CanvasGroupViewAnimator>();
    auto *view = o->Add<View>();
    int clicks = 0;
    o->Add<Button>()->Clicked += [&] { ++clicks; };
    Engine::Step(2);
    for (bool visible : {true, false}) {
        view->SetVisible(visible);
        Engine::Step(40);
        Input::PressFinger(0, {300, 300});
        Engine::Step(2);
        Input::LiftFinger(0);
        Engine::Step(2);
        // One in both passes: the tap on the visible dialog counts, and the tap after the fade
        // adds nothing. The 40 frames before it outlast the fade.
        EXPECT_EQ(clicks, 1);
    }
}
// The base is virtual because LoginView gets IView from View as well. Two copies of it would make
// the casts in the test ambiguous.
struct ILogin : virtual IView {};
struct LoginView : View, ILogin {};
TEST_F(SceneContextTest, ASpecialViewIsAViewToo)
{
    auto* o = new SceneObject("Login");
    auto* view = o->Add<LoginView>();
    EXPECT_EQ(o->Get<IView>(), static_cast<IView*>(view));
    EXPECT_EQ(o->Get<ILogin>(), static_cast<ILogin*>(view));
}

TEST_F(SceneContextTest, ASwitchAndItsViewAgree)
{
    auto* o = new SceneObject("View");
    auto* view = o->Add<View>();
    auto* box = o->Add<BoxCollider>();
    o->Add<Duvorov::App::ServiceLayers::VeltrixAccount::ViewColliderHandler>();
    auto* controls = new SceneObject("Switch");
    auto* toggle = controls->Add<Toggle>();
    toggle->Set(true);
    auto* toggler = controls->Add<ViewToggler>();
    toggler->target = view;
    toggler->toggle = toggle;
    Engine::Step();
    // Starts with false because the switch was set to true above, so both passes are real changes.
    for (bool on : {false, true}) {
        toggle->Set(on);
        Engine::Step(3);
        EXPECT_EQ(view->Visible(), on);
        EXPECT_EQ(box->IsOn(), on);
    }
    view->SetVisible(false);
    // The other direction: hiding the view turns the switch off at once, without a frame in
    // between.
    EXPECT_FALSE(toggle->IsSet());
}
