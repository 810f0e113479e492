#pragma once
#include "engine/device/Device.h"
#include "engine/Engine.h"

namespace Veltrix::AccountServices::Utilities::Quit {
// Ends the app, but never the editor it may run in
struct AppQuitUtility { static void Quit() { if (!Device::IsEditor()) Engine::Quit(); } };
}
