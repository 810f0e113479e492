#pragma once
#include "framework/app/StoreService.h"

namespace Veltrix::Duvorov::App {
// Leads to the app's page in the store, or to that of another app of ours
class AppRateManager {
public:
    AppRateManager(std::shared_ptr<Nimbal::Store::IStoreService> store, std::shared_ptr<Nimbal::Store::IAppConfigService> configs) : store(std::move(store)), configs(std::move(configs)) {}
    bool CanShowRateApp() { return store->IsOnStore(*configs->GetAppConfig()); }
    bool CanBuyApp(const Nimbal::Store::IApp& app) { return store->IsOnStore(app); }
    void OpenRateDialog();
    void OpenBuyAppDialog(const Nimbal::Store::IApp& app);
private:
    std::shared_ptr<Nimbal::Store::IStoreService> store;
    std::shared_ptr<Nimbal::Store::IAppConfigService> configs;
};
}
