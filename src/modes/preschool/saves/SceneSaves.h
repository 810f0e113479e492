#pragma once
#include "engine/base/Routine.h"
#include "foundation/records/ConfigSerializor.h"
#include "framework/persistence/DataStorage.h"
#include "modes/preschool/saves/FactoryRPS.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Keeps the game up to date: writes the scene down now and then, when it is left, and whenever the app may end
class AutoSaveScene : public Component {
    DESCRIBED(AutoSaveScene)
public:
    Instantiator instantiator;
    std::string m_FileName = "scene";
    int m_CurrentSlot = -1;
    float m_IntervalSaveTime = 0;                          // seconds; 0: only when the scene is left
    std::vector<std::string> m_LDoNotSerielize;            // full names of classes
    std::vector<std::string> m_LOnlySerielize;             // when it names any, no others are saved
    float m_TimeStart = 0;
    std::shared_ptr<ConfigSerializor> m_ConfigSerializor;
    std::shared_ptr<Nimbal::Persistence::IDataStorage> m_SlotStorage;

    void SaveScene();
    Routine KeepAll();                                     // in the file, too: the app may be killed at any time
    void UpdateAutoSave();
    // Also of what is hidden for a moment
    static Configurables GetSceneConfigurable(const std::vector<std::string>& only, const std::vector<std::string>& doNot);

    void Created() override;
    void Frame() override { UpdateAutoSave(); }
    void Paused(bool paused) override { if (paused) SaveScene(); }
    void Focused(bool focused) override { if (!focused) SaveScene(); }
    void Quitting() override { SaveScene(); }
    void Destroyed() override { leaving.End(); }
private:
    Subscription leaving;
};

// Builds the game again when its scene begins. It stands behind all that it configures, and before what reads its state when created.
class AutoLoadScene : public Component {
    DESCRIBED(AutoLoadScene)
public:
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage;
    Instantiator instantiator;
    std::vector<std::string> m_FilesName;
    std::vector<Ref<SceneObject>> m_LGoToClean;            // emptied first, if the whole game is there
    bool m_AutoLoad = true;
    int m_CurrentSlot = -1;
    bool m_CleanScene = true;
    std::shared_ptr<ConfigSerializor> m_ConfigSerializor;

    void LoadData();
    void LoadData(const std::string& file);
    void CleanScene();
    bool AllFilesArePresent() const;
    std::string ComputePath(const std::string& file) const;
    void Created() override;
private:
    void SetAsideIfDamaged(const std::string& file);
};
}
