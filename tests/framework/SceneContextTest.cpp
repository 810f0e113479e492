#include "engine/Content.h"
#include "framework/scenes/MozzleWall.h"
#include "framework/scenes/SceneContextMonoLoader.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Veltrix;
using namespace SceneContextHierarchy;
using testing::ElementsAre;

class SceneContextTest : public EngineTest {
protected:
    static std::vector<std::string> Loaded() { std::vector<std::string> names; for (auto* s : Scenes::All()) names.push_back(s->name); return names; }
    template<class T> static T Finish(Task<T> task)
    {
        for (int i = 0; i < 600 && !task.Done(); ++i) Engine::Step();
        return typename Task<T>::Awaiter{task.state}.await_resume();
    }
    static std::shared_ptr<ISceneContextLoader> LoaderOf(const char* scene) { return Scenes::Named(scene)->services->Get<ISceneContextLoader>(); }
};

TEST_F(SceneContextTest, AChildMakesRoomForTheNextAndSeesItsParentsServices)
{
    auto first = LoadScene("ContextA");
    for (int i = 0; i < 5; ++i) Engine::Step();
    std::vector<std::string> left;
    auto listening = Scenes::Unloaded() += [&](const std::string& name) { left.push_back(name); };
    Scenes::Named("ContextA")->services->Bind(std::make_shared<std::string>("of A"));
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextB", LoadMode::Single, SceneRelationship::Child));
    Finish(LoaderOf("ContextB")->LoadSceneAsync("ContextC", LoadMode::Single, SceneRelationship::Child));
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextB", "ContextC"));
    EXPECT_EQ(*Scenes::Named("ContextC")->services->Get<std::string>(), "of A");
    Finish(LoaderOf("ContextA")->LoadSceneAsync("ContextD", LoadMode::Single, SceneRelationship::Child));
    EXPECT_THAT(left, ElementsAre("ContextC", "ContextB"));
    EXPECT_THAT(Loaded(), ElementsAre("ContextA", "ContextD"));
    listening.End();
}

TEST_F(SceneContextTest, AWallClosesTheScreenAndOpensEvenWhenTheSceneIsMissing)
{
    LoadScene("ContextA");
    for (int i = 0; i < 5; ++i) Engine::Step();
    auto& a = *Scenes::Named("ContextA");
    Transitions::SceneTransitioner::Settings cover;
    cover.resourcePath = "Prefab/Transition/MozzleWall";
    a.services->Bind<Transitions::ITransitioner>(std::make_shared<Transitions::SceneTransitioner>(cover));
    auto* loader = a.roots[0]->Add<SceneContextMonoLoader>();
    loader->settings.transitionEnabled = true;
    loader->settings.sceneToLoad.sceneName = "NoSuchScene";
    auto loading = loader->LoadAsync();
    Transitions::MozzleWall::MozzleTransitioner* wall = nullptr;
    size_t most = 0;
    for (int i = 0; i < 600 && !loading.Done(); ++i) {
        Engine::Step();
        wall = FindFirst<Transitions::MozzleWall::MozzleTransitioner>();
        if (!wall) continue;
        most = std::max(most, wall->Up().size());
        for (size_t c = 0; c < wall->Up().size(); ++c) {
            EXPECT_EQ(wall->Up()[c].value + wall->Down()[c].value, 10);
            if (c) { EXPECT_EQ(std::abs(wall->Down()[c].value - wall->Down()[c - 1].value), 1); }
        }
    }
    EXPECT_GE(most, 12u);
    EXPECT_TRUE(loading.Done());
    EXPECT_FALSE(loader->IsLoaded());
    Engine::Step(2);
    EXPECT_FALSE(FindFirst<Transitions::MozzleWall::MozzleTransitioner>());
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
}
