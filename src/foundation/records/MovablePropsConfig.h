#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Utils::Save::Configurable {
// A prop with a part that moves
struct MovablePropsConfig : IConfig {
    MovablePropsConfig() { Position = {0, 5, 0}; }
    Vector3 MovPosition;
};
}
namespace Veltrix::Duvorov { using Utils::Save::Configurable::MovablePropsConfig; }
