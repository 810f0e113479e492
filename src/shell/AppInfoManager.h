#pragma once
#include "engine/base/DateTime.h"
#include "framework/persistence/DataStorage.h"

namespace Veltrix::Duvorov::App {
// What the app remembers of its own use on this device
class AppInfoManager : public IInitializable, public ITickable {
public:
    static constexpr const char* storageKey = "AppInfos";
    struct AppInfo : Record {
        std::string currentUserId;
        bool hasOpenScenePuzzle = false;
        std::vector<std::string> declaredAnalyticsStrings; // pages already told to analytics
        int playSessionCount = 0;
    };
    explicit AppInfoManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> appStorage) : appStorage(std::move(appStorage)) {}
    float lastSaveTime = -1, timeBetweenSave = 600;
    void Initialize() override { Load(); }
    void Load();
    void Save() { appStorage->Set(storageKey, appInfo); }
    void Tick() override;                                  // a minute of use is a session
    void UnPause();
    bool HasOpenScenePuzzle() const { return appInfo->hasOpenScenePuzzle; }
    void SetHasOpenScenePuzzle(bool has) { Change(appInfo->hasOpenScenePuzzle, has); }
    const std::string& CurrentUserId() const { return appInfo->currentUserId; }
    void SetCurrentUserId(const std::string& id) { Change(appInfo->currentUserId, id); }
    bool HasAlreadyDeclaredString(const std::string& name) const;
    void DeclareString(const std::string& name);
    static DateTime ParseDate(const std::string& text);    // now, and an error in the log, for one that is none
private:
    template<class T> void Change(T& field, const T& value) { if (field == value) return; field = value; Save(); }
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> appStorage;
    std::shared_ptr<AppInfo> appInfo = std::make_shared<AppInfo>();
    float lastStartTime = 0, lastCurrentTime = 0;
    bool sessionIsJustStarting = true;
};
}
