#pragma once
#include "engine/device/Device.h"
#include <optional>

namespace Veltrix::Analytics {
// What the app knows of its build, its device and the link that started it
struct AppInfoUtility {
    static std::string GetBundleId();
    static std::string GetFullVersion();
    static std::string GetVersion();
    static std::string GetPlatformName() { return GetPlatformName(Device::Kind()); }
    static std::string GetPlatformName(Platform platform);             // as release lookups name it
    static bool IsLaunchParameterPresent(std::string_view parameterName);
    static std::optional<std::string> ExtractLaunchParameter(std::string_view parameterName);
};
}
