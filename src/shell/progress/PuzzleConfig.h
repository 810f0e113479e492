#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Which pieces of an unfinished picture are filled
struct PuzzleConfig : IConfig {
    std::string prefabName, rootObject;                    // these and the place stay empty: saves name them
    Vector3 position;
    std::vector<Vector3> lPieceFilled;                     // where they lie in the picture
};
}
