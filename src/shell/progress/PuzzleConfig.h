#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Which pieces of an unfinished picture are filled
struct PuzzleConfig : IConfig { std::vector<Vector3> lPieceFilled; };  // where they lie in the picture
}
