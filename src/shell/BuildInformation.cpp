/*
 * Hides the bars of an Android screen through the full screen bridge, and holds two small
 * components that act once at Start. Start, the return from a pause and a regained focus all lead
 * to Dim, which hands the real work to the system's UI thread. The two static flags are what both
 * threads share.
 */
#include "shell/BuildInformation.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/drawing/Text.h"
#include "framework/app/BuildEnv.h"
#include "shell/AppPrefManager.h"

namespace Veltrix::Duvorov {
// The inner function puts both flags back to their first values, so the next Dim registers again.
static const StaticReset flags([]() -> std::function<void()> { return [] { AndroidLowProfile::registerOnce = true; AndroidLowProfile::isPaused = false; }; });

void AndroidLowProfile::Log(const std::string& message) { ::Log::Info(">>> " + message); }
int AndroidLowProfile::GetSDKLevel()
{
    int level = TheBridges().fullScreen->SdkLevel();
    Log("SDK_INT: " + std::to_string(level));
    return level;
}
std::string AndroidLowProfile::GetRuntimeName()
{
    auto name = TheBridges().fullScreen->RuntimeName();
    Log("Runtime: " + name);
    return name;
}
void AndroidLowProfile::Dim()
{
    int level = GetSDKLevel();
    Log("SDK_INT: " + std::to_string(level));
    // Level 10 leaves here, level 11 goes on.
    if (level < 11) return;
    // The task may run later than this call, so it captures the screen and reads static flags, and
    // does not need this component.
    TheBridges().fullScreen->RunOnUiThread([screen = TheBridges().fullScreen] {
        // exchange hands back the old value in one step: the first task gets true and registers,
        // later ones get false.
        if (registerOnce.exchange(false)) screen->Register();
        // Read when the task runs, so a pause that came after Dim was called still holds it back.
        if (!isPaused) screen->SetImmersiveModeSticky();
    });
}
static std::string Told(const char* event, bool value) { return std::string("AndroidLowProfile.") + event + "(" + (value ? "True" : "False") + ")"; }
void AndroidLowProfile::Start()
{
    Log("AndroidLowProfile.Dim()");
    Dim();
}
void AndroidLowProfile::Paused(bool paused)
{
    Log(Told("Paused", paused));
    // Set before Dim, or the task queued there could still see the pause and do nothing.
    isPaused = paused;
    if (!paused) Dim();
}
void AndroidLowProfile::Focused(bool focused)
{
    Log(Told("Focused", focused));
    if (focused) Dim();
}
void BuildVersion::Start() { if (auto* label = object().Get<TextLabel>()) label->text = "V" + Nimbal::Build::BuildEnv::Instance().GetFullVersionNumber(); }
// IsProdVersion returns a constant true, so the object is switched off at Start.
void CheckForProdVersion::Start() { if (App::AppPrefManager::IsProdVersion()) object().SetActive(false); }
DESCRIBE(AndroidLowProfile, Component) {}
DESCRIBE(BuildVersion, Component) {}
DESCRIBE(CheckForProdVersion, Component) {}
}
