#include "shell/progress/PuzzleConfig.h"

namespace Veltrix::Duvorov::Core::PreSchool { DESCRIBE(PuzzleConfig, IConfig) { FIELDS(prefabName, rootObject, position, lPieceFilled) } }
