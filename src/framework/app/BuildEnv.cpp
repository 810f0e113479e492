#include "framework/app/BuildEnv.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/Engine.h"

namespace Nimbal::Build {
static std::shared_ptr<BuildEnv> instance;
RESETS(instance)

JsonTree BuildEnv::ReadAsset()
{
    auto asset = Content::Load<TextAsset>("BuildEnv");
    if (!asset) {
        Log::Error("Build env asset not found at 'BuildEnv'. Run Pre-Process at least once!");
        throw Failure("there is no build environment");
    }
    JsonTree tree;
    try { tree = JsonTree::Parse(asset->text); } catch (const std::exception&) { return {}; }
    if (!tree.IsNone() && tree.Is() != JsonTree::Sort::Object) throw Failure("the build environment is no object");
    return tree;
}
void BuildEnv::Refresh()
{
    auto fresh = std::make_shared<BuildEnv>();
    fresh->Dict = ReadAsset();
    instance = fresh;
}
BuildEnv& BuildEnv::Instance()
{
    if (!instance) Refresh();
    return *instance;
}
bool BuildEnv::ContainsPref(std::string_view key) const { return Dict.Has(key); }
std::string BuildEnv::GetPref(std::string_view key) const
{
    if (!Dict.Has(key)) throw Failure("the build environment has no key \"" + std::string(key) + "\"");
    return Dict[key].AsText();
}
bool AppInstalledChecker::IsAppInstalled(std::string_view bundleID) { return !bundleID.empty() && Device::IsInstalled(bundleID); }
}
