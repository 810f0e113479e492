#pragma once
#include "engine/base/Container.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/objects/SceneObject.h"

// The one way by which the app switches the screen reader, and asks for its state
namespace Veltrix::Accessibility {
class AccessibilityManager : public Shared {
public:
    // As a stub the reader stays off for the whole run
    AccessibilityManager(SceneObject* manager, bool useStub, bool isEnabled, bool isReaderEnabled, bool isTouchBlockerEnabled, bool saveEnabledState);
    SceneObject* Manager() const { return manager.get(); } // where the reader lives in the scene, if it does
    bool UseStub() const { return useStub; }
    bool IsTouchBlockerEnabled() const { return isTouchBlockerEnabled; }

    bool IsEnabled() const { return reader->IsEnabled(); }
    bool IsActived() const { return reader->IsOn(); }
    bool IsReaderEnabled() const { return reader->readsAloud; }
    void SetReaderEnabled(bool on) { reader->readsAloud = on; }
    int SpeechRate() const { return reader->speechRate; }
    void SetSpeechRate(int rate) { reader->speechRate = rate; }
    void SetEnable(bool on) { if (on != IsEnabled()) reader->Enable(on, true); }
private:
    std::shared_ptr<ScreenReader> reader = TheBridges().reader;
    Ref<SceneObject> manager;
    bool useStub, isTouchBlockerEnabled;
};
class AccessibilityInstaller : public Component, public IInstaller {
    DESCRIBED(AccessibilityInstaller)
public:
    struct Settings {
        bool useStub = false, isEnabled = false, isReaderEnabled = false, isTouchBlockerEnabled = false, saveEnabledState = false;
        std::shared_ptr<AccessibilityManager> Make(SceneObject* manager) const { return std::make_shared<AccessibilityManager>(manager, useStub, isEnabled, isReaderEnabled, isTouchBlockerEnabled, saveEnabledState); }
    };
    void Created() override { InstallBindings(Services()); }
    void InstallBindings(Container& container) override { container.Bind(settings.Make(manager.get())); }
private:
    Settings settings;
    Ref<SceneObject> manager;
};
}
