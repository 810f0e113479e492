/*
 * Answers questions about the build and about how the app was launched. Version and bundle data
 * come from BuildEnv, while launch parameters are searched in the launch link and, on Android, in
 * the launch texts after that.
 */
#include "framework/app/AppInfoUtility.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "framework/app/BuildEnv.h"

namespace Veltrix::Analytics {
using Nimbal::Build::BuildEnv;
std::string AppInfoUtility::GetBundleId() { return BuildEnv::Instance().GetPref("BUILD_BUNDLE_ID"); }
std::string AppInfoUtility::GetFullVersion() { return BuildEnv::Instance().GetFullVersionNumber(); }
std::string AppInfoUtility::GetVersion() { return BuildEnv::Instance().GetBuildVersion(); }
std::string AppInfoUtility::GetPlatformName(Platform platform)
{
    switch (platform) {
    case Platform::Mac: return "mac";
    case Platform::Windows: return "windows";
    case Platform::Ios: return "ios";
    case Platform::Android: return "android";
    case Platform::Linux: return "linux";
    }
    // Reached by a platform without a case above; the caller gets an exception, not an empty name.
    throw Failure(std::to_string(int(platform)) + " is not a platform supported by the AppUpdateService");
}
// Whole names after "?" or "&" only. A value ends at the next "?", "&" or "=".
static std::optional<std::string> InLink(std::string_view name)
{
    auto& link = Device::LaunchLink();
    for (size_t at = link.find_first_of("?&"); at != std::string::npos; at = link.find_first_of("?&", at + 1)) {
        auto end = std::min(link.find_first_of("?&", at + 1), link.size()), equals = link.find('=', at);
        // Upper and lower case are the same in names, and the first match wins. In
        // "?id=7&Mode=a=b" the name "mode" gives "a". The test against end keeps a name without
        // "=" from borrowing the next one's value.
        if (equals < end && Unicode::Lower(link.substr(at + 1, equals - at - 1)) == Unicode::Lower(name)) return link.substr(equals + 1, std::min(end, link.find('=', equals + 1)) - equals - 1);
    }
    return {};
}
// Looks at the link alone; "mode=" counts as present, with an empty value.
bool AppInfoUtility::IsLaunchParameterPresent(std::string_view name) { return InLink(name).has_value(); }
std::optional<std::string> AppInfoUtility::ExtractLaunchParameter(std::string_view name)
{
    // The link takes precedence over the Android texts.
    if (auto value = InLink(name)) return value;
    if (Device::Kind() != Platform::Android) return {};
    auto* extra = Device::LaunchTexts().Find(name);
    Log::Info((extra ? "ExtractLaunchParameter try getting extra " : "ExtractLaunchParameter no ") + std::string(name));
    return extra ? std::optional(*extra) : std::nullopt;
}
}
