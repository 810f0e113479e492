#pragma once
#include "engine/objects/SceneObject.h"
#include <algorithm>

namespace Veltrix::Duvorov {
// On what has the back key while it is open, as a gate or a dialog does. It hears the key in `LateFrame`: all others have asked by then.
struct IHasBackKey {
    virtual ~IHasBackKey() = default;
    virtual bool IsOpen() const = 0;
    static bool IsAnyOpen() { return std::ranges::any_of(FindAll<IHasBackKey>(), [](auto* front) { return front->IsOpen(); }); }
};
}
