#pragma once
#include "engine/objects/Component.h"
#include <atomic>
#include <string>

namespace Veltrix::Duvorov {
// Keeps the bars of an Android screen hidden, also when the player comes back to the game
class AndroidLowProfile : public Component {
    DESCRIBED(AndroidLowProfile)
public:
    static void Log(const std::string& message);
    static int GetSDKLevel();
    static std::string GetRuntimeName();
    void Dim();
    void Start() override;
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    static inline std::atomic<bool> registerOnce = true, isPaused = false;         // read on the system's own thread
};
// Shows the version in its object's label
class BuildVersion : public Component {
    DESCRIBED(BuildVersion)
public:
    void Start() override;
};
// On objects that no player shall see
class CheckForProdVersion : public Component {
    DESCRIBED(CheckForProdVersion)
public:
    void Start() override;
};
}
