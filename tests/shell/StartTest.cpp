/*
 * Starts the game in a scene and checks what the player finds: language, voice, save files, the
 * services chosen and the bars of an Android screen. A test loads a scene, steps the engine for a
 * second so that the start can finish, and then looks objects up by name or through the app's
 * services. A restart resets the engine but keeps the data folder, so the next start shows what
 * reached the disk. Where a test needs other files or another device language, it changes them
 * between restart and start.
 */
#include "engine/content/Types.h"
#include "engine/device/Device.h"
#include "engine/drawing/Text.h"
#include "engine/objects/Scenes.h"
#include "shell/AppPrefManager.h"
#include "shell/layers/AccountContracts.h"
#include "shell/layers/AppInstallers.h"
#include "shell/layers/BootLoader.h"
#include "shell/ProfileContextManager.h"
#include "shell/texts/LanguageButtons.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Veltrix::Duvorov;
using Localization::TextManager;
namespace fs = std::filesystem;

class StartTest : public EngineTest {
protected:
    static void Begin(const char* scene = "ScIntroMarket")
    {
        LoadScene(scene);
        Engine::Step(60);
    }
    static void Restart() { Engine::Reset(); }             // with the same data folder
    static std::string Heading() { return Find("Heading")->Get<TextLabel>()->text; }
    // The cast is to a reference, so a clip provider of another kind throws std::bad_cast instead
    // of giving a wrong answer.
    static std::string Voice() { return dynamic_cast<Nimbal::DorazoZentenceToSpeech::DorazoZentenceAudioClipProvider&>(ProfileContextManager::Speech()->ClipProvider()).twoLetterISOLanguageName; }
    static void Tap(const char* flag) { Find(flag)->Get<Touchable>()->OnTouchDown(); }
    static std::string Chosen()
    {
        auto p = Scenes::AppServices()->Get<App::AppPrefManager>();
        return EnumName(KindOf<TextManager::Language>(), int(p->CurrentLanguage));
    }
    // The names are sorted because a directory iterator gives them in no fixed order. Without the
    // folder the list is empty.
    std::vector<std::string> SaveFiles()
    {
        std::vector<std::string> all;
        if (fs::exists(data / "data")) for (auto& f : fs::directory_iterator(data / "data")) all.push_back(f.path().filename());
        std::ranges::sort(all);
        return all;
    }
};

TEST_F(StartTest, ATappedFlagChangesTextsAndVoiceAtOnceAndForGood)
{
    Begin();
    EXPECT_EQ(Heading(), "Come and play!");
    Tap("Norwegian");
    Engine::Step(30);
    EXPECT_EQ(Heading(), "Kom og lek!");
    EXPECT_EQ(Voice(), "nb");
    Restart();
    Begin();
    EXPECT_EQ(Heading(), "Kom og lek!");
    EXPECT_EQ(Voice(), "nb");
}
TEST_F(StartTest, WhatWasChosenStaysWhenTheSystemEndsTheGameInTheBackground)
{
    Begin();
    Tap("Polish");
    Engine::Focus(false);
    // Copies the folder as it stands once the focus is lost. Whatever Restart may still write is
    // thrown away with the old folder, so Polish can come back only if it was saved by then.
    auto left = data.string() + "-left";
    fs::copy(data, left, fs::copy_options::recursive);
    Restart();
    fs::remove_all(data);
    fs::rename(left, data);
    Begin();
    EXPECT_EQ(Chosen(), "Polish");
}
TEST_F(StartTest, TheDevicesLanguageCountsUntilOneIsChosen)
{
    struct { const char *device, *chosen, *voice; } table[] = {
        {"fr-FR", "French", "fr"}, {"nn-NO", "Norwegian", "nb"}, {"zh-Hans-CN", "ChineseSimplified", "zh"}, {"zh-Hant-TW", "English", "en"}, {"th-TH", "English", "en"}};
    for (auto& row : table) {
        SCOPED_TRACE(row.device);
        Restart();
        // The saves of the row before go after its game has ended and before the next one starts,
        // so that no row finds what another has left.
        fs::remove_all(data / "data");
        SetLanguageOfDevice(row.device);
        Begin();
        EXPECT_EQ(Chosen(), row.chosen);
        EXPECT_EQ(Voice(), row.voice);
        // A stored key would turn the device's language into a choice that outlasts a change on
        // the device.
        EXPECT_FALSE(Scenes::AppServices()->Get<App::AppPrefManager>() && ProfileContextManager::Instance->AppStorage->HasKey("CurrentLanguage"));
    }
}
TEST_F(StartTest, ADamagedSaveFileLiesBesideAndTheGameStarts)
{
    Begin();
    ProfileContextManager::Status()->SetCoins(7);
    Restart();
    // Cuts the file in half while no game is running, so that the next start meets broken JSON.
    fs::resize_file(data / "data/profile_auto.json", fs::file_size(data / "data/profile_auto.json") / 2);
    Begin();
    EXPECT_TRUE(ProfileContextManager::Status()->profileStatus);
    // The damaged file is kept under a longer name and not deleted.
    EXPECT_THAT(SaveFiles(), testing::Contains(testing::StartsWith("profile_auto.json.damaged")));
    EXPECT_FALSE(Take(LogType::Error).empty());
}

