#pragma once
#include "framework/persistence/DataStorageManager.h"
#include "shell/layers/ServiceLayer.h"
#include <algorithm>

// What the app is made of: assets/App.json names these in order
namespace Veltrix::Duvorov {
using AccountServices::Storage::DataStorageManager;
using AccountServices::Storage::DataStorageManagerScriptableProxy;

// Another layer when the game begins with one of these scenes
struct ServiceLayerSelection {
    std::vector<SceneFieldUtility::SceneField> scenes;
    ServiceLayer serviceLayer = ServiceLayer::Default;
    bool IsSelected(const std::string& activeScene) const { return std::ranges::count(scenes, activeScene, &SceneFieldUtility::SceneField::sceneName) > 0; }
};
// The service layer, and the device's save file with what writes it
struct AppContextScriptableInstaller : ::Settings, IInstaller {
    SceneFieldUtility::SceneField firstScene;              // with which the game begins
    ServiceLayer serviceLayer = ServiceLayer::Default;
    std::vector<ServiceLayerSelection> serviceLayerSelections;
    DataStorageManager::Settings settings;
    std::shared_ptr<DataStorageManagerScriptableProxy> dataStorageManagerScriptableProxy;
    void InstallBindings(Container& container) override;
};
// Voice, touch, texts, preferences, reports: the game's own services
struct AppDorazozSpecificInstaller : ::Settings, IInstaller { void InstallBindings(Container& container) override; };
}
