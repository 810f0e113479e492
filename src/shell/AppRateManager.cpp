/*
 * Opens the store's dialog for rating this app or buying another, then reports the button pressed;
 * without a ProfileContextManager the report is skipped.
 */
#include "shell/AppRateManager.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::App {
static void Report(const std::string& button) { if (auto* reports = ProfileContextManager::Reports()) reports->UseAButton(button); }
void AppRateManager::OpenRateDialog()
{
    store->OpenRateDialog(*configs->GetAppConfig());
    Report("RateApp");
}
void AppRateManager::OpenBuyAppDialog(const Nimbal::Store::IApp& app)
{
    store->OpenBuyAppDialog(app);
    Report("MoreGame:" + app.GetAppName());
}
}
