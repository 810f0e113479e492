#include "creatures/services/ScLoading.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/Engine.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/objects/Scenes.h"
#include "engine/web/Url.h"
#include "shell/layers/AppInstallers.h"
#include <cstdlib>

using namespace Veltrix::Duvorov;

static std::string Setting(const char* name)
{
    auto* value = std::getenv(name);
    return value ? value : "";
}

static int result = 0;
// A scene that can't be opened says why, and the game ends
static Task<> Open(std::string scene)
{
    auto load = LoadScene(scene);
    try { co_await load->Wait(); }
    catch (const Cancelled&) {}                            // another has taken its place
    catch (const std::exception& e) {
        Log::Error(e.what());
        result = 1;
        Engine::Quit();
    }
}

int main(int count, char** words)
{
    if (count > 1 && Url::Parse(words[1])) Device::SetLaunch(words[1], {});    // the system starts the game with the link that was opened
    auto scene = Setting("MOZZLES_SCENE"), picture = Setting("MOZZLES_PICTURE");
    EngineOptions options;
    options.title = "Mozzles";
    options.window = picture.empty();
    try { if (!Engine::Open(options)) return 0; }
    catch (const std::exception& e) {                      // its files are missing, or an open game doesn't answer
        Log::Error(e.what());
        if (options.window) Device::ShowNotice(options.title, e.what());
        return 1;
    }
#ifdef AUTHORING
    Content::AddFolder(Files::ToolFolder() / "tools/assets");
#endif
    if (scene.empty()) scene = Content::Load<AppContextScriptableInstaller>("App/Services")->firstScene;
    // Files are found in any letter case, but the game asks for a scene's own name
    if (auto own = Content::PathsOf("Scenes/" + scene); !own.empty()) scene = own[0].substr(own[0].find('/') + 1);
    ScUtil::SetAllowedOrientations(ScLoading::GetAllowedOrientations(scene));
    Detach(Open(scene));
    if (options.window) Engine::Run();
    else {
        Engine::Step(5 * 60);
        if (result == 0) Engine::SavePicture(picture);
    }
    Engine::Close();
    return result;
}