TEST_F(StartTest, TheFirstSceneChoosesTheLayer)
{
    AppContextScriptableInstaller installer;
    installer.serviceLayer = ServiceLayer(7);
    // The second entry names the scene at its second place and gives the default layer. The third
    // names it too but comes later, so its layer 9 must not be reached.
    installer.serviceLayerSelections = {{{{"Elsewhere"}}, ServiceLayer(8)}, {{{"Other"}, {"ScIntroMarket"}}, ServiceLayer::Default}, {{{"ScIntroMarket"}}, ServiceLayer(9)}};
    Begin();
    Container one, other;
    installer.InstallBindings(one);
    EXPECT_TRUE(one.IsBound<IAppContextServiceLayer>());
    EXPECT_TRUE(one.IsBound<Veltrix::AccountServices::Installers::BackendScriptableInstallerSettings>()) << "a build for developers";
    // Without selections the installer's own layer 7 counts, and that leads to the exception.
    installer.serviceLayerSelections.clear();
    EXPECT_THROW(installer.InstallBindings(other), std::out_of_range);
}
TEST_F(StartTest, TheLoaderMakesOneOfItsKind)
{
    Begin();
    auto* first = ProfileContextManager::Instance.get();
    auto another = [] {
        Copy(Content::Load<Template>("Prefab/BootLoader"));
        // Two steps give the copied loader time to do its work before the instance is looked at.
        Engine::Step(2);
        return ProfileContextManager::Instance.get();
    };
    EXPECT_EQ(another(), first);
    EXPECT_FALSE(Find("BootLoader"));
    // Once the only instance is gone the loader has to make a new one, and the record of instances
    // must still hold one entry, not two.
    DestroyNow(&first->object());
    EXPECT_TRUE(another());
    EXPECT_EQ(BootLoader::uniqueInstances.size(), 1u);
    EXPECT_FALSE(Find("ProfileContext(Clone)"));
}

struct OldPhone : FullScreenMode {
    int level;
    std::string done;
    explicit OldPhone(int level) : level(level) {}
    int SdkLevel() override { return level; }
    // Runs the work at once, so the calls are noted in the order in which they are made.
    void RunOnUiThread(std::function<void()> f) override { f(); }
    void Register() override { done += "register "; }
    void SetImmersiveModeSticky() override { done += "hide "; }
};
TEST_F(StartTest, TheBarsOfAnAndroidScreenGoAndStayAway)
{
    auto phone = std::make_shared<OldPhone>(30), old = std::make_shared<OldPhone>(10);
    TheBridges().fullScreen = phone;
    Begin();
    Engine::Pause(true);
    Engine::Pause(false);
    Engine::Focus(false);
    // Over a start, a pause with its return and a lost focus, the phone is registered with once
    // and its bars are hidden twice.
    EXPECT_EQ(phone->done, "register hide hide ");
    TheBridges().fullScreen = old;
    // Immersive mode exists from Android API level 19 on, so at level 10 nothing may be called.
    Engine::Focus(true);
    EXPECT_EQ(old->done, "");
}
