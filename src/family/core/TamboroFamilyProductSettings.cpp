/*
 * Holds the product's settings for the family layer and derives from them, and from the device,
 * the tracking text for its requests. Load fetches the asset by its path, and Copy makes one that
 * a run may change. XTamboroTracking joins the product's own pairs with four about the app and the
 * device; one of these comes from GetDeviceType, which rests on the screen's diagonal.
 */
#include "family/core/TamboroFamilyProductSettings.h"
#include "engine/device/Device.h"
#include "engine/drawing/Screen.h"
#include <cmath>

namespace Tamboro::Family {
std::shared_ptr<TamboroFamilyProductSettings> TamboroFamilyProductSettings::Load() { return Content::Load<TamboroFamilyProductSettings>(ResourcePath); }
std::shared_ptr<TamboroFamilyProductSettings> TamboroFamilyProductSettings::Copy() const
{
    // This copies member by member, so pointers still share what they name. The backend settings
    // and the profile installer then get copies of their own and must both be set; the commands
    // stay shared.
    auto copy = std::make_shared<TamboroFamilyProductSettings>(*this);
    copy->backendSettings = backendSettings->Copy();
    copy->profileSystemInstaller = profileSystemInstaller->Copy();
    return copy;
}
const std::string& TamboroFamilyProductSettings::XTamboroTracking()
{
    // The text is built once and kept, so later changes to the name or the parameters don't show
    // in it. A pair Channel and Store on Android makes it begin with
    // Channel/Store;Platform/Android.
    if (!xTamboroTracking.empty()) return xTamboroTracking;
    auto platform = Device::Kind() == Platform::Android ? "Android" : Device::Kind() == Platform::Ios ? "iOS" : "Editor";
    auto all = xTamboroTrackingParameters;
    all.insert(all.end(), {{"Platform", platform}, {"AppVersion", Device::AppVersion()}, {"AppName", tamboroAppName}, {"DeviceType", GetDeviceType()}});
    for (auto& [key, value] : all) xTamboroTracking += (xTamboroTracking.empty() ? "" : ";") + key + "/" + value;
    return xTamboroTracking;
}
float TamboroFamilyProductSettings::DeviceDiagonalSizeInInches() { return std::hypot(Screen::Width() / Screen::DotsPerInch(), Screen::Height() / Screen::DotsPerInch()); }
std::string TamboroFamilyProductSettings::GetDeviceType()
{
    // Long phones can pass the size limit, so the ratio decides too: 2400 by 1080 pixels at 400
    // dots per inch are about 6.6 inches, but the ratio is over 2, hence a phone.
    auto [shorter, longer] = std::minmax({Screen::Width(), Screen::Height()});
    return DeviceDiagonalSizeInInches() > 6.5f && longer / shorter < 2 ? "tablet" : "phone";
}
DESCRIBE(TamboroFamilyProductSettings::SerializableKeyValueStringPair) { FIELDS(Key, Value) }
DESCRIBE(TamboroFamilyProductSettings::FileLoggerSettings) { FIELDS(filePath, maxSize) }
DESCRIBE(TamboroFamilyProductSettings, ::Settings)
{
    FIELDS(tamboroAppName, backendSettings, profileSystemInstaller, clearGameDataCommand, clearDataCommand, logoutCommand, showAppsHubAtStart, logoutEnabled, deleteAccountEnabled,
           sessionsBeforeShowingAppsHub, beforeShowUIModalCommand, afterClosingUIModalCommand, orientationSettings, amplitudeProductionAPIKey, amplitudeExperimentalAPIKey, xTamboroTrackingParameters,
           oauthClientIdMobile, oauthRedirectUriMobile, quickGameProfileOnFocusEnabled, quickMenuLauncherUnaffectedScenes, googleAuthIOSReverseClientId, googleAuthIOSClientId, googleAuthWebClientId,
           helpPage, diagnosticsReporterSettings, diagnosticsFolderReportBuilderSettings, loggerEnabled, applicationLoggerSettings, fileLoggerSettings)
}
}
